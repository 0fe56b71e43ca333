// The settings window around its pages: tabs, the buttons below, and how tall all of it may be.
#include "settings/SettingsWindow.h"

#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "kit/UiSfx.h"
#include "platform/BuildStamp.h"
#include "platform/GameSettings.h"
#include "platform/Platform.h"
#include "settings/ConfirmButton.h"
#include "settings/WindowParts.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr Padding PanelPadding{24, 24, 18, 24};
constexpr float Width = 1140, BarHeight = 66, TabPadding = 15, ScreenMargin = 24;

// Of phones.
constexpr float RowMm = 8, MaxWidth = 1500, RailMin = 240, Gap = 21, RailSpacing = 6, ColumnSpacing = 12;

// A label of 100.3 gives 101 + 2 * 15 = 131. Rounding up keeps the text from wrapping for want of
// a fraction.
float TabWidth(Node& tab) { return std::ceil(tab.InChildren<Label>(true)->PreferredWidth()) + 2 * TabPadding; }

} // namespace

void SettingsWindow::Build() {
    if (std::exchange(built, true)) return;
    // Values of an earlier layout must not reach the new one: there is no cap until FitPages sets
    // it, and no row height until BuildMobile does.
    bodyCap = std::numeric_limits<float>::max();
    mobileRow = 0;
    UiKit::MakeDim(&GetNode(), "Dim", 0.72f, [this] { Close(); });
    if (Platform::IsMobile()) BuildMobile();
    else BuildDesktop();
}

// Widths, row heights and caps all come from the size of the screen, so the window is torn down
// and built anew instead of being adjusted.
void SettingsWindow::OnScreenChanged() {
    if (!built) return;
    CloseCredits();
    while (GetNode().ChildCount()) DestroyNow(GetNode().Child(GetNode().ChildCount() - 1));
    // The refreshers hold plain pointers into the nodes just destroyed. They have to go before
    // RefreshAll runs again, and Build registers new ones.
    refreshers.clear();
    built = false;
    // A hidden window stays unbuilt, with built at false, so the next Build makes it for the
    // screen of that time.
    if (!GetNode().Active()) return;
    const Tab before = shown;
    Build();
    RefreshAll();
    Show(before);
}

// --- The two layouts ---

void SettingsWindow::BuildDesktop() {
    panel = UiKit::MakePanel(&GetNode(), "Panel", Width, PanelPadding, 12);
    Node* tabs = UiKit::MakeRow(panel, "Tabs", BarHeight, 9);
    // In the order of the Tab enum, as the index is cast to it. The names and builders in
    // BuildPages follow the same order.
    constexpr const char* keys[] = {"settings.section.sound", "settings.display", "settings.section.graphics", "settings.comfort",
                                    "settings.section.language", "divir.nameplate"};
    for (int i = 0; i < TabCount; ++i) {
        MakeTab(tabs, Tab(i), keys[i]);
        auto* element = tabPlates[std::size_t(i)]->GetNode().Get<LayoutElement>();
        // Each tab starts from the width of its own text, and the equal flexible widths then share
        // out what is left of the bar.
        element->preferredWidth = TabWidth(element->GetNode());
        element->flexibleWidth = 1;
    }
    UiKit::MakeRule(panel);
    Node* view = Node::CreateRect("Pages", panel);
    BuildPages(view);
    MakeBottom(panel, BarHeight, TextRole::Heading, "v" + Application::Version());

    // With its tallest page it stands in the middle of the screen; shorter pages shorten it from below.
    Layout::Now(panel);
    // The pages still count as 0 high here, so the panel's height is that of everything around
    // them. On a window of 1080 with 250 around the pages, 1080 - 2 * 24 - 250 = 782 remain for a
    // page.
    const float chrome = panel->Size().y, room = UiMotion::SnapDown(GetNode().Size().y - 2 * ScreenMargin - chrome);
    for (int i = 0; i < TabCount; ++i) MeasurePage(i);
    float tallest = *std::max_element(pageHeights.begin(), pageHeights.end());
    // The assignment inside the call also lowers tallest, so the position below is reckoned with
    // the capped height. Without any room no cap is set.
    if (room > 0 && tallest > room) FitPages(tallest = room);
    panel->SetPivot({0.5f, 1});
    // The pivot is the top edge. With 250 around a page of 600 it lies (250 + 600) / 2 = 425 above
    // the middle, and it stays there when a shorter page is shown.
    panel->SetAnchoredPosition({0, UiMotion::Snap((chrome + tallest) / 2)});
}

