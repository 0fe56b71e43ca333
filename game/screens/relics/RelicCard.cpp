/*
 * Draws a relic's card from what its window tells it, and plays the celebration of a fresh win.
 * The setters store values and switch child nodes at once, while changes to the frame mark it
 * dirty; Update then composes the frame in a texel grid and uploads it. During a celebration
 * SetAcquire has to be called again with a growing age, as flash, bump, tag and number are worked
 * out from that age alone. ClearAcquire ends it and hands the chips back to SetStack and
 * SetUnseen. The burst lies on a layer given by the window, so the card moves it along and
 * destroys it itself.
 */
#include "relics/RelicCard.h"

#include "engine/core/Ease.h"
#include "engine/picture/Texture.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "relics/RelicBurst.h"
#include "relics/RelicFrame.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr double FrameStep = 1 / 30.;
constexpr Color32 ChipFill{18, 13, 15}, ChipInk{244, 236, 220}, MaxEdge{163, 122, 28}, MaxInk{255, 209, 77};
constexpr Color32 TagFill{255, 89, 64}, TagEdge{122, 26, 16}, TagInk{255, 246, 230}, SelectInk{255, 247, 217};
constexpr Color FadedInk{0.66f, 0.61f, 0.55f};

// The celebration, in seconds since the relic appeared.
constexpr float FlashSeconds = 0.1f, BumpSeconds = 0.14f, DropSeconds = 0.6f, CountAt = 0.1f, PlusSeconds = 0.42f, PlusFadesAt = 0.28f, PlusStep = 0.07f;

bool Calm() { return UiMotion::Reduced() || GameSettings::ReduceFlashing(); }
// A single copy gives no text, and with that no chip.
std::string Times(int count) { return count > 1 ? "×" + Text::Number(count) : ""; }

} // namespace

// --- Chips ---

Sprite* RelicChip::EdgeSprite() {
    // White, so that the image's colour tints it. The borders of one pixel keep the clear corners
    // their size while the rest stretches.
    constexpr Color32 o{0, 0, 0, 0}, x{255, 255, 255}, pixels[] = {o, x, o, x, x, x, o, x, o};
    // Baked at the first call and shared by all chips.
    static Ref<Sprite> kept;
    if (!kept) kept = PixelSprites::Bake(pixels, 3, 3, {1, 1, 1, 1});
    return kept;
}

void RelicChip::Build(Node* parent, std::string name, Vec2 corner, Color fill, Color ink) {
    edge = UiKit::MakePlate(parent, std::move(name), EdgeSprite(), Color::White());
    root = &edge->GetNode();
    UiKit::Hang(*root, corner, {}, {Height, Height});
    UiKit::MakeImage(root, "Fill", nullptr, fill)->GetNode().Stretch(3, 3, 3, 3);
    label = UiKit::MakeText(root, "", TextRole::Caption, TextAnchor::MiddleCenter, ink);
    label->GetNode().Stretch();
    // The height of a line: font pixels times the size of one.
    const int letters = (UiFonts::Ascent(TextRole::Caption) + UiFonts::Descent(TextRole::Caption)) * UiFonts::PixelOf(TextRole::Caption);
    // Some scripts have no small ones.
    if (float(letters) > Height) label->SetSize(UiFonts::Readable(Loc::Lang()) ? Height - UiMotion::Texel : 2 * float(UiFonts::Em(TextRole::Caption)));
    root->SetActive(false);
}

void RelicChip::Write(std::string_view text) {
    root->SetActive(!text.empty());
    // The same text again needs no measuring; the size from last time still fits.
    if (text.empty() || label->GetText() == text) return;
    label->SetText(text);
    // At least as wide as high, so a short text stands in a square; a longer one gets 12 units of
    // room in all.
    root->SetSizeDelta({std::max(Height, UiMotion::SnapUp(label->PreferredWidth() + 12)), Height});
}

void RelicChip::Paint(Color edgeColor, Color ink) {
    edge->SetColor(edgeColor);
    label->SetColor(ink);
}

// --- Building ---

RelicCard* RelicCard::Create(Node* parent, std::string name, int texels, int iconScale) {
    auto* card = Node::CreateRect(std::move(name), parent)->Add<RelicCard>();
    // Must be set before Build, which sizes the card and its texture by it.
    card->texels = std::max(MinTexels, texels);
    card->Build(iconScale);
    return card;
}

