/*
 * Flies pieces of jam from a point on the screen into the pot's mouth, with small drops falling
 * from some, and draws them all in one mesh. Add starts a flight, Update hands its jam to the
 * owner on arrival, and TakeAll collects what is still in the air; each path removes the flight,
 * so its jam counts once. No position is stored for a flight: PlaceOf works it out from the time,
 * for the drops and the mesh alike.
 */
#include "pickups/JamFlights.h"

#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "pickups/JamPot.h"
#include "pickups/JamShards.h"
#include "pickups/PotBoilFx.h"
#include "run/JamMath.h"

namespace Marrowvane {

namespace {

constexpr double FlipSeconds = 0.05, DropSeconds = 0.06, DropLife = 0.15;
constexpr std::size_t MaxDrops = 32;

// A camera with a halfHeight of 5 on a screen 1080 high gives 108 pixels; without a camera a view
// 10 units high is assumed.
float PixelsAUnit() {
    const Camera* camera = Camera::Main();
    return float(Screen::Height()) / (camera ? 2 * camera->halfHeight : 10);
}

} // namespace

// Runs past 1 when a frame comes late, so users compare or clamp. Add keeps seconds at 0.05 or
// more, which rules out a division by zero.
double JamFlights::Flight::Progress() const { return (Time::Now() - born) / double(seconds); }

JamFlights* JamFlights::Create(JamPot* owner, Node* parent) {
    Node* node = Node::CreateRect("JamFlights", parent);
    node->SetSizeDelta({});
    auto* flights = node->Add<JamFlights>();
    flights->owner = owner;
    flights->takesPointers = false;
    return flights;
}

bool JamFlights::Add(const Launch& launch) {
    // The launch wasn't taken: its jam is still the caller's to credit.
    if (Count() == Cap) return false;
    const double now = Time::Now();
    // Eight flights may drip in each window of half a second: of 20 launched within 0.3 s, the
    // first 8 do.
    if (now - dripsSince > 0.5) {
        dripsSince = now;
        dripsLeft = 8;
    }
    Flight flight{launch};
    flight.seconds = std::max(launch.seconds, 0.05f);
    flight.born = now;
    flight.nextFlip = now + FlipSeconds;
    flight.arc = Random::Range(1.4f, 2.4f) * PixelsAUnit();
    flight.dx = Random::Range(-11.f, 11.f) * 0.9f;
    flight.drips = dripsLeft > 0;
    // The bool counts as 1 or 0, so the budget stops at zero.
    dripsLeft -= flight.drips;
    flights.push_back(flight);
    return true;
}

std::int64_t JamFlights::TakeAll() {
    std::int64_t jam = 0;
    for (const Flight& flight : flights) jam = JamMath::Add(jam, flight.jam);
    flights.clear();
    drops.clear();
    MarkMesh();
    return jam;
}

void JamFlights::Update() {
    // After TakeAll both lists are empty, but drewLast lets one more pass through before this goes
    // quiet.
    if (flights.empty() && drops.empty() && !drewLast) return;
    const double now = Time::Now();
    for (int i = Count() - 1; i >= 0; --i) {
        Flight& flight = flights[std::size_t(i)];
        if (now >= flight.nextFlip) {
            flight.nextFlip = now + FlipSeconds;
            flight.orientation = (flight.orientation + Random::Range(1, JamShards::Orientations)) % JamShards::Orientations;
        }
        if (flight.Progress() < 1) {
            Drip(flight, now);
            continue;
        }
        // Copied and erased before the call, because the arrival may change the list: the
        // reference would dangle, and a TakeAll in there would count this jam twice.
        const Flight arrived = flight;
        flights.erase(flights.begin() + i);
        owner->ArriveFlight(arrived.jam, arrived.kill, owner->Boil()->MouthX() + arrived.dx);
        // If i was 5 and three flights are left, the loop goes on at 2, the last of them; if none
        // are left, it ends.
        i = std::min(i, Count());  // the arrival may have taken others
    }
    std::erase_if(drops, [&](const Drop& drop) { return now - drop.born >= DropLife; });
    drewLast = !flights.empty() || !drops.empty();
    MarkMesh();
}

void JamFlights::Drip(Flight& flight, double now) {
    // A drop refused for want of room leaves lastDrop alone, so the flight tries again in the next
    // frame.
    if (!flight.drips || now - flight.lastDrop <= DropSeconds || drops.size() >= MaxDrops) return;
    flight.lastDrop = now;
    drops.push_back({PlaceOf(flight), now, flight.trail});
}

// One texel in the node's own units. The lower bound keeps a node scaled to nothing from dividing
// by zero.
float JamFlights::TexelSize() const { return PixelsAUnit() / JamShards::TexelsPerUnit / std::max(GetNode().WorldScale().x, 0.0001f); }

// In an arc, faster and faster, on the field's texels.
Vec2 JamFlights::PlaceOf(const Flight& flight) const {
    // Squaring makes it speed up: at half the time only a quarter of the curve's parameter is
    // done.
    const float t = Clamp01(float(flight.Progress())), u = t * t, texel = TexelSize();
    // Both ends are worked out anew at each call, so a flight still hits a pot that moves.
    const Vec2 from = GetNode().ToLocal(flight.screen), to = GetNode().ToLocal(owner->Boil()->MouthWorld(flight.dx));
    const Vec2 bend{(from.x + to.x) / 2, std::max(from.y, to.y) + flight.arc / GetNode().WorldScale().y};
    const Vec2 at = Bezier(from, bend, to, u);
    // Rounds to the nearest texel: 2.6 texels become 3.
    return {std::floor(at.x / texel + 0.5f) * texel, std::floor(at.y / texel + 0.5f) * texel};
}

Texture* JamFlights::MainTexture() const { return JamShards::Atlas(); }

void JamFlights::Fill(MeshBuilder& mesh) {
    mesh.Clear();
    const float texel = TexelSize();
    for (const Flight& flight : flights) {
        const JamShards::Shard& shard = JamShards::Get(flight.shard);
        const auto [w, h] = JamShards::OrientedSize(shard, flight.orientation);
        const auto uv = JamShards::OrientUv(shard.uv, flight.orientation);
        // The halves are whole numbers, so an odd size keeps its edges on the grid: 5 texels high
        // runs from -3 to 2.
        const Vec2 corner = PlaceOf(flight) + Vec2{-float(w / 2), float(h / 2 - h)} * texel, size = Vec2{float(w), float(h)} * texel;
        // The corners go round from the lower left by way of the upper left; the order of uv must
        // match.
        const int first = mesh.AddVertex(corner, {255, 255, 255}, uv[0]);
        mesh.AddVertex(corner + Vec2{0, size.y}, {255, 255, 255}, uv[1]);
        mesh.AddVertex(corner + size, {255, 255, 255}, uv[2]);
        mesh.AddVertex(corner + Vec2{size.x, 0}, {255, 255, 255}, uv[3]);
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first + 2, first + 3, first);
    }
    for (const Drop& drop : drops) {
        // The fall speeds up in whole steps: at 0.12 s, (3.6 + 8.64) / 3 is 4.08, so 4 texels.
        const float age = float(Time::Now() - drop.born), fall = std::floor((30 * age + 600 * age * age) / 3);
        // The texture area has no size, so the whole quad samples one white point and shows the
        // plain colour.
        mesh.AddQuad(Rect::Around({drop.at.x, drop.at.y - texel * fall}, {texel, texel}), drop.color, {JamShards::WhiteUv.x, JamShards::WhiteUv.y, 0, 0});
    }
}

} // namespace Marrowvane
