/*
 * Grades the device from its memory, model and graphics names, and finds the display's highest
 * refresh rate. Current feeds the device profile through Classify and For and keeps the result;
 * MaxRefreshHz prefers the rate forced by -maxhz to the one read from the screen modes. Both
 * answers stay until their own ResetCache, so a change of device data or arguments shows only
 * after that.
 */
#include "platform/DeviceTier.h"

#include "engine/device/Device.h"
#include "platform/DevArgs.h"

#include <charconv>
#include <optional>

namespace Marrowvane {
namespace {

std::optional<DeviceTier::Recommendation> cached;
// Below 0 means not yet determined.
float maxHz = -1;

bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

float ForcedRate() {
    const std::string text = DevArgs::ValueAfter("-maxhz").value_or("");
    float rate = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), rate);
    // 0 stands for no forced rate, which is also what a text with a tail such as 90hz gives.
    return read.ec == std::errc() && read.ptr == text.data() + text.size() ? rate : 0;
}

// Of the modes at the size in use.
float HighestRate() {
    const ScreenMode now = Screen::Display();
    float highest = 0;
    for (const ScreenMode& mode : Screen::Modes())
        if (mode.width == now.width && mode.height == now.height) highest = std::max(highest, Round(mode.rate * 10) / 10);
    // The modes' rates are rounded to tenths, so 119.88 counts as 119.9. If no mode has the size
    // in use, the present rate serves as it is.
    return highest > 0 ? highest : now.rate;
}

} // namespace

const DeviceTier::Recommendation& DeviceTier::Current() {
    if (!cached) {
        const DeviceProfile& device = Device::Profile();
        cached = For(Classify(device.graphics, device.model, device.memoryMb, IsLowRamDevice()));
    }
    return *cached;
}

DeviceTier::Recommendation DeviceTier::For(DeviceGrade grade) {
    switch (grade) {
    case DeviceGrade::Weak: return {grade, PerfPreset::Saver, 30};
    case DeviceGrade::Mid: return {grade, PerfPreset::Performance, 60};
    case DeviceGrade::Strong: break;
    }
    return {grade, PerfPreset::Quality, 60};
}

DeviceGrade DeviceTier::Classify(std::string_view gpu, std::string_view model, int ramMb, bool lowRam) {
    using enum DeviceGrade;
    // The order of the tests matters: little memory outweighs even a strong chip. A size below 1
    // MB is no usable figure and decides nothing.
    if ((ramMb >= 1 && ramMb < WeakRamMb) || lowRam) return Weak;

    // iPhone14,2 gives 14 and is Strong, iPhone12,1 gives 12 and is Mid. Without a number it is 0,
    // hence Weak.
    if (model.starts_with("iPhone")) return ByMajor(NumberAfter(model, "iPhone"), 14, 12);
    if (model.starts_with("iPad")) return ByMajor(NumberAfter(model, "iPad"), 13, 11);
    if (model.starts_with("iPod")) return Weak;

    if (Contains(gpu, "Adreno")) {
        const int n = NumberAfter(gpu, "Adreno");
        // The bands are not one rising scale: 740 is Strong, but 800 to 824 are Mid, as 640 to 729
        // are.
        return n >= 825 || (n >= 730 && n <= 799) ? Strong : n >= 640 ? Mid : Weak;
    }
    if (Contains(gpu, "Immortalis")) return Strong;
    if (Contains(gpu, "Xclipse")) return NumberAfter(gpu, "Xclipse") < 900 ? Mid : Strong;
    if (!Contains(gpu, "Mali")) return Contains(gpu, "PowerVR") && !Contains(gpu, "D-Series") && !Contains(gpu, "DXT") ? Weak : Mid;
    // Must come before the number is read, or Mali-T880 would pass as 880 and be Mid.
    if (Contains(gpu, "Mali-T") || Contains(gpu, "Mali T")) return Weak;
    const int n = NumberAfter(gpu, "Mali");
    if (n == 0) return Mid;
    if (n <= 9) return Strong;
    // From 10 on a larger number is not simply better: 57 is Weak, 78 is Mid, 310 is Weak and 710
    // is Mid.
    return n == 68 || n == 76 || n == 77 || n == 78 || n >= 610 ? Mid : Weak;
}

int DeviceTier::NumberAfter(std::string_view text, std::string_view mark) {
    std::size_t at = text.find(mark);
    if (at == text.npos) return 0;
    at = text.find_first_of("0123456789", at + mark.size());
    int number = 0;
    // Stops after six digits at most, so the int can't overflow: 1234567 gives 123456. With no
    // digit after the mark, at is npos and the loop doesn't run.
    for (; at < text.size() && text[at] >= '0' && text[at] <= '9' && number <= 99999; ++at) number = number * 10 + (text[at] - '0');
    return number;
}

DeviceGrade DeviceTier::ByMajor(int major, int strong, int mid) {
    return major >= strong ? DeviceGrade::Strong : major >= mid ? DeviceGrade::Mid : DeviceGrade::Weak;
}

bool DeviceTier::IsLowRamDevice() { return Device::Profile().lowMemory; }
void DeviceTier::ResetCache() { cached.reset(); }

float DisplayRate::MaxRefreshHz() {
    if (maxHz < 0) {
        const float forced = ForcedRate();
        maxHz = forced > 0 ? forced : HighestRate();
    }
    return maxHz;
}
void DisplayRate::ResetCache() { maxHz = -1; }

} // namespace Marrowvane
