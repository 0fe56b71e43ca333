/*
 * Shows a card about one node of the tree, with its effect, price and whether it can be had, and
 * beside it a panel that explains the terms used. Both are built once and hidden; ShowDialog then
 * fills the card, measures it and has it placed, and Follow places it again for the hovered node.
 * Placing tries above, below and beside the node, and crowds card and terms together when the
 * terms find no free corner. UpdateDialogFx drives the opening, closing, shaking and flashing from
 * stored start times, so it has to run regularly while the card is open. Closing ends in the
 * selection's HideDialogNow, not here.
 */
#include "ascension/tree/TreeDialog.h"

#include "ascension/tree/SkillTreeNodeView.h"
#include "ascension/tree/TreeCamera.h"
#include "ascension/tree/TreeEffectText.h"
#include "ascension/tree/TreeHeader.h"
#include "ascension/tree/TreeSelection.h"
#include "ascension/tree/TreeTouch.h"
#include "hud/KitchenStripController.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "persistence/PlayLog.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "text/Glossary.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

namespace {

constexpr float DialogPopSeconds = 0.08f, DialogCloseSeconds = 0.05f, CostFlashSeconds = 0.3f, Margin = 12, GlossaryAside = 30, LeastWidth = 480, LeastTerms = 360, Texel = UiMotion::Texel;
// Shorter than the pop of 0.08 seconds: the words appear shortly before the card has its full
// height, and aren't seen squeezed at the start.
constexpr double DialogTextDelay = 0.06;

constexpr Color StateMaxed{1, 0.8f, 0.28f}, StateCan = SkillTreeNodeView::FrameAffordable, StateCannot{0.88f, 0.33f, 0.27f},
    StateView{0.62f, 0.6f, 0.56f}, StateNext{0.78f, 0.64f, 0.34f};
constexpr Color HeaderInk{0.08f, 0.05f, 0.04f}, LevelInk{0.12f, 0.08f, 0.06f, 0.9f}, EffectInk{0.96f, 0.93f, 0.86f}, DescInk{0.66f, 0.62f, 0.55f},
    GlossaryInk{0.84f, 0.81f, 0.74f}, MaxedInk{0.61f, 0.9f, 0.48f}, ViewInk{0.66f, 0.64f, 0.6f}, CannotInk{1, 0.45f, 0.4f}, CanInk{1, 0.85f, 0.4f},
    CostFlashInk{1, 0.35f, 0.3f};

float DialogWidth() { return Loc::IsKorean() ? 654 : 750; }
Color FooterColor(Color state) { return {state.r * 0.28f, state.g * 0.28f, state.b * 0.28f}; }

} // namespace

// --- Building ---

Label* TreeDialog::MakeLayoutText(Node* parent, std::string name, TextRole role, TextAnchor anchor, Color color) {
    Label* label = UiKit::MakeText(parent, "", role, anchor, color);
    label->GetNode().name = std::move(name);
    label->SetWrap(true);
    return label;
}

LinearLayout* TreeDialog::MakePlate(Node* node, Sprite* sprite, Color color, Padding padding, float spacing) {
    // Without a sprite the node gets a layout and no picture, as the rows in the middle of the
    // card do.
    if (sprite) {
        auto* plate = node->GetOrAdd<Image>();
        plate->SetSprite(sprite);
        plate->SetType(Image::Type::Sliced);
        plate->SetColor(color);
        plate->takesPointers = false;
    }
    auto* layout = node->Add<LinearLayout>();
    layout->padding = padding;
    layout->spacing = spacing;
    return layout;
}

