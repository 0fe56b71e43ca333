#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"
#include "garden/ShelfSpace.h"

#include <span>
#include <vector>

namespace Engine {
class Image;
}

namespace Marrowvane {

class Garden;
class GardenToast;
class PlantPictures;

// Which fingers really move: one that was set down and rests picks nothing.
class MovingFingers {
public:
    // One finger of this frame; true while it counts as moving. `last` is where it was in the frame before, if it was there.
    bool Step(int id, bool inside, Vec2 at, float threshold, bool& hadLast, Vec2& last);
    void EndFrame();  // forgets those that weren't seen
    void Clear() { fingers.clear(); }

private:
    struct Finger {
        int id;
        std::int64_t frame = 0;
        bool hasLast = false, anchored = false;
        Vec2 last, anchor;
        double movedAt = Time::LongAgo;
    };
    std::vector<Finger> fingers;
};

// The player's hand over the bed. There is nothing to press: ripe fruit that it passes is picked. A ring shows how far it
// reaches, the pointer becomes a sickle, and special fruit tells what it does.
class HarvestHand {
public:
    void Build(Node* bed);
    void Update(const ShelfSpace& space, Garden& garden, const PlantPictures& plants, GardenToast& toast);
    void Rest();  // the shelf is hidden or covered
    bool InBed() const { return inBed; }

    static bool Covered();  // a window lies over the shelf, or the game stands still

private:
    struct Reach {
        const ShelfSpace& space;
        Garden& garden;
        const PlantPictures& plants;
        float radius;
    };
    void Leave();
    static float Radius();
    void UpdatePointer(const Reach& reach, GardenToast& toast);
    void UpdateFingers(const Reach& reach, GardenToast& toast);
    static void Sweep(const Reach& reach, std::span<const Vec2> screenPath);
    static void PickAlong(const Reach& reach, Vec2 from, Vec2 to);
    void Show(const Reach& reach, Vec2 at, GardenToast& toast);
    void ShowRing(Vec2 at, float radius);
    void ShowTip(const Reach& reach, Vec2 at, GardenToast& toast);

    MovingFingers moving;
    Ref<Image> ring;
    Owned<Sprite> ringSprite;
    Owned<Texture> ringTexture, sickle;
    float ringPixels = -1;
    bool inBed = false;
    int tipSlot = -1;
    double tipAt = Time::LongAgo;
};

} // namespace Marrowvane
