/*
 * Fills in a device's size, density and screen modes by its form, and keeps the one profile the
 * engine reads, at first a phone's.
 */
#include "engine/device/Device.h"

namespace Engine {

DeviceProfile DeviceProfile::Of(DeviceForm form) {
    DeviceProfile profile;
    profile.form = form;
    switch (form) {
    case DeviceForm::Phone:
        // Screen::Display answers with the first mode, so their order matters.
        profile.modes = {{2400, 1080, 60}, {2400, 1080, 120}};
        break;
    case DeviceForm::Tablet:
        profile.width = 2560;
        profile.height = 1600;
        profile.density = 280;
        profile.modes = {{2560, 1600, 60}, {2560, 1600, 120}};
        break;
    case DeviceForm::Desktop:
        profile.width = 1920;
        profile.height = 1080;
        profile.density = 96;
        break;
    }
    return profile;
}

namespace Device {
namespace { DeviceProfile current = DeviceProfile::Of(DeviceForm::Phone); }

const DeviceProfile& Profile() { return current; }
DeviceProfile& EditProfile() { return current; }

} // namespace Device
} // namespace Engine
