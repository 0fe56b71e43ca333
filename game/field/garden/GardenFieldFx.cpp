/*
 * Shows picked fruit flying over the canvas and small bits bursting on the field. A launch turns a
 * world position into canvas units and queues a flight; when its time is up, Arrive sets off the
 * effect in LandingSpecials or HotTime, and a fruit that can't fly goes straight to Arrive. Bits
 * thrown by arrivals, patches, the surge and the column share one capped list, which Update ages,
 * moves and writes into one mesh. Flights are timed from a stored start, bits by the frame time
 * they add up.
 */
#include "garden/GardenFieldFx.h"

#include "engine/canvas/Canvas.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "audio/AudioPool.h"
#include "bonus/HotTime.h"
#include "effects/FxBits.h"
#include "effects/art/EffectMaterials.h"
#include "effects/art/HoneyArt.h"
#include "garden/GardenSheet.h"
#include "garden/SpecialFruitArt.h"
#include "hud/LevelHpBarController.h"
#include "landing/LandingSpecials.h"
#include "run/AscensionSystem.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

// With four flights in the air the next fruit arrives at once; with 320 bits out the next bit is
// dropped.
constexpr std::size_t MostFlights = 4, MostPieces = 320;
constexpr int SortingOrder = 760;
// Pieces live in world units and are drawn on a grid of 36 texels to the unit. Arcs are written in
// world units and multiplied by UnitsPerWorldUnit, because flights are drawn on the canvas.
constexpr float Texels = 36, UnitsPerWorldUnit = Texels * UiMotion::Texel;
constexpr float SurgeBubbles = 16, ColumnBubbles = 420;  // at once and a second; a second
constexpr float IceFrame = 0.07f, PopSeconds = 0.09f, CoinRise = 6;

Vec2 Towards(float radians, float speed) { return Vec2{std::cos(radians), std::sin(radians)} * speed; }

} // namespace

void GardenFieldFx::Created() {
    Instance = this;
    // A flight left over from the old run would otherwise land its effect in the new one.
    AscensionSystem::OnRunReset.Add(this, &GardenFieldFx::ClearNow);
    // Spawn never goes past this count, so the list never has to grow while bits are flying.
    pieces.reserve(MostPieces);
    mesh = Mesh::Create();
    mesh->name = "GardenBits";
    material = EffectMaterials::UnlitTransparent("GardenBits", GardenSheet::Page());
    auto* renderer = GetNode().Add<MeshRenderer>();
    renderer->mesh = mesh.Get();
    renderer->SetOrder(SortingOrder);
    renderer->SetMaterial(material);
}

void GardenFieldFx::Destroyed() {
    // The layer hangs under a canvas and not under this node, so it has to be destroyed
    // separately.
    if (layer) Destroy(&layer->GetNode());
}

void GardenFieldFx::Update() {
    // Flights go first, so the bits an arrival throws are moved and drawn in the same frame.
    UpdateFlights();
    const float seconds = Time::Delta();
    // An allowance that refills with time: at 60 frames a second each frame adds about 0.27, so
    // once it is used up the surge gets a bubble about every fourth frame.
    surgeTokens = std::min(SurgeBubbles, surgeTokens + SurgeBubbles * seconds);
    UpdateColumn(seconds);
    // After ClearNow the list is empty while the mesh still holds the last quads. One more pass
    // wipes them, and then the mesh rests until a new bit appears.
    if (pieces.empty() && mesh->vertices.empty()) return;
    UpdatePieces(seconds);
    DrawPieces();
}

// Flights are dropped without Arrive, so their effects never start. A jar that waits for its honey
// would then never be released, hence the cancel.
void GardenFieldFx::ClearNow() {
    flights.clear();
    pieces.clear();
    column.start.reset();
    if (HotTime::Instance) HotTime::Instance->CancelGardenJar();
}

// --- Flights ---

void GardenFieldFx::LaunchZoneFruit(GardenZoneKind kind, Vec2 from) {
    if (!LandingSpecials::Instance) return;
    // The centre is picked at launch and travels with the flight, so the patch opens exactly where
    // the lump comes down.
    Launch({kind == GardenZoneKind::Frost ? Fruit::Frost : Fruit::Sugar, LandingSpecials::Instance->zones.PickCentre(), 0.45f, 1.4f * UnitsPerWorldUnit}, from);
}

