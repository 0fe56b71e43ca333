// The words of the void. They lie above the texels, and are made anew some times a second or when something changed.

#include "game/transcend/stage/TranscendStage.h"
#include "game/transcend/void/TranscendVoid.h"
#include "game/platform/Ease.h"
#include "game/ui/kit/LinearBlend.h"
#include "game/ui/text/NumberFormat.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;
using Vis = TranscendSystem::Vis;
using Gate = TranscendSystem::GateState;

// Canvas units in one texel.
constexpr int U = VoidShapes::U;

// The prefix decides two things: on phones these labels hang in viewBody, and UpdateTexts hides
// those that weren't put in the current pass. A new kind of tree label needs one of these prefixes
// to get both.
bool IsWorldText(std::string_view key) { return key.starts_with("trunk.") || key.starts_with("node.") || key.starts_with("gate."); }
// Texel rows count downwards and canvas heights upwards, hence the minus. Rounding comes first, so
// text lands on whole texels.
Vec2 OnCanvas(Vec2 texel) { return {U * Round(texel.x), -U * Round(texel.y)}; }

// A long line gets narrower by wrapping; what doesn't fit is cut.
void FitLine(Label* label, TextRole role, float texels) {
    // Widths are compared in canvas units, with the room cut to whole texels. The label must have
    // its text and font by now, as its preferred width decides.
    const float width = std::floor(texels) * U, line = UiFonts::LineHeight(role);
    const bool fits = label->PreferredWidth() <= width;
    label->SetWrap(!fits);
    label->SetCut(!fits);
    label->GetNode().SetSizeDelta(fits ? Vec2{10, line} : Vec2{width, line * 1.5f});
}

} // namespace

// --- Single texts ---

Label* TranscendVoid::Text(const std::string& key, TextRole role, TextAnchor anchor) {
    // A label is made on first use and kept under its key. Role and anchor count only then; later
    // calls with the same key get the old label whatever they pass.
    Ref<Label>& label = texts[key];
    if (label) return label;
    const bool ofWorld = IsWorldText(key);
    // On phones the tree and the shop have bodies of their own, so their labels hang there.
    // Elsewhere everything hangs on the root.
    Node* parent = !touch ? st.UiRoot() : ofWorld ? viewBody.Get() : key.starts_with("shop.") ? panelBody.Get() : st.UiRoot();
    // Tree captions are left out, because PutLabel sets their font by the view's scale.
    if (touch && role == TextRole::Caption && !ofWorld) role = UiFonts::Fine();
    label = TranscendStage::MakeLabel(parent, key, role, TT::Paper, anchor);
    const bool middle = anchor == TextAnchor::MiddleLeft || anchor == TextAnchor::MiddleCenter || anchor == TextAnchor::MiddleRight;
    // Only the height of the pivot changes; the horizontal part stays as the anchor gave it.
    if (middle) label->GetNode().SetPivot({label->GetNode().Pivot().x, 0.5f});
    return label;
}

void TranscendVoid::Set(Label* label, std::string_view text, Color32 tone, Vec2 at, bool on) {
    VoidShapes::Show(label->GetNode(), on);
    label->SetText(text);
    label->SetColor(tone);
    label->GetNode().SetAnchoredPosition(OnCanvas(at));
}

void TranscendVoid::HideTexts(std::string_view keys) {
    // The keys are sorted, so those with the same beginning lie side by side and the walk stops at
    // the first other one. An empty beginning hides every label.
    for (auto at = texts.lower_bound(keys); at != texts.end() && at->first.starts_with(keys); ++at) Hide(at->second);
}

// The text, or its beginning with an ellipsis, in this many texels.
std::string TranscendVoid::Fitted(Label* label, const std::string& text, float texels) {
    const float room = texels * U;
    if (label->Measure(text).x <= room) return text;
    // Shortens by one character a turn until the text fits together with its ellipsis.
    for (std::size_t end = text.size(); end > 0;) {
        // Bytes of the form 10xxxxxx continue a UTF-8 character. Stepping over them keeps the cut
        // from splitting one.
        do --end;
        while (end > 0 && (text[end] & 0xC0) == 0x80);
        std::string shorter(text, 0, end);
        while (shorter.ends_with(' ')) shorter.pop_back();
        shorter += "…";
        if (label->Measure(shorter).x <= room) return shorter;
    }
    // Reached if not even the ellipsis fits, or the text is empty. The text then comes back whole.
    return text;
}

