/*
 * Keeps the shop's rows in step with gold, levels, the save and the auto-buyer, and turns clicks
 * into purchases. Gold and switches just mark the panel dirty, and Update runs the pass when it is
 * due; changed upgrades run it at once. RefreshAll reads the gold once and hands it down to the
 * shop rows, the unlock offer and the categories, which fill one shared view in turn. Clicks
 * settle their amount through WantedCount, which the rows use for their prices too. The nodes must
 * have been built by Created before Start selects a tab.
 */
#include "hud/RightPanelController.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/Ease.h"
#include "audio/AudioPool.h"
#include "effects/NumberPopup.h"
#include "hud/BulkSelector.h"
#include "hud/GoldPlate.h"
#include "hud/PanelBar.h"
#include "hud/ScrollSnap.h"
#include "hud/ShopCategory.h"
#include "kit/ClickFirstScrollRect.h"
#include "persistence/SaveSystem.h"
#include "platform/Platform.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "run/AutoBuyer.h"
#include "run/EconomyManager.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

namespace {

constexpr double RefreshInterval = 0.1;
constexpr int LargestShownCap = 999'999;

// The cost counts as at least 1, so a free item doesn't divide by zero, and the share stops at 1:
// 30 gold towards 50 gives 0.6, 80 gold gives 1.
float ProgressTo(double cost, double gold) { return float(std::min(1.0, gold / std::max(1.0, cost))); }

} // namespace

// --- Its life ---

void RightPanelController::Enabled() {
    // Economy and upgrades must be set by now; save and auto-buyer may be missing. Each handler
    // added here is taken off again in Disabled, so switching the panel off and on doesn't double
    // them.
    economy->OnGoldChanged.Add(this, &RightPanelController::OnGoldChanged);
    upgrades->OnUpgradesChanged.Add(this, &RightPanelController::OnUpgradesChanged);
    if (save) save->OnProgressChanged.Add(this, &RightPanelController::OnProgressChanged);
    if (autoBuyer) autoBuyer->OnChanged.Add(this, &RightPanelController::MarkDirty);
    AscensionSystem::OnRunReset.Add(this, &RightPanelController::OnRunReset);
    SubscribeTree();
}

void RightPanelController::Disabled() {
    economy->OnGoldChanged.Remove(this, &RightPanelController::OnGoldChanged);
    upgrades->OnUpgradesChanged.Remove(this, &RightPanelController::OnUpgradesChanged);
    if (save) save->OnProgressChanged.Remove(this, &RightPanelController::OnProgressChanged);
    if (autoBuyer) autoBuyer->OnChanged.Remove(this, &RightPanelController::MarkDirty);
    AscensionSystem::OnRunReset.Remove(this, &RightPanelController::OnRunReset);
    // Taken off the tree that was really joined, which needn't be the current Instance. Without
    // clearing treeBound, SubscribeTree would take the same tree for joined and return early at
    // the next Enabled.
    if (treeBound) treeBound->OnTreeChanged.Remove(this, &RightPanelController::OnUpgradesChanged);
    treeBound = nullptr;
}

// May be called repeatedly: the tree already joined is left alone, a new one replaces the old.
// Enabled may come before there is a tree, so Start tries once more.
void RightPanelController::SubscribeTree() {
    SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!tree || tree == treeBound.Get()) return;
    if (treeBound) treeBound->OnTreeChanged.Remove(this, &RightPanelController::OnUpgradesChanged);
    treeBound = tree;
    tree->OnTreeChanged.Add(this, &RightPanelController::OnUpgradesChanged);
    MarkDirty();
}

void RightPanelController::Start() {
    SubscribeTree();
    // Comes before SelectTab, which reads upgradesShown. Passing false keeps the sound and the
    // growing tab for an unlock during play.
    ApplyUpgradeUnlock(false);
    bulk->Show(BulkMode());
    SelectTab(Tab::Shop);
    RefreshAll();
}

