// The tree's window on a phone: a header below the notch, bands over the insets, and a column of large buttons at the right.

#include "ascension/tree/TreeTouch.h"

#include "engine/core/Text.h"
#include "ascension/tree/TreeCamera.h"
#include "ascension/tree/TreeControlBar.h"
#include "ascension/tree/TreeDialog.h"
#include "ascension/tree/TreeHeader.h"
#include "ascension/tree/TreeOpenButton.h"
#include "ascension/tree/TreeRetrace.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "kit/UiSprites.h"

namespace Marrowvane {

void TreeTouch::BuildTouchBands() {
    leftBand = &UiKit::MakeImage(window->panelRoot, "LeftBand", nullptr, TreeHeader::Backdrop)->GetNode();
    leftBand->SetAnchors({0, 0}, {0, 1});
    leftBand->SetPivot({0, 0.5f});
    Image* column = UiKit::MakeImage(window->panelRoot, "ChipColumn", nullptr, TreeHeader::HeaderFallback);
    UiSprites::Paint(column, UiSprites::SkinPanel(), PixelSprites::PlateFlat(), TreeHeader::HeaderFallback);
    column->takesPointers = true;
    columnBand = &column->GetNode();
    columnBand->SetAnchors({1, 0}, {1, 1});
    columnBand->SetPivot({1, 0.5f});
    auto* presses = columnBand->Add<TreeEmptyTouch>();
    presses->touch = this;
    presses->letsGo = false;
}

void TreeTouch::LayOutTouchWindow() {
    const TreeHeader& header = *window->header;
    if (!header.headerBar || !window->viewport) return;
    const TreeTouchLayout::Insets insets{UiScale::LeftCanvas(), UiScale::RightCanvas(), UiScale::TopCanvas(), UiScale::BottomCanvas()};
    layout = TreeTouchLayout::For({UiScale::CanvasWidth(), UiScale::CanvasHeight()}, insets, UiScale::MmCanvas(10), UiScale::MmCanvas(2),
                                  header.codexButton->Size().x, window->retrace->Button()->Size().x);
    const float column = insets.right + TreeTouchLayout::ColumnBand;
    window->viewport->Stretch(insets.left, insets.bottom, column, layout.HeaderHeight);
    header.headerBar->SetOffsetMin({-9, -layout.HeaderHeight});
    leftBand->SetOffsetMin({0, 0});
    leftBand->SetOffsetMax({insets.left, 0});
    leftBand->SetActive(insets.left > 0);
    header.barBand->SetOffsetMin({0, 0});
    header.barBand->SetOffsetMax({0, insets.bottom});
    header.barBand->SetActive(insets.bottom > 0);
    columnBand->SetOffsetMin({-column, -9});
    columnBand->SetOffsetMax({9, 9 - layout.HeaderHeight});

    LayOutHeader();
    LayOutColumn();
    if (header.toast) header.toast->SetAnchoredPosition({UiMotion::Snap((insets.left - column) * 0.5f), insets.bottom + 24});
    window->retrace->FitTitle();
    if (window->Shown()) window->dialog->ScreenResized();
}

void TreeTouch::LayOutHeader() {
    using L = TreeTouchLayout;
    const TreeHeader& header = *window->header;
    if (window->titleText) window->titleText->GetNode().SetAnchoredPosition({layout.TitleLeft, -layout.ItemY});
    PlaceHead(header.jamPlate, layout.JamRight, {L::JamW, L::JamH});
    if (window->closeButton) PlaceHead(&window->closeButton->GetNode(), layout.CloseRight, {L::Item, L::Item}, {15, 15});
    PlaceHead(header.codexButton, layout.CodexRight, {header.codexButton->Size().x, L::Item}, {0, 15});
    PlaceHead(&header.peekButton->GetNode(), layout.PeekRight, {L::Item, L::Item}, {15, 15});
    PlaceHead(window->retrace->Button(), layout.StripRight, {window->retrace->Button()->Size().x, L::Item}, {0, 15});
    PlaceHead(window->retrace->Switch(), layout.StripRight, {L::SwitchW, L::Item}, {0, 15});
}

void TreeTouch::LayOutColumn() {
    using L = TreeTouchLayout;
    const auto jump = window->controls->TouchChip(TreeControlBar::Ctl::Jump), price = window->controls->TouchChip(TreeControlBar::Ctl::Price);
    PlaceChip(jump.root, jump.plate, layout.JumpBottom, layout.JumpSlot, layout.JumpSlot);
    PlaceChip(price.root, price.plate, layout.PriceBottom, layout.PriceSlot, L::PriceH);
    FitChipText(jump.label, layout.JumpSlot);
    FitChipText(price.label, L::PriceH);
    Button* start = window->ascendButton;
    Label* startText = window->ascendButtonText;
    if (!start || !startText) return;
    FitChipText(startText, layout.StartSlot);
    PlaceChip(&start->GetNode(), start->GetNode().Get<Image>(), layout.StartBottom, layout.StartSlot, startText->Wraps() ? L::TwoLinesH : L::StartH);
}

float TreeTouch::TouchTitleRoom() const {
    if (window->retrace->SwitchShown()) return layout.TitleRoomSwitch;
    return window->retrace->ButtonRect() ? layout.TitleRoomRetrace : layout.TitleRoomJam;
}

// `hit`: by how much more than its size it answers at each side.
void TreeTouch::PlaceHead(Node* node, float fromRight, Vec2 size, Vec2 hit) {
    if (!node) return;
    node->SetAnchor({1, 1});
    node->SetPivot({1, 0.5f});
    node->SetSizeDelta(size);
    node->SetAnchoredPosition({-(UiScale::RightCanvas() + fromRight), -layout.ItemY});
    if (auto* plate = node->Get<Image>()) plate->hitPadding = {-hit.x, -hit.y, -hit.x, -hit.y};
}

// The whole slot answers, whatever is drawn of it.
void TreeTouch::PlaceChip(Node* node, Graphic* hit, float bottom, float slot, float visual) {
    if (!node) return;
    visual = std::min(visual, slot);
    const float inset = TreeTouchLayout::SlotInset(slot, visual);
    UiKit::Hang(*node, {1, 0}, {-(UiScale::RightCanvas() + TreeTouchLayout::ChipInset), bottom + inset}, {TreeTouchLayout::ChipW, visual});
    if (hit) hit->hitPadding = {0, -inset, 0, -(slot - visual - inset)};
}

// Where a chip is high enough, two lines are better than thinner letters.
void TreeTouch::FitChipText(Label* label, float height) {
    if (!label) return;
    constexpr float width = TreeTouchLayout::ChipW - 18;
    UiFonts::Apply(label, TextRole::Heading);
    const auto fits = [&](std::string_view word) { return label->Measure(word).x <= width; };
    const bool breaks = height >= TreeTouchLayout::TwoLinesH && !fits(label->GetText()) && label->LineCount(width) <= 2
        && std::ranges::all_of(Text::Split(label->GetText(), ' '), fits);
    if (breaks) label->SetWrap(true);
    else UiKit::FitLine(label, width, {TextRole::Body, TextRole::Small});
}

} // namespace Marrowvane
