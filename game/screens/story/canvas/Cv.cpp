/*
 * Blends colours and pictures into byte pictures on the CPU. Put holds the blending for a single
 * pixel; fills, turned pictures and strokes call it directly, while Blit and Draw reach it through
 * Lay, which copies opaque pixels outright. Since At checks no bounds, areas and pictures are
 * clipped before a pixel is addressed. The mixes between two pictures bypass Put and overwrite the
 * target. Only a StrokeMask keeps anything between calls: the pixels it covers.
 */
#include "story/canvas/Cv.h"

#include <stdexcept>

namespace Marrowvane {

Px Px::Crop(int x, int y, int w, int h) const {
    Px part(w, h);
    // The bounds hold for both pictures at once: with x = -2 copying starts at i = 2, and the
    // first two columns stay clear.
    for (int j = std::max(0, -y); j < std::min(h, H - y); ++j)
        for (int i = std::max(0, -x); i < std::min(w, W - x); ++i)
            std::copy_n(D.begin() + std::ptrdiff_t(At(x + i, y + j)), 4, part.D.begin() + std::ptrdiff_t(part.At(i, j)));
    return part;
}

// --- Single pixels ---

void Cv::Put(std::uint8_t* pixel, double r, double g, double b, double opacity, Blend mode) {
    if (opacity <= 0) return;
    // Erasing lowers the alpha alone and leaves the colour bytes: opacity 0.25 turns an alpha of
    // 200 into 150.
    if (mode == Blend::DestinationOut) {
        pixel[3] = Js::Byte((1 - opacity) * pixel[3]);
        return;
    }
    const double color[] = {r, g, b}, below = pixel[3] / 255.0;
    // On an opaque pixel the alpha stays 255, so a plain mix without the division below is enough:
    // 200 at half opacity on 100 gives 150.
    if (mode == Blend::Over && below >= 1) {
        for (int k = 0; k < 3; ++k) pixel[k] = Js::Byte(color[k] * opacity + (1 - opacity) * pixel[k]);
        return;
    }
    // Two layers of 0.5 cover 0.75 together. The mixed colours are weighted by their coverage, so
    // they are divided by this sum to be stored as straight alpha again.
    const double all = (1 - opacity) * below + opacity;
    if (all <= 0) return;
    for (int k = 0; k < 3; ++k) {
        const double s = color[k] / 255, c = pixel[k] / 255.0;
        // Screen splits the pixel in three: the new colour where nothing lies below, the old one
        // where nothing new lands, and s + c - s * c where both meet.
        const double mixed = mode == Blend::Over ? s * opacity + (1 - opacity) * below * c
                                                 : (1 - below) * s * opacity + (1 - opacity) * below * c + below * opacity * (s + c - s * c);
        pixel[k] = Js::Byte(mixed / all * 255);
    }
    pixel[3] = Js::Byte(all * 255);
}

namespace {

// One pixel of a picture onto one of another.
void Lay(std::uint8_t* to, const std::uint8_t* from, double alpha, Blend mode) {
    // A clear pixel leaves the target alone. An opaque one at full alpha may be copied, as Put
    // would arrive at the same four bytes.
    if (from[3] == 0) return;
    if (alpha >= 1 && mode == Blend::Over && from[3] == 255) std::copy_n(from, 4, to);
    else Cv::Put(to, from[0], from[1], from[2], alpha * (from[3] / 255.0), mode);
}

bool Whole(double v) { return v == std::floor(v); }

// 16 points of a pixel, evenly spread; how many of them fulfil a condition.
template <class Test> int CountPoints(int x, int y, Test test) {
    // The points lie at 1/8, 3/8, 5/8 and 7/8 of the pixel in each direction, so none falls on its
    // edge.
    int hits = 0;
    for (int j = 0; j < 4; ++j)
        for (int i = 0; i < 4; ++i) hits += test(x + (i + 0.5) / 4, y + (j + 0.5) / 4);
    return hits;
}

} // namespace

// --- Areas ---

void Cv::Fill(Px& to, int x, int y, int w, int h, Rgb color, double alpha, Blend mode) {
    // A negative size is turned into a positive one from the other edge: x = 10 with w = -3 fills
    // columns 7 to 9.
    if (w < 0) {
        x += w;
        w = -w;
    }
    if (h < 0) {
        y += h;
        h = -h;
    }
    for (int row = std::max(0, y); row < std::min(to.H, y + h); ++row)
        for (int column = std::max(0, x); column < std::min(to.W, x + w); ++column) Put(&to.D[to.At(column, row)], color[0], color[1], color[2], alpha, mode);
}

void Cv::Blit(Px& to, const Px& from, int sx, int sy, int w, int h, int dx, int dy, double alpha, Blend mode) {
    // dx - sx is where the source's column 0 would land. With sx = -2 and dx = 5 copying starts at
    // column 7, so neither picture is addressed outside its edges.
    const int left = std::max({0, dx, dx - sx}), right = std::min({to.W, dx + w, dx + from.W - sx});
    const int top = std::max({0, dy, dy - sy}), bottom = std::min({to.H, dy + h, dy + from.H - sy});
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x) Lay(&to.D[to.At(x, y)], &from.D[from.At(sx + x - dx, sy + y - dy)], alpha, mode);
}

