#pragma once

#include "Engine.h"
#include "garden/LandingIncome.h"
#include "garden/Plant.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

class LevelController;
class RelicSystem;
class SkillTreeSystem;
enum class RelicRarity;
struct SaveData;

// The garden on the shelf: play drops seeds, they grow, and what ripens pays gold, jam, tickets or does something to the
// field. It runs whole without a screen; GardenView shows it.
class Garden final : public Component {
public:
    static inline Ref<Garden> Instance;
    static constexpr int MaxPlants = GardenSlots;
    static constexpr int HarvestsToTicket = 30;
    static constexpr Vec2 Bed{240, 318};                // its size in pixels of the shelf
    static constexpr int CapacityPerRank = 20;
    static constexpr double BaseHarvestShare = 0.0006;  // of what landings pay, for each fruit
    static constexpr double BestIncomeFraction = 0.01;  // of the best income ever, that a fruit pays at least
    static inline Fresh<float> DebugTimeScale{1};

    struct Harvest {
        int slot;
        double gold;
        std::int64_t jam;
        bool golden, byHand;
    };
    Event<int, SeedSource> OnPlanted;       // a seed arrived
    Event<int> OnFertilized, OnRipened;
    Event<int> OnTicketPlanted;
    Event<int, int> OnTicketHarvested;      // and how many tickets it gave
    Event<const Harvest&> OnHarvestPaid;    // while the plant still stands, as in the next two
    Event<int> OnHarvest;
    Event<int, FruitKind> OnSpecialFired;
    Event<Vec2> OnSeedLaunched;             // by a landing there
    Event<> OnLayoutChanged;                // opened, closed, enlarged or loaded

    // The bed (Garden.cpp).
    bool Unlocked() const { return unlocked; }
    int FieldRank() const { return rank; }
    int Capacity() const { return capacity; }  // how many slots may be in use
    int AliveCount() const;
    int IncomingCount() const;
    int RipeCount() const;
    bool IsRipe(int slot) const { return GetPlant(slot).Ripe(); }
    const Plant& GetPlant(int slot) const;     // an empty one beyond the bed
    float CycleSeconds() const;                // from seed to fruit
    int plantsVersion = 0, resyncVersion = 0;  // count up when plants come, go or change their kind, and at loads
    void ClearNow();                           // at an ascension: what is under way to plants

    // Seeds (GardenSeeds.cpp).
    bool ReportLanding(Vec2 at, int weight);   // of so many merged pieces; whether it set a seed free
    bool TryAddSeed(SeedSource source, Vec2 from);
    float SeedDropChance() const;              // how far a landing fills the gauge of the next seed
    float SeedPitySeconds() const;             // in which it fills by itself
    float SeedCooldown() const;
    float SeedGauge() const { return state.gauge; }
    float SeedThreshold() const { return state.threshold; }
    int SeedReserve() const { return state.reserve; }
    // Seeds that were promised to a slot: they arrive, or never will.
    void ArriveSeed(int slot);
    void ArriveFertilize(int slot);
    void CancelSeed(int slot);
    void CancelFertilize(int slot);

    // What grows (GardenKinds.cpp).
    float TicketChance() const;                          // that a new plant is a ticket
    static std::string_view TipKeyOf(FruitKind kind);    // the text about a special fruit; empty for others

    // The harvest (GardenHarvest.cpp).
    LandingIncome income;
    bool autoHarvestEnabled = true;                      // the player's switch
    double LandingGoldPerSecond() const { return income.PerSecond(); }
    double HarvestGoldNow() const;                       // of one plain fruit
    static double HarvestFactor(double ofBestIncome);    // with this much more of the best income for sure, while that lasts
    bool TryHarvest(int slot);                           // by hand
    static void GiveGardenJam(std::int64_t jam, bool animate);

