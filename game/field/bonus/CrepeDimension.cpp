/*
 * Runs the crepe portal from the wait for it to the moment it is entered or closes. Update takes
 * one path a frame: the stay inside, a portal that is out, or a check whether one may open; the
 * implosion of an entered door runs beside these. A portal opens by itself when its wait is over,
 * or through a key, which reserves a spot with BeginKey and ends in OpenAtByKey or CancelKey.
 */
#include "bonus/CrepeDimension.h"

#include "engine/core/Ease.h"
#include "audio/AudioPool.h"
#include "bonus/CrepeSlam.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/TexelArt.h"
#include "persistence/PlayLog.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/Homeward.h"
#include "run/LevelController.h"

namespace Marrowvane {
namespace {

// The stamp waits until the door is fully open.
constexpr float OpenSeconds = 0.3f, CloseSeconds = 0.3f, ImplodeSeconds = 0.14f, StampAfter = 0.45f;
constexpr float TunnelSpeed = 0.6f, HoverSpeed = 1.5f, ImplodeSpeed = 4;  // layers a second
constexpr float MobileStampScreen = 0.06f;
constexpr float Padding = 0.2f;  // around the door, for hands that miss it a little

float TouchReach() { return TouchBrushes::HitRadius() + CrepeDoor::Diameter() / 2 + Padding; }

} // namespace

bool CrepeDimension::Unlocked() { return SkillTreeSystem::Instance && SkillTreeSystem::Instance->CrepeUnlocked(); }

// --- When it opens ---

void CrepeDimension::ScheduleNext() { nextSpawnAt = Time::Now() + double(WaitSeconds(Random::Value())); }

bool CrepeDimension::FieldIsFree() {
    const LevelController* level = LevelController::Instance;
    return !Homeward::Quiet() && !CrepeSlam::Running() && level && !level->InPreview();
}

// While a key is on its way, keyIncoming keeps a second portal from opening.
bool CrepeDimension::CanOpenNow() const {
    return Unlocked() && !ClearingOn() && !active && !keyIncoming && !TimeDirector::IsPaused() && !HotTime::Active() && !FlipSword::OnField() && FieldIsFree();
}

bool CrepeDimension::BeginKey(Vec2& spot) {
    spot = {};
    if (!CanOpenNow()) return false;
    keyIncoming = true;
    spot = PickSpot();
    return true;
}

// The field may have changed while the key was on its way, so the main conditions are asked again;
// if they fail, the opening is requested anew instead of being lost.
void CrepeDimension::OpenAtByKey(Vec2 spot) {
    keyIncoming = false;
    if (active || ClearingOn() || !FieldIsFree()) RequestOpen();
    else OpenPortalAt(spot, true);
}

void CrepeDimension::CancelKey() {
    // The exchange makes a second call, or one without a key, do nothing.
    if (std::exchange(keyIncoming, false)) RequestOpen();
}

void CrepeDimension::OpenPortalAt(Vec2 at, bool byKey) {
    openQueued = false;
    portalAt = at;
    portalOut = true;
    portalOpenedAt = Time::Now();
    // Cleared first, so that a portal without a key doesn't inherit the time of an earlier one.
    keyOpenedAt.reset();
    if (byKey) keyOpenedAt = portalOpenedAt;
    PlayLog::Count(PlayLog::Feature::CrepeOpened);
    door.Restart();
    door.Draw(portalAt, {.keyTurnedAt = keyOpenedAt});
    if (!byKey && AudioPool::Instance && !AudioPool::AsmrQuiet()) AudioPool::Instance->PlayJar();
}

// --- Each frame ---

void CrepeDimension::Update() {
    if (implodeAt) StepImplosion();
    // A wait that ends at a bad moment isn't started over: nextSpawnAt stays in the past and the
    // portal opens in the first frame that allows it. A queued opening skips the wait, but not the
    // conditions.
    if (active) StepInside();
    else if (portalOut) StepPortal();
    else if ((Time::Now() >= nextSpawnAt || openQueued) && CanOpenNow()) OpenPortalAt(PickSpot(), false);
}

// It has been entered: it swells and is gone.
void CrepeDimension::StepImplosion() {
    // Halfway, at 0.07 seconds, OutCubic gives 0.875 and the door is drawn at about 1.44 of its
    // size; it ends near 1.5.
    const float k = float(Time::Now() - *implodeAt) / ImplodeSeconds;
    if (k >= 1) {
        implodeAt.reset();
        return HidePortal();
    }
    door.Advance(ImplodeSpeed);
    door.Draw(portalAt, {.open = 1 + 0.5f * Ease::OutCubic(Clamp01(k)), .age = float(Time::Now() - portalOpenedAt), .keyTurnedAt = keyOpenedAt});
}

void CrepeDimension::StepPortal() {
    const auto age = float(Time::Now() - portalOpenedAt);
    const float left = portalSeconds - age;
    // The next wait starts only when an unused portal has gone, not when it opened.
    if (left <= 0 || Homeward::Quiet()) {
        HidePortal();
        return ScheduleNext();
    }
    const bool ready = age > OpenSeconds, hover = ready && Hovered();
    // The smaller of the two wins, so one line both opens and closes the door: with 0.15 seconds
    // left it is at most half open.
    const float open = std::min(Ease::OutCubic(Clamp01(age / OpenSeconds)), Clamp01(left / CloseSeconds));
    door.Advance(hover ? HoverSpeed : TunnelSpeed);
    // Rounded up, so the last scallop stays until the time is over.
    door.Draw(portalAt, {.open = open, .age = age, .scallops = CeilToInt(Clamp01(left / portalSeconds) * CrepePortalArt::Scallops),
                         .hover = hover, .keyTurnedAt = keyOpenedAt});
    if (age > StampAfter && left > CloseSeconds) stamp.Show(portalAt, Platform::IsMobile() ? MobileStampScreen : clickStampScreen, open);
    else stamp.Hide();
    if (ready && Pressed()) Enter();
}

bool CrepeDimension::Hovered() const { return PointerSource::Reaches(portalAt, CrepeDoor::Diameter() / 2 + Padding); }

bool CrepeDimension::Pressed() const {
    // With touch, only taps count and the mouse isn't asked. TryPress has to come before the
    // distance, since it fills in `tap`. The brush's radius widens the reach.
    if (Vec2 tap; TouchBrushes::Active()) return TouchBrushes::TryPress(tap, Time::Now() - portalOpenedAt) && Distance(tap, portalAt) <= TouchReach();
    return PointerSource::Down() && Hovered();
}

void CrepeDimension::HidePortal() {
    portalOut = false;
    door.Hide();
    stamp.Hide();
}

void CrepeDimension::ReturnDoor(float open) {
    // A portal that is out draws the door itself, and an implosion still running hides it at its
    // end; neither may be disturbed from here.
    if (portalOut || (open <= 0.01f && implodeAt)) return;
    if (open <= 0.01f) return door.Hide();
    // An age well past OpenSeconds, for a door that is not just opening.
    constexpr float LongOpen = 10;
    door.Advance(TunnelSpeed);
    door.Draw(portalAt, {.open = std::min(open, 1.5f), .age = LongOpen});
}

// --- Life ---

void CrepeDimension::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &CrepeDimension::OnRunReset);
    door.Build(GetNode());
    stamp.Build(GetNode());
    border.Build(GetNode(), borderSortingOrder);
    // The first portal has to wait its turn like the later ones.
    ScheduleNext();
}

void CrepeDimension::Destroyed() {
    // BorderShown belongs to the class and outlives this object, so it must not stay on.
    active = BorderShown = false;
    remaining = 0;
}

} // namespace Marrowvane
