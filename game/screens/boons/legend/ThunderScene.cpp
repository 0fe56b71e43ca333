// Thunder: night falls, and four bolts strike the tallest cutlery, the last one a big one.

#include "boons/legend/LegendScene.h"

#include "engine/core/Ease.h"
#include "engine/picture/Camera.h"
#include "boons/legend/LightningBolt.h"
#include "cutlery/CutleryInstance.h"

#include <array>

namespace Marrowvane {
namespace {

using Phase = LightningBolt::Phase;
constexpr int Count = 4;
// Times are seconds on the scene's clock at which each bolt sets out; it lands later, once its own
// age reaches Hit. Both arrays go by the strike's index, so a larger Count needs a new entry in
// each.
constexpr float Times[Count] = {0.14f, 0.24f, 0.31f, 0.44f}, Semitones[Count] = {0, -2, 1, -4}, Hit = LightningBolt::LeadSeconds;
constexpr Color32 White{255, 255, 255}, Night{82, 90, 152}, CalmNight{150, 158, 205}, Flash = TexelArt::Rgb(0x2e3678), Scorch = TexelArt::Rgb(0x1d1736),
    RingLight = TexelArt::Rgb(0xc9d0ff), RayEnd = TexelArt::Rgb(0xb8c2ff), ArcStart = TexelArt::Rgb(0xe2e6ff), ArcEnd = TexelArt::Rgb(0x9aa4ff),
    SparkTail = TexelArt::Rgb(0x6f78e6);

class ThunderScene final : public LegendScene {
public:
    explicit ThunderScene(const Cue& cue) : LegendScene(cue) {}
    float Length() const override { return 1.3f; }
    void Begin() override;
    bool Step(float dt) override;

private:
    struct Spark {
        Vec2 p, v, before;
        float life, age = 0;
    };
    struct Strike {
        // Empty for a strike that goes into bare ground.
        Ref<CutleryInstance> target;
        Vec2 ground;            // in the world: where it strikes without a target
        Vec2 at;                // in texels, and the ground's line below
        float foot = 0;
        // Both count seconds, with -1 for not yet: age until the bolt sets out, arcsAt until the
        // first arcs are made.
        float age = -1, arcsAt = -1;
        bool hit = false;
        std::unique_ptr<LightningBolt> bolt;
        std::vector<Spark> sparks;
        std::vector<LightningBolt::Cells> arcs;
    };
    static bool Big(int index) { return index == Count - 1; }
    // Worked out from the age at every call, so the tint, the light on the target and the bolt's
    // own picture agree within a frame.
    LightningBolt::Moment MomentOf(int index) const { return LightningBolt::At(strikes[std::size_t(index)].age, Big(index), stage.Calm()); }
    void Locate(Strike& strike);
    void Move(int index, float dt);
    void Strikes(int index);
    void RenewArcs(Strike& strike, bool big);
    void Tint();
    void LightTarget(int index);
    void DrawGround(int index);
    void DrawFlare(const Strike& strike, bool big);

