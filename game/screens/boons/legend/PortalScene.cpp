// The crepe key: it flies from the card over the field, plunges into the fruit, turns, and the portal opens around it.

#include "boons/legend/LegendScene.h"

#include "engine/core/Ease.h"
#include "engine/picture/Camera.h"
#include "bonus/CrepeDimension.h"
#include "bonus/CrepeKeyArt.h"
#include "cutlery/CutlerySpawner.h"
#include "effects/DebrisColors.h"
#include "run/CutleryTable.h"

#include <deque>

namespace Marrowvane {
namespace {

constexpr int Scale = 2;  // of the key's picture
// Seconds since the start, in rising order except that Open falls within the time the key is
// stuck. PoseAt, PlayMoments and the drawing all go by them, so moving one shifts picture, sound
// and portal together.
constexpr float Away = 0.2f, Over = 0.62f, Plunge = 0.74f, Stuck = 0.8f, TurnFrom = 0.92f, Turned = 1.08f, Open = 1.12f, Sink = 1.18f, Sunk = 1.62f;
constexpr float Embedded = 4, Sinks = 6.3f;  // texels below the spot
constexpr float ShineSeconds = 0.35f;
constexpr Color32 Shadow = TexelArt::Rgb(0x14200a), Keyhole{122, 70, 96}, Ghost{255, 240, 184};

class PortalScene final : public LegendScene {
public:
    explicit PortalScene(const Cue& cue) : LegendScene(cue) {}
    float Length() const override { return 1.75f; }
    bool Ready() const override { return taken; }
    // Without a CrepeDimension the scene isn't taken and so never becomes ready. Nothing else in
    // this class sets the spot, though the flight, the hole and the opening all rely on it.
    bool TakePortal() override { return taken = CrepeDimension::Instance && CrepeDimension::Instance->BeginKey(spot); }
    void Begin() override;
    bool Step(float dt) override;
    void Abort() override;

private:
    struct Pose {
        Vec2 at;             // in the overlay's texels
        float heading;       // radians; down is a quarter turn
        Vec2 squash{1, 1};
        float scale = 1;
        float solid = 1;     // dissolves below 0.3
    };
    struct Chip {
        Vec2 p, v;
        float floor, life;
        Color32 color;
        float age = 0;
    };

    Pose PoseAt(float t) const;
    Pose InFlight(float u) const;
    float Shine() const;
    Vec2 ToField(Vec2 overlay) const;
    void PlayMoments();
    void ThrowChips();
    void DrawHole(const Pose& pose);
    void DrawChips(float dt);
    void DrawInFruit(const Pose& pose);
    void DrawInAir(const Pose& pose);
    void DrawKey(TexelLayer& layer, const Pose& pose, Vec2 at, std::function<bool(int, int)> clip);

