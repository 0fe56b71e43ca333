#pragma once

#include "Engine.h"

#include <span>

namespace Engine {
class Clip;
}

namespace Marrowvane {

// Sounds that are computed rather than recorded: they stand in for missing files, and some effects always use them.
// Each call makes a new clip, which the caller keeps. Frequencies in Hz, lengths in seconds.
struct ProceduralClips {
    static constexpr int Rate = 22050;

    static Clip* Blip(float frequency, float seconds);
    static Clip* Coin(float frequency, float seconds);
    static Clip* Thump(float seconds);
    static Clip* Ascend(float seconds);
    static Clip* Bell(float frequency, float seconds);
    static Clip* Chime(float frequency1, float frequency2, float seconds);  // two bells, the second a little later
    static Clip* Pop(float startFrequency, float endFrequency, float seconds);
    static Clip* HamsterPet();
    static Clip* Fizz(float seconds);
    static Clip* NoiseLoop(float seconds);  // loops without a seam
    static Clip* Heartbeat(float seconds);
    static Clip* BoonPick(float seconds);
    static Clip* BoonLand(int tier);
    static Clip* Ting(float frequency, float seconds);

    // Those of the way home.
    static Clip* EraseSand(float seconds);
    static Clip* FarewellScatter(float seconds);
    static Clip* FarewellLift(float seconds);

    static Clip* Make(const char* name, std::span<const float> samples);
};

} // namespace Marrowvane