void TreeDialog::BuildDialog() {
    const auto role = [](TextRole wanted) { return UiFonts::Read(wanted); };
    dialog = Node::CreateRect("NodeDialog", window->panelRoot);
    dialog->SetPivot({0.5f, 0});
    dialog->SetSizeDelta({DialogWidth(), 100});
    MakePlate(dialog, PixelSprites::PlateFlat(), UiKit::TipPlate, {}, 0)->expandWidth = true;
    dialog->Add<FitToContent>()->height = true;
    auto* group = dialog->Add<CanvasGroup>();
    // The card must not catch the pointer, or it would take the hover from nodes beneath it.
    // TakeTouches turns this round for fingers.
    group->blocksPointers = group->interactable = false;

    const auto makeRow = [&](const char* name, Sprite* sprite, Color color, Padding padding) {
        Node* row = Node::CreateRect(name, dialog);
        auto* layout = MakePlate(row, sprite, color, padding, 12);
        layout->direction = LinearLayout::Direction::Row;
        layout->align = TextAnchor::MiddleLeft;
        return row;
    };
    Node* header = makeRow("Header", PixelSprites::Plate(), StateCan, {18, 18, 12, 15});
    dialogHeader = header->Get<Image>();
    dialogTitle = MakeLayoutText(header, "Name", role(TextRole::Heading), TextAnchor::MiddleLeft, HeaderInk);
    dialogTitle->GetNode().Add<LayoutElement>()->flexibleWidth = 1;
    dialogLevel = MakeLayoutText(header, "Level", role(TextRole::Small), TextAnchor::MiddleRight, LevelInk);
    levelLayout = dialogLevel->GetNode().Add<LayoutElement>();

    Node* rows = Node::CreateRect("Rows", dialog);
    MakePlate(rows, nullptr, {}, {18, 18, 12, 12}, 6)->expandWidth = true;
    dialogEffect = MakeLayoutText(rows, "Effect", role(TextRole::Body), TextAnchor::MiddleCenter, EffectInk);
    dialogDesc = MakeLayoutText(rows, "Desc", role(TextRole::Small), TextAnchor::MiddleCenter, DescInk);
    dialogEffect->SetColorTags(true);
    dialogDesc->SetColorTags(true);

    Node* footer = makeRow("Footer", PixelSprites::PlateFlat(), FooterColor(StateCan), {18, 18, 12, 12});
    dialogFooter = footer->Get<Image>();
    dialogCost = MakeLayoutText(footer, "Cost", role(TextRole::Body), TextAnchor::MiddleLeft, KitchenStripController::JamColor);
    costLayout = dialogCost->GetNode().Add<LayoutElement>();
    costLayout->flexibleWidth = 1;
    // A maxed node has no cost text; the footer still keeps the height of one body line.
    costLayout->minHeight = UiFonts::LineHeight(role(TextRole::Body));
    dialogStatus = MakeLayoutText(footer, "Status", role(TextRole::Small), TextAnchor::MiddleRight, CanInk);
    statusLayout = dialogStatus->GetNode().Add<LayoutElement>();

    dialogTail = UiKit::MakeImage(dialog, "Tail", PixelSprites::TailDown(), FooterColor(StateCan));
    // Otherwise the card's layout would stack the tail as one more row and grow by it.
    dialogTail->GetNode().Add<LayoutElement>()->ignore = true;
    // Gathered after the last label is made, for SetDialogTextAlpha hides just what is in this
    // list. The terms panel isn't in it and doesn't take part in the delay.
    for (Label* label : dialog->AllInChildren<Label>(true)) dialogTexts.emplace_back(label);
    costFx = dialogCost->GetNode().Add<MotionOffset>();
    statusFx = dialogStatus->GetNode().Add<MotionOffset>();
    dialog->SetActive(false);
}

void TreeDialog::BuildGlossary() {
    glossaryPanel = Node::CreateRect("GlossaryPanel", window->panelRoot);
    // PlaceGlossary positions the panel by its lower left corner, so the pivot has to stay there.
    glossaryPanel->SetPivot({0, 0});
    glossaryPanel->SetSizeDelta({DialogWidth(), 0});
    MakePlate(glossaryPanel, PixelSprites::PlateFlat(), UiKit::TipPlate, {18, 18, 12, 12}, 6)->expandWidth = true;
    glossaryPanel->Add<FitToContent>()->height = true;
    auto* group = glossaryPanel->Add<CanvasGroup>();
    group->blocksPointers = group->interactable = false;
    glossaryText = MakeLayoutText(glossaryPanel, "Terms", UiFonts::Read(TextRole::Small), TextAnchor::MiddleLeft, GlossaryInk);
    glossaryText->SetColorTags(true);
    glossaryPanel->SetActive(false);
}

// Needs both panels built, with their picture and group. Call it once, since each call adds
// another TreeCardTouch to both.
void TreeDialog::TakeTouches(TreeTouch& touch) {
    for (Node* panel : {dialog.Get(), glossaryPanel.Get()}) {
        panel->Get<CanvasGroup>()->blocksPointers = panel->Get<Image>()->takesPointers = true;
        panel->Add<TreeCardTouch>()->touch = &touch;
    }
}

