/*
 * Draws hard-edged lines, boxes, rings, marks and outlined digits into texels in memory, which
 * reach the texture when Upload is called. Texels are overwritten, not blended, so where shapes
 * overlap the last one wins. Most shapes end in Plot, which drops what lies outside; Rect clips
 * for itself and fills rows directly. The ring variants share one circle walk and differ in which
 * offsets they keep.
 */
#include "kit/TexelBuffer.h"

namespace Marrowvane {
namespace {

// Visits the offsets of a circle; those on its axes and diagonals twice.
template <class Visit> void Circle(int r, const Visit& visit) {
    // Walks one eighth of the circle and mirrors it eight ways; way decides when a must shrink.
    // For r = 3 the walk is (3, 0), (3, 1), (2, 2). A negative radius visits nothing.
    for (int a = r, b = 0, way = 1 - r; a >= b;) {
        const int xs[] = {a, b, -b, -a, -a, -b, b, a}, ys[] = {b, a, a, b, -b, -a, -a, -b};
        for (int i = 0; i < 8; ++i) visit(xs[i], ys[i]);
        ++b;
        if (way < 0) way += 2 * b + 1;
        else {
            --a;
            way += 2 * (b - a) + 1;
        }
    }
}

// Where an offset lies on the way around: 0 above, a quarter to the right.
float TurnOf(int dx, int dy) { return std::fmod(std::atan2(float(dx), float(-dy)) / (2 * Pi) + 1, 1.f); }

// The strokes of digits in cells of 4 × 7, and which of them each digit has.
struct Stroke { int x, y, w, h; };
// Listed in the order a to g, because BigText finds a stroke by its letter minus 'a'. Neighbouring
// strokes share their corner cells.
constexpr Stroke Strokes[] = {{0, 0, 4, 1}, {3, 0, 1, 4}, {3, 3, 1, 4}, {0, 6, 4, 1}, {0, 3, 1, 4}, {0, 0, 1, 4}, {0, 3, 4, 1}};
constexpr std::string_view Digits[] = {"abcdef", "bc", "abged", "abgcd", "fgbc", "afgcd", "afgedc", "abc", "abcdefg", "abfgcd"};

// The gap after a letter is 1.2 strokes: at u = 5 a digit takes 20 + 6 = 26 texels and a colon 5 +
// 6 = 11.
int Advance(char letter, int u) { return (letter == ':' ? u : 4 * u) + RoundToInt(1.2 * u); }

} // namespace

TexelBuffer::TexelBuffer(int w, int h, std::string name) : TexelGrid(w, h), tex(Texture::Create(w, h)) {
    tex->name = std::move(name);
}

void TexelBuffer::Rect(int x, int y, int w, int h, Color32 c) {
    // fill_n checks no bounds, so the span is cut first: x = -2 and w = 5 fill columns 0 to 2. A
    // rectangle wholly off to one side leaves left >= right and is skipped.
    const int left = std::max(x, 0), right = std::min(x + w, W);
    for (int row = std::max(y, 0); row < std::min(y + h, H) && left < right; ++row)
        std::fill_n(Buf.begin() + (left + row * W), right - left, c);
}

void TexelBuffer::Line(Vec2 from, Vec2 to, Color32 c, bool dashed) {
    Walk(from, to, [&](int x, int y, int i) {
        // Dashes count from the start of the line, so swapping its ends can shift them.
        if (!dashed || i % 2 == 0) Plot(x, y, c);
    });
}

void TexelBuffer::Box(int x, int y, int w, int h, Color32 c, bool dashed) {
    // Right and bottom are the last texels inside, so the box covers exactly w by h.
    const auto left = float(x), top = float(y), right = float(x + w - 1), bottom = float(y + h - 1);
    Line({left, top}, {right, top}, c, dashed);
    Line({left, bottom}, {right, bottom}, c, dashed);
    Line({left, top}, {left, bottom}, c, dashed);
    Line({right, top}, {right, bottom}, c, dashed);
}

void TexelBuffer::Ring(int x, int y, int r, Color32 c, float part) {
    Circle(r, [&](int dx, int dy) {
        // A part of 0.25 runs from twelve to three o'clock; a part of 0 still leaves the topmost
        // texel.
        if (part >= 1 || TurnOf(dx, dy) <= part) Plot(x + dx, y + dy, c);
    });
}

void TexelBuffer::DashedRing(int x, int y, int r, Color32 c, int parts) {
    Circle(r, [&](int dx, int dy) {
        // With 8 parts a turn of 0.3 falls into part 2 and is drawn, 0.45 into part 3 and is not.
        // An odd number joins the last part to the first at the top.
        if (parts <= 0 || int(TurnOf(dx, dy) * float(parts)) % 2 == 0) Plot(x + dx, y + dy, c);
    });
}

void TexelBuffer::HalfRing(int x, int y, int r, Color32 c, int side) {
    Circle(r, [&](int dx, int dy) {
        // The texels straight above and below the centre belong to either side.
        if (dx * side >= 0) Plot(x + dx, y + dy, c);
    });
}

void TexelBuffer::RegMark(int x, int y, int r, Color32 c) {
    const int arm = r + 3;
    Rect(x - arm, y, 2 * arm + 1, 1, c);
    Rect(x, y - arm, 1, 2 * arm + 1, c);
    Ring(x, y, r, c);
}

void TexelBuffer::Corners(int x, int y, int h, Color32 c) {
    const int e = h + 2;
    for (int sx : {-1, 1})
        for (int sy : {-1, 1}) {
            Plot(x + sx * e, y + sy * e, c);
            Plot(x + sx * (e + 1), y + sy * e, c);
            Plot(x + sx * e, y + sy * (e + 1), c);
        }
}

void TexelBuffer::Glyph(std::span<const std::string_view> rows, int cx, int cy, Color32 c) {
    for (int i = 0; i < int(rows.size()); ++i) {
        const std::string_view row = rows[std::size_t(i)];
        // Each row is centred by its own length: five letters cover cx - 2 to cx + 2, four cover
        // cx - 2 to cx + 1.
        for (int k = 0; k < int(row.size()); ++k)
            if (row[std::size_t(k)] == '#') Plot(cx + k - int(row.size()) / 2, cy + i - int(rows.size()) / 2, c);
    }
}

// Includes the gap after the last letter.
int TexelBuffer::BigTextWidth(std::string_view text, int u) {
    int width = 0;
    for (char letter : text) width += Advance(letter, u);
    return width;
}

void TexelBuffer::BigText(std::string_view text, int x, int y, int u, Color32 c, float f) {
    const auto plot = [&](int px, int py) {
        // Thresholds belong to canvas positions, so a growing f adds texels and takes none away.
        if (f > TT::BayAt(px, py)) Plot(px, py, c);
    };
    const auto outline = [&](int left, int top, int w, int h) {
        for (int px = left; px < left + w; ++px) {
            plot(px, top);
            plot(px, top + h - 1);
        }
        for (int py = top; py < top + h; ++py) {
            plot(left, py);
            plot(left + w - 1, py);
        }
    };
    for (char letter : text) {
        if (letter == ':') {
            outline(x, y + 2 * u, u, u);
            outline(x, y + 4 * u, u, u);
        } else if (letter >= '0' && letter <= '9') {
            for (char stroke : Digits[letter - '0']) {
                const Stroke& s = Strokes[stroke - 'a'];
                outline(x + u * s.x, y + u * s.y, u * s.w, u * s.h);
            }
        }
        // Other characters draw nothing but still take a digit's width, just as BigTextWidth
        // counts them.
        x += Advance(letter, u);
    }
}

} // namespace Marrowvane
