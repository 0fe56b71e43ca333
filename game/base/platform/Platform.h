#pragma once

#include "engine/device/Device.h"
#include "Engine.h"

namespace Marrowvane {

// The one test for the behaviour of phones and tablets.
struct Platform {
    static bool IsMobile() { return Device::IsPhone(); }
    static bool IsAndroid() { return Device::IsAndroid(); }
    static bool IsIOS() { return Device::IsIOS(); }
};

} // namespace Marrowvane
