// The parts of the run's record and their sizes.
#include "settings/RecordWindow.h"

#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/Platform.h"
#include "run/CutleryTable.h"
#include "run/UpgradeSystem.h"
#include "settings/WindowParts.h"
#include "text/Loc.h"

#include <algorithm>
#include <numeric>

namespace Marrowvane {
namespace {

constexpr Padding PanelPadding{24, 24, 18, 24};
constexpr float Width = 1560, ColumnGap = 36, ScreenMargin = 18, PressMm = 8;
constexpr float TabHeight = 66, TabMinWidth = 222, TabPadding = 15, CloseHeight = 60;
constexpr float Pad = RecordWindow::Pad, BarHeight = 15, MostRowHeight = 39;
constexpr int CutleryRows = 7;

float RowHeight() { return std::min(UiFonts::LineHeight(TextRole::Small), MostRowHeight); }  // some scripts space their lines widely

} // namespace

float RecordWindow::PanelWidth() {
    return UiMotion::SnapDown(std::min(Width, UiScale::CanvasWidth() - UiScale::LeftCanvas() - UiScale::RightCanvas() - ScreenMargin));
}

void RecordWindow::Build() {
    if (std::exchange(built, true)) return;
    UiKit::MakeDim(&GetNode(), "Dim", 0.72f, [this] { Close(); });
    panel = UiKit::MakePanel(&GetNode(), "Panel", PanelWidth(), PanelPadding, 12);
    UiKit::MakeLine(panel, Loc::T("pause.record"), TextRole::Title, TextAnchor::MiddleCenter, UiKit::TitleInk);

    LinearLayout* tabs = WindowParts::Row(panel, "Tabs", 9);
    tabs->align = TextAnchor::MiddleCenter;
    tabs->expandHeight = true;
    WindowParts::Prefer(tabs->GetNode(), TabHeight);
    MakeTab(&tabs->GetNode(), "data.effect.CutleryDamage", [this] { ShowTab(Kind::Damage); });
    MakeTab(&tabs->GetNode(), "data.effect.CutleryGold", [this] { ShowTab(Kind::Gold); });
    MakeTab(&tabs->GetNode(), "record.past", [this] { ShowPastRuns(); });
    caption = UiKit::MakeLine(panel, "", UiFonts::Fine(), TextAnchor::MiddleCenter, UiKit::DimInk);
    UiKit::MakeRule(panel);
    BuildColumns(panel);
    BuildPastRuns(panel);

    Node* row = UiKit::MakeRow(panel, "CloseRow", CloseHeight, 9);
    WindowParts::Spacer(row);
    closePlate = UiKit::MakeButton(row, Loc::T("settings.close"), [this] { Close(); }, UiKit::ButtonKind::Primary)->GetNode().Get<Image>();
    WindowParts::Spacer(row);
}

void RecordWindow::MakeTab(Node* row, const char* key, std::function<void()> show) {
    Button* button = UiKit::MakeButton(row, Loc::T(key), std::move(show), UiKit::ButtonKind::Neutral);
    const float label = std::ceil(button->GetNode().InChildren<Label>(true)->PreferredWidth());
    button->GetNode().Get<LayoutElement>()->preferredWidth = std::max(TabMinWidth, label + 2 * TabPadding);
    tabPlates.emplace_back(button->GetNode().Get<Image>());
}

void RecordWindow::BuildPastRuns(Node* parent) {
    past = Node::CreateRect("PastRuns", parent);
    past->SetActive(false);
    pastText = UiKit::MakeText(past, "", UiFonts::Fine(), TextAnchor::UpperLeft, UiKit::BodyInk);
    pastText->SetWrap(true);
    Node& text = pastText->GetNode();
    text.SetAnchors({0, 1}, {1, 1});
    text.SetPivot({0.5f, 1});
    text.SetSizeDelta({-WindowParts::BarGutter, 0});
    text.SetAnchoredPosition({-WindowParts::BarGutter / 2, 0});
    text.Add<FitToContent>()->height = true;
    pastScroll = WindowParts::Scroll(past, &text, true);
}

void RecordWindow::BuildColumns(Node* parent) {
    if (Platform::IsMobile()) parent = viewport = Node::CreateRect("ColumnsViewport", parent);
    LinearLayout* layout = WindowParts::Row(parent, "Columns", ColumnGap);
    columns = &layout->GetNode();
    if (viewport) {
        columns->SetAnchors({0, 1}, {1, 1});
        columns->SetPivot({0.5f, 1});
        columns->SetAnchoredPosition({});
        columns->SetSizeDelta({});
        scroll = WindowParts::Scroll(viewport, columns, false);
    }
    constexpr const char* names[] = {"Sources", "Cutlery", "Chain"};
    const std::string titles[] = {Loc::T("record.sources"), WindowParts::Term("data.term.cutlery.term"), ""};
    Node* column[ColumnCount];
    for (std::size_t i = 0; i < ColumnCount; ++i) {
        column[i] = &WindowParts::Column(columns, names[i], 3)->GetNode();
        columnLayouts[i] = WindowParts::Hold(*column[i], 1, 0);
        headings[i] = UiKit::MakeLine(column[i], titles[i], TextRole::Body, TextAnchor::MiddleLeft, UiKit::TitleInk);
    }
    for (int i = 0; i < RunRecord::SourceCount; ++i) sources.push_back(MakeBarRow(column[0], false));
    for (int i = 0; i < CutleryRows; ++i) cutlery.push_back(MakeBarRow(column[1], true));
    for (std::size_t i = 0; i < cutlery.size(); ++i) {
        auto* button = cutlery[i].root->Add<Button>();
        button->target = cutlery[i].plate;
        button->OnClick.Add(this, [this, i] {
            selected = cutlery[i].def;
            Refresh();
        });
        PressFeel::Attach(cutlery[i].root);
    }
    for (int i = 0; i <= FactorCount; ++i) chain.push_back(MakeTextRow(column[2]));
    UiKit::MakeRule(column[2]);
    total = MakeTextRow(column[2]);
    total.label->SetColor(UiKit::GoldInk);
    total.value->SetColor(UiKit::GoldInk);
}

RecordWindow::BarRow RecordWindow::MakeBarRow(Node* column, bool pressable) {
    BarRow row;
    row.plate = UiKit::MakeImage(column, "Row", PixelSprites::Solid(), {1, 1, 1, 0});
    row.plate->takesPointers = pressable;
    row.root = &row.plate->GetNode();
    WindowParts::Prefer(*row.root, RowHeight());
    row.name = UiKit::MakeText(row.root, "", TextRole::Small, TextAnchor::MiddleLeft, UiKit::BodyInk);
    row.name->GetNode().SetAnchors({0, 0}, {0, 1});
    row.name->GetNode().SetPivot({0, 0.5f});
    row.name->GetNode().SetSizeDelta({});
    row.name->GetNode().SetAnchoredPosition({Pad, 0});

    row.track = &UiKit::MakeImage(row.root, "Track", PixelSprites::Solid(), Color::Black().WithAlpha(0.35f))->GetNode();
    row.track->SetAnchors({0, 0.5f}, {1, 0.5f});
    row.track->SetOffsetMin({Pad, -BarHeight / 2});
    row.track->SetOffsetMax({-RecordWindow::PercentWidth() - Pad, BarHeight / 2});
    row.fill = UiKit::MakeImage(row.track, "Fill", PixelSprites::Solid(), Color::White());
    row.fill->GetNode().Stretch();

    row.percent = UiKit::MakeText(row.root, "", TextRole::Small, TextAnchor::MiddleRight, UiKit::BodyInk);
    row.percent->GetNode().SetAnchors({1, 0}, {1, 1});
    row.percent->GetNode().SetPivot({1, 0.5f});
    row.percent->GetNode().SetSizeDelta({RecordWindow::PercentWidth(), 0});
    row.percent->GetNode().SetAnchoredPosition({-Pad, 0});
    return row;
}

RecordWindow::TextRow RecordWindow::MakeTextRow(Node* column) {
    Node* root = Node::CreateRect("Layer", column);
    WindowParts::Prefer(*root, RowHeight());
    Label* label = UiKit::MakeText(root, "", TextRole::Small, TextAnchor::MiddleLeft, UiKit::DimInk);
    label->GetNode().Stretch(Pad);
    Label* value = UiKit::MakeText(root, "", TextRole::Small, TextAnchor::MiddleRight, UiKit::BodyInk);
    value->GetNode().Stretch(0, 0, Pad);
    return {root, label, value};
}

// --- Sizes ---

void RecordWindow::OnScreenChanged() {
    if (!GetNode().Active()) return;
    FitWidth();
    Refresh();
}

void RecordWindow::FitWidth() {
    panel->SetSizeDelta({PanelWidth(), panel->SizeDelta().y});
    panel->SetAnchoredPosition({UiMotion::Snap((UiScale::LeftCanvas() - UiScale::RightCanvas()) / 2),
                                UiMotion::Snap((UiScale::BottomCanvas() - UiScale::TopCanvas()) / 2)});
    ShareWidth();
    if (!Platform::IsMobile()) return;
    for (Image* plate : tabPlates) UiKit::PressAtLeast(plate, {TabMinWidth, TabHeight}, PressMm);
    closePlate->hitPadding = {0, -std::max(0.f, UiScale::MmCanvas(PressMm) - CloseHeight), 0, 0};
}

// The columns are equally wide. Where one of them needs more, the others give what they don't need.
void RecordWindow::ShareWidth() {
    const float all = PanelWidth() - PanelPadding.left - PanelPadding.right - (ColumnCount - 1) * ColumnGap;
    const auto needed = WidthsNeeded();
    const float spare = all - std::accumulate(needed.begin(), needed.end(), 0.f);
    const bool equal = std::ranges::max(needed) <= all / ColumnCount;
    for (std::size_t i = 0; i < ColumnCount; ++i) {
        widths[i] = UiMotion::SnapDown(equal ? all / ColumnCount : needed[i] + spare / ColumnCount);
        WindowParts::Hold(columnLayouts[i]->GetNode(), widths[i], 0);
    }
}

// Both tabs are as tall as the taller one, so that the window doesn't jump between them.
void RecordWindow::PinHeight() {
    const CutleryTable* table = UpgradeSystem::Instance ? UpgradeSystem::Instance->Table() : nullptr;
    int rows = 0;
    for (Kind kind : {Kind::Damage, Kind::Gold}) {
        int fromSources = 0, fromTiers = 0;
        for (int i = 0; i < RunRecord::SourceCount; ++i) fromSources += RunRecord::Of(kind, RunRecord::Source(i)) > 0;
        for (int i = 0; table && i < std::min(table->Count(), CutleryRows); ++i) fromTiers += RunRecord::OfTier(kind, table->Get(i)->tier) > 0;
        rows = std::max({rows, fromSources, fromTiers, LayersOf(kind, selected).Rows() + 1});
    }
    const float height = UiFonts::LineHeight(TextRole::Body) + (RowHeight() + 3) * float(rows) + 6;
    WindowParts::Hold(*columns, 0, height);
    if (viewport) FitViewport(height);
}

void RecordWindow::FitViewport(float height) {
    columns->SetSizeDelta({columns->SizeDelta().x, height});
    FitToScreen(*viewport, height);
}

void RecordWindow::FitPastRuns() {
    const float width = PanelWidth() - PanelPadding.left - PanelPadding.right - WindowParts::BarGutter;
    FitToScreen(*past, UiMotion::SnapUp(pastText->PreferredHeight(width)));
}

// Where the screen is too short for all of it, it scrolls.
void RecordWindow::FitToScreen(Node& view, float height) {
    WindowParts::Hold(view, 0, height);
    Layout::Now(panel);
    const float over = panel->Size().y - (GetNode().Size().y - UiScale::TopCanvas() - UiScale::BottomCanvas() - 2 * ScreenMargin);
    if (over > 0) WindowParts::Hold(view, 0, std::max(2 * RowHeight(), UiMotion::SnapDown(height - over)));
}

} // namespace Marrowvane