void RelicCard::Build(int scale) {
    GetNode().Add<Image>()->SetColor(Color::Clear());  // takes the pointers
    // All that the bump moves hangs on the body. The card's own node stays where the window put
    // it, and so does the bracket.
    body = Node::CreateRect("Body", &GetNode());
    body->Stretch();
    frame = body->Add<RawImage>();
    frame->takesPointers = false;
    icon = UiKit::MakeImage(body, "Icon", nullptr, Color::White());
    icon->SetKeepAspect(true);

    stack.Build(body, "Stack", {1, 0}, ChipFill, ChipInk);
    stack.MoveTo({3, 0});
    tag.Build(body, "New", {0, 1}, TagFill, TagInk);
    tag.Write(Loc::T("relic.card.new"));
    tag.Paint(TagEdge, TagInk);
    // Write has just switched the tag on.
    tag.Show(false);
    plusOne = UiKit::MakeText(body, "+1", TextRole::Small, TextAnchor::MiddleCenter, TagInk);
    plusOne->GetNode().SetSizeDelta({60, 36});
    UiFonts::Outline(plusOne, ChipFill, TextRole::Small);
    plusOne->SetEnabled(false);

    bracket = UiKit::MakePlate(&GetNode(), "Select", PixelSprites::Bracket(), SelectInk);
    bracket->SetHollow(true);
    bracket->GetNode().Stretch();
    bracket->SetEnabled(false);
    ApplySize(scale);
}

void RelicCard::Resize(int newTexels, int newScale) {
    newTexels = std::max(MinTexels, newTexels);
    if (newTexels == texels && newScale == iconScale) return;
    texels = newTexels;
    ApplySize(newScale);
}

// On phones and tablets it covers whole pixels of the screen, as the frame's do: the nearest size that the card has room for.
float RelicCard::IconTexel() const {
    // `wanted` is how many screen pixels one of the icon's 32 pixels would cover.
    const float pixels = UiScale::ScreenPerCanvas() * WindowScale, wanted = float(iconScale) * pixels;
    if (!UiScale::Active() || pixels <= 0) return float(iconScale);
    const float nearest = std::max(1.f, Round(wanted)) / pixels, most = float(texels) * UiMotion::Texel / 32;
    // With scale 2 and 1.3 pixels to a unit, 2.6 are wanted and 3 are nearest, which makes 2.31
    // units. If the card has room for 2.2 only, it takes 2 pixels, or 1.54 units. It doesn't go
    // below one pixel.
    return nearest <= most ? nearest : std::max(1.f, std::floor(wanted)) / pixels;
}

void RelicCard::FitIcon() { icon->GetNode().SetSizeDelta(Vec2{32, 32} * IconTexel()); }

void RelicCard::ApplySize(int scale) {
    iconScale = scale;
    FitIcon();
    dirty = true;
    // Only the icon's scale changed; the texture still fits.
    if (picture && picture->Width() == texels) return;
    GetNode().SetSizeDelta(Vec2{1, 1} * (float(texels) * UiMotion::Texel));
    picture = Texture::Create(texels, texels);
    picture->name = "RelicCardFrame";
    frame->SetTexture(picture);
}

void RelicCard::Destroyed() {
    picture.Reset();
    // It hangs on another layer and would outlive the card.
    if (burst) Destroy(&burst->GetNode());
}

// --- What it shows ---

void RelicCard::Show(RelicRarity newRarity, bool has, Sprite* sprite, int newSeed) {
    newRarity = Clamp(newRarity, RelicRarity::Common, RelicRarity::Mythic);
    // Compared before the fields are overwritten; the frame depends on these three, and not on the
    // icon.
    if (rarity != newRarity || owned != has || seed != newSeed) dirty = true;
    rarity = newRarity;
    owned = has;
    seed = newSeed;
    icon->SetSprite(sprite);
    icon->SetEnabled(sprite != nullptr);
    icon->SetColor(Color::White().WithAlpha(has ? 1 : 0.5f));
}

void RelicCard::SetStack(int count, bool isCapped) {
    stacks = count;
    capped = isCapped;
    // During the celebration CountUp writes the chip, and a call from here would give away the new
    // number too early.
    if (!acquiring) WriteStack(owned ? count : 0, owned && capped);
}

void RelicCard::WriteStack(int count, bool full) {
    stack.Write(full ? Loc::T("relic.card.max") : Times(count));
    stack.Paint(full ? MaxEdge : owned ? RelicFrame::Ramp(rarity, 1) : RelicFrame::Off(2), full ? MaxInk : ChipInk);
}

void RelicCard::SetUnseen(bool value) {
    unseen = value;
    if (!acquiring) tag.Show(unseen && owned);
}

void RelicCard::SetSelected(bool value) {
    selected = value;
    bracket->SetEnabled(value);
}

// --- Every frame ---

void RelicCard::Update() {
    const bool animated = owned && rarity >= RelicRarity::Rare && !Calm();
    // `composedFlash` is asked too, because after the flash has gone back to 0 the frame must be
    // painted once more without it.
    if (!dirty && !animated && flash == 0 && composedFlash == 0 && !selected && !(owned && unseen)) return;
    const double now = Time::Real();
    Blink(now);
    if (flash != composedFlash) dirty = true;
    // Changes are painted at once; mere shimmer waits for the next thirtieth of a second.
    if (dirty || (animated && now >= nextFrame)) Compose(now, animated);
}

