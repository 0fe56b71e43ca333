#include "engine/canvas/Graphic.h"

#include "engine/core/Maths.h"

namespace Engine {
namespace {

// Where the rows or columns of a sliced picture begin and end, in the rectangle and in the texture.
struct Slices {
    float at[4], uv[4];
};

// Borders that don't fit into the length shrink together.
Slices Slice(float start, float length, float low, float high, float uvStart, float uvLength, float uvLow, float uvHigh) {
    if (const float sum = low + high; sum > length && sum > 0) {
        low *= std::max(length, 0.f) / sum;
        high *= std::max(length, 0.f) / sum;
    }
    return {{start, start + low, start + length - high, start + length},
            {uvStart, uvStart + uvLow, uvStart + uvLength - uvHigh, uvStart + uvLength}};
}

struct Grid { Slices x, y; };

Grid SliceAll(const Sprite& sprite, const Rect& place, float pixel) {
    const Vec4 border = sprite.Border();
    const Rect uv = sprite.UvRect();
    const Vec2 texel{uv.width / std::max(sprite.PixelRect().width, 1.f), uv.height / std::max(sprite.PixelRect().height, 1.f)};
    return {Slice(place.x, place.width, border.x * pixel, border.z * pixel, uv.x, uv.width, border.x * texel.x, border.z * texel.x),
            Slice(place.y, place.height, border.y * pixel, border.w * pixel, uv.y, uv.height, border.y * texel.y, border.w * texel.y)};
}

Rect Cell(const float* x, const float* y, int column, int row) { return Rect::FromEdges(x[column], y[row], x[column + 1], y[row + 1]); }

// A tile that repeats from the lower left; the last ones are cut.
void Tile(MeshBuilder& mesh, const Rect& place, const Rect& uv, Vec2 tile, Color32 color) {
    constexpr float mostTiles = 4096;  // beyond that they grow
    if (place.width <= 0 || place.height <= 0 || tile.x <= 0 || tile.y <= 0) return;
    if (const float tiles = std::ceil(place.width / tile.x) * std::ceil(place.height / tile.y); tiles > mostTiles) tile *= std::sqrt(tiles / mostTiles);
    for (float y = 0; y < place.height - 1e-3f; y += tile.y)
        for (float x = 0; x < place.width - 1e-3f; x += tile.x) {
            const Vec2 size{std::min(tile.x, place.width - x), std::min(tile.y, place.height - y)};
            mesh.AddQuad({place.x + x, place.y + y, size.x, size.y}, color, {uv.x, uv.y, uv.width * size.x / tile.x, uv.height * size.y / tile.y});
        }
}

} // namespace

void Image::SetSprite(Sprite* value) {
    if (sprite.Same(Ref<Sprite>(value))) return;
    sprite = value;
    MarkMesh();
    MarkMaterial();
    MarkLayout();
}

void Image::SetType(Type value) { Change(type, value); }
void Image::SetHollow(bool value) { Change(hollow, value); }
void Image::SetFill(FillMethod method, int origin) {
    Change(fillMethod, method);
    Change(fillOrigin, origin);
}
void Image::SetFillAmount(float amount) { Change(fillAmount, Clamp01(amount)); }
void Image::SetKeepAspect(bool keep) { Change(keepAspect, keep); }
void Image::SetPixelMultiplier(float value) { Change(pixelMultiplier, value); }

void Image::SetNativeSize() {
    const Sprite* picture = sprite;
    if (!picture) return;
    const float pixel = 100 / picture->PixelsPerUnit();
    GetNode().SetSize(Node::Axis::Horizontal, picture->PixelRect().width * pixel);
    GetNode().SetSize(Node::Axis::Vertical, picture->PixelRect().height * pixel);
}

Texture* Image::MainTexture() const { return sprite ? sprite->GetTexture() : nullptr; }

float Image::PixelSize() const { return 100 / (sprite->PixelsPerUnit() * std::max(pixelMultiplier, 0.01f)); }

Vec2 Image::PreferredSize(float) {
    const Sprite* picture = sprite;
    if (!picture) return {0, 0};
    const bool cut = type == Type::Sliced || type == Type::Tiled;
    const Vec4 border = picture->Border();
    const Vec2 pixels = cut ? Vec2{border.x + border.z, border.y + border.w} : picture->PixelRect().Size();
    return pixels * (cut ? PixelSize() : 100 / picture->PixelsPerUnit());
}

Rect Image::DrawnRect() const {
    Rect place = GetNode().LocalRect();
    if (!keepAspect || !sprite || type == Type::Sliced || type == Type::Tiled) return place;
    const Vec2 pixels = sprite->PixelRect().Size();
    if (pixels.x <= 0 || pixels.y <= 0 || place.width <= 0 || place.height <= 0) return place;
    const float scale = std::min(place.width / pixels.x, place.height / pixels.y);
    const Vec2 size = pixels * scale, pivot = GetNode().Pivot();
    return {place.x + (place.width - size.x) * pivot.x, place.y + (place.height - size.y) * pivot.y, size.x, size.y};
}

void Image::Fill(MeshBuilder& mesh) {
    const Rect place = DrawnRect();
    const Sprite* picture = sprite;
    if (type == Type::Filled) return FillPartly(mesh, place);
    if (!picture) return mesh.AddQuad(place, color);
    if (type == Type::Sliced && picture->Border() != Vec4{}) return FillSliced(mesh, place);
    if (type == Type::Tiled) return FillTiled(mesh, place);
    mesh.AddQuad(place, color, picture->UvRect());
}

void Image::FillSliced(MeshBuilder& mesh, const Rect& place) const {
    const Grid grid = SliceAll(*sprite, place, PixelSize());
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row) {
            if (hollow && column == 1 && row == 1) continue;
            const Rect cell = Cell(grid.x.at, grid.y.at, column, row);
            if (cell.width > 0 && cell.height > 0) mesh.AddQuad(cell, color, Cell(grid.x.uv, grid.y.uv, column, row));
        }
}

