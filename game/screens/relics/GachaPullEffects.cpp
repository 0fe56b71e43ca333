/*
 * Draws the tickets, sparkles, capsules and dust of a running pull as plain quads, one batch for
 * each kind. Begin takes the script and fixes what stays the same for the whole show: the chip's
 * position, each ticket's offset and the places of the capsules. Render, called in every frame,
 * refreshes the machine's two openings and marks the batches; each batch then calls back into
 * Fill, which reads phase and progress from the script and emits the quads. The script is only
 * borrowed, so it must live until Clear or disabling drops the pointer.
 */
#include "relics/GachaPullEffects.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/Ease.h"
#include "engine/picture/Texture.h"
#include "effects/art/FxArt.h"
#include "effects/art/GardenSprites.h"
#include "garden/GachaMachineDisplay.h"
#include "kit/UiMotion.h"
#include "relics/GachaPullTimeline.h"

namespace Marrowvane {
namespace {

constexpr Vec2 Inlet{13.5f, 15}, Outlet{28, 7};  // of the machine's art
constexpr int SparksPerTicket = 3, SparklingTickets = 30, SparklingReduced = 8;
constexpr float CapsuleSize = 72, DustSeconds = 0.12f;
constexpr Color TicketInk{1, 0.9f, 0.55f}, SparkInk{1, 0.94f, 0.68f}, DustInk{1, 0.965f, 0.9f};

float Hash(int index, int salt) { return GachaPullTimeline::Hash(index, salt); }

// The corners run from -1 to 1, so the transform gets half the size as its scale. Corners and UVs
// go round in the same order from the lower left, with y upward in both.
void Quad(MeshBuilder& mesh, Vec2 centre, Vec2 size, float degrees, const Rect& uv, Color color) {
    const Affine place = Affine::Place(centre, degrees, size / 2);
    const Color32 ink = color;
    const int first = mesh.AddVertex(place.Apply({-1, -1}), ink, uv.Min());
    mesh.AddVertex(place.Apply({1, -1}), ink, {uv.Right(), uv.Bottom()});
    mesh.AddVertex(place.Apply({1, 1}), ink, uv.Max());
    mesh.AddVertex(place.Apply({-1, 1}), ink, {uv.Left(), uv.Top()});
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}

// How a thing gives way after it landed: squashed, then a little stretched, then at rest.
float SquashAt(float seconds) { return seconds < 0 || seconds > 0.6f ? 0 : UiMotion::Coefficients(SpringPreset::Pop, seconds).pp; }

// A ticket jumps out of its chip like a spring.
float Spray(float progress) {
    if (progress <= 0 || progress >= 1) return progress <= 0 ? 0 : 1;
    const bool reduced = UiMotion::Reduced();
    const SpringPreset preset = reduced ? SpringPreset::Snap : SpringPreset::Pop;
    const float span = reduced ? 0.2f : 0.14f;
    const auto way = [&](float seconds) { return 1 - UiMotion::Coefficients(preset, seconds).pp; };
    // The spring need not be at rest after `span` seconds. Dividing by the way it has made by then
    // lets the curve end at exactly 1 and join the fixed value returned above; the floor keeps the
    // divisor from zero.
    return way(span * progress) / std::max(way(span), 1e-4f);
}

} // namespace

// All quads of one kind.
class GachaPullEffects::Batch final : public Graphic {
public:
    Ref<GachaPullEffects> owner;
    Kind kind{};
    Ref<Texture> texture;
    Texture* MainTexture() const override { return texture; }
    void Fill(MeshBuilder& mesh) override {
        mesh.Clear();
        // The mesh is cleared first, so a batch that is still asked for its picture after Clear,
        // or with motion off, comes out empty instead of keeping its last quads.
        if (owner && owner->timeline && !UiMotion::Off()) owner->Fill(kind, mesh);
    }
};

GachaPullEffects* GachaPullEffects::Attach(Node* panel, GachaMachineDisplay* machine) {
    Node* node = Node::CreateRect("GachaPullEffects", panel);
    // With the panel's pivot and stretched over it, this node has the panel's own local
    // coordinates. Points found through panel->ToLocal can therefore go into the meshes as they
    // are, and the batches below are set up the same way for that reason.
    node->SetPivot(panel->Pivot());
    node->Stretch();
    node->Add<Canvas>()->takesPointers = false;
    node->Add<RectClip>();
    auto* effects = node->Add<GachaPullEffects>();
    effects->panel = panel;
    effects->machine = machine;
    // In the order of Kind, because the index is cast to it below. The children are created in
    // that order too, so a change in the enum changes both the names and what covers what.
    constexpr const char* names[] = {"TicketSparkles", "LandingDust", "Tickets", "Capsules"};
    for (std::size_t i = 0; i < effects->batches.size(); ++i) {
        Node* child = Node::CreateRect(names[i], node);
        child->SetPivot(panel->Pivot());
        child->Stretch();
        auto* batch = child->Add<Batch>();
        batch->owner = effects;
        batch->kind = Kind(i);
        batch->takesPointers = false;
        effects->batches[i] = batch;
    }
    node->SetActive(false);
    return effects;
}

Vec2 GachaPullEffects::PointOf(const Node& node) const { return panel->ToLocal(node.ToWorld(node.LocalRect().Centre())); }

// In every frame, as the machine wobbles.
void GachaPullEffects::FindMachine() {
    const Vec2 middle = panel->LocalRect().Centre();
    // Without a machine the tickets end 72 left of the panel's middle and the capsules start 72
    // above it.
    inlet = machine ? machine->ArtPointIn(*panel, Inlet) : middle + Vec2{-72, 0};
    outlet = machine ? machine->ArtPointIn(*panel, Outlet) : middle + Vec2{0, -72};
}

void GachaPullEffects::Begin(const GachaPullTimeline* script, const Node* chip, std::span<const Vec2> places, Vec2 overflowPlace) {
    // Before the checks, so that a refused script also ends whatever an earlier pull was still
    // showing.
    Clear();
    if (!script || script->Count() == 0 || !panel) return;
    timeline = script;
    overflow = overflowPlace;
    // Its size later tells which capsules have a place. With 50 results and 30 places, capsules 0
    // to 29 land and open, and 30 to 49 head for the overflow point.
    destinations.assign(places.begin(), places.begin() + std::min(std::ssize(places), std::ptrdiff_t(script->Count())));
    origin = chip ? PointOf(*chip) : panel->LocalRect().Centre();

    // Tickets fan out from straight down to the left, but never over the panel's edge.
    const Rect inside = panel->LocalRect().Grown(-27);
    bursts.resize(std::size_t(script->Count()));
    for (int i = 0; i < script->Count(); ++i) {
        const float fan = script->Count() > 1 ? float(i) / float(script->Count() - 1) : 0.5f;
        // At fan 0 the angle is -90 degrees, straight down; at fan 1 it is -189, just past the
        // left. A single ticket takes the middle, about -140. The hash adds up to 7 degrees either
        // way and makes the reach 66 to 96.
        const float angle = (Hash(i, 7) - 0.5f) * 0.25f - (0.5f + 0.55f * fan) * Pi, reach = 66 + 30 * Hash(i, 5);
        const Vec2 at = origin + Vec2{std::cos(angle), std::sin(angle)} * reach;
        // The clamp works on the point in the panel, but the offset from the chip is what is kept,
        // as the burst scales it from 0 up to 1.
        bursts[std::size_t(i)] = Vec2{Clamp(at.x, inside.Left(), inside.Right()), Clamp(at.y, inside.Bottom(), inside.Top())} - origin;
    }

    // A batch binds one texture. The UVs of all capsules are thus read from the texture of capsule
    // sprite 0, and their sprites have to share it.
    const Sprite *ticket = GardenSprites::Ticket(), *capsule = machine ? machine->CapsuleSprite(0) : nullptr;
    batches[int(Kind::Tickets)]->texture = ticket ? ticket->GetTexture() : nullptr;
    batches[int(Kind::Sparkles)]->texture = FxArt::Gleam().picture;
    batches[int(Kind::Capsules)]->texture = capsule ? capsule->GetTexture() : nullptr;
    for (const auto& batch : batches) batch->MarkMaterial();
    // Only now, since disabling the node drops the script: it has to be set after Clear and before
    // the first Render.
    GetNode().SetActive(true);
    Render();
}

void GachaPullEffects::Render() {
    if (!timeline) return;
    // The end of the script also lets go of it, and later calls return at once until the next
    // Begin.
    if (UiMotion::Off() || timeline->Phase() == GachaPullPhase::Complete) return Clear();
    reduced = UiMotion::Reduced();
    FindMachine();
    // Repeated in every frame, so a sibling that was brought to the front meanwhile does not cover
    // the flight.
    GetNode().MoveToFront();
    for (const auto& batch : batches) batch->MarkMesh();
}

void GachaPullEffects::Clear() {
    timeline = nullptr;
    GetNode().SetActive(false);
}

void GachaPullEffects::Fill(Kind kind, MeshBuilder& mesh) const {
    // Dust is drawn without a texture; the others need theirs. FillTickets and FillSparkles use
    // their sprite and sheet without a check of their own and rely on this one.
    if (!batches[std::size_t(kind)]->texture && kind != Kind::Dust) return;
    // The comparison with Eject leans on the order of the phases: capsules are drawn while
    // ejecting, arranging and revealing.
    const bool feeding = timeline->Phase() == GachaPullPhase::Tickets, ejecting = timeline->Phase() >= GachaPullPhase::Eject;
    switch (kind) {
        case Kind::Tickets: return feeding ? FillTickets(mesh) : void();
        case Kind::Sparkles: return feeding ? FillSparkles(mesh) : void();
        case Kind::Capsules: return ejecting ? FillCapsules(mesh) : void();
        case Kind::Dust: return ejecting && !reduced ? FillDust(mesh) : void();
    }
}

// --- Tickets ---

// Up and over into the slot.
Vec2 GachaPullEffects::TicketAt(int index, float progress) const {
    const Vec2 from = origin + bursts[std::size_t(index)] * (reduced ? 0.45f : 1);
    // The control point lies midway across and 90 above the higher of the two ends, so the path
    // rises first even when the chip is above the slot. With reduced motion that lift is gone.
    const Vec2 control{(inlet.x + from.x) / 2, std::max(from.y, inlet.y) + (reduced ? 0.f : 90.f)};
    return Bezier(from, control, inlet, Ease::InQuad(Clamp01(progress)));
}

void GachaPullEffects::FillTickets(MeshBuilder& mesh) const {
    const Sprite& ticket = *GardenSprites::Ticket();
    const float burst = timeline->BurstProgress(), spray = Spray(burst);
    for (int i = 0; i < timeline->Count(); ++i) {
        const float p = timeline->TicketAbsorbProgress(i);
        if (p >= 1) continue;
        // Until its own flight begins, a ticket rides on the burst. Both branches use the same
        // 0.45 for reduced motion, so the flight starts from where a finished burst leaves the
        // ticket.
        const Vec2 at = p > 0 ? TicketAt(i, p) : origin + bursts[std::size_t(i)] * (spray * (reduced ? 0.45f : 1));
        const float turn = reduced ? 0 : (137.5f * p * p + 28.6f * burst) * (i % 2 ? 1.f : -1.f);
        const Vec2 size = ticket.PixelRect().Size() * (UiMotion::Texel * (1 - 0.45f * p * p));
        // Opaque for most of the way and faded over the last 8 percent: at p = 0.96 the alpha is
        // one half.
        Quad(mesh, UiMotion::Snap(at), size, turn, ticket.UvRect(), TicketInk.WithAlpha(Clamp01((1 - p) / 0.08f)));
    }
}

// They trail behind some of the tickets, drift and sink.
void GachaPullEffects::FillSparkles(MeshBuilder& mesh) const {
    const FxArt::Sheet gleam = FxArt::Gleam();
    const float side = UiMotion::Texel * float(std::max(gleam.picture->Height() / gleam.rows, 1));
    const int arrived = timeline->TicketsArrived(), out = timeline->Count() - arrived, sparkling = std::min(out, reduced ? SparklingReduced : SparklingTickets);
    for (int s = 0; s < sparkling; ++s) {
        // Tickets arrive in index order, so those still out start at `arrived`, and the sparkling
        // ones are spread evenly over them. With 100 tickets, 40 of them in, 60 are out and 30
        // sparkle: 40, 42, 44 and so on. The wide product cannot overflow.
        const int i = arrived + int(std::int64_t(out) * s / sparkling);
        const float p = timeline->TicketAbsorbProgress(i);
        if (p <= 0 || p >= 1) continue;
        for (int j = 0; j < SparksPerTicket; ++j) {
            // Each spark repeats its life 5.5 times a second, a third of a cycle apart from its
            // neighbour and shifted by a hash for each ticket. Its age sets how far back it sits
            // on the ticket's own path, from 0.025 to 0.165 of the way.
            const float age = float(Repeat(timeline->Elapsed() * 5.5 + j / 3. + double(Hash(i, 8)), 1.0)), behind = p - 0.025f - 0.14f * age;
            if (behind <= 0) continue;
            const Vec2 drift{age * (Hash(i + j, 9) - 0.5f) * 30, age * age * -18};
            // The age can round up to 1 as a float, which would pick a frame past the last one;
            // hence the min.
            const float frame = 1.f / float(gleam.frames), at = float(std::min(FloorToInt(double(age) * gleam.frames), gleam.frames - 1));
            Quad(mesh, UiMotion::Snap(TicketAt(i, behind) + drift), {side, side}, 0, {at * frame, 0, frame, 1.f / float(gleam.rows)},
                 SparkInk.WithAlpha(Clamp01((1 - age) * 4)));
        }
    }
}

// --- Capsules ---

Vec2 GachaPullEffects::Destination(int index) const { return index < int(destinations.size()) ? destinations[std::size_t(index)] : overflow; }

void GachaPullEffects::FillCapsules(MeshBuilder& mesh) const {
    if (!machine) return;
    const int emitted = timeline->CapsulesEmitted(), revealed = timeline->Revealed(), placed = int(destinations.size());
    for (int i = 0; i < emitted; ++i) {
        const Rect uv = machine->CapsuleSprite(i)->UvRect();
        // The order of the tests matters: a revealed capsule has also finished its flight, so
        // opening is asked first. One without a place is drawn only while it flies, and so is gone
        // on arrival.
        if (i < revealed && i < placed) FillOpening(mesh, i, uv);
        else if (timeline->CapsuleFlightProgress(i) < 1) FillFlying(mesh, i, uv);
        else if (i < placed) FillLanded(mesh, i, uv);
    }
}

// In a high arc that differs for each, with one turn on the way.
void GachaPullEffects::FillFlying(MeshBuilder& mesh, int i, const Rect& uv) const {
    const float p = timeline->CapsuleFlightProgress(i), height = reduced ? 0.3f : 1;
    const Vec2 to = Destination(i);
    // The bend lies about a third of the way across, shifted by up to 190 to either side, and 220
    // to 390 above the outlet, or 140 above the target if that is higher. Reduced motion scales
    // shift and heights by 0.3.
    const Vec2 control{outlet.x + (to.x - outlet.x) * 0.35f + height * (Hash(i, 4) - 0.5f) * 380,
                       std::max(outlet.y + height * (220 + 170 * Hash(i, 6)), to.y + 140 * height)};
    const Vec2 at = Bezier(outlet, control, to, 0.65f * p + 0.35f * Ease::InOutCubic(p));
    // Progress times flight time gives the seconds since it left, so every capsule grows from half
    // to full size within 0.07 seconds, however long its flight is.
    const float size = CapsuleSize * (0.5f + 0.5f * Ease::OutCubic(Clamp01(p * timeline->CapsuleFlightSeconds(i) / 0.07f)));
    // A full turn, so it arrives upright, just as FillLanded draws it.
    const float turn = reduced ? 0 : p * (Hash(i, 11) < 0.5f ? -360.f : 360.f);
    const float alpha = i < int(destinations.size()) ? 1 : Clamp01((1 - p) * 5);
    Quad(mesh, UiMotion::Snap(at), {size, size}, turn, uv, Color::White().WithAlpha(alpha));
}

void GachaPullEffects::FillLanded(MeshBuilder& mesh, int i, const Rect& uv) const {
    const float squash = reduced ? 0 : 0.26f * SquashAt(timeline->CapsuleLandedFor(i));
    // The centre sinks by half the lost height, which keeps the foot in place. A squash of 0.26
    // makes the capsule 53.28 high and lowers it by 9.36, so its lower edge stays 36 below the
    // place.
    const Vec2 at = Destination(i) - Vec2{0, CapsuleSize / 2 * squash};
    Quad(mesh, UiMotion::Snap(at), Vec2{1 + squash, 1 - squash} * CapsuleSize, 0, uv, Color::White());
}

// The halves part and fade.
void GachaPullEffects::FillOpening(MeshBuilder& mesh, int i, const Rect& uv) const {
    const float p = timeline->CapsuleOpenProgress(i);
    if (p >= 1) return;
    // At p = 0 the halves' centres are 18 from the middle, a quarter of the capsule, so they join
    // into the whole one without a jump. At the end they are 64.8 away, or about 34 with reduced
    // motion.
    const Vec2 at = UiMotion::Snap(Destination(i)), apart{0, (0.25f + 0.65f * p * (reduced ? 0.35f : 1)) * CapsuleSize}, half{CapsuleSize, CapsuleSize / 2};
    const Color ink = Color::White().WithAlpha(1 - p);
    Quad(mesh, at + apart, half, 0, {uv.x, uv.Centre().y, uv.width, uv.height / 2}, ink);
    Quad(mesh, at - apart, half, 0, {uv.x, uv.y, uv.width, uv.height / 2}, ink);
}

void GachaPullEffects::FillDust(MeshBuilder& mesh) const {
    for (int i = 0; i < int(destinations.size()); ++i) {
        const float landed = timeline->CapsuleLandedFor(i);
        // The time is negative before landing. Afterwards the two specks move from 30 to almost 41
        // aside before they go.
        if (landed < 0 || landed >= DustSeconds) continue;
        const Vec2 foot = Destination(i) - Vec2{0, 30}, aside{30 + 90 * landed, 0};
        for (Vec2 at : {foot - aside, foot + aside}) Quad(mesh, UiMotion::Snap(at), {6, 6}, 0, {0, 0, 1, 1}, DustInk);
    }
}

} // namespace Marrowvane