// The bracket breathes, and the tag of a new one hops now and then.
void RelicCard::Blink(double now) {
    const bool calm = Calm();
    if (selected) {
        // Negative insets reach outwards: 6 units in the first half of a second, 3 in the other.
        const float out = !calm && Repeat(now, 1.0) < 0.5 ? 6 : 3;
        bracket->GetNode().Stretch(-out, -out, -out, -out);
    }
    // A hop of 0.16 s in every two seconds; a seed higher by one hops 0.3 s earlier.
    if (unseen && owned && !acquiring) tag.MoveTo({-3, !calm && Repeat(now + 0.3 * seed, 2.0) < 0.16 ? 3.f : 0.f});
}

void RelicCard::Compose(double now, bool animated) {
    composedFlash = flash;
    nextFrame = now + FrameStep;
    composed = RelicFrame::Still(texels, rarity, owned);
    if (animated) RelicFrame::Animate(composed, rarity, seed, now);
    RelicFrame::Flash(composed, flash);
    // A dirty card uploads even an unchanged picture, since its texture may be new and empty.
    if (dirty || composed != uploaded) {
        composed.ShowOn(*picture);
        // Swapping keeps what was uploaded for the next comparison without copying it; `composed`
        // is filled anew anyway.
        std::swap(composed, uploaded);
    }
    dirty = false;
}

void RelicCard::LateUpdate() {
    // After the updates of this frame, so that the burst doesn't trail behind a card that was
    // moved in them.
    if (burst && burst->GetNode().Active()) burst->StandBehind(GetNode());
}

// --- Just won ---

void RelicCard::SetOpening(float progress) {
    const float p = Clamp01(progress);
    frame->SetRenderAlpha(p);
    icon->GetNode().SetLocalScale(Ease::OutCubic(p));
}

void RelicCard::SetAcquire(float age, bool first, int stacksNow, bool cappedNow, Node* burstLayer) {
    acquiring = true;
    firstCopy = first;
    stacks = stacksNow;
    capped = cappedNow;
    const bool lively = !Calm();
    // For a first copy: 0.9 for 0.05 s, then 0.45 up to 0.1 s. A further copy gets the bump by one
    // texel instead.
    flash = lively && first && age >= 0 && age < FlashSeconds ? (age < FlashSeconds / 2 ? 0.9f : 0.45f) : 0;
    body->SetAnchoredPosition({0, lively && !first && age >= 0 && age < BumpSeconds ? UiMotion::Texel : 0});
    if (first) DropTag(age, lively);
    else CountUp(age, stacksNow, cappedNow);
    RaisePlusOne(!first && !cappedNow && age >= 0 && age < PlusSeconds, age);
    ShowBurst(age, lively, burstLayer);
}

// The tag of a new one falls onto its corner.
void RelicCard::DropTag(float age, bool lively) {
    stack.Show(false);
    tag.Show(age >= 0);
    if (age < 0) return;
    // A spring takes it down from its height above the corner; from 0.6 s on it is simply at rest.
    const float above = lively && age < DropSeconds ? 24 * UiMotion::Coefficients(SpringPreset::Pop, age).pp : 0;
    tag.MoveTo({-6, UiMotion::Snap(above) + 12});
}

// A further copy: the old number, then the new one.
void RelicCard::CountUp(float age, int stacksNow, bool cappedNow) {
    tag.Show(false);
    const bool counted = age >= CountAt;
    // For a third copy this reads ×2 until 0.1 s and ×3 from then on; for a second one the chip is
    // hidden at first. Before the card appears it stays empty.
    WriteStack(age < 0 ? 0 : counted ? stacksNow : stacksNow - 1, counted && cappedNow);
}

void RelicCard::RaisePlusOne(bool shown, float age) {
    plusOne->SetEnabled(shown);
    if (!shown) return;
    // Climbs in jumps of 6 units: at 0.2 s it has made two and stands at 15.
    plusOne->GetNode().SetAnchoredPosition({UiMotion::Snap(float(texels) * UiMotion::Texel * 0.375f), 6 * std::floor(age / PlusStep) + 3});
    plusOne->SetColor(age < PlusFadesAt ? Color(TagInk) : FadedInk);
}

void RelicCard::ShowBurst(float age, bool lively, Node* layer) {
    const bool active = lively && firstCopy && age >= 0 && (age < RelicBurst::Seconds || rarity >= RelicRarity::Legendary);
    // Made when first needed, so cards without a first copy go without a burst and its texture.
    if (active && !burst && layer) burst = RelicBurst::Create(layer);
    if (!burst) return;
    if (active) burst->Show(age, rarity, seed);
    else burst->Hide();
}

void RelicCard::ClearAcquire() {
    dirty = true;
    // From here on SetStack and SetUnseen show their values again. Both chips are hidden below, so
    // they have to be called afterwards to bring them back.
    acquiring = false;
    flash = 0;
    body->SetAnchoredPosition({});
    plusOne->SetEnabled(false);
    tag.Show(false);
    stack.Show(false);
    if (burst) burst->Hide();
}

} // namespace Marrowvane
