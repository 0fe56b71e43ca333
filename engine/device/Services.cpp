/*
 * Keeps vibration requests and gesture-free edges in lists in memory, and answers for a store that
 * is not ready. The lists are function-local statics handed out by reference, so whoever holds one
 * sees later calls and can clear it.
 */
#include "engine/core/Time.h"
#include "engine/device/Device.h"

#include <stdexcept>

namespace Engine {
namespace Phone {

bool vibratorFails = false;

std::vector<Pulse>& Pulses() {
    static std::vector<Pulse> pulses;
    return pulses;
}

static void Record(Pulse pulse) {
    // The throw comes before the list is touched, so a refused call leaves no pulse behind.
    if (vibratorFails) throw std::runtime_error("the vibrator refused the call");
    // A phone that lies there for days must not fill its memory.
    if (Pulses().size() >= 4096) Pulses().erase(Pulses().begin(), Pulses().begin() + 2048);
    // A full list of 4096 has just lost its older half, so it holds 2049 after this. Both the
    // erasing and the growing can invalidate references to pulses.
    Pulses().push_back(std::move(pulse));
}

void Vibrate(int milliseconds, int amplitude) { Record({Time::Real(), milliseconds, amplitude, {}, 1}); }
void VibrateEffect(std::string_view effect) { Record({Time::Real(), 0, 0, std::string(effect), 1}); }
void VibratePrimitive(std::string_view primitive, float strength) { Record({Time::Real(), 0, 0, std::string(primitive), strength}); }
void VibrateCancel() { Record({Time::Real(), 0, 0, "cancel", 0}); }

std::vector<std::vector<Rect>>& GestureFreeEdges() {
    static std::vector<std::vector<Rect>> calls;
    return calls;
}
void SetGestureFreeEdges(std::vector<Rect> edges) { GestureFreeEdges().push_back(std::move(edges)); }

} // namespace Phone

namespace Store {

bool Ready() { return false; }
std::vector<std::string>& Achievements() {
    static std::vector<std::string> names;
    return names;
}
bool SetAchievement(std::string_view name) {
    // The name is kept although the answer is false, and a repeated name is kept again.
    Achievements().emplace_back(name);
    return false;
}
void StoreAchievementsIfDirty() {}
std::vector<std::string> Languages() { return {}; }

} // namespace Store
} // namespace Engine