void RightPanelController::Update() {
    if (VoidDoors::OneBlade() != noShopShown) ApplyNoShop(!noShopShown);
    // The flag serves to notice the change; the pass it asks for reads anew what is unlocked.
    if (VoidDoors::ForkOnly() != onlyForksShown) {
        onlyForksShown = !onlyForksShown;
        MarkDirty();
    }
    // While the purse drains, dirty stays set, so the pass is put off and not lost. Otherwise a
    // change 0.04 seconds after the last pass waits another 0.06.
    if (dirty && !goldPlate->Draining() && Time::Real() - lastRefresh >= RefreshInterval) RefreshAll();
    StepTabIntro();
    MoveOn();
}

// --- What others point at ---

AutoBuyer* RightPanelController::AutoBuyerRef() const { return autoBuyer; }
Node* RightPanelController::GoldHudRect() const { return goldPlate ? goldPlate->TextRect() : nullptr; }
void RightPanelController::PunchGold() { goldPlate->Punch(); }
void RightPanelController::BeginGoldDrain(float seconds) { goldPlate->BeginDrain(seconds); }
Node* RightPanelController::FirstShopRow() const { return shopRows.empty() ? nullptr : &shopRows[0]->GetNode(); }

Node* RightPanelController::AffordableUnlockRow() const {
    // OffersUpgrades comes first because it also makes sure that unlockRow exists.
    return OffersUpgrades() && UpgradeSystem::Affords(economy->Gold(), double(upgradeUnlockCost)) ? &unlockRow->GetNode() : nullptr;
}

Node* RightPanelController::UpgradeTabRect() const {
    Node* key = &upgradeTabImage->GetNode();
    return upgradesShown && key->Active() ? key : nullptr;
}

Node* RightPanelController::FirstAutoToggle() const {
    for (const auto& row : shopRows)
        if (Node* toggle = row->AutoToggleRect()) return toggle;
    return nullptr;
}

// --- A pass over all rows ---

void RightPanelController::RefreshAll() {
    // False on the first pass, so rows that are there from the start appear without moving; later
    // passes animate.
    const bool animate = std::exchange(rowsPassDone, true);
    lastRefresh = Time::Real();
    // Cleared before the rows are filled, so a MarkDirty raised during the pass still brings
    // another one.
    dirty = false;
    const double gold = economy->Gold();
    for (const auto& row : shopRows) RefreshShopRow(*row, gold, animate);
    if (unlockRow) RefreshUnlockRow(gold, animate);
    for (const auto& category : categories) RefreshCategory(*category, gold, animate);
}

void RightPanelController::RefreshShopRow(PurchaseRow& row, double gold, bool animate) {
    const CutleryDef* def = row.Def();
    // An erased tier stays hidden even though it is still unlocked and owned.
    const bool shown = upgrades->IsUnlocked(def) && !erasedTiers.contains(def->id);
    row.Reveal(shown, animate);
    if (!shown) return;

    const int owned = upgrades->GetCountLevel(def), most = upgrades->MaxCountLevel(def), wanted = WantedCount(row);
    const double cost = upgrades->Cost(Track::Count, def, wanted);
    // The view is shared by all rows, so it is emptied first; otherwise fields not set here would
    // keep what the row before left in them.
    view = {};
    view.title = def->Name();
    view.counted = true;
    view.countValue = owned;
    // A cap above 999,999 is left off, and the count stands alone.
    if (most <= LargestShownCap) view.countSuffix = "/" + std::to_string(most);
    view.maxed = view.priceIsWord = owned >= most;
    view.price = view.maxed ? "MAX" : NumberFormat::Short(cost);
    view.priceValue = cost;
    view.buyCount = view.maxed ? 0 : wanted;
    view.alwaysMult = !view.maxed && bulk->IsChip() && BulkMode() != BulkSelector::One;
    view.affordable = !view.maxed && wanted > 0 && UpgradeSystem::Affords(gold, cost);
    // The bar runs towards a single piece whatever amount is chosen: with 6 gold and a piece at 10
    // it stands at 0.6.
    view.progress = view.maxed ? 0 : ProgressTo(upgrades->Cost(Track::Count, def, 1), gold);
    view.autoVisible = autoBuyer && AutoBuyer::IsUnlocked(def->id);
    view.autoOn = view.autoVisible && autoBuyer->IsBuyOn(def->id);
    // Asked before Refresh hands over the new view, so it catches the moment a row fills up.
    // MoveOn then looks for something else to buy, but just for the tab in view.
    if (view.maxed && !row.Full() && tab == Tab::Shop) unseen = true;
    row.Refresh(view);
}

