// What everything in the void says about itself when the pointer rests on it.

#include "game/progression/SkillTreeSystem.h"
#include "game/run/LevelController.h"
#include "game/transcend/stage/TranscendStage.h"
#include "game/transcend/void/TranscendVoid.h"
#include "game/ui/text/Glossary.h"
#include "game/ui/text/NumberFormat.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;
using Vis = TranscendSystem::Vis;
using Gate = TranscendSystem::GateState;

// Canvas units in one texel. Popup and term box report their sizes in canvas units, while the
// pictures here are in texels.
constexpr int U = VoidShapes::U;

std::string Times(double factor) { return "×" + NumberFormat::Short(factor); }

// Gives the term as the player reads it, so that TermsOf can look it up like any other text. An
// unknown id gives an empty string.
std::string TermOf(std::string_view id) {
    for (const Glossary::Entry& entry : Glossary::Entries())
        if (entry.id == id) return entry.term;
    return {};
}

} // namespace

// --- Showing ---

bool TranscendVoid::Explain(VoidKey key) {
    // Content and glossary words are both made before anything is shown, as the words are searched
    // for in the content's lines. The result tells whether the popup is up, not whether the term
    // box is.
    const VoidPopup::Content told = Told(key);
    const std::string words = TermsOf(key, told);
    if (touch) {
        // Phones have one box for both, so it closes only if there is neither a line nor a term to
        // show.
        if (told.lines.empty() && words.empty()) return HidePopup(), false;
        popup.Fill(told, words);
        PlacePopup(key);
        return true;
    }
    // The term box must be shown before PlacePopup, which asks for its size to keep clear of it.
    terms.Show(words);
    // Dust and stars come through here: Told has no lines for them, and their glossary words
    // appear in the term box alone.
    if (told.lines.empty()) return false;
    popup.Fill(told, {});
    PlacePopup(key);
    return true;
}

void TranscendVoid::HidePopup() {
    popup.Hide();
    terms.Hide();
    shown = {};
}

TexelRect TranscendVoid::PicOfKey(VoidKey key) const {
    // Only the corner goes through the view and is rounded. The size is scaled by itself, so it
    // stays the same wherever the view stands.
    const auto ofWorld = [this](const TexelRect& r) {
        const TexelPoint corner = TexelPoint::Nearest(WorldToScreen({float(r.x), float(r.y)}));
        return TexelRect{corner.x, corner.y, r.width * TextScale(), r.height * TextScale()};
    };
    // The ids are looked up without a test for null, so a key of these kinds must carry an id that
    // the board knows.
    switch (key.kind) {
        case VoidKey::Branch: return ofWorld(PicOf(*Board::BranchById(key.id)));
        case VoidKey::Trunk: return ofWorld(PicOf(*Board::TrunkById(key.id)));
        case VoidKey::Origin: return ofWorld(OriginPic());
        case VoidKey::Door:
            // With the drawer closed on a phone no card is on the screen, so the door's popup goes
            // to the homeward picture instead.
            if (!touch || layout.Drawer) return CardPic(int(Board::DoorById(key.id) - Board::Doors.data()));
            [[fallthrough]];
        case VoidKey::Homeward: return ofWorld(HomewardPic());
        case VoidKey::Item: return PicOf(*Board::ShopById(key.id));
        case VoidKey::Dust: return touch ? layout.HeadDust() : hudDust;
        case VoidKey::Stars: return touch ? layout.HeadStar() : hudStars;
        default: return hudCycle;
    }
}

