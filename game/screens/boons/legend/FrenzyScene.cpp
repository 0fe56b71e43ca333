// Frenzy: two heartbeats, and rage closes in from the edges of the field.

#include "boons/legend/LegendScene.h"

#include <array>

namespace Marrowvane {
namespace {

// Seconds from the start. Step times the second sound and shake by it and restarts the beat's
// decay at it; the peaks in Anger keep times of their own and don't move with it.
constexpr float SecondBeat = 0.25f;
constexpr Color32 BeatLight{255, 214, 214}, Glowing = TexelArt::Rgb(0xff9a66), Dying = TexelArt::Rgb(0xb81e2e);

class FrenzyScene final : public LegendScene {
public:
    explicit FrenzyScene(const Cue& cue) : LegendScene(cue) {}
    float Length() const override { return 1.45f; }
    void Begin() override;
    bool Step(float dt) override;

private:
    struct Ember {
        Vec2 p, v;
        float at, life, wobble;
    };
    void Throw(Ember& ember, int side, const Rect& field);
    void DrawEmbers();
    static float Anger(float t);

    std::array<Ember, 12> embers;
    bool beaten = false, ended = false;
};

void FrenzyScene::Begin() {
    stage.Sound("frenzy", "beat");
    stage.Shake(0.15f);
    const Rect world = stage.VisibleField();
    const Vec2 corner = stage.Field().WorldToTexel({world.Left(), world.Top()}), end = stage.Field().WorldToTexel({world.Right(), world.Bottom()});
    // Twelve embers over four sides put three on each edge. Texels count downwards, so going from
    // Top to Bottom gives the rectangle a positive height.
    for (std::size_t i = 0; i < embers.size(); ++i) Throw(embers[i], int(i) % 4, {corner.x, corner.y, end.x - corner.x, end.y - corner.y});
}

// From the top, the right, the bottom or the left edge, inwards; y grows downwards.
void FrenzyScene::Throw(Ember& ember, int side, const Rect& field) {
    const float along = Between(0.08f, 0.92f), inset = Between(2, 8), speed = Between(50, 95) / 3, drift = Between(-5, 5);
    const float x = field.x + along * field.width, y = field.y + along * field.height;
    switch (side) {
        case 0: ember.p = {x, field.y + inset}, ember.v = {drift, speed}; break;
        case 1: ember.p = {field.x + field.width - inset, y}, ember.v = {-speed, drift}; break;
        case 2: ember.p = {x, field.y + field.height - inset}, ember.v = {drift, -speed}; break;
        default: ember.p = {field.x + inset, y}, ember.v = {speed, drift}; break;
    }
    ember.at = Between(0.02f, 0.75f);
    ember.life = Between(0.45f, 0.8f);
    ember.wobble = Between(0, 6.28f);
}

// Straight lines between the points, which must stay in order of time. At t = 0.16, halfway from
// 0.07 to 0.25, the result is 0.75; from 1.3 on it is 0.
float FrenzyScene::Anger(float t) {
    constexpr Vec2 curve[] = {{0, 0}, {0.07f, 1}, {0.25f, 0.5f}, {0.32f, 0.95f}, {0.6f, 0.6f}, {1.3f, 0}};
    for (std::size_t i = 1; i < std::size(curve); ++i)
        if (t < curve[i].x) return Lerp(curve[i - 1].y, curve[i].y, (t - curve[i - 1].x) / (curve[i].x - curve[i - 1].x));
    return 0;
}

bool FrenzyScene::Step(float dt) {
    if (At(beaten, SecondBeat)) {
        stage.Sound("frenzy", "beat2");
        stage.Sound("frenzy", "rage");
        stage.Shake(0.2f);
    }
    if (At(ended, 0.55f)) stage.Sound("frenzy", "tail");
    for (Ember& ember : embers) {
        // Until its time comes an ember waits at its edge, and DrawEmbers skips it because its age
        // is still negative.
        if (elapsed < ember.at) continue;
        ember.p += Vec2{ember.v.x + 6 * std::sin(9 * (elapsed + ember.wobble)), ember.v.y} * dt;
    }

    const bool calm = stage.Calm();
    // In calm mode the strength sinks evenly from 0.55 to 0 at 0.605 s. That ends the embers too,
    // since they are drawn only while it is above 0.
    const float anger = calm ? std::max(0.f, 0.55f - elapsed / 1.1f) : Anger(elapsed);
    // By 0.25 s the first beat has faded to about 0.04, under the 0.05 that still darkens; the
    // second then starts again from 1.
    const float beat = calm ? 0 : std::exp(-(elapsed - (elapsed >= SecondBeat ? SecondBeat : 0)) / 0.075f);
    if (beat > 0.05f) stage.Darken(BeatLight, 0.55f * beat);
    if (anger > 0) {
        stage.Rage(elapsed, anger, beat);
        DrawEmbers();
    }
    return elapsed <= Length();
}

void FrenzyScene::DrawEmbers() {
    for (const Ember& ember : embers) {
        const float age = (elapsed - ember.at) / ember.life;
        const int x = FloorToInt(ember.p.x), y = FloorToInt(ember.p.y);
        // The limit sinks from 1.15 to 0.15 over a life, so an old ember drops out on more and
        // more texels.
        if (age < 0 || age > 1 || TexelArt::BayerAt(x, y) > 1.15f - age) continue;
        stage.Field().Put(x, y, age < 0.45f ? Glowing : Dying);
    }
}

} // namespace

std::unique_ptr<LegendScene> LegendScene::Frenzy(const Cue& cue) { return std::make_unique<FrenzyScene>(cue); }

} // namespace Marrowvane