// --- All of them ---

void TranscendVoid::UpdateTexts(double vt, bool on) {
    constexpr double Every = 0.1;
    // Set before anything else, as the gains and the rolling dust are timed by it.
    now = vt;
    // The pill's word is renewed on each call, also between refreshes and while the other texts
    // are off.
    UpdatePill();
    // The texts are hidden once, at the change. Clearing labelsShown also makes the next call with
    // on refresh at once, without waiting for nextTexts.
    if (!on) {
        if (labelsShown) HideTexts("");
        labelsShown = false;
        inkBacks.clear();
        return;
    }
    if (labelsShown && !TextsDirty && now < nextTexts) {
        // The view can move between two refreshes, so the tree's labels follow it here without
        // their words being made again.
        if (touch) PlaceTreeLabels(false);
        return;
    }
    // Must be cleared before the rebuild and not after: ShownDust sets it again while the dust
    // rolls, and that request has to last until the next call.
    TextsDirty = false;
    labelsShown = true;
    nextTexts = now + Every;
    inkBacks.clear();
    // The labelling calls below fill labels and inkBacks anew, so both start empty.
    labels.clear();
    for (const TrunkDef& node : Board::Trunk) node.Gate ? LabelGate(node) : LabelTrunk(node);
    if (const auto row = rise.LabelRow(now); row && System::Gate())
        PutOnInk("trunk.record", fmt::format("L{}", rise.Record()), TT::Paper, float(TX + 24), float(*row), TextAnchor::MiddleLeft);
    for (const BranchDef& branch : Board::Branches) LabelBranch(branch);
    // Tree labels are put only when they have something to say. One from an earlier pass that
    // wasn't put now, such as the gate's name after it broke, would otherwise stay.
    for (const auto& [key, label] : texts)
        if (IsWorldText(key) && std::ranges::none_of(labels, [&](const TreeLabel& put) { return put.text == label; })) Hide(label);
    touch ? UpdateTouchHud() : UpdateHud();
    UpdateCards();
    UpdateShopTexts();
    // Comes last, because it needs the complete list, and LabelHidden reads hudBack, which
    // UpdateHud has just set. Forced, as the new labels have no place on the screen yet.
    PlaceTreeLabels(true);
}

// --- The tree's labels ---

TreeLabel& TranscendVoid::PutLabel(const std::string& key, std::string_view text, Color32 tone, float x, float y, TextAnchor anchor) {
    Label* label = Text(key, TextRole::Caption, anchor);
    label->SetText(text);
    label->SetColor(tone);
    // The font has to be set before the width is taken in the last line.
    UiFonts::Apply(label, TextRole::Caption, TextScale());
    label->GetNode().SetSizeDelta({10, UiFonts::LineHeight(TextRole::Caption, TextScale())});
    // The reference points into labels and holds only until the next label is put.
    return labels.emplace_back(TreeLabel{label, {x, y}, {}, WidthOf(label), -1});
}

void TranscendVoid::PutOnInk(const std::string& key, std::string_view text, Color32 tone, float x, float y, TextAnchor anchor) {
    constexpr int Height = 10;
    // The width is measured on the screen, so it's brought back to the tree's texels, with 2 to
    // spare at each end: 41 at scale 2 gives 21 + 4 = 25.
    const int width = CeilToInt(PutLabel(key, text, tone, x, y, anchor).width / float(TextScale())) + 4;
    const float left = anchor == TextAnchor::MiddleLeft ? x - 2 : x - float(width) / 2;
    inkBacks.push_back({RoundToInt(left), RoundToInt(y) - Height / 2, width, Height});
}

