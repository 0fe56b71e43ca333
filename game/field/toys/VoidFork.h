#pragma once

#include "toys/VoidToy.h"
#include "toys/VoidToyArt.h"
#include "toys/VoidToyView.h"

#include <vector>

namespace Marrowvane {

class CutleryInstance;

// A fork as high as the field falls from the void into the fruit. The blow is worth seconds of the player's own damage, a wave
// makes the cutlery around it hop away, and a crater stays for a while.
class VoidFork final : public VoidToy {
public:
    static inline Ref<VoidFork> Instance;
    VoidFork();

    bool TryPlunge(Vec2 target);

    void Created() override {
        Instance = this;
        VoidToy::Created();
    }

private:
    void Build() override;
    void Step() override;
    void TakeOff() override;
    void Impact();
    void SpreadWave(float age);
    void DrawFork(float age);
    void DrawGround(float age);
    void DrawCrater(float gone);

    VoidToyArt art = VoidToyArt::GiantFork();
    VoidToyView fork, ground;
    Ref<Clip> fallCue, hitCue;
    Vec2 at;
    bool hit = false;
    std::optional<double> craterSince;
    double groundDrawnAt = 0;
    std::vector<Ref<CutleryInstance>> hopped;  // by this plunge's wave
};

} // namespace Marrowvane
