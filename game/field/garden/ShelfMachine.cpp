/*
 * Runs the ticket machine on the shelf: a click area, the machine's picture and a chip with the
 * number of tickets. Build must come first and leaves it hidden until Show. Update then polls the
 * relics, takes off the tickets still held back by a ceremony, and sets light and scale. The
 * ceremony's calls only change held, wobble and countPop, which later Updates turn into motion and
 * a rising count.
 */
#include "garden/ShelfMachine.h"

#include "effects/art/GardenSprites.h"
#include "garden/GachaMachineDisplay.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiSprites.h"
#include "progression/RelicSystem.h"

namespace Marrowvane {
namespace {

constexpr Color TicketInk{1, 0.93f, 0.55f};
constexpr float ChipHeight = 42, Pad = 12, Gap = 6, PunchSeconds = 0.2f;
constexpr int ManyTickets = 10;

} // namespace

void ShelfMachine::Build(Node* shelf) {
    root = Node::CreateRect("GachaMachine", shelf);
    root->SetAnchors({0, 0}, {1, 0});
    root->SetPivot({0.5f, 0.5f});
    root->SetSizeDelta({0, Height});
    root->SetAnchoredPosition({0, Height / 2});

    // The whole place takes the click, not only what is drawn.
    Image* plate = UiKit::MakeImage(root, "Plate", nullptr, Color::Clear());
    plate->takesPointers = true;
    plate->GetNode().Stretch();
    plate->GetNode().Add<Button>()->OnClick.Add(plate, [this] { Tap(); });

    artBox = Node::CreateRect("ArtBox", root);
    Sprite* machine = GardenSprites::GachaMachine();
    const Vec2 size = machine->PixelRect().Size() * UiMotion::Texel;
    // Hung from the bottom by what is left of the height, so the picture's top meets the top of
    // the machine's place.
    UiKit::Hang(*artBox, {0.5f, 0}, {0, Height - size.y}, size);
    art = UiKit::MakeImage(artBox, "Art", machine, Color::White());
    art->GetNode().Stretch();
    display = GachaMachineDisplay::Attach(art, false);

    chip = UiKit::MakePlate(root, "TicketChip", PixelSprites::PlateFlat(), UiKit::ToastPlate);
    chip->GetNode().SetAnchor({0.5f, 0});
    chip->GetNode().SetPivot({0.5f, 0});
    Sprite* ticket = GardenSprites::Ticket();
    ticketIcon = UiKit::MakeImage(&chip->GetNode(), "Icon", ticket, Color::White());
    UiKit::Hang(ticketIcon->GetNode(), {0, 0.5f}, {Pad, 0}, ticket->PixelRect().Size() * UiMotion::Texel);
    ticketText = UiKit::MakeText(&chip->GetNode(), {}, TextRole::Heading, TextAnchor::MiddleLeft, TicketInk);
    ticketText->GetNode().Stretch(Pad + ticketIcon->GetNode().Size().x + Gap, 0, 0, 0);
    // These lie over the plate and would otherwise catch clicks meant for its button.
    for (Graphic* graphic : std::initializer_list<Graphic*>{art, chip, ticketIcon, ticketText}) graphic->takesPointers = false;
    PressFeel::Attach(&plate->GetNode(), root);
    root->SetActive(false);
}

void ShelfMachine::Show(bool shown, bool pop) {
    if (!root) return;
    root->SetActive(shown);
    if (shown && pop) root->GetOrAdd<PopIn>()->Play();
    // -1 makes the next Update write the count afresh, and ShowTickets doesn't take that for a
    // gain.
    shownTickets = -1;
}

void ShelfMachine::Jostle() {
    Punch();
    if (display) display->Jostle(1);
}

void ShelfMachine::Tap() {
    Jostle();
    Tapped();
}

// --- Every frame ---

void ShelfMachine::Update() {
    const RelicSystem* relics = RelicSystem::Instance;
    if (!relics || !root->ActiveSelf()) return;
    // With 12 tickets and 5 held the chip says 7, and goes up as they arrive.
    const int tickets = std::max(0, relics->Tickets() - held);
    if (tickets != shownTickets) ShowTickets(tickets);
    const bool calm = UiMotion::Reduced();
    // The sine is rounded to quarters, so the light moves in visible steps between 0.7 and 1,
    // about every 1.6 s. Without tickets it stays at half.
    const float light = tickets == 0 ? 0.5f : calm ? 1 : 0.85f + 0.15f * Round(4 * float(std::sin(4 * Time::Real()))) / 4;
    if (const Color color{light, light, light}; art->GetColor() != color) art->SetColor(color);

    const float left = 1 - Time::Share(Time::Real(), punchAt, PunchSeconds);
    artBox->SetLocalScale(LegendSquash * (calm ? 1 : 1 + 0.15f * left * left));
    // Comes after the scale is set, so a new squash reaches the picture in the next frame.
    UpdateLegend();
}

void ShelfMachine::ShowTickets(int count) {
    // Only a real gain punches, and not during a wobble, which already moves the machine.
    if (shownTickets >= 0 && count > shownTickets && wobble <= 0) Punch();
    // Must be set before TextInk, which chooses the colour by it.
    shownTickets = count;
    ticketText->SetText(std::to_string(count));
    ticketText->SetColor(TextInk());
    ticketIcon->SetColor(Color::White().WithAlpha(count > 0 ? 1 : 0.45f));
    // Measured after SetText, so the chip fits the new number.
    const float width = 2 * Pad + Gap + ticketIcon->GetNode().Size().x + ticketText->PreferredWidth();
    chip->GetNode().SetSizeDelta({UiMotion::SnapUp(width), ChipHeight});
}

// --- Tickets of a ceremony ---

void ShelfMachine::LegendTicketArrived(int carried) {
    held = std::max(0, held - carried);
    // Raised to 1 rather than added up, so arrivals close together start the wobble over without
    // making it stronger.
    wobble = std::max(wobble, 1.f);
    countPop = std::max(countPop, 1.f);
}

void ShelfMachine::LegendTicketsDone() {
    held = 0;
    // The part above 1 is a pause of about 0.14 s before the last wobble; the count stays large
    // for about 0.18 s.
    wobble = 2;
    countPop = 1.6f;
    if (display) display->Jostle(1);
}

// One wobble for each arrival, from flat to high.
void ShelfMachine::UpdateLegend() {
    // Tested before counting down, so the frame in which both reach 0 still runs and leaves scale
    // and colour at rest.
    if (wobble <= 0 && countPop <= 0) return;
    wobble = std::max(0.f, wobble - 7 * Time::RealDelta());
    countPop = std::max(0.f, countPop - 6 * Time::RealDelta());
    const bool calm = UiMotion::Reduced();
    // One full wave that fades: at 0.75 it is 0.75, so 1.05 wide and 0.93 high; at 0.25 it is
    // -0.25, a little narrow and tall.
    const float wave = wobble > 1 || calm ? 0 : wobble * std::sin(2 * Pi * (1 - wobble));
    LegendSquash = {1 + 0.07f * wave, 1 - 0.09f * wave};
    ticketText->GetNode().SetLocalScale(countPop > 0.5f && !calm ? 1.18f : 1);
    ticketText->SetColor(TextInk());
}

Color ShelfMachine::TextInk() const {
    return countPop > 0.5f || shownTickets >= ManyTickets ? UiKit::GoldInk : TicketInk.WithAlpha(shownTickets > 0 ? 1 : 0.45f);
}

// --- Where it is ---

Vec2 ShelfMachine::ArtOnScreen() const { return artBox ? artBox->WorldRect().Centre() : Vec2{}; }

bool ShelfMachine::TryGetArt(Rect& onScreen, Ref<Sprite>& picture) const {
    if (!TryGetScreenRect(onScreen)) return false;
    // Takes the ceremony's squash back out, keeping the middle and the bottom edge: 210 wide at a
    // squash of 1.05 gives 200. A punch stays in.
    const Vec2 size{onScreen.width / LegendSquash.x, onScreen.height / LegendSquash.y};
    onScreen = {onScreen.Centre().x - size.x / 2, onScreen.y, size.x, size.y};
    picture = art->GetSprite();
    return bool(picture);
}

bool ShelfMachine::TryGetScreenRect(Rect& onScreen) const {
    // False before Build and while hidden; onScreen is then left as it was.
    if (!artBox || !artBox->Active()) return false;
    onScreen = artBox->WorldRect();
    return true;
}

} // namespace Marrowvane