// Beside the thing, and clear of the box of terms.
void TranscendVoid::PlacePopup(VoidKey key) {
    // Popup.Fill has to come first, because the place depends on the size of the filled popup.
    const TexelRect pic = PicOfKey(key);
    const Vec2 size = popup.Size();
    if (touch) {
        // Rounded up to whole texels, so the layout doesn't reserve less room than the popup
        // takes.
        const int w = CeilToInt(size.x / U), h = CeilToInt(size.y / U);
        const bool inDrawer = key.kind == VoidKey::Door && layout.Drawer;
        const TexelPoint at = inDrawer ? layout.PopupForDrawer(pic, w, h)
                            : key.kind == VoidKey::CycleLine ? layout.PopupBelow(pic, w, h)
                            : key.kind == VoidKey::Item || key.kind == VoidKey::Dust || key.kind == VoidKey::Stars ? layout.PopupForPanel(pic, w, h)
                            : layout.PopupForWorld(pic, w, h);
        return popup.Show({float(U * at.x), float(U * at.y)});
    }
    constexpr float Edge = 24, Shadow = 6, Free = 12;
    // Keeps the popup on the texel grid, where the pictures are too.
    const auto snap = [](float v) { return Round(v / U) * U; };
    const auto width = float(U * W), height = float(U * H);
    const bool inPanel = key.kind == VoidKey::Item || key.kind == VoidKey::Door || key.kind == VoidKey::CycleLine;
    const float gap = inPanel ? 42 : 24, middle = float(U * (pic.y + pic.height / 2));
    const float afterX = float(U * pic.Right()) + gap, beforeX = float(U * pic.x) - gap - size.x;
    // To the right if it fits, else to the left. On a canvas 1280 wide, a popup of 400 beside a
    // right edge at 900 with gap 24 would end at 1324, past 1256, so it goes left. The outer max
    // wins over the lower limit: a popup that is too tall keeps its top at Edge.
    Vec2 at{afterX + size.x <= width - Edge ? afterX : beforeX, std::max(Edge, std::min(middle - size.y / 2, height - Edge - size.y))};
    if (terms.Shown()) {
        // The upper left corner of the term box, which sits in the lower right of the canvas.
        const Vec2 corner = Vec2{width, height} - terms.Size() - Vec2{VoidTermBox::FromCorner, VoidTermBox::FromCorner};
        const auto beside = [&](float left) { return left + size.x + Shadow + Free <= corner.x; };
        // The two collide only if the popup is neither left of the box nor above it. The left side
        // of the thing is tried first; if that has no room or doesn't help, the popup moves up,
        // but not past Edge.
        if (!beside(at.x) && at.y + size.y + Shadow + Free > corner.y) {
            if (beforeX >= Edge && beside(beforeX)) at.x = beforeX;
            else at.y = std::max(Edge, corner.y - Free - Shadow - size.y);
        }
    }
    popup.Show({snap(at.x), snap(at.y)});
}

// The glossary's words for all terms that occur, one a line.
std::string TranscendVoid::TermsOf(VoidKey key, const VoidPopup::Content& told) const {
    // Gathers the texts to be searched. Some keys add a term by its id, because their own lines
    // may be empty or may not name it.
    std::vector<std::string> said;
    if (key.kind == VoidKey::Door) said.push_back(TermOf("challenge"));
    // The cycle line adds nothing here, so it gets no terms.
    if (key.kind != VoidKey::CycleLine)
        for (const VoidPopup::Line& line : told.lines) said.push_back(line.text);
    if (key.kind == VoidKey::Dust || key.kind == VoidKey::Head) said.push_back(TermOf("stardust"));
    if (key.kind == VoidKey::Stars || key.kind == VoidKey::Head) said.push_back(TermOf("star"));
    // The power item has no popup lines, as its button says everything. The button's words are
    // searched in their place.
    if (key == VoidKey{VoidKey::Item, Power().Id}) said.insert(said.end(), {Loc::T("void.shop.title"), Loc::T("void.shop.power.name"), ShopEffect(Power())});
    std::vector<const Glossary::Entry*> found;
    for (const std::string& text : said) Glossary::Collect(text, found);
    std::string all;
    for (const Glossary::Entry* entry : found)
        all += fmt::format("{}<color=#{:02X}{:02X}{:02X}>{}</color>  {}", all.empty() ? "" : "\n", TT::Paper.r, TT::Paper.g, TT::Paper.b, entry->term, entry->desc);
    return all;
}

