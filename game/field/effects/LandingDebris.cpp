#include "effects/LandingDebris.h"

#include "platform/GameSettings.h"
#include "platform/IntensityDirector.h"
#include "surfaces/SurfaceTier.h"

namespace Marrowvane {

using enum BitShape;
using Look = BitLook;
constexpr int Snap = Look::Snap, SnapHop = Look::Snap | Look::Hop, SnapGrow = Look::Snap | Look::Grow, Grow = Look::Grow, SnapTwinkle = Look::Snap | Look::Twinkle;
constexpr auto AnyWay = Look::AnyWay, AlongWay = Look::AlongWay, Tilted = Look::Tilted, Upright = Look::Upright;

static Vec2 Around(float speed) { return BitThrow::Around(speed); }
static Vec2 Just(float value) { return {value, value}; }
static constexpr Vec2 Pixels{2 / 36.f, 4 / 36.f};  // two and four texels

LandingDebris::LandingDebris(DebrisBits& bits, const DebrisColors& colors, Vec2 at, float intensity)
    : bits(bits), c(colors), at(at), k(Clamp01(intensity)), density(Clamp01(IntensityDirector::Density())) {
    const SurfaceTier& tier = SurfaceTier::Current();
    soft = SurfaceTier::CurrentId() == SurfaceTierId::C;
    amount = GameSettings::EffectMultiplier() * (1 - 0.65f * density) * (soft ? 1 : tier.debris);
    more = 1 + k * (soft ? 1.6f : 2.2f);
    white = GameSettings::ReduceFlashing() ? 0 : tier.whiteFlash;
    fx = SurfaceTier::EffectiveFx();
    glints = tier.shader.y;
    gleam = tier.gleam;
}

void LandingDebris::Throw() { soft ? Soft() : Vivid(); }

void LandingDebris::JuiceRing(float push, Vec2 size, Vec2 life) {
    const int count = int(RoundHalfUp((5 + 4 * k) * amount * (1 - 0.7f * density)));
    const Color color = Lerp(c.juice, DebrisColors::White, 0.1f);
    for (int i = 0; i < count; ++i) {
        const float angle = 2 * Pi * float(i) / float(count) + Random::Range(-0.2f, 0.2f), speed = (0.9f + push * k) * Random::Range(0.85f, 1.15f);
        const float wide = Random::Range(size.x, size.y);
        bits.Emit({Drop, SnapHop, AlongWay}, at, {speed * std::cos(angle), 0.7f * speed * std::sin(angle)}, wide, Random::Range(life.x, life.y), color, 1);
    }
}

void LandingDebris::Vivid() {
    const auto& [style, rind, flesh, juice, R, F] = c;
    const bool flashes = !GameSettings::ReduceFlashing();
    switch (style) {
        using enum SurfaceStyle;
        default:
            JuiceRing(0.8f, {0.022f, 0.034f}, {0.32f, 0.44f});
            Spray(3, {.look = {Drop, Snap, AlongWay, 0, 0.6f}, .speed = Around(1.4f + 2.8f * k), .size = {0.028f, 0.05f}, .life = {0.3f, 0.55f}}, {juice});
            Spray(1.2f, {.look = {Chunk, SnapHop, AnyWay, 3}, .speed = Around(1 + 1.6f * k), .size = {0.05f, 0.09f}, .life = {0.35f, 0.6f}}, {rind, flesh});
            break;
        case Tanghulu:
            Spray(2.4f, {.look = {Shard, Snap, AnyWay, 8}, .speed = Around(1.8f + 3.2f * k), .size = {0.045f, 0.085f}, .life = {0.3f, 0.55f}, .alpha = 0.82f}, {DebrisColors::Honey});
            Spray(0.8f, {.look = {Drop, Snap, AlongWay, 0, 0.5f}, .speed = Around(1.2f + 1.8f * k), .size = {0.025f, 0.04f}, .life = {0.25f, 0.45f}}, {DebrisColors::Vivid(flesh, 1.2f, 1)});
            break;
        case Frozen:
            Spray(2.2f, {.look = {Frost, Snap, Tilted, 4}, .speed = Around(1.6f + 2.8f * k), .size = {0.035f, 0.07f}, .life = {0.3f, 0.55f}, .alpha = 0.95f}, {{0.9f, 0.97f, 1}});
            One({.look = {Puff, Grow}, .size = Just(0.16f + 0.26f * k), .life = Just(0.55f), .alpha = 0.1f + 0.34f * white, .drift = {0, 0.15f}, .offset = {0, 0.04f}}, {0.93f, 0.97f, 1});
            break;
        case Glass:
            Spray(2.4f, {.look = {Shard, Snap, AnyWay, 9}, .speed = Around(2 + 3.4f * k), .size = {0.045f, 0.09f}, .life = {0.32f, 0.6f}, .alpha = 0.72f}, {DebrisColors::Vivid(rind, 1.2f + 0.25f * Clamp01(white), 1.15f)});
            if (flashes && Chance((k + 0.5f) * glints)) One({.look = {Star, SnapGrow}, .size = {0.07f, 0.1f}, .life = Just(0.26f), .scatter = {0.1f, 0.06f}, .offset = {0, 0.06f}}, DebrisColors::White);
            break;
        case Wax:
            if (flashes && Chance(0.35f + 0.8f * fx)) One({.look = {Flash, Snap, AnyWay}, .size = Just(0.1f + 0.12f * k), .life = Just(0.2f), .alpha = 0.5f + 0.45f * Clamp01(white)}, {1, 0.98f, 0.95f});
            Spray(2.2f, {.look = {Flake, SnapHop, AnyWay, 5}, .speed = Around(1.7f + 2.5f * k), .size = {0.055f, 0.1f}, .life = {0.35f, 0.6f}}, {R[3], R[4], R[5]});
            Spray(2.4f, {.look = {Square, SnapHop}, .speed = Around(1.3f + 2.1f * k), .size = Just(0.028f), .life = {0.22f, 0.42f}}, {R[3], R[4], R[5]});
            Spray(0.4f, {.look = {Blob, SnapHop}, .speed = Around(0.8f + 1.4f * k), .size = {0.035f, 0.055f}, .life = {0.35f, 0.55f}}, {F[5]});
            break;
        case Gilded:
            Spray(1.6f, {.look = {GoldLeaf, Snap, AnyWay, 1.5f, 0, Look::Lively}, .speed = Around(0.8f * (0.9f + 1.7f * k)), .size = {0.05f, 0.085f}, .life = {0.8f, 1.35f}, .drift = {0, 0.3f}}, {DebrisColors::White});
            if ((k > 0.3f || Chance(0.25f)) && Chance(glints)) One({.look = {Star, SnapGrow}, .size = {0.08f, 0.13f}, .life = Just(0.3f), .offset = {0, 0.05f}}, {1, 0.95f, 0.75f});
            break;
        case Pixel:
            Spray(2, {.look = {Square, SnapHop}, .speed = Around(1.2f + 2.8f * k), .size = Pixels, .life = {0.28f, 0.5f}, .twoSizes = true}, {R[2], R[4], F[4], F[6]});
            break;
        case SurfaceStyle::Stone:
            Spray(1.6f, {.look = {BitShape::Stone, SnapHop, AnyWay, 3}, .speed = Around(1 + 2 * k), .size = {0.045f, 0.09f}, .life = {0.35f, 0.6f}}, {R[2], R[3], R[4], F[4]});
            Spray(2.4f, {.look = {Square, SnapHop}, .speed = Around(0.7f + 1.5f * k), .size = Just(0.028f), .life = {0.25f, 0.5f}}, {F[4], F[5], R[5]});
            One({.look = {Puff, Grow}, .size = Just(0.14f + 0.26f * k), .life = Just(0.5f), .alpha = 0.4f, .drift = {0, 0.1f}, .offset = {0, 0.03f}}, F[6]);
            break;
        case Crystal: {
            const float saturation = 0.3f + 0.12f * Clamp01(white);
            Spray(2.2f, {.look = {Prism, Snap, AlongWay, 5}, .speed = Around(1.8f + 3.2f * k), .size = {0.05f, 0.09f}, .life = {0.32f, 0.58f}, .alpha = 0.95f},
                  {DebrisColors::Rainbow(saturation), DebrisColors::Rainbow(saturation), DebrisColors::Rainbow(saturation)});
            break;
        }
        case Cosmic:
            Spray(2, {.look = {Star}, .speed = Around(0.6f + 1.4f * k), .size = {0.04f, 0.075f}, .life = {0.7f, 1.2f}}, {DebrisColors::Stars[0], DebrisColors::Stars[1], DebrisColors::Stars[2]});
            One({.look = {Puff, Grow}, .size = Just(0.15f + 0.25f * k), .life = Just(0.5f), .alpha = 0.28f}, {0.55f, 0.42f, 1});
            break;
        case Jelly:
            Spray(1.3f, {.look = {Blob}, .speed = Around(0.9f + 1.7f * k), .size = {0.04f, 0.075f}, .life = {0.45f, 0.75f}, .alpha = 0.85f}, {DebrisColors::Vivid(rind, 1.35f, 1.12f)});
            break;
        case Nacre:
            Spray(1.4f, {.look = {Pearl, Snap, AnyWay, 1.5f, 0, Look::Lively}, .speed = Around(0.8f * (0.9f + 1.7f * k)), .size = {0.045f, 0.08f}, .life = {0.8f, 1.3f}, .drift = {0, 0.3f}}, {DebrisColors::White});
            Spray(0.8f, {.look = {Shard, Snap, AnyWay, 7}, .speed = Around(1.6f + 2.4f * k), .size = {0.04f, 0.07f}, .life = {0.3f, 0.5f}}, {DebrisColors::Vivid(rind, 1.2f, 0.3f)});
            break;
        case Soda:
            One({.look = {Puff, Grow}, .size = Just(0.12f + 0.18f * k), .life = Just(0.45f), .alpha = 0.5f, .drift = {0, 0.12f}, .offset = {0, 0.02f}}, F[6]);
            Spray(2.2f, {.look = {Bubble, Snap, AnyWay}, .speed = Around(0.5f + 0.9f * k), .size = {0.03f, 0.06f}, .life = {0.55f, 0.95f}, .alpha = 0.9f, .squash = {0.6f, 0.2f}, .drift = {0, 0.5f}, .scatter = {0.06f, 0.04f}}, {R[5]});
            Spray(1.4f, {.look = {Drop, Snap, AlongWay, 0, 0.4f}, .speed = Around(1.3f + 2.3f * k), .size = {0.022f, 0.036f}, .life = {0.25f, 0.42f}}, {R[5]});
            break;
        case Stained:
            Spray(2, {.look = {Shard, Snap, AnyWay, 8}, .speed = Around(1.8f + 3 * k), .size = {0.05f, 0.095f}, .life = {0.32f, 0.6f}, .alpha = 0.85f}, {c.Stained(gleam), c.Stained(gleam), c.Stained(gleam)});
            if (flashes && Chance((k + 0.4f) * glints)) One({.look = {Star, SnapGrow}, .size = {0.07f, 0.1f}, .life = Just(0.26f), .scatter = {0.1f, 0.05f}, .offset = {0, 0.05f}}, DebrisColors::White);
            if (k > 0.3f && Chance(0.35f * fx)) One({.look = {Glow, Grow}, .size = {0.35f + 0.25f * k, 0.35f + 0.25f * k}, .life = Just(0.5f), .alpha = 0.15f + 0.45f * white, .offset = {0, 0.35f}}, F[7]);
            break;
        case Lava:
            Spray(2.2f, {.look = {Ember, Snap, AnyWay}, .speed = Around(0.6f + 1.2f * k), .size = Just(0.028f), .life = {0.6f, 1.2f}, .squash = {1, 0.6f}, .drift = {0, 0.5f}}, {F[7], F[6], F[5]});
            Spray(1.2f, {.look = {BitShape::Stone, SnapHop, AnyWay, 3}, .speed = Around(1 + 1.8f * k), .size = {0.045f, 0.08f}, .life = {0.35f, 0.55f}}, {R[2], R[3], R[4]});
            Spray(0.8f, {.look = {Drop, Snap, AlongWay, 0, 0.5f}, .speed = Around(1.2f + 2 * k), .size = {0.024f, 0.04f}, .life = {0.25f, 0.45f}}, {F[5]});
            break;
        case Popit:
            One({.look = {Ring}, .size = Just(0.14f + 0.1f * k), .life = Just(0.22f), .alpha = 0.7f}, R[6]);
            One({.look = {Puff, Grow}, .size = Just(0.1f + 0.12f * k), .life = Just(0.35f), .alpha = 0.1f + 0.22f * white, .drift = {0, 0.1f}, .offset = {0, 0.02f}}, DebrisColors::White);
            if (k > 0.45f) Spray(0.8f, {.look = {Blob, SnapHop}, .speed = Around(1 + 1.6f * k), .size = {0.04f, 0.065f}, .life = {0.35f, 0.55f}}, {R[4]});
            break;
        case Knit:
            Spray(1.2f, {.look = {Thread, SnapHop, AnyWay, 4}, .speed = Around(0.8f + 1.6f * k), .size = {0.05f, 0.08f}, .life = {0.4f, 0.65f}}, {rind, R[3], R[5]});
            Spray(0.9f, {.look = {Blob, SnapHop}, .speed = Around(0.6f + 1.2f * k), .size = {0.05f, 0.085f}, .life = {0.45f, 0.7f}}, {F[5]});
            One({.look = {Puff, Grow}, .size = Just(0.1f + 0.1f * k), .life = Just(0.4f), .alpha = 0.3f, .drift = {0, 0.06f}, .offset = {0, 0.02f}}, F[5]);
            break;
        case Crepe:
            Spray(1.2f, {.look = {Blob, SnapHop}, .speed = Around(0.7f + 1.3f * k), .size = {0.045f, 0.075f}, .life = {0.45f, 0.7f}}, {F[5], F[6]});
            Spray(0.9f, {.look = {Sprinkle, Snap, AnyWay, 1.5f, 0, Look::Calm}, .speed = Around(0.8f * (0.8f + 1.4f * k)), .size = {0.05f, 0.08f}, .life = {0.8f, 1.2f}, .drift = {0, 0.3f}}, {R[4], R[5]});
            One({.look = {Puff, Grow}, .size = Just(0.1f + 0.12f * k), .life = Just(0.4f), .alpha = 0.1f + 0.3f * white, .drift = {0, 0.06f}, .offset = {0, 0.02f}}, F[7]);
            break;
    }
}

void LandingDebris::Soft() {
    const auto& [style, rind, flesh, juice, R, F] = c;
    const auto& pastel = DebrisColors::Pastel;
    switch (style) {
        using enum SurfaceStyle;
        default:
            JuiceRing(0.7f, {0.022f, 0.032f}, {0.32f, 0.42f});
            Spray(2.8f, {.look = {Drop, SnapHop, AlongWay, 0, 0.35f}, .speed = Around(1.4f + 2.6f * k), .size = {0.026f, 0.05f}, .life = {0.3f, 0.5f}}, {Lerp(juice, DebrisColors::White, 0.1f)});
            if (Chance(k + 0.35f)) One({.look = {Chunk, SnapHop, AnyWay, 3}, .speed = Around(0.9f + 1.3f * k), .size = {0.045f, 0.075f}, .life = {0.35f, 0.55f}}, flesh);
            break;
        case Tanghulu: Spray(1.8f, {.look = {Shard, SnapHop, AnyWay, 6}, .speed = Around(1.4f + 2.4f * k), .size = {0.04f, 0.075f}, .life = {0.3f, 0.5f}, .alpha = 0.9f}, {R[6]}); break;
        case Frozen:
            Spray(1.8f, {.look = {Frost, SnapHop, Tilted, 3}, .speed = Around(1.3f + 2.1f * k), .size = {0.03f, 0.06f}, .life = {0.3f, 0.5f}, .alpha = 0.95f}, {R[7]});
            One({.look = {Puff, Grow}, .size = Just(0.14f + 0.2f * k), .life = Just(0.5f), .alpha = 0.22f, .drift = {0, 0.12f}, .offset = {0, 0.04f}}, R[6]);
            break;
        case Glass:
            Spray(1.8f, {.look = {Shard, SnapHop, AnyWay, 7}, .speed = Around(1.6f + 2.6f * k), .size = {0.04f, 0.075f}, .life = {0.3f, 0.5f}, .alpha = 0.85f}, {R[5]});
            if (Chance(0.3f + 0.5f * k)) One({.look = {Star, SnapTwinkle}, .size = {0.06f, 0.085f}, .life = Just(0.3f), .alpha = 0.9f, .scatter = {0.1f, 0.06f}, .offset = {0, 0.06f}}, R[7]);
            break;
        case Wax:
            Spray(1.2f, {.look = {Chunk, SnapHop, AnyWay, 3}, .speed = Around(1 + 1.6f * k), .size = {0.045f, 0.075f}, .life = {0.35f, 0.55f}}, {R[5]});
            Spray(1, {.look = {Square, SnapHop}, .speed = Around(0.8f + 1.2f * k), .size = Just(0.0278f), .life = {0.35f, 0.55f}}, {pastel[0], pastel[1], pastel[2], pastel[3], pastel[4]});
            break;
        case Gilded:
            Spray(1.3f, {.look = {GoldLeaf, Snap, AnyWay, 1.5f, 0, Look::Calm}, .speed = Around(0.8f * (0.8f + 1.4f * k)), .size = {0.045f, 0.075f}, .life = {0.8f, 1.2f}, .drift = {0, 0.3f}}, {DebrisColors::White});
            if (k > 0.35f || Chance(0.2f)) One({.look = {Star, SnapTwinkle}, .size = {0.07f, 0.1f}, .life = Just(0.3f), .alpha = 0.9f, .offset = {0, 0.05f}}, {1, 0.95f, 0.8f});
            break;
        case Pixel: Spray(1.6f, {.look = {Square, SnapHop}, .speed = Around(1 + 2 * k), .size = Pixels, .life = {0.3f, 0.5f}, .twoSizes = true}, {R[2], R[4], F[4]}); break;
        case SurfaceStyle::Stone:
            Spray(1.2f, {.look = {BitShape::Stone, SnapHop, AnyWay, 3}, .speed = Around(0.9f + 1.6f * k), .size = {0.04f, 0.075f}, .life = {0.35f, 0.55f}}, {R[5]});
            One({.look = {Puff, Grow}, .size = Just(0.12f + 0.18f * k), .life = Just(0.45f), .alpha = 0.28f, .drift = {0, 0.08f}, .offset = {0, 0.03f}}, R[7]);
            break;
        case Crystal:
            Spray(1.8f, {.look = {Prism, SnapHop, AlongWay, 4}, .speed = Around(1.5f + 2.3f * k), .size = {0.045f, 0.075f}, .life = {0.3f, 0.5f}, .alpha = 0.95f}, {DebrisColors::Rainbow(0.22f), DebrisColors::Rainbow(0.22f)});
            break;
        case Cosmic: Spray(1.6f, {.look = {Star}, .speed = Around(0.5f + 1.1f * k), .size = {0.035f, 0.06f}, .life = {0.7f, 1.1f}}, {pastel[0], pastel[1], pastel[2], pastel[3], pastel[4]}); break;
        case Jelly: Spray(1.1f, {.look = {Blob, SnapHop}, .speed = Around(0.8f + 1.4f * k), .size = {0.04f, 0.07f}, .life = {0.45f, 0.7f}, .alpha = 0.9f}, {R[4]}); break;
        case Nacre:
            Spray(1.2f, {.look = {Pearl, Snap, AnyWay, 1.5f, 0, Look::Calm}, .speed = Around(0.8f * (0.8f + 1.4f * k)), .size = {0.04f, 0.07f}, .life = {0.8f, 1.2f}, .drift = {0, 0.3f}}, {DebrisColors::White});
            break;
        case Soda:
            Spray(1.4f, {.look = {Bubble}, .speed = Around(0.8f), .size = {0.03f, 0.05f}, .life = {0.5f, 0.8f}, .alpha = 0.85f, .squash = {0.4f, 0.1f}, .drift = {0, 0.375f}, .scatter = {0.05f, 0}}, {R[6]});
            One({.look = {Puff, Grow}, .size = Just(0.1f + 0.14f * k), .life = Just(0.4f), .alpha = 0.35f, .drift = {0, 0.1f}, .offset = {0, 0.02f}}, F[6]);
            break;
        case Stained: Spray(1.6f, {.look = {Shard, SnapHop, AnyWay, 6}, .speed = Around(1.4f + 2.2f * k), .size = {0.04f, 0.075f}, .life = {0.3f, 0.5f}, .alpha = 0.85f}, {R[5], R[6], F[6]}); break;
        case Lava:
            Spray(1.4f, {.look = {Ember}, .speed = Around(0.5f + 0.9f * k), .size = Just(0.028f), .life = {0.5f, 0.9f}, .alpha = 0.9f, .squash = {1, 0.5f}, .drift = {0, 0.4f}}, {F[6]});
            Spray(0.8f, {.look = {BitShape::Stone, SnapHop, AnyWay, 3}, .speed = Around(0.9f + 1.3f * k), .size = {0.04f, 0.07f}, .life = {0.35f, 0.5f}}, {R[4]});
            break;
        case Popit: One({.look = {Ring}, .size = Just(0.12f + 0.08f * k), .life = Just(0.22f), .alpha = 0.6f}, R[6]); break;
        case Knit:
            Spray(1, {.look = {Thread, SnapHop, AnyWay, 3}, .speed = Around(0.7f + 1.3f * k), .size = {0.045f, 0.07f}, .life = {0.4f, 0.6f}}, {R[5]});
            Spray(0.7f, {.look = {Blob, SnapHop}, .speed = Around(0.5f + k), .size = {0.045f, 0.075f}, .life = {0.45f, 0.65f}}, {F[6]});
            break;
        case Crepe:
            Spray(1, {.look = {Blob, SnapHop}, .speed = Around(0.6f + 1.2f * k), .size = {0.045f, 0.07f}, .life = {0.45f, 0.65f}}, {F[6]});
            if (Chance(0.4f + 0.5f * k)) One({.look = {Sprinkle, Snap, AnyWay, 1.5f, 0, Look::Calm}, .speed = Around(0.8f * (0.7f + 1.1f * k)), .size = {0.045f, 0.07f}, .life = {0.8f, 1.1f}, .drift = {0, 0.3f}}, R[5]);
            break;
    }
}

} // namespace Marrowvane
