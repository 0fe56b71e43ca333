#pragma once

#include "platform/DeviceTier.h"

namespace Marrowvane {

// What each performance preset of a phone means. Developer switches may force single values.
struct MobilePerf {
    struct Values {
        PerfPreset preset;
        int worldLevel;    // of the world's render scale: 0 the screen's own, 2 the coarsest
        int floorSheets;   // how many frames the floor's texel pass is spread over
        int wipeSheets;    // the same while a killed fruit is wiped away
        float fxScale;     // on the amount of effects
        int restFps;       // the cap while nobody plays; 0: none
    };
    static constexpr int PresetCount = Enum::Count<PerfPreset>(), MaxSheets = 8;
    static constexpr float RestAfterSeconds = 8;

    static PerfPreset Current();
    static const Values& Of(PerfPreset preset);
    static const Values& Now() { return Of(Current()); }
    static int FloorSheets();
    static int FloorWipeSheets();
    static float FxScale();

    // A switch's whole number, or −1 when absent or outside its limits.
    static int ReadInt(std::string_view flag, int min, int max);
    static void ResetCache();
};

} // namespace Marrowvane
