// The words in the tree.

#include "progression/VoidPerks.h"
#include "text/NumberFormat.h"
#include "transcend/void/VoidShapes.h"
#include "transcend/void/VoidTexts.h"
#include "transcend/void/VoidWords.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;
using Look = VoidState::NodeLook;
using Vis = TranscendSystem::Vis;

constexpr float LetterGap = 1;  // behind the last one: what fills its plate moves aside for it

} // namespace

// Makes or reuses the label under this key and adds it to labels with its place in the world;
// PlaceLabels later turns that into a place on the screen. The width can only be measured once
// text and font are set. The returned reference points into a vector and holds only until the next
// call.
TreeLabel& VoidTexts::PutLabel(const std::string& key, std::string_view text, Color32 tone, float x, float y, TextAnchor anchor) {
    Label* label = Text(key, TextRole::Caption, anchor);
    label->SetText(text);
    label->SetColor(tone);
    UiFonts::Apply(label, TextRole::Caption, map.TextScale());
    label->GetNode().SetSizeDelta({10, UiFonts::LineHeight(TextRole::Caption, map.TextScale())});
    return labels.emplace_back(TreeLabel{label, {x, y}, {}, label->PreferredWidth() / VoidShapes::Texel, -1});
}

void VoidTexts::PutOnInk(const std::string& key, std::string_view text, Color32 tone, float x, float y, TextAnchor anchor) {
    constexpr int Height = 10;
    // Labels are measured in texels of the screen but backs are kept in those of the tree, hence
    // the division. A width of 31 at scale 2 becomes 16, plus 2 on either side makes 20; centred
    // on 100, the back starts at 90.
    const int width = CeilToInt(PutLabel(key, text, tone, x, y, anchor).width / float(map.TextScale())) + 4;
    const float left = anchor == TextAnchor::MiddleLeft ? x - 2 : x - float(width) / 2;
    map.inkBacks.push_back({RoundToInt(left), RoundToInt(y) - Height / 2, width, Height});
}

void VoidTexts::LabelTrunk(const Board::TrunkDef& node) {
    const Look look = s.LookOf(node);
    if (look == Look::Open || look == Look::Far) return;
    const auto x = float(map.TX), y = float(VoidMap::RowOf(node.id));
    const std::string id(node.id), text = node.depth > 0 ? fmt::format("L{}", node.depth) : "×" + NumberFormat::Short(VoidPerks::TrunkMultiplierAt(node.star));
    const Color32 tone = look == Look::Lit ? TT::Ink : look == Look::Next && node.star > 0 ? TT::Paper : TT::Mid;
    // Must be done with before PutOnInk below adds another label, which may move the vector's
    // contents.
    const TreeLabel& number = PutLabel("trunk." + id, text, tone, x + LetterGap, y);
    UiFonts::ApplyFor(number.text, TextRole::Caption, "en", map.TextScale());  // whose digits fit the plate
    constexpr float Above = 11;  // nothing higher up has a name yet, while those of the branches hang below
    if (look == Look::Blocked) PutOnInk("trunk.sub." + id, VoidWords::AfterDoor(node), TT::Mid, x, y - Above);
    else if (look == Look::Next && node.hasSub) PutOnInk("trunk.sub." + id, Loc::T("void.trunk." + id + ".sub"), TT::Mid, x, y - Above);
}

// The gate is as wide as its name; broken, each half has one.
void VoidTexts::LabelGate(const Board::TrunkDef& node) {
    const Vis state = TranscendSystem::GateNow();
    const auto x = float(map.TX), y = float(VoidMap::RowOf(node.id));
    const auto texels = [this](const TreeLabel& label) { return CeilToInt(label.width / float(map.TextScale())); };
    if (state == Vis::Hidden) return;
    if (state == Vis::Owned) {
        // Both halves are put at the middle first, because their final places depend on the wider
        // of the two. The order matters: they are found again below as the last two labels.
        const int first = texels(PutLabel("gate.h1", Loc::T("void.gate.half1"), TT::Ink, x, y)),
            second = texels(PutLabel("gate.h2", Loc::T("void.gate.half2"), TT::Ink, x, y));
        map.gateW = Clamp(2 * std::max(first, second) + 8, VoidMap::GateLeast, VoidMap::GateMost);
        // The middle of a half plus the 3 texels it moves in DrawGate: halves of 13 and 15 give a
        // gate of 38, if the limits allow it, and words 12.5 from the trunk.
        const float apart = float(map.gateW) / 4 + 3;
        labels[labels.size() - 2].world.x += LetterGap / 2 - apart;
        labels.back().world.x += LetterGap / 2 + apart;
        return;
    }
    // Rounded down to an even number, so that DrawGate can halve it without a rest: a name of 31
    // gives 37 and then 36.
    map.gateW = Clamp((texels(PutLabel("trunk.gate", Loc::T("void.gate.name"), TT::Paper, x + LetterGap, y)) + 6) & ~1, VoidMap::GateLeast, VoidMap::GateMost);
    const bool open = state == Vis::Open;
    PutOnInk("trunk.sub.gate", open ? Loc::T("void.gate.open") : VoidWords::AfterDoor(node), open ? TT::Paper : TT::Mid, x, y + 14);
}