void Cv::Draw(Px& to, const Px& from, Area source, Area destination, double alpha, Blend mode) {
    auto [sx, sy, sw, sh] = source;
    auto [dx, dy, dw, dh] = destination;
    if (sw == 0 || sh == 0 || dw == 0 || dh == 0 || alpha <= 0) return;
    // Equal sizes at whole positions need no resampling. A fractional position must not come here,
    // since the casts would cut it off.
    if (sw == dw && sh == dh && Whole(sx) && Whole(sy) && Whole(dx) && Whole(dy))
        return Blit(to, from, int(sx), int(sy), int(sw), int(sh), int(dx), int(dy), alpha, mode);
    const bool mirroredX = dw < 0, mirroredY = dh < 0;
    // The rectangle is normalised for the loops, and the flag remembers to read the source
    // backwards: dx = 10 with dw = -4 becomes 6 and 4.
    if (mirroredX) {
        dx += dw;
        dw = -dw;
    }
    if (mirroredY) {
        dy += dh;
        dh = -dh;
    }
    // Maps a target pixel's centre to a source index. With 4 columns stretched over 8 from 0,
    // column 3 has its centre at 3.5, which gives 1.75 and so column 1; mirrored it is 2.25 and
    // column 2.
    const auto sourceAt = [](double at, double start, double length, double size, double begin, bool mirrored) {
        const double along = size / length * (at - begin);
        return FloorToInt(mirrored ? start + size - along : start + along);
    };
    for (int y = std::max(0, FloorToInt(dy)); y < std::min(to.H, CeilToInt(dy + dh)); ++y) {
        // A pixel belongs to the rectangle that holds its centre, with the far edge excluded, so
        // neighbours sharing an edge don't both paint it.
        if (y + 0.5 < dy || y + 0.5 >= dy + dh) continue;
        const int row = sourceAt(y + 0.5, sy, dh, sh, dy, mirroredY);
        // Source areas may reach beyond the picture; what lies there is skipped, not filled with
        // the edge's colour.
        if (row < 0 || row >= from.H) continue;
        for (int x = std::max(0, FloorToInt(dx)); x < std::min(to.W, CeilToInt(dx + dw)); ++x) {
            if (x + 0.5 < dx || x + 0.5 >= dx + dw) continue;
            const int column = sourceAt(x + 0.5, sx, dw, sw, dx, mirroredX);
            if (column >= 0 && column < from.W) Lay(&to.D[to.At(x, y)], &from.D[from.At(column, row)], alpha, mode);
        }
    }
}

