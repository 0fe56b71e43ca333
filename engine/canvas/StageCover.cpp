// What lies below something opaque lives on and isn't drawn, and above it only what has changed is drawn anew.

#include "engine/canvas/StageTree.h"
#include "engine/device/Device.h"

#include <cstring>

namespace Engine {
namespace {

constexpr float Reach = 0.49f;  // a pixel is drawn where its middle is

Rect WholeScreen() { return {0, 0, float(Screen::Width()), float(Screen::Height())}; }
bool ReachesUp(const Rect& part, const Rect& whole) { return part.Bottom() <= whole.Bottom() + Reach && part.Top() >= whole.Top() - Reach; }
bool ReachesAcross(const Rect& part, const Rect& whole) { return part.Left() <= whole.Left() + Reach && part.Right() >= whole.Right() - Reach; }

// Whether opaque triangles fill the rectangle around them. They don't lie over each other.
bool Fills(const MeshBuilder& mesh, const Rect& bounds) {
    if (!std::ranges::all_of(mesh.vertices, [](const Vertex& vertex) { return vertex.color.a == 255; })) return false;
    float twice = 0;
    const auto corner = [&](std::size_t index) { return mesh.vertices[mesh.indices[index]].position.XY(); };
    for (std::size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const Vec2 a = corner(i), b = corner(i + 1) - a, c = corner(i + 2) - a;
        twice += std::abs(b.x * c.y - b.y * c.x);
    }
    return twice / 2 >= bounds.width * bounds.height * 0.9999f;
}

// Columns of one mesh, each of opaque rectangles from its bottom to its top; those beside each other are one.
class OpaqueColumns {
public:
    explicit OpaqueColumns(const Rect& whole) : whole(whole) {}

    // Those of a column come from the bottom to the top.
    void Add(const Rect& part) {
        Column* column = std::find_if(columns, columns + count, [&](const Column& one) { return Near(one.left, part.Left()) && Near(one.right, part.Right()); });
        if (column == columns + count) {
            if (count == int(std::size(columns))) return;
            *column = {part.Left(), part.Right(), whole.Bottom()};
            ++count;
        }
        if (part.Bottom() <= column->top + Hair) column->top = std::max(column->top, part.Top());
    }

    Rect Widest() const {
        Rect widest;
        for (int i = 0; i < count; ++i) {
            if (!Full(columns[i])) continue;
            float left = columns[i].left, right = columns[i].right;
            for (int round = 1; round < count; ++round)
                for (int other = 0; other < count; ++other) {
                    if (!Full(columns[other]) || columns[other].left > right + Hair || columns[other].right < left - Hair) continue;
                    left = std::min(left, columns[other].left);
                    right = std::max(right, columns[other].right);
                }
            if (right - left > widest.width) widest = Rect::FromEdges(left, whole.Bottom(), right, whole.Top());
        }
        return widest;
    }

private:
    static constexpr float Hair = 0.001f;
    struct Column { float left, right, top; };
    static bool Near(float a, float b) { return std::abs(a - b) < Hair; }
    bool Full(const Column& column) const { return column.top >= whole.Top() - Hair; }