// --- Filling ---

TreeDialog::Status TreeDialog::StatusOf(const SkillTreeNodeView& view, std::int64_t cost) const {
    const TreeNodeDef& node = view.Def();
    const std::string price = NumberFormat::Short(double(cost)), costs = Loc::F("tree.dialog.cost", price);
    // The order of the cases decides what is said. Maxed comes first, so a finished node shows
    // neither a price nor a reason why it can't be bought.
    if (window->skillTree->GetLevel(node) >= node.maxLevel) return {StateMaxed, Loc::T("tree.status.maxed"), MaxedInk, {}};
    if (view.Current() == TreeNodeState::Adjacent) {
        const std::int64_t jam = window->ascension->JamIfAscendNow();
        // Compares with the jam that ascending now would give, not with the jam in hand. At a cost
        // of 500 and 300 to come, the status shows the progress of 300 towards 500; from 500 on it
        // shows the locked text.
        if (jam >= cost) return {StateNext, Loc::T("tree.status.locked"), ViewInk, costs};
        return {StateNext, Loc::F("tree.status.jam_progress", NumberFormat::Short(double(jam)), price), CanInk, costs};
    }

    const bool transcend = node.effect == TreeEffect::TranscendUnlock;
    if (transcend) {
        int finalLevel = 0;
        // The two obstacles to transcending take the place of the price and leave the status
        // empty. They are asked before the run and the jam, so they win over both.
        if (!TreeSelection::TranscendGateOpen(finalLevel)) return {StateView, {}, ViewInk, Loc::F("tree.dialog.transcend_need", finalLevel)};
        if (VoidDoors::InAny()) return {StateView, {}, ViewInk, Loc::T("tree.dialog.transcend_door")};
    }
    if (!window->RunAwaited()) return {StateView, Loc::T("tree.status.between_runs"), ViewInk, costs};
    if (window->Jam() < cost) return {StateCannot, Loc::T("tree.status.no_jam"), CannotInk, costs};
    const char* how = transcend ? "tree.status.transcend_hold" : TreeTouch::InCharge(*window) ? "tree.status.tap_again" : "tree.status.click_to_buy";
    return {StateCan, Loc::T(how), CanInk, costs};
}

void TreeDialog::ShowDialog(const SkillTreeNodeView& view) {
    if (!dialog || !window->skillTree || !window->ascension) return;
    const TreeNodeDef& node = view.Def();
    PlayLog::RecordNodeView(node.id);
    // Calls off a closing that is under way. The card is still active then, so it doesn't pop
    // again; the next UpdateDialogFx gives it back its full height and its words.
    dialogCloseStart.reset();

    const int level = window->skillTree->GetLevel(node);
    const std::string effect = TreeEffectText::EffectDelta(node, level);
    const bool goal = level < node.maxLevel && &node == window->NextKey();
    dialogTitle->SetText(node.Name());
    dialogLevel->SetText(goal ? Loc::T("tree.dialog.next_goal") : Loc::F("tree.dialog.level", level, node.maxLevel));
    levelLayout->minWidth = std::ceil(dialogLevel->PreferredWidth());
    levelLayout->Changed();
    dialogEffect->SetText(Glossary::Mark(effect));
    dialogDesc->GetNode().SetActive(!node.Desc().empty());
    dialogDesc->SetText(Glossary::Mark(node.Desc()));
    ShowGlossary(node.Name(), effect, node.Desc());

    const Status status = StatusOf(view, window->skillTree->GetCost(&node));
    dialogCost->SetText(status.cost);
    dialogStatus->SetText(status.text);
    dialogStatus->SetColor(status.ink);
    // PlaceBeside may have left the card narrower for the node before. FitFooter reads this width
    // and the new texts, so it comes after both.
    dialog->SetSizeDelta({DialogWidth(), dialog->SizeDelta().y});
    FitFooter();
    dialogHeader->SetColor(status.header);
    dialogFooter->SetColor(FooterColor(status.header));

    const bool opens = !dialog->ActiveSelf();
    // The time starts anew for another node or a fresh opening, not when the same node is merely
    // refreshed. The exchange stands on the left so that it runs in either case.
    if (std::exchange(told, &node) != &node || opens) toldAt = Time::Real();
    dialog->SetActive(true);
    Layout::Now(dialog);
    // Measured at full width and kept. PositionDialog judges by this height, not by that of a card
    // it has narrowed itself, so its choice doesn't flip from one call to the next.
    wholeHeight = dialog->Size().y;
    PositionDialog(view);
    if (!opens) return;
    dialogPopStart = Time::Real();
    SetDialogTextAlpha(UiMotion::Off());
    // Sets the starting height at once, so that the card isn't seen whole before it pops.
    UpdateDialogFx();
}

