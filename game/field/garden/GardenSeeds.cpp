// Seeds: how landings, kills and minions set them free, and what becomes of one when the bed is full.

#include "garden/Garden.h"
#include "garden/GardenView.h"
#include "pickups/PickupSystem.h"
#include "platform/TimeDirector.h"
#include "progression/RelicCatalog.h"
#include "progression/SkillTreeSystem.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "run/SpecialKeys.h"

namespace Marrowvane {
namespace {

// The gauge: landings charge it, time too; at its threshold, another one each time, a seed is free.
constexpr float BaseChance = 0.03f, PitySeconds = 8, GaugeCap = 3;
// Lowest and highest threshold. At a seed power of 1, time alone needs 4.8 to 11.2 seconds from an
// empty gauge; at the base chance, landings alone need 20 to 47.
constexpr Vec2 Threshold{0.6f, 1.4f};
constexpr float CooldownSeconds = 1.8f, CooldownChanceGain = 3, MinionCooldown = 3;
constexpr double LandingMemory = 2;  // seconds in which a seed still comes from the last landing

// ArriveFertilize and CancelFertilize take off the same portion that LaunchSeed announces, so all
// of them have to use this value.
constexpr float Fertilizer = 0.25f;  // what a seed does for a plant when there is no room for another
constexpr float KillStagger = 0.08f, ReserveInterval = 0.06f;

float SeedPower() { return SkillTreeSystem::Instance ? SkillTreeSystem::Instance->SeedPowerMultiplier() : 1; }

} // namespace

// As a share of one, this is both what a landing of weight 1 adds to the gauge and what shortens
// the cooldown.
float Garden::SeedDropChance() const {
    static const EffectTarget SeedDrop(SpecialKeys::SeedDrop);
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    return std::max(0.f, BaseChance + (skills ? skills->SpecialChance(SeedDrop) : 0));
}
// Seconds in which time alone adds 1 to the gauge: 8 at a power of 1, 4 at a power of 2. The lower
// bound keeps the division from zero and the result at 160 or less.
float Garden::SeedPitySeconds() const { return PitySeconds / std::max(0.05f, SeedPower()); }
// A better chance also shortens the gap between seeds. With a power of 1 and a chance of 0.03 it
// is 1.8 / 1.09, about 1.65 seconds.
float Garden::SeedCooldown() const { return CooldownSeconds / std::max(0.05f, SeedPower() * (1 + CooldownChanceGain * SeedDropChance())); }

// --- The gauge ---

void Garden::ResetGauge() {
    // Below the lowest threshold of 0.6, so a fresh gauge doesn't release a seed at once.
    state.gauge = 0.5f;
    state.threshold = Random::Range(Threshold.x, Threshold.y);
    // With both times long ago, no cooldown holds the first seed back and none is put down to an
    // old landing.
    state.lastSeedAt = lastLandingAt = Time::LongAgo;
}

void Garden::FillGauge(float seconds) {
    state.gauge = std::min(GaugeCap, state.gauge + seconds / SeedPitySeconds());
    TryReleaseSeed();
}

bool Garden::ReportLanding(Vec2 at, int weight) {
    if (!unlocked || Homeward::Quiet()) return false;
    // Place and time are noted before the try below, which reads them to decide where the seed
    // starts.
    lastLanding = at;
    lastLandingAt = Time::Now();
    // A weight under 1 counts as 1. The cap keeps a long blocked gauge from storing up an endless
    // row of seeds.
    state.gauge = std::min(GaugeCap, state.gauge + SeedDropChance() * float(std::max(1, weight)));
    return TryReleaseSeed();
}

// What fails leaves the gauge charged.
bool Garden::TryReleaseSeed() {
    const double now = Time::Now();
    // Quiet is asked here again because FillGauge comes without asking.
    if (state.gauge < state.threshold || Homeward::Quiet() || now - state.lastSeedAt < double(SeedCooldown())) return false;

    const bool fromLanding = now - lastLandingAt <= LandingMemory;
    const Rect field = PlayfieldBounds::PlayfieldRect;
    // A seed from time drops straight into a free slot. If there is none, it starts at the left
    // edge of the field and LaunchSeed turns it into fertilizer or reserve. Only when that fails
    // too does the try fail, with gauge and threshold unchanged.
    if (fromLanding ? !LaunchSeed(SeedSource::Landing, lastLanding)
                    : !DropNaturalSeed() && !LaunchSeed(SeedSource::Landing, {field.Left() + 0.5f, field.Centre().y})) return false;
    // Only the threshold is taken off, the rest carries over: 1.5 at a threshold of 0.9 leaves 0.6
    // for the next seed.
    state.gauge -= state.threshold;
    state.threshold = Random::Range(Threshold.x, Threshold.y);
    // Has to read the old lastSeedAt before replacing it. Whatever Unseen returns for the time
    // since the cooldown ended is credited, so the next cooldown may end sooner.
    state.lastSeedAt = now - TimeDirector::Unseen(now - state.lastSeedAt - double(SeedCooldown()));
    if (fromLanding) OnSeedLaunched(lastLanding);
    return true;
}

// --- Other sources ---

bool Garden::TryAddSeed(SeedSource source, Vec2 from) {
    if (!unlocked) return false;
    if (source == SeedSource::Natural) return DropNaturalSeed();
    if (source == SeedSource::Minion) {
        // These are the three places LaunchSeed would try. Asking first means that a full garden
        // doesn't use up the minion's cooldown.
        const bool full = FreeSlots() <= 0 && LeastGrown() < 0 && state.reserve >= capacity;
        if (full || Time::Now() < state.nextMinionSeedAt) return false;
        state.nextMinionSeedAt = Time::Now() + double(MinionCooldown);
    }
    return LaunchSeed(source, from);
}

void Garden::OnLevelKilled() {
    if (!level || level->InPreview() || !unlocked || Homeward::Quiet()) return;
    const LevelDef* killed = level->CurrentLevel();
    const bool boss = killed && killed->isBoss;
    const float seeds = std::max(0.f, SkillTreeSystem::Relic(RelicStat::KillSeedExtra)) + (boss ? 2.f : 1.f) * SeedPower();
    // The fraction becomes a chance: 1.3 gives one seed for certain and a second in 30 of 100
    // cases, so the average stays 1.3.
    const int count = FloorToInt(double(seeds)) + (Random::Roll(seeds - std::floor(seeds)) ? 1 : 0);
    // The first seed that finds no place ends the loop, since the rest wouldn't find one either.
    // The others start 0, 0.08, 0.16 seconds later and so on.
    for (int i = 0; i < count; ++i)
        if (!LaunchSeed(boss ? SeedSource::BossKill : SeedSource::Kill, level->LastHitPosition(), KillStagger * float(i))) return;
}

// --- On their way ---

// To a free slot; else to the smallest plant, which grows by it; else into the reserve.
bool Garden::LaunchSeed(SeedSource source, Vec2 from, float delay) {
    // Landings let seeds hop on the field first.
    PickupSystem* field = source == SeedSource::Landing ? PickupSystem::Instance : nullptr;
    GardenView* view = GardenView::Instance;
    if (const int slot = ReserveSlot(source); slot >= 0) {
        // If neither the field nor the view takes the seed, it arrives at once. The rules thus
        // work without anything to show them.
        const bool flies = (field && field->SpawnSeed(from, slot, false)) || (view && view->TryLaunchSeed(from, slot, source, delay));
        if (!flies) ArriveSeed(slot);
        return true;
    }
    if (const int slot = LeastGrown(); slot >= 0) {
        Plant& plant = state.plants[std::size_t(slot)];
        // Counted before the flight begins, so that LeastGrown already sees it and several seeds
        // in a row spread over the plants. ArriveFertilize takes it off again.
        plant.fertilizer += Fertilizer;
        // Kept in case the plant is picked before the seed lands, which then plants a new one from
        // this source.
        plant.fertilizerSource = source;
        const bool flies = (field && field->SpawnSeed(from, slot, true)) || (view && view->TryLaunchFertilize(from, slot, delay));
        if (!flies) ArriveFertilize(slot);
        return true;
    }
    if (state.reserve >= capacity) return false;
    // The reserve grows at once and the flight is mere show, so nobody waits for its arrival or
    // minds if it can't start.
    ++state.reserve;
    if (!(field && field->SpawnSeed(from, -1, false)) && view) view->TryLaunchReserve(from, delay);
    return true;
}

bool Garden::DropNaturalSeed() {
    const int slot = ReserveSlot(SeedSource::Natural);
    if (slot < 0) return false;
    if (!GardenView::Instance || !GardenView::Instance->TryDropSeed(slot, 0)) ArriveSeed(slot);
    return true;
}

// Plants one seed a call at most, 0.06 seconds apart. The next time is set even if the drop fails,
// but the reserve shrinks only when it worked.
void Garden::PlantReserve() {
    if (state.reserve < 1 || Time::Now() < nextReserveAt || FreeSlots() <= 0) return;
    nextReserveAt = Time::Now() + double(ReserveInterval);
    if (DropNaturalSeed()) --state.reserve;
}

// Fertilizer that is under way counts as grown.
int Garden::LeastGrown() const {
    int least = -1;
    // A plant at 0.3 with one portion on its way counts as 0.55 and so gives way to one at 0.5.
    const auto height = [&](int slot) { return GetPlant(slot).progress + GetPlant(slot).fertilizer; };
    for (int slot = 0; slot < MaxPlants; ++slot)
        if (GetPlant(slot).Growing() && (least < 0 || height(slot) < height(least))) least = slot;
    return least;
}

// --- Where they arrive ---

void Garden::ArriveSeed(int slot) {
    // A flight whose slot was cancelled meanwhile may still end here; without the mark it plants
    // nothing.
    if (!GetPlant(slot).incoming) return;
    state.plants[std::size_t(slot)].incoming = false;
    if (unlocked) PlantAt(slot, GetPlant(slot).source, true);
}

void Garden::ArriveFertilize(int slot) {
    // The announced portion goes first, whatever becomes of the seed; otherwise the plant would
    // count as taller than it is.
    CancelFertilize(slot);
    if (!unlocked) return;
    if (!GetPlant(slot).Growing()) {
        // Picked meanwhile: the seed takes the place.
        if (GetPlant(slot).Free() && GetPlant(slot).placed && FreeSlots() > 0) return PlantAt(slot, GetPlant(slot).fertilizerSource, true);
        // The plant has ripened or its slot can't be used, so the seed goes to the smallest one
        // still growing, or else into the reserve. At full capacity it is lost.
        slot = LeastGrown();
        if (slot < 0) {
            state.reserve = std::min(capacity, state.reserve + 1);
            return;
        }
    }
    Plant& plant = state.plants[std::size_t(slot)];
    plant.progress = std::min(1.f, plant.progress + Fertilizer);
    OnFertilized(slot);
    if (plant.progress >= 1) Ripen(slot);
}

void Garden::CancelSeed(int slot) {
    if (GetPlant(slot).incoming) state.plants[std::size_t(slot)].incoming = false;
}

void Garden::CancelFertilize(int slot) {
    // Takes off one portion, as others may still be flying to the same plant: 0.5 becomes 0.25.
    if (GetPlant(slot).fertilizer > 0) state.plants[std::size_t(slot)].fertilizer = std::max(0.f, GetPlant(slot).fertilizer - Fertilizer);
}

} // namespace Marrowvane