void TranscendVoid::LabelTrunk(const TrunkDef& node) {
    const NodeLook look = LookOf(node);
    // Nodes with these looks get no words. UpdateTexts hides what they had before.
    if (look == NodeLook::Open || look == NodeLook::Far) return;
    const auto x = float(TX), y = float(RowOf(node.Id));
    // Depth nodes carry their level, count nodes their multiplier.
    const std::string id(node.Id), text = node.Depth > 0 ? fmt::format("L{}", node.Depth) : "×" + NumberFormat::Short(System::TrunkMultiplierAt(node.N));
    constexpr float LetterGap = 1;  // behind the last one
    PutLabel("trunk." + id, text, look == NodeLook::Lit ? TT::Ink : look == NodeLook::Next && node.N > 0 ? TT::Paper : TT::Mid, x + LetterGap, y);
    // A blocking door comes before the node's own second line, as both would stand in the same
    // place.
    if (look == NodeLook::Blocked) PutOnInk("trunk.sub." + id, AfterDoor(node), TT::Mid, x, y + 11);
    else if (look == NodeLook::Next && node.HasSub) PutOnInk("trunk.sub." + id, Loc::T("void.trunk." + id + ".sub"), TT::Mid, x, y + 11);
}

// The gate is as wide as its name; broken, each half has one.
void TranscendVoid::LabelGate(const TrunkDef& node) {
    const Gate state = System::GateNow();
    const auto x = float(TX), y = float(RowOf(node.Id));
    const auto texels = [this](const TreeLabel& label) { return CeilToInt(label.width / float(TextScale())); };
    if (state == Gate::Hidden) return;
    if (state == Gate::Owned) {
        // Both halves are put in the middle first, because how far they move apart depends on the
        // wider of the two.
        const int first = texels(PutLabel("gate.h1", Loc::T("void.gate.half1"), TT::Ink, x, y)), second = texels(PutLabel("gate.h2", Loc::T("void.gate.half2"), TT::Ink, x, y));
        // Words of 20 and 23 texels give 2 * 23 + 8 = 54, if the limits allow it; each half then
        // moves by 54 / 4 + 3 = 16.
        gateW = Clamp(2 * std::max(first, second) + 8, GateLeast, GateMost);
        const auto apart = float(gateW / 4 + 3);
        // Taken from the end of the list, since the reference to the first half may be stale once
        // the second is put.
        labels[labels.size() - 2].world.x -= apart;
        labels.back().world.x += apart;
        return;
    }
    // The last bit is dropped to get an even width, which PicOf can halve exactly: a name of 31
    // texels gives 37, so 36.
    gateW = Clamp((texels(PutLabel("trunk.gate", Loc::T("void.gate.name"), TT::Paper, x, y)) + 6) & ~1, GateLeast, GateMost);
    const bool open = state == Gate::Open;
    PutOnInk("trunk.sub.gate", open ? Loc::T("void.gate.open") : AfterDoor(node), open ? TT::Paper : TT::Mid, x, y + 13);
}

void TranscendVoid::LabelBranch(const BranchDef& branch) {
    const Vis seen = System::BranchVis(branch);
    if (seen == Vis::Hidden || seen == Vis::Locked) return;
    const DoorDef* door = Board::DoorById(branch.Door);
    const int row = RowOf(branch);
    const std::string id(branch.Id);
    // The words stand 3 texels under the picture: a branch at row 100 with half 6 has them at 109,
    // while the label's row stays 100.
    PutLabel("node." + id, door ? DoorLabel(*door) : Loc::T("void.node." + id + ".name"), seen == Vis::Owned || System::CanBuy(branch) ? TT::Paper : TT::Mid,
             float(ColumnOf(branch)), float(row + HalfOf(branch) + 3), TextAnchor::UpperCenter).row = row;
}

std::int64_t TranscendVoid::ViewKey() const {
    // Packs whatever moves or covers a label into one number, so one comparison finds a change.
    // viewY 30, zoomed, with the left panel open is 240 + 4 + 2 = 246. Anything new that shifts or
    // hides labels belongs in here too.
    if (!touch) return viewY * 8 + labelsZoomed * 4 + leftOpen * 2 + rightOpen;
    // 1024 is added so that pans to the negative side stay positive. The parts don't run into each
    // other while PanY is between -1024 and 3071 and Z between 0 and 3.
    return ((layout.PanX + 1024) * 4096 + layout.PanY + 1024) * 16 + layout.Z * 4 + layout.Drawer * 2 + layout.Sheet;
}