    Rect whole;
    Column columns[8];
    int count = 0;
};

// The part of a mesh of upright rectangles that nothing shows through, from its bottom to its top.
Rect OpaquePart(const MeshBuilder& mesh, const Rect& bounds, const Texture* texture) {
    constexpr std::size_t most = 32;  // rectangles: larger meshes are no plates
    OpaqueColumns columns(bounds);
    if (mesh.vertices.size() > 4 * most || mesh.indices.size() != mesh.vertices.size() / 4 * 6) return {};
    for (std::size_t i = 0; i + 3 < mesh.vertices.size(); i += 4) {
        const std::span<const Vertex> corners(&mesh.vertices[i], 4);
        if (!std::ranges::all_of(corners, [](const Vertex& corner) { return corner.color.a == 255; })) continue;
        const Vec2 low = corners[0].position.XY(), high = corners[2].position.XY(), uvLow = corners[0].uv, uvHigh = corners[2].uv;
        const bool upright = corners[1].position.XY() == Vec2{low.x, high.y} && corners[3].position.XY() == Vec2{high.x, low.y};
        if (upright && (!texture || Opaque(*texture, Rect::FromEdges(uvLow.x, uvLow.y, uvHigh.x, uvHigh.y)))) columns.Add(Rect::FromEdges(low.x, low.y, high.x, high.y));
    }
    return columns.Widest();
}

} // namespace

// What lies below that part of it isn't drawn.
Rect Stage::Tree::Hidden(const Element& element, const Piece& piece) {
    const Graphic& graphic = *element.graphic;
    const CanvasBatch& batch = piece.batch;
    const bool plain = !batch.material && batch.mask == CanvasBatch::Mask::None && batch.level == 0 && Upright(batch.place);
    if (!plain || element.tint.a < 1 || !ReachesUp(piece.bounds, WholeScreen())) return {};
    if (Fills(graphic.mesh, graphic.meshBounds) && (!batch.texture || Opaque(*batch.texture, {0, 0, 1, 1}))) return piece.bounds;
    // A frame may have round corners. What lies between them hides all the same.
    const Rect part = OpaquePart(graphic.mesh, graphic.meshBounds, batch.texture);
    return part.width > 0 ? BoundsOf(batch.place, part) : Rect{};
}

void Stage::Layer::Hide(const Rect& part) {
    opaque.push_back(part);
    if (ReachesAcross(part, WholeScreen())) cover = batches.size() - 1;
}

void Stage::CoverWorld(Rect& seen) {
    All& all = Everything();
    all.first = {};
    all.covered = false;
    for (std::size_t i = 0; i < all.order.size(); ++i) {
        const Layer& layer = *all.order[i].layer;
        if (layer.canvas->mesh) continue;
        if (layer.cover != Layer::NoCover) all.first = {i, layer.cover}, all.covered = true;
        for (const Rect& part : layer.opaque) {
            if (part.Left() <= seen.Left() + Reach) seen = Rect::FromEdges(std::max(seen.Left(), part.Right()), 0, seen.Right(), seen.Top());
            else if (part.Right() >= seen.Right() - Reach) seen = Rect::FromEdges(seen.Left(), 0, std::min(seen.Right(), part.Left()), seen.Top());
        }
    }
}

std::span<const CanvasBatch> Stage::All::Drawn(std::size_t layer) const {
    const std::span<const CanvasBatch> batches = order[layer].layer->batches;
    return layer == first.layer ? batches.subspan(std::min(first.batch, batches.size())) : batches;
}

namespace {

struct Mix {
    std::uint64_t sum = 1;
    void Add(std::uint64_t number) { sum = (sum ^ number) * 0x9e3779b97f4a7c15u, sum ^= sum >> 32; }
    template <class T> void Add(std::span<const T> list) {
        static_assert(sizeof(T) % 4 == 0);
        const auto* bytes = reinterpret_cast<const char*>(list.data());
        std::size_t left = list.size_bytes();
        for (std::uint64_t eight; left >= 8; left -= 8, bytes += 8) std::memcpy(&eight, bytes, 8), Add(eight);
        if (std::uint32_t four; left) std::memcpy(&four, bytes, 4), Add(four);
    }
    template <class T> void AddFields(const T& value) { Add(std::span<const T>(&value, 1)); }
};

// All of it but what its texture and material show.
std::uint64_t ShapeOf(const CanvasBatch& batch) {
    Mix mix;
    mix.Add(batch.vertices);
    mix.Add(batch.indices);
    mix.AddFields(batch.place);
    mix.AddFields(batch.tint);
    mix.AddFields(batch.clipped ? batch.clip : Rect{});
    mix.Add(std::uint64_t(batch.mask) << 32 | std::uint64_t(batch.level) << 1 | std::uint64_t(batch.clipped));
    mix.Add(std::uint64_t(batch.texture ? batch.texture->Id() : 0));
    mix.Add(std::uint64_t(batch.material ? batch.material->Id() : 0));
    return mix.sum;
}

Rect ReachOf(const CanvasBatch& batch) {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const Vertex& vertex : batch.vertices) {
        const Vec2 at = batch.place.Apply(vertex.position.XY());
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    const Rect reach = Rect::FromEdges(low.x, low.y, high.x, high.y).Grown(1);
    return batch.clipped ? Common(reach, batch.clip.Grown(1)) : reach;
}

} // namespace

void Stage::Layer::Trace() {
    if (std::exchange(traced, composed) == composed) return;
    traces.clear();
    for (const CanvasBatch& batch : batches) traces.push_back({ShapeOf(batch), ReachOf(batch)});
}

// The looks of textures and materials are asked for in every frame; shapes change only with their layer.
void Stage::All::Trace(std::vector<Traced>& traces) const {
    traces.clear();
    for (std::size_t i = first.layer; i < order.size(); ++i) {
        Layer& layer = *order[i].layer;
        if (layer.canvas->mesh) traces.push_back({0, WholeScreen()});
        layer.Trace();
        for (std::size_t b = i == first.layer ? first.batch : 0; b < layer.batches.size(); ++b) {
            const auto look = StateOf(layer.batches[b]);
            traces.push_back({look ? layer.traces[b].state ^ *look : 0, layer.traces[b].reach});
        }
    }
}

// Where something came, went or changed between them, the others keep their places.
void Stage::Repaint(Rect& part) {
    All& all = Everything();
    static std::vector<Traced> now;
    all.Trace(now);
    const std::vector<Traced>& before = all.shown;
    if (before.empty() || !all.covered) Include(part, WholeScreen());
    const std::size_t shorter = std::min(before.size(), now.size()), longer = std::max(before.size(), now.size());
    std::size_t below = 0, above = 0;
    while (below < shorter && before[below] == now[below]) ++below;
    while (above < shorter - below && before[before.size() - 1 - above] == now[now.size() - 1 - above]) ++above;
    for (std::size_t i = below; i < longer - above; ++i) {
        if (shorter == longer && before[i] == now[i]) continue;
        if (i < before.size() - above) Include(part, before[i].reach);
        if (i < now.size() - above) Include(part, now[i].reach);
    }
    all.shown.swap(now);
}

void Stage::Draw() {
    All& all = Everything();
    if (!all.covered) {
        Prepare();  // what a hook changed since the layout shows in this very picture
        all.shown.clear();
    }
    for (std::size_t i = all.first.layer; i < all.order.size(); ++i) {
        const Canvas& canvas = *all.order[i].layer->canvas;
        if (const Mesh* mesh = canvas.mesh) {
            CanvasBatch batch;
            batch.vertices = mesh->vertices;
            batch.indices = mesh->indices;
            batch.material = canvas.meshMaterial;
            batch.texture = canvas.meshTexture;
            DrawCanvasBatches({&batch, 1});
        } else if (!all.Drawn(i).empty()) {
            DrawCanvasBatches(all.Drawn(i));
        }
    }
}

} // namespace Engine
