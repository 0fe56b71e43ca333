#pragma once

#include "Engine.h"
#include "persistence/IdLevelEntry.h"
#include "run/CutleryTable.h"

#include <array>
#include <limits>
#include <optional>

namespace Marrowvane {

class EconomyManager;

// The shop's ledger: what the player has bought with gold in this run, for each tier of cutlery.
// A missing tier has level 0, costs nothing and multiplies by 1.
class UpgradeSystem final : public Component {
public:
    static inline Ref<UpgradeSystem> Instance;

    enum class Track { Count, Gold, Damage, GoldMult, DamageMult, Flight };
    static constexpr int TrackCount = Enum::Count<Track>();
    // All but Count, in the order in which they are saved, shown and bought.
    static constexpr std::array UpgradeTracks{Track::Gold, Track::Damage, Track::GoldMult, Track::DamageMult, Track::Flight};
    static constexpr int ForkDoorNoCap = 1'000'000;

    const CutleryTable* cutlery = nullptr;
    Ref<EconomyManager> economy;

    Event<> OnUpgradesChanged;

    // Levels.
    const CutleryTable* Table() const { return cutlery; }
    int GetLevel(Track track, const CutleryDef* def) const;
    int GetCountLevel(const CutleryDef* def) const { return GetLevel(Track::Count, def); }
    int GetGoldLevel(const CutleryDef* def) const { return GetLevel(Track::Gold, def); }
    int GetDamageLevel(const CutleryDef* def) const { return GetLevel(Track::Damage, def); }
    int MaxLevel(Track track, const CutleryDef* def) const;
    int MaxCountLevel(const CutleryDef* def) const;
    int MaxGoldLevel(const CutleryDef* def) const { return MaxLevel(Track::Gold, def); }
    int MaxDamageLevel(const CutleryDef* def) const { return MaxLevel(Track::Damage, def); }

    // What is open: a tier by the skill tree, a track by the one before it.
    bool IsUnlocked(const CutleryDef* def) const;
    bool IsOpen(Track track, const CutleryDef* def) const;
    int OpenLevel(Track track, const CutleryDef* def) const { return IsOpen(track, def) ? MaxLevel(track, def) : 0; }
    std::optional<Track> NextLockedTrack(const CutleryDef* def) const;
    static Track ChainSource(Track track);   // the track that opens this one
    static int ChainRequired(Track track);   // at this level
    std::string ChainRequirement(Track track, const CutleryDef* def) const;  // the same for the player to read
    static std::string TrackLabel(Track track);
    static std::string_view TrackSuffix(Track track);  // in a save
    static bool IsMultTrack(Track track) { return track == Track::GoldMult || track == Track::DamageMult; }

    // Prices.
    double Cost(Track track, const CutleryDef* def, int levels) const;
    double CountCost(const CutleryDef* def) const { return Cost(Track::Count, def, 1); }
    double GoldUpgradeCost(const CutleryDef* def) const { return Cost(Track::Gold, def, 1); }
    double DamageUpgradeCost(const CutleryDef* def) const { return Cost(Track::Damage, def, 1); }
    int MaxAffordable(Track track, const CutleryDef* def) const;
    static constexpr double Unaffordable = std::numeric_limits<double>::max();  // a price beyond all numbers
    static bool Affords(double gold, double price) { return price <= gold && price < Unaffordable; }
    double CheapestNextCost() const;  // over everything that can be bought; 0 when nothing can

    // What the levels are worth.
    std::int64_t GoldPerLanding(const CutleryDef* def) const { return def ? def->GoldPerLanding(GetGoldLevel(def)) : 0; }
    double DamagePerLanding(const CutleryDef* def) const { return def ? def->DamagePerLanding(GetDamageLevel(def)) : 0; }
    double GoldMultiplier(const CutleryDef* def) const { return def ? def->GoldMultiplier(GetLevel(Track::GoldMult, def)) : 1; }
    double DamageMultiplier(const CutleryDef* def) const { return def ? def->DamageMultiplier(GetLevel(Track::DamageMult, def)) : 1; }
    float FlightMultiplier(const CutleryDef* def) const { return def ? def->FlightMultiplier(GetLevel(Track::Flight, def)) : 1; }
    int JumpSpeedPercent(const CutleryDef* def) const { return def ? def->JumpSpeedPercent(GetLevel(Track::Flight, def)) : 0; }

    // Changes.
    int TryPurchase(Track track, const CutleryDef* def, int wanted);  // answers how many levels were bought
    bool TryPurchaseCount(const CutleryDef* def) { return TryPurchase(Track::Count, def, 1) > 0; }
    bool TryPurchaseGold(const CutleryDef* def) { return TryPurchase(Track::Gold, def, 1) > 0; }
    bool TryPurchaseDamage(const CutleryDef* def) { return TryPurchase(Track::Damage, def, 1) > 0; }
    int GrantKillForks(int pieces);
    void FillAll();
    void ResetForAscension();

    // In a save: pieces by cutlery id, tracks by id and suffix.
    IdLevels SaveCounts() const;
    IdLevels SaveUpgrades() const;
    void LoadLevels(const IdLevels& counts, const IdLevels& runUpgrades);

    void Created() override { Instance = this; }

private:
    struct Pricing { std::int64_t baseCost; double growth; int softCap; };
    Pricing PricingOf(Track track, const CutleryDef& def) const;
    double Discount(const CutleryDef& def) const;
    bool IsFork(const CutleryDef* def) const { return cutlery && def && def == cutlery->Get(0); }
    int CountCeiling(const CutleryDef& def) const;
    int& LevelOf(Track track, const CutleryDef& def);
    void Changed();

    std::vector<std::array<int, TrackCount>> levels;  // by the tier's place in the table
    mutable double cheapestNext = -1, cheapestNextAt = Time::LongAgo;
};

} // namespace Marrowvane