void TranscendVoid::PlaceTreeLabels(bool force) {
    const std::int64_t key = ViewKey();
    // An unchanged view needs no work, unless the labels themselves are new.
    if (key == placedView && !force) return;
    if (touch && key != placedView) PlaceClips();
    placedView = key;
    // Three steps in this order: all labels get their place, Spread then sees them together, and
    // whether one is hidden is judged by where it ended up.
    for (TreeLabel& label : labels) label.screen = WorldToScreen(label.world);
    TreeLabel::Spread(labels, float(TX), WorldToScreen({float(TX), 0}).x, float(TextScale()));
    for (const TreeLabel& label : labels) {
        const bool on = !LabelHidden(label.screen);
        VoidShapes::Show(label.text->GetNode(), on);
        if (on) label.text->GetNode().SetAnchoredPosition(OnCanvas(label.screen));
    }
}

// Whether it would lie under something.
bool TranscendVoid::LabelHidden(Vec2 at) const {
    constexpr float Beyond = 12, Half = 24, Line = 8;
    if (touch) return UnderTouchPanel(at);
    // Only a folded view has panels that can slide over the tree.
    if (!Folded()) return false;
    // The test knows the label's point and not its size, so Half and Line allow for it. Beside a
    // panel ending at 186, a label at 200 is hidden, as 176 lies under it, and one at 210 stays.
    const TexelRect left = LeftPanel(), right = RightPanel();
    return at.y <= -Beyond || at.y >= float(H) + Beyond
        || (leftOpen && at.x - Half < float(left.Right()) && at.y > float(left.y) - Line && at.y < float(left.Bottom()) + Line)
        || (rightOpen && at.x + Half > float(right.x) && at.y < float(right.Bottom()) + Line)
        || (at.x > float(hudBack.x - 20) && at.x < float(hudBack.Right() + 20) && at.y < float(hudBack.Bottom() + 6));
}

// --- Readings ---

void TranscendVoid::UpdateHud() {
    const bool zoomed = zoom == 2;
    const int x = ShopX(), right = W - (Folded() ? 21 : 12);  // beside the shop's tab
    Label *stars = Text("hud.stars", TextRole::Title, TextAnchor::UpperRight), *dust = Text("hud.dust", TextRole::Body, TextAnchor::UpperLeft),
          *cycle = Text("hud.cycle", TextRole::Caption, TextAnchor::UpperLeft);
    Set(stars, fmt::format("★ {}", System::Stars()), TT::Paper, {float(right), 6});
    Set(dust, NumberFormat::Short(System::DustShown(ShownDust())), TT::Paper, DustTextAt());
    // Measured after the texts are set, as the rectangles for the pointer and the place of the
    // gains follow from these widths.
    const int starsW = CeilToInt(WidthOf(stars)), dustW = CeilToInt(WidthOf(dust));
    hudStars = {right - starsW - 2, 3, starsW + 6, 18};
    hudDust = {x - 2, 5, dustW + 14, 17};
    UpdateGains(float(right - starsW - 5), float(x + dustW + 15), 11);

    if (zoomed) Hide(cycle);
    else Set(cycle, CycleText(), TT::Mid, {16, 6});
    // While the line is hidden its rectangle is empty.
    hudCycle = zoomed ? TexelRect() : TexelRect{12, 3, CeilToInt(WidthOf(cycle)) + 8, 14};
    // The ground behind dust and stars. LabelHidden asks for it in a folded view only, so it's
    // kept up to date just there.
    if (Folded()) hudBack = {x - 6, 3, right - x + 10, 22};
}

