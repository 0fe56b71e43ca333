// What stars and dust buy, and what all of it adds up to.

#include "progression/TranscendSystem.h"

namespace Marrowvane {

// Branches. Each costs a star.

bool TranscendSystem::Owns(std::string_view id) { return std::find(State.owned.begin(), State.owned.end(), id) != State.owned.end(); }

// A branch with a door is not judged by ownership here: it counts as owned once its door is
// cleared. Any other branch hangs on `req`, which is tried as a trunk node, then as a door, then
// as the id of another branch, so an id shared between these tables would be taken as the first
// kind.
TranscendSystem::Vis TranscendSystem::BranchVis(const BranchDef& branch) {
    const auto openIf = [](bool open) { return open ? Vis::Open : Vis::Hidden; };
    // The door is dereferenced at once, so a branch must name one that exists.
    if (!branch.door.empty()) return IsCleared(branch.door) ? Vis::Owned : openIf(DoorById(branch.door)->Open());
    if (Owns(branch.id)) return Vis::Owned;
    if (const TrunkDef* node = TrunkById(branch.req)) return openIf(TrunkIsLit(*node));
    // Only a door can show a branch as locked: the door can be entered but is not cleared yet.
    if (const DoorDef* door = DoorById(branch.req)) return IsCleared(door->id) ? Vis::Open : door->Open() ? Vis::Locked : Vis::Hidden;
    return openIf(Owns(branch.req));
}

bool TranscendSystem::TryBuy(const BranchDef& branch) {
    if (!CanBuy(branch)) return false;
    --State.stars;
    State.owned.emplace_back(branch.id);
    // The multipliers and the board must be made anew before the event, or its listeners would
    // read the values from before the purchase.
    Rebake();
    Changed();
    return true;
}

// --- The dust shop ---

namespace {

auto InShop(std::string_view id) { return std::ranges::find(TranscendSystem::State.shop, id, &IdLevelEntry::id); }

} // namespace

// All three conditions must hold. An empty `needTrunk` asks for nothing.
bool TranscendBoard::ShopDef::Open() const {
    using System = TranscendSystem;
    return System::Count() >= needCount && System::BestDepth() >= needDepth && (needTrunk.empty() || System::TrunkLitId(needTrunk));
}

// An older save may hold more of an item than there is now; it counts up to the limit.
int TranscendSystem::ShopLevel(std::string_view id) {
    const ShopDef* item = ShopById(id);
    const auto owned = InShop(id);
    if (!item || owned == State.shop.end()) return 0;
    // A limit of 0 means that there is none, so the level is passed on as it is saved.
    return item->MaxLevel() > 0 ? std::min(owned->level, item->MaxLevel()) : owned->level;
}

// The price of the next level, taken from the level owned now. With base 10, factor 2 and
// `linearFrom` 3, level 3 costs 80, level 4 costs 80 * 2 = 160 and level 5 costs 80 * 3 = 240,
// where doubling would ask 320.
double TranscendSystem::ShopCost(const ShopDef& item) {
    const int level = ShopLevel(item.id);
    // A first cost above zero means that the item has a price list. The clamp keeps a maxed item
    // on its last price instead of reading past it.
    if (item.costs[0] > 0) return item.costs[std::size_t(Clamp(level, 0, item.MaxLevel() - 1))];
    const bool linear = item.linearFrom > 0 && level > item.linearFrom;
    const double price = item.base * std::pow(item.mul, linear ? item.linearFrom : level);
    return Round(linear ? price * (level - item.linearFrom + 1) : price);
}

bool TranscendSystem::CanBuyShop(const ShopDef& item) {
    const double cost = ShopCost(item);
    // A steep price can overflow to infinity, which must not count as affordable. The small margin
    // forgives rounding in the dust sum.
    return item.Open() && !ShopMaxed(item) && std::isfinite(cost) && cost <= State.dust + 1e-9;
}

bool TranscendSystem::TryBuyShop(const ShopDef& item) {
    if (!CanBuyShop(item)) return false;
    // Paid before the level goes up, since the cost is worked out from the level. The margin in
    // CanBuyShop could leave a tiny negative rest, so it stops at zero.
    State.dust = std::max(0.0, State.dust - ShopCost(item));
    const auto owned = InShop(item.id);
    if (owned == State.shop.end()) State.shop.push_back({std::string(item.id), 1});
    else owned->level = AddSat(owned->level, 1);
    Rebake();
    Changed();
    return true;
}

bool TranscendSystem::AnyShopAffordable() { return std::any_of(Shop.begin(), Shop.end(), CanBuyShop); }

const TranscendSystem::ShopDef* TranscendSystem::StarGuideCandidate() {
    if (State.starGuideDone) return nullptr;
    const ShopDef* candidate = nullptr;
    for (const ShopDef& item : Shop) {
        if (!IsStar(&item)) continue;
        // One owned star ends the search even if an earlier one was already picked, so the loop
        // must run on after it has found a candidate.
        if (ShopLevel(item.id) > 0) return nullptr;
        if (!candidate && CanBuyShop(item)) candidate = &item;
    }
    return candidate;
}

// --- What is owned ---

namespace {

// Far below the limit of a double, about 1.8e308, so that later factors still have room before
// infinity.
constexpr double LayerCap = 1e200;

double Power() { return std::pow(2, TranscendSystem::ShopLevel("power")); }

} // namespace

// Multiplies value to the power of level over the stars, up to and including `last`; null takes
// them all. Values 2 and 3 at levels 2 and 1 give 4 * 3 = 12. The end is found by address, so
// `last` must point into Shop itself, not to a copy.
double TranscendSystem::StarProduct(const ShopDef* last) {
    double product = 1;
    for (const ShopDef& item : Shop) {
        if (IsStar(&item)) product *= std::pow(double(item.value), ShopLevel(item.id));
        if (&item == last) break;
    }
    return product;
}

double TranscendSystem::StarMultiplierThrough(const ShopDef* star) { return IsStar(star) ? StarProduct(star) : 1; }
// Leaves out the weight multiplier that Rebake puts into the layers. Trunk and stars are as the
// last Rebake left them.
double TranscendSystem::NextCycleMultiplier() { return std::min(LayerCap, TrunkMultiplier * Power() * StarMultiplier); }

// Derives everything from State and empties the board first, so it can run again without counting
// anything twice. The trunk and star multipliers come first because the layers are built from
// them.
void TranscendSystem::Rebake() {
    TrunkMultiplier = TrunkMultiplierAt(LitSegments());
    StarMultiplier = StarProduct(nullptr);
    GoldLayer = DamageLayer = std::min(LayerCap, WeightMultiplier() * Power() * TrunkMultiplier * StarMultiplier);
    FlightFactor = Owns("hand2") ? 1.25f : 1;
    CircleFromStart = Owns("hand");
    CursorFactor = CircleFromStart ? 1.5f : 1;
    // The higher branch is asked first, so owning both gives 2, not 3.
    MergeBreak = Owns("merge2") ? 2 : Owns("merge1") ? 1 : 0;
    board.clear();
    for (const ShopDef& item : Shop)
        if (const int level = ShopLevel(item.id); item.effect && level > 0) board.push_back({*item.effect, {}, item.value, level, item.needTree});
    ++BoardVersion;
}

// --- Perks that remember something ---

bool TranscendSystem::ConsumeShopHandArm() { return ShopHand() && !std::exchange(State.shopHandArmed, true); }

// The wish is stored even while AutoTree is still locked. The event is sent only when the value
// really changes.
void TranscendSystem::SetAutoTree(bool on) {
    if (std::exchange(State.autoTree, on) != on) Changed();
}

} // namespace Marrowvane