void Cv::DrawRotated(Px& to, const Px& from, double tx, double ty, double angle, Area local, double alpha) {
    const double c = std::cos(angle), s = std::sin(angle);
    // The four turned corners give the box of target pixels worth testing.
    double left = 1e9, right = -1e9, top = 1e9, bottom = -1e9;
    for (const double x : {local.x, local.x + local.w})
        for (const double y : {local.y, local.y + local.h}) {
            const double px = tx + c * x - s * y, py = ty + s * x + c * y;
            left = std::min(left, px);
            right = std::max(right, px);
            top = std::min(top, py);
            bottom = std::max(bottom, py);
        }
    struct Uv { double u, v; };
    const auto sourceAt = [&](double x, double y) {
        const double dx = x - tx, dy = y - ty;
        // Turns the point back by the angle, then scales from `local` to the picture's pixels. The
        // sizes of `local` divide here and must not be zero; a negative one mirrors.
        return Uv{from.W / local.w * (c * dx + s * dy - local.x), from.H / local.h * (c * dy - s * dx - local.y)};
    };
    for (int y = std::max(0, FloorToInt(top)); y < std::min(to.H, CeilToInt(bottom)); ++y)
        for (int x = std::max(0, FloorToInt(left)); x < std::min(to.W, CeilToInt(right)); ++x) {
            const int hits = CountPoints(x, y, [&](double px, double py) {
                const auto [u, v] = sourceAt(px, py);
                return u >= 0 && v >= 0 && u < from.W && v < from.H;
            });
            if (hits == 0) continue;
            // The colour is taken once, at the centre, and the hits only weaken its opacity: 8 of
            // 16 halve it. At an edge the centre may lie outside although some points hit, hence
            // the clamping; 1e-9 keeps the index below the size.
            const auto [u, v] = sourceAt(x + 0.5, y + 0.5);
            const std::uint8_t* color = &from.D[from.At(int(Clamp(u, 0.0, from.W - 1e-9)), int(Clamp(v, 0.0, from.H - 1e-9)))];
            if (color[3] > 0) Put(&to.D[to.At(x, y)], color[0], color[1], color[2], color[3] / 255.0 * alpha * hits / 16);
        }
}

// --- Between two pictures, and two rows ---

namespace {

struct Moment {
    const Px &a, &b;
    double t;  // how far it is from one to the other
};

// The last picture is followed by the first: of three pictures, 2.25 gives the third, the first
// and a t of 0.25.
Moment MomentOf(std::span<const Px> round, double at) {
    const std::size_t i = std::size_t(at) % round.size();
    return {round[i], round[(i + 1) % round.size()], at - double(i)};
}

struct Rows { int upper, lower; double share; };  // of the lower one

Rows RowsAt(int row, double srcY, int height) {
    const double y = (row + srcY + 0.5) - 0.5;
    const int upper = FloorToInt(y);
    // The share is taken before clamping. Row 4 shifted by 0.25 mixes rows 4 and 5 with 0.25 of
    // the latter; past the bottom both are the last row, and the share no longer matters.
    return {Clamp(upper, 0, height - 1), Clamp(upper + 1, 0, height - 1), y - upper};
}

// Takes byte offsets, not rows, and leaves the result unrounded, so that the caller decides when
// to round.
double Between(const Px& picture, std::size_t upper, std::size_t lower, double share) {
    return picture.D[upper] + share * (picture.D[lower] - picture.D[upper]);
}

} // namespace

void Cv::DrawMoment(Px& to, std::span<const Px> round, double at) {
    const auto [a, b, t] = MomentOf(round, at);
    // Alpha is mixed like the colours, without weighting them by it. The target sets the length,
    // so both pictures need at least as many bytes.
    for (std::size_t k = 0; k < to.D.size(); ++k) to.D[k] = Js::Byte(Js::Mix(a.D[k], b.D[k], t));
}

void Cv::DrawSky(Px& to, std::span<const Px> round, double at, double srcY) {
    const auto [a, b, t] = MomentOf(round, at);
    for (int y = 0; y < to.H; ++y) {
        const Rows rows = RowsAt(y, srcY, a.H);
        for (int x = 0; x < std::min(to.W, a.W); ++x) {
            const std::size_t upper = a.At(x, rows.upper), lower = a.At(x, rows.lower), out = to.At(x, y);
            for (std::size_t k = 0; k < 3; ++k) {
                // The first picture's value is rounded before the mix, the second's is not.
                // Rounding both or neither can change the stored bytes.
                const std::uint8_t first = Js::Byte(Between(a, upper + k, lower + k, rows.share));
                to.D[out + k] = t > 0 ? Js::Byte((1 - t) * first + t * Between(b, upper + k, lower + k, rows.share)) : first;
            }
            to.D[out + 3] = 255;
        }
    }
}

// --- Other versions of a picture ---

Px Cv::Silhouette(const Px& from, Rgb color) {
    // The alpha is kept, and with it soft edges. The colour is cast unclamped, so it has to be
    // within 0 to 255.
    Px shape = from;
    for (std::size_t i = 0; i < shape.D.size(); i += 4)
        if (shape.D[i + 3] > 0)
            for (std::size_t k = 0; k < 3; ++k) shape.D[i + k] = std::uint8_t(color[k]);
    return shape;
}

