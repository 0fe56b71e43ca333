#pragma once

#include "progression/BoonGifts.h"

#include <memory>
#include <optional>

namespace Marrowvane {

class LegendScene;
class LegendStage;
struct BoonDef;

// Plays the short scenes of legendary boons. A card arms its scene just before it is picked, so that the scene can take over
// what the card gives, and launches it when the pick counts. Several run side by side.
class LegendBoonFx final : public BoonGifts {
public:
    static inline Ref<LegendBoonFx> Instance;
    static bool Playing() { return Instance && !Instance->running.empty(); }

    // The pick.
    struct Launched {
        float length;      // seconds
        float cardGoneAt;  // when the picked card must be gone; below 0 it fades by itself
    };
    static bool Arm(const BoonDef& boon, const Rect& cardOnScreen);
    static void Disarm();
    static std::optional<Launched> Launch();
    // The picked card is struck and springs back.
    static float CardScale(float t) {
        const float u = t - 0.045f;
        return u < 0 ? 0.94f : 1 + 0.1f * std::exp(-9 * u) * std::cos(24 * u);
    }

    // What the card gives goes to the armed scene.
    bool TakeTickets(int added) override;
    bool TakeLegion(const Tiers& tiers, int count, const SpawnBatch& spawn) override;
    bool TakePortal() override;

    LegendBoonFx();
    ~LegendBoonFx() override;
    void Created() override;
    void LateUpdate() override;
    void Destroyed() override { AbortAll(); }

private:
    void AbortAll();
    void DrawMark(const LegendScene& scene);

    std::unique_ptr<LegendStage> stage;
    std::vector<std::unique_ptr<LegendScene>> running;
    std::unique_ptr<LegendScene> armed;
};

} // namespace Marrowvane
