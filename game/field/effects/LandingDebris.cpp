/*
 * Turns one landing into thrown bits. The constructor takes the tier, the settings and the density
 * of play once, as an impact and two multipliers; Throw then goes through the table and throws
 * each row that fits the surface and the look and whose condition, if it has one, accepts that
 * impact. Bits and colors are held by reference, so both must outlive the object.
 */
#include "effects/LandingDebris.h"

#include "platform/GameSettings.h"
#include "platform/IntensityDirector.h"
#include "surfaces/SurfaceTier.h"

namespace Marrowvane {

LandingDebris::LandingDebris(DebrisBits& bits, const DebrisColors& colors, Vec2 at, float intensity)
    : bits(bits), colors(colors), at(at), density(Clamp01(IntensityDirector::Density())) {
    const SurfaceTier& tier = SurfaceTier::Current();
    const bool soft = SurfaceTier::CurrentId() == SurfaceTierId::C, flashes = !GameSettings::ReduceFlashing();
    look = soft ? LandingThrow::Soft : LandingThrow::Vivid;
    impact = {
        .strength = Clamp01(intensity),
        .flashes = flashes,
        .white = flashes ? tier.whiteFlash : 0,
        .glow = SurfaceTier::EffectiveFx(),
        .glints = tier.shader.y,
        .gleam = tier.gleam,
    };
    // Busy play thins everything: at density 1 only 0.35 of the amount is left. The soft look
    // leaves out the tier's debris factor.
    amount = GameSettings::EffectMultiplier() * (1 - 0.65f * density) * (soft ? 1 : tier.debris);
    more = 1 + impact.strength * (soft ? 1.6f : 2.2f);
}

void LandingDebris::Throw() {
    // Cooked fruit is as juicy as raw.
    const SurfaceStyle surface = colors.style == SurfaceStyle::Food ? SurfaceStyle::Raw : colors.style;
    for (const LandingThrow& row : LandingThrow::All())
        if (row.surface == surface && row.look == look && (!row.special.when || row.special.when(impact))) Throw(row);
}

void LandingDebris::Throw(const LandingThrow& row) {
    const DebrisColors::Mix mix = colors.Of(row.colors, impact.white, impact.gleam);
    const LandingThrow::Special& special = row.special;
    if (special.ring) return ThrowRing(row, mix.colors[0]);

    const bool flutters = row.bit.flutter != BitLook::None;
    const float speed = (flutters ? 0.8f : 1) * (row.speed.x + row.speed.y * impact.strength);
    const float swell = special.swell * impact.strength;
    // Small amounts could round to 0, so at least one bit goes out. A vivid 2.4 at strength 1 and
    // amount 1 gives 3.2 * 2.4 = 7.68, so 8 bits.
    const int count = row.amount == LandingThrow::One ? 1 : std::max(1, int(RoundHalfUp(more * row.amount * amount)));
    const BitThrow how{
        .look = row.bit,
        .speed = BitThrow::Around(speed),
        .size = row.size + Vec2{swell, swell},
        .life = row.life,
        .alpha = special.alpha + special.alphaByWhite * impact.white,
        .squash = special.squash,
        .drift = {0, flutters ? 0.3f : special.rise},
        .scatter = special.scatter,
        .offset = {0, special.above},
        .twoSizes = special.twoSizes,
    };
    bits.Throw(at, count, how, mix);
}

void LandingDebris::ThrowRing(const LandingThrow& row, Color color) {
    const float strength = impact.strength;
    // Density thins the ring twice, here and within amount. Unlike in Throw the count may be 0,
    // and then the loop is skipped along with its division by count.
    const int count = int(RoundHalfUp((row.amount + 4 * strength) * amount * (1 - 0.7f * density)));
    for (int i = 0; i < count; ++i) {
        const float angle = 2 * Pi * float(i) / float(count) + Random::Range(-0.2f, 0.2f);
        const float speed = (row.speed.x + row.speed.y * strength) * Random::Range(0.85f, 1.15f);
        const float size = Random::Range(row.size.x, row.size.y), life = Random::Range(row.life.x, row.life.y);
        bits.Emit(row.bit, at, {speed * std::cos(angle), 0.7f * speed * std::sin(angle)}, size, life, color, 1);
    }
}

} // namespace Marrowvane
