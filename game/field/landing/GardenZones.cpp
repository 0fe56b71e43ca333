/*
 * Keeps up to three elliptical patches that raise the gold or damage of landings inside them, and
 * draws them as small pictures. Build must come first, since it ties each zone to the view that
 * Place and Hide use. Open places a patch, Sample and Covers judge positions, and Step ends old
 * patches and lets Show fit the picture to the grid. The painting itself waits for the camera's
 * begin-frame callback, where PaintAll repaints only what has changed. Judging doesn't depend on
 * drawing, so patches count even before they are seen.
 */
#include "landing/GardenZones.h"

#include "engine/core/Assets.h"
#include "engine/core/Mix.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Renderer.h"
#include "garden/GardenFieldFx.h"
#include "hud/GardenEffectChip.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/FruitGrid.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {
namespace {

constexpr int SortingOrder = -885;
constexpr float ExtraDelay = 0.12f, WantedDistance = 3, MostHitMarks = 10, HitMarksPerSecond = 10;
constexpr double OpenSeconds = 0.22;  // before it shows hit marks
constexpr float RingDelay = 0.11f, RingSeconds = 0.3f, RingTexels = 8, DissolveSeconds = 0.8f, Wash = 0.035f, MarginTexels = 24;

// Without a relic system the stat is 0, so Open adds no second patch.
double StatOf(RelicStat stat) { return RelicSystem::Instance ? double(RelicSystem::Instance->Stat(stat)) : 0; }

// The field less so much on each side; where there isn't room, its middle.
Rect RoomFor(Vec2 half) {
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    const auto side = [](float low, float length, float margin) {
        // A length of 10 with a margin of 2 leaves 6, starting 2 further in. With a margin of 6
        // nothing is left, and a range of zero length at the middle makes clamps and random picks
        // land there.
        return length > 2 * margin ? std::pair{low + margin, length - 2 * margin} : std::pair{low + length / 2, 0.f};
    };
    const auto [x, width] = side(field.x, field.width, half.x);
    const auto [y, height] = side(field.y, field.height, half.y);
    return {x, y, width, height};
}

// From the hand, as far as one can tell where it is.
float SquaredFromHand(Vec2 at) {
    if (TouchBrushes::Active()) {
        // If neither fingers nor cursors are known, the distance stays at the largest float: the
        // hand then rules out no spot, and PickCentre looks at the other zones alone.
        float nearest = std::numeric_limits<float>::max();
        if (TouchBrushes::LiveBrushCount() > 0) nearest = TouchBrushes::NearestFingerSq(at);
        if (TouchBrushes::CursorCount() > 0) nearest = std::min(nearest, TouchBrushes::NearestCursorSq(at));
        return nearest;
    }
    const auto pointer = PointerSource::WorldPosition();
    return pointer ? (*pointer - at).SqrLength() : std::numeric_limits<float>::max();
}

} // namespace

// Defined here because the header only declares Material, Mesh, Sprite and Texture, which the
// members own.
GardenZones::GardenZones() = default;
GardenZones::~GardenZones() = default;

void GardenZones::Build(Node& parent) {
    // Paint writes each zone's values into this copy and not into the loaded asset. If there is no
    // material, Step doesn't call Show, the renderers stay off and Paint isn't reached.
    if (const Material* look = Assets::Load<Material>("Materials/GardenZone")) material = look->Copy();
    else Log::Error("LandingSpecials: Materials/GardenZone도 Marrowvane/GardenZone 셰이더도 없다 — 설탕 · 서리 구역이 안 그려진다(판정은 돈다).");
    quad = Mesh::Create();
    // A unit square, which Paint stretches to the size of each patch.
    quad->AddQuad({0, 0, 1, 1}, {0, 0, 1, 1}, {255, 255, 255});
    quad->Changed();
    Camera::OnBeginFrame.Add(&parent, [this] { PaintAll(); });
    for (std::size_t i = 0; i < zones.size(); ++i) {
        // The tie between a zone and its view lasts: Place overwrites the rest of the zone but
        // carries this pointer over.
        zones[i].view = &views[i];
        views[i].renderer = Node::Create("GardenZone", &parent)->Add<SpriteRenderer>();
        views[i].renderer->SetOrder(SortingOrder);
        views[i].renderer->SetEnabled(false);
    }
}

void GardenZones::Open(GardenZoneKind kind, Vec2 centre) {
    const Rect room = RoomFor(Half());
    // Clamping to the room keeps the whole patch on the field, not just its centre.
    centre = PlayfieldBounds::InSight({Clamp(centre.x, room.Left(), room.Right()), Clamp(centre.y, room.Bottom(), room.Top())}, Half());
    Place(kind, centre, 0);
    if (GardenFieldFx::Instance) GardenFieldFx::Instance->ZoneOpened(kind, centre);
    GardenEffectChip::ShowZone(kind, centre + Vec2{0, Half().y});
    // The extra patch is picked after the first is placed, so that PickCentre keeps away from it
    // too.
    if (StatOf(RelicStat::ExtraZone) >= 1) Place(kind, PickCentre(), ExtraDelay);
}

