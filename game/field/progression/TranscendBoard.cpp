#include "progression/TranscendBoard.h"

#include <algorithm>

namespace Marrowvane {

namespace {

using ShopDef = TranscendBoard::ShopDef;
using enum TreeEffect;
using Costs = std::array<double, 3>;

constexpr ShopDef Star(std::string_view id, std::string_view trunk, float value, double cost) {
    return {.id = id, .group = TranscendBoard::StarStrip, .needTrunk = trunk, .value = value, .unit = "multiplier", .costs = {cost},
            .icon = "tree_final", .badge = "mult"};
}
constexpr ShopDef Item(std::string_view id, std::string_view group, std::string_view trunk, TreeEffect effect, float value, std::string_view unit, Costs costs,
                       std::string_view icon, std::string_view badge) {
    return {.id = id, .group = group, .needTrunk = trunk, .effect = effect, .value = value, .unit = unit, .costs = costs, .icon = icon, .badge = badge};
}

template <class Table> auto* Find(const Table& table, std::string_view id) {
    const auto found = std::find_if(table.begin(), table.end(), [&](const auto& def) { return def.id == id; });
    return found == table.end() ? nullptr : &*found;
}

} // namespace

constinit const std::array<TranscendBoard::TrunkDef, 14> TranscendBoard::Trunk{{
    {.id = "s1", .star = 1, .hasSub = true},
    {.id = "s2", .star = 2, .hasSub = true},
    {.id = "s3", .star = 3, .hasSub = true, .door = "c1"},
    {.id = "s4", .star = 4},
    {.id = "s5", .star = 5},
    {.id = "gate", .gate = true, .door = "c2"},
    {.id = "d1", .depth = 100},
    {.id = "d2", .depth = 125},
    {.id = "d3", .depth = 150, .door = "c3"},
    {.id = "d4", .depth = 175},
    {.id = "d5", .depth = 200},
    {.id = "d6", .depth = 225},
    {.id = "d7", .depth = 250},
    {.id = "d8", .depth = 275},
}};

constinit const std::array<TranscendBoard::BranchDef, 15> TranscendBoard::Branches{{
    {"rift", "s1", "s1", -1, false, Glyph::Rift, {}},
    {"hand", "s1", "s1", 1, false, Glyph::Ring, {}},
    {"hand2", "s1", "hand", 2, false, Glyph::Arrow, {}},
    {"royal", "s2", "s2", -1, false, Glyph::Crown, {}},
    {"c1", "s2", "s2", 1, false, Glyph::None, "c1"},
    {"rack", "s2", "c1", 2, false, Glyph::Rack, {}},
    {"merge1", "s2", "rack", 3, false, Glyph::M5, {}},
    {"merge2", "s4", "merge1", 3, true, Glyph::M6, {}},
    {"magnet", "s3", "s3", -1, false, Glyph::Magnet, {}},
    {"shopHand", "s3", "s3", 1, false, Glyph::Hand, {}},
    {"fieldHand", "s3", "shopHand", 2, false, Glyph::Sprout, {}},
    {"c2", "s4", "s4", -1, false, Glyph::None, "c2"},
    {"grab", "s4", "s4", 1, false, Glyph::Grab, {}},
    {"fork", "gate", "gate", -1, false, Glyph::Fork, {}},
    {"c3", "gate", "gate", 1, false, Glyph::None, "c3"},
}};

constinit const std::array<TranscendBoard::DoorDef, 4> TranscendBoard::Doors{{
    {.id = "c1", .roman = "I", .goalLevel = 40, .needCount = 2},
    {.id = "c2", .roman = "II", .goalLevel = 114, .needCount = 4},
    {.id = "c3", .roman = "III", .goalLevel = 56, .needGate = true, .needDepth = 2},
    {.id = "c4", .roman = "IV", .needCleared = 3, .needDepth = 8},
}};

constinit const std::array<ShopDef, 39> TranscendBoard::Shop{{
    {.id = "power", .base = 1, .mul = 5, .linearFrom = 7, .needCount = 1},
    Star("star_s3", "s3", 2, 8),
    Star("star_s4", "s4", 2, 20),
    Star("star_s5", "s5", 2, 60),
    Star("star_d1", "d1", 3, 100),
    Star("star_d2", "d2", 3, 200),
    Star("star_d3", "d3", 3, 2500),
    Star("star_d4", "d4", 3, 5000),
    Star("star_d5", "d5", 30, 8000),
    Star("star_d6", "d6", 30, 15000),
    Star("star_d7", "d7", 30, 50000),
    Star("star_d8", "d8", 30, 150000),

    Item("critMult", "hand", "s1", CritDamage, 300, "percent", {3, 110000}, "tree_crit", "burst"),
    Item("cursorSize", "hand", "s1", CursorRadius, 50, "percent", {1600}, "tree_cursor", "range"),
    Item("autoLaunch", "hand", "s1", AutoTrigger, 20, "percent", {9700}, "tree_autotrigger", "speed"),
    Item("superCritMult", "hand", "s1", SuperCritDamage, 100, "percent", {43000}, "tree_supercrit", "burst"),
    Item("superCritChance", "hand", "d1", SuperCritChance, 5, "percent", {1400}, "tree_supercrit", "pct"),

    {.id = "honey", .group = "honey", .needTrunk = "s2", .unit = "multiplier", .icon = "tree_honey", .badge = "mult", .base = 30, .mul = 5, .max = 7},
    Item("honeyTime", "honey", "s2", HoneyZoneDuration, 50, "percent", {12, 140000}, "tree_honey", "clock"),
    Item("honeyChance", "honey", "s2", HoneyZoneChance, 20, "percent", {2200}, "tree_honey", "pct"),
    Item("honeyDamage", "honey", "d2", HoneyZoneDamage, 200, "percent", {3500}, "tree_honey", "burst"),

    {.id = "upcap", .group = "legion", .needTrunk = "s3", .unit = "count", .icon = "tree_gold", .badge = "plus", .base = 2, .mul = 5, .max = 3},
    Item("startCutlery", "legion", "s3", StartingCutleryCount, 5, "count", {4, 190000}, "tree_cut_fork", "plus"),
    {.id = "minions", .group = "legion", .needTrunk = "s3", .effect = MinionMaxCount, .value = 10, .unit = "count", .costs = {2900}, .icon = "tree_minion", .badge = "plus", .needTree = true},
    Item("shardSpread", "legion", "s3", ProjectileDirs, 1, "count", {13000}, "tree_shard", "split"),
    Item("miniMax", "legion", "d3", MiniCutleryCount, 24, "count", {8600}, "tree_minicut", "plus"),

    Item("portal", "dim", "s4", CrepeChance, 15, "percent", {20}, "tree_crepe", "pct"),
    Item("slam", "dim", "s4", CrepeSlamPower, 2, "multiplier", {5300, 260000}, "tree_crepe", "burst_x"),
    Item("flipPower", "dim", "s4", FlipSwordPower, 150, "percent", {18000}, "tree_flip", "burst"),
    Item("flipChance", "dim", "s4", FlipSwordChance, 20, "percent", {59000}, "tree_flip", "pct"),
    Item("crepeGold", "dim", "d4", CrepeGold, 200, "percent", {13000}, "tree_crepe", "coin"),

    Item("seeds", "harvest", "s5", SeedPower, 100, "percent", {60}, "tree_seed", "plus"),
    Item("growth", "harvest", "s5", GardenGrowSpeed, 100, "percent", {7200}, "tree_garden", "speed"),
    Item("goldenFruit", "harvest", "s5", GoldenFruitChance, 6, "percent", {24000}, "tree_golden_fruit", "pct"),
    Item("ticketDrop", "harvest", "s5", TicketOnKill, 2, "percent", {79000}, "tree_kill", "ticket"),
    Item("zoneTime", "harvest", "d5", GardenZoneDuration, 3, "seconds", {33000}, "tree_zone", "clock"),

    Item("finalMult", "star", "gate", FinalMult, 2, "multiplier", {3900, 32000, 350000}, "tree_final", "mult"),
    {.id = "cap", .group = "star", .needTrunk = "gate", .unit = "count", .icon = "tree_final", .badge = "plus", .base = 10000, .mul = 2, .max = 4, .needDepth = 150},
    {.id = "weight", .group = "star", .needTrunk = "gate", .unit = "multiplier", .costs = {5000}, .icon = "tree_charm", .badge = "mult"},
}};

int TranscendBoard::ShopDef::MaxLevel() const {
    if (costs[0] <= 0) return max;
    return int(std::count_if(costs.begin(), costs.end(), [](double cost) { return cost > 0; }));
}

const TranscendBoard::TrunkDef* TranscendBoard::TrunkById(std::string_view id) { return Find(Trunk, id); }
const TranscendBoard::BranchDef* TranscendBoard::BranchById(std::string_view id) { return Find(Branches, id); }
const TranscendBoard::DoorDef* TranscendBoard::DoorById(std::string_view id) { return Find(Doors, id); }
const TranscendBoard::ShopDef* TranscendBoard::ShopById(std::string_view id) { return Find(Shop, id); }
const TranscendBoard::BoardGroupDef* TranscendBoard::BoardGroupById(std::string_view id) { return Find(BoardGroups, id); }

const TranscendBoard::TrunkDef* TranscendBoard::DepthNode(int index) {
    for (const TrunkDef& node : Trunk) if (node.depth > 0 && index-- == 0) return &node;
    return nullptr;
}

} // namespace Marrowvane
