/*
 * Gives one set of answers about the pointer, whether it comes from a gamepad, touch or the mouse.
 * Nothing is stored here: the answers come afresh from the device classes, so a caller who must
 * tell old fingers from new ones keeps the mark from FingerMark and passes it back later.
 */
#include "input/PointerSource.h"

#include "engine/canvas/Pointer.h"
#include "engine/device/Input.h"
#include "engine/picture/Camera.h"
#include "input/PadCursor.h"
#include "input/TouchBrushes.h"
#include "kit/Reading.h"
#include "progression/SkillTreeSystem.h"

namespace Marrowvane {
namespace {

// The pad and mouse values are worked out before the call; the touch function runs only when its
// answer is used.
template <class T> T Choose(T pad, T (*touch)(), T mouse) { return PadCursor::Active() ? pad : TouchBrushes::Active() ? touch() : mouse; }

} // namespace

Vec2 PointerSource::ScreenPosition() { return Choose(PadCursor::Brush(), TouchBrushes::PointerScreen, Input::ClickPosition()); }
std::optional<Vec2> PointerSource::WorldPosition() {
    const Camera* camera = Camera::Main();
    return camera ? std::optional(camera->ScreenToWorld(ScreenPosition())) : std::nullopt;
}
bool PointerSource::Held() { return Choose(PadCursor::Held(), TouchBrushes::AnyDown, Input::MouseHeld()); }
// On touch, Down and Up both ask TapNow, so they turn true together.
bool PointerSource::Down() { return Choose(PadCursor::Down(), TouchBrushes::TapNow, Input::MouseDown()); }
bool PointerSource::Up() { return Choose(PadCursor::Up(), TouchBrushes::TapNow, Input::MouseUp()); }
bool PointerSource::OverUI() {
    if (TouchBrushes::Active()) return TouchBrushes::PointerOverUI();
    return Input::MouseDown() ? Pointers::PressedCanvas() : Pointers::OverCanvas();
}

bool PointerSource::Reaches(Vec2 place, float radius) {
    constexpr float WithoutTree = 0.7f;
    if (TouchBrushes::Active()) return TouchBrushes::AnyFingerWithin(place, TouchBrushes::HitRadius() + radius);
    const auto pointer = WorldPosition();
    if (!pointer || OverUI()) return false;
    // Without a tree a piece of radius 0.3 is reached from up to 0.7 + 0.3 = 1 unit away.
    const float circle = SkillTreeSystem::Instance ? SkillTreeSystem::Instance->ClickRadius() : WithoutTree;
    return Distance(*pointer, place) <= circle + radius;
}

bool PointerSource::RightDown() {
    return PadCursor::Active() ? PadCursor::RightDown() : !TouchBrushes::Active() && Input::MouseDown(1);
}

Vec2 PointerSource::Scroll() {
    if (PadCursor::Active()) return PadCursor::Wheel();
    return TouchBrushes::Active() ? Vec2{} : Vec2{0, Input::Wheel()};
}

std::optional<PointerSource::Press> PointerSource::Pressed() {
    if (PadCursor::Active() || !TouchBrushes::Active()) return Down() ? std::optional(Press{ScreenPosition(), Time::Real()}) : std::nullopt;
    // A touch counts when it lifts, but is dated back to when it came down: 0.3 s on the screen,
    // seen at 50, gives 49.7. Only the duration is taken from the finger, so its clock needn't
    // match Time::Real().
    for (const auto& finger : TouchBrushes::Fingers())
        if (finger.ended && !finger.canceled && !Reading::Swept(finger.maxMove)) return Press{finger.pos, Time::Real() - (finger.lastTime - finger.startTime)};
    return {};
}

int PointerSource::FingerMark() {
    int mark = NoFingerMark;
    for (const auto& finger : TouchBrushes::Fingers()) mark = std::max(mark, finger.order);
    return mark;
}

bool PointerSource::AnyFingerLifted(int mark) {
    // After mark 5, the lift of finger 5 is ignored and that of 6 counts.
    return std::ranges::any_of(TouchBrushes::Fingers(), [&](const auto& finger) { return finger.ended && !finger.canceled && finger.order > mark; });
}

bool PointerSource::LiftNowAfter(int mark) { return TouchBrushes::Active() ? AnyFingerLifted(mark) : Up(); }

} // namespace Marrowvane