void GardenFieldFx::LaunchFizz(Vec2 from) {
    if (!LandingSpecials::Instance) return;
    const Rect field = PlayfieldBounds::PlayfieldRect;
    // Lands just inside the left edge at the height of the plant, kept 0.6 away from bottom and
    // top: on a field from -4 to 4, a fruit at -4.5 lands at -3.4.
    Launch({Fruit::Fizz, {field.Left() + 0.3f, std::min(std::max(from.y, field.Bottom() + 0.6f), field.Top() - 0.6f)}, 0.38f, 0.9f * UnitsPerWorldUnit}, from);
}

void GardenFieldFx::LaunchHoney(Vec2 from, Vec2 jarAt) { Launch({Fruit::Honey, jarAt, 0.42f, 0.8f * UnitsPerWorldUnit}, from); }

// Above everything on the canvas of the level's bar.
bool GardenFieldFx::EnsureLayer() {
    if (!layer) {
        const std::vector<Canvas*> all = Canvas::All();
        // Any canvas will do only if there is no bar. A bar without a canvas makes this fail, and
        // the fruit then arrives at once.
        Canvas* canvas = LevelHpBarController::Instance ? LevelHpBarController::Instance->GetNode().GetCanvas() : all.empty() ? nullptr : all.front();
        if (!canvas) return false;
        layer = SheetPictures::Create(&canvas->Root()->GetNode(), "GardenFlight");
        layer->GetNode().Stretch();
    }
    // Repeated at each launch, since other nodes may have been put in front since the last one.
    layer->GetNode().MoveToFront();
    return true;
}

bool GardenFieldFx::ToLayer(Vec2 world, Vec2& at) const {
    const Camera* camera = Camera::Main();
    return camera && ScreenToLocal(layer->GetNode(), camera->WorldToScreen(world), at);
}

// What can't fly takes effect at once.
void GardenFieldFx::Launch(Flight flight, Vec2 from) {
    // The order counts: ToLayer uses the layer that EnsureLayer makes. Arrive reads only the fruit
    // and its world target, so it doesn't matter that the start may be unset here.
    if (flights.size() >= MostFlights || !EnsureLayer() || !ToLayer(from, flight.from)) return Arrive(flight);
    flight.start = Time::Now();
    flights.push_back(flight);
}

void GardenFieldFx::UpdateFlights() {
    if (!layer) return;
    // Arrivals wait until the list is filtered and drawn, so that nothing they set off can change
    // it in the middle of the erase.
    std::vector<Flight> landed;
    std::erase_if(flights, [&](const Flight& flight) {
        const bool lands = Time::Now() - flight.start >= double(flight.seconds);
        if (lands) landed.push_back(flight);
        return lands;
    });
    layer->Begin();
    for (const Flight& flight : flights) DrawFlight(flight);
    layer->End();
    for (const Flight& flight : landed) Arrive(flight);
}

// The camera may move under it, so its target is looked up anew.
void GardenFieldFx::DrawFlight(const Flight& flight) {
    Vec2 to;
    if (!ToLayer(flight.to, to)) to = flight.from;
    // The arc is a parabola, zero at both ends and full height halfway; at a quarter of the way it
    // has three quarters of its height.
    const auto at = [&](float u) { return UiMotion::Snap(Lerp(flight.from, to, u) + Vec2{0, 4 * flight.arc * u * (1 - u)}); };
    const float u = float(Time::Now() - flight.start) / flight.seconds;
    // The enum's order doubles as the picture index: Sugar 0, Frost 1, Fizz 2.
    if (flight.fruit != Fruit::Honey) return layer->Add(SpecialFruitArt::Lump(int(flight.fruit)), at(u));
    // Each drop trails the one before by 0.06 s. In a flight of 0.42 s the last is 0.18 s behind,
    // so it stays hidden until 43% of the way.
    for (int drop = 3; drop >= 1; --drop)
        if (const float behind = u - 0.06f * float(drop) / flight.seconds; behind > 0) layer->Add(GardenSheet::Of(HoneyArt::Drop(drop + 1)), at(behind));
    layer->Add(GardenSheet::Of(HoneyArt::Drop(0)), at(u));
}

