#pragma once
#include "Engine.h"
#include "title/waves/TitlePixels.h"

#include <array>
#include <string>

namespace Marrowvane {

// One band of the title's sea: its shape, and how much of its colour the distance leaves.
struct TitleWaveLayerSettings {
    TitleFruitWaveMath::Layer wave;
    TitleWaveTile::Look look;
    bool show = true;

    void Fields(auto& f) {
        std::string pattern(TitleFruitWaveMath::NameOf(wave.pattern));
        f("crest", wave.crest), f("valley", wave.valley), f("valleyX", wave.valleyX), f("valleyWidth", wave.valleyWidth), f("pattern", pattern);
        f("waveHeight", wave.waveHeight), f("waveWidth", wave.waveWidth), f("waveShift", wave.waveShift), f("drift", wave.drift);
        f("light", look.light), f("saturation", look.saturation), f("fog", look.fog), f("show", show);
        wave.pattern = TitleFruitWaveMath::PatternNamed(pattern);
    }
};

// All that can be tuned of it. Lengths are pixels of the title.
struct TitleWaveSettings {
    using Pattern = TitleFruitWaveMath::Pattern;

    float speed = 10;  // a second
    float pileHeight = 0, depth = 1;
    // The surfer.
    float hamsterX = 192;
    int hamsterScale = 1;
    bool showHamster = true;
    float airJumpMinHeight = 20, airJumpMaxHeight = 40;
    // The cutlery that leaps, every so many seconds, and the chips that splash.
    bool flyingCutlery = true, fruitFragments = true;
    float jumpInterval = 10, jumpHeight = 48, fragmentAmount = 1;

    // From the back to the front. The middle one is surfed.
    std::array<TitleWaveLayerSettings, 3> layers{{
        {{122, 139, 142, 68, Pattern::Ripple, 0.55}, {0.63f, 0.36f, 0.72f}},
        {{144, 162, 158, 78, Pattern::Double, 0.8}, {0.8f, 0.59f, 0.32f}},
        {{166, 188, 184, 71, Pattern::Ripple, 1}, {1, 0.88f, 0.03f}},
    }};

    TitleFruitWaveMath::Settings Shape() const { return {double(pileHeight), double(depth)}; }

    void Fields(auto& f) {
        f("speed", speed), f("pileHeight", pileHeight), f("depth", depth), f("hamsterX", hamsterX), f("hamsterScale", hamsterScale);
        f("showHamster", showHamster), f("airJumpMinHeight", airJumpMinHeight), f("airJumpMaxHeight", airJumpMaxHeight);
        f("flyingCutlery", flyingCutlery), f("fruitFragments", fruitFragments), f("jumpInterval", jumpInterval), f("jumpHeight", jumpHeight);
        f("fragmentAmount", fragmentAmount), f("layers", layers);
    }
};

} // namespace Marrowvane
