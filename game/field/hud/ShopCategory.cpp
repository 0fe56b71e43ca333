/*
 * Builds and drives a foldable section of the shop: a header with its switch, and a body that is
 * switched on and off separately. Build creates both hidden; after that the Show methods receive
 * the current state, compare it with what is displayed and skip work that changes nothing. Whether
 * the section is folded follows from the stored choice together with buysAlone, which ShowAuto
 * sets, so a Show or ShowBadge called before ShowAuto still works with the earlier value. Texts
 * are fitted later, in Update, because their room depends on widths the layout must set first.
 */
#include "hud/ShopCategory.h"

#include "engine/canvas/Controls.h"
#include "engine/canvas/Layout.h"
#include "engine/core/Preferences.h"
#include "hud/PurchaseRow.h"
#include "hud/PurchaseRowLayout.h"
#include "hud/RightPanelController.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiSprites.h"
#include "platform/Platform.h"
#include "run/CutleryTable.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {

constexpr float HeaderHeight = 45, MobileHeaderHeight = 75, FullHeight = 42, LockLeft = 48, LockHeadTop = 6, LockHeadBaseline = 33, LockNeedTop = 33, BadgeRight = 45;
constexpr Color HeaderDark{0.2f, 0.23f, 0.25f}, Cream{1, 0.92f, 0.75f}, BadgeFill{0.5f, 0.85f, 0.45f}, BadgeInk{0.07f, 0.1f, 0.06f},
    LockedBg{0.09f, 0.1f, 0.11f}, LockedSkin{0.42f, 0.42f, 0.42f}, LockedInk{0.62f, 0.62f, 0.6f, 0.75f}, DimText{0.62f, 0.64f, 0.62f};

// The choice is stored under the def's id, so a changed id loses sight of what was stored before.
std::string CollapseKey(const CutleryDef& def) { return "rightpanel.collapsed." + def.id; }

} // namespace

ShopCategory* ShopCategory::Build(Node* page, const CutleryDef* def) {
    auto* category = Node::CreateRect("cat." + def->id, page)->Add<ShopCategory>();
    category->def = def;
    // The enum's order is the stored format: 0 Free, 1 Closed, 2 Open. A stored number outside it
    // is clamped before the cast, so 7 becomes Open.
    category->fold = Fold(Clamp(Preferences::GetInt(CollapseKey(*def)), 0, int(Fold::Open)));
    category->BuildHeader();
    category->body = RightPanelController::MakeContent("body." + def->id, page);
    // Gives the arrow its first sprite and size. As badgeShown starts at -1, the zero also counts
    // as a change and is recorded.
    category->ShowBadge(0);
    category->GetNode().SetActive(false);
    category->body->SetActive(false);
    return category;
}

void ShopCategory::BuildHeader() {
    const bool mobile = Platform::IsMobile();
    // On phones this is (75 - 45) / 2 = 15, added to the top of the title, the switch and the
    // badge alike.
    const float inset = mobile ? (MobileHeaderHeight - HeaderHeight) / 2 : 0;  // centres the contents
    Node* node = &GetNode();
    auto* element = node->Add<LayoutElement>();
    element->minHeight = element->preferredHeight = mobile ? MobileHeaderHeight : HeaderHeight;
    element->flexibleWidth = 1;
    Image* image = UiKit::MakePlate(node, "Plate", nullptr, {});
    image->takesPointers = true;
    image->GetNode().Stretch(0, -UiMotion::Texel, 0, 0);  // letters that hang low end above its rim
    UiSprites::Paint(image, UiSprites::SkinHeading(), PixelSprites::PlateFlat(), HeaderDark);
    if (mobile) image->hitPadding = {0, 0, 0, -3};
    auto* button = node->Add<Button>();
    button->target = image;
    button->tinted = true;
    UiKit::OnSwitch(button, [this] {
        // A click stores Open or Closed, not Free, so from then on buysAlone has no say until
        // Unfold. The choice is stored before OnFolded, so listeners already read the new state;
        // the body and the arrow change only with the next Show and ShowBadge.
        Choose(Collapsed() ? Fold::Open : Fold::Closed);
        OnFolded();
    });

    arrow = UiKit::MakeImage(node, "Arrow", nullptr, Cream);
    arrow->GetNode().SetAnchor({0, 0.5f});
    arrow->GetNode().SetAnchoredPosition({22.5f, 0});
    title = UiKit::MakeText(node, def->Name(), TextRole::Heading, TextAnchor::UpperLeft, Cream);
    title->GetNode().SetAnchors({0, 1}, {1, 1});
    title->GetNode().SetPivot({0, 1});
    title->GetNode().SetOffsetMin({42, -inset - UiFonts::LineHeight(TextRole::Heading)});
    title->GetNode().SetOffsetMax({0, -inset});
    // Kept so that FitTitle can change to a smaller role while the letters stay on the same line.
    titleBaseline = inset + UiFonts::Baseline(TextRole::Heading);
    BuildAutoToggle(inset);
    BuildBadge(inset);
    node->Add<PopIn>();
    PressFeel::Attach(node);
}

