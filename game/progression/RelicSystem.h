#pragma once

#include "game/Engine.h"

namespace Marrowvane {

struct SaveData;

enum class RelicStat {
    GoldPercent, DamagePercent, GardenGrow, SeedPower, GoldenFruitMultiplier, GoldenFruitChance, GardenZoneSeconds,
    HotTimePercent, CursorRadius, HarvestShare, SpecialFruitChance, GardenZoneSize, HotTimeChance, TicketChance, CritDamage,
    ChainHarvest, ExtraZone, KillSeedExtra, EternalPot, DoubleSpecial, TicketDouble, GardenCapacity, CritChance,
    SuperCritChance, PityCut, HighRarityChance, BoonBoost, JamPercent,
};

// The relics that tickets buy. Not built yet: abstract, so there is none.
class RelicSystem : public Component {
public:
    static inline Ref<RelicSystem> Instance;
    static inline double GoldLayer = 1, DamageLayer = 1;

    Event<> OnChanged;
    virtual void Import(const SaveData& save) = 0;  // its part of a save
    virtual void Export(SaveData& save) const = 0;
    virtual double Stat(RelicStat stat) const = 0;
    virtual int AddTickets(int count) = 0;  // answers how many were added
};

} // namespace Marrowvane
