/*
 * Builds one row of the shop and keeps it in step with the records handed to Refresh. Build makes
 * the node and its parts once; afterwards Refresh compares a record with the cached one to find
 * what must be written, fitted or repainted. A click changes no state here: it leaves through
 * OnClicked or OnAutoBuyToggled, and its result shows when a later record brings it. The helpers
 * read cached as the previous record, so it is replaced only after they have run, except for a few
 * fields that the fitting needs sooner. Fits that have to wait are left to Update through fitDirty
 * and line2Dirty.
 */
#include "hud/PurchaseRow.h"

#include "hud/PurchaseRowLayout.h"
#include "kit/CounterText.h"
#include "kit/PixelSprites.h"
#include "kit/RunningBorder.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "kit/UiSprites.h"
#include "platform/Platform.h"
#include "text/NumberFormat.h"

#include <array>

namespace Marrowvane {

using namespace RowLayout;

namespace {

constexpr Color BgNormal{0.16f, 0.19f, 0.20f}, BgMaxed{0.12f, 0.13f, 0.14f}, SkinNormal{1, 1, 1}, SkinMaxed{0.7f, 0.7f, 0.7f},
    TitleColor{0.96f, 0.93f, 0.86f}, Gold{1, 0.86f, 0.35f}, Unaffordable{1, 0.58f, 0.48f}, Dim{0.72f, 0.74f, 0.72f},
    AutoOff{0.34f, 0.36f, 0.38f}, AutoOn{0.45f, 0.82f, 0.42f}, AutoTextOff{0.78f, 0.78f, 0.74f}, AutoTextOn{0.07f, 0.10f, 0.06f},
    SweepInk{1, 0.97f, 0.85f, 0.32f}, SweepTrailInk{1, 0.97f, 0.85f, 0.18f}, ProgressInk{1, 0.8f, 0.3f}, CoinInk{1, 0.8f, 0.25f};
// Highlighted stays white because the hover overlay does the glowing; the button itself darkens
// only when pressed or disabled.
constexpr Control::Tints Tints{.normal = {1, 1, 1}, .highlighted = {1, 1, 1}, .pressed = {0.8f, 0.8f, 0.8f}, .selected = {1, 1, 1},
                               .disabled = {0.82f, 0.82f, 0.82f}};
constexpr float SweepSettle = 0.5f;  // seconds for which a row must have been out of reach
// Zero has one digit, since the loop divides before it counts; 1234 has four. A minus sign isn't
// counted.
int Digits(std::int64_t n) {
    int digits = 1;
    while (n /= 10) ++digits;
    return digits;
}

// The widest text that a price of this form can be: 888, or 8.88K.
std::string WorstOf(const std::string& price, bool word) {
    if (word || price.empty()) return price;
    // The tail begins at the first character that is neither digit nor point. Its own digits widen
    // too: 1.5e12 becomes 8.88e12, then 8.88e88.
    const std::size_t unit = price.find_first_not_of("0123456789.");
    if (unit == price.npos) return "888";
    std::string worst = "8.88" + price.substr(unit);
    for (char& c : worst) if (c >= '0' && c <= '9') c = '8';
    return worst;
}

// Without a roll, the counter jumps only if it isn't already heading for this value. A refresh
// that brings the same number therefore doesn't cut short a roll begun by an earlier one.
void SetCounter(CounterText& counter, double value, bool roll) {
    if (roll) counter.Set(value);
    else if (!counter.Known() || counter.Target() != value) counter.Jump(value);
}

} // namespace

// --- Building ---

PurchaseRow* PurchaseRow::Build(Node* parent, const CutleryDef* def, Track track, bool unlockProduct) {
    // The name reads def unless the row unlocks a product, and BuildIcon reads it for
    // Track::Count, so def may be null only for an unlock row on another track. The fields must be
    // set before BuildParts, which chooses the layout by them.
    Node* node = Node::CreateRect(unlockProduct ? "row.unlock" : "row." + fmt::format("{}.{}", def->id, Enum::Name(track)), parent);
    auto* row = node->Add<PurchaseRow>();
    row->def = def;
    row->track = track;
    row->unlockProduct = unlockProduct;
    row->BuildParts();
    return row;
}

// What comes later lies above.
void PurchaseRow::BuildParts() {
    // A count row keeps the corner free for the auto-buy switch: 9 + 30 + 6 = 45 units. Its title
    // starts right of the icon, at 9 + 54 + 9 = 72; on other tracks it starts at 9.
    countRight = ShopCountRow() ? Pad + AutoToggleSize + Gap : Pad;
    titleLeft = track == Track::Count ? Pad + IconBox + Pad : Pad;

    auto* element = GetNode().Add<LayoutElement>();
    element->preferredHeight = element->minHeight = Height;
    element->flexibleWidth = 1;
    BuildButton();
    BuildSweep();
    BuildProgress();
    if (track == Track::Count) BuildIcon();
    BuildTitleLine();
    BuildPriceLine();
    BuildAutoBuy();
    // Has to come last, because it gathers the graphics that exist by now.
    CollectMotion();
}

void PurchaseRow::BuildButton() {
    background = GetNode().Add<Image>();
    UiSprites::Paint(background, UiSprites::SkinPanelInset(), PixelSprites::Inset(), BgNormal);
    button = GetNode().Add<Button>();
    button->target = background;
    button->tinted = true;
    button->tints = Tints;
    button->OnClick.Add(this, [this] { OnClicked(this); });  // however slow the press was: a row explains nothing under a finger
    // Starts fully transparent; ApplyOverlay gives it the hover glow and the purchase flash. Built
    // before the texts, it lights the panel without covering them.
    hover = UiKit::MakeImage(&GetNode(), "Hover", nullptr, Color::White().WithAlpha(0));
    hover->GetNode().Stretch(Border, Border, Border, Border);
}

void PurchaseRow::BuildProgress() {
    // Has no width until ShowProgress gives it one.
    progress = UiKit::MakeImage(&GetNode(), "Progress", nullptr, ProgressInk);
    UiKit::Hang(progress->GetNode(), {0, 0}, {Border, 0}, {0, UiMotion::Texel});
}

// What it is, and how many there are.
void PurchaseRow::BuildTitleLine() {
    const TextRole fine = UiFonts::Fine();
    titleText = MakeText("Title", TextRole::Label, TextAnchor::UpperLeft, TitleColor);
    // Only a starting place: FitTitle moves the right edge once the width of the row and of the
    // count are known.
    Place(titleText->GetNode(), titleLeft, countRight + CountWidth + Gap, TitleTop(TextRole::Label), UiFonts::LineHeight(TextRole::Label));
    countText = MakeText("Count", fine, TextAnchor::UpperRight, Dim);
    PlaceRight(countText->GetNode(), countRight, TitleTop(fine), CountWidth, UiFonts::LineHeight(fine));
    countCounter = countText->GetNode().Add<CounterText>();
}

// What it gives, and what it costs: coin, price, and for how many.
void PurchaseRow::BuildPriceLine() {
    const TextRole fine = UiFonts::Fine();
    valueText = MakeText("Value", fine, TextAnchor::UpperLeft, Dim);
    valueText->SetWrap(true);
    valueText->SetCut(true);
    // The extra 12 units are also in SetSideRole, which sets this height again for another letter
    // size; the two must agree.
    Place(valueText->GetNode(), titleLeft, Pad, Line2Top(fine), UiFonts::LineHeight(fine) + 12);
    priceText = MakeText("Price", TextRole::Small, TextAnchor::UpperRight, Gold);
    PlaceRight(priceText->GetNode(), Pad, Line2Top(TextRole::Small), 180, UiFonts::LineHeight(TextRole::Small));
    priceCounter = priceText->GetNode().Add<CounterText>();
    // A rolling price changes its width as it is written, so coin, number and value are placed
    // anew after each writing.
    priceCounter->Written.Add(this, &PurchaseRow::PlacePriceGroup);

    Sprite* skinCoin = UiSprites::SkinCoin();
    coin = UiKit::MakeImage(&GetNode(), "Coin", skinCoin ? skinCoin : PixelSprites::Dot(), skinCoin ? Color::White() : CoinInk);
    // The plain dot is drawn smaller than the skin's coin: 30 - 2 * 3 = 24 units. PlacePriceGroup
    // uses the same inset when it moves the coin, so change both together.
    const float inset = skinCoin ? 0 : 3;
    PlaceRight(coin->GetNode(), Pad, CoinTop + inset, Coin - 2 * inset, Coin - 2 * inset);
    multText = MakeText("Mult", fine, TextAnchor::UpperRight, Dim);
    PlaceRight(multText->GetNode(), Pad, Line2Top(fine), 90, UiFonts::LineHeight(fine));
    multText->GetNode().SetActive(false);
}

void PurchaseRow::BuildAutoBuy() {
    // Asks for the opposite of the last record's state. The switch isn't repainted here; that
    // waits for a record with the new state.
    const AutoToggle toggle = BuildAutoToggle(&GetNode(), [this] { OnAutoBuyToggled(this, !cached.autoOn); });
    autoButton = toggle.button;
    autoImage = toggle.image;
    autoText = toggle.text;
    PlaceRight(autoImage->GetNode(), Pad, Gap, AutoToggleSize, AutoToggleSize);
    // On phones a finger finds it up to the row's corner. The line below is the price, which buys.
    if (Platform::IsMobile()) autoImage->hitPadding = {-AutoPressLeft(), Gap + AutoToggleSize - CoinTop, -Pad, -Gap};
    autoImage->GetNode().SetActive(false);
}

void PurchaseRow::BuildIcon() {
    Node* box = Node::CreateRect("Icon", &GetNode());
    UiKit::Hang(*box, {0, 1}, {Pad, -12}, {IconBox, IconBox});
    PixelIcon::Head(box, def->icon ? def->icon.Get() : def->sprite.Get(), UiMotion::Texel);
}

void PurchaseRow::BuildSweep() {
    const auto band = [&](const char* name, Color ink) {
        Image* image = UiKit::MakeImage(&GetNode(), name, PixelSprites::Solid(), ink);
        // Both anchors lie on the left edge, so the two offsets that PlaceBand sets are distances
        // from there, while the height follows the row.
        image->GetNode().SetAnchors({0, 0}, {0, 1});
        image->GetNode().SetPivot({0, 0.5f});
        image->GetNode().SetActive(false);
        return image;
    };
    sweep = band("Sweep", SweepInk);
    sweepTrail = band("SweepTrail", SweepTrailInk);
}

Label* PurchaseRow::MakeText(std::string name, TextRole role, TextAnchor anchor, Color color) {
    Label* text = UiKit::MakeText(&GetNode(), {}, role, anchor, color);
    text->GetNode().name = std::move(name);
    return text;
}

PurchaseRow::AutoToggle PurchaseRow::BuildAutoToggle(Node* parent, std::function<void()> onClick) {
    Node* node = Node::CreateRect("AutoToggle", parent);
    auto* image = node->Add<Image>();
    image->SetSprite(PixelSprites::Plate());
    image->SetType(Image::Type::Sliced);
    image->SetColor(AutoOff);
    auto* button = node->Add<Button>();
    button->target = image;
    button->tinted = true;
    UiKit::OnSwitch(button, std::move(onClick));
    Label* text = UiKit::MakeText(node, "A", TextRole::Caption, TextAnchor::MiddleCenter, AutoTextOff);
    UiFonts::ApplyFor(text, TextRole::Caption, "en");  // whose letter fits the plate
    text->GetNode().name = "A";
    text->GetNode().Stretch(UiMotion::Texel);
    text->GetNode().SetAnchoredPosition({0, -UiMotion::Texel});  // its tip would melt into the dark rim
    PressFeel::Attach(node);
    return {button, image, text};
}

float PurchaseRow::AutoPressLeft() {
    constexpr float Most = 120, FingerMm = 8;
    // The reach is 8 mm of finger, at most 120 units, less what the margin and the switch already
    // cover. If 8 mm are 100 units, 100 - 9 - 30 = 61 remain; the result is never negative and
    // never above 81.
    return std::max(0.f, std::min(Most, UiScale::MmCanvas(FingerMm)) - Pad - AutoToggleSize);
}

void PurchaseRow::PaintAutoToggle(Image* image, Label* text, bool on) {
    image->SetColor(on ? AutoOn : AutoOff);
    text->SetColor(on ? AutoTextOn : AutoTextOff);
    // The border is made the first time the switch is on, then kept and merely stopped when it
    // goes off.
    auto* border = image->GetNode().InChildren<RunningBorder>(true);
    if (!border && on) border = RunningBorder::Attach(&image->GetNode());
    if (border) border->Running = on;
}

Node* PurchaseRow::AutoToggleRect() const { return autoImage && autoImage->GetNode().Active() ? &autoImage->GetNode() : nullptr; }

// --- What a record changes ---

void PurchaseRow::Refresh(const RowView& v) {
    // Numbers roll only if ArmRoll asked for it, there is an earlier record to roll from, and the
    // row was already showing. The request is used up by this refresh even when nothing rolls.
    const bool roll = rollNext && cachedInit && !justShown;
    rollNext = justShown = false;
    if (!cachedInit || v.title != cached.title) {
        titleText->SetText(v.title);
        FitTitle();
    }
    ShowCount(v, roll);
    if (!cachedInit || v.value != cached.value) {
        valueText->SetText(v.value);
        // Only another length calls for a new fit: FitLine2 measures digits as eights, so 15% and
        // 27% need the same room.
        if (!cachedInit || v.value.size() != cached.value.size()) line2Dirty = true;
    }
    // The displayed text is compared, not priceValue: an amount that still reads the same needs no
    // writing.
    const bool samePrice = cachedInit && v.price == cached.price && v.priceIsWord == cached.priceIsWord && v.buyCount == cached.buyCount
        && v.alwaysMult == cached.alwaysMult;
    if (!samePrice) ShowPrice(v, roll);
    if (line2Dirty) FitLine2();
    if (!samePrice || v.maxed != cached.maxed || v.affordable != cached.affordable) PaintState(v);
    NoteBuyable(v);
    ShowAuto(v);
    // Not earlier, since the calls above compare with the old record; not later, since
    // ShowProgress reads the new one.
    cached = v;
    cachedInit = true;
    ShowProgress();
}

void PurchaseRow::ShowProgress() {
    // A row 306 wide has 300 between its borders, so a share of 0.25 asks for 75 before snapping.
    // A maxed row shows no bar.
    const float share = cached.maxed ? 0 : Clamp01(cached.progress), room = std::max(0.f, GetNode().Size().x - 2 * Border);
    const float width = UiMotion::SnapDown(room * share);
    if (std::abs(progress->GetNode().SizeDelta().x - width) > 0.5f) progress->GetNode().SetSizeDelta({width, UiMotion::Texel});
}

void PurchaseRow::ShowCount(const RowView& v, bool roll) {
    Node& node = countText->GetNode();
    if (node.ActiveSelf() != v.counted) node.SetActive(v.counted);
    if (!v.counted) return;
    countCounter->SetPrefix(v.countPrefix);
    countCounter->SetSuffix(capShown ? v.countSuffix : "");
    SetCounter(*countCounter, double(v.countValue), roll);
    // Room for at least two digits, so that going from 9 to 10 shifts nothing. A count of 7 with
    // the suffix "/100" is measured as "88/888".
    const int digits = std::max(2, Digits(v.countValue));
    if (cachedInit && digits == countWorstDigits && v.countPrefix == cached.countPrefix && v.countSuffix == cached.countSuffix) return;
    countWorstDigits = digits;
    countWorst = Eights(v.countPrefix + std::string(std::size_t(digits), '8') + v.countSuffix);
    // FitTitle may call ShowCap, which takes the suffix from cached, so the new one must be there
    // first.
    cached.countSuffix = v.countSuffix;
    FitTitle();
}

void PurchaseRow::ShowPrice(const RowView& v, bool roll) {
    std::string worst = WorstOf(v.price, v.priceIsWord);
    if (worst != priceWorst) {
        priceWorst = std::move(worst);
        line2Dirty = true;
    }
    // The "×" number needs a new fit when it appears, vanishes or gains a digit: 1 to 10 does, 10
    // to 25 doesn't.
    if (!cachedInit || (v.buyCount < 2) != (cached.buyCount < 2) || v.alwaysMult != cached.alwaysMult || Digits(v.buyCount) != Digits(cached.buyCount)) {
        line2Dirty = true;
    }

    // Stored ahead of the rest because PlacePriceGroup reads them from cached, and the counter's
    // Written event can call it while the price is being set below.
    cached.priceIsWord = v.priceIsWord;
    cached.buyCount = v.buyCount;
    cached.alwaysMult = v.alwaysMult;
    if (v.priceIsWord) {
        // Switched off so that the counter doesn't write its number over the word.
        if (priceCounter->EnabledSelf()) priceCounter->SetEnabled(false);
        priceText->SetText(v.price);
    } else if (priceCounter->EnabledSelf()) {
        SetCounter(*priceCounter, v.priceValue, roll);
    } else {
        priceCounter->SetEnabled(true);
        // Jumps even when a roll was asked for: the counter's last number dates from before the
        // word.
        priceCounter->Jump(v.priceValue);
    }
    PlacePriceGroup();
}

void PurchaseRow::PaintState(const RowView& v) {
    priceText->SetColor(v.maxed || v.priceIsWord ? Dim : v.affordable ? Gold : Unaffordable);
    titleText->SetColor(v.maxed ? Dim : TitleColor);
    // A skin has its own colours and is only tinted; the plain panel takes its colour from here.
    if (UiSprites::SkinPanelInset()) background->SetColor(v.maxed ? SkinMaxed : SkinNormal);
    else background->SetColor(v.maxed ? BgMaxed : BgNormal);
    button->SetInteractable(v.affordable && !v.maxed);
    // The hover glow and shift depend on whether the button is interactable, which may just have
    // changed.
    Retarget();
}

// A row that comes into reach after a while lights up.
void PurchaseRow::NoteBuyable(const RowView& v) {
    const double now = Time::Real();
    const bool buyable = v.affordable && !v.maxed, was = cachedInit && cached.affordable && !cached.maxed;
    if (!buyable) {
        // Keeps the moment when the row went out of reach; later refreshes don't move it. Out of
        // reach at 10.0 and affordable at 10.6, it has waited 0.6 seconds, enough for the sweep if
        // it has also been shown for half a second.
        if (was || !unaffordableSince) unaffordableSince = now;
        return;
    }
    const bool waited = unaffordableSince && now - *unaffordableSince >= SweepSettle && now - shownAt >= SweepSettle;
    if (!was && cachedInit && waited && !v.autoOn && !UiMotion::Off()) StartSweep();
    unaffordableSince.reset();
}

void PurchaseRow::ShowAuto(const RowView& v) {
    Node& node = autoImage->GetNode();
    if (node.ActiveSelf() != v.autoVisible) {
        node.SetActive(v.autoVisible);
        // The title may use the switch's place while that is hidden, so the row is fitted again in
        // Update.
        if (ShopCountRow()) fitDirty = true;
    }
    if (v.autoVisible && (!cachedInit || v.autoOn != cached.autoOn)) PaintAutoToggle(autoImage, autoText, v.autoOn);
}

} // namespace Marrowvane