void ShopCategory::BuildAutoToggle(float inset) {
    const PurchaseRow::AutoToggle toggle = PurchaseRow::BuildAutoToggle(&GetNode(), [this] { OnAutoClicked(); });
    autoImage = toggle.image;
    autoText = toggle.text;
    RowLayout::PlaceRight(autoImage->GetNode(), PurchaseRow::Pad, 6 + inset, PurchaseRow::AutoToggleSize, PurchaseRow::AutoToggleSize);
    if (Platform::IsMobile()) autoImage->hitPadding = {-PurchaseRow::AutoPressLeft(), -27, -PurchaseRow::Pad, -24};
    autoImage->GetNode().SetActive(false);
}

void ShopCategory::BuildBadge(float inset) {
    Image* pill = UiKit::MakeImage(&GetNode(), "Badge", PixelSprites::Pill(), BadgeFill);
    pill->SetType(Image::Type::Sliced);
    badge = &pill->GetNode();
    RowLayout::PlaceRight(*badge, BadgeRight, 3 + inset, 48, 36);
    badgeText = UiKit::MakeText(badge, {}, TextRole::Caption, TextAnchor::MiddleCenter, BadgeInk);
    UiFonts::ApplyFor(badgeText, TextRole::Caption, "en");  // whose digits leave the rim free
    badgeText->GetNode().name = "Count";
    badgeText->GetNode().Stretch(0, -UiMotion::Texel, 0, UiMotion::Texel);  // they stand high in their line
    badge->SetActive(false);
}

void ShopCategory::Choose(Fold choice) {
    fold = choice;
    Preferences::SetInt(CollapseKey(*def), int(choice));
}

void ShopCategory::Unfold() {
    // An Open choice is left as it is. Free doesn't guarantee an open body: with buysAlone set,
    // the section stays folded.
    if (fold == Fold::Closed) Choose(Fold::Free);
}

bool ShopCategory::NoteVisible(bool visible) { return std::exchange(wasVisible, visible); }

void ShopCategory::Show(bool visible, bool animate) {
    if (GetNode().ActiveSelf() != visible) {
        GetNode().SetActive(visible);
        // Plays only on the change from hidden to visible, not on each call with visible set.
        if (visible && animate) Get<PopIn>()->Play();
    }
    // The body needs its own switch, because hiding the header node doesn't hide it.
    const bool open = visible && !Collapsed();
    if (body->ActiveSelf() != open) body->SetActive(open);
}

void ShopCategory::ShowAuto(bool shown, bool on) {
    // Set ahead of the early return below, since folding depends on it even where the switch isn't
    // shown.
    buysAlone = on && Platform::IsMobile();
    if (autoImage->GetNode().ActiveSelf() != shown) autoImage->GetNode().SetActive(shown);
    // A hidden switch isn't repainted and autoShown keeps the last painted state, so a change made
    // meanwhile is caught when it is shown again. The initial -1 matches neither state, which
    // forces the first painting.
    if (!shown || autoShown == int(on)) return;
    autoShown = int(on);
    PurchaseRow::PaintAutoToggle(autoImage, autoText, on);
}

void ShopCategory::ShowBadge(int affordable) {
    // The arrow is handled before the count is compared, as folding can change while the count
    // stays at 0.
    Sprite* sprite = Collapsed() ? PixelSprites::ArrowRight() : PixelSprites::ArrowDown();
    if (arrow->GetSprite() != sprite) {
        arrow->SetSprite(sprite);
        arrow->GetNode().SetSizeDelta(sprite->PixelRect().Size() * UiMotion::Texel);
    }
    // An open section counts as 0, which hides the badge. When folded, 130 affordable upgrades
    // show as 99, so the text never exceeds two digits.
    const int count = Collapsed() ? std::min(affordable, 99) : 0;
    if (count == badgeShown) return;
    badgeShown = count;
    badge->SetActive(count > 0);
    // Showing, hiding or widening the badge changes the room for the title, so it has to be fitted
    // again.
    titleUnfit = true;
    if (count < 1) return;
    badgeText->SetText(std::to_string(count));
    badge->SetSizeDelta({count < 10 ? 48.f : 75.f, badge->SizeDelta().y});
}

// --- The locked row ---

