/*
 * Decides when a honey jar comes, flies it across the field and runs the honey time that a catch
 * begins. Update first ends a bonus that is over, then starts a jar that is due, then moves the
 * jar and draws. A jar comes from a random edge, by the timer or a queued boon, or from the
 * garden, where it is first reserved and then released. The flags active, jarOut and
 * gardenJarPending each block a new edge launch or reservation, so one jar at most is under way.
 */
#include "bonus/HotTime.h"

#include "audio/AudioPool.h"
#include "bonus/CrepeSlam.h"
#include "effects/LevelBurstFx.h"
#include "hud/HoneyTimeChip.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "persistence/PlayLog.h"
#include "platform/TimeDirector.h"
#include "progression/Achievements.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/Homeward.h"
#include "run/PlayfieldBounds.h"

#include <array>
#include <tuple>

namespace Marrowvane {
namespace {

constexpr float Bend = 2.6f;              // of the way, to one side
constexpr float EdgeMargin = 1;           // jars come and go no nearer to the field's corners
constexpr float BobTexels = 2, BobSeconds = 1.6f;
constexpr float GardenEntry = 19 / 36.f;  // inside the left edge
constexpr double GardenPatience = 1.5;    // seconds that a reserved jar waits for the garden

} // namespace

bool HotTime::IsUnlocked() { return !SkillTreeSystem::Instance || SkillTreeSystem::Instance->HoneyZoneUnlocked(); }

// --- Each frame ---

void HotTime::Update() {
    const double now = Time::Now();
    StepBonus(now);
    // A jar that falls due while MayLaunch says no stays due and comes in the first frame that
    // allows it.
    if ((now >= nextSpawnAt || boonJarQueued) && MayLaunch()) LaunchFromEdge();
    if (gardenJarQueued && !Homeward::Quiet() && CanLaunchFromGarden()) {
        // Cleared before the try, so a reservation that fails is not tried again.
        gardenJarQueued = false;
        Vec2 at;
        if (TryReserveGardenJar(PlayfieldBounds::PlayfieldRect.Centre().y, at)) ReleaseGardenJar();
    }
    // If the garden doesn't release its jar in time, this does, since a pending one holds back all
    // others.
    if (gardenJarPending && now - gardenJarReservedAt > GardenPatience) ReleaseGardenJar();
    jar.StepPopIn(jarOut);
    if (jarOut) StepJar(now);
    jar.Step(jarOut);
    ribbon.Step(active, hotStart, hotUntil);
}

void HotTime::StepBonus(double now) {
    if (!active) return;
    remaining = float(Clamp01((hotUntil - now) / double(std::max(EffectiveDuration(), 0.01f))));
    if (now < hotUntil) return;
    active = false;
    remaining = 0;
    lastEndAt = hotUntil;
}

// --- When a jar comes ---

void HotTime::ScheduleNext() { nextSpawnAt = Time::Now() + double(WaitSeconds(Random::Value())); }

bool HotTime::MayLaunch() const {
    return IsUnlocked() && !jarOut && !gardenJarPending && !active && !TimeDirector::IsPaused() && !Homeward::Quiet() && !CrepeSlam::Running();
}

// From one side of the field to the opposite one.
void HotTime::LaunchFromEdge() {
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    // Half a jar beyond the field, so it starts and ends just outside.
    const Rect outside = field.Grown(jarSize / 2);
    const auto side = std::size_t(Random::Range(0, 4));
    const auto between = [](float low, float high) { return Random::Range(low + EdgeMargin, high - EdgeMargin); };
    const float y1 = between(field.Bottom(), field.Top()), y2 = between(field.Bottom(), field.Top());
    const float x1 = between(field.Left(), field.Right()), x2 = between(field.Left(), field.Right());
    const std::array<std::pair<Vec2, Vec2>, 4> ways{{
        {{outside.Left(), y1}, {outside.Right(), y2}},
        {{outside.Right(), y1}, {outside.Left(), y2}},
        {{x1, outside.Bottom()}, {x2, outside.Top()}},
        {{x1, outside.Top()}, {x2, outside.Bottom()}},
    }};
    std::tie(jarFrom, jarTo) = ways[side];
    BeginDrift();
}

bool HotTime::CanLaunchFromGarden() const {
    return IsUnlocked() && !active && !jarOut && !gardenJarPending && !TimeDirector::IsPaused() && Time::Now() - lastEndAt >= double(gardenPullCooldown);
}

// It picks the path and hands back its start, but nothing flies until ReleaseGardenJar. On false
// jarAt is zero.
bool HotTime::TryReserveGardenJar(float worldY, Vec2& jarAt) {
    jarAt = {};
    if (!CanLaunchFromGarden() || !jar.Built()) return false;
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    float low = field.Bottom() + EdgeMargin, high = field.Top() - EdgeMargin;
    // In a field lower than two margins low would pass high, so both become the middle.
    if (low > high) low = high = field.Centre().y;
    jarFrom = HoneyJar::Snap({field.Left() + GardenEntry, Clamp(worldY, low, high)});
    jarTo = {field.Right() + jarSize / 2, Random::Range(low, high)};
    gardenJarPending = true;
    // Timed as if it came from outside the left edge, so though it starts inside it takes as long
    // as a full crossing.
    gardenJarDuration = Distance({field.Left() - jarSize / 2, jarFrom.y}, jarTo) / std::max(driftSpeed, 0.1f);
    gardenJarReservedAt = Time::Now();
    ScheduleNext();
    jarAt = jarFrom;
    return true;
}

void HotTime::ReleaseGardenJar() {
    // Pending is cleared whatever follows, so a second call does nothing.
    if (!std::exchange(gardenJarPending, false) || active || jarOut || !jar.Built()) return;
    BeginDrift(gardenJarDuration);
    jar.PopIn();
}

void HotTime::RequestJarNow() { boonJarQueued = boonJarQueued || IsUnlocked(); }

// --- Its flight ---

void HotTime::BeginDrift(float seconds) {
    // Whatever way the jar came, it answers a waiting boon.
    boonJarQueued = false;
    const Vec2 way = jarTo - jarFrom;
    driftDuration = seconds > 0 ? seconds : way.Length() / std::max(driftSpeed, 0.1f);
    const Vec2 aside = Vec2{-way.y, way.x}.Normalized() * (Random::Value() < 0.5f ? -Bend : Bend);
    // This is the control point, not a point on the path: the curve passes only half of Bend, 1.3,
    // from the straight line at its middle.
    jarBend = (jarFrom + jarTo) / 2 + aside;
    jarOut = true;
    jarSpawnedAt = Time::Now();
    PlayLog::Count(PlayLog::Feature::HoneySpawned);
    jar.Show();
    PlaceJar(0);
}

void HotTime::StepJar(double now) {
    const float age = float(now - jarSpawnedAt);
    if (age >= driftDuration) {
        HideJar();
        ScheduleNext();
        return;
    }
    PlaceJar(age);
    if (!Caught()) return;
    if (TouchBrushes::Active()) TouchHaptics::Event(HapticEvent::HoneyJar);
    Catch();
}

void HotTime::PlaceJar(float age) {
    const float k = driftDuration > 0 ? Clamp01(age / driftDuration) : 0;
    const Vec2 way = Bezier(jarFrom, jarBend, jarTo, k);
    // The bob is rounded to whole texels so the jar stays on its grid; at age 0.4 it is at its
    // top, 2 texels up.
    jarPosition = HoneyJar::Snap(way) + Vec2{0, Round(BobTexels * std::sin(2 * Pi * age / BobSeconds)) * HoneyJar::Texel};
    jar.Place(jarPosition, way, age, driftDuration - age);
}

void HotTime::HideJar() {
    jarOut = false;
    jar.Hide();
}

// Passing over it is enough.
bool HotTime::Caught() const { return PointerSource::Reaches(jarPosition, jarSize / 2); }

// --- Honey time ---

void HotTime::Catch() {
    // Read before HideJar clears jarOut. TriggerNow may come with no jar out, and then it is the
    // middle of the field.
    const Vec2 at = jarOut ? jarPosition : PlayfieldBounds::PlayfieldRect.Centre();
    HideJar();
    ScheduleNext();
    PlayLog::Count(PlayLog::Feature::HoneyCaught);
    Achievements::Unlock(AchId::Honey);
    TranscendSystem::Split(TranscendSystem::SplitHoney);

    active = true;
    remaining = 1;
    hotStart = Time::Now();
    // A catch during honey time starts it anew at full length and adds nothing to it.
    hotUntil = hotStart + double(EffectiveDuration());

    if (AudioPool::Instance) AudioPool::Instance->PlayHotTime();
    if (LevelBurstFx::Instance) LevelBurstFx::Instance->Shake(0.07f, 0.2f, FxWeight::Essential);
    jar.Burst(at);
    HoneyTimeChip::Launch(at, EffectiveGoldMultiplier(), EffectiveDamageMultiplier());
}

// It only makes a jar due; MayLaunch still decides.
void HotTime::SpawnNow() { nextSpawnAt = Time::Now(); }
void HotTime::TriggerNow() { Catch(); }

void HotTime::ClearNow() {
    // The garden's cooldown counts from a honey time cut short as from one that ran out.
    if (active) lastEndAt = Time::Now();
    active = false;
    remaining = 0;
    gardenJarPending = boonJarQueued = gardenJarQueued = false;
    HideJar();
    jar.Clear();
    ribbon.Hide();
    HoneyTimeChip::ClearAll();
    ScheduleNext();
}

// --- Life ---

void HotTime::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &HotTime::ClearNow);
    jar.Build(GetNode(), sortingOrder);
    ribbon.Build(GetNode());
    ScheduleNext();
}

void HotTime::Destroyed() {
    active = false;
    remaining = 0;
}

} // namespace Marrowvane
