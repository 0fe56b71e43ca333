#pragma once
#include "Engine.h"
#include "kit/Mulberry.h"
#include "title/waves/TitlePixels.h"

#include <optional>
#include <vector>

namespace Engine { class SpriteRenderer; }

namespace Marrowvane {

class TitleFruitWaves;

// Every ten seconds or so a piece of cutlery leaps out of the middle wave, turns over backwards and dives in again.
class TitleFlyingCutlery {
public:
    explicit TitleFlyingCutlery(TitleFruitWaves& waves) : waves(waves) {}

    void Build();
    void Leap();
    void Step();
    void Drop() { flight.reset(); }
    void Render();
    bool Flying() const { return flight.has_value(); }
    int ExitSplashes() const { return exitSplashes; }
    int EntrySplashes() const { return entrySplashes; }

private:
    struct Flight {
        TitleFruitWaveMath::Flight motion;
        const TitlePixels* art;
        double started, previousGap;
    };
    TitleFruitWaveMath::Pose PoseAt(double age) const;
    void Schedule();
    void TestWater();

    TitleFruitWaves& waves;
    std::vector<TitlePixels> arts;
    std::optional<Flight> flight;
    double nextJump = 3;  // by the clock of the waves
    int exitSplashes = 0, entrySplashes = 0;
    Ref<SpriteRenderer> display;
    Mulberry chance{0};
};

} // namespace Marrowvane
