/*
 * Shows the boons of the run as a scrolling list on mobile platforms, with a second panel for the
 * details of one row. Open shows the list and calls LayOut, which fills the rows from the boon
 * system, chooses one or two columns and fits the panel to the free field. Update closes it when
 * something else takes the screen, lays it out again when the visible field changes, and handles
 * the back key and presses beside it. Rows are kept between openings, so "shown", not the size of
 * the vector, tells how many are valid.
 */
#include "boons/BoonListPopup.h"

#include "engine/canvas/Canvas.h"
#include "engine/device/Input.h"
#include "boons/BoonCardOverlay.h"
#include "boons/BoonSlot.h"
#include "boons/BoonTip.h"
#include "boons/BoonTray.h"
#include "input/BackKey.h"
#include "input/PadCursor.h"
#include "input/PointerSource.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/Platform.h"
#include "progression/BoonSystem.h"
#include "run/AscensionSystem.h"
#include "run/PlayfieldBounds.h"
#include "story/HomewardDirector.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {
constexpr float ColumnWidth = 456, RowHeight = 84, PadX = 15, PadTop = 18, PadBottom = 12, HeadHeight = 48;
constexpr float IconSize = 54, IconTop = 6, TextLeft = 66, TextRight = 12, NameTop = 3;
constexpr Color Cream{1, 0.93f, 0.8f};
} // namespace

void BoonListPopup::Ensure() {
    // Elsewhere no instance is made, so callers have to expect a null one.
    if (!Instance && Platform::IsMobile()) Node::CreateRect("BoonList")->Add<BoonListPopup>();
}

void BoonListPopup::Toggle() {
    Ensure();
    if (!Instance) return;
    if (!Reading::Stood(Instance->turnedAt)) return;  // whoever presses twice means it once
    Instance->turnedAt = Time::Real();
    IsOpen() ? Instance->Close() : Instance->Open();
}

void BoonListPopup::Created() {
    Instance = this;
    Build();
    // A reset closes the list, so it doesn't stay open with the boons of the run before.
    AscensionSystem::OnRunReset.Add(this, &BoonListPopup::Close);
    UiScale::InsetsChanged.Add(this, &BoonListPopup::LayOut);
}

void BoonListPopup::Build() {
    UiKit::MakeOverlayCanvas(&GetNode(), CanvasOrder, true);
    list.Build(&GetNode(), "Panel", [this] { Close(); });
    Label* title = UiKit::MakeText(list.node, Loc::T("boon.tray.title"), TextRole::Heading, TextAnchor::UpperLeft, Cream);
    UiKit::Hang(title->GetNode(), {0, 1}, {PadX, -PadX}, {300, UiFonts::LineHeight(TextRole::Heading)});
    count = UiKit::MakeText(list.node, {}, UiFonts::Fine(), TextAnchor::UpperRight, Cream);
    UiKit::Hang(count->GetNode(), {1, 1}, {-(PadX + BoonPanel::CloseWidth + 18), -PadTop}, {240, UiFonts::LineHeight(UiFonts::Fine())});
    details.Build(&GetNode());
}

void BoonListPopup::Open() {
    // An empty list doesn't open, nor does one over the card row or in a quiet scene. Update
    // closes it for the latter two as well, so the conditions belong together.
    if (!BoonSystem::Instance || BoonSystem::Instance->PickOrder().empty() || BoonCardOverlay::Showing() || HomewardDirector::Quiet()) return;
    // Done at the first opening only. The flag is set in the same step.
    if (!std::exchange(prewarmed, true))
        UiFonts::Prewarm(BoonTip::AllTexts(), GetNode().Get<Canvas>()->ScaleFactor(),
                         std::array{TextRole::Small, UiFonts::Read(TextRole::Small), UiFonts::Read(TextRole::Heading)});
    GetNode().MoveToFront();
    // The panel must be open before LayOut, which returns at once while it is closed.
    list.Open();
    details.Close();
    LayOut();
}

void BoonListPopup::Close() {
    details.Close();
    list.node->SetActive(false);
}

void BoonListPopup::OpenDetail(int row) {
    // Checked against "shown", because rows behind it may still hold the boon of an earlier
    // filling.
    if (IsOpen() && row >= 0 && row < shown) details.Open(*rows[std::size_t(row)].def, *list.node);
}

// Adds at most one row, so indices have to be asked for in order, as Fill does. The reference
// lasts only until the next row is added, since the vector may move its rows.
BoonListPopup::Row& BoonListPopup::RowAt(int index) {
    if (index < int(rows.size())) return rows[std::size_t(index)];
    Row& row = rows.emplace_back();
    row.node = Node::CreateRect("Row", list.content);
    row.node->Add<Image>()->SetColor(Color::Clear());
    // Captures the index rather than the row, whose address changes when the vector grows.
    row.node->Add<Button>()->OnClick.Add(this, [this, index] { OpenDetail(index); });
    row.slot = BoonSlot::Create(row.node, "Slot", IconSize);
    UiKit::Hang(row.slot->GetNode(), {0, 1}, {0, -IconTop}, {IconSize, IconSize});
    row.name = UiKit::MakeText(row.node, {}, TextRole::Small, TextAnchor::UpperLeft, Color::White());
    row.effect = UiKit::MakeText(row.node, {}, TextRole::Small, TextAnchor::UpperLeft, UiKit::EffectInk);
    row.effect->SetWrap(true);
    PressFeel::Attach(row.node);
    return row;
}

