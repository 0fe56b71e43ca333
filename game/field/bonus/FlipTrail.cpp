/*
 * Draws what the sword leaves behind from fixed pools of renderers that Build makes once.
 * DropGhost, Ring and Streak start a piece by noting its birth on the real clock and switching its
 * renderer on; Step then works out each look from the age and switches it off at the end, so the
 * enabled flag is the mark of a live piece. Sparks are handed to a particle system, which ages
 * them itself. Build has to run first, since the other methods use the renderers unchecked.
 */
#include "bonus/FlipTrail.h"

#include "engine/picture/Particles.h"
#include "bonus/FlipBlade.h"
#include "effects/art/EffectMaterials.h"
#include "platform/FieldScale.h"
#include "platform/GameSettings.h"

namespace Marrowvane {
namespace {

constexpr float WaveSeconds = 0.34f, StreakSeconds = 0.22f;

// With the flips, ghosts come faster, last longer and are thicker.
struct Between { float cool, hot; float At(int flips) const { return Lerp(cool, hot, float(flips) / 12); } };
// At 6 flips the values lie halfway: a ghost every 0.0325 s, living 0.335 s, with alpha 0.525.
constexpr Between GhostInterval{0.045f, 0.02f}, GhostLife{0.22f, 0.45f}, GhostAlpha{0.45f, 0.6f};

// Who can't bear flashes sees golden light, and little of it.
Color Bearable(Color tint) {
    if (!GameSettings::ReduceFlashing()) return tint;
    return Lerp(tint, FlipArt::Gold, 0.6f).WithAlpha(0.4f * tint.a);
}

} // namespace

FlipTrail::FlipTrail() = default;
FlipTrail::~FlipTrail() = default;

void FlipTrail::Build(Node& parent, const FlipArt& art) {
    for (std::size_t i = 0; i < ghosts.size(); ++i) ghosts[i].renderer = FlipArt::Add(parent, "Ghost" + std::to_string(i), -20, nullptr, art.Solid());
    for (std::size_t i = 0; i < waves.size(); ++i) waves[i].renderer = FlipArt::Add(parent, "Shockwave" + std::to_string(i), -30, art.ring);
    streak = FlipArt::Add(parent, "Streak", -10, art.streak);

    sparks = Node::Create("FlipSparks", &parent)->Add<ParticleSystem>();
    sparks->capacity = 500;
    sparks->gravity = 0.5f;
    sparks->sizeOverLife.keys = {{0, 1}, {0.6f, 0.6f}, {1, 0}};
    sparks->colorOverLife.keys = {{0, Color::White()}, {0.6f, Color::White()}, {1, Color::White().WithAlpha(0)}};
    sparks->SetOrder(FlipArt::Order - 15);
    sparkMaterial = EffectMaterials::UnlitTransparent("FlipSparks (Instance)", art.spark);
    sparks->SetMaterial(sparkMaterial);
}

void FlipTrail::DropGhost(const FlipBlade& blade, Color tint, int flips) {
    const double now = Time::Real();
    // What is left over of the interval is not carried on: at 60 frames a second and no flips,
    // 0.045 s means every third frame.
    if (now - lastGhostAt < double(GhostInterval.At(flips))) return;
    lastGhostAt = now;
    Ghost& ghost = ghosts[nextGhost];
    // The oldest ghost is reused. At 12 flips one lives 0.45 s and they come 0.02 s apart, so
    // about 23 are out at once and 24 are enough.
    nextGhost = (nextGhost + 1) % ghosts.size();
    ghost.born = now;
    ghost.life = GhostLife.At(flips);
    ghost.alpha = GhostAlpha.At(flips);
    ghost.renderer->SetSprite(blade.GetSprite());
    ghost.renderer->color = tint.WithAlpha(ghost.alpha);
    Node& node = ghost.renderer->GetNode();
    node.SetPosition(blade.Root().Position());
    node.SetAngle(blade.Root().Angle());
    node.SetLocalScale(blade.Root().LocalScale());
    ghost.renderer->SetEnabled(true);
}

// It clears the ghosts that are out but holds back no later ones; DropGhost goes on as before.
void FlipTrail::DropNoGhosts() {
    for (Ghost& ghost : ghosts) ghost.renderer->SetEnabled(false);
}

void FlipTrail::Ring(Vec2 at, float size, Color tint) {
    Wave& wave = waves[nextWave];
    nextWave = (nextWave + 1) % waves.size();
    // A fourth ring within 0.34 s takes over the first. Scale and colour stay as the renderer last
    // had them until Step runs.
    wave = {wave.renderer, Time::Real(), size, tint};
    wave.renderer->GetNode().SetPosition(at);
    wave.renderer->SetEnabled(true);
}

void FlipTrail::Streak(Vec2 at, Vec2 way, float length, Color tint) {
    // Only the direction of the way counts, and below a length of 0.01 it is taken to have none.
    if (way.SqrLength() < 1e-4f) return;
    streakBorn = Time::Real();
    streakLength = length;
    streakTint = tint;
    streak->GetNode().SetPosition(at);
    streak->GetNode().SetAngle(std::atan2(way.y, way.x) * RadToDeg);
    streak->SetEnabled(true);
}

void FlipTrail::Burst(Vec2 at, int count, float speed, Vec2 bias) {
    const int sparksNow = std::max(1, RoundToInt(float(count) * GameSettings::EffectMultiplier()));
    const float whitening = GameSettings::ReduceFlashing() ? 0.25f : 1;
    for (int i = 0; i < sparksNow; ++i) {
        Vec2 way = Random::InUnitDisc().Normalized();
        // With a bias of length 1 the sparks keep within about 39 degrees of it, as a unit vector
        // is added to one of 1.6.
        if (bias.SqrLength() > 1e-4f) way = (way + bias * 1.6f).Normalized();
        const float quick = Random::Range(0.4f * speed, speed), size = Random::Range(0.18f, 0.42f) * FieldScale::Value() * 1.6f;
        const float life = Random::Range(0.35f, 0.8f);
        const Color color = Lerp(FlipArt::Gold, Color::White(), whitening * Random::Value());
        sparks->Emit({.position = at, .velocity = way * quick, .life = life, .size = {size, size}, .color = color, .angle = Random::Range(0.f, 90.f)});
    }
}

void FlipTrail::Step() {
    const double now = Time::Real();
    for (Ghost& ghost : ghosts) {
        if (!ghost.renderer->EnabledSelf()) continue;
        const float left = 1 - float(now - ghost.born) / ghost.life;
        ghost.renderer->color.a = ghost.alpha * left * left;
        if (left <= 0) ghost.renderer->SetEnabled(false);
    }
    for (Wave& wave : waves) {
        if (!wave.renderer->EnabledSelf()) continue;
        const float left = 1 - float(now - wave.born) / WaveSeconds, faded = left * left;
        // It grows fast, then slows: 0.2 of its size at birth, 1.325 at half its life, 1.7 at the
        // end.
        wave.renderer->GetNode().SetLocalScale(wave.size * (0.2f + 1.5f * (1 - faded)));
        wave.renderer->color = Bearable(wave.tint.WithAlpha(0.9f * faded));
        if (left <= 0) wave.renderer->SetEnabled(false);
    }
    // This return ends the method, so a step for any other piece belongs above it.
    if (!streak->EnabledSelf()) return;
    const float age = float(now - streakBorn) / StreakSeconds;
    streak->GetNode().SetLocalScale({streakLength * (0.5f + 0.75f * age), 0.22f * FlipBlade::Height() * (1 - age)});
    streak->color = Bearable(streakTint.WithAlpha(0.85f * (1 - age)));
    if (age >= 1) streak->SetEnabled(false);
}

void FlipTrail::Hide() {
    DropNoGhosts();
    for (Wave& wave : waves) wave.renderer->SetEnabled(false);
    streak->SetEnabled(false);
}

void FlipTrail::ClearSparks() { sparks->Clear(); }

} // namespace Marrowvane
