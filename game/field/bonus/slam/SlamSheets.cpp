/*
 * Turns each peeled slab into a sheet that flutters down the screen. Drop stores a starting state
 * with figures derived from a running number, and Draw computes the place from the age alone, so
 * nothing is stepped from frame to frame. Draw also discards old sheets and paints the i-th one
 * left into the i-th sprite. Build must have filled the sprites before Draw runs.
 */
#include "bonus/slam/SlamSheets.h"

#include "engine/core/Ease.h"
#include "bonus/CrepeColors.h"
#include "bonus/slam/SlamLayout.h"
#include "bonus/slam/SlamTower.h"
#include "kit/TexelArt.h"
#include "kit/UiMotion.h"

namespace Marrowvane {
namespace {

using C = CrepeColors;
constexpr float FallSpeed = 230, Drag = 0.35f;  // in the end it falls that fast; seconds in which it loses its own speed
constexpr Color32 Baked{214, 150, 96};

int Texels(float v) { return SlamLayout::Texels(v); }

} // namespace

void SlamSheets::Build(Node& canvas) {
    sheets.reserve(sprites.size());
    for (std::size_t i = 0; i < sprites.size(); ++i) sprites[i].emplace(("Sheet" + std::to_string(i)).c_str(), canvas);
}

void SlamSheets::Hide() {
    for (std::optional<SlamSprite>& sprite : sprites)
        if (sprite) sprite->Hide();
}

void SlamSheets::Drop(const SlamRun& run, const SlamRun::Slab& slab) {
    const int number = dropped++;
    const auto n = float(number);
    // The fractions of multiples of the number scatter the sheets without randomness, so a slam
    // looks the same each time. Sheet 1 flies right at 230 * 0.618 + 300, about 442 units a
    // second.
    const float side = number % 2 ? 1 : -1, q = Repeat(0.382f * n, 1.f);
    sheets.push_back({
        .since = run.now,
        .at = {run.aimX + 8 * side, SlamLayout::BarBottom() + 21},
        .speed = {side * (230 * Repeat(0.618f * n, 1.f) + 300), 200 * q + 60},
        .radius = float(slab.texels) * 0.5f + 9,
        .turning = 4 * q + 7, .sway = 14 * Repeat(0.5f * n, 1.f) + 16, .phase = 1.3f * n,
        .layer = slab.layer, .thickness = slab.texels, .seed = 37 * number + 11,
    });
}

void SlamSheets::Draw(const SlamRun& run) {
    // Sheets move up to other sprites when older ones go, which does no harm as each picture is
    // painted anew. Those beyond the 16th wait undrawn for a free sprite.
    std::erase_if(sheets, [&](const Sheet& sheet) { return run.Since(sheet.since) > Life; });
    for (std::size_t i = 0; i < sprites.size(); ++i) {
        SlamSprite& sprite = *sprites[i];
        if (i >= sheets.size()) {
            sprite.Hide();
            continue;
        }
        const Sheet& sheet = sheets[i];
        // The way covered by a speed of 1 that decays with Drag; it approaches 0.35 and stays
        // below it.
        const float age = run.Since(sheet.since), slowed = Drag * (1 - std::exp(-age / Drag));
        Paint(sprite, sheet, age);
        const float x = sheet.at.x + slowed * sheet.speed.x + std::min(1.f, age / 0.2f) * sheet.sway * std::sin(5.5f * age + sheet.phase);
        // The fall starts with the sheet's own vertical speed and turns into FallSpeed as the drag
        // takes over.
        const float y = sheet.at.y + FallSpeed * age + slowed * (sheet.speed.y - FallSpeed);
        sprite.ShowAt({UiMotion::Snap(x) - UiMotion::Texel * float(Texels(float(sprite.Width()) / 2)),
                       UiMotion::Snap(y) - UiMotion::Texel * float(Texels(float(sprite.Height()) / 2))});
        // Must follow ShowAt, which sets the alpha back to 1. The sheet is opaque up to 65% of its
        // life, about 0.75 s; the larger values before that are clamped.
        sprite.SetAlpha(1 - (age - 0.65f * Life) / (0.35f * Life));
    }
}

// An ellipse that turns over, curls and leans.
void SlamSheets::Paint(CrepeCanvas& canvas, const Sheet& sheet, float age) {
    const float side = std::sin(0.3f * sheet.phase + sheet.turning * age), lean = std::sin(4.2f * age + sheet.phase),
        curling = std::sin(6.5f * age + sheet.phase);
    // It starts as wide as a slab of the tower and unfolds to its own radius within 0.12 s.
    const float open = Ease::OutCubic(Clamp01(age / 0.12f)), folded = float(SlamTower::Width) / 2, radius = folded + open * (sheet.radius - folded);
    canvas.Begin(CeilToInt(2 * radius) + 6, CeilToInt(1.6f * radius) + 8);

    const bool front = side >= 0;
    const Color32 pale = C::Pale(sheet.layer), rich = C::Rich(sheet.layer);
    const Color32 plain = front ? TexelArt::Mix(pale, C::Cream, 0.12f) : TexelArt::Mix(pale, C::Shade, 0.25f);
    const Color32 spot = TexelArt::Mix(rich, C::Ink, 0.12f), edge = TexelArt::Mix(rich, Baked, 0.35f);
    const float spots = front ? 0.16f : 0.07f, thick = float(sheet.thickness) / 2;
    // Seen edge on, side is near 0 and the ellipse collapses to a line; the 0.6 keeps it from
    // vanishing.
    const float half = thick + open * (std::max(0.6f, 0.55f * sheet.radius * std::abs(side)) - thick);
    const float curl = radius * open * 0.22f * curling, skew = 0.18f * open * lean;

    for (int x = 0; x < canvas.Width(); ++x) {
        const float across = (float(x) + 0.5f - float(canvas.Width()) / 2) / radius;
        if (std::abs(across) > 1) continue;
        // The lean shifts the columns in proportion to their distance from the middle. The curl
        // bends both ends one way and the middle the other.
        const float centre = float(canvas.Height()) / 2 + radius * skew * across + curl * (across * across - 0.35f);
        const float tall = half * std::sqrt(1 - across * across);
        const int first = Texels(centre - tall), end = std::max(first + 1, Texels(centre + tall));
        for (int y = first; y < end; ++y) {
            const bool rim = y == first || y == end - 1 || std::abs(across) > 0.9f;
            // Spots are looked up by the place within the sheet's height, so they are squeezed
            // along with it as it turns.
            const bool speckled = !rim && tall > 1.5f
                && CrepeCanvas::Grain(x + sheet.seed, Texels(radius * ((float(y) + 0.5f - centre) / tall + 1) * 0.5f)) < spots;
            canvas.Paint(x, y, rim ? edge : speckled ? spot : plain);
        }
    }
    canvas.InkOutline();
}

} // namespace Marrowvane