int BoonListPopup::Fill() {
    const BoonSystem& boons = *BoonSystem::Instance;
    int cards = 0;
    shown = 0;
    for (const IdLevelEntry& owned : boons.PickOrder()) {
        const BoonDef* def = boons.Def(owned.id);
        // Skipped entries don't advance "shown", so the rows stay without holes.
        if (owned.level < 1 || !def) continue;
        Row& row = RowAt(shown++);
        row.def = def;
        row.node->SetActive(true);
        row.slot->Show(def);
        row.name->SetColor(BoonSystem::RarityColor(def->rarity));
        row.name->SetText(owned.level > 1 ? fmt::format("{} ×{}", def->Name(), owned.level) : def->Name());
        const std::string line = BoonSystem::EffectLine(def);
        row.effect->SetText(line.empty() ? def->Desc() : line);
        // Counts copies, not rows: boons at levels 1 and 3 give two rows and four cards.
        cards += owned.level;
    }
    for (std::size_t i = std::size_t(shown); i < rows.size(); ++i) rows[i].node->SetActive(false);
    return cards;
}

// Rows side by side, as high as the longest effect needs. Answers that height.
float BoonListPopup::PlaceLine(std::span<const Row> line, float width, float y) {
    const float letters = UiFonts::LineHeight(TextRole::Small), textWidth = width - TextLeft - TextRight, effectTop = NameTop + letters - UiMotion::Texel;
    float height = RowHeight;
    // The tallest effect sets the height for the whole line, so neighbours stay level and the next
    // line starts below both.
    for (const Row& row : line) height = std::max(height, effectTop + UiMotion::SnapUp(row.effect->PreferredHeight(textWidth)) + 2 * UiMotion::Texel);
    for (std::size_t i = 0; i < line.size(); ++i) {
        const Row& row = line[i];
        UiKit::Hang(*row.node, {0, 1}, {width * float(i), -y}, {width, height});
        UiKit::Hang(row.name->GetNode(), {0, 1}, {TextLeft, -NameTop}, {textWidth, letters});
        UiKit::Hang(row.effect->GetNode(), {0, 1}, {TextLeft, -effectTop}, {textWidth, height - effectTop});
        UiKit::Ellipsize(row.name, textWidth);
    }
    return height;
}

// One or two columns over the visible field.
void BoonListPopup::LayOut() {
    if (!IsOpen()) return;
    placedFor = PlayfieldBounds::VisibleFieldFrac;
    // Fill has to run before the rows are placed: it sets "shown" and their texts, from which the
    // heights are measured.
    count->SetText(Loc::F("boon.tray.count", Fill()));

    const BoonPanel::Room room = BoonPanel::FreeField();
    // Two columns need 2 * 456 + 2 * 15 = 942 units. With 700 there is one column of 456; with 400
    // it narrows to at most 370.
    const int columns = room.Width() >= 2 * ColumnWidth + 2 * PadX ? 2 : 1;
    const float width = std::min(ColumnWidth, UiMotion::SnapDown(room.Width() - 2 * PadX));
    float y = 0;
    // The last line may be short: five rows in two columns make lines of 2, 2 and 1. The span ends
    // at "shown", so hidden rows take no room.
    for (int i = 0; i < shown; i += columns) y += PlaceLine(std::span(rows).subspan(std::size_t(i), std::size_t(std::min(columns, shown - i))), width, y);
    list.Fit(room, room.left + BoonPanel::Gap, width * float(columns) + 2 * PadX, PadX, PadTop + HeadHeight, y, PadBottom);
    details.Place();
}

void BoonListPopup::Update() {
    if (!IsOpen()) return;
    if (BoonTip::IsCovered() || BoonCardOverlay::Showing() || HomewardDirector::Quiet()) return Close();
    if (placedFor != PlayfieldBounds::VisibleFieldFrac) LayOut();
    ReadInput();
    details.Refresh();
}

// Back, or a press beside it, closes what lies on top.
void BoonListPopup::ReadInput() {
    const bool back = BackKey::Pressed();
    // Taken even if only the details close, so one press of back closes one layer.
    if (back) BackKey::Take();
    const auto press = PointerSource::Pressed();
    // The press must also have begun after the panel had stood for a while, so the tap that opened
    // it doesn't close it.
    const auto beside = [&](const BoonPanel& panel) { return press && Reading::Stood(panel.openedAt, press->began) && !ContainsScreenPoint(*panel.node, press->at); };
    if (details.IsOpen()) {
        // With details open, a press on the list closes nothing here, so another row can be
        // tapped.
        if (back || (beside(list) && beside(details.Panel()))) details.Close();
    } else if (back || (beside(list) && !(BoonTray::Instance && BoonTray::Instance->ContainsScreen(press->at)))) {
        Close();
    }
}

} // namespace Marrowvane