void GardenFieldFx::Arrive(const Flight& flight) {
    LandingSpecials* field = LandingSpecials::Instance;
    AudioPool* audio = AudioPool::Instance;
    switch (flight.fruit) {
        case Fruit::Honey:
            for (int i = 0; i < FxBits::Count(6); ++i) {
                // Between 20 and 160 degrees every drop starts upwards, with a slight push to the
                // right.
                const Vec2 velocity = Towards(Random::Range(20.f, 160.f) * DegToRad, Random::Range(1.4f, 2.8f)) + Vec2{0.4f, 0};
                Spawn({Bit::Drop, i < 2 ? 0 : 1, flight.to - Vec2{0, 0.1f}, velocity, 10, Random::Range(0.4f, 0.6f)});
            }
            // The jar was reserved before the launch and comes out only now that the honey has
            // reached it.
            if (HotTime::Instance) HotTime::Instance->ReleaseGardenJar();
            return;
        case Fruit::Fizz:
            if (!field) return;
            for (int i = 0; i < FxBits::Count(12); ++i) {
                // The fizz lands at the left edge, so its bubbles spray to the right, within about
                // 69 degrees up or down.
                SpawnBubble(flight.to, Towards(Random::Range(-1.2f, 1.2f), Random::Range(1.5f, 3.2f)) + Vec2{0, 0.8f}, i % 3);
            }
            field->fizz.Fire(flight.to);
            if (audio) audio->PlayFizz();
            return;
        case Fruit::Sugar:
        case Fruit::Frost:
            if (!field) return;
            field->zones.Open(flight.fruit == Fruit::Frost ? GardenZoneKind::Frost : GardenZoneKind::Sugar, flight.to);
            if (audio) flight.fruit == Fruit::Frost ? audio->PlayFrostZone() : audio->PlaySugarZone();
    }
}

// --- Bits ---

void GardenFieldFx::Spawn(const Piece& piece) {
    if (pieces.size() < MostPieces) pieces.push_back(piece);
}

void GardenFieldFx::SpawnBubble(Vec2 at, Vec2 velocity, int size) {
    Piece bubble{Bit::Bubble, size, at, velocity, 0, Random::Range(0.4f, 0.75f)};
    bubble.phase = Random::Range(0.f, 2 * Pi);
    bubble.wobble = Random::Range(5.f, 9.f);
    Spawn(bubble);
}

void GardenFieldFx::ZoneHit(GardenZoneKind kind, Vec2 at) {
    const bool frost = kind == GardenZoneKind::Frost;
    // Ice lives for three frames of 0.07 s, which PictureOf turns into pictures 0, 1 and 2. The
    // coin's 0.5 s is where its fade in DrawPieces reaches zero; change them together.
    Spawn({frost ? Bit::Ice : Bit::Coin, 0, at + Vec2{Random::Range(-0.08f, 0.08f), frost ? 0.08f : 0.12f}, {}, 0, frost ? 3 * IceFrame : 0.5f});
}

void GardenFieldFx::ZoneOpened(GardenZoneKind kind, Vec2 centre) {
    for (int i = 0; i < FxBits::Count(7); ++i) {
        const Vec2 velocity = Towards(Random::Range(0.f, 2 * Pi), Random::Range(1.2f, 2.6f)) + Vec2{0, 1.2f};
        Spawn({Bit::Shard, kind == GardenZoneKind::Frost ? 1 : 0, centre, velocity, 7, Random::Range(0.3f, 0.45f)});
    }
}

void GardenFieldFx::SurgeLanding(Vec2 at) {
    if (surgeTokens < 1) return;
    --surgeTokens;
    const Vec2 from = at + Vec2{Random::Range(-0.1f, 0.1f), 0.1f}, velocity{Random::Range(-0.2f, 0.2f), Random::Range(0.8f, 1.4f)};
    SpawnBubble(from, velocity, Random::Roll(0.3f) ? 1 : 0);
}

// A new column replaces one that still runs. The least duration keeps UpdateColumn from dividing
// by zero.
void GardenFieldFx::FizzColumn(float fromX, float toX, float seconds) { column = {Time::Now(), fromX, toX, std::max(0.05f, seconds), 0}; }

