/*
 * Flies the pieces of a burst fruit as a fixed pool of sprites, each with a shadow. Throw claims
 * free wedges, and Step carries them on through Fly and Land, shows them through Place and frees
 * them through Drop once they have faded. A position is kept as a point on the ground and a height
 * above it, which lets the shadow stay below while the body rises. Build has to come first, as it
 * makes the renderers and pictures. aliveCount must match the living wedges, because Step does
 * nothing when it is 0.
 */
#include "effects/FruitWedges.h"

#include "engine/picture/Renderer.h"
#include "effects/JuiceStains.h"
#include "effects/MaterialBurst.h"

namespace Marrowvane {
namespace {

constexpr float Squash = 0.6f;  // the field is seen at an angle: what flies away from the eye looks shorter
// Bounce is the share of the falling speed that a bounce gives back, BounceFrom the falling speed
// above which there is one.
constexpr float Gravity = 16, Bounce = 0.32f, BounceFrom = 1.2f, FadeSeconds = 0.18f;
constexpr int Directions = 16;

} // namespace

void FruitWedges::Build(Node& parent, int order, int shadowOrder) {
    for (Sheet& sheet : sheets) {
        // SheetFor later bakes into this same picture, so the sprites are cut just once.
        sheet.picture = FxArt::BakeWedges({}, {});
        sheet.sprites = FxArt::WedgeSprites(sheet.picture);
    }
    Node* group = Node::Create("Wedges", &parent);
    for (Wedge& wedge : wedges) {
        wedge.renderer = Node::Create("Wedge", group)->Add<SpriteRenderer>();
        wedge.renderer->SetOrder(order);
        wedge.shadow = Node::Create("Shadow", group)->Add<SpriteRenderer>();
        wedge.shadow->SetOrder(shadowOrder);
        wedge.shadow->SetSprite(FxArt::GroundShadow());
        for (SpriteRenderer* part : {wedge.renderer.Get(), wedge.shadow.Get()}) part->SetEnabled(false);
    }
}

// Finds the sheet baked in these two colours, or bakes them over the one that was used longest
// ago. Unused sheets carry the time -1 and so go first.
int FruitWedges::SheetFor(Color32 rind, Color32 flesh) {
    std::size_t oldest = 0;
    for (std::size_t i = 0; i < sheets.size(); ++i) {
        Sheet& sheet = sheets[i];
        // The check of the time keeps a sheet that was never baked from matching by its default
        // colours.
        if (sheet.usedAt >= 0 && sheet.rind == rind && sheet.flesh == flesh) {
            sheet.usedAt = Time::Real();
            return int(i);
        }
        if (sheet.usedAt < sheets[oldest].usedAt) oldest = i;
    }
    Sheet& sheet = sheets[oldest];
    FxArt::BakeWedges(rind, flesh, sheet.picture);
    sheet.rind = rind;
    sheet.flesh = flesh;
    sheet.usedAt = Time::Real();
    return int(oldest);
}

void FruitWedges::Throw(Vec2 from, int count, int stainCount, const Fruit& fruit, const MaterialBurst& material) {
    if (count <= 0) return;
    // The material tints the colours before the lookup, and the whole throw shares one sheet.
    const int sheet = SheetFor(material.Tinted(fruit.rind), material.Tinted(fruit.flesh));
    const double now = Time::Real();
    int thrown = 0;
    for (Wedge& wedge : wedges) {
        if (thrown == count) break;
        if (wedge.alive) continue;
        // Everything but the two renderers falls back to its default, which also clears the bounce
        // and the rest of an earlier flight.
        wedge = {.renderer = wedge.renderer, .shadow = wedge.shadow, .alive = true};
        wedge.ground = from + Random::InUnitDisc() * 0.25f;
        const Vec2 way = Random::Direction();
        const float speed = material.chunkSpeed * Random::Range(1.6f, 4.8f);
        wedge.velocity = {way.x * speed, way.y * speed * Squash};
        wedge.height = 0.05f;
        // The rise follows the material half as strongly as the speed does: a chunkSpeed of 2
        // doubles the speed but lifts only 1.5 times as high a start speed.
        wedge.rise = (1 + (material.chunkSpeed - 1) * 0.5f) * Random::Range(3.2f, 5.4f);
        wedge.restFor = material.chunkLife * Random::Range(0.18f, 0.4f);
        wedge.sheet = sheet;
        wedge.shape = Random::Range(0, FxArt::WedgeShapes);
        wedge.direction = Random::Range(0, Directions);
        wedge.spin = Random::Value() < 0.5f ? 1 : -1;
        wedge.tumbleStep = Random::Range(0.035f, 0.06f);
        wedge.tumbleAt = now + double(wedge.tumbleStep);
        if (material.hueSpread > 0) wedge.tint = Lerp(wedge.tint, Color::FromHsv(Random::Value(), 0.55f, 1), material.hueSpread);
        wedge.leavesStain = thrown < stainCount;
        wedge.stainColor = fruit.stain;
        wedge.renderer->flipX = Random::Value() < 0.5f;
        wedge.renderer->SetEnabled(true);
        wedge.shadow->SetEnabled(true);
        // Placed at once, since the renderer still holds the position and sprite of its last use.
        Place(wedge, now);
        ++thrown;
    }
    aliveCount += thrown;
}

void FruitWedges::Step(JuiceStains& stains) {
    if (aliveCount == 0) return;
    const double now = Time::Real();
    for (Wedge& wedge : wedges) {
        if (!wedge.alive) continue;
        // An empty restAt means that the wedge is still moving, so it flies; otherwise it waits
        // out its rest and the fade.
        if (!wedge.restAt) Fly(wedge, Time::RealDelta(), now, stains);
        else if (now - *wedge.restAt >= double(wedge.restFor + FadeSeconds)) {
            Drop(wedge);
            // Drop leaves the count alone, so each caller has to settle it.
            --aliveCount;
            continue;
        }
        Place(wedge, now);
    }
}

void FruitWedges::Fly(Wedge& wedge, float dt, double now, JuiceStains& stains) {
    // Gravity changes the rise first, and the height then moves by the new value.
    wedge.rise -= Gravity * dt;
    wedge.height += wedge.rise * dt;
    wedge.ground += wedge.velocity * dt;
    if (wedge.height <= 0) Land(wedge, now, stains);
    if (now < wedge.tumbleAt) return;
    // A wedge turns by one sixteenth at most in a call, however long the frame was. The wrap keeps
    // the direction usable as an index in Place.
    wedge.direction = Mod(wedge.direction + wedge.spin, Directions);
    wedge.tumbleAt = now + double(wedge.tumbleStep * (wedge.bounced ? 2 : 1));
}

void FruitWedges::Land(Wedge& wedge, double now, JuiceStains& stains) {
    wedge.height = 0;
    // A wedge that falls at 5 leaves the ground at 5 * 0.32 = 1.6. The flag allows this once; the
    // second landing, or a first one no faster than 1.2, brings it to rest.
    if (wedge.rise < -BounceFrom && !wedge.bounced) {
        wedge.bounced = true;
        wedge.velocity *= 0.45f;
        wedge.rise *= -Bounce;
        return;
    }
    wedge.restAt = now;
    wedge.rise = 0;
    wedge.velocity = {};
    if (wedge.leavesStain) stains.Add(wedge.ground, Random::Value() < 0.35f ? JuiceStains::Medium : JuiceStains::Small, now, 2, wedge.stainColor);
}

void FruitWedges::Place(const Wedge& wedge, double now) {
    const bool rests = wedge.restAt.has_value();
    SpriteRenderer& body = *wedge.renderer;
    // The sprites lie shape by shape, WedgeTurns of them for each, and quarter turns of the node
    // supply the other directions. With 4 turns, direction 6 is sprite 2 turned by 90 degrees.
    // This fills the circle only while WedgeTurns is a quarter of Directions.
    body.SetSprite(sheets[std::size_t(wedge.sheet)].sprites[std::size_t(wedge.shape * FxArt::WedgeTurns + wedge.direction % FxArt::WedgeTurns)]);
    body.GetNode().SetPosition(wedge.ground + Vec2{0, wedge.height});
    body.GetNode().SetAngle(float(wedge.direction / FxArt::WedgeTurns) * 90);
    // Opaque until restFor has passed, then clear within FadeSeconds: 0.09 seconds into the fade
    // half is left.
    body.color = wedge.tint.WithAlpha(rests ? 1 - Clamp01(float(now - *wedge.restAt - double(wedge.restFor)) / FadeSeconds) : 1);
    wedge.shadow->GetNode().SetPosition(wedge.ground - Vec2{0, 0.12f});
    // The shadow thins from 0.28 on the ground to 0.08 at a height of 1.2 and above, and is gone
    // once the wedge rests.
    wedge.shadow->color = {0.1f, 0.05f, 0.04f, rests ? 0 : 0.28f - 0.2f * Clamp01(wedge.height / 1.2f)};
}

void FruitWedges::Drop(Wedge& wedge) {
    wedge.alive = false;
    wedge.renderer->SetEnabled(false);
    wedge.shadow->SetEnabled(false);
}

void FruitWedges::Clear() {
    for (Wedge& wedge : wedges)
        if (wedge.alive) Drop(wedge);
    aliveCount = 0;
}

} // namespace Marrowvane
