/*
 * Works out how many screen pixels wide one world pixel is, and hands that divisor to the
 * interface scale and the camera. Boot applies it at once, then again on each resize or scene
 * load. Outside gameplay scenes it is 1.
 */
#include "platform/MobileRenderScale.h"

#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "Scenes.h"
#include "kit/UiScale.h"
#include "platform/DevArgs.h"
#include "platform/MobilePerf.h"
#include "platform/Platform.h"

namespace Marrowvane {
namespace {

int sessionLevel = -1;  // set by hand; −1: the preset's
bool argRead = false;
int appliedDivisor = 1;

void ApplyToScene(Scene*) { MobileRenderScale::Apply(); }

} // namespace

int MobileRenderScale::Level() {
    if (!std::exchange(argRead, true))
        if (const auto forced = DevArgs::IntAfter("-worldres")) sessionLevel = Clamp(*forced, LevelNative, LevelOne);
    return sessionLevel >= 0 ? sessionLevel : Clamp(MobilePerf::Now().worldLevel, LevelNative, LevelOne);
}

void MobileRenderScale::SetLevel(int level) {
    // Counts the switch as read; otherwise the next Level() could overwrite the level set here.
    argRead = true;
    sessionLevel = Clamp(level, LevelNative, LevelOne);
    Apply();
}

int MobileRenderScale::AppliedDivisor() { return appliedDivisor; }

int MobileRenderScale::DivisorFor(int level, int width, int height) {
    if (level <= LevelNative || width <= 0 || height <= 0) return 1;
    const int n = UiScale::NFor(width, height);
    // A divisor must divide both sides evenly. For 1080 × 2400 and n = 4, level 2 gives 4 and
    // level 1 gives 2; an n of 3 has no whole half, so level 1 gives 1.
    if (level >= LevelOne && Fits(n, width, height)) return n;
    const int half = n % 2 == 0 ? n / 2 : 1;
    return Fits(half, width, height) ? half : 1;
}

void MobileRenderScale::Apply() {
    if (!Platform::IsMobile()) return;
    const int width = Screen::Width(), height = Screen::Height();
    appliedDivisor = IsGameplayScene(Scenes::Active()) ? DivisorFor(Level(), width, height) : 1;
    UiScale::SetBufferDivisor(appliedDivisor);
    Camera::worldDivisor = appliedDivisor;
    Log::Info("[MobileRenderScale] 단계 {} · 나눗셈 {} · {}x{} → {}x{}", Level(), appliedDivisor, width, height, width / appliedDivisor, height / appliedDivisor);
}

void MobileRenderScale::Boot() {
    if (!Platform::IsMobile()) return;
    Apply();
    // Removed before being added, so a second Boot doesn't leave two subscriptions.
    UiScale::Resized.Remove(Apply);
    UiScale::Resized.Add(Apply);
    Scenes::OnLoaded.Remove(ApplyToScene);
    Scenes::OnLoaded.Add(ApplyToScene);
}

void MobileRenderScale::ResetStatics() {
    sessionLevel = -1;
    argRead = false;
    appliedDivisor = 1;
}

} // namespace Marrowvane
