// What everything in the void says about itself when the pointer rests on it.

#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "engine/core/Text.h"
#include "text/Glossary.h"
#include "text/NumberFormat.h"
#include "transcend/void/VoidState.h"
#include "transcend/void/VoidWords.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;
using Words = VoidWords;
using Content = VoidPopup::Content;
using Vis = TranscendSystem::Vis;

std::string TermOf(std::string_view id) {
    for (const Glossary::Entry& entry : Glossary::Entries())
        if (entry.id == id) return entry.term;
    return {};
}

Content OfDoor(const Board::DoorDef& door, bool hint) {
    const VoidDoor state(door);
    const bool veiled = Words::Veiled(door);
    const std::string rule2 = fmt::format("void.door.{}.rule2", door.id);
    Content told;
    told.Title(state.open ? Words::DoorLabel(door) : Loc::F("void.door.label", door.roman, Words::Unknown(door)));
    if (state.open) {
        told.Add(Words::DoorRule(door));
        if (Loc::Has(rule2)) told.Add(Loc::T(rule2));
    } else {
        told.Add(Loc::F("void.card.appear_line", Words::DoorAppears(door)), TT::Mid);
    }
    told.goal = int(told.lines.size());
    told.Add(Loc::T("void.card.goal_level"), TT::Mid);
    told.Title(veiled ? "???" : fmt::format("L{}", door.goalLevel));
    told.reward = int(told.lines.size());
    told.band = state.open;
    told.Add(Loc::T("void.card.reward"), state.open ? TT::Deep : TT::Mid);
    told.Add(veiled ? "???" : Loc::T(fmt::format("void.door.{}.reward_fx", door.id)), state.open ? TT::Ink : TT::Mid);
    if (hint && state.open && !state.cleared) {
        told.hint = int(told.lines.size());
        told.Add(Loc::T("void.door.tap_again"));
    }
    return told;
}

Content OfOrigin() {
    Content told;
    const Board::DoorDef* next = Board::DoorById(VoidDoors::NextId());
    told.Title(Loc::T("void.origin.title"));
    const bool starsBuy = std::ranges::any_of(Board::Branches, [](const Board::BranchDef& branch) { return VoidPerks::CanBuy(branch); });
    told.Add(next ? Loc::F("void.origin.door", Words::DoorLabel(*next)) : Loc::T(starsBuy ? "void.origin.normal" : "void.origin.plain"));
    told.Add(Loc::F("void.origin.mult", NumberFormat::Short(Words::NextCycleFactor()),
                    VoidPerks::StartJam() < 1 ? Loc::T("void.origin.jam_none") : NumberFormat::Short(double(VoidPerks::StartJam()))), TT::Mid);
    return told;
}

Content OfTrunk(const Board::TrunkDef& node, bool peek) {
    Content told;
    if (node.gate) {
        told.Title(Loc::T("void.gate.name"));
        told.Add(Loc::T("void.gate.more"));
        const Vis state = TranscendSystem::GateNow();
        if (state == Vis::Locked || state == Vis::Hidden) told.Add(Words::AfterDoor(node), TT::Mid);
        else if (state == Vis::Open && TranscendSystem::Stars() < 1) told.Add(Loc::T("void.node.no_star"), TT::Mid);
        else if (state == Vis::Open && !peek) told.Add(Loc::T("void.gate.open"), TT::Mid);
        return told;
    }
    const std::string more = fmt::format("void.trunk.{}.more", node.id);
    const int segments = node.star > 0 ? node.star : Board::CountSegments + TranscendSystem::DepthReached(node.depth);
    told.Title(Loc::F("void.trunk.title", NumberFormat::Short(VoidPerks::TrunkMultiplierAt(segments))));
    if (Loc::Has(more)) told.Add(Loc::T(more));
    if (TranscendSystem::TrunkIsLit(node)) return told;
    if (node.star < 1 || TranscendSystem::Count() < node.star) told.Add(Words::TrunkLock(&node), TT::Mid);
    if (const Board::TrunkDef* held = Words::HeldBy(node)) told.Add(Words::AfterDoor(*held), TT::Mid);
    return told;
}