void GardenZones::Place(GardenZoneKind kind, Vec2 centre, float popDelay) {
    // A free place, else that of the zone which would end first.
    Zone* slot = &zones[0];
    for (Zone& zone : zones) {
        if (!Lives(zone)) {
            slot = &zone;
            break;
        }
        if (zone.born + double(zone.lifetime) < slot->born + double(slot->lifetime)) slot = &zone;
    }
    // A slot taken from a living zone still has its renderer on, and would show the old patch
    // until the new one pops.
    Hide(*slot);
    // The whole zone is reset apart from its view. Lifetime runs from born, not from pops, so a
    // delayed patch is visible for that much less, yet it counts for landings at once. It lasts at
    // least half a second.
    const double now = Time::Now();
    *slot = {slot->view, true, kind, now, now + double(popDelay), std::max(Seconds(), 0.5f), centre, Half()};
    slot->open.Target = 1;
    slot->seed = Random::Range(1, 7);
    slot->hitMarks = MostHitMarks;
}

Vec2 GardenZones::PickCentre() const {
    const Rect room = RoomFor(Half());
    Vec2 best = room.Centre();
    // Below any squared distance, so the first try replaces the middle of the room as the
    // fallback.
    float farthest = -1;
    for (int attempt = 0; attempt < 8; ++attempt) {
        const float x = Random::Range(room.Left(), room.Right());
        const Vec2 at = PlayfieldBounds::InSight({x, Random::Range(room.Bottom(), room.Top())}, Half());
        float away = SquaredFromHand(at);
        for (const Zone& zone : zones)
            if (Lives(zone)) away = std::min(away, (zone.centre - at).SqrLength());
        // Distances are compared as squares: 3 units are 9. A spot 2.5 units from the hand has
        // 6.25 and is only remembered as the best so far, in case all eight tries fail.
        if (away >= WantedDistance * WantedDistance) return at;
        if (away > farthest) {
            best = at;
            farthest = away;
        }
    }
    return best;
}

bool GardenZones::Contains(const Zone& zone, Vec2 at, float pad) {
    const Vec2 off = at - zone.centre;
    // The offset is measured in half axes. With halves of 2 and 1, an offset of (1, 0.5) gives
    // 0.25 + 0.25 and is inside; (1.6, 0.8) gives 1.28 and is outside. The lower bound of 0.01
    // prevents a division by zero.
    return Vec2{off.x / std::max(zone.half.x + pad, 0.01f), off.y / std::max(zone.half.y + pad, 0.01f)}.SqrLength() <= 1;
}

// Patches of one kind don't add up.
void GardenZones::Sample(Vec2 at, double& goldFactor, double& damageFactor) {
    for (Zone& zone : zones) {
        if (!Lives(zone) || !Contains(zone, at)) continue;
        // The caller's values are only ever raised, so they should come in as 1. Sugar and frost
        // act on separate factors and can both apply where patches overlap.
        if (zone.kind == GardenZoneKind::Frost) damageFactor = std::max(damageFactor, frostDamage);
        else goldFactor = std::max(goldFactor, sugarGold);
        // From here on it is only about the visible mark; the factor above already holds. Marks
        // are rationed: ten at once, refilled by Step at ten per second, so dense landings don't
        // flood the field with effects.
        if (zone.hitMarks < 1 || Time::Now() - zone.pops < OpenSeconds || !GardenFieldFx::Instance) continue;
        --zone.hitMarks;
        GardenFieldFx::Instance->ZoneHit(zone.kind, at);
    }
}

bool GardenZones::Covers(Vec2 at, float pad) const {
    return std::any_of(zones.begin(), zones.end(), [&](const Zone& zone) { return Lives(zone) && Contains(zone, at, pad); });
}

bool GardenZones::TryFresh(float maxAge, Vec2& centre) const {
    const Zone* youngest = nullptr;
    for (const Zone& zone : zones)
        if (Lives(zone) && Time::Now() - zone.born < double(maxAge) && (!youngest || zone.born > youngest->born)) youngest = &zone;
    // Without a fresh zone the centre is set to zero, so callers must go by the answer.
    centre = youngest ? youngest->centre : Vec2{};
    return youngest != nullptr;
}

void GardenZones::Step() {
    for (Zone& zone : zones) {
        if (!zone.alive) continue;
        if (!Lives(zone)) {
            Hide(zone);
            continue;
        }
        zone.hitMarks = std::min(MostHitMarks, zone.hitMarks + HitMarksPerSecond * Time::Delta());
        if (Time::Now() >= zone.pops && material) Show(zone);
    }
}

