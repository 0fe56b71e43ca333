/*
 * Draws the tower from the first landing to the last peel as one picture that is painted anew in
 * each frame. Lay derives the stack from the run's clock: which slabs are there, how squashed they
 * are, and where the top is. Draw calls it first, then paints the slabs from the ground up, the
 * topping, the outline and the streaks, and turns the whole about a pivot node. Heights are
 * counted in texels, places in layout units. Build must come before Draw.
 */
#include "bonus/slam/SlamTower.h"

#include "engine/core/Ease.h"
#include "bonus/CrepeColors.h"
#include "bonus/slam/SlamLayout.h"
#include "kit/TexelArt.h"
#include "kit/UiMotion.h"
#include "platform/GameSettings.h"

namespace Marrowvane {
namespace {

using C = CrepeColors;
constexpr float Texel = UiMotion::Texel;
constexpr int Margin = 14, Head = 3, ToppingHead = 24, DropTexels = 12;
constexpr float SlideTexels = 10, LandSeconds = 0.05f;
constexpr float FaceDepth = 0.12f;  // of the width
constexpr float OnDoor = 6;         // the stack's foot below the door's middle
constexpr float ShineSeconds = 0.18f, ShineAfter = 0.04f;

// Nine columns by eleven rows. A letter selects a colour in BerryInk, a dot leaves what lies
// below.
constexpr std::string_view Berry[] = {"....r....", "...rrr...", "..rrryr..", ".rryrrrr.", ".rrrrryr.", "rrryrrrrr",
                                      "rrrrrryrr", ".ryrrrrr.", ".rrrrrrr.", "gGgGgGgGg", "g.gg.gg.g"};

int Texels(float v) { return SlamLayout::Texels(v); }

// How wide and how tall it is, of its size at rest.
Vec2 SquashOf(const SlamRun& run) {
    // The latest phase is tested first, since a moment that has passed stays passed.
    if (run.Past(run.burst)) {
        constexpr float Flat = 0.09f, Press = 0.08f;
        // It stays flat for 0.09 s, then recovers in 0.12 s from 1.3 by 0.55 to 1.12 by 0.85. Each
        // peel presses it briefly again.
        const float q = run.Since(run.burst) < Flat ? 0 : Ease::OutCubic(Clamp01((run.Since(run.burst) - Flat) / 0.12f));
        const float pressed = run.peeled > 0 ? Clamp01(1 - run.Since(run.peeledAt) / Press) : 0;
        return {1.3f - 0.18f * q + 0.06f * pressed, 0.55f + 0.3f * q - 0.08f * pressed};
    }
    if (run.Past(run.launch)) {
        // The factor 3 ends the stretch after a third of the flight. It begins at 1.18 by 0.7,
        // exactly where the squat below ends, so the shape doesn't jump.
        const float p = Clamp01(3 * run.Since(run.launch) / SlamRun::LaunchSeconds);
        return {1.18f - 0.34f * p, 0.7f + 0.62f * p};
    }
    if (run.Past(run.charged)) {
        const float q = Ease::OutCubic(Clamp01(run.Since(run.charged) / SlamRun::SquashSeconds));
        return {1 + 0.18f * q, 1 - 0.3f * q};
    }
    constexpr float Wobble = 0.12f;
    const float since = run.Since(run.ding);
    // Before the ding since is negative, which has to be kept out of the sine.
    return {1, since >= 0 && since < Wobble ? 1 + 0.06f * std::sin(Pi * since / Wobble) : 1};
}

float LaunchShare(const SlamRun& run) { return run.Past(run.burst) ? 1 : Clamp01(run.Since(run.launch) / SlamRun::LaunchSeconds); }

void PaintCream(CrepeCanvas& canvas, float x, float base, float squash) {
    constexpr Vec2 Blobs[] = {{8, 0}, {6, 2.2f}, {3.5f, 4.4f}};  // half widths, and how high they lie
    const float ry = 1.9f * squash;
    for (const auto& [rx, up] : Blobs) {
        const Vec2 middle{x, base - up * squash - 1};
        for (int row = FloorToInt(middle.y - ry); row <= CeilToInt(middle.y + ry); ++row)
            for (int column = FloorToInt(middle.x - rx); column <= CeilToInt(middle.x + rx); ++column) {
                const float v = (float(row) + 0.5f - middle.y) / ry, u = (float(column) + 0.5f - middle.x) / rx;
                // Rows count downwards, so a large v is the shaded underside, and the upper left
                // gets the highlight.
                if (u * u + v * v <= 1) canvas.Paint(column, row, v > 0.45f ? C::Shade : v < -0.1f && u < -0.3f ? C::White : C::Light);
            }
    }
    canvas.Paint(Texels(x), Texels(base - 6.6f * squash - 2), C::Light);
}

} // namespace

static Color32 BerryInk(char kind, int column, int row) {
    switch (kind) {
        case 'r':  // lit from the left, in shadow on the right
            if (column > 5) return {192, 46, 78};
            return row >= 2 && row <= 5 && column <= 3 ? Color32{255, 140, 150} : Color32{232, 70, 92};
        case 'y': return {255, 222, 140};
        case 'g': return {118, 196, 96};
        default: return {70, 140, 74};
    }
}

void SlamTower::PaintBerry(CrepeCanvas& canvas, int left, int upper) {
    for (int row = 0; row < int(std::size(Berry)); ++row)
        for (int column = 0; column < int(Berry[row].size()); ++column) {
            const char kind = Berry[row][std::size_t(column)];
            if (kind == '.') continue;
            canvas.Paint(left + column, upper + row, BerryInk(kind, column, row));
        }
}

void SlamTower::Build(Node& canvas) {
    pivot = Node::CreateRect("TowerPivot", &canvas);
    pivot->SetAnchor({0, 0});
    pivot->SetPivot({0, 0});
    pivot->SetSizeDelta({0, 0});
    sprite.emplace("Tower", *pivot);
    slabs.reserve(24);
}

void SlamTower::Hide() {
    if (sprite) sprite->Hide();
}

// --- How it stands ---

bool SlamTower::Lay(const SlamRun& run, Vec2 door) {
    slabs.clear();
    height = 0;
    if (run.tower.empty() || !run.Past(SlamRun::FirstLanding)) return false;
    const Vec2 squash = SquashOf(run);
    // Peels come off the top, which is the end of the list, so the first ones remain.
    const int count = int(run.tower.size()), left = run.Past(run.burst) ? count - run.peeled : count;
    int launched = 0;  // its height in flight
    for (int i = 0; i < count; ++i) {
        const SlamRun::Slab& slab = run.tower[std::size_t(i)];
        // Counts all slabs at 0.7, the height at the end of the squat. The start of the flight
        // thus stays put while the tower stretches.
        launched += std::max(1, Texels(0.7f * float(slab.texels)));
        if (i < left) AddSlab(slab, i, run, squash.y);
    }
    width = Texels(Width * squash.x);
    face = std::max(2, Texels(FaceDepth * float(width)));

    middle = door.x;
    // The foot is fixed on the door, so the top rises as slabs arrive. This is the row through the
    // middle of the upper face, which reaches another face rows above it.
    top = door.y + OnDoor - Texel * float(height + face);
    if (run.Past(run.launch)) {
        // Cubed, so that it gathers speed: after half the time it has covered an eighth of the
        // way.
        const float share = LaunchShare(run), way = share * share * share;
        // At the end the rear edge of the upper face is one texel below the bar.
        const float start = door.y + OnDoor - Texel * float(launched + face), end = SlamLayout::BarBottom() + Texel * float(face + 1);
        top = Lerp(start, end, way);
        middle = Lerp(door.x, run.aimX, way);
    }
    return true;
}

// They slide in from both sides in turn.
void SlamTower::AddSlab(const SlamRun::Slab& source, int index, const SlamRun& run, float squash) {
    const bool still = UiMotion::Off();
    // Runs from 0 at the start of the slide to 1 at the landing, 0.08 s later. With motion off it
    // is 1 for each slab, so the whole tower stands there at once.
    const float since = run.Since(source.landsAt), come = still ? 1 : since / SlamRun::SlideSeconds + 1;
    if (come < 0) return;
    const float rest = 1 - Clamp01(come);
    Slab slab{.layer = source.layer, .height = 0};
    slab.spread = !still && since >= 0 && since < LandSeconds;
    // For 0.05 s after landing a slab is one row thinner and one texel wider on both sides, but at
    // least one row remains.
    slab.height = std::max(1, Texels(squash * float(source.texels)) - slab.spread);
    // Even slabs come from the left, odd ones from the right. Halfway, 0.125 of the 10 texels are
    // left, which rounds to 1.
    slab.dx = Texels(rest * rest * rest * (index % 2 ? SlideTexels : -SlideTexels));
    slab.dy = -Texels(2 * rest * rest);
    slab.alpha = Clamp01(come / 0.3f);
    height += slab.height;
    slabs.push_back(slab);
}

// --- Its picture ---

void SlamTower::Draw(const SlamRun& run, Vec2 door) {
    // Without slabs there is nothing to paint, and slabs.back() below would be invalid.
    if (!Lay(run, door) || slabs.empty() || run.Past(run.finishedAt)) return Hide();
    const bool topped = run.Past(run.topping) && !run.Past(run.burst), flies = run.Past(run.launch) && !run.Past(run.burst);
    const float fall = Clamp01(run.Since(run.topping) / SlamRun::ToppingFall), share = LaunchShare(run);
    // It falls with the square of time: halfway, 0.75 * 12 = 9 rows are still to go.
    const int lift = topped ? Texels((1 - fall * fall) * DropTexels) : 0;
    head = topped ? lift + ToppingHead : Head;
    const int streaks = flies ? int(UiMotion::Snap(260 * share * share + 60)) : 0;
    const int streakRows = CeilToInt(float(streaks) / Texel);
    // The margin of 14 holds a slab that is still 10 texels aside; the extra rows leave room for
    // the topping above and the streaks below.
    sprite->Begin(width + 2 * Margin, height + 2 * face + head + streakRows + 6);

    Shine shine;
    // The band crosses in 0.18 s. With a width of 35 it runs from column -6 to 45, so it enters
    // and leaves outside the slabs.
    if (const float m = run.Since(run.ding) - ShineAfter; m >= 0 && m < ShineSeconds && !run.Past(run.burst))
        shine = {float(width + 16) * m / ShineSeconds - 6, GameSettings::ReduceFlashing() ? 0.25f : 0.6f};

    // Painting goes upwards, so that each slab covers the face of the one below it.
    int bottom = face + height + head + 2;
    for (const Slab& slab : slabs) {
        PaintSlab(slab, bottom, shine);
        bottom -= slab.height;
    }
    if (topped) PaintTopping(run.Since(run.topping), bottom + slabs.back().dy + 1 - lift, slabs.back().dx);
    sprite->Outline(run.Past(run.ding) && !run.Past(run.charged));
    // Painted after the outline, which therefore doesn't run round the streaks.
    if (flies) PaintStreaks(streaks, face + height + head + face + 5);

    // It leans to where it flies.
    const float lean = flies ? -std::sin(Pi * share) * std::atan2(run.aimX - door.x, door.y - SlamLayout::BarFill().top) : 0;
    // The pivot is at half the height, so the tower turns about its middle. The picture's corner
    // is then given relative to it.
    const Vec2 centre{middle, UiMotion::Snap(top) + Texel / 2 * float(face + height)};
    pivot->SetAnchoredPosition(SlamLayout::ToScreen(centre));
    pivot->SetLocalAngle(lean * RadToDeg);
    const Vec2 corner{UiMotion::Snap(middle - Texel / 2 * float(width)) - Texel * Margin, UiMotion::Snap(top) - Texel * float(face + head + 2)};
    sprite->ShowFrom(corner - centre);
}

// A thick disc seen from above: its round face, and its side with a rim of syrup.
void SlamTower::PaintSlab(const Slab& slab, int bottom, const Shine& shine) {
    const int wide = width + 2 * slab.spread, upper = bottom - slab.height + slab.dy, rimRows = slab.height < 3 ? 1 : slab.height < 8 ? 2 : 3;
    const Color32 rim = C::Rich(slab.layer), pale = C::Pale(slab.layer), plain = TexelArt::Mix(pale, C::Light, 0.45f);
    const Color32 lit = TexelArt::Mix(plain, C::White, 0.3f), side = TexelArt::Mix(C::Cream, pale, 0.3f);
    const float half = float(wide) / 2;

    for (int i = 0; i < wide; ++i) {
        // Half the height of the face's ellipse in this column; the max keeps a rounding error out
        // of the root.
        const float across = (float(i) + 0.5f - half) / half, depth = float(face) * std::sqrt(std::max(0.f, 1 - across * across));
        const int x = slab.dx + i - slab.spread + Margin;
        // Each column has two parts: the face from first to front, the side from front to end. The
        // same depth bends the lower edge.
        const int first = Texels(float(upper) - depth), front = Texels(float(upper) + depth), end = Texels(float(upper + slab.height) + depth);
        const int gleam = across > -0.55f && across < -0.15f ? Texels(float(upper) - depth / 2) : -1;
        for (int row = first; row < end; ++row) {
            // Fading in leaves texels out by an ordered pattern: at 0.5 about half of them are
            // painted.
            if (slab.alpha < 1 && TexelArt::BayerAt(x, row) >= slab.alpha) continue;
            Color32 c;
            if (row < front) {
                if (row == front - 1) c = rim;
                else if (row == gleam) c = C::White;
                else c = float(row) + 0.5f < float(upper) - depth / 4 ? lit : plain;
            } else {
                c = row < front + rimRows ? rim : side;
                if (slab.height >= 4 && row == end - 1) c = TexelArt::Mix(c, C::Shade, 0.25f);
            }
            if (across < -0.75f) c = TexelArt::Mix(c, C::White, 0.25f);
            else if (across > 0.6f) c = TexelArt::Mix(c, C::Shade, 0.3f);
            if (across > 0.85f) c = TexelArt::Mix(c, C::Plum, 0.2f);
            // The band slants by 0.45 columns a row. Without a shine its place is so far off that
            // no column matches.
            if (std::abs(float(i) - 0.45f * float(row - face - head - 2) - shine.at) < 1.2f) c = TexelArt::Mix(c, C::White, shine.strength);
            sprite->Paint(x, row, c);
        }
    }
}

void SlamTower::PaintTopping(float since, int base, int dx) {
    // It lands at 0.7 of its height and springs back to full height within 0.08 s.
    const float squash = since < SlamRun::ToppingFall ? 1 : 0.7f + 0.3f * Ease::OutCubic(Clamp01((since - SlamRun::ToppingFall) / 0.08f));
    const float x = float(width) / 2 + float(Margin + dx);
    PaintCream(*sprite, x, float(base), squash);
    PaintBerry(*sprite, Texels(x - 4.5f), Texels(float(base) - 4.4f * squash - 10));
}

// Three of them, which thin out downwards.
void SlamTower::PaintStreaks(int length, int below) {
    for (float side : {-0.36f, 0.f, 0.36f}) {
        const int x = Margin + Texels(float(width) * (0.5f + side));
        // The threshold drops from 1 to 0 along the streak, so halfway down about half of the
        // texels are left.
        for (int row = 0; Texel * float(row) < float(length); ++row)
            if (TexelArt::BayerAt(x, row) < 1 - Texel * float(row) / float(length)) sprite->Put(x, below + row, C::Cream.WithAlpha(217));
    }
}

} // namespace Marrowvane
