#pragma once
#include "engine/canvas/Controls.h"
#include "Engine.h"
#include "kit/UiMotion.h"
#include "run/UpgradeSystem.h"
#include "text/UiFonts.h"

#include <optional>
#include <string>

namespace Marrowvane {

class CounterText;

// One row of the shop: more pieces of a tier, a level of one of its upgrades, or the key to the upgrades. The panel tells it
// in every pass what to show; the row writes what changed, fits its texts into any width and language, and answers the hand.
class PurchaseRow final : public Component {
public:
    using Track = UpgradeSystem::Track;

    struct RowView {
        std::string title;
        bool counted = false;          // shows how many there are:
        std::int64_t countValue = 0;
        std::string countPrefix, countSuffix;
        std::string value;             // what the track gives now
        std::string price;             // in display form, to measure; a word instead of a number is shown as it is
        double priceValue = 0;
        bool priceIsWord = false;
        int buyCount = 0;              // levels that a click buys
        bool alwaysMult = false;       // shows that number also when it is 1
        bool maxed = false, affordable = false;
        float progress = 0;            // share of the price of one level that the player holds
        bool autoVisible = false, autoOn = false;
    };

    // In canvas units.
    static constexpr float Height = 78, Pad = 9, Border = 3, IconBox = 54, AutoToggleSize = 30, Coin = 30, Gap = 6, CountWidth = 120;

    static PurchaseRow* Build(Node* parent, const CutleryDef* def, Track track, bool unlockProduct);

    const CutleryDef* Def() const { return def; }
    Track GetTrack() const { return track; }
    bool IsUnlockProduct() const { return unlockProduct; }
    bool Full() const { return cached.maxed; }
    Node* AutoToggleRect() const;  // none while it isn't shown

    Event<PurchaseRow*> OnClicked;
    Event<PurchaseRow*, bool> OnAutoBuyToggled;  // the state asked for

    void Refresh(const RowView& v);
    void Reveal(bool visible, bool animate);
    void ArmRoll() { rollNext = true; }  // the next refresh rolls its numbers
    void Punch();                        // bought

    // The small switch of automatic buying, also of category headers and of the garden.
    struct AutoToggle { Button* button; Image* image; Label* text; };
    static AutoToggle BuildAutoToggle(Node* parent, std::function<void()> onClick);
    static float AutoPressLeft();  // how far beside it a finger finds it
    static void PaintAutoToggle(Image* image, Label* text, bool on);

    void PointerEnter(PointerEvent&) override;
    void PointerExit(PointerEvent&) override;
    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent& event) override;
    void RectChanged() override { fitDirty = true; }
    void Enabled() override;
    void Disabled() override;
    void Update() override;

private:
    // Building.
    void BuildParts();
    void BuildButton();
    void BuildSweep();
    void BuildProgress();
    void BuildIcon();
    void BuildTitleLine();
    void BuildPriceLine();
    void BuildAutoBuy();
    Label* MakeText(std::string name, TextRole role, TextAnchor anchor, Color color);
    void CollectMotion();

    // What a record changes.
    void ShowCount(const RowView& v, bool roll);
    void ShowPrice(const RowView& v, bool roll);
    void ShowAuto(const RowView& v);
    void ShowProgress();
    void PaintState(const RowView& v);
    void NoteBuyable(const RowView& v);

    // Fitting the texts (PurchaseRowFit.cpp).
    void FitTitle();
    void FitLine2();
    void FitExplanation();
    void PlaceCount(TextRole role);
    void PlacePriceGroup();
    void SetTitleRole(TextRole role);
    void SetPriceRole(TextRole role);
    void SetCountRole(TextRole role);
    void SetSideRole(TextRole role);
    float CountRoom(TextRole role, std::string_view text);
    void ShowCap(bool shown);
    float BeforePrice() const { return coinShown ? Gap : 2 * Gap; }  // the coin keeps two numbers apart

    // Answering the hand (PurchaseRowMotion.cpp).
    void Retarget();
    void ApplyMotion();
    void ApplyOverlay();
    void ReleaseStamp();
    void StartSweep();
    void UpdateSweep(float dt);
    void PlaceBand(Image* band, float from, float to, float inner);
    void StopSweep();

    const CutleryDef* def = nullptr;
    Track track = Track::Count;
    bool unlockProduct = false;
    bool ShopCountRow() const { return track == Track::Count && !unlockProduct; }

    Ref<Button> button, autoButton;
    Ref<Image> background, hover, progress, coin, sweep, sweepTrail, autoImage;
    Ref<Label> titleText, countText, valueText, priceText, multText, autoText;
    Ref<CounterText> countCounter, priceCounter;

    // The last record.
    RowView cached;
    bool cachedInit = false, rollNext = false, justShown = true;
    double shownAt = Time::LongAgo;
    std::optional<double> unaffordableSince;  // none while it can be bought

    // The widest forms that the texts can take, so that rolling numbers move nothing.
    std::string countWorst, priceWorst;
    int countWorstDigits = -1;
    bool fitDirty = false, line2Dirty = false;

    // Where the texts stand now.
    float titleLeft = 0, countRight = 0;
    TextRole titleRole = TextRole::Label, priceRole = TextRole::Small, countRole = UiFonts::Fine();
    TextRole sideRole = UiFonts::Fine();  // of what stands beside the price
    float priceDown = 0;                  // below its usual line, under an explanation
    bool countOnLine2 = false, capShown = true,  // the count's "/100"
         multAllowed = true, coinShown = true;

    // Motion.
    std::vector<Ref<MotionOffset>> motion;
    UiSpring glow{SpringPreset::Snap}, flash{SpringPreset::Snap}, shift{SpringPreset::Snap}, slide{SpringPreset::Chew}, stamp{SpringPreset::Snap};
    Vec2 appliedOffset;
    bool hovered = false, pressed = false, dirty = false, everShown = false;
    std::int64_t stampFrame = -1, kickFrame = -1, sweepFrame = -1;  // a held stamp; −1: released
    double stampAt = 0;
    bool sweeping = false;
    float sweepElapsed = 0;
};

} // namespace Marrowvane