void Cv::PremulRoundTrip(Px& picture) {
    for (std::size_t i = 0; i < picture.D.size(); i += 4) {
        const int a = picture.D[i + 3];
        if (a == 0 || a == 255) continue;
        for (std::size_t k = 0; k < 3; ++k) {
            // At low alpha few levels remain: 100 at alpha 10 is stored as 4 and comes back as
            // 102. Alpha 0 was skipped above because it would divide by zero, and 255 because it
            // loses nothing.
            const int stored = int(picture.D[i + k] * a / 255.0 + 0.5);
            picture.D[i + k] = std::uint8_t(std::min(255, (stored * 255 + a / 2) / a));
        }
    }
}

// Any alpha above 0 counts as opaque here. `left` and `top` return where the part lay in the whole
// picture.
Px Cv::CropOpaque(const Px& from, int& left, int& top) {
    left = from.W;
    top = from.H;
    int right = -1, bottom = -1;
    for (int y = 0; y < from.H; ++y)
        for (int x = 0; x < from.W; ++x) {
            if (from.A(x, y) == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = std::max(bottom, y);
        }
    if (right < 0) throw std::runtime_error("그림에 불투명 픽셀이 없다");
    return from.Crop(left, top, right - left + 1, bottom - top + 1);
}

Px Cv::Scale(const Px& from, int k) {
    Px large(from.W * k, from.H * k);
    // Whole division makes a block of k by k from each pixel: with k = 3, columns 3 to 5 read
    // column 1.
    for (int y = 0; y < large.H; ++y)
        for (int x = 0; x < large.W; ++x) std::copy_n(&from.D[from.At(x / k, y / k)], 4, &large.D[large.At(x, y)]);
    return large;
}

// --- Strokes ---

Cv::StrokeMask::StrokeMask(int w, int h, Point start, Point control1, Point control2, Point end, double width) {
    // The cubic curve is replaced by 96 straight pieces between 97 points, and distances are
    // measured to those.
    constexpr int steps = 96;
    std::vector<Point> line;
    double left = 1e9, right = -1e9, top = 1e9, bottom = -1e9;
    for (int i = 0; i <= steps; ++i) {
        const double t = double(i) / steps, u = 1 - t, a = u * u * u, b = 3 * t * u * u, c = 3 * t * t * u, d = t * t * t;
        const Point p{a * start.x + b * control1.x + c * control2.x + d * end.x, a * start.y + b * control1.y + c * control2.y + d * end.y};
        line.push_back(p);
        left = std::min(left, p.x);
        right = std::max(right, p.x);
        top = std::min(top, p.y);
        bottom = std::max(bottom, p.y);
    }
    const double radius = width / 2;
    const auto near = [&](double x, double y) {
        for (int i = 0; i < steps; ++i) {
            const Point a = line[std::size_t(i)], b = line[std::size_t(i) + 1];
            const double dx = b.x - a.x, dy = b.y - a.y, length = dx * dx + dy * dy;
            // `length` is squared. The nearest place is held to the piece's ends, which rounds the
            // stroke's ends and joints; where both points coincide, t = 0 measures to that point.
            const double t = length > 0 ? Clamp01(((x - a.x) * dx + (y - a.y) * dy) / length) : 0;
            const double awayX = x - a.x - t * dx, awayY = y - a.y - t * dy;
            if (awayX * awayX + awayY * awayY <= radius * radius) return true;
        }
        return false;
    };
    // The box grows by the radius, as the points mark only the middle of the stroke. Stored
    // offsets count rows of w pixels, so the mask fits only pictures of that width.
    for (int y = std::max(0, FloorToInt(top - radius)); y < std::min(h, CeilToInt(bottom + radius)); ++y)
        for (int x = std::max(0, FloorToInt(left - radius)); x < std::min(w, CeilToInt(right + radius)); ++x)
            if (const int hits = CountPoints(x, y, near)) covered.push_back({std::uint32_t((y * w + x) * 4), std::uint8_t(hits)});
}

void Cv::StrokeMask::Apply(Px& to, Rgb color, double alpha) const {
    // Each pixel is listed once however many pieces touch it, so a translucent stroke doesn't
    // thicken at its joints.
    for (const Covered& pixel : covered) Put(&to.D[pixel.at], color[0], color[1], color[2], pixel.hits * alpha / 16);
}

} // namespace Marrowvane
