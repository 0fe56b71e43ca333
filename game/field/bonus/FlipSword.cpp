/*
 * Runs the flip sword as a chain of phases: it waits, falls in, stands ready, flies once touched,
 * and is flipped on in the air until it comes down and strikes. Update takes one step of the
 * current phase and then refreshes the label. Phases share one clock, which Enter and Throw
 * restart and Progress reads. The score lives from one summon to the next or to a reset and sets
 * the reach of the throws and the strength of the effects. Damage left over by a kill sends the
 * sword on a further hop before it fades.
 */
#include "bonus/FlipSword.h"

#include "engine/core/Ease.h"
#include "audio/AudioPool.h"
#include "bonus/CrepeSlam.h"
#include "effects/ImpactFx.h"
#include "effects/LevelBurstFx.h"
#include "effects/PokeFx.h"
#include "effects/ScreenFx.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "kit/UiMotion.h"
#include "persistence/PlayLog.h"
#include "platform/IntensityDirector.h"
#include "platform/TimeDirector.h"
#include "progression/Achievements.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/ErosionMask.h"

namespace Marrowvane {
namespace {

// Seconds. The wait runs on game time, as all but the pause after a strike.
constexpr float SummonSeconds = 0.3f, ReadySeconds = 14, DimSeconds = 3, FadeSeconds = 0.4f;
constexpr float SummonZoom = 3.2f, SummonSpin = -540, FadeRise = 0.6f;

constexpr float ArmDelay = 0.04f;       // of a throw, before it can be flipped
constexpr float ArmDistance = 1.15f;    // touch reaches that it must be away from the last touch
constexpr float HottestFlips = 14, FlashFlips = 7;
constexpr float HitPadding = 0.03f;

float Reach() { return FlipRules::Reach(FlipBlade::Height()); }

} // namespace

// Where there is no skill tree at all, the sword counts as unlocked.
bool FlipSword::Unlocked() { return DebugAlwaysUnlocked || !SkillTreeSystem::Instance || SkillTreeSystem::Instance->FlipSwordUnlocked(); }

void FlipSword::Enter(Phase next) {
    phase = next;
    phaseStart = Time::Now();
}

// Share of the phase or throw that has passed, held within 0 and 1. The floor of 0.05 seconds
// prevents a division by zero.
float FlipSword::Progress(float seconds) const { return float(Clamp01((Time::Now() - phaseStart) / double(std::max(0.05f, seconds)))); }

void FlipSword::Update() {
    switch (phase) {
    case Phase::Dormant: StepDormant(); break;
    case Phase::Summon: StepSummon(); break;
    case Phase::Ready: StepReady(); break;
    case Phase::Flight: StepFlight(); break;
    case Phase::Landed: StepLanded(); break;
    case Phase::Carry: StepCarry(); break;
    case Phase::Fade: StepFade(); break;
    }
    // Comes after the step, so the label sees the new place and a phase that the step may have
    // changed.
    StepLabel();
}

// --- It comes ---

void FlipSword::StepDormant() {
    if (!Unlocked() || TimeDirector::IsPaused() || Homeward::Quiet() || CrepeSlam::Running()) return;
    // A queued summon skips the chance but not the checks above; it waits until they pass.
    if (boonSummonQueued) return Summon();
    if (FlipRules::Comes(float(Time::Now() - waitingSince), Time::Delta())) Summon();
}

void FlipSword::Summon() {
    // Cleared before the sprite is looked for, so a failed summon isn't tried again in each frame;
    // the wait starts over instead.
    boonSummonQueued = false;
    if (!blade.ChooseSprite(art)) {
        waitingSince = Time::Now();
        return;
    }
    PlayLog::Count(PlayLog::Feature::FlipSummoned);
    // Keeps the centre 0.6 blade heights from the edges of the field.
    const Rect room = PlayfieldBounds::PlayfieldRect.Grown(-0.6f * FlipBlade::Height());
    blade.ground.x = Random::Range(room.Left(), room.Right());
    blade.ground = PlayfieldBounds::InSight({blade.ground.x, Random::Range(room.Bottom(), room.Top())}, Vec2{0.25f, 1} * FlipBlade::Height());
    Enter(Phase::Summon);
    score = FlipRules::NewScore();
    carryDamage = 0;
    carriesDone = 0;
    windowOpen = false;
    blade.spin = SummonSpin;
    blade.height = 0;
    blade.zoom = SummonZoom;
    // Takes off the cut and the wobble that the last strike may have left.
    blade.PullOut();
    blade.Show(true);
    // Poses the sword for this very frame, or it would be shown with the transforms of its last
    // appearance.
    StepSummon();

    if (ScreenFx::Instance) ScreenFx::Instance->Flash(Color::White(), 0.3f, 0.18f, FxWeight::Big);
    trail.Burst(blade.Foot(), 26, 7);
    if (AudioPool::Instance) AudioPool::Instance->PlayUnlock();
}

void FlipSword::StepSummon() {
    // The sword shrinks from 3.2 times its size and makes one and a half turns, fast at first. It
    // is opaque after 12 percent of the time. ShowArrival follows Apply because it replaces some
    // of what Apply sets.
    const float t = Progress(SummonSeconds), landed = Ease::OutCubic(t);
    blade.zoom = Lerp(SummonZoom, 1.f, landed);
    blade.spin = SummonSpin * (1 - landed);
    blade.Apply(0);
    blade.ShowArrival(Clamp01(t / 0.12f), landed);
    if (t >= 1) Plant();
}

void FlipSword::Plant() {
    blade.height = 0;
    blade.zoom = 1;
    // Needed when DebugFlip cuts the fall short: at −400 degrees the nearest whole turn is −360.
    // After a full fall the spin is 0 already.
    blade.spin = FlipArc::PlantedAngle(blade.spin, 0);
    blade.Plant();
    Enter(Phase::Ready);

    trail.Ring(blade.Foot(), 2.4f * FlipBlade::Height(), Color::White());
    trail.Burst(blade.Centre(), 34, 6);
    if (ScreenFx::Instance) ScreenFx::Instance->Flash(FlipArt::Gold, 0.3f, 0.24f, FxWeight::Big);
    if (LevelBurstFx::Instance) LevelBurstFx::Instance->Shake(0.12f, 0.2f, FxWeight::Big);
    if (ImpactFx::Instance) ImpactFx::Instance->Emit(blade.Foot(), 0.8f, FlipArt::Gold, Color::White());
    if (ErosionMask::Instance) ErosionMask::Instance->StampRaw(blade.Foot(), 0.3f, 0.35f, 2.4f);
    TimeDirector::Hitstop(0.07f, 0.25f);
    if (AudioPool::Instance) AudioPool::Instance->PlayFlipImpact(0.7f);
}

void FlipSword::StepReady() {
    blade.Apply(0);
    const auto waited = float(Time::Now() - phaseStart);
    // With reduced flashing or motion the pulse stands still at its middle.
    const float pulse = GameSettings::ReduceFlashing() || UiMotion::Reduced() ? 0.5f : 0.5f + 0.5f * std::sin(4.5f * waited);
    // Patience stays 1 for 11 seconds and falls to 0 at 14. After 12.5 seconds it is 0.5, and the
    // light is at 0.65.
    const float patience = Clamp01((ReadySeconds - waited) / DimSeconds), lit = 0.3f + 0.7f * patience;
    blade.SetBody(0.45f + 0.55f * patience, Lerp(FlipArt::Gold, Color::White(), 0.2f + 0.5f * pulse));
    blade.SetShine((0.25f + 0.3f * pulse) * lit);
    blade.SetGlow(FlipArt::Gold.WithAlpha((0.35f + 0.35f * pulse) * lit));
    // Asked before the time limit, so a touch in the last frame still launches. Apply has run by
    // then, and the bounds are those of this frame.
    if (Touched()) return Launch();
    if (waited < ReadySeconds) return;
    if (AudioPool::Instance) AudioPool::Instance->PlayFlipFade();
    Enter(Phase::Fade);
    Missed();
}

// --- The hand ---

// To pass over it is enough. With the cursor's circle a round place counts, else the blade itself.
bool FlipSword::Touched() const {
    if (TimeDirector::IsPaused()) return false;
    const bool circle = SkillTreeSystem::Instance && SkillTreeSystem::Instance->CursorCircleUnlocked();
    const Rect body = blade.Bounds().Grown(HitPadding);
    if (TouchBrushes::Active()) {
        // A finger counts with its own radius on top of the reach, a pointer as a single point.
        const float finger = TouchBrushes::FingerRadius();
        return circle ? TouchBrushes::AnyFingerWithin(blade.Centre(), finger + Reach()) : TouchBrushes::AnyFingerTouchesRect(body.Min(), body.Max(), finger);
    }
    const auto pointer = PointerSource::WorldPosition();
    if (!pointer || PointerSource::OverUI()) return false;
    return circle ? Distance(*pointer, blade.Centre()) <= Reach() : body.Contains(*pointer);
}

// --- It flies ---

void FlipSword::Throw(const FlipArc& next) {
    arc = next;
    // A flip stays in the Flight phase, so the clock is restarted here and not through Enter.
    phaseStart = Time::Now();
    // Shut again for the new throw, which also lets the window's sound play once more.
    windowOpen = false;
    lastHitPoint = blade.Centre();
}

void FlipSword::Launch() {
    Enter(Phase::Flight);
    blade.zoom = 1;
    blade.PullOut();
    // Starts from the pose the blade has at this moment, so the path joins without a jump.
    Throw(FlipArc::Next(blade.ground, blade.height, blade.spin, score.flips, FlipBlade::Height()));
    blade.Punch();
    label.Punch();

    trail.Burst(blade.Centre(), 18, 4, arc.Direction());
    trail.Streak(blade.Centre(), arc.to - arc.from, 1.4f * FlipBlade::Height(), FlipArt::Gold);
    if (PokeFx::Instance) PokeFx::Instance->Emit(blade.Foot(), 1.6f, true);
    if (AudioPool::Instance) AudioPool::Instance->PlayFlipLaunch();
    if (TouchBrushes::Active()) TouchHaptics::Event(HapticEvent::FlipLaunch);
}

void FlipSword::Travel(float t) {
    blade.ground = arc.GroundAt(t);
    blade.height = arc.HeightAt(t);
    blade.spin = arc.SpinAt(t);
    blade.Apply(arc.peak);
}

// It must first leave the touch that threw it, or a hand that rests would flip it for ever.
bool FlipSword::WindowOpen(float t) const {
    // The delay is compared with the share of the flight, not with seconds. Once the flips are
    // used up the window stays shut, and the sword has to come down.
    if (t < ArmDelay || score.flips >= FlipScore::MaxFlips) return false;
    const float touch = Reach() + (TouchBrushes::Active() ? TouchBrushes::FingerRadius() : 0);
    // With a touch radius of 2 the sword must be 2.3 away, or less if the arc is too short for
    // that. The centre includes the height, so rising counts as leaving too.
    return Distance(lastHitPoint, blade.Centre()) >= std::min(touch * ArmDistance, arc.LongestArming());
}

void FlipSword::StepFlight() {
    const float t = Progress(arc.seconds);
    Travel(t);
    const bool open = WindowOpen(t);
    // Stores the new state and compares it with the old one, so the sound plays when the window
    // opens and not while it stays open.
    if (std::exchange(windowOpen, open) != open && open && AudioPool::Instance) AudioPool::Instance->PlayFlipWindow();

    // It pulses as it comes down: now!
    const Color heat = FlipArt::Heat(score.flips);
    // 0 until 55 percent of the flight, then rising to 1 at the end; at 77.5 percent it is 0.5.
    const float near = Clamp01((t - 0.55f) / 0.45f), hot = Clamp01(float(score.flips) / HottestFlips);
    // Summed up frame by frame because the speed changes; a sine of time times speed would jump.
    // The absolute sine repeats after Pi, so this makes 1.5 pulses a second, and 3 near the
    // ground.
    heatPulse += (1.5f + 1.5f * near) * Pi * Time::Delta();
    const float pulse = GameSettings::ReduceFlashing() ? 0.5f + 0.5f * near : std::abs(std::sin(heatPulse));
    blade.SetBody(1, open ? Lerp(heat, Color::White(), 0.35f + 0.5f * near * pulse) : heat);
    blade.SetShine(open ? 0.5f + 0.4f * pulse : 0.28f + 0.18f * hot);
    blade.SetGlow(heat.WithAlpha(open ? 0.8f : 0.3f + 0.25f * hot));
    blade.FadeGlowWithHeight();
    trail.DropGhost(blade, heat, score.flips);

    // The flip goes before the strike, so a touch in the last frame of the flight still saves the
    // throw.
    if (open && Touched()) Flip();
    else if (t >= 1) Impact();
}

void FlipSword::Flip() {
    // Counted first: the next throw, the colours and the sounds below go by the new number of
    // flips.
    score.Add();
    PlayLog::Count(PlayLog::Feature::FlipHit);
    if (score.multiplier >= Achievements::FlipMultNeeded) Achievements::Unlock(AchId::Twelvefold);
    const float tall = FlipBlade::Height();
    Throw(FlipArc::Next(blade.ground, blade.height, blade.spin, score.flips, tall));
    blade.Punch();
    label.Punch();
    label.Echo();

    const float k = Clamp01(float(score.flips) / HottestFlips);
    const auto n = float(score.flips);
    const Color heat = FlipArt::Heat(score.flips);
    // Throw has just stored this as the place of the touch, while the arc is already the next one.
    // So the effects start here and point along the new way.
    const Vec2 at = lastHitPoint;
    const FxWeight weight = n > FlashFlips ? FxWeight::Big : FxWeight::Small;
    trail.Ring(at, (1.3f + 1.1f * k) * tall, heat);
    trail.Streak(at, arc.to - arc.from, (1.6f + 1.4f * k) * tall, heat);
    trail.Burst(at, 12 + 2 * score.flips, 5 + 0.5f * n);
    trail.Burst(at, 8 + 2 * score.flips, 7 + 0.7f * n, arc.Direction());
    // Half way to white: a heat of green 0.66 and blue 0.28 flashes with 0.83 and 0.64.
    if (ScreenFx::Instance) ScreenFx::Instance->Flash({1, 1 - (1 - heat.g) / 2, 1 - (1 - heat.b) / 2}, 0.16f + 0.2f * k, 0.16f, weight);
    if (LevelBurstFx::Instance) LevelBurstFx::Instance->Shake(0.05f + 0.12f * k, 0.14f, weight);
    if (PokeFx::Instance) PokeFx::Instance->Emit(at, 1.6f + k, true);
    // The stop grows from 0.04 to 0.075 with the flips, and a busy field shortens it by up to 45
    // percent.
    TimeDirector::Hitstop((0.04f + 0.035f * k) * (1 - 0.45f * Clamp01(IntensityDirector::Density())), 0.22f - 0.12f * k);
    if (AudioPool::Instance) {
        AudioPool::Instance->PlayFlip(score.flips);
        AudioPool::Instance->PlayHeavyHit(0.3f + 0.35f * k);
    }
}

// --- It has struck ---

void FlipSword::StepLanded() {
    blade.Apply(0);
    // Waits for the wobble, which runs on real time, so this doesn't use the phase clock.
    if (blade.PlantedFor() < double(FlipBlade::PlantSeconds)) return;
    if (carryDamage <= 0) return Enter(Phase::Fade);
    Enter(Phase::Carry);
    // Frees the blade before the hop, or it would fly with its lower end still cut off.
    blade.PullOut();
    Throw(FlipArc::Carry(blade.ground, blade.spin, FlipBlade::Height()));
}

void FlipSword::StepCarry() {
    float t = Progress(arc.seconds);
    if (t >= 1 && LevelController::Instance && LevelController::Instance->IsKilling()) {
        // Moving the start along by the frame's time holds the clock at the end, and a t below 1
        // keeps the strike at the bottom from running.
        phaseStart += double(Time::Delta());  // it waits in the air until the next fruit stands
        t = 0.999f;
    }
    Travel(t);
    blade.SetBody(1, FlipArt::Cold);
    blade.SetShine(0.2f);
    blade.SetGlow(FlipArt::Cold.WithAlpha(0.4f));
    blade.FadeGlowWithHeight();
    trail.DropGhost(blade, FlipArt::Cold, score.flips);
    if (t >= 1) CarryImpact();
}

void FlipSword::StepFade() {
    const float t = Progress(FadeSeconds), alpha = 1 - t;
    // The blade is still planted if it has struck or stood ready, so as it rises Apply uncovers
    // more of it.
    blade.height += FadeRise * Time::Delta();
    blade.Apply(0);
    blade.SetBody(alpha, FlipArt::Heat(score.flips));
    blade.SetShine(0.3f * alpha);
    blade.SetGlow(FlipArt::Gold.WithAlpha(0.4f * alpha));
    if (t < 1) return;
    // Set without Enter, as the Dormant phase goes by the waiting time below and not by the phase
    // clock.
    phase = Phase::Dormant;
    Hide();
    waitingSince = Time::Now();
}

void FlipSword::StepLabel() {
    // In the fade the number goes after 0.24 of the 0.4 seconds, before the sword has vanished.
    const bool shown = phase == Phase::Flight || phase == Phase::Landed || phase == Phase::Carry || (phase == Phase::Fade && Progress(FadeSeconds) < 0.6f);
    if (shown) label.Show(blade.Centre(), score.multiplier, score.flips);
    else label.Hide();
}

// --- Life ---

void FlipSword::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &FlipSword::ClearNow);
    // First of the four, because the others take their sprites and materials from the art while
    // they are built.
    art.Paint();
    blade.Build(GetNode(), art);
    trail.Build(GetNode(), art);
    label.Build(GetNode());
    waitingSince = Time::Now();
}

void FlipSword::Hide() {
    blade.Show(false);
    trail.Hide();
    label.Hide();
}

// Breaks off whatever phase is running, with no strike and no pay. A queued summon and a waiting
// carry are dropped too, so nothing reaches into the next run.
void FlipSword::ClearNow() {
    phase = Phase::Dormant;
    boonSummonQueued = windowOpen = false;
    score = {};
    carryDamage = 0;
    carriesDone = 0;
    trail.ClearSparks();
    Hide();
    waitingSince = Time::Now();
}

void FlipSword::SummonNow() {
    // Does nothing while a sword is out, and doesn't go through the checks that StepDormant makes.
    if (phase == Phase::Dormant) Summon();
}

// Pushes the sword one step on without asking for a touch or an open window. In the later phases
// it does nothing.
void FlipSword::DebugFlip() {
    switch (phase) {
    case Phase::Dormant: return Summon();
    case Phase::Summon: return Plant();
    case Phase::Ready: return Launch();
    case Phase::Flight: return Flip();
    default: break;
    }
}

} // namespace Marrowvane