void VoidTexts::LabelBranch(const Board::BranchDef& branch) {
    const Vis seen = VoidPerks::BranchVis(branch);
    if (seen == Vis::Hidden || seen == Vis::Locked) return;
    const Board::DoorDef* door = Board::DoorById(branch.door);
    const int row = VoidMap::RowOf(branch);
    const std::string id(branch.id);
    const int below = door ? 1 : 3;  // doors are larger, and the next row begins where it always does
    const std::string name = door ? VoidWords::DoorLabel(*door) : Loc::T("void.node." + id + ".name");
    const Color32 tone = seen == Vis::Owned || VoidPerks::CanBuy(branch) ? TT::Paper : TT::Mid;
    const float y = float(row + VoidMap::HalfOf(branch) + below);
    // The row marks this as a branch's name; labels left at −1 get no back in
    // CoverLinesBehindNames.
    PutLabel("node." + id, name, tone, float(map.ColumnOf(branch)), y, TextAnchor::UpperCenter).row = row;
}

// Packs all that the labels' places depend on into one number, so FollowView can tell by a single
// comparison whether to place them again. Anything new that moves or covers labels has to go in
// here too, or they would stay behind.
std::int64_t VoidTexts::ViewKey() const {
    if (!map.touch) return map.viewY * 8 + map.labelsZoomed * 4 + map.leftOpen * 2 + map.rightOpen;
    const VoidTouchLayout& at = map.layout;
    std::int64_t key = at.zoom * 4 + at.drawer * 2 + at.sheet;
    // Each value gets a field of 4096, and 1024 is added so that small negative ones fit: −24 is
    // stored as 1000. From −1024 to 3071 no value spills into its neighbour's field.
    for (int moved : {at.panX, at.panY, at.scroll}) key = key * 4096 + moved + 1024;
    return key;
}

void VoidTexts::FollowView() {
    if (ViewKey() != placedView) PlaceLabels();
}

void VoidTexts::PlaceLabels() {
    placedView = ViewKey();
    if (map.touch) PlaceClips();
    // Always reckoned anew from the world, so the shifts that Spread makes do not add up from one
    // placing to the next.
    for (TreeLabel& label : labels) label.screen = map.WorldToScreen(label.world);
    TreeLabel::Spread(labels, float(map.TX), map.WorldToScreen(Vec2{float(map.TX), 0}).x, float(map.TextScale()), map.TreeEnds());
    for (const TreeLabel& label : labels) {
        const bool on = !LabelHidden(label.screen, label.width / 2);
        VoidShapes::Show(label.text->GetNode(), on);
        if (on) label.text->GetNode().SetAnchoredPosition(VoidShapes::OnCanvas(label.screen));
    }
    CoverLinesBehindNames();
}

// The names of branches lie on ink where they stand after they made room for each other.
void VoidTexts::CoverLinesBehindNames() {
    constexpr int Aside = 2;
    const auto scale = float(map.TextScale());
    const int height = CeilToInt(UiFonts::LineHeight(TextRole::Caption) / VoidShapes::Texel) - 1;
    map.nameBacks.clear();
    for (const TreeLabel& label : labels) {
        if (label.row < 0) continue;
        // How far Spread pushed the name aside, brought back to the tree's scale: 6 texels on the
        // screen at scale 2 are 3 here.
        const float moved = (label.screen.x - map.WorldToScreen(label.world).x) / scale;
        const int width = CeilToInt(label.width / scale) + 2 * Aside;
        // The label's y is the upper edge of the back, not its middle as in PutOnInk, because
        // these names hang down from their point.
        map.nameBacks.push_back({RoundToInt(label.world.x + moved - float(width) / 2), RoundToInt(label.world.y), width, height});
    }
}

// Whether it would lie under something.
bool VoidTexts::LabelHidden(Vec2 at, float half) const {
    // Margins for the height of the words, as only their width is passed in. Beyond lets a name
    // slide fully out of the screen before it goes.
    constexpr float Beyond = 12, Line = 8;
    if (map.touch) return LabelUnderTouch(at, half);
    if (!map.Folded()) return false;
    const TexelRect left = map.LeftPanel(), right = map.RightPanel();
    // The panels are tested against the ends of the words: a middle at 70 with a half of 15
    // reaches 55 and is hidden by a left panel ending at 60. The readings are tested against the
    // middle alone, with 20 texels to spare on either side.
    return at.y <= -Beyond || at.y >= float(map.H) + Beyond
        || (map.leftOpen && at.x - half < float(left.Right()) && at.y > float(left.y) - Line && at.y < float(left.Bottom()) + Line)
        || (map.rightOpen && at.x + half > float(right.x) && at.y < float(right.Bottom()) + Line)
        || (at.x > float(map.readings.x - 20) && at.x < float(map.readings.Right() + 20) && at.y < float(map.readings.Bottom() + 6));
}

} // namespace Marrowvane
