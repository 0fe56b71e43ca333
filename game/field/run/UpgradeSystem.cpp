#include "run/UpgradeSystem.h"

#include "cutlery/CutlerySpawner.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "run/EconomyManager.h"
#include "text/Loc.h"

#include <unordered_map>

namespace Marrowvane {

namespace {

constexpr int NoCap = std::numeric_limits<int>::max();

struct TrackRow {
    UpgradeSystem::Track track;
    const char* label;
    const char* suffix;  // in a save
    int needs;           // the level of the track before that opens it
};
using enum UpgradeSystem::Track;
constexpr TrackRow Rows[] = {
    {Count, "shop.track.count", "", 0},
    {Gold, "shop.track.gold", ".gold", 1},
    {Damage, "shop.track.damage", ".damage", 3},
    {GoldMult, "shop.track.gold_mult", ".goldmult", 3},
    {DamageMult, "shop.track.damage_mult", ".dmgmult", 1},
    {Flight, "shop.track.jump_speed", ".flight", 1},
};
static_assert(Enum::InOrder(Rows, &TrackRow::track), "a track without its row, or in another's place");

// Past the soft cap prices grow twice as fast.
double PriceAt(double baseCost, double growth, int level, int softCap) {
    const double price = baseCost * std::pow(growth, level);
    return level >= softCap ? price * std::pow(2.0, level - softCap + 1) : price;
}

bool Flat(double growth) { return std::abs(growth - 1) < 0.0001; }

double Series(double first, double growth, int count) {
    return Flat(growth) ? count * first : first * (std::pow(growth, count) - 1) / (growth - 1);
}

// How many prices of a series the gold covers, about; exact prices correct it.
int EstimateAffordable(double gold, double first, double growth, int room) {
    if (!(first > 0) || room < 1) return std::max(room, 0);
    const double firsts = gold / first;
    const double count = Flat(growth)          ? firsts
                       : std::isfinite(firsts) ? std::log((growth - 1) * firsts + 1) / std::log(growth)
                                               : (std::log(growth - 1) + std::log(gold) - std::log(first)) / std::log(growth);
    return Clamp(FloorToInt(count), 0, room);
}

} // namespace

// --- Levels ---

int UpgradeSystem::GetLevel(Track track, const CutleryDef* def) const {
    const int tier = cutlery ? cutlery->IndexOf(def) : -1;
    return tier >= 0 && tier < int(levels.size()) ? levels[std::size_t(tier)][std::size_t(track)] : 0;
}

int& UpgradeSystem::LevelOf(Track track, const CutleryDef& def) {
    levels.resize(std::size_t(cutlery->Count()));
    return levels[std::size_t(cutlery->IndexOf(&def))][std::size_t(track)];
}

int UpgradeSystem::MaxLevel(Track track, const CutleryDef* def) const {
    if (!def) return 0;
    switch (track) {
        case Track::Count: return MaxCountLevel(def);
        case Track::Gold: return AddSat(def->goldUpgradeMaxLevel, VoidPerks::UpgradeCapBonus());
        case Track::Damage: return AddSat(def->damageUpgradeMaxLevel, VoidPerks::UpgradeCapBonus());
        case Track::GoldMult: return AddSat(def->goldMultMaxLevel, VoidPerks::MultCapBonus());
        case Track::DamageMult: return AddSat(def->damageMultMaxLevel, VoidPerks::MultCapBonus());
        case Track::Flight: return def->flightUpgradeMaxLevel;
    }
    return 0;
}

int UpgradeSystem::MaxCountLevel(const CutleryDef* def) const {
    if (!def) return 0;
    if (VoidDoors::ForkOnly() && IsFork(def)) return ForkDoorNoCap;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    const int bonus = tree ? tree->CutleryMaxCountBonus(def->target) : 0;
    const int cap = Clamp(AddSat(def->baseMaxCount, bonus), 0, std::max(def->hardMaxCount, def->baseMaxCount));
    const float rack = VoidPerks::RackMult();
    return rack == 1 ? cap : RoundToInt(rack * float(cap));
}

// What a save or a gift may bring, also beyond what the shop sells today.
int UpgradeSystem::CountCeiling(const CutleryDef& def) const {
    if (IsFork(&def) && TranscendSystem::State.activeDoor == TranscendSystem::ForkDoor) return ForkDoorNoCap;  // also after it was given up
    const int ceiling = std::max(def.hardMaxCount, def.baseMaxCount);
    const float rack = VoidPerks::RackMult();
    return rack == 1 ? ceiling : CeilToInt(rack * float(ceiling));
}

// --- What is open ---

bool UpgradeSystem::IsUnlocked(const CutleryDef* def) const {
    if (!def) return false;
    if ((VoidDoors::ForkOnly() || VoidDoors::OneBlade()) && !IsFork(def)) return false;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return !tree || tree->IsCutleryUnlocked(def->target);
}

UpgradeSystem::Track UpgradeSystem::ChainSource(Track track) { return track == Track::Count ? track : Track(int(track) - 1); }
int UpgradeSystem::ChainRequired(Track track) { return Rows[int(track)].needs; }

bool UpgradeSystem::IsOpen(Track track, const CutleryDef* def) const {
    if (!def) return false;
    for (; track != Track::Count; track = ChainSource(track))
        if (GetLevel(ChainSource(track), def) < ChainRequired(track)) return false;
    return true;
}

std::optional<UpgradeSystem::Track> UpgradeSystem::NextLockedTrack(const CutleryDef* def) const {
    if (def)
        for (Track track : UpgradeTracks) if (!IsOpen(track, def)) return track;
    return {};
}

std::string UpgradeSystem::ChainRequirement(Track track, const CutleryDef* def) const {
    if (!def) return {};
    if (track <= Track::Gold) return Loc::T("shop.lock.count");
    return Loc::F("shop.lock.rank", TrackLabel(ChainSource(track)), ChainRequired(track));
}

std::string UpgradeSystem::TrackLabel(Track track) { return Loc::T(Rows[int(track)].label); }
std::string_view UpgradeSystem::TrackSuffix(Track track) { return Rows[int(track)].suffix; }

// --- Prices ---

UpgradeSystem::Pricing UpgradeSystem::PricingOf(Track track, const CutleryDef& def) const {
    switch (track) {
        case Track::Count: return {def.countBaseCost, VoidDoors::ForkOnly() && def.tier < 2 ? 1.05f : def.countCostGrowth, NoCap};
        case Track::Gold: return {def.goldUpgradeBaseCost, def.goldUpgradeCostGrowth, def.goldUpgradeMaxLevel};
        case Track::Damage: return {def.damageUpgradeBaseCost, def.damageUpgradeCostGrowth, def.damageUpgradeMaxLevel};
        case Track::GoldMult: return {def.goldMultBaseCost, def.goldMultCostGrowth, def.goldMultMaxLevel};
        case Track::DamageMult: return {def.damageMultBaseCost, def.damageMultCostGrowth, def.damageMultMaxLevel};
        case Track::Flight: return {def.flightUpgradeBaseCost, def.flightUpgradeCostGrowth, NoCap};
    }
    return {};
}

double UpgradeSystem::Discount(const CutleryDef& def) const {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return tree ? tree->CutleryCostMultiplier(def.target) : 1;
}

double UpgradeSystem::Cost(Track track, const CutleryDef* def, int wanted) const {
    if (wanted < 1 || !def) return 0;
    const int level = GetLevel(track, def), room = MaxLevel(track, def) - level;
    if (room <= 0) return 0;
    const auto [baseCost, growth, softCap] = PricingOf(track, *def);
    const double base = Discount(*def) * double(baseCost);
    const int count = std::min(wanted, room), inCap = Clamp(softCap - level, 0, count), over = count - inCap;
    double sum = 0;
    if (inCap > 0) sum += Series(base * std::pow(growth, level), growth, inCap);
    if (over > 0) sum += Series(PriceAt(base, growth, std::max(softCap, level), softCap), 2 * growth, over);
    if (!(sum < Unaffordable)) return Unaffordable;
    return sum < 1e15 ? Round(sum) : sum;
}

int UpgradeSystem::MaxAffordable(Track track, const CutleryDef* def) const {
    if (!IsUnlocked(def)) return 0;
    const int level = GetLevel(track, def), room = MaxLevel(track, def) - level;
    if (room <= 0) return 0;
    const auto [baseCost, growth, softCap] = PricingOf(track, *def);
    const double base = Discount(*def) * double(baseCost), first = PriceAt(base, growth, level, softCap);
    if (!(first > 0)) return room;

    const double gold = economy ? economy->Gold() : 0;
    const int inCap = Clamp(softCap - level, 0, room);
    int count = inCap < 1 ? EstimateAffordable(gold, first, 2 * growth, room) : EstimateAffordable(gold, first, growth, inCap);
    if (inCap > 0 && inCap < room && count == inCap)
        count += EstimateAffordable(gold - Series(first, growth, inCap), PriceAt(base, growth, softCap, softCap), 2 * growth, room - inCap);

    while (count > 0 && !Affords(gold, Cost(track, def, count))) --count;
    while (count < room && Affords(gold, Cost(track, def, count + 1))) ++count;
    return count;
}

double UpgradeSystem::CheapestNextCost() const {
    if (cheapestNext >= 0 && Time::Real() - cheapestNextAt < 0.5) return cheapestNext;
    double cheapest = 0;
    for (int i = 0; cutlery && i < cutlery->Count(); ++i) {
        const CutleryDef* def = cutlery->Get(i);
        if (!IsUnlocked(def)) continue;
        for (int t = 0; t < TrackCount; ++t) {
            if (GetLevel(Track(t), def) >= OpenLevel(Track(t), def)) continue;
            const double cost = Cost(Track(t), def, 1);
            if (cost > 0 && (cheapest == 0 || cost < cheapest)) cheapest = cost;
        }
    }
    cheapestNextAt = Time::Real();
    return cheapestNext = cheapest;
}

// --- Changes ---

void UpgradeSystem::Changed() {
    cheapestNext = -1;
    OnUpgradesChanged();
}

int UpgradeSystem::TryPurchase(Track track, const CutleryDef* def, int wanted) {
    if (wanted <= 0 || !IsUnlocked(def) || VoidDoors::OneBlade() || !IsOpen(track, def)) return 0;
    const int count = std::min(wanted, MaxAffordable(track, def));
    if (count <= 0 || !economy || !economy->TrySpendGold(Cost(track, def, count))) return 0;
    LevelOf(track, *def) += count;
    if (track == Track::Count && CutlerySpawner::Instance) CutlerySpawner::Instance->OnPurchased(def);
    Changed();
    return count;
}

int UpgradeSystem::GrantKillForks(int pieces) {
    const CutleryDef* fork = cutlery ? cutlery->Get(0) : nullptr;
    if (pieces < 1 || !fork) return 0;
    const int granted = std::min(pieces, CountCeiling(*fork) - GetCountLevel(fork));
    if (granted <= 0) return 0;
    LevelOf(Track::Count, *fork) += granted;
    if (CutlerySpawner::Instance) CutlerySpawner::Instance->OnPurchased(fork);
    Changed();
    return granted;
}

void UpgradeSystem::FillAll() {
    if (!cutlery) return;
    for (const CutleryDef& def : cutlery->tiers) {
        if (!IsUnlocked(&def)) continue;
        for (int t = 0; t < TrackCount; ++t) LevelOf(Track(t), def) = MaxLevel(Track(t), &def);
    }
    if (CutlerySpawner::Instance) CutlerySpawner::Instance->Reconcile(nullptr, false);
    Changed();
}

void UpgradeSystem::ResetForAscension() {
    levels.clear();
    Changed();
}

// --- Saving ---

IdLevels UpgradeSystem::SaveCounts() const {
    IdLevels saved;
    for (int i = 0; cutlery && i < cutlery->Count(); ++i) saved.push_back({cutlery->Get(i)->id, GetCountLevel(cutlery->Get(i))});
    return saved;
}

IdLevels UpgradeSystem::SaveUpgrades() const {
    IdLevels saved;
    for (int i = 0; cutlery && i < cutlery->Count(); ++i)
        for (Track track : UpgradeTracks)
            saved.push_back({cutlery->Get(i)->id + std::string(TrackSuffix(track)), GetLevel(track, cutlery->Get(i))});
    return saved;
}

void UpgradeSystem::LoadLevels(const IdLevels& counts, const IdLevels& runUpgrades) {
    levels.clear();
    cheapestNext = -1;
    if (!cutlery) return;
    std::unordered_map<std::string, int> saved;
    for (const IdLevelEntry& entry : runUpgrades) saved[entry.id] = entry.level;
    for (const IdLevelEntry& entry : counts) saved[entry.id] = entry.level;
    for (const CutleryDef& def : cutlery->tiers)
        for (int t = 0; t < TrackCount; ++t) {
            const auto found = saved.find(def.id + Rows[t].suffix);
            if (found == saved.end()) continue;
            const int most = Track(t) == Track::Count ? CountCeiling(def) : MaxLevel(Track(t), &def);
            LevelOf(Track(t), def) = Clamp(found->second, 0, std::max(0, most));
        }
    Changed();
}

} // namespace Marrowvane
