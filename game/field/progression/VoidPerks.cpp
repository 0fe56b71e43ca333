/*
 * Sells permanent bonuses and works out what they are worth. Shop items cost dust and have levels,
 * while branches cost a star or come with a cleared door. A purchase changes the saved state, then
 * Refresh() recomputes the cached multipliers, the branch flags and the list of gifts for the
 * skill tree, and TranscendSystem is told last. Getters that read those fields are only right
 * after a Refresh(), so a change to the save from elsewhere needs one too; others, such as Given()
 * and Owns(), look at the save directly.
 */
#include "progression/VoidPerks.h"

#include "progression/VoidDoors.h"

namespace Marrowvane {

using Board = TranscendBoard;

// --- What the shop sells ---

namespace {

using enum TreeEffect;

// A single price makes it a one-time purchase. It has no effect for the skill tree: its group is
// what lets StarProduct() find it.
constexpr VoidPerks::Item Star(std::string_view id, std::string_view trunk, double factor, double cost) {
    return {.id = id, .group = VoidPerks::StarStrip, .needTrunk = trunk, .value = factor, .unit = "multiplier", .costs = {cost},
            .icon = "tree_final", .badge = "mult"};
}

// The effect sends the item through treeGifts to the skill tree, and the number of prices above 0
// sets how many levels it has.
constexpr VoidPerks::Item ForTree(std::string_view id, std::string_view group, std::string_view trunk, TreeEffect effect, double value,
                                  std::string_view unit, std::array<double, 3> costs, std::string_view icon, std::string_view badge) {
    return {.id = id, .group = group, .needTrunk = trunk, .effect = effect, .value = value, .unit = unit, .costs = costs,
            .icon = icon, .badge = badge};
}

} // namespace

// Two things depend on the order: "power" must stay first, since Power() and Maxed() reach it
// through Shop.front(), and the stars multiply up in this order in StarMultiplierThrough(). The
// save refers to items by id, so a renamed one would lose its bought levels.
constinit const std::array<VoidPerks::Item, 39> VoidPerks::Shop{{
    {.id = "power", .value = 2, .base = 1, .mul = 5, .linearFrom = 7, .needCount = 1},

    // Stars: each multiplies every landing.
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

    // Hands.
    ForTree("critMult", "hand", "s1", CritDamage, 300, "percent", {3, 110000}, "tree_crit", "burst"),
    ForTree("cursorSize", "hand", "s1", CursorRadius, 50, "percent", {1600}, "tree_cursor", "range"),
    ForTree("autoLaunch", "hand", "s1", AutoTrigger, 20, "percent", {9700}, "tree_autotrigger", "speed"),
    ForTree("superCritMult", "hand", "s1", SuperCritDamage, 100, "percent", {43000}, "tree_supercrit", "burst"),
    ForTree("superCritChance", "hand", "d1", SuperCritChance, 5, "percent", {1400}, "tree_supercrit", "pct"),

    // Honey time.
    {.id = "honey", .group = "honey", .needTrunk = "s2", .value = 0.5, .unit = "multiplier", .icon = "tree_honey", .badge = "mult", .base = 30, .mul = 5, .max = 7},
    ForTree("honeyTime", "honey", "s2", HoneyZoneDuration, 50, "percent", {12, 140000}, "tree_honey", "clock"),
    ForTree("honeyChance", "honey", "s2", HoneyZoneChance, 20, "percent", {2200}, "tree_honey", "pct"),
    ForTree("honeyDamage", "honey", "d2", HoneyZoneDamage, 200, "percent", {3500}, "tree_honey", "burst"),

    // Legion.
    {.id = "upcap", .group = "legion", .needTrunk = "s3", .value = 10, .unit = "count", .icon = "tree_gold", .badge = "plus", .base = 2, .mul = 5, .max = 3},
    ForTree("startCutlery", "legion", "s3", StartingCutleryCount, 5, "count", {4, 190000}, "tree_cut_fork", "plus"),
    {.id = "minions", .group = "legion", .needTrunk = "s3", .effect = MinionMaxCount, .value = 10, .unit = "count", .costs = {2900}, .icon = "tree_minion", .badge = "plus", .needTree = true},
    ForTree("shardSpread", "legion", "s3", ProjectileDirs, 1, "count", {13000}, "tree_shard", "split"),
    ForTree("miniMax", "legion", "d3", MiniCutleryCount, 24, "count", {8600}, "tree_minicut", "plus"),

    // Crepes and flips.
    ForTree("portal", "dim", "s4", CrepeChance, 15, "percent", {20}, "tree_crepe", "pct"),
    ForTree("slam", "dim", "s4", CrepeSlamPower, 2, "multiplier", {5300, 260000}, "tree_crepe", "burst_x"),
    ForTree("flipPower", "dim", "s4", FlipSwordPower, 150, "percent", {18000}, "tree_flip", "burst"),
    ForTree("flipChance", "dim", "s4", FlipSwordChance, 20, "percent", {59000}, "tree_flip", "pct"),
    ForTree("crepeGold", "dim", "d4", CrepeGold, 200, "percent", {13000}, "tree_crepe", "coin"),

    // Harvest.
    ForTree("seeds", "harvest", "s5", SeedPower, 100, "percent", {60}, "tree_seed", "plus"),
    ForTree("growth", "harvest", "s5", GardenGrowSpeed, 100, "percent", {7200}, "tree_garden", "speed"),
    ForTree("goldenFruit", "harvest", "s5", GoldenFruitChance, 6, "percent", {24000}, "tree_golden_fruit", "pct"),
    ForTree("ticketDrop", "harvest", "s5", TicketOnKill, 2, "percent", {79000}, "tree_kill", "ticket"),
    ForTree("zoneTime", "harvest", "d5", GardenZoneDuration, 3, "seconds", {33000}, "tree_zone", "clock"),

    // Behind the gate.
    ForTree("finalMult", "star", "gate", FinalMult, 2, "multiplier", {3900, 32000, 350000}, "tree_final", "mult"),
    {.id = "cap", .group = "star", .needTrunk = "gate", .value = 5, .unit = "count", .icon = "tree_final", .badge = "plus", .base = 10000, .mul = 2, .max = 4, .needDepth = 150},
    {.id = "weight", .group = "star", .needTrunk = "gate", .value = 0.3, .unit = "multiplier", .costs = {5000}, .icon = "tree_charm", .badge = "mult"},
}};

const VoidPerks::Item* VoidPerks::ItemById(std::string_view id) { return Board::Find(Shop, id); }
const VoidPerks::Shelf* VoidPerks::ShelfById(std::string_view id) { return Board::Find(Shelves, id); }

int VoidPerks::Item::MaxLevel() const {
    // With listed prices their number is the limit: {3, 110000} is padded with a 0 and gives 2
    // levels. The prices must fill the array from the front, because Cost() uses the level as the
    // index.
    if (costs[0] <= 0) return max;
    return int(std::count_if(costs.begin(), costs.end(), [](double cost) { return cost > 0; }));
}

bool VoidPerks::Item::Open() const {
    using System = TranscendSystem;
    return System::Count() >= needCount && System::BestDepth() >= needDepth && (needTrunk.empty() || System::TrunkLitId(needTrunk));
}

// --- Buying for dust ---

namespace {

constexpr double LayerCap = 1e200;  // of gold and damage

TranscendSave& State = TranscendSystem::State;

auto InShop(std::string_view id) { return std::ranges::find(State.shop, id, &IdLevelEntry::id); }

} // namespace

// An older save may hold more of an item than there is now; it counts up to the limit.
int VoidPerks::Level(const Item& item) {
    const auto owned = InShop(item.id);
    if (owned == State.shop.end()) return 0;
    return item.MaxLevel() > 0 ? std::min(owned->level, item.MaxLevel()) : owned->level;
}

double VoidPerks::Cost(const Item& item) {
    const int level = Level(item);
    // The clamp keeps a sold-out item on its last price instead of reading past it: "critMult"
    // costs 3 at level 0, and 110000 at levels 1 and 2.
    if (item.costs[0] > 0) return item.costs[std::size_t(Clamp(level, 0, item.MaxLevel() - 1))];
    // Up to and including linearFrom the price grows by powers, then by equal steps. For "power"
    // (base 1, mul 5, from 7) level 7 costs 5^7 = 78125, level 8 costs 78125 × 2 = 156250 and
    // level 9 costs 78125 × 3 = 234375.
    const bool linear = item.linearFrom > 0 && level > item.linearFrom;
    const double price = item.base * std::pow(item.mul, linear ? item.linearFrom : level);
    return Round(linear ? price * (level - item.linearFrom + 1) : price);
}

bool VoidPerks::Maxed(const Item& item) {
    // "power" has no level limit; it is sold out once the whole layer, with all its other factors,
    // has hit the cap. The test compares addresses, so the item must be the one in Shop and not a
    // copy.
    if (&item == &Shop.front()) return GoldLayer >= LayerCap;
    return item.MaxLevel() > 0 && Level(item) >= item.MaxLevel();
}

bool VoidPerks::CanBuy(const Item& item) {
    const double cost = Cost(item);
    // The small tolerance forgives rounding in the dust total, and a price that has grown to
    // infinity is never for sale.
    return item.Open() && !Maxed(item) && std::isfinite(cost) && cost <= State.dust + 1e-9;
}

bool VoidPerks::TryBuy(const Item& item) {
    if (!CanBuy(item)) return false;
    // Paid before the level goes up, since Cost() depends on the level. The max absorbs the
    // tolerance of CanBuy(), so dust can't drop below 0.
    State.dust = std::max(0.0, State.dust - Cost(item));
    const auto owned = InShop(item.id);
    if (owned == State.shop.end()) State.shop.push_back({std::string(item.id), 1});
    else owned->level = AddSat(owned->level, 1);
    Refresh();
    TranscendSystem::Changed();
    return true;
}

bool VoidPerks::AnyAffordable() {
    return std::ranges::any_of(Shop, [](const Item& item) { return CanBuy(item); });
}

const VoidPerks::Item* VoidPerks::StarGuideCandidate() {
    if (State.starGuideDone) return nullptr;
    const Item* candidate = nullptr;
    for (const Item& item : Shop) {
        if (!IsStar(&item)) continue;
        // One owned star ends the guide, even if it comes after the candidate; that is why the
        // loop runs on instead of returning the first match.
        if (Level(item) > 0) return nullptr;
        if (!candidate && CanBuy(item)) candidate = &item;
    }
    return candidate;
}

// --- Branches ---

bool VoidPerks::Owns(std::string_view branch) { return std::ranges::find(State.owned, branch) != State.owned.end(); }

Board::Vis VoidPerks::BranchVis(const BranchDef& branch) {
    using Vis = Board::Vis;
    const auto openIf = [](bool open) { return open ? Vis::Open : Vis::Hidden; };
    // A branch with a door is earned by clearing it, and CanBuy() refuses to sell it. The door
    // named here has to exist, as the result is used without a check.
    if (!branch.door.empty()) return VoidDoors::IsCleared(branch.door) ? Vis::Owned : openIf(Board::DoorById(branch.door)->Open());
    if (Owns(branch.id)) return Vis::Owned;
    // The requirement can be a node of the trunk, a door or another branch, and is looked up in
    // that order. Only a door can give Locked: it can be entered but isn't cleared yet.
    if (const Board::TrunkDef* node = Board::TrunkById(branch.req)) return openIf(TranscendSystem::TrunkIsLit(*node));
    const Board::DoorDef* door = Board::DoorById(branch.req);
    if (!door) return openIf(Owns(branch.req));
    if (VoidDoors::IsCleared(door->id)) return Vis::Open;
    return door->Open() ? Vis::Locked : Vis::Hidden;
}

bool VoidPerks::CanBuy(const BranchDef& branch) { return branch.door.empty() && BranchVis(branch) == Board::Vis::Open && State.stars > 0; }

bool VoidPerks::TryBuy(const BranchDef& branch) {
    if (!CanBuy(branch)) return false;
    --State.stars;
    State.owned.emplace_back(branch.id);
    Refresh();
    TranscendSystem::Changed();
    return true;
}

// --- What it gives ---

// Older saves may hold more of it than counts.
double VoidPerks::Power() { return std::min(LayerCap, std::pow(Shop.front().value, Level(Shop.front()))); }

double VoidPerks::Given(std::string_view id) {
    const Item* item = ItemById(id);
    // Levels add up here: "honey" at level 3 gives 0.5 × 3 = 1.5, which HoneyFinal() turns into a
    // factor of 2.5. An unknown id gives 0.
    return item ? item->value * Level(*item) : 0;
}

double VoidPerks::StarProduct(const Item* last) {
    double product = 1;
    for (const Item& item : Shop) {
        // A star that wasn't bought counts as 1, its factor to the power of 0. With "star_s3",
        // "star_s4" and "star_d1" owned the product is 2 × 2 × 3 = 12.
        if (IsStar(&item)) product *= std::pow(item.value, Level(item));
        // Comes after the multiplication, so the last star is included; with null it never matches
        // and the whole shop counts.
        if (&item == last) break;
    }
    return product;
}

double VoidPerks::StarMultiplierThrough(const Item* star) { return IsStar(star) ? StarProduct(star) : 1; }
// The same product as in Refresh(), but without the weight factor.
double VoidPerks::NextCycleMultiplier() { return std::min(LayerCap, TrunkMultiplier * Power() * StarMultiplier); }

void VoidPerks::Refresh() {
    // Both factors must be set before the layers that use them. With 4 lit segments (5 × 4 = 20),
    // "power" at level 3 (2^3 = 8), stars worth 12 and no "weight", the layers come to 1920.
    TrunkMultiplier = TrunkMultiplierAt(TranscendSystem::LitSegments());
    StarMultiplier = StarProduct(nullptr);
    GoldLayer = DamageLayer = std::min(LayerCap, WeightMultiplier() * Power() * TrunkMultiplier * StarMultiplier);
    FlightFactor = Owns("hand2") ? 1.25f : 1;
    CircleFromStart = Owns("hand");
    CursorFactor = CircleFromStart ? 1.5f : 1;
    // The higher grade is asked for first, so owning both gives 2 and not 3.
    MergeBreak = Owns("merge2") ? 2 : Owns("merge1") ? 1 : 0;
    // Rebuilt from nothing, so repeated calls don't pile up gifts. Items without an effect are
    // left out, and value is per level, with the level beside it.
    treeGifts.clear();
    for (const Item& item : Shop)
        if (const int level = Level(item); item.effect && level > 0) treeGifts.push_back({*item.effect, float(item.value), level, item.needTree});
    ++Version;
}

std::int64_t VoidPerks::StartJam() {
    // The amounts don't add up: the fourth star replaces the 3000 of the third.
    if (TranscendSystem::TrunkLitId(Board::FourthStar)) return 30000;
    return TranscendSystem::TrunkLitId(Board::ThirdStar) ? 3000 : 0;
}

int VoidPerks::TicketMultiplier() {
    const auto doubled = [](std::string_view node) { return TranscendSystem::TrunkLitId(node) ? 2 : 1; };
    // Each of the two stars doubles on its own, so the result is 1, 2 or 4.
    return doubled(Board::FirstStar) * doubled(Board::FifthStar);
}

float VoidPerks::RackMult() {
    if (Owns("rack")) return 2;
    return VoidDoors::IsCleared(Board::ForkDoor) ? 1.5f : 1;
}

double VoidPerks::KingBossFactor() { return VoidDoors::IsCleared(Board::BossDoor) ? 2 : 1; }

// Without the branch the flag isn't touched, so the one true answer is still to come when the
// branch is bought later. The exchange sets the saved flag and returns its old value in one step.
bool VoidPerks::ConsumeShopHandArm() { return ShopHand() && !std::exchange(State.shopHandArmed, true); }

} // namespace Marrowvane
