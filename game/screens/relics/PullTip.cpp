/*
 * Takes one tip through waiting, open and closing, from what the pointer is on in the current
 * frame. Point picks the state, Open fills, measures and places the plate, and Animate then sets
 * its height from the time that has passed. Nothing here moves on by itself, so Point has to be
 * called frame after frame with one steady clock. While the tip is hidden, `pending` holds the
 * card being waited for; while it is open, `shown` holds the one it tells of.
 */
#include "relics/PullTip.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "kit/PixelSprites.h"
#include "kit/UiMotion.h"
#include "progression/RelicSystem.h"
#include "relics/PullResults.h"
#include "relics/RelicCard.h"
#include "relics/RelicPlaces.h"

namespace Marrowvane {
namespace {

constexpr double DwellSeconds = 0.12, GrowSeconds = 0.08, TextDelay = 0.06, CloseSeconds = 0.05;
constexpr float MostWidth = 402, CardGap = 6, EdgeGap = 12, Margin = 18;

Label* MakeLine(Node* parent, TextRole role, Color ink) {
    Label* label = UiKit::MakeText(parent, "", role, TextAnchor::MiddleLeft, ink);
    label->SetWrap(true);
    return label;
}

} // namespace

PullTip* PullTip::Create(Node* overlay) {
    Image* plate = UiKit::MakePlate(overlay, "PullTip", PixelSprites::PlateFlat(), UiKit::TipPlate);
    Node* node = &plate->GetNode();
    // The upper left corner, so that Place can reckon in the cards' own coordinates, where y runs
    // downwards as a negative number.
    node->SetAnchor({0, 1});
    node->SetPivot({0, 0});
    node->SetSizeDelta({MostWidth, 100});
    node->Add<Canvas>();
    auto* group = node->Add<CanvasGroup>();
    // The tip may lie over neighbouring cards and must not take the pointer from them.
    group->interactable = group->blocksPointers = false;
    auto* column = node->Add<LinearLayout>();
    column->padding = {Margin, Margin, 12, 12};
    column->spacing = 6;
    column->expandWidth = true;
    column->Changed();
    auto* fit = node->Add<FitToContent>();
    fit->height = true;
    fit->Changed();
    auto* tip = node->Add<PullTip>();
    tip->title = MakeLine(node, TextRole::Heading, Color::White());
    tip->effect = MakeLine(node, TextRole::Small, UiKit::EffectInk);
    node->SetActive(false);
    return tip;
}

void PullTip::Point(const Subject& at, double now) {
    const bool visible = GetNode().ActiveSelf();
    if (at.slot < 0) {
        pending = -1;
        if (visible && UiMotion::Off()) return Hide();
        // The start is noted once; setting it again while the pointer stays away would keep the
        // tip from ever closing.
        if (visible && !closingSince) {
            closingSince = now;
            ShowTexts(false);
        }
    } else if (visible) {
        if (at.slot != shown) {
            Open(at, now);
        } else if (closingSince) {  // back in time
            closingSince.reset();
            ShowTexts(true);
            Grow(1);
        }
    } else if (UiMotion::Off()) {
        Open(at, now);
    } else {
        // Another card starts the wait anew: at 2.00 s it may open from 2.12 s on.
        if (at.slot != pending) opensAt = now + DwellSeconds;
        pending = at.slot;
        if (now >= opensAt) Open(at, now);
    }
    if (GetNode().ActiveSelf()) Animate(now);
}

void PullTip::Animate(double now) {
    if (closingSince) {
        // Shrinks to half its height before it goes: after 0.025 of the 0.05 s it stands at 0.75.
        const float closed = float((now - *closingSince) / CloseSeconds);
        return closed >= 1 ? Hide() : Grow(1 - 0.5f * closed);
    }
    const double open = now - openedAt;
    // From half to full height in 0.08 s; the texts come at 0.06 s, when it is at 0.875.
    Grow(UiMotion::Off() ? 1 : 0.5f + 0.5f * Clamp01(float(open / GrowSeconds)));
    if (!textsShown && (open >= TextDelay || UiMotion::Off())) ShowTexts(true);
}

void PullTip::Open(const Subject& at, double now) {
    const bool visible = GetNode().ActiveSelf();
    shown = at.slot;
    pending = -1;
    closingSince.reset();
    title->SetText(at.won->def->Name());
    title->SetColor(RelicSystem::RarityColor(at.won->def->rarity));
    const RelicSystem& relics = *RelicSystem::Instance;
    effect->SetText(relics.EffectText(at.won->def, relics.Stacks(at.won->index)));  // of all copies owned now
    GetNode().SetActive(true);

    const float widest = std::max(title->PreferredWidth(), effect->PreferredWidth());
    GetNode().SetSize(Node::Axis::Horizontal, std::min(MostWidth, UiMotion::SnapUp(widest) + 3 + 2 * Margin));
    GetNode().SetLocalScale(1);
    // The width must be set by now, because the wrapped lines give the height that Place and Grow
    // read.
    Layout::Now(&GetNode());
    Place(at.card->GetNode());
    if (!visible) openedAt = now;
    ShowTexts(visible || UiMotion::Off());
    Grow(visible || UiMotion::Off() ? 1 : 0.5f);
}

// Above the card, or below it where there is no room.
void PullTip::Place(const Node& card) {
    const Vec2 size = GetNode().Size(), corner{card.AnchoredPosition().x, -card.AnchoredPosition().y}, cardSize = card.Size();
    // With a card 400 below the top and a tip 120 high, 274 is left and it goes above; at 300 only
    // 174 is left, less than 210, so it goes below.
    const bool above = corner.y - CardGap - size.y >= PullResults::WordsEnd;
    const float x = Clamp(corner.x + (cardSize.x - size.x) / 2, EdgeGap, RelicPlaces::PanelSize.x - EdgeGap - size.x);
    // The pivot is the edge next to the card. Grow scales about it, so that edge stays put.
    GetNode().SetPivot({0, above ? 0.f : 1.f});
    GetNode().SetAnchoredPosition({UiMotion::Snap(x), -(above ? corner.y - CardGap : corner.y + cardSize.y + CardGap)});
}

// Away from the card, by whole texels.
void PullTip::Grow(float share) {
    const float height = std::max(UiMotion::Texel, GetNode().Size().y);
    const float visible = share >= 1 ? height : std::max(UiMotion::Texel, UiMotion::SnapDown(height * share));
    GetNode().SetLocalScale({1, visible / height});
}

void PullTip::ShowTexts(bool on) {
    // Alpha rather than switching the labels off, so they keep their place in the layout.
    textsShown = on;
    title->SetRenderAlpha(on);
    effect->SetRenderAlpha(on);
}

void PullTip::Hide() {
    shown = pending = -1;
    closingSince.reset();
    GetNode().SetActive(false);
}

} // namespace Marrowvane