bool RightPanelController::OffersUpgrades() const {
    // With the preset of 2, the second piece of the first tier brings the offer, and the unlocked
    // save takes it away. Without a save there is no offer, so BuyUnlock may use the save after
    // this test.
    return unlockRow && save && !save->UpgradesUnlocked() && upgrades->GetCountLevel(unlockRow->Def()) >= upgradeUnlockAfterCount;
}

void RightPanelController::RefreshUnlockRow(double gold, bool animate) {
    const bool shown = OffersUpgrades();
    unlockRow->Reveal(shown, animate);
    if (!shown) return;
    const double cost = double(upgradeUnlockCost);
    view = {};
    view.title = Loc::T("shop.unlock.title");
    view.value = Loc::T("shop.unlock.desc");
    view.price = NumberFormat::Short(cost);
    view.priceValue = cost;
    view.buyCount = 1;
    view.affordable = UpgradeSystem::Affords(gold, cost);
    view.progress = ProgressTo(cost, gold);
    unlockRow->Refresh(view);
}

// NoteVisible is the first term of its condition so that it is told the state on every pass, the
// first one included. Unfolding has to come before the rows, since they read Collapsed to decide
// whether they show.
void RightPanelController::RefreshCategory(ShopCategory& category, double gold, bool animate) {
    const CutleryDef* def = category.Def();
    const bool visible = upgrades->IsUnlocked(def);
    // A tier that opens during play shows what it has.
    if (!category.NoteVisible(visible) && visible && animate) category.Unfold();
    const bool automated = autoBuyer && AutoBuyer::IsUnlocked(def->id);
    category.ShowAuto(automated, automated && autoBuyer->IsUpgradeOn(def->id));
    int affordable = 0;
    // Rows of a folded category are counted too, so its badge can tell of two payable upgrades
    // while none is in sight.
    for (const auto& row : category.rows) affordable += RefreshUpgradeRow(*row, category, visible, gold, animate);
    const bool open = visible && !category.Collapsed();
    const auto locked = open ? upgrades->NextLockedTrack(def) : std::nullopt;
    category.ShowLock(locked ? upgrades->ChainRequirement(*locked, def) : std::string());
    // Needs the rows already revealed or hidden by the loop above, as it asks for their own active
    // state. The note stands where a category is open, no track is left to unlock and no row
    // remains.
    category.ShowFull(open && !locked && std::ranges::none_of(category.rows, [](const auto& row) { return row->GetNode().ActiveSelf(); }));
    category.Show(visible, animate);
    if (visible) category.ShowBadge(affordable);
}

// Answers 1 when its next level can be paid.
int RightPanelController::RefreshUpgradeRow(PurchaseRow& row, const ShopCategory& category, bool visible, double gold, bool animate) {
    const CutleryDef* def = row.Def();
    const Track track = row.GetTrack();
    const int level = upgrades->GetLevel(track, def), most = upgrades->MaxLevel(track, def);
    // OpenLevel limits the amount, but this test asks whether the track is open at all and below
    // its highest level; a track that fails it has no price and its row hides.
    const bool buyable = visible && upgrades->IsOpen(track, def) && level < most;
    const double next = buyable ? upgrades->Cost(track, def, 1) : 0;
    const int payable = buyable && UpgradeSystem::Affords(gold, next);
    const bool shown = buyable && !category.Collapsed();
    // Must come before Reveal hides the row: one still active at its highest level has just been
    // filled.
    if (level >= most && row.GetNode().ActiveSelf() && tab == Tab::Upgrade) unseen = true;
    row.Reveal(shown, animate);
    if (!shown) return payable;

    const int wanted = WantedCount(row);
    const double cost = upgrades->Cost(track, def, wanted);
    const bool endless = UpgradeSystem::IsMultTrack(track);
    view = {};
    view.title = UpgradeSystem::TrackLabel(track);
    view.counted = true;
    view.countValue = level;
    // On mobile a capped track shows its numbers alone, such as 3/10; elsewhere, and for endless
    // tracks, the level text goes in front.
    if (endless || !Platform::IsMobile()) view.countPrefix = Loc::F("level.number", "");
    if (!endless) view.countSuffix = "/" + std::to_string(most);
    view.value = TrackValue(track, def);
    view.price = NumberFormat::Short(cost);
    view.priceValue = cost;
    view.buyCount = wanted;
    view.alwaysMult = bulk->IsChip() && BulkMode() != BulkSelector::One;
    view.affordable = wanted > 0 && UpgradeSystem::Affords(gold, cost);
    view.progress = ProgressTo(next, gold);
    row.Refresh(view);
    return payable;
}

