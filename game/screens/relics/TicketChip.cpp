#include "relics/TicketChip.h"

#include "engine/core/Text.h"
#include "effects/art/GardenSprites.h"
#include "kit/UiMotion.h"
#include "relics/RelicCard.h"
#include "relics/RelicPlaces.h"

namespace Marrowvane {
namespace {

constexpr float Right = 1192, Top = 186, Height = 66;
constexpr Color Gold{1, 0.902f, 0.549f}, Fill{0.071f, 0.051f, 0.063f};
constexpr Color EdgeLive{0.42f, 0.33f, 0.125f}, EdgeEmpty{0.227f, 0.188f, 0.188f}, EdgeDeny{0.66f, 0.19f, 0.165f}, DenyInk{1, 0.416f, 0.353f};
constexpr double DenySeconds = 0.36, DipSeconds = 0.2;

} // namespace

TicketChip* TicketChip::Create(Node* page) {
    Node* node = RelicPlaces::Area(page, "TicketChip", Right - 120, Top, 120, Height);
    auto* chip = node->Add<TicketChip>();
    chip->body = Node::CreateRect("Body", node);
    chip->body->Stretch();
    chip->edge = UiKit::MakePlate(chip->body, "Edge", RelicChip::EdgeSprite(), EdgeLive);
    chip->edge->GetNode().Stretch();
    UiKit::MakeImage(chip->body, "Fill", nullptr, Fill)->GetNode().Stretch(3, 3, 3, 3);
    chip->icon = UiKit::MakeImage(chip->body, "Ticket", GardenSprites::Ticket(), Gold);
    RelicPlaces::Put(chip->icon, 15, 15, 48, 36);
    chip->label = UiKit::MakeText(chip->body, "", TextRole::Heading, TextAnchor::MiddleLeft, Gold);
    RelicPlaces::Put(chip->label, 75, 6, 200, 54);
    return chip;
}

void TicketChip::SetCount(int count) {
    if (count == shown) return;
    shown = count;
    label->SetText(Text::Number(count));
    const float width = UiMotion::SnapUp(label->PreferredWidth() + 90);
    RelicPlaces::Put(GetNode(), Right - width, Top, width, Height);
    Paint();
}

void TicketChip::Deny() {
    deniedAt = Time::Real();
    Paint();
}

void TicketChip::Paint() {
    const bool denied = Time::Real() - deniedAt < DenySeconds, any = shown > 0;
    edge->SetColor(denied ? EdgeDeny : any ? EdgeLive : EdgeEmpty);
    label->SetColor(denied ? DenyInk : any ? Gold : RelicPlaces::DimText);
    icon->SetColor(Gold.WithAlpha(any ? 1 : 0.35f));
}

void TicketChip::Step(double pullElapsed) {
    const double since = Time::Real() - deniedAt;
    Vec2 move;
    if (since < DenySeconds + 0.04) Paint();  // red, and back again
    if (!UiMotion::Reduced()) {
        if (since < DenySeconds) move.x = float(Round(2 * std::sin(60 * since))) * UiMotion::Texel;
        if (pullElapsed >= 0 && pullElapsed < DipSeconds) move.y = float(Round(2 * std::sin(pullElapsed / DipSeconds * double(Pi)))) * -UiMotion::Texel;
    }
    body->SetAnchoredPosition(move);
}

} // namespace Marrowvane