// --- What is told ---

VoidPopup::Content TranscendVoid::Told(VoidKey key) const {
    // Empty content means that there is nothing to tell, and Explain then shows no lines. Dust,
    // stars and the head end in the default, though TermsOf still has words for them.
    switch (key.kind) {
        case VoidKey::Branch: return ToldOf(*Board::BranchById(key.id));
        case VoidKey::Trunk: return ToldOf(*Board::TrunkById(key.id));
        case VoidKey::Door: return DoorPanel(*Board::DoorById(key.id));
        case VoidKey::Homeward: return DoorPanel(*Board::DoorById("c4"));
        case VoidKey::Item: return ToldOf(*Board::ShopById(key.id));
        case VoidKey::Origin: return ToldOfOrigin();
        case VoidKey::CycleLine: {
            VoidPopup::Content told;
            told.Title(Loc::F("void.hud.count_only", System::Count()));
            told.Add(CycleText(), TT::Mid);
            told.Add(Loc::F("void.hud.best", DepthName(System::BestDepth())), TT::Mid);
            return told;
        }
        default: return {};
    }
}

VoidPopup::Content TranscendVoid::ToldOfOrigin() const {
    VoidPopup::Content told;
    // Null when no door is set for the next cycle; the origin then tells of a normal one.
    const DoorDef* next = Board::DoorById(System::NextDoorId());
    told.Title(Loc::T("void.origin.title"));
    told.Add(next ? Loc::F("void.origin.door", DoorLabel(*next)) : Loc::T("void.origin.normal"));
    told.Add(Loc::F("void.origin.mult", NumberFormat::Short(System::NextCycleMultiplier()),
                    System::StartJam() < 1 ? Loc::T("void.origin.jam_none") : NumberFormat::Short(double(System::StartJam()))), TT::Mid);
    return told;
}

VoidPopup::Content TranscendVoid::ToldOf(const TrunkDef& node) const {
    VoidPopup::Content told;
    // The gate has a name instead of a multiplier and at most one line on its state. That line is
    // missing once the gate is owned, and while peeking at an open gate with a star in hand.
    if (node.Gate) {
        told.Title(Loc::T("void.gate.name"));
        told.Add(Loc::T("void.gate.more"));
        const Gate state = System::GateNow();
        if (state == Gate::Locked || state == Gate::Hidden) told.Add(AfterDoor(node), TT::Mid);
        else if (state == Gate::Open && System::Stars() < 1) told.Add(Loc::T("void.node.no_star"), TT::Mid);
        else if (state == Gate::Open && !Peek) told.Add(Loc::T("void.gate.open"), TT::Mid);
        return told;
    }
    const std::string more = fmt::format("void.trunk.{}.more", node.Id);
    // Matters for nodes without a count only. They follow the counted segments: with 8 segments,
    // the second depth level has index 1 and asks for the multiplier at 8 + 1 + 1 = 10.
    const int depth = int(std::ranges::find(Board::DepthLevels, node.Depth) - Board::DepthLevels.begin());
    told.Title(Loc::F("void.trunk.title", NumberFormat::Short(System::TrunkMultiplierAt(node.N > 0 ? node.N : Board::CountSegments + 1 + depth))));
    // This text is optional, so it's looked for before use.
    if (Loc::Has(more)) told.Add(Loc::T(more));
    if (System::TrunkIsLit(node)) return told;
    // A depth node tells its condition as long as it's unlit. A count node stops when the count is
    // reached: with N 5 the line shows at 4 and is gone at 5, where a blocking door may still hold
    // the node back.
    if (node.N < 1 || System::Count() < node.N) told.Add(TrunkLock(&node), TT::Mid);
    if (System::DoorBlocks(&node)) told.Add(AfterDoor(node), TT::Mid);
    return told;
}