std::string RightPanelController::TrackValue(Track track, const CutleryDef* def) const {
    switch (track) {
        case Track::Count: return {};
        case Track::Gold: return NumberFormat::Short(double(upgrades->GoldPerLanding(def)));
        case Track::Damage: return NumberFormat::Short(upgrades->DamagePerLanding(def));
        case Track::GoldMult: return FormatMult(upgrades->GoldMultiplier(def));
        case Track::DamageMult: return FormatMult(upgrades->DamageMultiplier(def));
        case Track::Flight: return "+" + NumberFormat::Percent(upgrades->JumpSpeedPercent(def));
    }
    return {};
}

std::string RightPanelController::FormatMult(double m) {
    // Fewer decimals as the number grows: 2.5 becomes ×2.50, 12.34 becomes ×12.3, and from 100 on
    // NumberFormat shortens it.
    return "×" + (m < 100 ? fmt::format("{:.{}f}", m, m < 10 ? 2 : 1) : NumberFormat::Short(m));
}

// --- Buying ---

int RightPanelController::BulkMode() const { return save ? save->BulkMode() : BulkSelector::One; }

void RightPanelController::SelectBulk(int mode) {
    if (save) save->SetBulkMode(mode);
    if (AudioPool::Instance) AudioPool::Instance->PlayToggle(true);
    bulk->Show(mode);
    MarkDirty();
}

// Never 0 while there is room: with too little gold the row shows and tries the price of one level.
int RightPanelController::WantedCount(const PurchaseRow& row) const {
    if (row.IsUnlockProduct()) return 1;
    // Room reaches up to the level open now, which may lie below the highest one.
    const int room = upgrades->OpenLevel(row.GetTrack(), row.Def()) - upgrades->GetLevel(row.GetTrack(), row.Def());
    if (room < 1) return 0;
    const int mode = BulkMode();
    if (mode == BulkSelector::One) return 1;
    const int payable = std::max(1, upgrades->MaxAffordable(row.GetTrack(), row.Def()));
    // With Five chosen, gold for 3 and room for 2, this gives min(min(3, 5), 2) = 2. With gold for
    // none, payable is still 1.
    return std::min(mode == BulkSelector::Five ? std::min(payable, 5) : payable, room);
}

void RightPanelController::OnRowClicked(PurchaseRow* row) {
    MarkDirty();
    if (row->IsUnlockProduct()) return BuyUnlock(*row);
    const double before = economy->Gold();
    // Armed before the purchase, because the change it raises can refresh this very row before
    // TryPurchase returns.
    row->ArmRoll();
    if (upgrades->TryPurchase(row->GetTrack(), row->Def(), WantedCount(*row)) < 1) return;
    Bought(*row, before);
    if (AudioPool::Instance) AudioPool::Instance->PlayPurchase();
}

void RightPanelController::BuyUnlock(PurchaseRow& row) {
    const double before = economy->Gold();
    // The offer is tested again before paying, as the row may show an older state than the game
    // has; if it no longer stands, no gold is taken.
    if (!OffersUpgrades() || !economy->TrySpendGold(double(upgradeUnlockCost))) return;
    Bought(row, before);
    // Comes after the spending was measured and shown, as the progress event leads to
    // ApplyUpgradeUnlock, which reveals the tab.
    save->UnlockUpgrades();
}