void GardenZones::Show(Zone& zone) {
    const auto [corner, texels] = FruitGrid::Now();
    // The time step is capped at a thirtieth of a second, so that a long frame doesn't throw the
    // spring. An overshoot below zero is cut off, as grown scales the half axes.
    zone.grown = std::max(zone.open.Step(std::min(Time::Delta(), 1 / 30.f), 0), 0.f);
    const Vec2 half = zone.half * texels + Vec2{MarginTexels, MarginTexels} / 2, middle = (zone.centre - corner) * texels;
    // Rounded outwards to whole texels, so the picture lies on the fruit's grid. At 16 texels per
    // unit a half axis of 2 becomes 32 + 12 = 44; around 100.5 the picture runs from 56 to 145, 89
    // texels wide.
    const Rect place = Rect::FromEdges(std::floor(middle.x - half.x), std::floor(middle.y - half.y), std::ceil(middle.x + half.x), std::ceil(middle.y + half.y));

    View& view = *zone.view;
    view.place = {corner.x + place.x / texels, corner.y + place.y / texels, place.width / texels, place.height / texels};
    const int width = RoundToInt(place.width), height = RoundToInt(place.height);
    if (!view.picture || view.picture->Width() != width || view.picture->Height() != height) {
        view.picture = Texture::CreateTarget(width, height);
        view.sprite = Sprite::Create(view.picture, {0.5f, 0.5f}, 1);
        view.renderer->SetSprite(view.sprite);
        // A new picture is empty, so the remembered sum must not match and keep Paint from filling
        // it.
        view.painted = 0;
    }
    view.renderer->GetNode().SetPosition(view.place.Centre());
    view.renderer->GetNode().SetLocalScale(Vec2{1, 1} / texels);
    view.renderer->color = SurfaceRenderer::Instance ? SurfaceRenderer::Instance->Crowd().Light() : Color::White();
    view.renderer->SetEnabled(true);
}

// Only now it is known whether the field is seen in this frame.
void GardenZones::PaintAll() {
    if (!Picture::ShowsWorld()) return;
    for (const Zone& zone : zones)
        if (zone.alive && zone.view->renderer->EnabledSelf()) Paint(zone);
}

void GardenZones::Paint(const Zone& zone) {
    static const ShaderId Place("_Zone"), Anim("_ZoneAnim"), Kind("_ZoneKind");
    const auto [corner, texels] = FruitGrid::Now();
    const float age = float(Time::Now() - zone.born), ring = (float(Time::Now() - zone.pops) - RingDelay) / RingSeconds;

    Material& values = *material;
    // The centre is moved to the middle of its texel, as a position between texels would make the
    // shape uneven.
    values.SetVector(Place, {std::floor((zone.centre.x - corner.x) * texels) + 0.5f, std::floor((zone.centre.y - corner.y) * texels) + 0.5f,
                             zone.half.x * texels * zone.grown, zone.half.y * texels * zone.grown});
    // The first value runs from 0 to 1 in the last 0.8 s: with a lifetime of 5 and an age of 4.6
    // it is 0.5. The ring grows in whole steps from 1 texel while its strength falls; halfway it
    // is 5 texels at 0.5.
    values.SetVector(Anim, {SmoothStep(0, 1, (age - zone.lifetime + DissolveSeconds) / DissolveSeconds), age,
                            std::floor(Clamp01(ring) * RingTexels) + 1, ring >= 0 && ring < 1 ? 1 - ring : 0});
    values.SetVector(Kind, {zone.kind == GardenZoneKind::Frost ? 1.f : 0.f, float(zone.seed), Wash, 0});

    View& view = *zone.view;
    const Rect& place = view.place;
    Mix now;  // in a pause it stays as it is, and so does the field around it
    // The sum is taken after the values are set, since it must cover what this zone is about to
    // draw with. The material is shared, so the last zone's values are in it until then.
    now.Add(Picture::StateOf(*material));
    now.AddFields(place);
    if (std::exchange(view.painted, now.Sum()) == now.Sum()) return;
    DirectDrawing drawing(*view.picture);
    drawing.Projection(place);
    drawing.Draw(*quad, *material, 0, {place.width, 0, 0, place.height, place.x, place.y});
}

// The picture is kept, so the next zone in this slot can reuse it if the size fits.
void GardenZones::Hide(Zone& zone) {
    zone.alive = false;
    if (zone.view->renderer->EnabledSelf()) zone.view->renderer->SetEnabled(false);
}

void GardenZones::Clear() {
    for (Zone& zone : zones) Hide(zone);
}

} // namespace Marrowvane
