/*
 * Keeps the slam's small effects as records with a start time and works out their look from their
 * age. Mark, Twinkle, Impact and Peel add records stamped with the run's clock; Draw then computes
 * each place, size and fade directly from the age, so nothing is moved on from frame to frame and
 * skipped frames do no harm. A start in the future is allowed and simply delays the effect.
 * Finished records are passed over but stay in their lists until Clear. Build has to come before
 * Draw, since the blob and the berry have sprites of their own, while everything else goes as
 * quads into the SlamQuads given to Draw.
 */
#include "bonus/slam/SlamFx.h"

#include "engine/core/Ease.h"
#include "bonus/CrepeColors.h"
#include "bonus/slam/SlamLayout.h"
#include "bonus/slam/SlamQuads.h"
#include "bonus/slam/SlamTower.h"
#include "kit/LinearBlend.h"
#include "kit/TexelArt.h"
#include "kit/UiMotion.h"
#include "platform/GameSettings.h"

namespace Marrowvane {
namespace {

using C = CrepeColors;
constexpr float Texel = UiMotion::Texel;
constexpr float MarkSeconds = 0.08f, SplatSeconds = 0.22f, DropSeconds = 0.5f, DripSeconds = 0.75f, BerrySeconds = 0.9f, TwinkleSeconds = 0.22f,
                SparkSeconds = 0.4f, StarSeconds = 0.14f;
// In layout units per second squared. Here y grows downwards, so gravity is added and an upward
// speed is negative.
constexpr float DropGravity = 3800, BerryGravity = 1600;
constexpr float SmearTexels = 66.5f;
// Compared with the length of the list, which only Clear shortens, so it counts drips that have
// long dried up too. Impact adds its five without asking.
constexpr std::size_t MostDrips = 8;

float Snap(float v) { return UiMotion::Snap(v); }
int Texels(float v) { return SlamLayout::Texels(v); }
// Whole until `from`, gone after `seconds` more.
Color32 Fading(Color32 c, float age, float from, float seconds) { return c.WithAlpha(RoundToInt(255 * (1 - Clamp01((age - from) / seconds)))); }
// DrawSmear asks twice for each column, for the outline and for the cream, and needs the same
// answer both times: 15 goes with 9, 12 with 6.
bool Ragged(int column) { return CrepeCanvas::Grain(column + 3, 7) < 0.3f; }

} // namespace

void SlamFx::Build(Node& canvas) {
    splat.emplace("Splat", canvas);
    berrySprite.emplace("Berry", canvas);
    // With the effect multiplier at 1, Impact's 26 drops and the last peel's 16 leave room for 21
    // peels of 4 before the list has to grow.
    drops.reserve(128);
}

void SlamFx::Hide() {
    // Only the sprites are hidden; the records stay, and a later Draw may show them again.
    if (splat) splat->Hide();
    if (berrySprite) berrySprite->Hide();
}

void SlamFx::Clear() {
    marks.clear();
    drops.clear();
    drips.clear();
    sparks.clear();
    stars.clear();
    berry = {};
    twinkleSince = SlamRun::Never;
    // Starting from the same seed, the same calls spray the same pattern in the next slam.
    splashSeed = 0;
}

// --- What happens ---

void SlamFx::Mark(const SlamRun& run, const SlamTower& tower) {
    // Measured from the tower as it stands at the call: below its top by the height of the face
    // and two texels more.
    marks.push_back({run.now, tower.Top() + Vec2{0, Texel * float(tower.FaceTexels() + 2)}, Texel * float(tower.WidthTexels())});
}

void SlamFx::Twinkle(const SlamRun& run, const SlamTower& tower) {
    // There is only one pair of stars, so another call moves it and starts it again.
    twinkleSince = run.now;
    twinkles[0] = tower.Top() + Vec2{34, -56};
    twinkles[1] = tower.Top() + Vec2{-40, -22};
}

void SlamFx::Impact(const SlamRun& run) {
    const float under = SlamLayout::BarBottom() + Texel;
    Splash(run, under, 26, 680, true);
    int count = 0;
    // AddDrip delays by number as well. If no drips were there before, the five start after 0,
    // 0.05, 0.10, 0.15 and 0.20 seconds.
    for (float dx : {-52.f, -24.f, 10.f, 38.f, 64.f}) AddDrip(run, dx, 0.02f * float(count++));
    // Flies away from the middle of the screen. It rises at first, for 220 / 1600 or about 0.14
    // seconds, before gravity pulls it down.
    berry = {run.now, {run.aimX + 6, under + 30}, {run.aimX < SlamLayout::ScreenWidth() / 2 ? -260.f : 260.f, -220}};
    sparks.push_back({run.now + 0.09f, {run.aimX - 64, under + 26}, 3});
    sparks.push_back({run.now + 0.14f, {run.aimX + 74, under + 12}, 2});
}

void SlamFx::Peel(const SlamRun& run) {
    const float bar = SlamLayout::BarBottom();
    const bool last = run.Past(run.finishedAt);
    // The run must have counted this slab already, and have set finishedAt if it was the last.
    // Numbers then begin at 0.
    const int number = run.peeled - 1;
    if (last) Splash(run, bar + 5, 16, 560, false);
    else Splash(run, bar + 5, 4, 300, false);
    // Every second slab drips, at a place that hops about between -45 and 44: slab 1 gives 37 - 45
    // = -8, slab 3 gives 21 - 45 = -24.
    if (number % 2 && drips.size() <= MostDrips) AddDrip(run, float(number * 37 % 90 - 45), 0);
    if (last) sparks.push_back({run.now + 0.05f, {run.aimX + 34, bar + 61}, 3});
}

// Drops fly apart in a half circle, downwards at first.
void SlamFx::Splash(const SlamRun& run, float y, int count, float power, bool big) {
    // At least one drop remains however low the multiplier is; a lone one takes the middle of the
    // arc, which also avoids dividing by 0 below.
    const int drawn = std::max(1, RoundToInt(GameSettings::EffectMultiplier() * float(count)));
    for (int i = 0; i < drawn; ++i) {
        const float share = drawn < 2 ? 0.5f : float(i) / float(drawn - 1), n = float(i);
        // Multiples of fractions wrapped to 0..1 stand in for chance. They turn the drop by up to
        // 0.225 radians either way and give it half to all of the power.
        const float angle = Pi * share + (Repeat(0.618f * n + splashSeed, 1.f) - 0.5f) * 0.45f;
        const float speed = (0.5f + 0.5f * Repeat(0.382f * n + 1.7f * splashSeed, 1.f)) * power;
        // The lift of 0.28 * power is taken off last. With power 680 a drop at the end of the arc
        // starts at about -190, upwards, and a full-speed one in its middle at 408 - 190 = 218,
        // downwards. `big` adds a texel, which also earns the drop a full outline in DrawDrops.
        drops.push_back({run.now, {run.aimX + 34 * (share - 0.5f), y}, {1.3f * speed * std::cos(angle), 0.6f * speed * std::sin(angle) - 0.28f * power},
                         Texels(2 * Repeat(0.73f * n + splashSeed, 1.f)) + 1 + big});
    }
    splashSeed = Repeat(splashSeed + 0.37f, 1.f);
}

void SlamFx::AddDrip(const SlamRun& run, float dx, float after) {
    const int number = int(drips.size());
    // The list's length serves as the number, so neighbours differ: drips 0, 1, 2 and 3 get
    // lengths 18, 38, 32 and 26 and are 1 or 2 texels wide in turn.
    drips.push_back({run.now + after + 0.03f * float(number % 5), dx, number % 2 + 1, float(20 * number % 26 + 18)});
}

// --- How it looks ---

void SlamFx::Draw(const SlamRun& run, SlamQuads& quads) {
    // The steps below read `out` and these colours, so they are set first. Later quads cover
    // earlier ones, which makes the order of the calls matter.
    out = &quads;
    highlight = GameSettings::ReduceFlashing() ? C::Cream : C::White;
    shadow = LinearBlend::OverColor(C::Plum.WithAlpha(178), LinearBlend::FloorLum());
    deepShadow = LinearBlend::OverColor(C::Plum.WithAlpha(191), LinearBlend::FloorLum());
    DrawSplat(run);
    DrawSmear(run);
    DrawDrips(run);
    DrawDrops(run);
    DrawBerry(run);
    DrawMarks(run);
    DrawTwinkle(run);
    DrawSparks(run);
    DrawStars(run);
}

void SlamFx::DrawTwice(Color32 below, const std::function<void(Vec2 by, Color32 c)>& draw) {
    // `draw` runs twice and has to add `by` to its places, or the shadow would vanish under the
    // shape.
    draw({Texel, Texel}, below);
    draw({}, highlight);
}

// A blob with lobes, which hangs from the bar and shrinks.
void SlamFx::DrawSplat(const SlamRun& run) {
    const float age = run.Since(run.burst);
    if (age < 0 || age > SplatSeconds) return splat->Hide();
    // The cube keeps the blob large for long and then lets it collapse: halfway k is still 0.875.
    // At 0.22 seconds k is 0, just as SplatSeconds ends.
    const float shrunk = Clamp01((age - 0.02f) / 0.2f), k = 1 - shrunk * shrunk * shrunk, rx = 26 * k + 4, ry = 13 * k + 2;
    // Lobe and bulge push the edge out to 1.6 radii at most, so 3.2 radii hold both sides. The
    // extra texels, and the two rows left empty below, give the outline its room.
    splat->Begin(CeilToInt(3.2f * rx) + 4, CeilToInt(1.8f * ry) + 4);
    for (int row = 0; row < splat->Height() - 2; ++row)
        for (int column = 0; column < splat->Width(); ++column) {
            // y begins at 0 in the top row, so only the lower half of the shape is painted and it
            // seems to hang from the bar.
            const float y = (float(row) + 0.5f) / ry, x = (float(column) + 0.5f - float(splat->Width()) / 2) / rx, angle = std::atan2(y, x);
            const float lobe = std::max(0.f, std::cos(5 * angle + 1.1f)), bulge = std::max(0.f, std::cos(3 * angle + 0.3f));
            const float edge = 1 + 0.42f * std::pow(lobe, 1.6f) + 0.18f * bulge * bulge, far = std::hypot(x, y);
            if (far <= edge) splat->Paint(column, row, far > 0.86f * edge ? C::Shade : y < 0.35f && x < -0.1f ? C::White : C::Light);
        }
    splat->InkOutline();
    splat->ShowAt({Snap(run.aimX) - Texel * float(Texels(float(splat->Width()) / 2)), SlamLayout::BarBottom()});
}

// Cream along the lower edge of the bar, ragged below.
void SlamFx::DrawSmear(const SlamRun& run) {
    if (!run.Past(run.burst)) return;
    // Waits 0.15 seconds after the last slab, then draws in from both ends within 0.25.
    const float gone = run.Past(run.finishedAt) ? Clamp01((run.Since(run.finishedAt) - 0.15f) * 4) : 0;
    const int width = Texels(Ease::OutCubic(Clamp01(run.Since(run.burst) / 0.08f)) * SmearTexels * (1 - gone));
    if (width <= 1) return;
    const float y = SlamLayout::BarBottom(), left = Snap(run.aimX) - Texel * float(width / 2);
    const auto x = [&](int column) { return left + Texel * float(column); };
    // All plum goes first. Each piece is three texels wide and would otherwise cover the cream of
    // the column before.
    for (int i = 0; i < width; ++i) out->Add(x(i) - Texel, y - Texel, 3 * Texel, Ragged(i) ? 15 : 12, C::Plum);
    for (int i = 0; i < width; ++i) {
        const float tall = Ragged(i) ? 9 : 6;
        out->Add(x(i), y, Texel, tall, C::Cream);
        out->Add(x(i), y + tall - Texel, Texel, Texel, C::Shade);
        if (i % 5 == 1) out->Add(x(i), y, Texel, Texel, highlight);
    }
}

// A stem grows, lets its drop fall and draws back.
void SlamFx::DrawDrips(const SlamRun& run) {
    constexpr float Grown = 0.36f;
    const float bar = SlamLayout::BarBottom();
    for (const Drip& drip : drips) {
        const float age = run.Since(drip.since);
        // The lower bound also holds back drips whose start is still to come.
        if (age < 0.03f || age > DripSeconds) continue;
        const float fallen = std::max(0.f, age - Grown);
        // Fully grown at 0.3 seconds, the stem hangs until 0.36. Then head and stem part: at 0.46
        // the head has fallen 11 units and a third of the stem is left.
        const float stem = Snap(age < Grown ? Ease::OutCubic(Clamp01(age / 0.3f)) * drip.length : (1 - Clamp01(fallen / 0.15f)) * drip.length);
        const float head = Snap(bar + 6 + (age < Grown ? Ease::OutCubic(Clamp01(age / 0.3f)) * drip.length : drip.length + 1100 * fallen * fallen));
        const float x = Snap(run.aimX + drip.dx), width = Texel * float(drip.width);
        const auto add = [&](float left, float top, float wide, float tall, Color32 c) { out->Add(left, top, wide, tall, Fading(c, age, 0.6f, 0.15f)); };
        add(x - 3, bar, width + 6, stem + 6, C::Plum);
        add(x - 6, head - 6, width + 12, 15, C::Plum);
        add(x, bar, width, stem + 3, C::Cream);
        add(x - 3, head - 3, width + 6, 9, C::Cream);
        add(x - 3, head - 3, 3, 3, highlight);
    }
}

void SlamFx::DrawDrops(const SlamRun& run) {
    // Each with the trail of its first moments; all outlines lie below all drops.
    const auto each = [&](auto draw) {
        for (const Drop& drop : drops) {
            const float age = run.Since(drop.since);
            if (age < 0 || age > DropSeconds) continue;
            const Vec2 speed = drop.speed + Vec2{0, DropGravity * age}, at = drop.at + drop.speed * age + Vec2{0, DropGravity / 2 * age * age};
            // At least 1, because the speed is divided by it for the trail's direction.
            const float pace = std::max(1.f, speed.Length()), size = Texel * float(drop.size);
            const int trail = age < 0.07f ? std::min(3, Texels(pace / 260)) : 0;
            // From the farthest copy to the drop itself, so that the drop ends up on top. The
            // copies are one texel smaller, but never less than one.
            for (int j = trail; j >= 0; --j) {
                const float side = j ? std::max(Texel, size - Texel) : size;
                const Vec2 centre = at - speed / pace * (0.8f * size * float(j));
                draw(drop, age, Vec2{Snap(centre.x - side / 2), Snap(centre.y - side / 2)}, side);
            }
        }
    };
    each([&](const Drop& drop, float age, Vec2 corner, float side) {
        // A drop of one texel would drown in a full outline, so it only gets a shaded line below.
        // Both passes fade from 0.35 seconds and are gone at 0.5, when DropSeconds ends.
        if (drop.size > 1) out->Add(corner.x - Texel, corner.y - Texel, side + 2 * Texel, side + 2 * Texel, Fading(C::Plum, age, 0.35f, 0.15f));
        else out->Add(corner.x, corner.y + side, side, Texel, Fading(C::Shade, age, 0.35f, 0.15f));
    });
    each([&](const Drop& drop, float age, Vec2 corner, float side) {
        out->Add(corner.x, corner.y, side, side, Fading(C::Cream, age, 0.35f, 0.15f));
        if (drop.size > 1) out->Add(corner.x, corner.y, Texel, Texel, Fading(highlight, age, 0.35f, 0.15f));
    });
}

void SlamFx::DrawBerry(const SlamRun& run) {
    const float age = run.Since(berry.since);
    if (age < 0 || age >= BerrySeconds) return berrySprite->Hide();
    berrySprite->Begin(11, 13);
    SlamTower::PaintBerry(*berrySprite, 1, 1);
    berrySprite->InkOutline();
    const Vec2 at = berry.at + berry.speed * age + Vec2{0, BerryGravity / 2 * age * age};
    // Spins at 7 radians per second, with the sign taken from the direction of flight.
    berrySprite->ShowAround({Snap(at.x), Snap(at.y)}, (berry.speed.x > 0 ? -7 : 7) * age * RadToDeg);
    // Fades over the last quarter second, from 0.65 to 0.9.
    berrySprite->SetAlpha(1 - Clamp01((age - 0.65f) * 4));
}

// Two dashes on each side, which move apart.
void SlamFx::DrawMarks(const SlamRun& run) {
    constexpr float Dash = 9;
    for (const LandingMark& mark : marks) {
        const float age = run.Since(mark.since);
        if (age < 0 || age > MarkSeconds) continue;
        const float apart = Texel * float(Texels(2 * age / MarkSeconds)), y = Snap(mark.at.y);
        DrawTwice(shadow, [&](Vec2 by, Color32 c) {
            for (float side : {-1.f, 1.f}) {
                // x is a dash's left end, so the left one steps back by its own length to mirror
                // the right. For a width of 100 they cover -71 to -62 and 62 to 71 around the
                // middle.
                const float x = side * apart + Snap(mark.at.x + (mark.width / 2 + 12) * side) - (side < 0 ? Dash : 0);
                out->Add(x + side * Texel + by.x, y - 2 * Texel + by.y, Dash, Texel, c);
                out->Add(x + by.x, y + Texel + by.y, Dash, Texel, c);
            }
        });
    }
}

void SlamFx::DrawTwinkle(const SlamRun& run) {
    for (int star = 0; star < 2; ++star) {
        // The second star follows 0.05 seconds after the first.
        const float age = run.Since(twinkleSince) - 0.05f * float(star);
        if (age < 0 || age > TwinkleSeconds) continue;
        // Grows for 0.06 seconds, stays whole until 0.12 and has shrunk to nothing at 0.22.
        const float scale = age < 0.06f ? Ease::OutCubic(Clamp01(age / 0.06f)) : 1 - Clamp01((age - 0.12f) / (TwinkleSeconds - 0.12f));
        const int arm = Texels((star ? 3 : 6) * scale);
        if (arm <= 0) continue;
        const float x = Snap(twinkles[star].x), y = Snap(twinkles[star].y);
        DrawTwice(deepShadow, [&](Vec2 by, Color32 c) {
            const auto block = [&](int left, int top, int wide, int tall) {
                out->Add(x + Texel * float(left) + by.x, y + Texel * float(top) + by.y, Texel * float(wide), Texel * float(tall), c);
            };
            block(-1, -1, 3, 3);
            for (int k = 2; k <= arm; ++k) {
                // The inner half of a ray is three texels thick, the rest one. With an arm of 6,
                // steps 2 and 3 are thick and 4 to 6 thin; step 1 lies in the centre block.
                const int half = k <= (arm + 1) / 2 ? 1 : 0, wide = 2 * half + 1;
                block(k, -half, 1, wide);
                block(-k, -half, 1, wide);
                block(-half, k, wide, 1);
                block(-half, -k, wide, 1);
            }
        });
    }
}

void SlamFx::DrawSparks(const SlamRun& run) {
    for (const Spark& spark : sparks) {
        const float age = run.Since(spark.since);
        // Half a sine wave grows and shrinks the cross. Sparks not yet begun or already over get
        // arm 0 and are skipped.
        const int arm = age >= 0 && age <= SparkSeconds ? Texels(std::sin(Pi * age / SparkSeconds) * float(spark.size)) : 0;
        if (arm < 1) continue;
        const float x = Snap(spark.at.x), y = Snap(spark.at.y), reach = Texel * float(arm), length = 2 * reach + Texel;
        DrawTwice(shadow, [&](Vec2 by, Color32 c) {
            out->Add(x - reach + by.x, y + by.y, length, Texel, c);
            out->Add(x + by.x, y - reach + by.y, Texel, length, c);
        });
    }
}

void SlamFx::DrawStars(const SlamRun& run) {
    const SlamLayout::Box bar = SlamLayout::BarFill();
    const float middle = (bar.top + bar.bottom) / 2;
    const Color32 c = GameSettings::ReduceFlashing() ? Color32{250, 190, 202, 230} : C::White.WithAlpha(242);
    for (float since : stars) {
        const float age = run.Since(since);
        if (age < 0 || age >= StarSeconds) continue;
        // Shrinks evenly from 30 units to nothing. Each kill has its own start, so several stars
        // can lie over each other at the same place.
        const float half = Snap(30 * (1 - age / StarSeconds));
        out->Add(run.aimX - half, middle - 3, 2 * half, 6, c);
        out->Add(run.aimX - 3, middle - half, 6, 2 * half, c);
    }
}

} // namespace Marrowvane
