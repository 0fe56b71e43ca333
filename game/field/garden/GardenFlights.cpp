/*
 * Carries seeds, fertilizer, jam and tickets along curves in shelf units and hands over what they
 * bring when they land. The launching methods fill in a Flight and pass it to Launch, which keeps
 * the cap; Update then draws it until its time is up and Complete settles it. Cancel settles
 * whatever is still on its way, so a slot or an amount of jam isn't lost with its flight. Those
 * that take a slot read the plant's place from Garden::Instance, which must exist by then.
 */
#include "garden/GardenFlights.h"

#include "effects/art/GardenSprites.h"
#include "garden/Garden.h"
#include "garden/GardenSheet.h"
#include "garden/ShelfSpace.h"
#include "run/JamMath.h"

namespace Marrowvane {
namespace {

constexpr float FallSeconds = 0.35f, BounceSeconds = 0.16f, BounceHeight = 9;
constexpr Color32 FertilizerInk{191, 255, 153}, JamInk{255, 179, 51};

// A curve that rises in the middle.
Vec2 Bend(Vec2 from, Vec2 to, float least, float share) { return (from + to) / 2 + Vec2{0, std::max(least, share * Distance(from, to))}; }
float Spin(float most) { return Random::Range(-most, most); }

} // namespace

bool GardenFlights::Launch(Flight flight, float delay) {
    // A delayed flight takes up one of the places while it waits. On false nothing was queued, and
    // the caller still has to deal with what it wanted to send.
    if (flights.size() >= Most) return false;
    // With a delay the start lies in the future, so the age is negative and Update keeps the
    // flight without drawing it.
    flight.start = Time::Real() + double(std::max(delay, 0.f));
    flights.push_back(flight);
    return true;
}

bool GardenFlights::Seed(Vec2 from, int slot, float delay) {
    const Vec2 to = ShelfSpace::FootOf(Garden::Instance->GetPlant(slot)) + Vec2{0, 3};
    // The curve's middle point is lifted by 90 or by 0.35 of the distance, whichever is more: over
    // 400 units that is 140.
    return Launch({.kind = Kind::Seed, .from = from, .to = to, .bend = Bend(from, to, 90, 0.35f), .seconds = 0.5f, .spin = Spin(720), .slot = slot}, delay);
}

bool GardenFlights::Drop(int slot, float delay) {
    const Vec2 to = ShelfSpace::FootOf(Garden::Instance->GetPlant(slot)) + Vec2{0, 3};
    // Falls straight down from the bed's upper edge. The duration includes the bounce, though the
    // seed is planted before it.
    return Launch({.kind = Kind::Drop, .from = {to.x, ShelfSpace::Bed.y}, .to = to, .seconds = FallSeconds + BounceSeconds,
                   .spin = Spin(240), .slot = slot}, delay);
}

bool GardenFlights::Fertilizer(Vec2 from, int slot, float delay) {
    const Vec2 to = ShelfSpace::FruitOf(Garden::Instance->GetPlant(slot));
    return Launch({.kind = Kind::Fertilizer, .from = from, .to = to, .bend = Bend(from, to, 80, 0.3f), .seconds = 0.45f, .spin = Spin(720),
                   .slot = slot}, delay);
}

bool GardenFlights::Reserve(Vec2 from, float delay) {
    const Vec2 to{ShelfSpace::Bed.x / 2, ShelfSpace::Bed.y};
    // Carries nothing: Complete has no work for it, and Cancel just drops it.
    return Launch({.kind = Kind::Reserve, .from = from, .to = to, .bend = Bend(from, to, 60, 0), .seconds = 0.45f, .spin = Spin(540)}, delay);
}

bool GardenFlights::Jam(int slot, std::int64_t jam, Vec2 pot) {
    const Vec2 from = ShelfSpace::FruitOf(Garden::Instance->GetPlant(slot));
    // The amount travels in the flight and is paid at landing; until then JamInFlight counts it.
    return Launch({.kind = Kind::Jam, .from = from, .to = pot, .bend = Bend(from, pot, 70, 0), .seconds = 0.4f, .slot = slot, .jam = jam}, 0);
}

bool GardenFlights::Tickets(Vec2 from, Vec2 machine, int count) {
    const auto launch = [&](float delay) {
        return Launch({.kind = Kind::Ticket, .from = from, .to = machine, .bend = Bend(from, machine, 90, 0.3f), .seconds = 0.5f},
                      delay);
    };
    // Only the first ticket decides the answer. The second is for show and may find no place;
    // TicketArrived fires for each one that lands.
    const bool flies = launch(0);
    if (flies && count > 1) launch(0.08f);
    return flies;
}

void GardenFlights::Update(SheetPictures& pictures) {
    ended.clear();
    for (std::size_t i = 0; i < flights.size();) {
        // A copy, since the erase below removes the element and Land calls into the garden while
        // this flight is still to be drawn.
        const Flight flight = flights[i];
        const float age = float(Time::Real() - flight.start);
        if (age >= flight.seconds) {
            ended.push_back(flight);
            flights.erase(flights.begin() + std::ptrdiff_t(i));
            // The next flight has moved into this index, so it must not advance.
            continue;
        }
        if (flight.kind == Kind::Drop && age >= FallSeconds) Land(i);
        if (age >= 0) flight.kind == Kind::Drop ? DrawDrop(pictures, flight, age) : DrawFlight(pictures, flight, age);
        ++i;
    }
    // Only after the loop, because completing calls out to the garden and to listeners, which may
    // launch again.
    for (std::size_t i = 0; i < ended.size(); ++i) Complete(ended[i]);
}

// A fallen seed is planted as it touches the earth, and then hops once more.
void GardenFlights::Land(std::size_t index) {
    Flight& flight = flights[index];
    // The flag lets the seed arrive once, though Update calls this in each frame of the bounce.
    // Complete and Cancel read it too.
    if (!std::exchange(flight.landed, true) && Garden::Instance) Garden::Instance->ArriveSeed(flight.slot);
}

void GardenFlights::DrawFlight(SheetPictures& pictures, const Flight& flight, float age) {
    float u = age / flight.seconds;
    // Taken before the easing, so the turn keeps an even pace: a spin of 720 at 0.3 of the way is
    // 216 degrees, shown as 180.
    const float turn = Round(u * flight.spin / 90) * 90;  // by quarters, so that texels stay texels
    if (flight.kind != Kind::Jam) u = SmoothStep(0, 1, u);
    const Vec2 at = ShelfSpace::OnTexel(Bezier(flight.from, flight.bend, flight.to, u));
    if (flight.kind == Kind::Ticket) return pictures.Add(GardenSheet::Of(GardenSprites::Ticket()), at);
    if (flight.kind == Kind::Jam) return pictures.Add(GardenSheet::Of(GardenSprites::Blob()), at, {12, 12}, JamInk);
    Sprite* seed = GardenSheet::Of(GardenSprites::Seed());
    pictures.Add(seed, at, seed->PixelRect().Size() * UiMotion::Texel, flight.kind == Kind::Fertilizer ? FertilizerInk : Color32(255, 255, 255), turn);
}

void GardenFlights::DrawDrop(SheetPictures& pictures, const Flight& flight, float age) {
    // Squaring makes the seed speed up: after half the fall time it has covered a quarter of the
    // way. The hop peaks near 7 units and the seed fades out during it.
    const float fall = std::min(age / FallSeconds, 1.f), bounce = Clamp01((age - FallSeconds) / BounceSeconds);
    const Vec2 at = Lerp(flight.from, flight.to, fall * fall) + Vec2{0, (1 - 0.4f * bounce) * std::sin(Pi * bounce) * BounceHeight};
    Sprite* seed = GardenSheet::Of(GardenSprites::Seed());
    pictures.Add(seed, ShelfSpace::OnTexel(at), seed->PixelRect().Size() * UiMotion::Texel, Color{1, 1, 1, 1 - bounce * bounce},
                 Round(fall * flight.spin / 90) * 90);
}

void GardenFlights::Complete(const Flight& flight) {
    Garden* garden = Garden::Instance;
    switch (flight.kind) {
        case Kind::Drop:
            // A long frame can jump from before the touch to past the bounce, so that Land never
            // ran. Such a seed falls through and is planted here.
            if (flight.landed) return;
            [[fallthrough]];
        case Kind::Seed:
            if (garden) garden->ArriveSeed(flight.slot);
            return;
        case Kind::Fertilizer:
            if (garden) garden->ArriveFertilize(flight.slot);
            return;
        case Kind::Jam: return Garden::GiveGardenJam(flight.jam, true);
        case Kind::Ticket: return TicketArrived();
        case Kind::Reserve: return;
    }
}

std::int64_t GardenFlights::JamInFlight() const {
    std::int64_t jam = 0;
    for (const Flight& flight : flights) jam = JamMath::Add(jam, flight.jam);
    return jam;
}

void GardenFlights::Cancel() {
    // The list is emptied first, so JamInFlight no longer counts jam that is being paid out below.
    const std::vector<Flight> lost = std::exchange(flights, {});
    for (const Flight& flight : lost) {
        // Comes before the check for the garden, as jam is paid even when there is none.
        if (flight.kind == Kind::Jam) Garden::GiveGardenJam(flight.jam, false);
        if (!Garden::Instance) continue;
        if (flight.kind == Kind::Fertilizer) Garden::Instance->CancelFertilize(flight.slot);
        // A fallen seed that has landed is already planted, so its slot must not be given back.
        if (flight.kind == Kind::Seed || (flight.kind == Kind::Drop && !flight.landed)) Garden::Instance->CancelSeed(flight.slot);
    }
}

} // namespace Marrowvane