    std::array<Strike, Count> strikes;
};

void ThunderScene::Begin() {
    stage.Sound("thunder", "god");
    // There may be fewer targets than strikes. The strikes left over keep the random ground point
    // made below, at least 1 inside the field's sides and in the half that begins at field.y.
    const auto targets = stage.TallTargets(Count);
    const Rect field = stage.VisibleField();
    for (std::size_t k = 0; k < Count; ++k) {
        const float x = field.x + 1 + (field.width - 2) * Between(0, 1);
        strikes[k].ground = {x, field.y + 1 + (field.height / 2 - 1) * Between(0, 1)};
        if (k >= targets.size()) continue;
        strikes[k].target = targets[k];
        // Kept beside the target, so that Locate still has a place if the target is empty by the
        // time the bolt sets out.
        strikes[k].ground = targets[k]->GroundPoint();
    }
    // The big one always has the last target.
    if (!targets.empty()) {
        // With two targets, strikes 1 and 3 change places: 0 and 3 then have a target, 1 and 2 hit
        // the ground. The index relies on TallTargets giving no more than Count.
        Strike& last = strikes[targets.size() - 1];
        std::swap(last.target, strikes.back().target);
        std::swap(last.ground, strikes.back().ground);
    }
}

bool ThunderScene::Step(float dt) {
    // All strikes move before anything is drawn, since the tint and the pictures read their ages.
    // The drawing then goes from back to front: scorch marks, light on the targets, bolts, and
    // what the strikes leave.
    for (int i = 0; i < Count; ++i) Move(i, dt);
    Tint();
    TexelLayer& field = stage.Field();
    for (int i = 0; i < Count; ++i) {
        const Strike& strike = strikes[std::size_t(i)];
        // Below 0 until the strike lands, then the mark fades from 0.8 to nothing within 0.9
        // seconds.
        const float u = (strike.age - Hit) / 0.9f;
        if (u >= 0 && u < 1) TexelArt::Blob(field, strike.at.x, strike.foot + 1, Big(i) ? 7.3f : 5, Big(i) ? 2.7f : 2, Scorch, 0.8f * (1 - u));
    }
    for (int i = 0; i < Count; ++i) LightTarget(i);
    for (int i = 0; i < Count; ++i)
        if (strikes[std::size_t(i)].bolt) strikes[std::size_t(i)].bolt->Draw(field, MomentOf(i));
    for (int i = 0; i < Count; ++i)
        if (strikes[std::size_t(i)].hit) DrawGround(i);
    return elapsed <= Length();
}

void ThunderScene::Locate(Strike& strike) {
    const TexelLayer& field = stage.Field();
    const Vec2 ground = field.WorldToTexel(strike.target ? strike.target->GroundPoint() : strike.ground);
    strike.foot = ground.y;
    // Texel rows count downwards, so subtracting goes up: one texel above the top of the piece, or
    // 12 above the ground point if there is no piece. Move asks for this once, so the strike stays
    // where it was aimed even if the piece moves on.
    strike.at = strike.target ? field.WorldToTexel(strike.target->TopPoint()) - Vec2{0, 1} : ground - Vec2{0, 12};
}

void ThunderScene::Move(int index, float dt) {
    Strike& strike = strikes[std::size_t(index)];
    if (strike.age >= 0) {
        strike.age += dt;
    } else if (elapsed >= Times[index]) {
        strike.age = 0;
        Locate(strike);
        const Camera* camera = Camera::Main();
        // Ten texels beyond the upper edge of the view, so the bolt's start can't be seen. Without
        // a camera, row 0 stands in for that edge.
        const float sky = camera ? stage.Field().WorldToTexel({0, camera->WorldView().Top()}).y - 10 : -10;
        strike.bolt = std::make_unique<LightningBolt>(strike.at, sky, Big(index), Chance());
    }
    // Age can jump past Hit in a long frame, hence the comparison together with the flag, which
    // lets a strike land once.
    if (!strike.hit && strike.age >= Hit) Strikes(index);
    for (Spark& spark : strike.sparks) {
        // The old place is kept for the tail. Speed changes before place, and the positive pull is
        // downwards.
        spark.before = spark.p;
        spark.v.y += 566.7f * dt;
        spark.age += dt;
        spark.p += spark.v * dt;
    }
    // Counted from when the bolt sets out, not from when it lands. Until then the arcs get new
    // shapes every 0.045 seconds or so, which makes them flicker; in calm mode there are none.
    const float arcsEnd = Big(index) ? 0.42f : 0.3f;
    if (strike.age >= arcsEnd) strike.arcs.clear();
    else if (strike.hit && !stage.Calm() && (strike.arcsAt < 0 || strike.age - strike.arcsAt >= 0.045f)) RenewArcs(strike, Big(index));
}

void ThunderScene::Strikes(int index) {
    Strike& strike = strikes[std::size_t(index)];
    const bool big = Big(index);
    strike.hit = true;
    stage.Shake(big ? 0.7f : 0.32f);
    if (index == 0) {
        stage.Sound("thunder", "crack1");
        stage.Sound("thunder", "rumble");
    } else {
        stage.Sound("thunder", "strike", Semitones[index]);
    }
    stage.Sound("thunder", "spark", 0, index);
    for (int i = big ? 16 : 10; i > 0; --i) {
        // Negative angles point up, so the sparks fan out over the upper half, short of level. The
        // fastest of the big bolt starts at 760 / 3, about 253 texels a second, and straight up
        // would climb some 56 texels.
        const float angle = Between(-0.95f * Pi, -0.05f * Pi), speed = Between(260, big ? 760 : 620) / 3;
        strike.sparks.push_back({.p = strike.at, .v = Vec2{std::cos(angle), std::sin(angle)} * speed, .before = strike.at, .life = Between(0.25f, 0.5f)});
    }
}

// Small bolts crawl down the piece and over the ground.
void ThunderScene::RenewArcs(Strike& strike, bool big) {
    strike.arcsAt = strike.age;
    strike.arcs.clear();
    // The cells are stored, not the path, so an arc keeps its shape in each frame until the next
    // renewal.
    const auto arc = [&](Vec2 from, Vec2 to, float rough) { strike.arcs.push_back(TexelArt::Raster(TexelArt::BoltPath(from, to, rough, 2, Chance()))); };
    for (int i = big ? 3 : 2; i > 0; --i) {
        // Arcs start in the upper 80% of the way down and end at most 2 texels below the foot. For
        // a strike without a target that way is 12 texels: the start is at most 9.6 below the top,
        // the end at most 14.
        const float y = strike.at.y + (strike.foot - strike.at.y) * Between(0, 0.8f);
        const Vec2 from{strike.at.x + Between(-2.7f, 2.7f), y};
        const float x = strike.at.x + Between(-5.3f, 5.3f);
        arc(from, {x, std::min(strike.foot + 2, y + Between(8, 16.7f))}, 0.3f);
    }
    const float x = strike.at.x + Between(-14.7f, 14.7f);
    arc({strike.at.x, strike.foot}, {x, strike.foot + Between(-2, 3.3f)}, 0.35f);
}

// The night lifts while a bolt is bright.
void ThunderScene::Tint() {
    // Full night from 0.1 to 0.75 seconds, gone at 1.05.
    const float night = elapsed < 0.1f ? elapsed / 0.1f : elapsed < 0.75f ? 1 : std::max(0.f, 1 - (elapsed - 0.75f) / 0.3f);
    // Calm mode leaves here, before any flash is worked out, and so has a paler night and no
    // brightening.
    if (stage.Calm()) return stage.Darken(TexelArt::Mix(White, CalmNight, night));
    float flash = 0;
    for (int i = 0; i < Count; ++i) {
        const Phase phase = MomentOf(i).phase;
        if (phase == Phase::Dim) flash = std::max(flash, 0.12f);
        // The strongest bolt counts; they don't add up. A fresh small one gives 0.75, which leaves
        // 1 - 0.75 * 0.75 = 0.44 of the night and brightens by 0.41. After its first 0.045 seconds
        // it gives 0.45.
        if (phase == Phase::Bright) flash = std::max(flash, (Big(i) ? 1 : 0.75f) * (strikes[std::size_t(i)].age < (Big(i) ? 0.05f : 0.045f) ? 1 : 0.6f));
    }
    stage.Darken(TexelArt::Mix(White, Night, night * (1 - 0.75f * flash)));
    stage.Brighten(Flash, 0.55f * flash);
}

void ThunderScene::LightTarget(int index) {
    // Null for a strike into bare ground, and handed on to LightUp as it is.
    const CutleryInstance* target = strikes[std::size_t(index)].target;
    const LightningBolt::Moment now = MomentOf(index);
    const auto body = [&](float alpha) { stage.LightUp(target, LegendStage::Glow::Body, alpha); };
    switch (now.phase) {
        case Phase::Bright: return body(1);
        case Phase::Soft: return body(0.45f);
        case Phase::Dim: return body(0.5f);
        case Phase::Glow:
            body(0.3f * now.progress);
            return stage.LightUp(target, LegendStage::Glow::BlueHalo, 0.4f + 0.6f * now.progress);
        default: return;
    }
}

// What a strike leaves: a ring, a flare, arcs and sparks.
void ThunderScene::DrawGround(int index) {
    const Strike& strike = strikes[std::size_t(index)];
    const bool big = Big(index);
    TexelLayer& field = stage.Field();
    if (const float u = (strike.age - Hit) / 0.18f; u < 1) {
        // The big ring grows from 18 / 3 = 6 to 102 / 3 = 34 texels, a small one from 4 to about
        // 21, fast at first. The check for u < 1 also keeps the base of the power below from going
        // negative.
        const float radius = ((big ? 18 : 12) + (big ? 84 : 50) * Ease::OutCubic(Clamp01(u))) / 3;
        TexelArt::FadeRing(field, strike.at.x, strike.foot + 1, radius, 0.36f * radius, u < 0.5f ? 2 : 1, RingLight,
                           u < 0.3f ? 1 : std::pow(1 - (u - 0.3f) / 0.7f, 1.5f));
    }
    DrawFlare(strike, big);
    for (const auto& arc : strike.arcs)
        for (const TexelArt::PathCell& cell : arc) field.Put(cell.x, cell.y, cell.f < 0.5f ? ArcStart : ArcEnd);
    for (const Spark& spark : strike.sparks) {
        // Burnt out sparks stay in the list and are merely skipped.
        if (spark.age > spark.life) continue;
        // The tail goes first, so the head wins where both fall on one texel.
        field.Put(FloorToInt(spark.before.x), FloorToInt(spark.before.y), SparkTail);
        field.Put(FloorToInt(spark.p.x), FloorToInt(spark.p.y), spark.age < 0.4f * spark.life ? White : RayEnd);
    }
}

void ThunderScene::DrawFlare(const Strike& strike, bool big) {
    const float u = (strike.age - Hit) / 0.14f;
    if (stage.Calm() || u >= 1) return;
    const int x = FloorToInt(strike.at.x), y = FloorToInt(strike.at.y);
    // Rays shrink to nothing in 0.14 seconds. The big flare starts with straight rays of 8 texels
    // and slanted ones of 5, a small one with 5 and 3.
    const int straight = RoundToInt((1 - u) * (big ? 8 : 5)), slanted = RoundToInt(0.6f * float(straight));
    stage.Field().FillRect(x - 1, y - 1, 2, 2, White);
    for (int dy = -1; dy <= 1; ++dy)
        for (int dx = -1; dx <= 1; ++dx) {
            const int length = dx && dy ? slanted : dx || dy ? straight : 0;
            // The inner half of a ray is white: texels 1 to 4 of 8.
            for (int i = 1; i <= length; ++i) stage.Field().Put(x + i * dx, y + i * dy, 2 * i <= length ? White : RayEnd);
        }
}

} // namespace

std::unique_ptr<LegendScene> LegendScene::Thunder(const Cue& cue) { return std::make_unique<ThunderScene>(cue); }

} // namespace Marrowvane
