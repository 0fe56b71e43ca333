// What a relic does, in words.

#include "garden/Garden.h"
#include "progression/RelicSystem.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

namespace {

// Indexed by the number of the RelicStat, so the order must follow that enum. An entry missing at
// the end would be an empty name.
constexpr std::string_view StatNames[RelicStatCount] = {
    "gold", "damage", "garden_grow", "seed_power", "golden_mult", "golden_chance", "zone_seconds", "honey_duration", "cursor_radius",
    "harvest_share", "special_chance", "zone_size", "honey_chance", "ticket_chance", "crit_damage", "chain_harvest", "extra_zone",
    "kill_seed", "eternal_pot", "double_special", "ticket_double", "garden_capacity", "crit_chance", "super_crit_chance",
    "pity_cut", "high_rarity", "boon_boost", "jam"};

std::string KeyOf(RelicStat stat) {
    const int at = int(stat);
    // A number outside the table gets the key relic.stat.other instead of reading past the end.
    return "relic.stat." + std::string(at >= 0 && at < RelicStatCount ? StatNames[at] : "other");
}

// The harvest's share is told as a part of what the garden pays without relics.
std::string Shown(RelicStat stat, double value) {
    if (stat == RelicStat::HarvestShare) value /= Garden::BaseHarvestShare;
    return NumberFormat::Plain(value);
}

} // namespace

// A name from the catalogue's data goes through Loc::D; without one the text under relic.rarity is
// used. Being static, this reads the shared catalogue, not one set on an instance.
std::string RelicSystem::RarityName(RelicRarity rarity) {
    const int at = Clamp(int(rarity), 0, RelicRarityCount - 1);
    const std::string& korean = RelicCatalog::Shared().rarities[std::size_t(at)].name;
    const std::string word(RelicRarityWords[at]);
    return korean.empty() ? Loc::T("relic.rarity." + word) : Loc::D("data.rarity." + word, korean);
}

Color RelicSystem::RarityColor(RelicRarity rarity) {
    return RelicCatalog::Shared().rarities[std::size_t(Clamp(int(rarity), 0, RelicRarityCount - 1))].color;
}

std::string RelicSystem::PotLine(double units) const {
    // With 2 units and catalogue percents of 5 and 3, the line tells 10 and 6.
    const auto percent = [&](float each) { return NumberFormat::Plain(units * double(each)); };
    return Loc::F("relic.stat.eternal_pot", percent(catalog->eternalPotGoldPercent), percent(catalog->eternalPotDamagePercent));
}

std::string RelicSystem::StatLine(RelicStat stat, double value) const {
    if (stat == RelicStat::EternalPot) return PotLine(value);
    return Loc::F(KeyOf(stat), Shown(stat, value), fmt::format("{}", int(stat)));
}

std::string RelicSystem::TotalValue(const RelicDef& def, int stacks) const {
    // The same product that Rebake() adds up, so the text agrees with the effect.
    const double value = double(def.perStack * float(def.Counted(stacks)));
    return def.stat == RelicStat::EternalPot ? PotLine(value) : Loc::F(KeyOf(def.stat) + ".total", Shown(def.stat, value));
}

std::string RelicSystem::PerStackValue(const RelicDef* def) const {
    return !def || def->stat == RelicStat::EternalPot ? std::string() : TotalValue(*def, 1);
}

std::string RelicSystem::EffectText(const RelicDef* def, int stacks) const {
    if (!def) return {};
    const std::string line = StatLine(def->stat, double(def->perStack));
    const bool full = def->IsFullAt(stacks);
    if (stacks < 1) return Loc::F("relic.effect.each", line);
    if (stacks == 1) return full ? Loc::F("relic.effect.max", line) : line;
    // Three counted stacks of 5 give the line for 5, the count 3 and the total for 15.
    return Loc::F(full ? "relic.effect.stacked_max" : "relic.effect.stacked", line, stacks, TotalValue(*def, stacks));
}

// From two stacks on, only the total is told: three counted stacks of 5 read as a single 15. Fewer
// stacks, or no relic, are left to EffectText().
std::string RelicSystem::ShortEffectText(const RelicDef* def, int stacks) const {
    if (!def || stacks < 2) return EffectText(def, stacks);
    const std::string line = StatLine(def->stat, double(def->perStack * float(def->Counted(stacks))));
    return def->IsFullAt(stacks) ? Loc::F("relic.effect.max", line) : line;
}

} // namespace Marrowvane
