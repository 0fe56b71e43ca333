#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"
#include "kit/Mulberry.h"
#include "story/ending/EndingCreditsArt.h"

#include <vector>

namespace Marrowvane {

// Where the credits' little play takes place: pixels about as large as those of the story's pictures, from the lower left corner
// of the screen, and two piles of fruit along its lower edge.
class CreditsStage {
public:
    CreditsStage();

    const EndingCreditsArt& art;
    Mulberry chance{20261024};  // the same piles every time
    float Chance(float low, float high) { return float(chance.Range(double(low), double(high))); }
    float Either(float value) { return chance.Chance(0.5) ? value : -value; }

    int width, height;   // in its pixels
    float unit;          // canvas units a pixel
    float smallPixel;    // of the fruit that falls: its pixels are about texels of the interface
    float pixelsOnScreen;
    static int Px(float v) { return FloorToInt(double(v) + 0.5); }

    // A pile's upper edge is a slow wave.
    struct Pile { float height, wave, plum, period1, period2, phase1, phase2; };  // plum: how far its fruit lies in the shade
    static constexpr Pile Back{27, 6, 0.5f, 157, 61, 0.4f, 2.1f}, Front{12, 3, 0, 131, 47, 4.2f, 1.7f};
    static float Surface(const Pile& pile, float x);
    static float Ground(float x) { return Surface(Front, x); }
    void AddPile(Node* layer, const char* name, const Pile& pile, int rows);

    struct Fruit {
        Owned<Sprite> sprite;
        int width, height;
        std::vector<Color32> pixels;  // bottom row first
    };
    std::vector<Fruit> fruits;
    Vec2 SmallSize(int kind) const { return Vec2{float(fruits[std::size_t(kind)].width), float(fruits[std::size_t(kind)].height)} * smallPixel; }

    // Pictures on it. They are hidden at first, and never take the pointer.
    Image* Add(Node* layer, const char* name, Sprite* sprite, Vec2 size, Vec2 pivot) const;
    Image* Add(Node* layer, const char* name, Texture* texture, Vec2 pivot);  // none without a texture, which is logged
    static Node* AddRoot(Node* layer, const char* name);
    void Place(Node& node, Vec2 at) const { node.SetAnchoredPosition(Vec2{float(Px(at.x)), float(Px(at.y))} * unit); }
    void PlaceSmall(Node& node, Vec2 corner) const;  // by its lower left corner, on whole pixels of small fruit
    void PlaceCentred(Node& node, Vec2 centre) const { PlaceSmall(node, centre - node.SizeDelta() / unit / 2); }

private:
    void CutFruits();
    std::vector<Owned<Texture>> textures;
    std::vector<Owned<Sprite>> sprites;
};

} // namespace Marrowvane
