// How the shop is put together, from top to bottom.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "hud/BulkSelector.h"
#include "hud/ContributionField.h"
#include "hud/PanelBar.h"
#include "hud/RightPanelController.h"
#include "hud/ScrollSnap.h"
#include "hud/ShopCategory.h"
#include "kit/ClickFirstScrollRect.h"
#include "kit/UiScale.h"
#include "platform/Platform.h"
#include "run/CutleryTable.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {
constexpr float PadTop = 90, PadBottom = 12, Spacing = 6, TabHeight = 54;
}

// The calls follow the order in which the parts stand in the column: tabs, amount selector, list,
// contribution. Upgrades may be missing; the list then gets no rows and the contribution no table.
// InsetsChanged is joined last, when all that FitInsets touches exists.
void RightPanelController::Created() {
    Instance = this;
    ConfigurePanel();
    BuildTabs();
    bulk = BulkSelector::Build(&GetNode());
    bulk->OnPicked.Add(this, &RightPanelController::SelectBulk);
    BuildScroll();
    BuildRows();
    contribution = ContributionField::Build(&GetNode(), upgrades ? upgrades->Table() : nullptr);
    UiScale::InsetsChanged.Add(this, &RightPanelController::FitInsets);
}

void RightPanelController::ConfigurePanel() {
    auto* column = GetNode().GetOrAdd<LinearLayout>();
    column->spacing = Spacing;
    column->expandWidth = true;
    FitInsets();
}

// Runs from ConfigurePanel while there is no list yet, again at the end of BuildScroll, and
// whenever the insets change. The insets are rounded before the fixed pads are added: a top inset
// of 40.3 gives 40 + 90 = 130.
void RightPanelController::FitInsets() {
    auto* column = Get<LinearLayout>();
    column->padding = {12, 12, Round(UiScale::TopCanvas()) + PadTop, Round(UiScale::BottomCanvas()) + PadBottom};
    column->Changed();
    // A swipe takes the list from below its end, too, down to the frame.
    if (scroll) scroll->Get<Image>()->hitPadding.y = -Round(UiScale::BottomCanvas());
}

void RightPanelController::BuildTabs() {
    tabBar = PanelBar::Make(&GetNode(), "TabBar", TabHeight, true);
    shopTabImage = PanelBar::AddKey(tabBar, "ShopTab", Loc::T("shop.tab.shop"), TextRole::Label, 0, [this] { SelectTab(Tab::Shop); }).image;
    upgradeTabImage = PanelBar::AddKey(tabBar, "UpgradeTab", Loc::T("shop.tab.upgrade"), TextRole::Label, 0, [this] { SelectTab(Tab::Upgrade); }).image;
    // Start shows it through ApplyUpgradeUnlock if the save already has the upgrades.
    upgradeTabImage->GetNode().SetActive(false);
    if (Platform::IsMobile()) shopTabImage->hitPadding = upgradeTabImage->hitPadding = {0, -6, 0, -6};
}

void RightPanelController::BuildScroll() {
    Node* view = Node::CreateRect("ScrollView", &GetNode());
    auto* element = view->Add<LayoutElement>();
    // With no height of its own to ask for, the view takes what the other parts leave over, and a
    // long list scrolls instead of stretching the panel.
    element->minHeight = element->preferredHeight = 0;
    element->flexibleHeight = element->flexibleWidth = 1;
    view->Add<Image>()->SetColor(Color::White().WithAlpha(0));  // takes drags between the rows
    view->Add<RectClip>()->padding = {-3, 0, -3, 0};

    scrollContent = MakeContent("ScrollContent", view);
    // Stretched along the top edge with its pivot there, the content grows downwards as rows
    // appear, so scrolling keeps counting from the top.
    scrollContent->SetAnchors({0, 1}, {1, 1});
    scrollContent->SetPivot({0.5f, 1});
    scrollContent->SetSizeDelta({});
    scrollContent->SetAnchoredPosition({});
    scroll = view->Add<ClickFirstScrollRect>();
    scroll->viewport = view;
    scroll->content = scrollContent;
    scroll->EnableTouchInertia();
    snap = view->Add<ScrollSnap>();
    FitInsets();
}

// The height comes from the children through FitToContent; flexibleHeight 0 keeps a surrounding
// column from stretching it.
Node* RightPanelController::MakeContent(std::string name, Node* parent) {
    Node* content = Node::CreateRect(std::move(name), parent);
    auto* element = content->Add<LayoutElement>();
    element->flexibleWidth = 1;
    element->flexibleHeight = 0;
    auto* column = content->Add<LinearLayout>();
    column->spacing = Spacing;
    column->expandWidth = true;
    content->Add<FitToContent>()->height = true;
    return content;
}

void RightPanelController::BuildRows() {
    shopContent = MakeContent("ShopContent", scrollContent);
    upgradeContent = MakeContent("UpgradeContent", scrollContent);
    const CutleryTable* table = upgrades ? upgrades->Table() : nullptr;
    for (int i = 0; table && i < table->Count(); ++i) {
        const CutleryDef* def = table->Get(i);
        shopRows.emplace_back(AddRow(shopContent, def, Track::Count));
        // The offer stands right after the first tier's row and carries that tier's definition,
        // whose count OffersUpgrades checks. Without a table it stays null, so RefreshAll and
        // OffersUpgrades test it first.
        if (i == 0) unlockRow = AddRow(shopContent, def, Track::Count, true);
        BuildCategory(def);
    }
    upgradeContent->SetActive(false);
}

void RightPanelController::BuildCategory(const CutleryDef* def) {
    ShopCategory* category = ShopCategory::Build(upgradeContent, def);
    // Folding decides which rows show, so the pass runs at once instead of waiting for Update. The
    // next handler keeps the bare def pointer, so the definition must outlive it.
    category->OnFolded.Add(this, [this] { RefreshAll(); });
    category->OnAutoClicked.Add(this, [this, def] { OnCategoryAutoClicked(*def); });
    for (Track track : UpgradeSystem::UpgradeTracks) category->rows.emplace_back(AddRow(category->Body(), def, track));
    categories.emplace_back(category);
}

PurchaseRow* RightPanelController::AddRow(Node* parent, const CutleryDef* def, Track track, bool unlockProduct) {
    PurchaseRow* row = PurchaseRow::Build(parent, def, track, unlockProduct);
    row->OnClicked.Add(this, &RightPanelController::OnRowClicked);
    row->OnAutoBuyToggled.Add(this, &RightPanelController::OnRowAutoToggled);
    // Hidden until a pass decides through Reveal whether it shows.
    row->GetNode().SetActive(false);
    return row;
}

} // namespace Marrowvane