void GardenFieldFx::UpdateColumn(float seconds) {
    if (!column.start) return;
    const float way = float(Time::Now() - *column.start) / column.seconds;
    // Runs a little past its end: a column of 2 s stops after 2.1 s.
    if (way > 1.05f) {
        column.start.reset();
        return;
    }
    const Rect field = PlayfieldBounds::PlayfieldRect;
    // The fraction is carried over, so the density doesn't depend on the frame rate. At a
    // multiplier of 1, a frame of 1/60 s gives 7 bubbles; one of 1/144 s gives 2 and leaves about
    // 0.9 for the next.
    for (column.due += seconds * GameSettings::EffectMultiplier() * ColumnBubbles; column.due >= 1; --column.due) {
        const Vec2 at{Lerp(column.from, column.to, way) + Random::Range(-0.25f, 0.25f), Random::Range(field.Bottom(), field.Top())};
        const Vec2 velocity{Random::Range(-0.2f, 0.2f), Random::Range(1.2f, 2.4f)};
        const float size = Random::Value();
        SpawnBubble(at, velocity, size < 0.3f ? 2 : size < 0.6f ? 1 : 0);
    }
}

void GardenFieldFx::UpdatePieces(float seconds) {
    for (Piece& piece : pieces) {
        piece.age += seconds;
        // A bubble at its end turns into its pop and lives 0.09 s more. This has to come before
        // the erase below, or it would vanish without one.
        if (piece.age >= piece.life && piece.bit == Bit::Bubble) {
            piece.bit = Bit::Popped;
            piece.age = 0;
            piece.life = PopSeconds;
        }
        if (piece.bit == Bit::Popped) continue;
        piece.velocity.y -= piece.gravity * seconds;
        // Sideways speed decays by time and not by frame, to about 5% after one second.
        if (piece.bit == Bit::Bubble) piece.velocity.x *= std::exp(-3 * seconds);
        piece.at += piece.velocity * seconds;
    }
    std::erase_if(pieces, [](const Piece& piece) { return piece.age >= piece.life; });
}

Sprite* GardenFieldFx::PictureOf(const Piece& piece) {
    switch (piece.bit) {
        case Bit::Coin: return SpecialFruitArt::Coin();
        case Bit::Ice: return SpecialFruitArt::Ice(int(piece.age / IceFrame));
        case Bit::Bubble: return SpecialFruitArt::Bubble(piece.size);
        case Bit::Popped: return SpecialFruitArt::BubblePop();
        case Bit::Shard: return SpecialFruitArt::Crystal(piece.size == 1);
        default: return GardenSheet::Of(HoneyArt::Drop(piece.size == 0 ? 2 : 3));
    }
}

// On the field's texels.
void GardenFieldFx::DrawPieces() {
    mesh->Clear();
    for (const Piece& piece : pieces) {
        const Sprite* picture = PictureOf(piece);
        const Vec2 size = picture->PixelRect().Size();
        Vec2 corner = piece.at * Texels - size / 2;
        float alpha = 1;
        // Rounded, the sway is -1, 0 or 1 texel.
        if (piece.bit == Bit::Bubble) corner.x += Round(std::sin(piece.phase + float(Time::Now()) * piece.wobble));
        // Opaque for the first 70% of its life, as the value is clamped below; at 85% it is half
        // gone.
        if (piece.bit == Bit::Shard) alpha = (1 - piece.age / piece.life) / 0.3f;
        if (piece.bit == Bit::Coin) {
            // The rise slows towards its top: after 0.125 s the coin has done 4.5 of its 6 texels,
            // before rounding.
            const float left = 1 - Clamp01(piece.age / 0.25f);
            corner.y += Round((1 - left * left) * CoinRise);
            alpha = 1 - (piece.age - 0.35f) / 0.15f;
        }
        const Rect place{Round(corner.x) / Texels, Round(corner.y) / Texels, size.x / Texels, size.y / Texels};
        mesh->AddQuad(place, picture->UvRect(), Color{1, 1, 1, Clamp01(alpha)});
    }
    mesh->Changed();
}

} // namespace Marrowvane