VoidPopup::Content TranscendVoid::ToldOf(const BranchDef& branch) const {
    const Vis seen = System::BranchVis(branch);
    if (seen == Vis::Hidden) return {};
    // A branch that leads to a door is told by the door's panel, whatever its state. Only a hidden
    // one, which has returned already, stays silent.
    if (const DoorDef* door = Board::DoorById(branch.Door)) return DoorPanel(*door);
    VoidPopup::Content told;
    told.Title(Loc::T(fmt::format("void.node.{}.name", branch.Id)));
    told.Add(Loc::T(fmt::format("void.node.{}.eff", branch.Id)));
    if (seen == Vis::Locked) {
        const DoorDef* door = Board::DoorById(branch.Req);
        // Req may name something other than a door. Then the branch is locked without a line on
        // why.
        if (door) told.Add(Loc::F("void.node.after_door", door->Roman), TT::Mid);
    } else if (seen == Vis::Open && System::Stars() < 1) {
        told.Add(Loc::T("void.node.no_star"), TT::Mid);
    } else if (seen == Vis::Open && !Peek) {
        told.Add(Loc::T("void.node.hold"));
    }
    return told;
}

VoidPopup::Content TranscendVoid::ToldOf(const ShopDef& item) const {
    VoidPopup::Content told;
    // TermsOf relies on these empty lines and adds the button's words itself.
    if (SlotOf(item).shelf == Alone) return told;  // says all on its button
    told.Title(ItemName(item));
    told.Add(ItemEffect(item));
    if (!item.Open()) {
        told.Add(Loc::F("void.shop.locked", ItemLock(item)), TT::Mid);
    } else if (System::ShopMaxed(item)) {
        told.Add(Loc::T("void.shop.max"), TT::Mid);
    } else {
        std::string cost = NumberFormat::Short(System::ShopCost(item));
        if (item.MaxLevel() > 1) cost += "   " + Loc::F("void.shop.lv", System::ShopLevel(item.Id));
        // The index of the cost line, so it must be taken before that line is added.
        told.dust = int(told.lines.size());
        told.Add(std::move(cost), System::CanBuyShop(item) ? TT::Paper : TT::Mid);
        if (touch && !Peek && System::CanBuyShop(item)) told.Add(Loc::T("tree.status.tap_again"));
    }
    return told;
}

// --- Names and values ---

std::string TranscendVoid::ItemName(const ShopDef& item) {
    // Stars share one name, so they are told apart by their effect alone.
    if (Board::IsStar(&item)) return Loc::T("data.term.transcend_mult.term");
    if (item.Id == "weight") return Loc::T("void.node.weight.name");
    if (!item.Effect) return Loc::T(fmt::format("void.shop.{}.name", item.Id));
    // The name is taken from the first tree node with the same effect, so shop and tree use the
    // same word. The general effect name serves when there is no tree or no such node.
    if (const SkillTreeSystem* tree = SkillTreeSystem::Instance)
        for (const TreeNodeDef* node : tree->Nodes())
            if (node->effect == *item.Effect) return node->EffectName();
    return Loc::T(fmt::format("data.effect.{}", NameOf(*item.Effect)));
}

std::string TranscendVoid::ItemEffect(const ShopDef& item) {
    const int level = System::ShopLevel(item.Id);
    if (item.Id == "weight") return level < 1 ? Loc::F("void.node.weight.eff", 30) : Loc::F("void.node.weight.now", NumberFormat::Plain(System::WeightMultiplier()));
    // An owned star shows the product up to itself, one not owned the step it would bring: a
    // multiplier of 3 and a value of 2 give ×3 → ×6.
    if (Board::IsStar(&item))
        return level > 0 ? Times(System::StarMultiplierThrough(&item)) : Times(System::StarMultiplier) + " → " + Times(System::StarMultiplier * double(item.Value));
    if (!item.Effect) return ShopEffect(item);
    // Now and after the next purchase: 5 percent a level, at level 2, reads +10% → +15%. A maxed
    // item has no next level to show.
    return System::ShopMaxed(item) ? ItemValue(item, level) : ItemValue(item, level) + " → " + ItemValue(item, level + 1);
}