void TreeDialog::ShowGlossary(const std::string& name, const std::string& effect, const std::string& description) {
    const std::string terms = Glossary::Explain({name, effect, description});
    ResetGlossary();
    glossaryText->SetText(terms);
    glossaryPanel->SetActive(!terms.empty());
}

// Undoes Crowd. The crowded state otherwise stays while the card follows its node, so that card
// and terms don't jump to and fro; new terms or a new screen size need a fresh try.
void TreeDialog::ResetGlossary() {
    UiFonts::Apply(glossaryText, UiFonts::Read(TextRole::Small));
    glossaryPanel->SetSizeDelta({DialogWidth(), glossaryPanel->SizeDelta().y});
    crowded = false;
}

// Cost and status share the last line; the one that needs more keeps the rest of it.
void TreeDialog::FitFooter() {
    // The 48 are the footer's paddings of 18 on both sides and the 12 between its texts. A card of
    // 750 leaves 702, and half of that is 351.
    const float room = dialog->SizeDelta().x - 48, half = UiMotion::SnapDown(room * 0.5f);
    const auto widthAs = [](Label* label, TextRole role) {
        UiFonts::Apply(label, role);
        return std::ceil(label->PreferredWidth());
    };
    float cost = widthAs(dialogCost, UiFonts::Read(TextRole::Body)), status = widthAs(dialogStatus, UiFonts::Read(TextRole::Small));
    // Enlarged letters are given up first: those of the status, and those of the cost if that
    // isn't enough. Measuring above applied the reading size again, so an earlier shrinking
    // doesn't linger.
    if (cost + status > room && UiFonts::TextStep() > 0) {
        status = widthAs(dialogStatus, TextRole::Small);
        if (cost + status > room) cost = widthAs(dialogCost, TextRole::Body);
    }
    if (cost + status > room) {
        // With a cost of 200 and a status of 600 in 702, the cost keeps its 200 and the status
        // wraps in 502, snapped down. With 400 and 500 the cost is held to the half.
        float& narrow = status >= cost ? cost : status;
        float& wide = status >= cost ? status : cost;
        narrow = std::min(narrow, half);
        wide = UiMotion::SnapDown(room - narrow);
    }
    costLayout->minWidth = costLayout->preferredWidth = cost;
    statusLayout->minWidth = statusLayout->preferredWidth = status;
    costLayout->Changed();
    statusLayout->Changed();
}

// --- Placing ---

void TreeDialog::Follow() {
    if (const SkillTreeNodeView* view = window->selection->Hovered(); view && Open()) PositionDialog(*view);
}

void TreeDialog::ScreenResized() {
    if (!Open()) return;
    ResetGlossary();
    Follow();
}

void TreeDialog::SetWidth(float width) {
    if (dialog->SizeDelta().x != width) {
        dialog->SetSizeDelta({width, dialog->SizeDelta().y});
        FitFooter();
    }
    // Runs even when the width is unchanged, because the callers read the card's size right
    // afterwards.
    Layout::Now(dialog);
}

