// What a save keeps of the garden, and what developers do with it.

#include "engine/core/Text.h"
#include "engine/picture/Sprite.h"
#include "garden/Garden.h"
#include "persistence/SaveData.h"
#include "progression/RelicSystem.h"
#include "run/LevelController.h"

#include <fmt/format.h>

namespace Marrowvane {
namespace {

std::string Short(float value) { return Text::Number(double(value), "0.#"); }

} // namespace

// Progress that outlives a run is written in any case; reserve and plants only when the run's bed
// really stands. The lists are appended to, so the save has to come with them empty.
void Garden::Export(SaveData& save) const {
    save.specialDrought = state.drought;
    save.gardenBestGps = income.Best();
    save.gardenEncourageCount = harvestsToTicket;
    save.gardenEncouragePending = ticketsOwed;
    // Stored the other way round, as "off"; Import turns it back.
    save.gardenAutoHarvestOff = !autoHarvestEnabled;
    for (const FruitKind kind : state.newKinds) save.specialQueue.push_back(int(kind));
    if (!unlocked || startPending) return;  // the plants of this run don't stand yet
    // Export skips slots that aren't alive, so a seed on its way would be lost if it weren't
    // counted as reserve.
    save.gardenSeedReserve = state.reserve + IncomingCount();  // what flies to the bed hasn't a plant yet
    for (int slot = 0; slot < MaxPlants; ++slot) {
        const Plant& plant = GetPlant(slot);
        // Fertilizer in flight is saved as if it had landed, since flights aren't kept. A plant at
        // 0.9 with one portion of 0.25 under way is saved as 1, not 1.15.
        const float grown = std::min(1.f, plant.progress + plant.fertilizer);
        if (plant.alive) save.gardenPlants.push_back({slot, int(plant.kind), grown, plant.fruit ? plant.fruit->id : "", plant.place.x, plant.place.y});
    }
}

// Builds the garden from a save and trusts none of its numbers: counts are clamped, and bad or
// doubled entries are dropped. The steps build on each other: the open kinds must be known before
// the queue is read, and the plants must stand before the first golden fruit and ticket are handed
// out.
void Garden::Import(const SaveData& save) {
    RefreshTreeCache();
    state.plants.fill({});
    state.removals = 0;
    state.drought = std::max(0, save.specialDrought);
    // So long ago that no pause holds back the first special fruit after loading.
    state.lastSpecialAt = Time::LongAgo;
    state.lastSpecial = FruitKind::Normal;
    state.streak = 0;
    state.reserve = unlocked ? Clamp(save.gardenSeedReserve, 0, capacity) : 0;
    startPending = false;
    forcedNext.reset();
    ResetGauge();
    income.LoadBest(save.gardenBestGps);
    // One below the goal at most, so that CountTowardsTicket reaches it by a harvest and a save
    // can't bring a full count.
    harvestsToTicket = Clamp(save.gardenEncourageCount, 0, HarvestsToTicket - 1);
    ticketsOwed = Clamp(save.gardenEncouragePending, 0, MaxPlants);
    autoHarvestEnabled = !save.gardenAutoHarvestOff;

    state.newKinds.clear();
    // Records what is open without queueing it; the queue is filled from the save alone.
    SyncKnownKinds(false);
    for (const int value : save.specialQueue) {
        const FruitKind kind = FruitKind(value);
        // A saved number may stand for no special kind or for one that is closed by now. IsOpen
        // drops both, and the search keeps a kind from waiting twice.
        if (IsOpen(kind) && std::find(state.newKinds.begin(), state.newKinds.end(), kind) == state.newKinds.end()) state.newKinds.push_back(kind);
    }

    if (unlocked) {
        for (const GardenPlantSave& saved : save.gardenPlants) {
            // If two entries name the same slot the first one keeps it, because alive is already
            // set when the second is read.
            if (saved.slot < 0 || saved.slot >= MaxPlants || GetPlant(saved.slot).alive || !IsFruitKind(saved.kind)) continue;
            Plant& plant = state.plants[std::size_t(saved.slot)];
            plant.kind = FruitKind(saved.kind);
            // Written as a test for greater than zero so that a NaN also ends up as 0; a plain
            // clamp might let it through.
            plant.progress = saved.progress > 0 ? std::min(saved.progress, 1.f) : 0;
            plant.place = KeptInBed({saved.x, saved.y});
            plant.placed = true;
            plant.alive = true;
            const FruitDef* fruit = level && level->Table() ? level->Table()->FindFruit(saved.fruitId) : nullptr;
            // Without a level or its table, with an unknown id or with a fruit that has no icon,
            // the plant gets a newly picked fruit.
            plant.fruit = fruit && fruit->icon ? fruit : PickFruit(saved.slot);
        }
        // A bed with nothing usable in it starts like a new run.
        if (AliveCount() == 0) PlantRunStart();
        // Both change normal plants only, so the ticket can't take the plant that has just turned
        // golden. With a single normal plant the golden fruit wins.
        AssignFirstGolden();
        AssignFirstTicket();
    }
    ++plantsVersion;
    ++resyncVersion;
    OnLayoutChanged();
}

// What was under way is gone.
void Garden::Restore(const Snapshot& snapshot) {
    // The snapshot covers state and income. What lives beside them, such as startPending and
    // forcedNext, has to be reset by hand below.
    state = snapshot.state;
    income = snapshot.income;
    for (Plant& plant : state.plants) {
        // A plant that was never placed has no position worth moving into the bed.
        if (plant.placed) plant.place = KeptInBed(plant.place);
        // The seed that was flying won't arrive any more; left set, the mark would keep the slot
        // from being free.
        plant.incoming = false;
    }
    ClearNow();
    startPending = false;
    forcedNext.reset();
    resync = true;
    RefreshTreeCache();
    ++plantsVersion;
    ++resyncVersion;
    OnLayoutChanged();
}

// --- For developers ---

void Garden::DebugRipenAll() {
    for (int slot = 0; slot < MaxPlants; ++slot)
        if (GetPlant(slot).alive && !IsRipe(slot)) Ripen(slot);
}

void Garden::DebugHarvestAll() {
    for (int slot = 0; slot < MaxPlants; ++slot) TryHarvest(slot);
}

bool Garden::DebugDropNaturalSeed() { return unlocked && DropNaturalSeed(); }

// The plant that is nearly ripe becomes it, or else the next seed.
void Garden::DebugForceNext(FruitKind kind) {
    // If a plant is growing, RollKind uses this up a few lines below. If none is and no seed can
    // be dropped either, it stays set for the next roll.
    forcedNext = kind;
    int highest = -1;
    for (int slot = 0; slot < MaxPlants; ++slot)
        if (GetPlant(slot).Growing() && (highest < 0 || GetPlant(slot).progress > GetPlant(highest).progress)) highest = slot;
    if (highest < 0) {
        DebugDropNaturalSeed();
        return;
    }
    Plant& plant = state.plants[std::size_t(highest)];
    plant.kind = FruitKind::Normal;
    plant.kind = RollKind(highest);
    // Keeps the plant short of ripe, so it still has to ripen with its new kind: 0.98 falls back
    // to 0.95, while 0.5 stays.
    plant.progress = std::min(plant.progress, 0.95f);
    ++plantsVersion;
}

void Garden::DebugGiveTickets(int count) {
    if (RelicSystem::Instance) RelicSystem::Instance->AddTickets(count);
}

void Garden::DebugGrantRarity(RelicRarity rarity) {
    RelicSystem* relics = RelicSystem::Instance;
    // The id is empty both without a RelicSystem and when the roll finds nothing; in either case
    // nothing is granted.
    if (const std::string id = relics ? relics->RollRelicId(rarity) : ""; !id.empty()) relics->Grant(id, -1);
}

std::string Garden::SeedGaugeDescribe() const {
    if (!unlocked) return "씨앗 -";
    return fmt::format("씨앗 게이지 {:.2f}/{:.2f} · c {}% · 보험 {}s · 천장 {:.2f}s · 익음 {} · 비축 {}",
                       state.gauge, state.threshold, Short(SeedDropChance() * 100), Short(SeedPitySeconds()), SeedCooldown(), RipeCount(), state.reserve);
}

std::string Garden::DebugDescribe() const {
    std::string text = fmt::format("unlocked={} rank={} plants={}/{} incoming={} ripe={} reserve={} gauge={:.2f}/{:.2f} c={}% "
                                   "P={:.1f}s cd={:.2f}s grow={:.1f}s gps={:.1f} harvestGold={:.0f}",
                                   unlocked ? "True" : "False", rank, AliveCount(), capacity, IncomingCount(), RipeCount(),
                                   state.reserve, state.gauge, state.threshold, Short(SeedDropChance() * 100), SeedPitySeconds(),
                                   SeedCooldown(), CycleSeconds(), LandingGoldPerSecond(), HarvestGoldNow());
    for (int slot = 0; slot < MaxPlants; ++slot) {
        const Plant& plant = GetPlant(slot);
        // What isn't free but not alive either is a slot waiting for its seed, hence "incoming"
        // below.
        if (plant.Free()) continue;
        text += fmt::format("\n  [{}] {} {:.0f}% pos=({:.2f},{:.2f}){}{}", slot, plant.alive ? Enum::Name(plant.kind) : "incoming", plant.progress * 100,
                            plant.place.x, plant.place.y, plant.Ripe() ? " ripe" : "", plant.waveAt ? " chain" : "");
    }
    return text;
}

} // namespace Marrowvane