std::string TranscendVoid::ItemValue(const ShopDef& item, int level) {
    // Multipliers compound, while the other units add up: 1.5 at level 2 is ×2.25, and level 0
    // gives ×1.
    if (item.Unit == "multiplier") return Times(std::pow(double(item.Value), level));
    // Four significant digits keep the tail of a binary fraction out of the text: 0.1 at level 3
    // reads +0.3.
    const std::string value = level < 1 ? "0" : fmt::format("+{:.4g}", double(item.Value) * level);
    return item.Unit == "percent" ? value + "%" : item.Unit == "seconds" ? Loc::F("tree.unit.sec", value) : value;
}

// Of the items that no node of the jam tree describes.
std::string TranscendVoid::ShopEffect(const ShopDef& item) {
    const int level = System::ShopLevel(item.Id);
    // Texts come in pairs, eff0 for an item not bought yet and effN for one that has a level.
    const std::string key = fmt::format("void.shop.{}.eff{}", item.Id, level < 1 ? "0" : "N");
    if (level < 1) return Loc::T(key);
    if (item.Id == "power") return Loc::F(key, NumberFormat::Short(std::pow(2.0, level)));
    if (item.Id == "honey") return Loc::F(key, NumberFormat::Plain(System::HoneyFinal()));
    // Levels are turned into the amount they give: cap at level 3 passes 15, upcap at level 3
    // passes 30.
    return Loc::F(key, level * (item.Id == "upcap" ? 10 : item.Id == "cap" ? 5 : 0));
}

// What opens it: its shelf first, then its own node, then depth.
std::string TranscendVoid::ItemLock(const ShopDef& item) {
    const Board::BoardGroupDef* shelf = Board::BoardGroupById(item.Group);
    // While the shelf's own node is unlit it's the first obstacle, so the item's node is told only
    // after that.
    const TrunkDef* node = Board::TrunkById(shelf && !System::TrunkLitId(shelf->Trunk) ? shelf->Trunk : item.NeedTrunk);
    // Depth is told last, when no node stands in the way any more.
    if ((!node || System::TrunkIsLit(*node)) && System::BestDepth() < item.NeedDepth) return Loc::F(fmt::format("void.shop.{}.lock", item.Id), item.NeedDepth);
    return TrunkLock(node ? node : shelf ? Board::TrunkById(shelf->Trunk) : nullptr);
}

std::string TranscendVoid::TrunkLock(const TrunkDef* node) {
    // ItemLock can arrive here with neither node nor shelf, and the lock's text is then empty.
    if (!node) return {};
    if (node->Gate) return Loc::T("void.gate.name");
    return node->N < 1 ? Loc::F("void.trunk.auto_depth", node->Depth) : Loc::F("void.trunk.auto_count", node->N);
}

// A depth below the table's end also tells the lap.
std::string TranscendVoid::DepthName(int level) {
    if (level < 1) return "—";
    const LevelController* levels = LevelController::Instance;
    // The lap is as long as the level table; 74 serves while there is no table or an empty one.
    const int lap = levels && levels->levels && levels->levels->Count() > 0 ? levels->levels->Count() : 74;
    // Subtracting 1 first keeps the last level in its own lap. With 74 levels, 75 is lap 2, level
    // 1, and 148 is lap 2, level 74.
    return level <= lap ? fmt::format("L{}", level) : Loc::F("void.depth.inf", level, (level - 1) / lap + 1, (level - 1) % lap + 1);
}

} // namespace Marrowvane
