#pragma once

#include "Engine.h"

#include <string_view>

namespace Marrowvane {

enum class DeviceGrade { Weak, Mid, Strong };
enum class PerfPreset { Quality, Performance, Saver };

// How strong the device is, and what that recommends.
struct DeviceTier {
    struct Recommendation {
        DeviceGrade grade;
        PerfPreset preset;
        int fps;
    };
    static constexpr int WeakRamMb = 3000;  // a device with less is weak whatever else it has

    static const Recommendation& Current();  // graded on first use
    static Recommendation For(DeviceGrade grade);
    static DeviceGrade Classify(std::string_view gpu, std::string_view model, int ramMb, bool lowRam);
    static int NumberAfter(std::string_view text, std::string_view mark);  // the first one; 0 when there is none
    static DeviceGrade ByMajor(int major, int strong, int mid);
    static bool IsLowRamDevice();
    static void ResetCache();
};

// The highest refresh rate that the display offers.
struct DisplayRate {
    static float MaxRefreshHz();
    static void ResetCache();
};

} // namespace Marrowvane
