#pragma once

#include "game/Engine.h"
#include "game/garden/LandingIncome.h"

#include <memory>

namespace Marrowvane {

struct SaveData;

// The plants on the shelf, and the meter of what landings pay. So far it has no beds: nothing is planted, no slot waits for
// a seed, and what a save holds of plants is handed on untouched.
class Garden final : public Component {
public:
    static inline Ref<Garden> Instance;
    static constexpr double BaseHarvestShare = 0.0006;  // of what landings pay, for each fruit
    Event<> OnHarvest, OnPlanted;

    LandingIncome income;
    double LandingGoldPerSecond() const { return income.PerSecond(); }

    bool ReportLanding(Vec2, int) { return false; }  // of so many merged pieces; whether it set a seed free
    float SeedDropChance() const;  // how far a landing fills the gauge of the next seed
    float TicketChance() const;    // that a new plant is a ticket

    // Seeds that were promised to a slot: they arrive, or never will.
    void ArriveSeed(int) {}
    void ArriveFertilize(int) {}
    void CancelSeed(int) {}
    void CancelFertilize(int) {}

    void Import(const SaveData& save);  // its part of a save
    void Export(SaveData& save) const;

    Garden();
    ~Garden() override;
    void Created() override;
    void Update() override;

private:
    void OnRunReset();

    bool resync = true;  // the gold collected so far belongs to another run
    std::unique_ptr<SaveData> saved;
};

} // namespace Marrowvane
