/*
 * Builds the text that doors, shop items, locks, depths and cycle times show, out of the present
 * state of TranscendSystem, VoidPerks and VoidDoors and the fixed tables of the board. Nothing is
 * kept here, so a text fetched before a purchase or a cleared door is stale afterwards and must be
 * asked for again. Lock texts form a chain: ItemLock finds the trunk node or depth in the way,
 * ShopLock turns a node into a count or a door, and TrunkLock words the plain requirement.
 * ItemEffect hands what has no tree effect on to ShopEffect in the same manner.
 */
#include "transcend/void/VoidWords.h"

#include "kit/UiKit.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "run/LevelController.h"
#include "text/NumberFormat.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;

std::string Times(double factor) { return "×" + NumberFormat::Short(factor); }

// Multipliers compound and the other units add up: 1.5 at level 2 reads as 2.25, while 5 seconds
// at level 3 read as +15. At level 0 the first gives 1, the others a bare 0 without a plus.
std::string ItemValue(const VoidPerks::Item& item, int level) {
    if (item.unit == "multiplier") return Times(std::pow(item.value, level));
    const std::string value = level < 1 ? "0" : "+" + NumberFormat::Plain(item.value * level);
    return item.unit == "percent" ? NumberFormat::Percent(value) : item.unit == "seconds" ? Loc::F("tree.unit.sec", value) : value;
}

} // namespace

// --- Doors ---

// It names how far the journey must go, and once that is done what still lies before the door: another one, or the gate.
std::string VoidWords::DoorAppears(const Board::DoorDef& door) {
    // needDepth counts from 1, so 1 reads entry 0 of the table, and a number past its end reads
    // the last entry. Below 1 the depth asked for is 0.
    const int depth = door.needDepth >= 1 ? Board::DepthLevels[std::size_t(std::min(door.needDepth, int(Board::DepthLevels.size())) - 1)] : 0;
    const bool farEnough = TranscendSystem::Count() >= door.needCount && TranscendSystem::BestDepth() >= depth;
    for (const Board::DoorDef& before : Board::Doors) {
        if (farEnough && before.needGate && !TranscendSystem::Gate()) return Loc::T("void.gate.name");
        // The stop sits between the two checks on purpose: the door's own gate counts, but not
        // whether it is cleared itself. It compares addresses, so the door passed in must be the
        // element of Board::Doors, not a copy.
        if (&before == &door) break;
        if (farEnough && !VoidDoors::IsCleared(before.id)) return Loc::F("void.node.after_door", before.roman);
    }
    return Loc::F(fmt::format("void.door.{}.appear", door.id), depth);
}

std::string VoidWords::AfterDoor(const Board::TrunkDef& node) {
    const Board::DoorDef* door = Board::DoorById(node.door);
    return door ? Loc::F("void.node.after_door", door->roman) : std::string();
}

// --- The shop ---

double VoidWords::NextCycleFactor() { return VoidPerks::NextCycleMultiplier() * VoidPerks::WeightMultiplier(); }

std::string VoidWords::ItemName(const VoidPerks::Item& item) {
    if (VoidPerks::IsStar(&item)) return Loc::T("data.term.transcend_mult.term");
    if (item.id == "weight") return Loc::T("void.node.weight.name");
    if (!item.effect) return Loc::T(fmt::format("void.shop.{}.name", item.id));
    // A tree node with the same effect lends its name, so tree and shop agree. Without a tree, or
    // without such a node, the effect's own text key serves.
    if (const SkillTreeSystem* tree = SkillTreeSystem::Instance)
        for (const TreeNodeDef* node : tree->Nodes())
            if (node->effect == *item.effect) return node->EffectName();
    return Loc::T(fmt::format("data.effect.{}", Enum::Name(*item.effect)));
}

std::string VoidWords::ItemEffect(const VoidPerks::Item& item) {
    const int level = VoidPerks::Level(item);
    if (item.id == "weight") {
        if (level < 1) return Loc::F("void.node.weight.eff", RoundToInt(item.value * 100));
        return Loc::F("void.node.weight.now", NumberFormat::Plain(VoidPerks::WeightMultiplier()));
    }
    if (VoidPerks::IsStar(&item)) {
        // A star already bought tells what has built up through it; one still to buy shows the
        // step, so a multiplier of 4 and a value of 1.5 give ×4 → ×6.
        if (level > 0) return Times(VoidPerks::StarMultiplierThrough(&item));
        return Times(VoidPerks::StarMultiplier) + " → " + Times(VoidPerks::StarMultiplier * item.value);
    }
    if (!item.effect) return ShopEffect(item);
    return VoidPerks::Maxed(item) ? ItemValue(item, level) : ItemValue(item, level) + " → " + ItemValue(item, level + 1);
}

