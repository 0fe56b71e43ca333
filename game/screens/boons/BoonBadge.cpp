#include "boons/BoonBadge.h"

#include "boons/BoonCardOverlay.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {
constexpr float Height = 51, PadX = 18, TextTop = 0, BelowTop = 9, AboveEdge = 15, PulseHz = 1.25f;
constexpr Color PlateInk{1, 0.78f, 0.3f}, Bright{1, 0.93f, 0.58f}, Ink{0.2f, 0.12f, 0.05f};
} // namespace

void BoonBadge::Build(Node* layer, std::function<void()> onClick) {
    plate = UiKit::MakePlate(layer, "BoonBadge", PixelSprites::Pill(), PlateInk);
    node = &plate->GetNode();
    UiKit::Hang(*node, {0.5f, 0}, {}, {168, Height});
    button = node->Add<Button>();
    button->OnClick.Add(button, std::move(onClick));
    text = UiKit::MakeText(node, {}, TextRole::Heading, TextAnchor::UpperLeft, Ink);
    PressFeel::Attach(node);
    node->SetActive(false);
}

void BoonBadge::Show(const State& wanted) {
    if (!(wanted == state)) {
        state = wanted;
        node->SetActive(state.shown);
        if (state.shown) Write();
    }
    if (!state.shown || state.onCards) return;
    const bool calm = UiMotion::Reduced() || GameSettings::ReduceFlashing();
    plate->SetColor(Lerp(PlateInk, Bright, calm ? 0.5f : float(0.5 - 0.5 * std::cos(2 * double(Pi) * double(PulseHz) * Time::Real()))));
}

std::string BoonBadge::Words() const {
    if (!state.onCards) return Loc::F("boon.badge.pending", state.more);
    if (!state.two) return Loc::P("boon.badge.more", state.more, state.more);
    return state.more < 1 ? Loc::T("boon.badge.twin") : Loc::F("boon.badge.twin_more", state.more);
}

void BoonBadge::Write() {
    text->SetText(Words());
    const float room = std::ceil(text->PreferredWidth()), width = std::ceil((room + 2 * PadX) / 6) * 6;
    node->SetSizeDelta({width, Height});
    UiKit::Hang(text->GetNode(), {0, 1}, {UiMotion::SnapDown((width - room) / 2), -TextTop}, {room + UiMotion::Texel, UiFonts::LineHeight(TextRole::Heading)});
    plate->SetColor(PlateInk);
    plate->takesPointers = !state.onCards;
    button->SetInteractable(!state.onCards);
    Place();
}

void BoonBadge::Place() {
    node->SetAnchoredPosition({BoonCardOverlay::RowCentre(), state.onCards ? BoonCardOverlay::CardsTop() - BelowTop : AboveEdge + UiScale::BottomCanvas()});
}

} // namespace Marrowvane