void ShopCategory::BuildLock() {
    // Made at the first ShowLock, even if that call has nothing to show. As a child of the body it
    // folds away with the rows.
    lockRow = Node::CreateRect("locked", body);
    auto* element = lockRow->Add<LayoutElement>();
    element->minHeight = element->preferredHeight = PurchaseRow::Height;
    element->flexibleWidth = 1;
    auto* image = lockRow->Add<Image>();
    UiSprites::Paint(image, UiSprites::SkinPanelInset(), PixelSprites::Inset(), LockedBg);
    if (UiSprites::SkinPanelInset()) image->SetColor(LockedSkin);
    image->takesPointers = false;

    Image* dashed = UiKit::MakeImage(lockRow, "Dashed", PixelSprites::SocketDashed(), LockedInk);
    dashed->SetType(Image::Type::Tiled);
    dashed->SetHollow(true);
    dashed->GetNode().Stretch();
    Image* padlock = UiKit::MakeImage(lockRow, "Lock", PixelSprites::Lock(), LockedInk);
    UiKit::Hang(padlock->GetNode(), {0, 0.5f}, {12, 0}, PixelSprites::Lock()->PixelRect().Size() * UiMotion::Texel);
    // Normally the top is 6. A font whose baseline lies 30 below its top gets min(6, 33 - 30) = 3,
    // so the letters never stand lower than 33.
    LockText("Head", UiFonts::Fine(), std::min(LockHeadTop, LockHeadBaseline - UiFonts::Baseline(UiFonts::Fine())),
             DimText)->SetText(Loc::T("shop.lock.title"));
    lockText = LockText("Need", TextRole::Label, LockNeedTop, Cream);
}

Label* ShopCategory::LockText(std::string name, TextRole role, float top, Color color) {
    Label* text = UiKit::MakeText(lockRow, {}, role, TextAnchor::UpperLeft, color);
    Node& node = text->GetNode();
    node.name = std::move(name);
    node.SetAnchors({0, 1}, {1, 1});
    node.SetPivot({0, 1});
    node.SetOffsetMin({LockLeft, -top - UiFonts::LineHeight(role)});
    node.SetOffsetMax({-9, -top});
    return text;
}

void ShopCategory::ShowLock(const std::string& requirement) {
    if (!lockRow) BuildLock();
    const bool shown = !requirement.empty();
    if (lockRow->ActiveSelf() != shown) lockRow->SetActive(shown);
    // lockShown isn't cleared when the row hides, so the same requirement coming back needs
    // neither new text nor new fitting.
    if (!shown || requirement == lockShown) return;
    lockShown = requirement;
    lockText->SetText(requirement);
    lockUnfit = true;
}

// Says in one line that nothing is left to buy.
void ShopCategory::ShowFull(bool full) {
    if (!fullRow) {
        // The row is created at the first need, so a section that was never full doesn't carry
        // one.
        if (!full) return;
        fullRow = Node::CreateRect("full", body);
        auto* element = fullRow->Add<LayoutElement>();
        element->minHeight = element->preferredHeight = FullHeight;
        element->flexibleWidth = 1;
        UiSprites::Paint(fullRow->Add<Image>(), UiSprites::SkinPanelInset(), PixelSprites::Inset(), LockedBg);
        fullRow->Get<Image>()->takesPointers = false;
        Label* word = UiKit::MakeText(fullRow, "MAX", TextRole::Small, TextAnchor::MiddleRight, DimText);
        word->GetNode().Stretch(0, 0, PurchaseRow::Pad, 0);
    }
    if (fullRow->ActiveSelf() != full) fullRow->SetActive(full);
}

// Once the layout has told its width.
void ShopCategory::Update() {
    // While the row is inactive the flag stays set, and the fitting waits until it can be seen.
    if (lockUnfit && lockRow->Active()) FitLock();
    if (titleUnfit) FitTitle();
}

// A long name becomes smaller, so that the switch and the count beside it stay free.
void ShopCategory::FitTitle() {
    // A visible badge takes 45 + 48 = 93 from the right, or 45 + 75 = 120 with two digits.
    // Otherwise only the switch and its padding are kept free, whether or not the switch is shown.
    const float width = GetNode().Size().x, taken = badge->ActiveSelf() ? BadgeRight + badge->SizeDelta().x : PurchaseRow::Pad + PurchaseRow::AutoToggleSize;
    // Without a width the layout hasn't run yet. Returning before the flag is cleared makes Update
    // try again in the next frame.
    if (width <= 0) return;
    titleUnfit = false;
    const float room = width - title->GetNode().OffsetMin().x - taken - PurchaseRow::Gap;
    // The roles are listed in the order of preference, the heading first, and all are set on the
    // baseline that BuildHeader recorded.
    RowLayout::FitOnBaseline(*title, room, titleBaseline, {TextRole::Heading, TextRole::Label, UiFonts::Fine(), TextRole::Caption});
}

void ShopCategory::FitLock() {
    const float room = lockText->GetNode().Size().x;
    if (room <= 0) return;
    lockUnfit = false;
    // The baseline is that of the Label role the text was built with, so a smaller role doesn't
    // shift the line.
    RowLayout::FitOnBaseline(*lockText, room, LockNeedTop + UiFonts::Baseline(TextRole::Label), {TextRole::Label, TextRole::Small, UiFonts::Fine()});
}

} // namespace Marrowvane