std::string VoidWords::ShopEffect(const VoidPerks::Item& item) {
    const int level = VoidPerks::Level(item);
    // There are two texts per item: eff0 before the first purchase, which takes no number, and
    // effN from level 1 on.
    const std::string key = fmt::format("void.shop.{}.eff{}", item.id, level < 1 ? "0" : "N");
    if (level < 1) return Loc::T(key);
    if (item.id == "power") return Loc::F(key, NumberFormat::Short(VoidPerks::Power()));
    if (item.id == "honey") return Loc::F(key, NumberFormat::Plain(VoidPerks::HoneyFinal()));
    return Loc::F(key, level * int(item.value));
}

// What opens it: its shelf first, then its own node, then depth.
std::string VoidWords::ItemLock(const VoidPerks::Item& item) {
    const VoidPerks::Shelf* shelf = VoidPerks::ShelfById(item.group);
    // A shelf whose trunk is still dark comes before the item's own node, since lighting that node
    // alone wouldn't open the shelf.
    const Board::TrunkDef* node = Board::TrunkById(shelf && !TranscendSystem::TrunkLitId(shelf->trunk) ? shelf->trunk : item.needTrunk);
    if ((!node || TranscendSystem::TrunkIsLit(*node)) && TranscendSystem::BestDepth() < item.needDepth) {
        return Loc::F("void.shop.locked", Loc::F(fmt::format("void.shop.{}.lock", item.id), item.needDepth));
    }
    return ShopLock(node ? node : shelf ? Board::TrunkById(shelf->trunk) : nullptr);
}

// Where one more journey would be enough, but for a closed door, it must be the one through that door.
std::string VoidWords::ShopLock(const Board::TrunkDef* node) {
    if (!node || node->star < 1) return Loc::F("void.shop.locked", TrunkLock(node));
    const Board::TrunkDef* held = HeldBy(*node);
    // With 5 needed, a count of 4 names the blocking door if there is one, but a count of 3 still
    // names the 5.
    return held && TranscendSystem::Count() + 1 >= node->star ? AfterDoor(*held) : Loc::F("void.shop.glock_count", node->star);
}

// Nodes that wait for a count and those that wait for a depth are two separate rows, so the walk
// skips the other kind. The node itself is checked before the walk stops, and it too is matched by
// address.
const Board::TrunkDef* VoidWords::HeldBy(const Board::TrunkDef& node) {
    for (const Board::TrunkDef& each : Board::Trunk) {
        if ((each.star > 0) == (node.star > 0) && !TranscendSystem::TrunkIsLit(each) && TranscendSystem::DoorBlocks(&each)) return &each;
        if (&each == &node) break;
    }
    return nullptr;
}

std::string VoidWords::TrunkLock(const Board::TrunkDef* node) {
    if (!node) return {};
    if (node->gate) return Loc::T("void.gate.name");
    return node->star < 1 ? Loc::F("void.trunk.auto_depth", node->depth) : Loc::F("void.trunk.auto_count", node->star);
}

// A depth below the table's end also tells the lap.
std::string VoidWords::DepthName(int level) {
    if (level < 1) return "—";
    const LevelController* levels = LevelController::Instance;
    const int lap = levels && levels->levels && levels->levels->Count() > 0 ? levels->levels->Count() : 74;
    // Taking 1 off first keeps a lap's last level in its own lap: with 74 levels, 148 is lap 2,
    // level 74, and 149 is lap 3, level 1.
    return level <= lap ? fmt::format("L{}", level) : Loc::F("void.depth.inf", level, (level - 1) / lap + 1, (level - 1) % lap + 1);
}

// --- Cycles ---

std::string VoidWords::LastCycle() { return Loc::F("void.hud.last", Clock(TranscendSystem::State.lastCycleSeconds)); }

std::string VoidWords::CycleTimes() {
    const double last = TranscendSystem::State.lastCycleSeconds, before = TranscendSystem::State.prevCycleSeconds;
    // No earlier cycle means nothing to compare with. Otherwise 90 seconds after 120 tell of 30
    // faster, and equal times count as faster by 0.
    if (before <= 0) return LastCycle();
    return Loc::F(last <= before ? "void.hud.last_faster" : "void.hud.last_slower", Clock(last), Clock(std::abs(before - last)));
}

} // namespace Marrowvane
