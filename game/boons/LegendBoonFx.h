#pragma once

#include "game/Engine.h"

#include <functional>
#include <optional>
#include <vector>

namespace Marrowvane {

struct BoonDef;
struct CutleryDef;

// The short scenes of legendary boons. One that is about to play may take over what its card gives, and hands it out when
// its animation lands. So far there are none, and every card gives at once.
class LegendBoonFx : public Component {
public:
    // A card is about to be picked; its scene makes ready. It is launched when the pick counts, and else disarmed.
    struct Launched {
        float length;      // seconds
        float cardGoneAt;  // when the picked card must be gone; below 0 it fades by itself
    };
    static bool Arm(const BoonDef&, const Rect&) { return false; }
    static void Disarm() {}
    static std::optional<Launched> Launch() { return {}; }
    // The picked card is struck and springs back.
    static float CardScale(float t) {
        const float u = t - 0.045f;
        return u < 0 ? 0.94f : 1 + 0.1f * std::exp(-9 * u) * std::cos(24 * u);
    }

    using Tiers = std::vector<const CutleryDef*>;
    using SpawnBatch = std::function<void(const Tiers& tiers, int each)>;
    static bool TakeTickets(int) { return false; }
    static bool TakeLegion(const Tiers&, int, const SpawnBatch&) { return false; }
    static bool TakePortal() { return false; }
};

} // namespace Marrowvane
