// How sprites, meshes and lines get into the list of what a camera draws.

#include "engine/picture/driver/WorldList.h"

#include "engine/core/Maths.h"
#include "engine/core/Node.h"

#include <algorithm>

namespace Engine {
namespace {

// The upright box around a transformed rectangle: absolute values add up how far each side reaches
// along an axis. A 2 by 1 rectangle turned by 90 degrees gives a box 1 wide and 2 high.
Rect BoundsOf(const Affine& place, const Rect& local) {
    const Vec2 centre = place.Apply(local.Centre());
    const Vec2 half{(std::abs(place.a * local.width) + std::abs(place.c * local.height)) / 2,
                    (std::abs(place.b * local.width) + std::abs(place.d * local.height)) / 2};
    return {centre.x - half.x, centre.y - half.y, 2 * half.x, 2 * half.y};
}

} // namespace

// --- What all of them share ---

Renderer::Renderer() {
    // Counts through all renderers, whatever their kind, beginning with 1.
    static std::uint32_t last = 0;
    number = ++last;
}

void Renderer::Enabled() { Gpu::WorldList::Enter(*this); }
void Renderer::Disabled() { Gpu::WorldList::Leave(*this); }
void OrderGroup::Enabled() { Gpu::WorldList::Enter(*this); }
void OrderGroup::Disabled() { Gpu::WorldList::Leave(*this); }

Material* Renderer::GetMaterial(int part) const {
    // A negative part turns into a huge index and so gets the default too, as does an empty slot.
    Material* own = std::size_t(part) < materials.size() ? materials[std::size_t(part)].Get() : nullptr;
    return own ? own : Material::DefaultSprite();
}

void Renderer::SetMaterial(Material* material, int part) {
    // Slots skipped by the growth stay empty. The part must not be negative.
    if (materials.size() <= std::size_t(part)) materials.resize(std::size_t(part) + 1);
    materials[std::size_t(part)] = material;
}

// --- Sprites ---

Rect SpriteRenderer::LocalBounds() const {
    const Sprite* shown = sprite;
    if (!shown) return {};
    Rect local = shown->Bounds();
    // Sliced and tiled sprites take their extent from size; the pivot is a share of it.
    if (drawMode != DrawMode::Simple) local = {-shown->Pivot().x * size.x, -shown->Pivot().y * size.y, size.x, size.y};
    // Mirroring about the pivot at 0 makes the old right edge the new left one: -1 to 2 becomes -2
    // to 1.
    if (flipX) local.x = -local.Right();
    if (flipY) local.y = -local.Top();
    if (copies > 1) {
        // The copies turn about the pivot, so the farthest corner gives the radius. With edges at
        // -3, 1, 0 and 4 it is 5, and the box runs from -5 to 5 both ways.
        const float far = Vec2{std::max(std::abs(local.Left()), std::abs(local.Right())), std::max(std::abs(local.Bottom()), std::abs(local.Top()))}.Length();
        local = {-far, -far, 2 * far, 2 * far};
    }
    return local;
}

Rect SpriteRenderer::WorldBounds() const { return BoundsOf(GetNode().ToWorld(), LocalBounds()); }

namespace {

// One way across a sliced or tiled sprite: where its pieces begin and end, in units and as shares of the picture.
struct Piece { float from, to, uvFrom, uvTo; };

// Gives up to three pieces: the low border, a stretched middle and the high border. Borders and
// the picture's length come in pixels, start and length in units.
void CutSliced(std::vector<Piece>& pieces, float start, float length, float low, float high, float pixels, float pixelsPerUnit) {
    pieces.clear();
    float lowUnits = low / pixelsPerUnit, highUnits = high / pixelsPerUnit;
    // Borders longer than the sprite shrink by one common factor, and the middle falls away.
    // Borders of 1 and 3 on a length of 2 become 0.5 and 1.5, still showing their full share of
    // the picture.
    if (const float borders = lowUnits + highUnits; borders > length && borders > 0) lowUnits *= length / borders, highUnits *= length / borders;
    const float end = start + length;
    if (low > 0) pieces.push_back({start, start + lowUnits, 0, low / pixels});
    if (start + lowUnits < end - highUnits) pieces.push_back({start + lowUnits, end - highUnits, low / pixels, 1 - high / pixels});
    if (high > 0) pieces.push_back({end - highUnits, end, 1 - high / pixels, 1});
}

void CutTiled(std::vector<Piece>& pieces, float start, float length, float tile) {
    pieces.clear();
    constexpr std::size_t most = 256;
    // The small slack keeps rounding in the sum from adding a sliver at the end. A tile size of
    // zero gives no pieces, and beyond 256 pieces the rest of the length stays bare.
    for (float at = 0; tile > 0 && at < length - 1e-5f && pieces.size() < most; at += tile) {
        // The last tile is cut, not squeezed: a length of 2.5 with tiles of 1 ends in a piece of
        // 0.5 that shows half the picture.
        const float share = std::min(1.f, (length - at) / tile);
        pieces.push_back({start + at, start + at + tile * share, 0, share});
    }
}

} // namespace

std::uint32_t SpriteRenderer::LookOf(Gpu::WorldList& list, std::uint32_t texture, std::uint32_t plainLook) const {
    // With neither materials nor values of its own, the sprite uses the look that came with its
    // picture and needs no new number.
    if (materials.empty() && !HasValues()) return plainLook;
    Material* material = materials.empty() ? nullptr : materials[0].Get();
    return list.Number({material, HasValues() ? &values : nullptr, texture, Gpu::Shape::Sprites});
}

void SpriteRenderer::AddAround(Gpu::WorldList& list) {
    const auto& picture = list.PictureOf(*sprite);
    if (!picture.texture) return;
    const std::uint32_t look = LookOf(list, picture.texture, picture.look);
    const float depth = GetNode().Depth();
    for (int i = 0; i < copies; ++i) {
        const float angle = 2 * Pi * float(i) / float(copies), c = std::cos(angle), s = std::sin(angle);
        Gpu::Quad& quad = list.NextQuad();
        // The turn stands on the right and so acts first, in the sprite's own space around its
        // pivot; the node's transform follows. Four copies stand at 0, 90, 180 and 270 degrees.
        // When Put returns false, that copy alone is left out.
        if (!list.Put(quad, GetNode().ToWorld() * Affine{c, s, -s, c, 0, 0}, Gpu::FourOf(picture.bounds.x))) continue;
        quad.color = color;
        quad.uv = picture.uv;
        list.AddQuad(*this, depth, look);
    }
}

void SpriteRenderer::AddTo(Gpu::WorldList& list) {
    const Sprite* shown = sprite;
    if (!shown) return;
    if (copies > 1) return AddAround(list);
    const auto& picture = list.PictureOf(*shown);
    if (!picture.texture) return;
    const Affine& place = GetNode().ToWorld();
    // Holds left, bottom, width and height. A flip negates a start together with its extent, so -1
    // and 3 become 1 and -3, which covers the mirrored span.
    Gpu::Four local = Gpu::FourOf(picture.bounds.x);
    if (drawMode != DrawMode::Simple) local = Gpu::Four{-shown->Pivot().x * size.x, -shown->Pivot().y * size.y, size.x, size.y};
    // Mirrored about the pivot: the corners change sides, and the picture goes with them.
    if (flipX) local *= Gpu::Four{-1, 1, -1, 1};
    if (flipY) local *= Gpu::Four{1, -1, 1, -1};
    Gpu::Quad& whole = list.NextQuad();
    // Also tests sliced and tiled sprites as a whole before they are cut. Only a simple one hands
    // this quad on with AddQuad.
    if (!list.Put(whole, place, local)) return;
    const std::uint32_t look = LookOf(list, picture.texture, picture.look);
    const float depth = GetNode().Depth();
    if (drawMode == DrawMode::Simple) {
        whole.color = color;
        whole.uv = picture.uv;
        return list.AddQuad(*this, depth, look);
    }
    // Kept between calls to reuse their memory, and shared by all sprites, so this method must not
    // run on two threads at once.
    static std::vector<Piece> columns, rows;
    const Rect pixels = shown->PixelRect();
    const Vec4 border = shown->Border();
    const float ppu = shown->PixelsPerUnit();
    if (drawMode == DrawMode::Sliced) {
        // Border holds left, bottom, right and top, so x pairs with z and y with w.
        CutSliced(columns, 0, size.x, border.x, border.z, pixels.width, ppu);
        CutSliced(rows, 0, size.y, border.y, border.w, pixels.height, ppu);
    } else {
        CutTiled(columns, 0, size.x, pixels.width / ppu);
        CutTiled(rows, 0, size.y, pixels.height / ppu);
    }
    // Must come before AddQuads, so that no empty set is asked for.
    if (columns.empty() || rows.empty()) return;
    Gpu::Quad* quad = list.AddQuads(*this, depth, look, int(columns.size() * rows.size()));
    // Pieces are measured from the first corner, which a flip has moved to the other side, so on a
    // flipped axis they run backwards from it.
    const Vec2 step{flipX ? -1.f : 1.f, flipY ? -1.f : 1.f};
    for (const Piece& row : rows)
        for (const Piece& column : columns) {
            const Gpu::Four part{local[0] + step.x * column.from, local[1] + step.y * row.from,
                                 step.x * (column.to - column.from), step.y * (row.to - row.from)};
            const Rect& uv = picture.uv;
            list.Put(*quad, place, part);
            quad->color = color;
            // The shares refer to the sprite's picture; here they are mapped into its place in the
            // texture.
            quad++->uv = {uv.x + uv.width * column.uvFrom, uv.y + uv.height * row.uvFrom,
                          uv.width * (column.uvTo - column.uvFrom), uv.height * (row.uvTo - row.uvFrom)};
        }
}

// --- Meshes ---

Rect MeshRenderer::WorldBounds() const { return mesh ? BoundsOf(GetNode().ToWorld(), mesh->bounds) : Rect{}; }

void MeshRenderer::AddTo(Gpu::WorldList& list) {
    Mesh* shown = mesh;
    if (!shown || !list.Visible().Overlaps(WorldBounds())) return;
    const float depth = GetNode().Position().z;
    const auto look = [&](std::size_t part) {
        // A part without a material passes null on to the list.
        Material* material = part < materials.size() ? materials[part].Get() : nullptr;
        return Gpu::Look{material, HasValues() ? &values : nullptr};
    };
    // A mesh without parts is drawn in one go with all its indices and the first material.
    if (shown->parts.empty()) return list.AddMesh(*this, depth, look(0), *shown, 0, std::uint32_t(shown->indices.size()));
    for (std::size_t part = 0; part < shown->parts.size(); ++part)
        if (shown->parts[part].indexCount) list.AddMesh(*this, depth, look(part), *shown, shown->parts[part].firstIndex, shown->parts[part].indexCount);
}

// --- Lines ---

Rect LineRenderer::WorldBounds() const {
    if (points.empty()) return {};
    Vec2 low{1e30f, 1e30f}, high{-1e30f, -1e30f};
    for (const Vec3& point : points) {
        const Vec2 at = worldSpace ? point.XY() : GetNode().ToWorld(point.XY());
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    // Half of the larger width is added all round.
    return Rect::FromEdges(low.x, low.y, high.x, high.y).Grown(std::max(startWidth, endWidth) / 2);
}

// Cross-sections stand along the line, and each is joined with the next. At a corner several of them turn from one
// direction into the other; at an end they shrink in a half circle.
void LineRenderer::AddTo(Gpu::WorldList& list) {
    static std::vector<Vec2> path;
    path.clear();
    for (const Vec3& point : points) {
        const Vec2 at = worldSpace ? point.XY() : GetNode().ToWorld(point.XY());
        // Dropping points that almost coincide with the last kept one gives each remaining stretch
        // a direction, and keeps the whole length above zero for the division below.
        if (path.empty() || Distance(path.back(), at) > 1e-5f) path.push_back(at);
    }
    if (path.size() < 2 || !list.Visible().Overlaps(WorldBounds())) return;
    float whole = 0;
    for (std::size_t i = 1; i < path.size(); ++i) whole += Distance(path[i - 1], path[i]);

    static std::vector<Vertex> sections;
    sections.clear();
    // Adds the two edge vertices of one cross-section. The share of the length sets colour and u,
    // while v is 1 on the left of the line's direction and 0 on the right.
    const auto section = [&](Vec2 at, Vec2 across, float share) {
        const Color32 color = Lerp(startColor, endColor, share);
        sections.push_back({{at + across}, color, {share, 1}});
        sections.push_back({{at - across}, color, {share, 0}});
    };
    const auto across = [](Vec2 from, Vec2 to) { const Vec2 way = (to - from).Normalized(); return Vec2{-way.y, way.x}; };
    const auto widthAt = [&](float share) { return Lerp(startWidth, endWidth, share) / 2; };
    const auto cap = [&](Vec2 at, Vec2 way, Vec2 side, float half, float share, bool end) {
        for (int i = 0; i < capVertices; ++i) {
            // Sections must follow the line's direction, so the start cap runs from its tip
            // inwards and the end cap outwards. Two vertices give 60 then 30 degrees at the start,
            // 30 then 60 at the end.
            const float angle = Pi / 2 * float(end ? i + 1 : capVertices - i) / float(capVertices + 1);
            section(at + way * (half * std::sin(angle)), side * (half * std::cos(angle)), share);
        }
    };

    const Vec2 firstSide = across(path[0], path[1]), lastSide = across(path[path.size() - 2], path.back());
    // Turning the side a further quarter to the left gives the way backwards, out of the line; at
    // the end the opposite turn points forwards.
    cap(path[0], {-firstSide.y, firstSide.x}, firstSide, widthAt(0), 0, false);
    section(path[0], firstSide * widthAt(0), 0);
    float length = 0;
    for (std::size_t i = 1; i + 1 < path.size(); ++i) {
        length += Distance(path[i - 1], path[i]);
        const float share = length / whole;
        const Vec2 before = across(path[i - 1], path[i]), after = across(path[i], path[i + 1]);
        // Without corner vertices this gives two sections, one for each direction; every corner
        // vertex adds one in between. Normalizing keeps them at full width.
        for (int step = 0; step <= cornerVertices + 1; ++step)
            section(path[i], Lerp(before, after, float(step) / float(cornerVertices + 1)).Normalized() * widthAt(share), share);
    }
    section(path.back(), lastSide * widthAt(1), 1);
    cap(path.back(), {lastSide.y, -lastSide.x}, lastSide, widthAt(1), 1, true);

    Material* material = materials.empty() ? nullptr : materials[0].Get();
    list.AddBand(*this, GetNode().Position().z, {material, HasValues() ? &values : nullptr}, sections);
}

} // namespace Engine
