#pragma once

#include "Engine.h"
#include "run/CachedText.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

enum class RelicRarity { Common, Rare, Epic, Legendary, Mythic };
constexpr int RelicRarityCount = 5;
constexpr std::string_view RelicRarityWords[RelicRarityCount] = {"common", "rare", "epic", "legendary", "mythic"};  // in tables and keys

// What relics add to. Points are added to a chance, percent to an amount.
enum class RelicStat {
    GoldPercent, DamagePercent,  // of every landing
    GardenGrow, SeedPower, GoldenFruitMultiplier, GoldenFruitChance, GardenZoneSeconds,
    HotTimePercent,              // longer honey time
    CursorRadius,
    HarvestShare,                // in hundredths; see Garden::BaseHarvestShare
    SpecialFruitChance, GardenZoneSize, HotTimeChance, TicketChance, CritDamage, ChainHarvest,
    ExtraZone,                   // from 1 on every fruit patch opens a second one
    KillSeedExtra,
    EternalPot,                  // gold and damage at once
    DoubleSpecial, TicketDouble, GardenCapacity, CritChance, SuperCritChance,
    PityCut,                     // draws less until a good one is certain
    HighRarityChance, BoonBoost, JamPercent,
};
constexpr int RelicStatCount = 28;

// One relic: every copy adds the same to one stat.
struct RelicDef {
    std::string id, displayName, flavor;
    std::string icon;    // the shape of its picture
    int no = 0;          // its number in the collection
    RelicRarity rarity{};
    RelicStat stat{};
    float perStack = 0;
    int cap = 0;         // more copies neither count nor are drawn; 0 for no limit

    int Counted(int stacks) const { return std::max(0, cap > 0 ? std::min(stacks, cap) : stacks); }
    bool IsFullAt(int stacks) const { return cap > 0 && stacks >= cap; }
    const std::string& Name() const;
    const std::string& Flavor() const;

private:
    CachedText name, flavorText;
};

// All relics by their numbers, and the odds of the ticket machine.
class RelicCatalog {
public:
    struct Rarity {
        float weight;
        Color color;
        std::string name;  // in Korean; empty: the interface's own word
    };
    std::array<Rarity, RelicRarityCount> rarities{{{52, Color32(201, 194, 181), {}}, {30, Color32(77, 166, 255), {}}, {13, Color32(169, 123, 255), {}},
                                                   {4.2f, Color32(255, 194, 61), {}}, {0.8f, Color32(255, 95, 162), {}}}};
    std::vector<RelicDef> relics;

    // Odds.
    RelicRarity firstRarity = RelicRarity::Rare;  // of a save's very first draw
    int legendaryPity = 25, mythicPity = 70;      // draws until one is certain
    float unownedWeight = 5, ownedWeight = 1;
    int legendaryFillCount = 0;                   // legendary relics with fewer copies than this …
    float legendaryFillWeight = 1;                // … have this weight

    float eternalPotGoldPercent = 14, eternalPotDamagePercent = 5.6f;  // for each unit of that stat

    // The game's own, read once. Rows that break a rule are named in the log and left out.
    static const RelicCatalog& Shared();
    bool Read(std::string_view text);

    RelicCatalog() = default;
    RelicCatalog(const RelicCatalog&) = delete;
    RelicCatalog& operator=(const RelicCatalog&) = delete;
};

} // namespace Marrowvane
