// How pickups look on their way: coins, shards of fruit, drops of juice, and plain chips for what has no picture.

#include "engine/core/Ease.h"
#include "engine/picture/Renderer.h"
#include "effects/art/EffectMaterials.h"
#include "pickups/JamShards.h"
#include "pickups/PickupSystem.h"

namespace Marrowvane {
namespace {

constexpr float Texels = JamShards::TexelsPerUnit;
// Moves a coordinate to the field's grid of 36 texels a unit: 1.01 is 36.36 texels, rounds to 36
// and gives 1.
float OnTexel(float v) { return RoundHalfUp(v * Texels) / Texels; }

// A pip with a dark rim, lit from the upper left; the pickup's colour tints it.
Texture* PaintChip() {
    constexpr int Size = 5;
    constexpr std::string_view Rows = ".ooo."
                                      "ossmo"
                                      "osmdo"
                                      "omddo"
                                      ".ooo.";
    Texture* texture = Texture::Create(Size, Size);
    texture->name = "PickupChip";
    const auto grey = [](char ink) {
        switch (ink) {
            case 's': return 255;
            case 'm': return 215;
            case 'd': return 165;
            default: return 70;
        }
    };
    // Rows is written from the top down, the texture from the bottom up: y = 0 reads from
    // character 20 on.
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x)
            if (const char at = Rows[std::size_t((Size - 1 - y) * Size + x)]; at != '.')
                texture->Pixels()[std::size_t(y * Size + x)] = {grey(at), grey(at), grey(at)};
    texture->Apply();
    return texture;
}

} // namespace

void PickupSystem::MakeLook() {
    mesh = Mesh::Create();
    mesh->name = "Pickups";
    // Set once by hand; FillMesh doesn't fit the bounds to what it draws.
    mesh->bounds = {-20, -12, 40, 24};
    chip = PaintChip();
    materials[0] = EffectMaterials::UnlitTransparent("Pickups (Instance)", chip);
    if (goldSprite) {
        materials[1] = EffectMaterials::UnlitTransparent("Gold Pickup (Instance)", goldSprite->GetTexture());
        coinUv = goldSprite->UvRect();
    }
    materials[2] = EffectMaterials::UnlitTransparent("Jam Shards (Instance)", JamShards::Atlas());
    auto* renderer = GetNode().GetOrAdd<MeshRenderer>();
    renderer->mesh = mesh.Get();
    renderer->SetOrder(sortingOrder);
    // A missing coin material is replaced by the chips' one, so that each of the three slots is
    // filled.
    for (int part = 0; part < 3; ++part) renderer->SetMaterial(materials[std::size_t(part)] ? materials[std::size_t(part)] : materials[0], part);
}

PickupSystem::Part PickupSystem::PartOf(const Pickup& pickup) const {
    // A shard number outweighs the kind. Gold without a coin material is drawn as a chip.
    return pickup.shard >= 0 ? Part::Shards : pickup.kind == Kind::Gold && materials[1] ? Part::Coins : Part::Chips;
}

PickupSystem::Pose PickupSystem::PoseOf(const Pickup& pickup, double now) const {
    // An arc that ends on the field …
    float t = float(now - pickup.spawnTime);
    // A hop of no length is skipped here, which also avoids dividing by zero.
    if (t < pickup.hopDuration) {
        const float u = t / pickup.hopDuration;
        const Vec2 ground = Lerp(pickup.start, pickup.land, Clamp01(Ease::OutQuad(u)));
        // The height is 0 at both ends and reaches hopHeight at u = 0.5; at u = 0.25 it is three
        // quarters of that.
        return {ground + Vec2{0, 4 * u * (1 - u) * pickup.hopHeight}};
    }
    // … one small bounce …
    t -= pickup.hopDuration;
    if (t < pickup.restDuration) {
        // The bounce takes a quarter of a second and peaks at 0.12 units halfway; for the rest of
        // the pause the pickup lies still.
        return {pickup.land + Vec2{0, 0.12f * std::sin(Clamp01(t * 4) * Pi)}};
    }
    // Seeds go no further by themselves and stay where they landed.
    if (pickup.kind == Kind::Seed) return {pickup.land};
    // … and a bent way to the counter, slow at first.
    float u = Clamp01((t - pickup.restDuration) / (pickup.flyDuration > 0 ? pickup.flyDuration : flyDuration));
    // Halfway through the flight u is 0.125, and the scale has sunk just to about 0.93; at the end
    // it is 0.45.
    u = u * u * u;
    const Vec2 end = TargetOf(pickup), bend = (end + pickup.land) / 2 + pickup.control;
    return {Bezier(pickup.land, bend, end, u), 1 - 0.55f * u};
}