    bool taken = false;
    Vec2 spot;            // in the world
    Vec2 hole;            // in the field's texels
    Sprite* fork = nullptr;
    Vec2 from, door;      // in the overlay's texels
    Vec2 way[4];          // of the flight
    // One flag for each moment in PlayMoments; opened also tells Abort whether the key still has
    // to be cancelled.
    bool stuck = false, clicked = false, turned = false, opened = false;
    std::optional<float> shineAt;
    std::deque<Pose> trail;  // the newest first
    std::vector<Chip> chips;
};

void PortalScene::Begin() {
    const CutleryTable* table = CutlerySpawner::Instance ? CutlerySpawner::Instance->Table() : nullptr;
    if (const CutleryDef* first = table ? table->Get(0) : nullptr) fork = first->sprite;
    const Rect picked = stage.ToOverlay(card);
    from = {picked.Centre().x, picked.y + 13.3f};
    door = stage.Overlay().WorldToOverlayTexel(spot);
    // Control points of a cubic curve, with y downwards: it leaves the card upwards, swings out to
    // the left and comes in from above, ending 50 texels over the door. The third point lies
    // almost straight above the last, so the key arrives nearly upright.
    way[0] = from + Vec2{0, -20};
    way[1] = from + Vec2{-23.3f, -146.7f};
    way[3] = door + Vec2{0, -50};
    way[2] = way[3] + Vec2{13.3f, -93.3f};
    stage.Sound("portal", "fly");
}

// --- Where the key is ---

PortalScene::Pose PortalScene::InFlight(float u) const {
    // Slow at both ends; the two halves meet at 0.5.
    const float e = u < 0.5f ? 2 * u * u : 1 - (2 - 2 * u) * (2 - 2 * u) / 2;
    // Repeated interpolation between the control points. The last two points, ab and bc, lie on
    // the curve's tangent, so they give the course as well as the position.
    const Vec2 a = Lerp(way[0], way[1], e), b = Lerp(way[1], way[2], e), c = Lerp(way[2], way[3], e), ab = Lerp(a, b, e), bc = Lerp(b, c, e);
    // Over the last part it turns down, the short way round.
    const float course = std::atan2(bc.y - ab.y, bc.x - ab.x), turn = SmoothStep(0, 1, (e - 0.8f) / 0.2f);
    // At e = 0.9 half of the turn is done: a course of 110 degrees becomes 110 - 20 * 0.5 = 100.
    // At the end the heading is exactly down, as the next stretch expects.
    return {Lerp(ab, bc, e), course + DeltaAngle(course * RadToDeg, 90) * DegToRad * turn};
}

// Depends only on the time and on the points set in Begin, so any moment can be asked for in any
// order.
PortalScene::Pose PortalScene::PoseAt(float t) const {
    constexpr float down = Pi / 2;
    if (t < Away) {
        const float u = t / Away, e = Ease::OutCubic(Clamp01(u));
        // The sine is zero at both ends, so the dip of 4.7 texels leaves no jump where the flight
        // takes over.
        return {.at = {from.x, Lerp(from.y, way[0].y, e) + 4.7f * std::sin(Pi * u)}, .heading = -down, .scale = 0.5f + 0.5f * e};
    }
    if (t < Over) return InFlight((t - Away) / (Over - Away));
    // Before plunging the key draws back upwards by 3.3 texels. The clamp keeps that height after
    // Plunge, so the fall starts where the key was last.
    const float drawnBack = way[3].y - 3.3f * Ease::OutCubic(Clamp01((t - Over) / (Plunge - Over))), deep = door.y + Embedded;
    if (t < Plunge) return {{way[3].x, drawnBack}, down};
    if (t < Stuck) {
        const float u = (t - Plunge) / (Stuck - Plunge);
        return {{door.x, Lerp(drawnBack, deep, u * u * u)}, down, {1 - 0.088f * u, 1 + 0.22f * u}};
    }
    if (t < Sink) {
        // The wobble makes two swings that die away within 0.3 s. The turn squeezes the width from
        // 1 through 0 to -1, which shows the mirrored picture like a half turn; the cube makes it
        // start slowly, with the edge seen at about 1.05 s.
        const float u = (t - Stuck) / 0.3f, wobble = u < 1 ? std::exp(-4 * u) * std::sin(4 * Pi * u) : 0, w = Clamp01((t - TurnFrom) / (Turned - TurnFrom));
        return {{door.x, deep}, down, {(1 + 0.29f * wobble) * std::cos(Pi * w * w * w), 1 - 0.32f * wobble}};
    }
    const float u = Clamp01((t - Sink) / (Sunk - Sink)), left = 1 - u * u;
    // The width stays at -1 because the key has already turned. Left goes from 1 to 0 and drives
    // depth, size and solidity alike: halfway through it is 0.75, which puts the key 4.58 texels
    // below the spot.
    return {{door.x, door.y + left * Embedded + (1 - left) * Sinks}, down + 0.3f * u, {-1, 1}, left, left};
}

// A gleam runs along it in flight, and once more when it has turned. Below 0 there is none.
float PortalScene::Shine() const {
    float u = -1;
    // Once the key has turned, its last gleam replaces those of the flight. In flight one starts
    // every 0.5 s and takes 0.35 s, which leaves a pause of 0.15 s.
    if (shineAt) u = (elapsed - *shineAt) / ShineSeconds;
    else if (elapsed >= Away && elapsed < Plunge) u = Repeat(elapsed - Away, 0.5f) / ShineSeconds;
    // Runs from -0.15 to 1.15, so the gleam enters and leaves beyond the ends of the key.
    return u >= 0 && u < 1 ? 1.3f * u - 0.15f : -1;
}

// The two layers have different grids, so the way leads through the world. Without a camera the
// point is returned unchanged.
Vec2 PortalScene::ToField(Vec2 overlay) const { return Camera::Main() ? stage.Field().WorldToTexel(stage.OverlayToWorld(overlay)) : overlay; }

bool PortalScene::Step(float dt) {
    if (elapsed >= Away && elapsed < Over) {
        trail.push_front(PoseAt(elapsed));
        if (trail.size() > 5) trail.pop_back();
    } else {
        trail.clear();
    }
    // Must come before PlayMoments, since the chips are thrown from the hole.
    hole = stage.Field().WorldToTexel(spot);
    PlayMoments();

    const Pose pose = PoseAt(elapsed);
    DrawHole(pose);
    DrawChips(dt);
    // From Plunge on the key belongs to the field, where the fruit can hide it; until then it
    // flies over everything. The limits meet, so it isn't drawn twice in a frame.
    if (elapsed >= Plunge && elapsed < Sunk) DrawInFruit(pose);
    if (elapsed < Plunge) DrawInAir(pose);
    return elapsed <= Length();
}

void PortalScene::PlayMoments() {
    if (At(stuck, Stuck)) {
        stage.Sound("portal", "stick");
        stage.Shake(0.14f);
        ThrowChips();
    }
    // Started early by the sound's own lead, so that its accent falls on the end of the turn.
    if (At(clicked, Turned - stage.Lead("portal", "click"))) stage.Sound("portal", "click");
    if (At(turned, Turned)) {
        shineAt = elapsed;
        stage.Shake(0.1f);
    }
    if (At(opened, Open)) {
        stage.Sound("portal", "open");
        stage.Shake(0.12f);
        if (CrepeDimension::Instance) CrepeDimension::Instance->OpenAtByKey(spot);
    }
}

void PortalScene::Abort() {
    // The key begun in TakePortal ends either by opening the portal or here. Once it has opened
    // there is nothing to take back.
    if (taken && !opened && CrepeDimension::Instance) CrepeDimension::Instance->CancelKey();
}

void PortalScene::ThrowChips() {
    DebrisColors colors;
    const bool known = colors.Read();
    for (int i = 0; i < 6; ++i) {
        // With y downwards, negative angles throw the chips up, at 50 to 110 texels per second.
        const float angle = Between(-0.92f * Pi, -0.08f * Pi), speed = Between(150, 330) / 3;
        Chip chip{.p = {hole.x + Between(-4, 4), hole.y}, .v = Vec2{std::cos(angle), std::sin(angle)} * speed};
        chip.floor = hole.y + Between(-1.3f, 4);
        // Picks shades 3 to 6; the minimum catches a draw of exactly 7. If the colours can't be
        // read, a fixed one serves.
        chip.color = known ? Color32(colors.rindShades[std::size_t(std::min(6, int(Between(3, 7))))]) : Color32(122, 154, 58);
        chip.life = Between(0.35f, 0.55f);
        chips.push_back(chip);
    }
}

// --- Drawing ---

void PortalScene::DrawHole(const Pose& pose) {
    if (elapsed >= 0.44f && elapsed < 1.22f) {
        // As the key comes nearer, the shadow shrinks from 10 to 6.7 texels and darkens from 0.08
        // to 0.3. Once the portal opens it fades within 0.1 s.
        const float near = Clamp01(1 - std::max(0.f, door.y - pose.at.y) / 106.7f), left = Clamp01(1 - (elapsed - Open) / 0.1f);
        TexelArt::Ellipse(stage.Field(), hole.x, hole.y, 10 - 3.3f * near, 3.7f - 1.4f * near, Shadow, (0.08f + 0.22f * near) * left);
    }
    if (elapsed >= Stuck && elapsed < 1.24f) TexelArt::Ellipse(stage.Field(), hole.x, hole.y + 0.33f, 5.33f, 1.33f, Keyhole, 0.8f);
}

void PortalScene::DrawChips(float dt) {
    for (Chip& chip : chips) {
        chip.v.y += 633 * dt;
        chip.age += dt;
        // A chip stops falling at its own floor but goes on sliding sideways. It stays in the list
        // after its life and is merely no longer drawn.
        chip.p = {chip.p.x + chip.v.x * dt, std::min(chip.floor, chip.p.y + chip.v.y * dt)};
        const int x = FloorToInt(chip.p.x), y = FloorToInt(chip.p.y);
        if (chip.age <= chip.life && TexelArt::BayerAt(x, y) <= 1 - chip.age / chip.life) stage.Field().Put(x, y, chip.color);
    }
}

// What is below the keyhole's line hides in it, until the portal opens around the key.
void PortalScene::DrawInFruit(const Pose& pose) {
    // Zero until the portal opens, then up to 15 texels within 0.3 s.
    const float opening = 15 * Ease::OutCubic(Clamp01(Clamp01((elapsed - Open) / 0.3f)));
    DrawKey(stage.Field(), pose, ToField(pose.at), [this, opening, solid = pose.solid](int x, int y) {
        // Below 0.3 the key dissolves texel by texel: at a solidity of 0.15, only thresholds under
        // 0.5 remain.
        if (solid < 0.3f && TexelArt::BayerAt(x, y) >= solid / 0.3f) return false;
        const Vec2 off = Vec2{float(x) + 0.5f, float(y) + 0.5f} - hole;
        return off.y < 0 || off.SqrLength() < opening * opening;
    });
}

void PortalScene::DrawInAir(const Pose& pose) {
    // One entry for each pose the trail can hold, so a longer trail needs more of them. The first
    // is skipped in the loop because the newest pose is the key itself.
    constexpr float ghosts[] = {1, 0.26f, 0.13f, 0.06f, 0.03f};
    if (const CrepeKeyArt::Key* key = CrepeKeyArt::Get(fork, Scale, -1, 0, stage.Calm()))
        for (std::size_t i = 1; i < trail.size(); ++i)
            key->image.Draw(stage.Overlay(), trail[i].at.x, trail[i].at.y, key->anchor.x, key->anchor.y,
                            {.k = trail[i].scale, .rot = trail[i].heading - Pi / 2, .alpha = ghosts[i], .tint = [](Color32& c) { return c = Ghost, true; }});
    DrawKey(stage.Overlay(), pose, pose.at, {});
}

void PortalScene::DrawKey(TexelLayer& layer, const Pose& pose, Vec2 at, std::function<bool(int, int)> clip) {
    const CrepeKeyArt::Key* key = CrepeKeyArt::Get(fork, Scale, Shine(), int(2 * elapsed), stage.Calm());
    // The picture points down when unrotated, so a quarter turn comes off the heading.
    if (key) key->image.Draw(layer, at.x, at.y, key->anchor.x, key->anchor.y,
                             {.k = pose.scale, .rot = pose.heading - Pi / 2, .sx = pose.squash.x, .sy = pose.squash.y, .clip = std::move(clip)});
}

} // namespace

std::unique_ptr<LegendScene> LegendScene::Portal(const Cue& cue) { return std::make_unique<PortalScene>(cue); }

} // namespace Marrowvane
