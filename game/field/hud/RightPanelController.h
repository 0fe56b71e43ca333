#pragma once
#include "Engine.h"
#include "hud/PurchaseRow.h"

#include <functional>
#include <set>
#include <vector>

namespace Marrowvane {

class AutoBuyer;
class BulkSelector;
class ClickFirstScrollRect;
class ContributionField;
class EconomyManager;
class GoldPlate;
class SaveSystem;
class ScrollSnap;
class ShopCategory;
class SkillTreeSystem;

// The shop at the right: the purse, and a list that sells pieces of cutlery and, once unlocked, their upgrades. One pass
// brings all rows up to date; it runs at once after a purchase, and at most ten times a second while gold streams in.
class RightPanelController final : public Component {
public:
    static inline Ref<RightPanelController> Instance;
    using Track = UpgradeSystem::Track;
    enum class Tab { Shop, Upgrade };

    // What the scene sets. Without a save the amount of a click is always one, without an auto-buyer it has no switches.
    Ref<EconomyManager> economy;
    Ref<UpgradeSystem> upgrades;
    Ref<SaveSystem> save;
    Ref<AutoBuyer> autoBuyer;
    Ref<GoldPlate> goldPlate;  // stands at the top of the panel
    int upgradeUnlockAfterCount = 2;  // pieces of the first tier
    std::int64_t upgradeUnlockCost = 50;
    float introSeconds = 0.4f;

    AutoBuyer* AutoBuyerRef() const;
    void ShowShopTab() { SelectTab(Tab::Shop); }

    // The purse, where coins fly to.
    Node* GoldHudRect() const;
    void PunchGold();
    void BeginGoldDrain(float seconds);

    // What a guide may point at; none while it isn't there.
    Node* FirstShopRow() const;
    Node* AffordableUnlockRow() const;  // that opens the upgrades; none while it isn't offered or is too dear
    Node* UpgradeTabRect() const;
    bool UpgradeTabSelected() const { return tab == Tab::Upgrade; }
    Node* FirstAutoToggle() const;

    // On the way home it leaves piece by piece, for good (RightPanelErasure.cpp).
    void EraseTierRow(const CutleryDef* def, float seconds);
    void EraseBars(float seconds);
    void ErasePanel(float seconds);

    void RefreshAll();
    static std::string FormatMult(double m);
    static Node* MakeContent(std::string name, Node* parent);  // a column as high as its contents

    void Created() override;
    void Enabled() override;
    void Start() override;
    void Disabled() override;
    void Update() override;

private:
    // Building (RightPanelBuilding.cpp).
    void ConfigurePanel();
    void BuildTabs();
    void BuildScroll();
    void BuildRows();
    void BuildCategory(const CutleryDef* def);
    PurchaseRow* AddRow(Node* parent, const CutleryDef* def, Track track, bool unlockProduct = false);
    void FitInsets();

    // A pass.
    void MarkDirty() { dirty = true; }
    void RefreshShopRow(PurchaseRow& row, double gold, bool animate);
    bool OffersUpgrades() const;
    void RefreshUnlockRow(double gold, bool animate);
    void RefreshCategory(ShopCategory& category, double gold, bool animate);
    int RefreshUpgradeRow(PurchaseRow& row, const ShopCategory& category, bool visible, double gold, bool animate);
    std::string TrackValue(Track track, const CutleryDef* def) const;

    // The list leaves what is full behind (RightPanelList.cpp).
    void MoveOn();
    bool HandOnList() const;

    // Buying.
    int BulkMode() const;
    void SelectBulk(int mode);
    int WantedCount(const PurchaseRow& row) const;
    void OnRowClicked(PurchaseRow* row);
    void BuyUnlock(PurchaseRow& row);
    void Bought(PurchaseRow& row, double goldBefore);
    void OnRowAutoToggled(PurchaseRow* row, bool on);
    void OnCategoryAutoClicked(const CutleryDef& def);

    // States.
    void SelectTab(Tab next);
    void ApplyUpgradeUnlock(bool animate);
    void StepTabIntro();
    void ApplyNoShop(bool on);
    void SubscribeTree();
    void DissolveAndClose(Node* part, float seconds, std::function<void()> closed);
    Routine CloseGap(Ref<Node> part, std::function<void()> closed);
    void OnGoldChanged(double) { MarkDirty(); }
    void OnUpgradesChanged() { RefreshAll(); }
    void OnProgressChanged() { ApplyUpgradeUnlock(true); }
    void OnRunReset() { SelectTab(Tab::Shop); }

    Ref<BulkSelector> bulk;
    Ref<ContributionField> contribution;
    Ref<Node> tabBar, shopContent, upgradeContent, scrollContent;
    Ref<Image> shopTabImage, upgradeTabImage;
    Ref<ClickFirstScrollRect> scroll;
    Ref<ScrollSnap> snap;
    std::vector<Ref<PurchaseRow>> shopRows;
    Ref<PurchaseRow> unlockRow;
    std::vector<Ref<ShopCategory>> categories;
    std::set<std::string> erasedTiers;

    Ref<SkillTreeSystem> treeBound;
    PurchaseRow::RowView view;  // of the row that the pass is at; kept so that its texts keep their memory
    Tab tab = Tab::Shop;
    bool dirty = false, rowsPassDone = false, upgradesShown = false, noShopShown = false, onlyForksShown = false;
    bool unseen = true;  // the tab was opened or a row filled, and the list hasn't looked yet whether something is left in sight
    double handOnListAt = Time::LongAgo;
    double lastRefresh = Time::LongAgo, introStart = Time::LongAgo;
};

} // namespace Marrowvane