// What the last transcend brought, for a moment beside the sums.
void TranscendVoid::UpdateGains(float starsRight, float dustLeft, float y) {
    constexpr double Seconds = 2.4;
    const TranscendSave& state = System::State;
    // A negative GainAt means that there is nothing to show.
    const bool on = GainAt >= 0 && now - GainAt < Seconds && (state.gainStars > 0 || state.gainDust > 0) && (!touch || layout.PanelShown());
    if (!on) return HideTexts("hud.gain.");
    Set(Text("hud.gain.stars", TextRole::Caption, TextAnchor::UpperRight), fmt::format("+{}", state.gainStars), TT::Mid, {starsRight, y});
    Label *dust = Text("hud.gain.dust", TextRole::Caption, TextAnchor::UpperLeft),
          *summary = Text("hud.gain.summary", TextRole::Caption, touch ? TextAnchor::UpperRight : TextAnchor::UpperLeft);
    if (SummaryLine.empty()) Hide(summary);
    else Set(summary, SummaryLine, TT::Paper, touch ? Vec2{float(layout.PanelX() - 6), float(layout.T + 6)} : Vec2(SummaryAt()));
    // The dust gain gives way to the summary, and also while SettleShown is set.
    if (!SummaryLine.empty() || SettleShown) Hide(dust);
    else Set(dust, "+" + NumberFormat::Short(System::DustShown(state.gainDust)), TT::Mid, {dustLeft, y});
}

// The counter rolls up to what there is.
double TranscendVoid::ShownDust() {
    constexpr double Seconds = 0.6;
    // A negative RollFrom means no roll, and the true sum is shown.
    if (RollFrom < 0) return System::Dust();
    // With RollFrom set but RollAt still negative, the counter waits at the old sum until the roll
    // starts.
    const float u = RollAt >= 0 ? Clamp01(float((now - RollAt) / Seconds)) : 0;
    // Asks for a refresh on the next call, so the number runs smoothly instead of in steps of a
    // tenth of a second.
    if (RollAt >= 0 && u < 1) TextsDirty = true;
    // From 100 to 300, half the time gives 0.875 of the way, so 275. At the end it meets the true
    // sum.
    return RollFrom + (System::Dust() - RollFrom) * double(Ease::OutCubic(u));
}

std::string TranscendVoid::CycleText() {
    const double last = System::State.lastCycleSeconds, before = System::State.prevCycleSeconds;
    // Without an earlier cycle there is nothing to compare with.
    if (before <= 0) return Loc::F("void.hud.last", Clock(last));
    // An equal time counts as faster. 90 seconds after 120 is told as faster by 30.
    return Loc::F(last <= before ? "void.hud.last_faster" : "void.hud.last_slower", Clock(last), Clock(std::abs(before - last)));
}

// --- The shop ---

int TranscendVoid::ItemNameY() { return VoidShapes::TopFor(TextRole::Body, 15); }
int TranscendVoid::ItemEffectY() { return VoidShapes::TopFor(UiFonts::Fine(), 26); }

void TranscendVoid::UpdateShopTexts() {
    // Shop texts go away together with their panel: on phones when it isn't shown, elsewhere when
    // it's folded and not open.
    if (touch ? !layout.PanelShown() : Folded() && !rightOpen) return HideTexts("shop.");
    if (!touch) Set(Text("shop.title", TextRole::Body, TextAnchor::UpperLeft), Loc::T("void.shop.title"), TT::Paper, {float(ShopX()), float(VoidShapes::TopFor(TextRole::Body, 68))});
    // On phones these labels hang in panelBody, so the scroll is added to the rows taken from the
    // pictures.
    const int scroll = touch ? layout.Scroll : 0;
    for (int i = 0; i < int(Board::BoardGroups.size()); ++i) {
        const Board::BoardGroupDef& shelf = Board::BoardGroups[std::size_t(i)];
        Label* lock = Text(fmt::format("shop.lock.{}", shelf.Id), TextRole::Caption, TextAnchor::UpperLeft);
        // Used without a test for null, so each shelf must name a node of the trunk.
        const TrunkDef* node = Board::TrunkById(shelf.Trunk);
        if (ShelfOpen(i)) Hide(lock);
        else Set(lock, node->N > 0 ? Loc::F("void.shop.glock_count", node->N) : Loc::F("void.shop.locked", TrunkLock(node)), TT::Mid,
                 {float(ShopX() + 6), float(ShelfPic(i).y + scroll + (touch ? 6 : 7))});
    }
    UpdatePowerTexts();
}

