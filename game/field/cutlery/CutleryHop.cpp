// How a piece hops: wind-up, flight, landing, wobble; and how it drops in from the sky.

#include "cutlery/CutleryInstance.h"

#include "engine/picture/Renderer.h"
#include "engine/sound/Sound.h"
#include "audio/AudioPool.h"
#include "bonus/CrepeDimension.h"
#include "bonus/CrepeSlam.h"
#include "effects/ImpactFx.h"
#include "effects/LevelBurstFx.h"
#include "kit/UiMotion.h"
#include "landing/LandingResolver.h"
#include "persistence/PlayLog.h"
#include "platform/FieldScale.h"
#include "platform/PerfMarks.h"
#include "platform/TimeDirector.h"
#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidPerks.h"
#include "run/CutleryTable.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "run/UpgradeSystem.h"
#include "toys/VoidMagnet.h"

namespace Marrowvane {
namespace {

constexpr float ReferenceFlight = 0.45f;  // a flight of this length is a plain hop
constexpr float ShortestStep = 0.01f;
constexpr float PushedReach = 0.75f, PushedScatter = 0.35f;  // in ranges of a hop: along the push, and to any side of it
constexpr float PortalGap = 0.05f;                           // beside the crepe that comes down
constexpr float ShakeSeconds = 0.13f, ShakeShare = 0.5f;
constexpr float WobbleFades = 4, LeanFades = 5, DropTiltFades = 15;  // how quickly each comes to rest
constexpr float SinkShare = 0.15f;                                   // of the settling, in which it sinks into the fruit
constexpr float DropTilt = 25, DropSplash = 0.35f;                   // degrees; strength

float Share(double since, float seconds) { return float(Clamp01((Time::Now() - since) / std::max(seconds, ShortestStep))); }

// Where a piece is at t of its flight. `hang` is the share of the flight that it hangs at the top.
struct FlightPoint {
    float way;           // along the ground, 0 to 1
    float stretch;       // 1 at both ends, 0 at the top
    float hanging = -1;  // 0 to 1 while it hangs