Content OfBranch(const Board::BranchDef& branch, bool touch, bool peek) {
    const Vis seen = VoidPerks::BranchVis(branch);
    if (seen == Vis::Hidden) return {};
    if (const Board::DoorDef* door = Board::DoorById(branch.door)) return OfDoor(*door, touch && !peek);
    Content told;
    told.Title(Loc::T(fmt::format("void.node.{}.name", branch.id)));
    told.Add(Loc::T(fmt::format("void.node.{}.eff", branch.id)));
    if (seen == Vis::Locked) {
        const Board::DoorDef* door = Board::DoorById(branch.req);
        if (door) told.Add(Loc::F("void.node.after_door", door->roman), TT::Mid);
    } else if (seen == Vis::Open && TranscendSystem::Stars() < 1) {
        told.Add(Loc::T("void.node.no_star"), TT::Mid);
    } else if (seen == Vis::Open && !peek) {
        told.Add(Loc::T("void.node.hold"));
    }
    return told;
}

Content OfItem(const VoidPerks::Item& item, bool hint) {
    Content told;
    if (item.group.empty()) return told;  // says all on its button
    told.Title(Text::Capitalized(Words::ItemName(item)));
    told.Add(Words::ItemEffect(item));
    if (!item.Open()) {
        told.Add(Words::ItemLock(item), TT::Mid);
    } else if (VoidPerks::Maxed(item)) {
        told.Add(Loc::T("void.shop.max"), TT::Mid);
    } else {
        std::string cost = NumberFormat::Short(VoidPerks::Cost(item));
        if (item.MaxLevel() > 1) cost += "   " + Loc::F("void.shop.lv", VoidPerks::Level(item));
        told.dust = int(told.lines.size());
        told.Add(std::move(cost), VoidPerks::CanBuy(item) ? TT::Paper : TT::Mid);
        if (hint && VoidPerks::CanBuy(item)) told.Add(Loc::T("tree.status.tap_again"));
    }
    return told;
}

} // namespace

VoidPopup::Content VoidWords::Told(VoidKey key, bool touch, bool peek) {
    switch (key.kind) {
        case VoidKey::Branch: return OfBranch(*Board::BranchById(key.id), touch, peek);
        case VoidKey::Trunk: return OfTrunk(*Board::TrunkById(key.id), peek);
        case VoidKey::Door: return OfDoor(*Board::DoorById(key.id), touch && !peek);
        case VoidKey::Homeward: return OfDoor(*Board::DoorById(Board::HomewardDoor), touch && !peek);
        case VoidKey::Item: return OfItem(*VoidPerks::ItemById(key.id), touch && !peek);
        case VoidKey::Origin: return OfOrigin();
        case VoidKey::CycleLine: {
            Content told;
            told.Title(Loc::F("void.hud.count_only", TranscendSystem::Count()));
            told.Add(CycleTimes(), TT::Mid);
            told.Add(Loc::F("void.hud.best", DepthName(TranscendSystem::BestDepth())), TT::Mid);
            return told;
        }
        default: return {};
    }
}

std::string VoidWords::Terms(VoidKey key, const VoidPopup::Content& told) {
    std::vector<std::string> said;
    if (key.kind == VoidKey::Door) said.push_back(TermOf("challenge"));
    if (key.kind != VoidKey::CycleLine)
        for (const VoidPopup::Line& line : told.lines) said.push_back(line.text);
    if (key.kind == VoidKey::Dust || key.kind == VoidKey::Head) said.push_back(TermOf("stardust"));
    if (key.kind == VoidKey::Stars || key.kind == VoidKey::Head) said.push_back(TermOf("star"));
    if (const VoidPerks::Item& power = VoidPerks::Shop.front(); key == VoidKey{VoidKey::Item, power.id})
        said.insert(said.end(), {TermOf("stardust"), Loc::T("void.shop.title"), Loc::T("void.shop.power.name"), ShopEffect(power)});
    std::vector<const Glossary::Entry*> found;
    for (const std::string& text : said) Glossary::Collect(text, found);
    std::string all;
    for (const Glossary::Entry* entry : found)
        all += fmt::format("{}<color=#{:02X}{:02X}{:02X}>{}</color>  {}", all.empty() ? "" : "\n", TT::Paper.r, TT::Paper.g,
                           TT::Paper.b, entry->term, entry->desc);
    return all;
}

} // namespace Marrowvane
