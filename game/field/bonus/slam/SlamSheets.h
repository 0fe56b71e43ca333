#pragma once

#include "bonus/slam/SlamRun.h"
#include "bonus/slam/SlamSprite.h"

#include <array>
#include <optional>

namespace Marrowvane {

// The crepes that peel off the tower: each unfolds, turns over and flutters down the screen.
class SlamSheets {
public:
    static constexpr float Life = 1.15f;

    void Build(Node& canvas);
    void Drop(const SlamRun& run, const SlamRun::Slab& slab);
    void Draw(const SlamRun& run);
    void Hide();
    void Clear() { sheets.clear(), dropped = 0; }

private:
    struct Sheet {
        float since;            // on the slam's clock
        Vec2 at, speed;         // in the slam's layout
        float radius;           // in texels
        float turning, sway, phase;
        int layer, thickness, seed;
    };
    static void Paint(CrepeCanvas& canvas, const Sheet& sheet, float age);

    std::vector<Sheet> sheets;
    int dropped = 0;
    std::array<std::optional<SlamSprite>, 16> sprites;
};

} // namespace Marrowvane