void SettingsWindow::BuildMobile() {
    const Canvas* canvas = GetNode().GetCanvas();
    // A density of 1 or less is no usable reading, so 400 stands in. At 400 and a scale of 2, 8 mm
    // are 400 * 8 / 25.4 / 2, about 63 canvas units.
    const float scale = canvas ? canvas->ScaleFactor() : 1, dpi = Screen::Density() > 1 ? Screen::Density() : 400;
    const Vec2 window = GetNode().Size();
    // The height between the margins limits both the rows of the tabs and, further down, the
    // pages.
    const float height = window.y - 2 * MobileScreenMargin();
    // As high as a finger and an accented capital letter need, and low enough for six tabs.
    mobileRow = std::min(std::max(UiMotion::SnapUp(dpi * RowMm / 25.4f / scale), UiFonts::LineHeight(TextRole::Body) + 4 * UiMotion::Texel),
                         UiMotion::SnapDown((height - PanelPadding.top - PanelPadding.bottom) / TabCount - RailSpacing));
    // What the side insets and 36 leave, up to 1500: a window of 2000 with an inset of 80 would
    // have 1884 and gets 1500.
    const float width = UiMotion::SnapDown(std::min(window.x - UiScale::LeftCanvas() - UiScale::RightCanvas() - 36, MaxWidth));
    panel = UiKit::MakePanel(&GetNode(), "Panel", width, PanelPadding, 0);
    LinearLayout* columns = WindowParts::Row(panel, "Columns", Gap);

    LinearLayout* rail = WindowParts::Column(&columns->GetNode(), "Rail", RailSpacing);
    constexpr const char* keys[] = {"settings.section.sound", "settings.section.performance", "settings.section.graphics", "settings.comfort",
                                    "settings.section.language", "divir.nameplate"};
    // The rail is as wide as its widest tab needs, so long translations widen it at the cost of
    // the pages.
    float railWidth = RailMin;
    for (int i = 0; i < TabCount; ++i) {
        MakeTab(&rail->GetNode(), Tab(i), keys[i]);
        railWidth = std::max(railWidth, TabWidth(tabPlates[std::size_t(i)]->GetNode()));
    }
    railWidth = UiMotion::SnapUp(railWidth);
    WindowParts::Hold(rail->GetNode(), railWidth, 0);
    // Has to be set before BuildPages, because the language page reckons its columns from it.
    mobileBodyWidth = width - PanelPadding.left - PanelPadding.right - railWidth - Gap;
    // A body of 1000 gives its controls 620; one of 1300 would give 806 and is held at 750.
    mobileControl = UiMotion::SnapDown(std::min(mobileBodyWidth * 0.62f, 750.f));

    LinearLayout* right = WindowParts::Column(&columns->GetNode(), "Right", ColumnSpacing);
    right->GetNode().Add<LayoutElement>()->flexibleWidth = 1;
    Node* view = Node::CreateRect("Pages", &right->GetNode());
    BuildPages(view);
    MakeBottom(&right->GetNode(), mobileRow, TextRole::Body, BuildStamp::MobileLine(Application::Version()));

    // As tall as the screen allows, and never so short that the pages end above the tabs.
    Layout::Now(panel);
    // With rows of 63 and a caption line of 30, the buttons and the version take 12 + 63 + 12 + 30
    // = 117 below the pages.
    const float version = UiFonts::LineHeight(TextRole::Caption), below = ColumnSpacing + mobileRow + ColumnSpacing + version;
    const float chrome = below + PanelPadding.top + PanelPadding.bottom;
    for (int i = 0; i < TabCount; ++i) MeasurePage(i);
    // The second value is the least height: six tabs of 63 with their spacing are 6 * 69 = 414,
    // less the 117 below the pages makes 297. It wins when the screen leaves less than that.
    FitPages(std::max(UiMotion::SnapDown(height - chrome), TabCount * (mobileRow + RailSpacing) - below));
    PlaceMobile();
}

void SettingsWindow::PlaceMobile() {
    // Centres the panel between the side insets, not on the screen: with 80 on the left and none
    // on the right it moves 40 to the right.
    if (panel && MobileFrame()) panel->SetAnchoredPosition({UiMotion::Snap((UiScale::LeftCanvas() - UiScale::RightCanvas()) / 2), 0});
}