void PickupSystem::LateUpdate() {
    // The last test lets one more fill run after the last pickup and drop are gone; without it
    // their quads would stay on the screen.
    if (pickups.empty() && drops.empty() && mesh->vertices.empty()) return;
    FillMesh(Time::Now());
    mesh->Changed();
}

void PickupSystem::FillMesh(double now) {
    // Set at each fill, because the atlas can be a new texture after JamShards::ResetStatics.
    materials[2]->SetTexture("_MainTex", JamShards::Atlas());
    mesh->Clear();
    // The order matches the material slots of MakeLook. A part without quads is still recorded, or
    // the later ones would get the wrong material.
    for (const Part part : {Part::Chips, Part::Coins, Part::Shards}) {
        const auto first = std::uint32_t(mesh->indices.size());
        for (const Pickup& pickup : pickups) {
            if (PartOf(pickup) != part) continue;
            const Pose pose = PoseOf(pickup, now);
            if (part == Part::Shards) AddShard(pickup, pose.at);
            else AddPlain(pickup, pose, part == Part::Coins ? coinUv : Rect{0, 0, 1, 1});
        }
        // Drops use the atlas's white texel, so they can share the shards' part.
        if (part == Part::Shards) AddDrops(now);
        mesh->parts.push_back({first, std::uint32_t(mesh->indices.size()) - first});
    }
}

// On the field it lies on the field's texels.
void PickupSystem::AddPlain(const Pickup& pickup, const Pose& pose, const Rect& uv) {
    const float edge = pickup.size * pose.scale;
    Vec2 corner = pose.at - Vec2{edge, edge} / 2;
    // Snaps the corner rather than the centre, so the edges meet the grid. A shrinking pickup in
    // flight moves freely.
    if (pose.scale >= 1) corner = {OnTexel(corner.x), OnTexel(corner.y)};
    mesh->AddQuad({corner.x, corner.y, edge, edge}, uv, pickup.color);
}

// Texel by texel on the field's grid.
void PickupSystem::AddShard(const Pickup& pickup, Vec2 at) {
    const JamShards::Shard& shard = JamShards::Get(pickup.shard);
    const auto [width, height] = JamShards::OrientedSize(shard, pickup.orient);
    // Halves are whole texels, so odd sizes stay on the grid too: a width of 7 reaches 3 texels
    // left and 4 right.
    const float left = OnTexel(at.x) - float(width / 2) / Texels, top = OnTexel(at.y) + float(height / 2) / Texels;
    mesh->AddQuad({left, top - float(height) / Texels, float(width) / Texels, float(height) / Texels}, {}, {255, 255, 255});
    const auto uv = JamShards::OrientUv(shard.uv, pickup.orient);
    // Replaces the empty uv of the quad just added; this relies on AddQuad's corners coming in
    // OrientUv's order.
    for (std::size_t i = 0; i < 4; ++i) mesh->vertices[mesh->vertices.size() - 4 + i].uv = uv[i];
}

void PickupSystem::AddDrops(double now) {
    for (const Drop& drop : drops) {
        const float age = float(now - drop.born);
        // Worked out from the age alone, so nothing is stored between frames. After half a second
        // a drop has fallen 1.39 units below its straight path.
        const Vec2 at = drop.at + drop.velocity * age + Vec2{0, -5.56f * age * age};
        mesh->AddQuad(Rect::Around({OnTexel(at.x), OnTexel(at.y)}, {1 / Texels, 1 / Texels}), {JamShards::WhiteUv.x, JamShards::WhiteUv.y, 0, 0}, drop.color);
    }
}

} // namespace Marrowvane
