/*
 * Paints dithered rings, blobs, plain ellipses and jagged bolts on a texel layer, and turns
 * sprites into texel pictures that can be rimmed, recoloured and drawn turned. Shapes walk a box
 * of texels, test each centre and hand hits to the layer's Put, which clips and blends. A bolt
 * takes two steps: BoltPath makes the points, and Raster turns them into numbered cells through
 * Line, which the caller then paints. Sprite texels are read once into a shared cache, and Draw
 * samples them backwards, from layer to picture.
 */
#include "kit/TexelArt.h"

#include <unordered_map>

namespace Marrowvane {

Color32 TexelArt::Hex(const char* hex) {
    Color c = Color::Clear();
    return Color::Parse(hex, c) ? Color32(c) : Color32(0, 0, 0, 0);
}

// Alpha is mixed like the colours, and t is taken as given, without clamping. From 0 to 200 with t
// = 0.25 a channel becomes 50.
Color32 TexelArt::Mix(Color32 a, Color32 b, float t) {
    const auto mix = [t](int from, int to) { return RoundToInt(float(from) + float(to - from) * t); };
    return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

void TexelArt::Line(int x0, int y0, int x1, int y1, std::vector<Cell>& out, std::unordered_set<int>* seen) {
    // The key y + 4096 * x tells cells apart as long as their y values span less than 4096: (2, 5)
    // becomes 8197. The walk ends after 4000 cells, and cells already seen count towards that.
    TexelGrid::Walk(TexelPoint{x0, y0}, TexelPoint{x1, y1}, [&](int x, int y, int) {
        if (!seen || seen->insert(y + 4096 * x).second) out.push_back({x, y});
    }, 4000);
}

// Splits each segment at its middle and pushes the new point sideways by up to the amplitude, so
// the two ends stay where they are. Chance is asked once per segment in path order, so the same
// sequence of values gives the same bolt.
std::vector<Vec2> TexelArt::BoltPath(Vec2 a, Vec2 b, float rough, float minSegment, const Chance& chance) {
    std::vector<Vec2> points{a, b};
    float amplitude = Distance(a, b) * rough;
    for (int pass = 1;; ++pass) {
        std::vector<Vec2> finer{points.front()};
        finer.reserve(points.size() * 2);
        float longestHalf = 0;
        for (std::size_t i = 1; i < points.size(); ++i) {
            const Vec2 p = points[i - 1], q = points[i];
            // Two points that coincide would otherwise divide by zero; this way their normal is
            // zero and the middle stays put.
            const float length = std::max(Distance(p, q), 0.0001f);
            const Vec2 normal{-(q.y - p.y) / length, (q.x - p.x) / length};
            finer.push_back((p + q) / 2 + normal * (2 * amplitude * chance() - amplitude));
            finer.push_back(q);
            longestHalf = std::max(longestHalf, length / 2);
        }
        points = std::move(finer);
        // The halves are measured before the sideways push. If minSegment is never reached, pass
        // 12 is the last, with 4096 segments.
        if (longestHalf < minSegment || pass > 11) return points;
        // For a distance of 100 and a roughness of 0.2 the push shrinks from 20 to 11 to 6.05, so
        // early passes set the shape and later ones add detail.
        amplitude *= 0.55f;
    }
}

// One seen set serves the whole path, so joints and crossings yield a single cell, numbered by its
// first visit. Fewer than two points give an empty result.
std::vector<TexelArt::PathCell> TexelArt::Raster(const std::vector<Vec2>& points) {
    std::vector<Cell> cells;
    std::unordered_set<int> seen;
    for (std::size_t i = 1; i < points.size(); ++i)
        Line(FloorToInt(points[i - 1].x), FloorToInt(points[i - 1].y), FloorToInt(points[i].x), FloorToInt(points[i].y), cells, &seen);
    std::vector<PathCell> out;
    out.reserve(cells.size());
    // At least 1, so a lone cell gets place 0 instead of 0 / 0. Five cells get 0, 0.25, 0.5, 0.75
    // and 1.
    const float last = float(std::max<std::size_t>(cells.size(), 2) - 1);
    for (std::size_t i = 0; i < cells.size(); ++i) out.push_back({cells[i].x, cells[i].y, float(i) / last});
    return out;
}

void TexelArt::Ring(TexelLayer& layer, float cx, float cy, float rx, float ry, float thick, Color32 c, float cover, float alpha) {
    if (rx <= 0 || ry <= 0 || cover <= 0) return;
    for (int ty = FloorToInt(cy - ry - thick); ty <= FloorToInt(cy + ry + thick); ++ty)
        for (int tx = FloorToInt(cx - rx - thick); tx <= FloorToInt(cx + rx + thick); ++tx) {
            const float u = (float(tx) + 0.5f - cx) / rx, v = (float(ty) + 0.5f - cy) / ry;
            const float r = std::max(std::sqrt(u * u + v * v), 0.000001f);
            // On the ellipse r is 1; dividing r - 1 by the steepness of r gives roughly the
            // distance in texels, which keeps the band evenly thick on a flat ellipse. With rx =
            // 20, u = 1.05 and v = 0, r is 1.05 and the gradient 0.05, so the texel lies 1 texel
            // outside.
            const float gradient = std::sqrt(u / rx * (u / rx) + v / ry * (v / ry)) / r;
            // Thresholds run from 1/32 to 31/32, so a cover of 1 paints the full band and 0.5 half
            // of the pattern. The pattern belongs to the layer's texels and does not travel with
            // the shape.
            if (std::abs(r - 1) / gradient <= thick / 2 && cover > BayerAt(tx, ty)) layer.Put(tx, ty, c, alpha);
        }
}

void TexelArt::Blob(TexelLayer& layer, float cx, float cy, float rx, float ry, Color32 c, float cover) {
    if (rx <= 0 || ry <= 0 || cover <= 0) return;
    for (int ty = FloorToInt(cy - ry); ty <= FloorToInt(cy + ry); ++ty)
        for (int tx = FloorToInt(cx - rx); tx <= FloorToInt(cx + rx); ++tx) {
            const float u = (float(tx) + 0.5f - cx) / rx, v = (float(ty) + 0.5f - cy) / ry;
            if (u * u + v * v <= 1 && cover > BayerAt(tx, ty)) layer.Put(tx, ty, c);
        }
}

void TexelArt::Ellipse(TexelLayer& layer, float cx, float cy, float rx, float ry, Color32 c, float alpha) {
    if (rx < 0.5f || ry < 0.5f || alpha <= 0) return;
    for (int ty = FloorToInt(cy - ry); ty <= FloorToInt(cy + ry); ++ty) {
        const float v = (float(ty) + 0.5f - cy) / ry;
        // A row whose centre misses the ellipse would take the root of a negative number below.
        if (std::abs(v) >= 1) continue;
        const float half = std::sqrt(1 - v * v) * rx;
        // The halves pick texels whose centres lie within the span: cx = 10 and half = 3.2 give 7
        // to 12, with centres from 7.5 to 12.5.
        for (int tx = FloorToInt(cx - half + 0.5f); tx <= FloorToInt(cx + half - 0.5f); ++tx) layer.Put(tx, ty, c, alpha);
    }
}

// The cache is keyed by the sprite's id and never emptied, so later changes to the texture do not
// show here. Pointers handed out stay valid, because an unordered_map does not move its elements
// when it grows.
const TexelImage* TexelImage::Of(Sprite* sprite) {
    static std::unordered_map<std::int64_t, TexelImage> cache;
    Texture* texture = sprite ? sprite->GetTexture() : nullptr;
    if (!texture) return nullptr;
    if (auto found = cache.find(sprite->Id()); found != cache.end()) return &found->second;
    const Rect& rect = sprite->PixelRect();
    const int left = RoundToInt(rect.x), bottom = RoundToInt(rect.y), width = RoundToInt(rect.width), height = RoundToInt(rect.height);
    if (width <= 0 || height <= 0) return nullptr;

    // This vector owns the texels that the span below looks at, so it has to live until the copy
    // is done.
    const std::vector<Color32> read = texture->Readable() ? std::vector<Color32>() : texture->ReadBack();
    const std::span<const Color32> pixels = texture->Readable() ? std::as_const(*texture).Pixels() : std::span<const Color32>(read);
    TexelImage image(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Texture rows start at the bottom, image rows at the top: with bottom = 32 and height
            // = 16, y = 0 reads row 47 and y = 15 reads row 32.
            const std::size_t from = std::size_t(bottom + height - 1 - y) * std::size_t(texture->Width()) + std::size_t(left + x);
            if (from < pixels.size()) image.At(x, y) = pixels[from];
        }
    return &cache.emplace(sprite->Id(), std::move(image)).first->second;
}

// The result is one texel larger on each side, so an anchor in the source moves by (1, 1). Only
// the four direct neighbours make a rim, not diagonal ones.
TexelImage TexelImage::Rimmed(Color32 rim, bool withBody) const {
    TexelImage out(W + 2, H + 2);
    for (int y = -1; y <= H; ++y)
        for (int x = -1; x <= W; ++x) {
            if (On(x, y)) {
                if (withBody) out.At(x + 1, y + 1) = At(x, y);
            } else if (On(x - 1, y) || On(x + 1, y) || On(x, y - 1) || On(x, y + 1)) {
                out.At(x + 1, y + 1) = rim;
            }
        }
    return out;
}

TexelImage TexelImage::Silhouette(Color32 c) const {
    TexelImage out(W, H);
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x)
            if (On(x, y)) out.At(x, y) = c.WithAlpha(c.a * At(x, y).a / 255);
    return out;
}

// Walks the target box and maps each texel centre back into the picture, so enlarging leaves no
// holes. A negative scale mirrors.
void TexelImage::Draw(TexelLayer& layer, float x, float y, float ax, float ay, const Look& look) const {
    const float kx = look.k * look.sx, ky = look.k * look.sy;
    // The mapping back divides by both scales, so nearly flat pictures are not drawn.
    if (look.alpha <= 0 || std::abs(kx) < 0.04f || std::abs(ky) < 0.04f) return;
    const float cos = std::cos(look.rot), sin = std::sin(look.rot);

    // The box that the turned picture covers, one texel wider for a rim.
    float minX = 1e9f, minY = 1e9f, maxX = -1e9f, maxY = -1e9f;
    for (float u : {-ax, float(W) - ax})
        for (float v : {-ay, float(H) - ay}) {
            const float px = x + cos * kx * u - sin * ky * v, py = y + sin * kx * u + cos * ky * v;
            minX = std::min(minX, px); maxX = std::max(maxX, px);
            minY = std::min(minY, py); maxY = std::max(maxY, py);
        }
    const int margin = look.rim ? 1 : 0;
    const int x0 = FloorToInt(minX) - margin, y0 = FloorToInt(minY) - margin;
    const std::int64_t width = std::int64_t(CeilToInt(maxX)) + margin - x0 + 1, height = std::int64_t(CeilToInt(maxY)) + margin - y0 + 1;
    if (width < 1 || height < 1 || width > 400000 || height > 400000 || width * height > 400000) return;

    // Shared by all calls to save allocations, so clip and tint must not draw a rimmed picture
    // themselves.
    static std::vector<std::uint8_t> covered;
    if (look.rim) covered.assign(std::size_t(width * height), 0);
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            const int tx = x0 + column, ty = y0 + row;
            const float fx = float(tx) + 0.5f - x, fy = float(ty) + 0.5f - y;
            // Turns the offset back, then undoes the scale. Unturned at scale 2 with x = 100 and
            // ax = 8, texels 100 and 101 both show column 8.
            const int u = FloorToInt((cos * fx + sin * fy) / kx + ax), v = FloorToInt((cos * fy - sin * fx) / ky + ay);
            if (!Inside(u, v)) continue;
            Color32 c = At(u, v);
            if (c.a < 100 || (look.clip && !look.clip(tx, ty)) || (look.tint && !look.tint(c))) continue;
            if (look.bodyVisible) layer.Put(tx, ty, c, look.alpha);
            // Marked even when the body is invisible, since the rim is derived from this mask.
            if (look.rim) covered[std::size_t(row * width + column)] = 1;
        }
    if (!look.rim) return;
    const auto isCovered = [&](std::int64_t column, std::int64_t row) {
        return column >= 0 && row >= 0 && column < width && row < height && covered[std::size_t(row * width + column)];
    };
    // Needs the finished mask, as a rim texel may border on a body texel to its right or below. A
    // texel that tint left out can become rim; one that clip refuses cannot.
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            if (isCovered(column, row)) continue;
            if (!isCovered(column - 1, row) && !isCovered(column + 1, row) && !isCovered(column, row - 1) && !isCovered(column, row + 1)) continue;
            if (!look.clip || look.clip(x0 + column, y0 + row)) layer.Put(x0 + column, y0 + row, *look.rim, look.alpha);
        }
}

} // namespace Marrowvane
