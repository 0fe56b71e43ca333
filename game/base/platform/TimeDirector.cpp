#include "platform/TimeDirector.h"

#include "engine/core/Frame.h"

#include <algorithm>
#include <vector>

namespace Marrowvane {
namespace {

std::vector<Ref<Object>> pauseOwners;
double hitstopRemaining = 0;  // seconds of real time
float hitstopScale = 1;

bool Gone(const Ref<Object>& owner) { return !owner; }

} // namespace

bool TimeDirector::IsPaused() { return !std::all_of(pauseOwners.begin(), pauseOwners.end(), Gone); }
bool TimeDirector::IsHitstopping() { return hitstopRemaining > 0 && !IsPaused(); }

void TimeDirector::Pause(Object* owner) {
    if (!owner) return;
    const Ref<Object> ref(owner);
    if (std::none_of(pauseOwners.begin(), pauseOwners.end(), [&](const Ref<Object>& held) { return held.Same(ref); })) pauseOwners.push_back(ref);
    hitstopRemaining = 0;
    Apply();
}

void TimeDirector::Resume(Object* owner) {
    if (!owner) return;
    const Ref<Object> ref(owner);
    std::erase_if(pauseOwners, [&](const Ref<Object>& held) { return held.Same(ref); });
    Apply();
}

void TimeDirector::ReleaseAll() {
    pauseOwners.clear();
    hitstopRemaining = 0;
    Apply();
}

void TimeDirector::Hitstop(float seconds, float scale) {
    if (!(seconds > 0) || IsPaused()) return;
    if (hitstopRemaining > 0 && scale >= hitstopScale) return;
    hitstopRemaining = double(seconds);
    hitstopScale = Clamp(scale, 0.01f, 1.f);
    Apply();
}

void TimeDirector::Tick(double unscaledDelta) {
    if (hitstopRemaining <= 0) return;
    hitstopRemaining = std::max(hitstopRemaining - unscaledDelta, 0.0);
    Apply();
}

// In the last one. A little late is on time, and after a stall not everything may come at once: that would be the next one.
static double UsualFrames() {
    constexpr float Slowest = 0.1f;
    const double frames = double(Time::RealStep(Slowest)) / TimeDirector::UsualFrame;
    return frames > 1.1 ? frames : 1;
}

int TimeDirector::InThisFrame(int inAUsualOne) { return RoundToInt(inAUsualOne * UsualFrames()); }

double TimeDirector::Unseen(double secondsAgo) {
    constexpr double JustNow = 0.01;  // so that rounding makes no frame of nothing
    return std::max(std::floor(std::min(secondsAgo, double(Time::Delta())) / UsualFrame - JustNow), 0.0) * UsualFrame;
}

// A hitstop lasts whole usual frames. One that ends within the next frame slows only its share of it.
static float HitstopScale() {
    if (hitstopRemaining <= 0) return 1;
    const double share = std::ceil(hitstopRemaining / TimeDirector::UsualFrame) / UsualFrames();
    return share < 1 ? Lerp(1.f, hitstopScale, float(share)) : hitstopScale;
}

void TimeDirector::SetBaseScale(float scale) {
    baseScale = std::max(scale, 0.01f);
    Apply();
}

void TimeDirector::Apply() {
    std::erase_if(pauseOwners, Gone);
    const float target = !pauseOwners.empty() ? 0 : baseScale * HitstopScale();
    if (!Approximately(target, Time::Scale())) Time::SetScale(target);
}

// Whoever was destroyed with a pause in hand must not freeze the game for good.
void TimeDirector::DropDestroyed() {
    if (std::any_of(pauseOwners.begin(), pauseOwners.end(), Gone)) Apply();
}

void TimeDirector::Boot() {
    Frame::PollInput.Remove(DropDestroyed);
    Frame::PollInput.Add(DropDestroyed);
}

void TimeDirector::ResetStatics() {
    baseScale = 1;
    ReleaseAll();
}

} // namespace Marrowvane
