#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

#include <optional>
#include <vector>

namespace Marrowvane {

class Garden;
class SheetPictures;

// What flies about on the shelf when something is planted, ripens or is picked: earth, juice, coins, the fruit itself, and the
// hole that it leaves. Places are shelf units.
class HarvestFx {
public:
    struct Picked {
        Vec2 foot, fruit;
        Ref<Sprite> picture, white;  // the fruit, and its silhouette for the flash
        Color32 juice;
        bool golden;
    };
    void Earth(Vec2 foot, int chips);
    void Ripened(Vec2 fruit);
    void Harvest(const Picked& picked);
    // A bumper's ring reaches every plant in the moment in which it ripens.
    void StartRing(const Garden& garden, int from);
    double BobAt() const { return bobAt; }  // when all ripe fruit hops, in game time

    void DrawGround(SheetPictures& pictures);
    void DrawAir(SheetPictures& pictures);
    void Clear();

private:
    struct Bit {
        Vec2 at, velocity;
        float life;
        Color32 color;
        bool coin = false;
        double start = 0;
    };
    struct Burst {
        Picked picked;
        double start;
    };
    struct Hole {
        Vec2 foot;
        double start;
    };
    struct Waypoint {
        double time;
        float distance;
    };
    void Throw(Bit bit);
    void Spray(Vec2 at, Color32 color, int count, float slowest, float fastest, float upwards);
    float RingRadius() const;
    void DrawRing(SheetPictures& pictures);
    static void DrawBurst(SheetPictures& pictures, const Burst& burst);

    std::vector<Bit> bits;
    std::vector<Burst> bursts;
    std::vector<Hole> holes;
    std::vector<Waypoint> wave;
    Vec2 ringCentre;
    double bobAt = Time::LongAgo;
    std::optional<double> ringStart;
};

} // namespace Marrowvane