    // Fast off the ground, slow over the top, fast down. The middle passes evenly, and the ways up and down join it without
    // a jerk; a plain hop has a short middle too, or the piece would leap at its top.
    static FlightPoint At(float t, float hang) {
        constexpr float Edge = 0.42f, ShortestMiddle = 0.25f;  // the way covered when the middle begins
        const float middle = std::max(hang, ShortestMiddle), rise = (1 - middle) / 2, speed = (1 - 2 * Edge) / middle;
        if (t > 1 - rise) {
            const FlightPoint mirrored = At(1 - t, hang);
            return {1 - mirrored.way, mirrored.stretch};
        }
        if (t >= rise) return {Edge + (t - rise) * speed, 0, hang > 0 ? (t - rise) / middle : -1};
        const float left = 1 - t / rise, even = speed * rise;
        return {Edge - even * left - (Edge - even) * left * left, left};
    }
};

} // namespace

// --- Taking off ---

bool CutleryInstance::TryHop(HopSource source, Vec2 push) {
    if (phase != Phase::Idle || !def || TimeDirector::IsPaused()) return false;
    FinishPromotionNow();
    lastHopSource = source;
    if (!showcase) {
        if (source == HopSource::Manual) ++ManualHops;
        PlayLog::CountHop(source);
    }
    groundStart = GetNode().Position().XY();
    settling = false;
    SetClip(0);
    groundTarget = ChooseTarget(push);
    flightDuration = FlightSeconds(*def);
    spinDegrees = ChooseSpin();
    phase = Phase::Windup;
    phaseStart = Time::Now();
    // What landed in the last frame and hops again at once would have done so earlier, with more frames.
    const double since = Time::Now() - landStart;
    if (since < 1.5 * double(Time::Delta())) phaseStart -= TimeDirector::Unseen(since + landedBefore - TimeDirector::UsualFrame);
    return true;
}

Vec2 CutleryInstance::ChooseTarget(Vec2 push) const {
    const Rect field = showcase ? showcaseArea : PlayfieldBounds::PlayfieldRect;
    Vec2 target = Scatter(push, field);
    if (showcase) return target;

    // Not into the open crepe portal.
    if (CrepeDimension::ClearingOn()) {
        const Vec2 ground{0, GroundOffset()};
        for (int tries = 0; tries < 6 && CrepeDimension::InClearing(target + ground); ++tries) target = Scatter(push, field);
        if (CrepeDimension::InClearing(target + ground))
            target = CrepeDimension::PushOutOfClearing(target + ground, {field.x, field.y + ground.y, field.width, field.height}) - ground;
    }

    // Nor under the crepe that is about to come down: beside it, on the nearer side that lies on the field.
    Rect keepOut;
    if (CrepeSlam::KeepOut(keepOut) && keepOut.Contains(target)) {
        const float left = keepOut.Left() - PortalGap, right = keepOut.Right() + PortalGap;
        const bool nearLeft = target.x - keepOut.Left() < keepOut.Right() - target.x;
        const bool goesLeft = nearLeft ? left >= field.Left() : right > field.Right();
        target.x = goesLeft ? left : right;
    }
    return OntoField(target);
}

// Anywhere around, or along a push; what would leave the field is reflected at its edge.
Vec2 CutleryInstance::Scatter(Vec2 push, const Rect& field) const {
    const Vec2 anywhere = Random::InUnitDisc() * def->hopRange;
    const bool pushed = push.SqrLength() >= 1e-10f;
    Vec2 target = groundStart + (pushed ? push.Normalized() * (PushedReach * def->hopRange) + anywhere * PushedScatter : anywhere);
    if (!showcase) VoidMagnet::Redirect(groundStart, target);
    const auto reflected = [](float v, float low, float high) { return Clamp(v < low ? 2 * low - v : v > high ? 2 * high - v : v, low, high); };
    const float x = reflected(target.x, field.Left(), field.Right());
    if (showcase) return {x, reflected(target.y, field.Bottom(), field.Top())};
    return {x, reflected(target.y, OntoField({x, field.Bottom()}).y, OntoField({x, field.Top()}).y)};
}

Vec2 CutleryInstance::OntoField(Vec2 at) const { return PlayfieldBounds::InSight(at, bodyHalf * BaseScale() * NodeScale()); }

float CutleryInstance::FlightSeconds(const CutleryDef& def) {
    float duration = def.flightDuration;
    if (const SkillTreeSystem* tree = SkillTreeSystem::Instance) duration *= tree->FlightDurationMultiplier();
    if (const UpgradeSystem* upgrades = UpgradeSystem::Instance) duration *= upgrades->FlightMultiplier(&def);
    duration = std::max(def.minFlightDuration, duration);
    return duration / std::max<float>(1, BoonSystem::JumpSpeedFactor) / std::max(1.f, VoidPerks::FlightFactor);
}

// Whole turns, so that it lands upright; longer flights turn more often.
float CutleryInstance::ChooseSpin() const {
    const bool clockwise = Random::Value() < 0.5f;
    const float turns = Round(Random::Range(motion.minSpins, motion.maxSpins) * std::sqrt(Clamp(flightDuration / ReferenceFlight, 1.f, 3.5f)));
    return clockwise ? -360 * turns : 360 * turns;
}

// --- In the air ---

void CutleryInstance::StepWindup() {
    const float t = Share(phaseStart, motion.windupSeconds), squash = motion.windupSquash * std::sin(Pi * t);
    PoseOnGround(0, {1 + 0.7f * squash, 1 - squash});
    if (t < 1) return;
    phaseStart = Time::Now() - TimeDirector::Unseen(Time::Now() - phaseStart - double(motion.windupSeconds));
    phase = Phase::Flight;
    if (AudioPool::Instance) AudioPool::Instance->Play(def->launchClip, 0.5f, AudioPool::Channel::Launch, {.jitter = true});
    if (phaseStart < Time::Now()) StepFlight();
}

void CutleryInstance::StepFlight() {
    // Flights longer than a plain hop hang at the top, the more the nearer they are to the tier's own duration.
    const float own = def ? def->flightDuration : ReferenceFlight;
    const float hang = motion.maxHangFraction * Clamp01((flightDuration - ReferenceFlight) / (std::max(own, 0.46f) - ReferenceFlight));
    const float t = Share(phaseStart, flightDuration);
    const FlightPoint at = FlightPoint::At(t, hang);

    GetNode().SetPosition(groundStart + (groundTarget - groundStart) * at.way);
    UpdateOrder();
    const float height = 4 * at.way * (1 - at.way);
    float up = height * (def ? def->maxBounceHeight : 0) * std::sqrt(Clamp(flightDuration / ReferenceFlight, 1.f, 2.5f));
    if (at.hanging >= 0) up += motion.hoverBob * FieldScale::Value() * std::sin(9 * float(Time::Now() - phaseStart)) * std::sin(Pi * at.hanging);
    Pose({0, up}, t * spinDegrees, BaseScale() * Vec2{1 - 0.45f * motion.stretchAmount * at.stretch, 1 + motion.stretchAmount * at.stretch});
    ApplyShadowHeight(height);
    if (t >= 1) Land();
}

// --- Back on the ground ---

void CutleryInstance::Land() {
    const PerfMarks::Stage stage(PerfMarks::Land);
    const bool slam = phase == Phase::Slam;
    GetNode().SetPosition(groundTarget);
    const double before = slam ? 0 : TimeDirector::Unseen(Time::Now() - phaseStart - double(flightDuration));
    TouchDown(lastHopSource == HopSource::Manual, Weight);
    landedBefore = before;
    if (showcase) LandingResolver::Showcase(def, GroundPoint());
    else LandingResolver::Resolve({.def = def, .at = GroundPoint(), .weight = Weight, .by = lastHopSource, .slam = slam});
}

// What every arrival on the ground has in common.
void CutleryInstance::TouchDown(bool manual, int weight) {
    phase = Phase::Idle;
    Stand();
    ApplyShadowHeight(0);
    UpdateOrder();
    if (AudioPool::Instance) {
        const PerfMarks::Stage stage(PerfMarks::LandSound);
        const LevelController* fruit = LevelController::Instance;
        const LevelDef* level = fruit ? fruit->CurrentLevel() : nullptr;
        AudioPool::Instance->PlayLanding(level ? level->surface : nullptr, def, GroundPoint(), weight, manual);
    }
    ShakeOnLanding();
    landStart = Time::Now();
    landedBefore = 0;
    BeginSettle(1, false);
    if (promoDue) BeginPromotion();
}

void CutleryInstance::ShakeOnLanding() const {
    constexpr int LightestTier = 5;
    constexpr double Cooldown = 0.12;
    static double lastAt = Time::LongAgo;
    if (!def || def->tier < LightestTier || def->screenShakeAmount <= 0 || !LevelBurstFx::Instance) return;
    const double now = Time::Real();
    if (now >= lastAt && now - lastAt < Cooldown) return;
    lastAt = now;
    LevelBurstFx::Instance->Shake(def->screenShakeAmount * ShakeShare, ShakeSeconds, FxWeight::Small);
}

void CutleryInstance::BeginSettle(float strength, bool jolt) {
    settling = true;
    settleStart = Time::Now();
    settleScale = strength;
    settleIsJolt = jolt;
}

// It wobbles with its tip in the fruit and sinks in over the first moments.
void CutleryInstance::StepSettle() {
    const float u = Share(settleStart, motion.landSettleSeconds);
    if (u >= 1) {
        settling = false;
        Stand();
        return SetClip(EmbedFraction());
    }
    const float squash = std::sin(4 * Pi * u) * std::exp(-WobbleFades * u) * settleScale * motion.landSquash;
    const float lean = UiMotion::Reduced() ? 0 : std::sin(5 * Pi * u) * std::exp(-LeanFades * u) * settleScale * motion.landWiggleDegrees;
    PoseOnGround(lean, {1 + 0.9f * squash, 1 - squash});
    if (!settleIsJolt) SetClip(Clamp01(u / SinkShare) * EmbedFraction());
}

void CutleryInstance::Jolt(float strength) {
    if (phase != Phase::Idle || !def || (settling && settleScale >= strength)) return;
    BeginSettle(Clamp01(strength), true);
}

// --- From the sky ---

void CutleryInstance::BeginDropIn() {
    if (!def) return;
    dropLateral = false;
    dropFrom = {0, motion.dropHeight};
    phase = Phase::DropIn;
    phaseStart = Time::Now();
    settling = false;
    tilt = Random::Range(-DropTilt, DropTilt);
    Pose(dropFrom, tilt, BaseScale());
    ApplyShadowHeight(1);
    SetClip(0);
}

void CutleryInstance::BeginDropIn(Vec2 fromWorld, float degrees) {
    BeginDropIn();
    if (!def) return;
    dropFrom = GetNode().ToLocal(fromWorld);
    tilt = DeltaAngle(0, degrees);
    Pose(dropFrom, tilt, BaseScale());
}

void CutleryInstance::StepDropIn() {
    const float t = Share(phaseStart, motion.dropSeconds), left = 1 - t;
    Pose({left * left * left * dropFrom.x, (1 - t * t) * dropFrom.y}, tilt * std::exp(-DropTiltFades * t * t),
         BaseScale() * Vec2{1 - 0.4f * motion.stretchAmount * t, 1 + motion.stretchAmount * t});
    ApplyShadowHeight(left);
    if (t < 1) return;
    TouchDown(true, 1);
    if (ImpactFx::Instance) ImpactFx::Instance->Emit(GroundPoint(), DropSplash, Color::White(), Color::White());
}

} // namespace Marrowvane