Rect TreeDialog::InPanel(const Node& node) const {
    const Node* panel = window->panelRoot;
    const Rect place = node.LocalRect();
    // Two corners are enough as long as the node is moved and scaled but not turned against the
    // panel.
    const Vec2 low = panel->ToLocal(node.ToWorld(place.Min())), high = panel->ToLocal(node.ToWorld(place.Max()));
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

// Above its node when it fits there, else below. The node wants to be seen, and pressed again, and so does the jam in the header:
// where it fits neither above nor below, it stands beside the node, as wide as there is room.
void TreeDialog::PositionDialog(const SkillTreeNodeView& view) {
    const Node* panel = window->panelRoot;
    const Rect seen = InPanel(*window->viewport), bounds = window->touch ? seen : panel->LocalRect(), node = InPanel(view.GetNode());
    const Vec2 at = panel->ToLocal(view.GetNode().Position().XY());
    // The node's share grows with the zoom, the last 15 don't. A node 100 high needs 74 + 15 = 89
    // at zoom 1 and 37 + 15 = 52 at zoom 0.5.
    const float gap = window->camera->Zoom() * (view.GetNode().Size().y / 2 + 24) + 15;
    const float floor = bounds.Bottom() + Margin;
    const bool fitsAbove = at.y + gap + wholeHeight <= seen.Top() - Margin, fitsBelow = at.y - gap - wholeHeight >= floor;
    if (!fitsAbove && !fitsBelow && PlaceBeside(at, gap, seen, node)) return;

    // A failed PlaceBeside may already have changed the width, so it is set again before the size
    // is read.
    SetWidth(DialogWidth());
    const Vec2 size = dialog->Size();
    const bool above = fitsAbove || (!fitsBelow && seen.Top() - at.y > at.y - floor);
    // A card that fits nowhere may rise to the top of the whole panel. It is then pushed back
    // inside the edge, even if it covers its node.
    const float ceiling = fitsAbove || fitsBelow ? bounds.Top() : panel->LocalRect().Top();
    const float y = above ? std::min(at.y + gap, ceiling - Margin - size.y) : std::max(at.y - gap, floor + size.y);
    const float left = bounds.Left() + Margin + size.x / 2, right = bounds.Right() - Margin - size.x / 2;
    const auto place = [&] {
        // A crowded card goes to the edge on its node's side and leaves the other side to the
        // terms. Otherwise it is centred on the node as far as the margins allow: in bounds from 0
        // to 1920 a card of 750 keeps its centre between 387 and 1533.
        const float x = crowded ? (at.x < bounds.Centre().x ? left : right) : std::max(left, std::min(at.x, right));
        // The pivot is the edge next to the node, so the card grows out of the node when it pops.
        dialog->SetPivot({0.5f, above ? 0.f : 1.f});
        dialog->SetAnchoredPosition({Round(x), Round(y)});
        PointTail(at.x - x, above);
        return PlaceGlossary(seen, {x - size.x / 2, above ? y : y - size.y, size.x, size.y}, node);
    };
    if (place() || crowded) return;
    // Just one more try, with the width that the card leaves: 1280 - 750 - 24 - 30 = 476. The
    // second answer isn't asked for, since there is nothing further to give up.
    Crowd({seen.width - size.x - 2 * Margin - GlossaryAside, seen.height - 2 * Margin});
    place();
}

// At the side that has more room; in the middle at the left, for the first goals stand at the right. Whether there is enough.
bool TreeDialog::PlaceBeside(Vec2 at, float gap, const Rect& seen, const Rect& node) {
    const bool left = node.Right() > seen.Centre().x;
    // With the view starting at 0, a node at 700 and a gap of 89, the left side has 700 - 89 - 12
    // = 599. The card is narrowed to that; below 480 it isn't placed here at all.
    const float room = (left ? at.x - seen.Left() : seen.Right() - at.x) - gap - Margin;
    if (room < LeastWidth) return false;
    SetWidth(std::min(DialogWidth(), UiMotion::SnapDown(room)));
    const Vec2 size = dialog->Size();
    if (size.y > seen.height - 2 * Margin) return false;
    const float x = Round(at.x + (left ? -1.f : 1.f) * (gap + size.x / 2)), low = seen.Bottom() + Margin + size.y / 2, high = seen.Top() - Margin - size.y / 2;
    const float beyond = (left ? seen.Right() - node.Right() : node.Left() - seen.Left()) - Margin - GlossaryAside;
    dialog->SetPivot({0.5f, 0.5f});
    // Terms that have no room beyond the node share the height with the card.
    const auto place = [&] {
        const bool shared = crowded && beyond < LeastTerms;
        // When the height is shared the card goes to the top or the bottom, whichever is nearer to
        // the node, and the terms get the rest. Otherwise it stays level with the node within the
        // margins.
        const Vec2 middle{x, Round(!shared ? Clamp(at.y, low, high) : at.y > seen.Centre().y ? high : low)};
        dialog->SetAnchoredPosition(middle);
        PointTailAside(at.y - middle.y, left);
        return PlaceGlossary(seen, Rect::Around(middle, size), node);
    };
    if (place() || crowded) return true;
    // Three margins: above, below and between the two. In a view 900 high a card of 500 leaves 900
    // - 500 - 36 = 364 for the terms.
    Crowd(beyond < LeastTerms ? Vec2{seen.width - 2 * GlossaryAside, seen.height - size.y - 3 * Margin} : Vec2{beyond, seen.height - 2 * Margin});
    place();
    return true;
}

// Card and terms beside each other then, and the terms in what is left of the width; several of them in smaller letters.
void TreeDialog::Crowd(Vec2 room) {
    crowded = true;
    glossaryPanel->SetSizeDelta({std::min(DialogWidth(), room.x), glossaryPanel->SizeDelta().y});
    // Stops at the first size that fits the height. If none does, the smallest stays.
    for (const TextRole role : {UiFonts::Read(TextRole::Small), TextRole::Small, TextRole::Caption}) {
        UiFonts::Apply(glossaryText, role);
        Layout::Now(glossaryPanel);
        if (glossaryPanel->Size().y <= room.y) break;
    }
}

// In the first corner that the card and its node leave free; at worst on the node.
bool TreeDialog::PlaceGlossary(const Rect& seen, const Rect& card, const Rect& node) {
    if (!glossaryPanel->ActiveSelf()) return true;
    Layout::Now(glossaryPanel);
    if (glossaryPanel->Size().y > seen.height - 2 * Margin) {  // many words in huge letters
        UiFonts::Apply(glossaryText, TextRole::Small);
        Layout::Now(glossaryPanel);
    }
    const Vec2 size = glossaryPanel->Size();
    const float left = seen.Left() + GlossaryAside, right = seen.Right() - GlossaryAside - size.x, low = seen.Bottom() + Margin,
        high = seen.Top() - Margin - size.y;
    // The first round keeps clear of card and node, the second of the card alone. A corner on the
    // node is taken but answered with false, which makes the callers crowd once and try again. If
    // both rounds fail the panel stays where it was.
    for (const bool onNode : {false, true})
        for (const Vec2 corner : {Vec2{left, low}, Vec2{right, low}, Vec2{left, high}, Vec2{right, high}}) {
            const Rect place{corner.x, corner.y, size.x, size.y};
            if (place.Overlaps(card) || (!onNode && place.Overlaps(node))) continue;
            glossaryPanel->SetAnchoredPosition({Round(corner.x), Round(corner.y)});
            return !onNode;
        }
    return false;
}

// Its picture, lying on its side.
void TreeDialog::PointTailAside(float at, bool toTheRight) {
    constexpr float half = 10.5f;
    const Node& rows = *dialogEffect->GetNode().Parent();
    // The tail has the plate's colour, so it is kept beside the rows and off the coloured header
    // and footer. Rows 200 high let it move 89.5 from their middle; rows lower than the tail pin
    // it there.
    const float middle = dialog->ToLocal(rows.ToWorld(rows.LocalRect().Centre())).y, reach = std::max(rows.Size().y / 2 - half, 0.f);
    Node& tail = dialogTail->GetNode();
    dialogTail->SetSprite(toTheRight ? PixelSprites::TailDown() : PixelSprites::TailUp());
    dialogTail->SetColor(UiKit::TipPlate);
    tail.SetLocalAngle(90);
    tail.SetAnchor({toTheRight ? 1.f : 0.f, 0.5f});
    tail.SetPivot({0.5f, toTheRight ? 1.f : 0.f});
    tail.SetSizeDelta({2 * half, 12});
    // Snaps the tail's edge, not its middle, which lies at a half unit. It reaches one texel into
    // the card so that no seam shows.
    tail.SetAnchoredPosition({toTheRight ? -Texel : Texel, UiMotion::Snap(Clamp(at, middle - reach, middle + reach) - half) + half});
}

void TreeDialog::PointTail(float at, bool above) {
    // Half the tail, 10.5, and 12 more to the card's corner: a card of 750 allows 352.5 to either
    // side. The colour below is read from the header or footer it touches, so ShowDialog has to
    // colour them before placing.
    const float reach = dialog->Size().x / 2 - 22.5f;
    Node& tail = dialogTail->GetNode();
    dialogTail->SetSprite(above ? PixelSprites::TailDown() : PixelSprites::TailUp());
    dialogTail->SetColor(above ? dialogFooter->GetColor() : dialogHeader->GetColor());
    tail.SetLocalAngle(0);
    tail.SetAnchor({0.5f, above ? 0.f : 1.f});
    tail.SetPivot({0, above ? 1.f : 0.f});
    tail.SetSizeDelta({21, 12});
    tail.SetAnchoredPosition({Round((Clamp(at, -reach, reach) - 10.5f) / Texel) * Texel, above ? Texel : -Texel});
}

// --- Moving ---

void TreeDialog::BeginDialogClose() {
    if (!Open() || UiMotion::Off()) return window->selection->HideDialogNow();
    // Asked again during the closing, it keeps the first start; otherwise repeated calls could put
    // off the end for good.
    if (!dialogCloseStart) dialogCloseStart = Time::Real();
    SetDialogTextAlpha(false);
}

bool TreeDialog::LiesOn(const Rect& place) const {
    return Read() && (dialog->WorldRect().Overlaps(place) || (glossaryPanel->ActiveSelf() && glossaryPanel->WorldRect().Overlaps(place)));
}

void TreeDialog::HideNow() {
    if (!dialog) return;
    dialogCloseStart.reset();
    // A shake cut short must not leave cost and status standing aside when the card opens again.
    reasonShake = UiSpring(SpringPreset::Juice);
    ShowShake();
    dialog->SetActive(false);
    glossaryPanel->SetActive(false);
}

void TreeDialog::SetDialogTextAlpha(bool on) {
    dialogTextShown = on;
    for (const auto& text : dialogTexts) text->SetRenderAlpha(on ? 1 : 0);
}

// The card grows and shrinks in whole texels; its tail keeps its shape.
void TreeDialog::SetHeight(float share) {
    const float height = std::max(Texel, dialog->Size().y), scale = share >= 1 ? 1 : std::max(Texel, UiMotion::SnapDown(height * share)) / height;
    if (dialog->LocalScale() == Vec2{1, scale}) return;
    dialog->SetLocalScale(Vec2{1, scale});
    Node& tail = dialogTail->GetNode();
    // Takes back the card's scale: at 0.5 the tail gets 2 and looks the same as before. Lying on
    // its side, its own x runs along the card's height, so the correction goes there.
    tail.SetLocalScale(tail.LocalAngle() != 0 ? Vec2{1 / scale, 1} : Vec2{1, 1 / scale});
}

void TreeDialog::UpdateDialogFx() {
    if (!Open()) return;
    const double now = Time::Real();
    if (Closing()) {
        // Shrinks from full to half height and is then hidden: 0.025 of the 0.05 seconds give 1 -
        // 0.5 * 0.5 = 0.75.
        const auto gone = float((now - *dialogCloseStart) / double(DialogCloseSeconds));
        if (gone >= 1 || UiMotion::Off()) return window->selection->HideDialogNow();
        SetHeight(1 - 0.5f * Clamp01(gone));
    } else {
        SetHeight(UiMotion::Off() ? 1 : 0.5f + 0.5f * Time::Share(now, dialogPopStart, DialogPopSeconds));
        if (!dialogTextShown && (now - dialogPopStart >= DialogTextDelay || UiMotion::Off())) SetDialogTextAlpha(true);
    }
    if (!reasonShake.Resting()) {
        reasonShake.Step(Time::RealDelta());
        ShowShake();
    }
    // Runs in each update, flash or not: once 0.3 seconds are over the share is held at 1 and the
    // cost has its usual colour.
    const auto flash = float((now - costFlashStart) / double(CostFlashSeconds));
    dialogCost->SetColor(Lerp(CostFlashInk, KitchenStripController::JamColor, Clamp01(flash)));
}

void TreeDialog::ShakeReason(bool strong) {
    // A new spring drops the swing under way, so quick repeats don't add up. The strong push is
    // one and a half times the other; UpdateDialogFx then moves the texts.
    reasonShake = UiSpring(SpringPreset::Juice);
    reasonShake.Velocity = strong ? 437.4f : 291.6f;
}

void TreeDialog::ShowShake() {
    const Vec2 aside{UiMotion::Snap(reasonShake.Value), 0};
    costFx->Set(aside, 0, 0);
    statusFx->Set(aside, 0, 0);
}

} // namespace Marrowvane