void TranscendVoid::UpdatePowerTexts() {
    const ShopDef& item = Power();
    const bool open = item.Open();
    Label* lock = Text("shop.power.lock", TextRole::Caption, TextAnchor::UpperLeft);
    Label *name = Text("shop.power.name", TextRole::Body, TextAnchor::UpperLeft), *effect = Text("shop.power.effect", TextRole::Caption, TextAnchor::UpperLeft),
          *cost = Text("shop.power.cost", TextRole::Caption, TextAnchor::UpperRight), *level = Text("shop.power.level", TextRole::Caption, TextAnchor::UpperRight);
    if (touch && !layout.HasPower()) return HideTexts("shop.power.");
    const TexelRect r = PicOf(item);
    const int top = r.y + (touch ? layout.Scroll : 0);
    const auto left = float(r.x + 6), right = float(r.Right() - 6);
    if (!open) {
        // Hides the lock as well, since it has the same prefix. Set must come after this to show
        // it again.
        HideTexts("shop.power.");
        return Set(lock, Loc::F("void.shop.locked", ItemLock(item)), TT::Mid, {left, float(top + 11)});
    }
    Hide(lock);
    const bool flash = Flashes(item);
    // During a flash all words turn to ink, the dim ones too.
    const Color32 bright = flash ? TT::Ink : TT::Paper, dim = flash ? TT::Ink : TT::Mid;
    const bool maxed = System::ShopMaxed(item);
    Set(name, Loc::T("void.shop.power.name"), bright, {left, float(top + ItemNameY())});
    Set(effect, ShopEffect(item), dim, {left, float(top + ItemEffectY())});
    Set(cost, maxed ? Loc::T("void.shop.max") : NumberFormat::Short(System::ShopCost(item)), System::CanBuyShop(item) ? bright : dim, {right, float(top + 5)});
    Set(level, Loc::F("void.shop.lv", System::ShopLevel(item.Id)), dim, {right, float(top + ItemEffectY())});
    // Taken after the cost is set, so it matches the words now shown.
    powerCostW = CeilToInt(WidthOf(cost));
    // The name gets what the cost leaves: on a button of 136 with a cost of 30, that is 136 - 20 -
    // 30 = 86 texels. Both texts must be set before this.
    FitLine(name, TextRole::Body, float(r.width - 20) - WidthOf(cost));
    FitLine(effect, UiFonts::Fine(), float(r.width - 15) - WidthOf(level));
}

// --- The origin's word ---

int TranscendVoid::PillHalf() const {
    // Divided by the scale the font was last set for, which UpdatePill keeps in pillScale. The
    // half is rounded up and 2 taken off: a word of 41 gives 21 - 2 = 19. A very short word gives
    // 0, not less.
    const int width = CeilToInt(WidthOf(pillText) / float(pillScale));
    return std::max(0, (width + 1) / 2 - 2);
}

void TranscendVoid::UpdatePill() {
    pillText->SetText(Loc::T(Peek ? "void.peek.back" : "void.origin.hold"));
    // Stores the new scale and compares the old one with it, so the font is applied only when the
    // scale has changed.
    if (std::exchange(pillScale, TextScale()) != TextScale()) UiFonts::Apply(pillText, TextRole::Body, pillScale);
    // Rounded to thirds, so the word fades in steps. Below a sixth it comes to 0 and the label is
    // hidden.
    const float alpha = Round(3 * Ease::Seg(PillK(), 0.7f, 1)) / 3;
    const Vec2 at = WorldToScreen({float(TX + PillSway()), float(VoidShapes::TopFor(TextRole::Body, OriginRow + 5))});
    // Off phones the word stays on until it's 12 texels past the upper or lower edge, so it
    // doesn't vanish while part of it can be seen.
    const bool on = alpha > 0 && (touch ? PillInView(at) : at.y > -12 && at.y < float(H + 12));
    VoidShapes::Show(pillText->GetNode(), on);
    if (!on) return;
    pillText->SetColor(Color(TT::Paper).WithAlpha(LinearBlend::Over(alpha, LinearBlend::Lum(TT::Paper), LinearBlend::Lum(TT::Ink))));
    pillText->GetNode().SetAnchoredPosition(OnCanvas(at));
}

} // namespace Marrowvane