    // Its part of a save, and what developers do with it (GardenSave.cpp).
    void Import(const SaveData& save);
    void Export(SaveData& save) const;
    struct State {
        std::array<Plant, MaxPlants> plants;
        double clock = 0;                                // seconds of growing
        int removals = 0;
        // Seeds.
        float gauge = 0.5f, threshold = 1;
        double lastSeedAt = Time::LongAgo, nextMinionSeedAt = 0;  // game time
        int reserve = 0;                                 // that wait for a free slot
        // Kinds.
        double lastTicketAt = 0, lastSpecialAt = Time::LongAgo;   // planted and picked, on the garden's clock
        int drought = 0;                                 // chances in a row that gave no special fruit
        FruitKind lastSpecial = FruitKind::Normal;
        int streak = 0;                                  // of that kind in a row
        std::array<bool, SpecialFruits> known{};         // which the skill tree had opened
        std::vector<FruitKind> newKinds;                 // just opened: they come first
    };
    struct Snapshot {
        State state;
        LandingIncome income;
    };
    Snapshot Capture() const { return {state, income}; }
    void Restore(const Snapshot& snapshot);
    void DebugRipenAll();
    void DebugHarvestAll();
    bool DebugDropNaturalSeed();
    void DebugForceNext(FruitKind kind);
    void DebugGiveTickets(int count);
    void DebugGrantRarity(RelicRarity rarity);
    std::string SeedGaugeDescribe() const;
    std::string DebugDescribe() const;

    void Created() override;
    void Update() override;

private:
    // The bed.
    void EnsureHooks();
    void RefreshTreeCache();
    void OnTreeChanged();
    void OnRunReset();
    void PlantRunStart();
    void Grow(float seconds);
    int FreeSlots() const;
    float Crowding(Vec2 pixel) const;
    Vec2 PickPlace() const;
    Vec2 KeptInBed(Vec2 place) const;
    static Vec2 PixelOf(const Plant& plant) { return plant.place * Bed; }
    Vec2 WorldPlaceOf(int slot) const;
    const FruitDef* PickFruit(int slot) const;
    int ReserveSlot(SeedSource source);
    void PlantAt(int slot, SeedSource source, bool notify);
    void RemovePlant(int slot);
    void Ripen(int slot);
    void ShowTipOnce(std::string_view key, std::string_view text, int slot);

    // Seeds.
    void ResetGauge();
    void FillGauge(float seconds);
    void PlantReserve();
    bool TryReleaseSeed();
    bool LaunchSeed(SeedSource source, Vec2 from, float delay = 0);
    bool DropNaturalSeed();
    void OnLevelKilled();
    int LeastGrown() const;

    // What grows.
    FruitKind RollKind(int slot);
    std::optional<FruitKind> RollSpecial();
    FruitKind CommitSpecial(FruitKind kind);
    FruitKind BecomeTicket(int slot);
    void AssignFirstGolden();
    void AssignFirstTicket();
    void SyncKnownKinds(bool enqueue);
    bool IsOpen(FruitKind kind) const;
    void CountTowardsTicket();

    // The harvest.
    void SampleLandingGold();
    void TickAutoHarvest(float seconds);
    void CollectTicket(int slot);
    void Pick(int slot, bool byHand);
    void MakeFirstGolden(Plant& plant);
    std::int64_t PayJam(int slot);
    void PayTickets(int slot);
    void FireSpecial(int slot, FruitKind kind, bool second);
    void FireSecondSpecial(int slot, FruitKind kind);
    void StartBumper(int from);
    void RipenNeighbour(Vec2 pixel);

    State state;
    Ref<SkillTreeSystem> tree;  // whose changes it hears
    Ref<RelicSystem> relics;
    Ref<LevelController> level;
    bool unlocked = false, startPending = false;
    int rank = 0, capacity = 0;
    Vec2 lastLanding;
    double lastLandingAt = Time::LongAgo, nextReserveAt = 0;
    std::optional<FruitKind> forcedNext;
    int harvestsToTicket = 0, ticketsOwed = 0;
    bool resync = true;         // the gold collected so far belongs to another run
    double jamCarry = 0;        // the fraction that golden fruit still owe
    float autoHarvestTimer = 0;
    int autoHarvestSlot = 0;    // where it looks next
};

} // namespace Marrowvane
