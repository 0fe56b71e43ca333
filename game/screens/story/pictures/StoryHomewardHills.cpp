/*
 * Builds three hills of fruit, the cutlery planted in them and the standing hamster once, then
 * draws the hamster breathing in each frame. BuildHills goes from the back to the front: the far
 * heap is the ground for the rear pieces, the middle one carries the hamster, and the near one,
 * moved down, holds the dark front row. DrawHamster reads the images and the contact row that this
 * leaves behind, so BuildHills has to run first. Places are in pixels of the drawing and images in
 * those of the frame, twice as fine, hence the many factors of 2.
 */
#include "story/pictures/StoryHomeward.h"

#include "kit/Mulberry.h"
#include "story/pictures/HamsterLighting.h"
#include "title/waves/HeapedFruit.h"

namespace Marrowvane {
namespace {

using Pattern = TitleFruitWaveMath::Pattern;

constexpr Js::Rgb Night = Js::Hex("#120e20"), Shade = Js::Hex("#201329");
constexpr int HamsterX = 43;

// Faint edge pixels count neither as ground nor as part of a tip.
bool Solid(const Px& picture, int x, int y) { return picture.A(x, y) > 199; }

// A piece hangs from the middle of its bottom edge. Where its left edge lies from there:
double LeftOf(const Px& image, double scale) { return scale == 1 ? -std::floor(image.W / 2.0) : -image.W * scale / 2; }

// Its lowest point once it is turned, in degrees.
struct Tip { double x, y; };
// The pivot is at 0, 0 and y grows downwards, so the largest y is the lowest point. Where several
// pixels share it, x is their mean: an unturned flat end gives its middle. Without a solid pixel y
// stays at minus infinity, so the image must have one.
Tip TipOf(const Px& image, double scale, double angle) {
    constexpr double same = 1e-6;
    const double c = std::cos(angle * Js::Tau / 360), s = std::sin(angle * Js::Tau / 360), left = LeftOf(image, scale);
    double lowest = -std::numeric_limits<double>::infinity(), sum = 0;
    int count = 0;
    for (int row = 0; row < image.H; ++row)
        for (int column = 0; column < image.W; ++column) {
            if (!Solid(image, column, row)) continue;
            const double px = left + (column + 0.5) * scale, py = (row + 0.5 - image.H) * scale, x = c * px - s * py, y = s * px + c * py;
            if (y > lowest + same) {
                lowest = y;
                sum = 0;
                count = 0;
            }
            // A pixel that has just set a new lowest point passes here too and starts the new
            // mean.
            if (y >= lowest - same) {
                sum += x;
                ++count;
            }
        }
    return {sum / std::max(1, count), lowest};
}

// The row from which on the ground is firm under a tip: solid below it and nearly so to both sides.
double FirmGround(const Px& ground, double tipX, double startY, double radius) {
    constexpr int deep = 6, lastRow = 210;
    // Below the last row searched, which is 105 in the drawing, so a piece without firm ground
    // sinks deeper than the others.
    constexpr double none = 107;
    // A radius of 2 reaches 4 frame pixels to each side: 9 columns, of which 7 must be solid. At
    // the picture's edge the span shrinks, and the need with it.
    const int middle = Clamp(FloorToInt(2 * tipX), 0, ground.W - 1), reach = Js::RoundI(2 * radius);
    const int left = std::max(0, middle - reach), right = std::min(ground.W - 1, middle + reach), need = CeilToInt(0.75 * (right - left + 1));
    const auto firm = [&](int row) {
        if (row >= ground.H || !Solid(ground, middle, row)) return false;
        int count = 0;
        for (int x = left; x <= right; ++x) count += Solid(ground, x, row);
        return count >= need;
    };
    // Six firm rows in succession are asked for, so a thin stalk or the rim of a fruit above a gap
    // doesn't count.
    for (int row = int(2 * startY); row <= lastRow; ++row) {
        int below = 0;
        while (below < deep && firm(row + below)) ++below;
        if (below == deep) return row / 2.0;
    }
    return none;
}

// Where the hamster can stand: most of its feet's width is solid.
int FootingAt(const Px& ground, int x) {
    for (int row = 35; 2 * row < ground.H; ++row) {
        int count = 0;
        for (int k = -4; k <= 4; ++k) count += Solid(ground, 2 * (x + k), 2 * row);
        // Six of the nine samples must be solid. The feet sink two rows into the fruit, and as a
        // found row is at least 37, 0 is free to mean that there is none.
        if (count >= 6) return row + 2;
    }
    return 0;
}

} // namespace

// Heaped as the title's sea of fruit is, and as far into the haze as they are away. In pixels of the frame.
const std::array<StoryHomeward::Hill, 3> StoryHomeward::Hills{{
    {{136, 152, 138, 68, Pattern::Ripple, 0}, {0.63, 0.36, 0.72}},
    {{162, 174, 156, 78, Pattern::Double, 0}, {0.8, 0.59, 0.32}},
    {{192, 204, 184, 71, Pattern::Ripple, 0}, {1, 0.88, 0.03}},
}};

double StoryHomeward::HillY(double x, const Hill& hill) { return TitleFruitWaveMath::HeapY(2 * x, hill.heap, {}) / 2; }

// --- The hills ---

Px StoryHomeward::HeapFruit(const StoryArtSet& art, std::size_t hill) {
    constexpr std::uint32_t seed = 20261010, step = 7001;
    std::vector<Px> icons;
    for (const char* fruit : HeapedFruit) icons.push_back(FromAfar(Cv::CropOpaque(art.Get(fruit)), Hills[hill]));
    Px heap(OutW, OutH), dark(1, 1);
    Cv::Fill(dark, 0, 0, 1, 1, Shade);
    dark = FromAfar(dark, Hills[hill]);
    // One hazy dark pixel is stretched into each column, from 14 frame pixels below the hill's
    // line. It has to come before the fruit, which would vanish under it.
    for (int x = 0; x < OutW; ++x) Cv::Draw(heap, dark, {double(x), RoundHalfUp(2 * HillY(x / 2.0, Hills[hill]) + 14), 1, OutH});  // between the fruit
    Mulberry chance(seed + step * std::uint32_t(hill));
    for (int row = 0; row < 9; ++row)
        for (double x = row % 2 == 0 ? -16 : -11; x < W + 16;) {
            const Px& icon = icons[std::size_t(chance.Below(int(icons.size())))];
            // The height is taken under the icon's middle, then moved by up to one pixel either
            // way. Later rows lie 6 lower and overlap the earlier ones.
            const double y = RoundHalfUp(HillY(x + icon.W / 4.0, Hills[hill]) + 6 * row + 2 * chance.NextDouble() - 1);
            if (y < H && y + icon.H / 2.0 > 0) Cv::Draw(heap, icon, 2 * RoundHalfUp(x), 2 * y);
            // An icon 30 frame pixels wide takes 15 here and moves on by 12 or 13, so neighbours
            // overlap. The step of at least 8 also makes sure that the row ends.
            x += std::max(8.0, icon.W / 2.0 - 3) + std::floor(2 * chance.NextDouble());
        }
    return heap;
}

void StoryHomeward::BuildHills(const StoryArtSet& art) {
    const Px far = HeapFruit(art, 0), middle = HeapFruit(art, 1), near = HeapFruit(art, 2);
    back = RearCutlery(art, far);
    // Drawn after the rear cutlery, the hill hides the ends that are stuck in it.
    Cv::Draw(back, far, 0, 0);
    Cv::Draw(back, middle, 0, 0);
    front = near;
    Cv::Draw(front, FrontCutlery(art, near), 0, 0);
    BuildHamster(art, middle);
}

// --- The cutlery ---

// Its tip goes below the ground line, and the whole piece a little deeper.
void StoryHomeward::Plant(Px& to, const Px& image, const Piece& piece, const Px& ground, double scale, double startY, double lower) {
    const Tip tip = TipOf(image, scale, piece.angle);
    // The ground is sought under the turned tip, not under the pivot. Taking off tip.y then puts
    // the tip itself at the ground plus lower. The result is rounded to half a pixel, a whole one
    // in the frame: 84.2 becomes 84.
    const double groundY = FirmGround(ground, piece.x + tip.x, startY, scale == 1 ? 2 : 1), y = RoundHalfUp((groundY - tip.y + lower) * 2) / 2;
    Cv::DrawRotated(to, image, 2 * piece.x, 2 * (y + piece.buried), piece.angle * Js::Tau / 360,
                    {2 * LeftOf(image, scale), -2 * image.H * scale, 2 * image.W * scale, 2 * image.H * scale});
}

// The nearest hill is only a dark shape, with dark pieces in it.
Px StoryHomeward::FrontCutlery(const StoryArtSet& art, const Px& hill) {
    constexpr Piece pieces[] = {{"knife", 3, 8, -12}, {"fork", 2, 28, 8}, {"kunai", 3, 66, -5}, {"spatula", 5, 78, 13},
                                {"fork", 2, 119, -9}, {"machete", 4, 139, 5}, {"knife", 3, 154, -13}, {"kunai", 4, 184, 9}};
    Px ground(OutW, OutH), row(OutW, OutH);
    Cv::Draw(ground, hill, 0, 16);
    for (const Piece& piece : pieces) Plant(row, Cv::Silhouette(Cv::CropOpaque(art.Get(piece.name)), Night), piece, ground, 1, 75, 4);
    // The ground's own silhouette goes over the pieces last and covers their buried ends.
    Cv::Draw(row, Cv::Silhouette(ground, Night), 0, 0);
    return row;
}

Px StoryHomeward::RearCutlery(const StoryArtSet& art, const Px& hill) {
    constexpr Piece pieces[] = {{"kunai", 1, 15, -9}, {"fork", 0.5, 45, 7}, {"machete", 1, 59, -6}, {"spatula", 1.5, 98, 10},
                                {"knife", 1, 120, -10}, {"fork", 0.5, 133, 5}, {"kunai", 1, 172, -7}, {"knife", 1, 185, 8}};
    Px row(OutW, OutH);
    for (const Piece& piece : pieces) Plant(row, FromAfar(Cv::Silhouette(Cv::CropOpaque(art.Get(piece.name)), Night), Hills[0]), piece, hill, 0.5, 40, 3);
    return row;
}

// --- The hamster ---

void StoryHomeward::BuildHamster(const StoryArtSet& art, const Px& hill) {
    contact = FootingAt(hill, HamsterX);
    if (contact == 0) contact = Js::RoundI(HillY(HamsterX, Hills[1]) + 5);
    hamster = HamsterLighting::Create(art.Get("illust_3_hammer"), SkyColor(contact - 12), 1, true);
    surprise = Cv::Scale(art.Get("illust_3_effect"), 2);

    Px soft(OutW, OutH);
    for (int y = 2 * (contact - 1); y < std::min(OutH, 2 * (contact + 4)); ++y)
        for (int x = 70; x <= 101; ++x) {
            // e runs from 0 in the middle of a flat ellipse to 1 at its rim, where the shadow has
            // faded out. It falls on solid fruit alone, not into the gaps.
            const double dx = (0.5 * (x + 0.5) - HamsterX) / 7.5, dy = (0.5 * (y + 0.5) - contact - 1.3) / 1.7, e = dx * dx + dy * dy;
            if (Solid(hill, x, y) && e < 1) Cv::Fill(soft, x, y, 1, 1, Shade, 0.4 * std::pow(1 - e, 1.3));
        }
    shadow = Cv::CropOpaque(soft, shadowX, shadowY);
}

// With each breath the head rises whole, the body stretches and the feet stay.
void StoryHomeward::DrawHamster(Px& frame, double clock) const {
    constexpr double breath = 4.8;
    const double lift = RoundHalfUp(-0.9 * std::sin(Js::Tau * clock / breath));  // in pixels of the frame
    const int faceEnd = std::min(17, hamster.H - 1), left = 2 * (HamsterX - hamster.W / 2), top = 2 * (contact - hamster.H);
    Cv::Draw(frame, shadow, shadowX, shadowY);
    // Down to faceEnd rows move by the whole lift, below it by less and less, to 0 at the feet.
    // With 30 rows and a lift of -1, row 23 begins at 45 and row 24 at 48: that one row is
    // stretched to 3 pixels, while the others keep 2. The limit on faceEnd keeps the divisor above
    // 0.
    const auto rowY = [&](int row) { return 2 * row + RoundHalfUp(lift * Clamp01(double(hamster.H - row) / (hamster.H - faceEnd))); };
    for (int row = 0; row < hamster.H; ++row)
        Cv::Draw(frame, hamster, {0, double(row), double(hamster.W), 1}, {double(left), top + 2 + rowY(row), 2.0 * hamster.W, rowY(row + 1) - rowY(row)});
    Cv::Draw(frame, surprise, left + 40, top - 8 + lift);  // beside its head
}

} // namespace Marrowvane