void Image::FillTiled(MeshBuilder& mesh, const Rect& place) const {
    const float pixel = PixelSize();
    const Vec4 border = sprite->Border();
    const Vec2 inner = sprite->PixelRect().Size() - Vec2{border.x + border.z, border.y + border.w};
    const Texture* texture = sprite->GetTexture();
    // A whole texture that repeats by itself needs one quad.
    if (border == Vec4{} && texture && texture->wrap == TextureWrap::Repeat && sprite->UvRect() == Rect{0, 0, 1, 1}) {
        mesh.AddQuad(place, color, {0, 0, place.width / (inner.x * pixel), place.height / (inner.y * pixel)});
        return;
    }
    const Grid grid = SliceAll(*sprite, place, pixel);
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row) {
            if (hollow && column == 1 && row == 1) continue;
            const Rect cell = Cell(grid.x.at, grid.y.at, column, row);
            Tile(mesh, cell, Cell(grid.x.uv, grid.y.uv, column, row),
                 {column == 1 ? inner.x * pixel : cell.width, row == 1 ? inner.y * pixel : cell.height}, color);
        }
}

void Image::FillPartly(MeshBuilder& mesh, const Rect& place) const {
    if (fillAmount <= 0) return;
    const Rect uv = sprite ? sprite->UvRect() : Rect{0, 0, 1, 1};
    // From a share of the rectangle to a point of it, with its place in the texture.
    const auto part = [&](Rect share) {
        mesh.AddQuad({place.x + place.width * share.x, place.y + place.height * share.y, place.width * share.width, place.height * share.height}, color,
                     {uv.x + uv.width * share.x, uv.y + uv.height * share.y, uv.width * share.width, uv.height * share.height});
    };
    const float start = fillOrigin == 1 ? 1 - fillAmount : 0;
    if (fillAmount >= 1) return part({0, 0, 1, 1});
    if (fillMethod == FillMethod::Horizontal) return part({start, 0, fillAmount, 1});
    if (fillMethod == FillMethod::Vertical) return part({0, start, 1, fillAmount});

    // Clockwise around the centre, from one side to the next corner and on.
    const auto rim = [](float turn) {  // on the edge of the unit square, turn 0 at the bottom
        const float angle = turn * 2 * Pi;
        const Vec2 way{-std::sin(angle), -std::cos(angle)};
        return Vec2{0.5f, 0.5f} + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y)));
    };
    const auto corner = [&](Vec2 share) {
        return mesh.AddVertex({place.x + place.width * share.x, place.y + place.height * share.y}, color,
                              {uv.x + uv.width * share.x, uv.y + uv.height * share.y});
    };
    const float from = float(Mod(-fillOrigin, 4)) / 4, to = from + fillAmount;
    const int centre = corner({0.5f, 0.5f});
    int last = corner(rim(from));
    for (float next = std::floor((from - 0.125f) * 4 + 1) / 4 + 0.125f; last >= 0; next += 0.25f) {
        if (next <= from) continue;
        const int point = corner(rim(std::min(next, to)));
        mesh.AddTriangle(centre, last, point);
        last = next >= to ? -1 : point;
    }
}

float Image::AlphaAt(Vec2 point) const {
    const Sprite* picture = sprite;
    const Texture* texture = MainTexture();
    if (!picture || !texture || !texture->Readable()) return 1;
    const Rect place = DrawnRect(), pixels = picture->PixelRect();
    if (place.width <= 0 || place.height <= 0) return 1;
    // From the rectangle to the sprite's own pixels; borders keep their size.
    const auto along = [&](float at, float length, float size, float low, float high) {
        const float pixel = PixelSize();
        if (type != Type::Sliced && type != Type::Tiled) return at / length * size;
        if (at < low * pixel) return at / pixel;
        if (at > length - high * pixel) return size - (length - at) / pixel;
        const float inner = size - low - high, way = at - low * pixel;
        return low + (type == Type::Tiled ? Repeat(way / pixel, std::max(inner, 1.f)) : way / std::max(length - (low + high) * pixel, 1e-3f) * inner);
    };
    const Vec4 border = picture->Border();
    const float x = along(point.x - place.x, place.width, pixels.width, border.x, border.z);
    const float y = along(point.y - place.y, place.height, pixels.height, border.y, border.w);
    if (x < 0 || y < 0 || x >= pixels.width || y >= pixels.height) return 0;
    return texture->Pixel(Clamp(int(pixels.x + x), 0, texture->Width() - 1), Clamp(int(pixels.y + y), 0, texture->Height() - 1)).a / 255.f;
}

bool Image::HitAt(Vec2 point) const { return hitAlpha <= 0 || AlphaAt(point) >= hitAlpha; }
bool Image::CoversAt(Vec2 point) const { return AlphaAt(point) > 0; }

void RawImage::SetTexture(Texture* value) {
    if (texture.Same(Ref<Texture>(value))) return;
    texture = value;
    MarkMaterial();
}

void RawImage::SetWindow(Rect uv) {
    if (window == uv) return;
    window = uv;
    MarkMesh();
}

void RawImage::Fill(MeshBuilder& mesh) { mesh.AddQuad(GetNode().LocalRect(), color, window); }

} // namespace Engine
