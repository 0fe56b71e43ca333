/*
 * Flies the picture of a picked card to its slot in the tray, with a small fixed pool of images.
 * Launch announces the arrival to the tray and sets up a flight, Update waits out its delay and
 * moves it, and Arrive hides it and reports it complete. A begun arrival is also completed when
 * the pool is full, no slot is found or Discard ends the flights early. Build must come first,
 * since it makes the images and sets the layer.
 */
#include "boons/BoonFlights.h"

#include "engine/canvas/Canvas.h"
#include "boons/BoonCard.h"
#include "boons/BoonTray.h"
#include "effects/ScreenFx.h"
#include "kit/UiKit.h"
#include "progression/BoonSystem.h"

namespace Marrowvane {

namespace {
constexpr float Seconds = 0.5f, StartSize = 48, Bump = 0.3f;
constexpr float IconShare = 8 / 9.f, LeastSize = 8;  // of a slot's picture

} // namespace

void BoonFlights::Build(Node* newLayer) {
    layer = newLayer;
    for (std::size_t i = 0; i < flights.size(); ++i) {
        Flight& flight = flights[i];
        flight.icon = UiKit::MakeImage(layer, fmt::format("BoonFlight{}", i), nullptr, Color::White());
        flight.icon->SetKeepAspect(true);
        flight.corner = UiKit::MakeImage(&flight.icon->GetNode(), "Corner", nullptr, Color::White());
        // Anchored in fractions of the icon, so the corner grows and shrinks with it.
        flight.corner->GetNode().SetAnchors({-0.0625f, -0.0625f}, {0.4375f, 0.4375f});
        flight.icon->GetNode().SetActive(false);
    }
}

Vec2 BoonFlights::ToLayer(Vec2 screen) const {
    Vec2 local;
    ScreenToLocal(*layer, screen, local);
    return local - layer->LocalRect().Centre();
}

// The delay is stored as negative time: with 0.3 the flight starts at t = -0.3 and takes off once
// Update has counted up to 0.
void BoonFlights::Launch(BoonCard& card, float delay, bool withScene, bool silent) {
    BoonTray* tray = BoonTray::Instance;
    if (!tray || !card.Def()) return;
    tray->BeginArrival(card.Def()->id);
    Flight& flight = Free();
    flight.id = card.Def()->id;
    if (!Aim(flight)) return tray->CompleteArrival(flight.id, silent);
    flight.active = true;
    flight.withScene = withScene;
    flight.silent = silent;
    flight.rarity = card.Def()->rarity;
    flight.from = &card;
    flight.t = -delay;
    flight.start = ToLayer(card.IconOnScreen());
    flight.icon->SetSprite(card.IconSprite());
    flight.corner->SetSprite(card.CornerSprite());
    flight.corner->SetEnabled(card.CornerSprite() != nullptr);
    if (delay <= 0) TakeOff(flight);
}

// When all are in the air, the one that is farthest lands.
BoonFlights::Flight& BoonFlights::Free() {
    for (Flight& flight : flights)
        if (!flight.active) return flight;
    // The flight with the largest t is nearest its end, so cutting it short shows least. Arrive
    // completes it before its entry is used again.
    Flight& farthest = *std::ranges::max_element(flights, {}, &Flight::t);
    Arrive(farthest, true);
    return farthest;
}

bool BoonFlights::Aim(Flight& flight) const {
    const auto slot = BoonTray::Instance ? BoonTray::Instance->SlotOnScreen(flight.id) : std::nullopt;
    if (!slot) return false;
    const Canvas* canvas = layer->GetCanvas();
    const float scale = canvas ? canvas->ScaleFactor() : 1;
    flight.end = ToLayer(slot->Centre());
    // The slot comes in screen pixels, so it is divided by the canvas scale: 108 pixels at scale 2
    // are 54 units, and 8/9 of that is 48.
    flight.endSize = std::max(LeastSize, std::min(slot->width, slot->height) / scale * IconShare);
    return true;
}

void BoonFlights::TakeOff(Flight& flight) {
    Node& node = flight.icon->GetNode();
    node.SetAnchoredPosition(flight.start);
    node.SetSizeDelta({StartSize, StartSize});
    node.SetActive(true);
    if (flight.from) flight.from->HideIcon();
    flight.from = nullptr;
}

void BoonFlights::Update(float dt) {
    for (Flight& flight : flights) {
        if (!flight.active) continue;
        flight.t += dt;
        if (flight.t < 0) continue;
        // A card still held in "from" marks a flight that hasn't taken off.
        if (flight.from) TakeOff(flight);
        // Aimed anew in each frame because the slot may move. If it can't be found, the last end
        // and size stay.
        Aim(flight);
        const float u = flight.t / Seconds, eased = SmoothStep(0, 1, u);
        if (u >= 1) {
            Arrive(flight, true);
            continue;
        }
        const Vec2 a = flight.start, b = flight.end;
        Node& node = flight.icon->GetNode();
        node.SetAnchoredPosition(flight.rarity == BoonRarity::Legendary ? Bezier(a, a + Vec2{200, 480}, b + Vec2{420, 360}, b, eased)
                                                                       : Bezier(a, {(a.x + b.x) / 2, std::max(a.y, b.y) + 220}, b, eased));
        const float size = (1 + Bump * std::sin(Pi * u)) * Lerp(StartSize, flight.endSize, eased);
        node.SetSizeDelta({size, size});
    }
}

void BoonFlights::Arrive(Flight& flight, bool landed) {
    if (!flight.active) return;
    // Cleared first, so a second call returns early and the tray isn't told twice.
    flight.active = false;
    flight.from = nullptr;
    flight.icon->GetNode().SetActive(false);
    if (landed && flight.rarity == BoonRarity::Legendary && !flight.withScene && ScreenFx::Instance)
        ScreenFx::Instance->Flash(BoonSystem::RarityColor(flight.rarity), 0.2f, -1, FxWeight::Big);
    if (BoonTray::Instance) BoonTray::Instance->CompleteArrival(flight.id, flight.silent);
}

void BoonFlights::Discard() {
    for (Flight& flight : flights) Arrive(flight, false);
}

} // namespace Marrowvane