// The largest inset counts at the top and at the bottom alike, so the panel can stay in the
// vertical middle and still clear both.
float SettingsWindow::MobileScreenMargin() { return std::max({UiScale::TopCanvas(), UiScale::BottomCanvas(), ScreenMargin}); }

// --- Their parts ---

void SettingsWindow::MakeTab(Node* parent, Tab tab, const char* key) {
    Button* button = UiKit::MakeButton(parent, Loc::T(key), [this, tab] { Show(tab); }, UiKit::ButtonKind::Neutral,
                                       MobileFrame() ? TextRole::Body : TextRole::Heading);
    // Needs the final mobileRow, which BuildMobile therefore works out before it makes a tab.
    if (MobileFrame()) WindowParts::Prefer(button->GetNode(), mobileRow);
    tabPlates[std::size_t(tab)] = button->GetNode().Get<Image>();
}

void SettingsWindow::BuildPages(Node* view) {
    body = view->Add<LayoutElement>();
    // Keeps the pages out of the first layout, from which BuildDesktop reads the height of all the
    // rest.
    body->preferredHeight = 0;
    constexpr const char* names[] = {"Page_Sound", "Page_Display", "Page_Graphics", "Page_Comfort", "Page_Language", "Page_DiVir"};
    constexpr void (SettingsWindow::*builders[])(Node*) = {&SettingsWindow::BuildSound, &SettingsWindow::BuildDisplay, &SettingsWindow::BuildGraphics,
                                                           &SettingsWindow::BuildComfort, &SettingsWindow::BuildLanguage, &SettingsWindow::BuildDiVir};
    for (std::size_t i = 0; i < pages.size(); ++i) {
        Node& page = WindowParts::Column(view, names[i], 9)->GetNode();
        page.SetActive(false);
        // Stretched across the view and hung from its top edge, so a page takes its width from the
        // view and only its height from its content.
        page.SetAnchors({0, 1}, {1, 1});
        page.SetPivot({0.5f, 1});
        page.SetSizeDelta({});
        page.SetAnchoredPosition({});
        page.Add<FitToContent>()->height = true;
        pages[i] = &page;
        const auto build = builders[i];
        (this->*build)(&page);
    }
    scroll = WindowParts::Scroll(view, pages[0], true);
}

void SettingsWindow::MakeBottom(Node* parent, float height, TextRole role, const std::string& version) {
    Node* row = UiKit::MakeRow(parent, "CloseRow", height, 9);
    reset = ConfirmButton::Create(row, "settings.reset", UiKit::ButtonKind::Neutral, role, [this] {
        GameSettings::ResetToDefaults();
        // The controls show what they read at the last refresh, so they have to read the defaults
        // now.
        RefreshAll();
        UiSfx::Toggle(true);
    });
    UiKit::MakeButton(row, Loc::T("settings.close"), [this] { Close(); }, UiKit::ButtonKind::Primary, role);
    UiKit::MakeButton(row, Loc::T("settings.credits"), [this] { OpenCredits(); }, UiKit::ButtonKind::Neutral, role);
    UiKit::MakeLine(parent, version, TextRole::Caption, TextAnchor::MiddleRight, UiKit::DimInk)->GetNode().name = "Version";
}

// --- Heights ---

void SettingsWindow::MeasurePage(int page) {
    Node* node = pages[std::size_t(page)];
    Layout::Now(node);
    // The 0.01 keeps rounding noise from snapping a page up by a whole step, which could push one
    // that just fits over the cap.
    pageHeights[std::size_t(page)] = UiMotion::SnapUp(node->Size().y - 0.01f);
}

// Pages that are taller than the cap make room for the bar, which may wrap their texts.
void SettingsWindow::FitPages(float cap) {
    bodyCap = cap;
    for (int i = 0; i < TabCount; ++i) {
        // A page exactly as high as the cap still fits and keeps its full width.
        if (pageHeights[std::size_t(i)] <= cap) continue;
        Node* page = pages[std::size_t(i)];
        page->SetOffsetMax({-WindowParts::BarGutter, page->OffsetMax().y});
        // The narrower page may have wrapped more lines, so the height taken at full width no
        // longer holds.
        MeasurePage(i);
    }
}

} // namespace Marrowvane