void RightPanelController::Bought(PurchaseRow& row, double goldBefore) {
    row.Punch();
    // Measured from the purse instead of the price on the row: 120 before and 70 after reports 50.
    // If the gold didn't fall, nothing is reported.
    const double spent = goldBefore - economy->Gold();
    if (spent > 0 && NumberPopup::Instance) NumberPopup::Instance->ReportSpend(spent);
}

void RightPanelController::OnRowAutoToggled(PurchaseRow* row, bool on) {
    if (autoBuyer) autoBuyer->SetBuy(row->Def()->id, on);
    if (AudioPool::Instance) AudioPool::Instance->PlayToggle(on);
}

void RightPanelController::OnCategoryAutoClicked(const CutleryDef& def) {
    if (!autoBuyer) return;
    // The category reports just a click, so the new state is the reverse of what the auto-buyer
    // holds; a row hands over the state it wants.
    const bool on = !autoBuyer->IsUpgradeOn(def.id);
    autoBuyer->SetUpgrade(def.id, on);
    if (AudioPool::Instance) AudioPool::Instance->PlayToggle(on);
}

// --- States ---

void RightPanelController::SelectTab(Tab next) {
    // While the upgrades aren't shown, any request ends at the shop, so callers needn't check.
    tab = upgradesShown ? next : Tab::Shop;
    const bool shop = tab == Tab::Shop;
    PanelBar::Paint(shopTabImage, shop);
    PanelBar::Paint(upgradeTabImage, !shop);
    shopContent->SetActive(shop);
    upgradeContent->SetActive(!shop);
    snap->ToTop();
    unseen = true;
    handOnListAt = Time::Real();  // it is looked at first
    MarkDirty();
}

void RightPanelController::ApplyUpgradeUnlock(bool animate) {
    const bool shown = save && save->UpgradesUnlocked();
    Node& key = upgradeTabImage->GetNode();
    // Progress events may come for other reasons too; without this return each would replay the
    // sound and start the tab growing again.
    if (upgradesShown == shown && key.ActiveSelf() == shown) return;
    upgradesShown = shown;
    key.SetActive(shown);
    if (shown && animate) {
        introStart = Time::Real();
        if (AudioPool::Instance) AudioPool::Instance->PlayJar();
        for (const auto& category : categories) category->Unfold();
    }
    // Works because upgradesShown is already false here, and it keeps the player from staying on a
    // tab whose key is gone.
    if (!shown && tab == Tab::Upgrade) SelectTab(Tab::Shop);
    MarkDirty();
}

// The new tab grows a little past its size.
void RightPanelController::StepTabIntro() {
    if (introStart < 0) return;
    // The floor of 0.01 keeps an introSeconds of zero from dividing by zero. The scale starts at
    // 0.3, and ends at exactly 1 before introStart goes back to its idle, negative value.
    const float t = Time::Share(Time::Real(), introStart, std::max(0.01f, introSeconds));
    upgradeTabImage->GetNode().SetLocalScale(t >= 1 ? 1 : 0.3f + 0.7f * Ease::OutBack(t));
    if (t >= 1) introStart = Time::LongAgo;
}

// Behind the door of the one blade nothing is sold.
void RightPanelController::ApplyNoShop(bool on) {
    noShopShown = on;
    goldPlate->OpenHole(on);
    for (Node* part : {tabBar.Get(), &bulk->GetNode(), &scroll->GetNode()}) {
        auto* group = part->Get<CanvasGroup>();
        // A part that was never hidden has no group and nothing to restore. Hiding by alpha keeps
        // its place in the column and its active state, while the two flags below keep it from
        // taking clicks.
        if (!group && !on) continue;
        if (!group) group = part->Add<CanvasGroup>();
        group->SetAlpha(on ? 0 : 1);
        group->interactable = group->blocksPointers = !on;
    }
}

} // namespace Marrowvane
