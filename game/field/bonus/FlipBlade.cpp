/*
 * Turns the sword's place, height, spin and zoom into the transforms, cut and colours of a stack
 * of sprites: blade, shine, two sets of shifted copies as outlines, and shadow, glow and shade
 * beside them. Build comes first, then ChooseSprite, which also fits the size. After that the
 * owner writes the public fields, calls Apply, and sets colours. ShowArrival and
 * FadeGlowWithHeight build on what Apply has just written, so they have to follow it. Plant and
 * PullOut switch between buried and free.
 */
#include "bonus/FlipBlade.h"

#include "engine/picture/Renderer.h"
#include "cutlery/CutleryShadow.h"
#include "kit/UiSprites.h"
#include "platform/FieldScale.h"
#include "run/CutleryTable.h"
#include "run/UpgradeSystem.h"

namespace Marrowvane {
namespace {

constexpr float HeightUnits = 3.6f, EmbedSeconds = 0.1f, PunchSeconds = 0.26f;
constexpr float InkPixels = 2.6f, RimPixels = 1.2f;  // how far the outlines reach, in the blade's own pixels
constexpr float ShadeSize = 1.8f, ShadeAlpha = 0.3f;
constexpr float ShadowWidth = 0.9f, ShadowAspect = 0.42f, ShadowTopSize = 0.5f, ShadowTopAlpha = 0.8f;
constexpr float PlantedShadowAlpha = 0.3f;  // its own light falls there
constexpr Color BladeTint{1, 0.97f, 0.85f}, InkColor{0.06f, 0.04f, 0.04f}, ShadowColor{0, 0, 0, 0.62f}, ShadeColor{0.05f, 0.02f, 0.03f};
// The diagonals have length 1 like the straight ones, so an outline is equally wide all round.
constexpr Vec2 Dirs[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {0.7071f, 0.7071f}, {-0.7071f, 0.7071f}, {0.7071f, -0.7071f}, {-0.7071f, -0.7071f}};

// The blade of the table, else the best piece that the player can have.
Sprite* FindSprite() {
    const UpgradeSystem* upgrades = UpgradeSystem::Instance;
    const CutleryTable* table = upgrades ? upgrades->Table() : nullptr;
    if (!table) return nullptr;
    if (Sprite* own = table->flipSwordSprite) return own;
    // Goes down from the highest tier, so the first hit is the best unlocked piece that has a
    // sprite.
    for (int tier = table->Count() - 1; tier >= 0; --tier)
        if (Sprite* sprite = table->Get(tier)->sprite; sprite && upgrades->IsUnlocked(table->Get(tier))) return sprite;
    return nullptr;
}

} // namespace

float FlipBlade::Height() { return HeightUnits * FieldScale::Value(); }
// The centre is half a height above the lower end, of which 0.24 is buried, so the ground line
// lies 0.26 heights below the centre. Height above the field is left out on purpose of the sum:
// the foot stays on the ground while the sword flies, and shadow and glow with it.
Vec2 FlipBlade::Foot() const { return ground - Vec2{0, Height() * (0.5f - EmbedFraction)}; }
Rect FlipBlade::Bounds() const { return blade->WorldBounds(); }
Sprite* FlipBlade::GetSprite() const { return blade->GetSprite(); }

void FlipBlade::Build(Node& parent, const FlipArt& art) {
    // Blade, shine and outlines hang under this node and turn and stretch as one. Shadow, glow and
    // shade hang beside it, as they must not spin along.
    root = Node::Create("BladeRoot", &parent);
    for (int i = 0; i < Directions; ++i) {
        ink[std::size_t(i)].renderer = FlipArt::Add(*root, "Ink" + std::to_string(i), -6, nullptr, art.Solid());
        rim[std::size_t(i)].renderer = FlipArt::Add(*root, "Rim" + std::to_string(i), -4, nullptr, art.Solid());
    }
    blade = FlipArt::Add(*root, "Blade", 0, nullptr, art.Clip());
    shine = FlipArt::Add(*root, "Shine", 1, nullptr, art.Clip());
    shadow = FlipArt::Add(parent, "Shadow", -44);
    CutleryShadow::ApplyLook(shadow);
    // Has to come after ApplyLook, since Add gave the shadow no sprite to compare.
    if (shadow->GetSprite() == UiSprites::Circle() && art.Solid()) shadow->SetMaterial(art.Solid());
    glow = FlipArt::Add(parent, "Glow", -40, art.glow, art.Light());
    shade = FlipArt::Add(parent, "Shade", -35, art.glow);
}

bool FlipBlade::ChooseSprite(const FlipArt& art) {
    Sprite* sprite = FindSprite();
    // With nothing from the table, the sprite of the last time stays; the painted blade is for
    // when there was none.
    if (!sprite) sprite = GetSprite() ? GetSprite() : art.fallbackBlade.Get();
    // The same sprite needs no new fit. If both are null this returns false, and the caller must
    // not show the sword.
    if (sprite == GetSprite()) return sprite;
    blade->SetSprite(sprite);
    shine->SetSprite(sprite);
    for (auto* copies : {&ink, &rim})
        for (Copy& copy : *copies) copy.renderer->SetSprite(sprite);
    Fit();
    return sprite;
}

// Makes it as high as it should be. The outlines are so many pixels of the sprite wide, however large these are.
void FlipBlade::Fit() {
    const Sprite* sprite = GetSprite();
    const float tall = sprite ? sprite->Bounds().height : 0;
    // Without a sprite or with a flat one the old fit stays, and nothing is divided by zero.
    if (tall <= 0.001f) return;
    // The painted blade is 96 pixels at 96 per unit, so 1 unit tall; at a field scale of 1 it is
    // scaled by 3.6.
    fittedScale = Height() / tall;
    fittedFieldScale = FieldScale::Value();
    const float pixel = 1 / std::max(1.f, sprite->PixelsPerUnit());
    for (std::size_t i = 0; i < Directions; ++i)
        for (auto [copies, width] : {std::pair{&ink, InkPixels}, {&rim, RimPixels}}) {
            // A copy that is shifted up must be cut lower in its own picture. On the painted blade
            // the upper ink copy sits 2.6 / 96 = 0.027 higher and gets a bias of −0.027: at a
            // share of 0.24 it is cut at 0.213, which is the same line.
            const Vec2 offset = Dirs[i] * (width * pixel);
            (*copies)[i].renderer->GetNode().SetLocalPosition(offset);
            (*copies)[i].bias = -offset.y / tall;
        }
    // No share equals −1, so the next SetClip sends the cut again, with the new biases.
    clip = -1;
}

void FlipBlade::SetClip(float share) {
    if (Approximately(share, clip)) return;
    clip = share;
    PushClip(blade, share);
    PushClip(shine, share);
    // At a share of 0 the bias is left out, or the copies that are shifted down would lose their
    // lower edge in the air.
    for (auto* copies : {&ink, &rim})
        for (Copy& copy : *copies) PushClip(copy.renderer, share > 0 ? share + copy.bias : 0);
}

void FlipBlade::PushClip(SpriteRenderer* renderer, float share) {
    static const ShaderId ClipY("_ClipY");
    // A small share plus a negative bias can fall below 0, hence the clamp.
    renderer->Values().SetFloat(ClipY, Clamp01(share));
}

void FlipBlade::Plant() {
    plantAt = Time::Real();
    // Ends a stretch that is still running, which would otherwise multiply with the wobble.
    punchAt = Time::LongAgo;
    planted = true;
}

void FlipBlade::PullOut() {
    // Puts the strike far into the past, which ends the wobble at once.
    plantAt = Time::LongAgo;
    planted = false;
    SetClip(0);
}

// Call it after changing any of the public fields. While planted, the cut grows from 0 to 0.24 in
// a tenth of a second, and the share of the height by which the sword has risen is taken off it.
// Both animations run on real time, so they don't follow the game clock of the phases.
void FlipBlade::Apply(float peak) {
    if (!Approximately(fittedFieldScale, FieldScale::Value())) Fit();

    // Stretched by a throw, wobbling after a strike.
    Vec2 squash{1, 1};
    if (const float p = float(Time::Real() - punchAt) / PunchSeconds; p >= 0 && p < 1) {
        // The sine is 0 at both ends, so the stretch starts and stops without a jump. Halfway s is
        // 0.8, which makes the sword 0.78 wide and 1.34 high.
        const float s = std::sin(Pi * p) * (1 - 0.4f * p);
        squash = {1 - 0.28f * s, 1 + 0.42f * s};
    }
    if (const float q = float(PlantedFor()) / PlantSeconds; q >= 0 && q < 1) {
        // Two full swings that die away. At an eighth of the time w is 0.57: 1.24 wide and 0.79
        // high.
        const float w = std::exp(-4.5f * q) * std::sin(4 * Pi * q);
        squash = squash * Vec2{1 + 0.42f * w, 1 - 0.36f * w};
    }
    // What rises out of the fruit shows more of itself.
    if (planted) SetClip(std::max(0.f, EmbedFraction * Clamp01(float(PlantedFor()) / EmbedSeconds) - height / Height()));
    root->SetPosition(Centre());
    root->SetAngle(spin);
    root->SetLocalScale(squash * (fittedScale * zoom));

    // 0 on the ground, 1 at the top of the arc. Callers pass a peak of 0 for a standing sword, so
    // the divisor has a floor.
    const float up = Clamp01(height / std::max(0.3f, peak)), tall = Height();
    const float width = tall * ShadowWidth * Lerp(1.f, ShadowTopSize, up);
    shadow->GetNode().SetPosition(CutleryShadow::OnTexel(Foot()));
    shadow->GetNode().SetLocalScale(CutleryShadow::QuadScale(shadow->GetSprite(), width, width * ShadowAspect));
    shadow->color = ShadowColor.WithAlpha(planted ? PlantedShadowAlpha : ShadowColor.a * Lerp(1.f, ShadowTopAlpha, up));
    // Kept for FadeGlowWithHeight. Halfway up a quarter of the glow is left.
    contact = (1 - up) * (1 - up);
    glow->GetNode().SetPosition(Foot());
    glow->GetNode().SetLocalScale(Vec2{1, 0.6f} * (tall * (1.25f - 0.5f * up)));
    shade->GetNode().SetPosition(Centre());
    shade->GetNode().SetLocalScale(tall * ShadeSize);
}

void FlipBlade::SetBody(float alpha, Color rimColor) {
    blade->color = BladeTint.WithAlpha(alpha);
    // At an alpha of 0.5, eight layers of 0.5 would cover 99.6 percent where they overlap; eight
    // of 0.125 cover about 66.
    const float edge = alpha * alpha * alpha;  // eight copies lie over each other
    for (Copy& copy : ink) copy.renderer->color = InkColor.WithAlpha(edge);
    for (Copy& copy : rim) copy.renderer->color = rimColor.WithAlpha(edge);
    shade->color = ShadeColor.WithAlpha(ShadeAlpha * alpha);
}

void FlipBlade::SetShine(float alpha) { shine->color.a = alpha; }
void FlipBlade::SetGlow(Color color) { glow->color = color; }
// Multiplies the alpha that SetGlow wrote, so it belongs once after each SetGlow.
void FlipBlade::FadeGlowWithHeight() { glow->color.a *= contact; }

void FlipBlade::ShowArrival(float alpha, float landed) {
    SetBody(alpha, Color::White());
    // Replaces the ink that SetBody has just set: the outline comes in white and cools to its dark
    // colour.
    for (Copy& copy : ink) copy.renderer->color = Lerp(InkColor, Color::White(), 1 - landed).WithAlpha(alpha);
    SetShine(alpha * (0.3f + 0.7f * (1 - landed)));
    SetGlow(Color::White().WithAlpha(0.95f - 0.55f * landed));
    glow->GetNode().SetPosition(Centre());
    glow->GetNode().SetLocalScale((3.4f - 2.15f * landed) * Height());
    // Multiplies the scale that Apply has just set. Without an Apply in between, a second call
    // would enlarge the shadow again.
    shadow->GetNode().SetLocalScale(shadow->GetNode().LocalScale() * zoom);
    shadow->color.a = alpha * ShadowColor.a;
}

void FlipBlade::Show(bool on) {
    for (SpriteRenderer* part : {blade.Get(), shine.Get(), shade.Get(), shadow.Get(), glow.Get()}) part->SetEnabled(on);
    for (auto* copies : {&ink, &rim})
        for (Copy& copy : *copies) copy.renderer->SetEnabled(on);
}

} // namespace Marrowvane
