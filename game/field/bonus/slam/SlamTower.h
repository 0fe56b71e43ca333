#pragma once

#include "bonus/slam/SlamRun.h"
#include "bonus/slam/SlamSprite.h"

#include <optional>

namespace Marrowvane {

// The tower of broken crepes: it piles up on the door, gets cream and a strawberry on top, squats, leaps against the bar and
// is flattened there, slab after slab.
class SlamTower {
public:
    static constexpr int Width = 35;  // texels of a slab at rest

    void Build(Node& canvas);
    bool Lay(const SlamRun& run, Vec2 door);  // as it stands now; false when there is none
    void Draw(const SlamRun& run, Vec2 door);
    void Hide();

    // As it was laid last: its middle and its upper edge, in the slam's layout.
    Vec2 Top() const { return {middle, top}; }
    int FaceTexels() const { return face; }
    int WidthTexels() const { return width; }

    static void PaintBerry(CrepeCanvas& canvas, int left, int top);

private:
    struct Slab {
        int layer, height;
        int dx = 0, dy = 0;    // where it still slides
        int spread = 0;        // 1 as it has just landed
        float alpha = 1;       // dithered
    };
    struct Shine { float at = 1e9f, strength = 0; };  // a band that runs over it; `at` is its texel in the uppermost row

    void AddSlab(const SlamRun::Slab& source, int index, const SlamRun& run, float squash);
    void PaintSlab(const Slab& slab, int bottom, const Shine& shine);
    void PaintTopping(float since, int base, int dx);
    void PaintStreaks(int length, int below);

    std::optional<SlamSprite> sprite;
    Ref<Node> pivot;

    // In texels: of the slabs as they are squashed now, and of the round face on top.
    std::vector<Slab> slabs;
    int width = 0, height = 0, face = 0;
    float middle = 0, top = 0;  // in the layout
    int head = 0;               // free rows above the stack in the picture
};

} // namespace Marrowvane
