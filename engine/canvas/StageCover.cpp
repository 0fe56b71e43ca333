// What lies below something opaque lives on and isn't drawn, and above it only what has changed is drawn anew.

#include "engine/canvas/StageTree.h"
#include "engine/core/Mix.h"
#include "engine/device/Device.h"

namespace Engine {
namespace {

// An edge at 0.49 still leaves the pixel middle at 0.5 covered, so a plate may fall short by that
// much and count as reaching the edge.
constexpr float Reach = 0.49f;  // a pixel is drawn where its middle is

Rect WholeScreen() { return {0, 0, float(Screen::Width()), float(Screen::Height())}; }
// More than a twenty-fifth of the screen: 82944 pixels at 1920 by 1080. Hidden gives nothing for
// smaller pieces.
bool Large(const Rect& part) { return part.width * part.height > 0.04f * WholeScreen().width * WholeScreen().height; }
bool ReachesUp(const Rect& part, const Rect& whole) { return part.Bottom() <= whole.Bottom() + Reach && part.Top() >= whole.Top() - Reach; }
bool ReachesAcross(const Rect& part, const Rect& whole) { return part.Left() <= whole.Left() + Reach && part.Right() >= whole.Right() - Reach; }

// The rectangle around what a plate leaves to be seen.
Rect Beside(const Rect& part, const Rect& plate) {
    float left = part.Left(), right = part.Right(), bottom = part.Bottom(), top = part.Top();
    // A plate cuts the rest down when it spans one direction fully and touches an edge in the
    // other. For a part 0 to 100 wide, a plate of full height from 0 to 30 leaves 30 to 100; one
    // from 40 to 60 changes nothing, since what is left on both sides still needs the same
    // rectangle.
    const bool leftToo = plate.Left() <= left + Reach, rightToo = plate.Right() >= right - Reach;
    if (ReachesUp(plate, part)) {
        if (leftToo) left = std::max(left, plate.Right());
        else if (rightToo) right = std::min(right, plate.Left());
    } else if (leftToo && rightToo) {
        if (plate.Bottom() <= bottom + Reach) bottom = std::max(bottom, plate.Top());
        else if (plate.Top() >= top - Reach) top = std::min(top, plate.Bottom());
    }
    return Rect::FromEdges(left, bottom, right, top);
}

// Whether opaque triangles fill the rectangle around them. They don't lie over each other.
bool Fills(const MeshBuilder& mesh, const Rect& bounds) {
    if (!std::ranges::all_of(mesh.vertices, [](const Vertex& vertex) { return vertex.color.a == 255; })) return false;
    float twice = 0;
    const auto corner = [&](std::size_t index) { return mesh.vertices[mesh.indices[index]].position.XY(); };
    for (std::size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const Vec2 a = corner(i), b = corner(i + 1) - a, c = corner(i + 2) - a;
        // The cross product is twice a triangle's area: two halves of a 100 by 50 rectangle add
        // 5000 each, and half of 10000 is the full 5000. The factor below allows for rounding.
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
        Column* column = std::find_if(columns, columns + count,
                                      [&](const Column& one) { return Near(one.left, part.Left()) && Near(one.right, part.Right()); });
        if (column == columns + count) {
            // Columns past the eighth are dropped, which can make the hidden part smaller but not
            // too large.
            if (count == int(std::size(columns))) return;
            *column = {part.Left(), part.Right(), whole.Bottom()};
            ++count;
        }
        // A part that starts above the column's top leaves a gap and is passed over. With a whole
        // of 0 to 30, parts 0 to 10, 10 to 20 and 20 to 30 fill the column; without the middle one
        // it stays at 10 and isn't Full.
        if (part.Bottom() <= column->top + Hair) column->top = std::max(column->top, part.Top());
    }

    Rect Widest() const {
        Rect widest;
        for (int i = 0; i < count; ++i) {
            if (!Full(columns[i])) continue;
            float left = columns[i].left, right = columns[i].right;
            // A round takes in full columns that touch the stretch found so far. One round may
            // miss a neighbour of a neighbour, depending on how they are stored; count - 1 rounds
            // are enough to reach them.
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
    // Four vertices and six indices a rectangle: nine of them have 36 and 54. Meshes with other
    // counts give an empty answer.
    if (mesh.vertices.size() > 4 * most || mesh.indices.size() != mesh.vertices.size() / 4 * 6) return {};
    for (std::size_t i = 0; i + 3 < mesh.vertices.size(); i += 4) {
        const std::span<const Vertex> corners(&mesh.vertices[i], 4);
        // A rectangle that is left out leaves its column open, so a frame with soft corners loses
        // its side columns and keeps the middle.
        if (!std::ranges::all_of(corners, [](const Vertex& corner) { return corner.color.a == 255; })) continue;
        const Vec2 low = corners[0].position.XY(), high = corners[2].position.XY(), uvLow = corners[0].uv, uvHigh = corners[2].uv;
        const bool upright = corners[1].position.XY() == Vec2{low.x, high.y} && corners[3].position.XY() == Vec2{high.x, low.y};
        if (upright && (!texture || Opaque(*texture, Rect::FromEdges(uvLow.x, uvLow.y, uvHigh.x, uvHigh.y))))
            columns.Add(Rect::FromEdges(low.x, low.y, high.x, high.y));
    }
    return columns.Widest();
}

} // namespace

// What lies below that part of it isn't drawn.
Rect Stage::Tree::Hidden(const Element& element, const Piece& piece) {
    const Graphic& graphic = *element.graphic;
    const CanvasBatch& batch = piece.batch;
    // Rules out pieces whose pixels may show what is below: a material of their own, a mask, a
    // level, a turned place. Put must have filled the batch and the bounds before.
    const bool plain = !batch.material && batch.mask == CanvasBatch::Mask::None && batch.level == 0 && Upright(batch.place);
    if (!plain || element.tint.a < 1 || !Large(piece.bounds)) return {};
    if (Fills(graphic.mesh, graphic.meshBounds) && (!batch.texture || Opaque(*batch.texture, {0, 0, 1, 1}))) return piece.bounds;
    // A frame may have round corners. What lies between them hides all the same.
    const Rect part = OpaquePart(graphic.mesh, graphic.meshBounds, batch.texture);
    return part.width > 0 ? BoundsOf(batch.place, part) : Rect{};
}

void Stage::Layer::Hide(const Rect& part) {
    // Reads the last batch, so Compose must push a batch before it hides with it. A later batch
    // over the whole screen replaces cover, which leaves the topmost one.
    const Texture* texture = batches.back().texture;
    plates.push_back({batches.size() - 1, part, texture && Opaque(*texture, {0, 0, 1, 1})});
    if (ReachesUp(part, WholeScreen()) && ReachesAcross(part, WholeScreen())) cover = batches.size() - 1;
}

bool Stage::Layer::ShowsThrough() const {
    // The plates hold the answer from Compose; textures that were opaque throughout at that time
    // are asked again here.
    return std::ranges::any_of(plates, [&](const Plate& plate) { return plate.wholeTexture && !Opaque(*batches[plate.batch].texture, {0, 0, 1, 1}); });
}

void Stage::CoverWorld(Rect& seen) {
    All& all = Everything();
    all.first = {};
    all.covered = false;
    for (std::size_t i = 0; i < all.order.size(); ++i) {
        const Layer& layer = *all.order[i].layer;
        if (layer.canvas->mesh) continue;
        // Going upwards, a later cover replaces an earlier one, so first ends at the topmost.
        // Trace and Draw start there.
        if (layer.cover != Layer::NoCover) all.first = {i, layer.cover}, all.covered = true;
        // Plates work one after another: full-height ones at 0 to 50 and 50 to 100 together leave
        // nothing of a part 0 to 100 wide.
        for (const Layer::Plate& plate : layer.plates) seen = Beside(seen, plate.part);
    }
}

std::span<const CanvasBatch> Stage::All::Drawn(std::size_t layer) const {
    const std::span<const CanvasBatch> batches = order[layer].layer->batches;
    // Callers start at first.layer; a layer below it would give its full list. The min keeps the
    // span within a list that became shorter since CoverWorld.
    return layer == first.layer ? batches.subspan(std::min(first.batch, batches.size())) : batches;
}

namespace {

// All of it but what its texture and material show.
std::uint64_t ShapeOf(const CanvasBatch& batch) {
    Mix mix;
    mix.AddAll(batch.vertices);
    mix.AddAll(batch.indices);
    mix.AddFields(batch.place);
    mix.AddFields(batch.tint);
    // Put sets clip even when the piece lies wholly inside it; an unused clip must not change the
    // sum.
    mix.AddFields(batch.clipped ? batch.clip : Rect{});
    mix.Add(std::uint64_t(batch.mask) << 32 | std::uint64_t(batch.level) << 1 | std::uint64_t(batch.clipped));
    mix.Add(std::uint64_t(batch.texture ? batch.texture->Id() : 0));
    mix.Add(std::uint64_t(batch.material ? batch.material->Id() : 0));
    return mix.Sum();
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
    // Compose gives composed a new number, so an equal one means that traces still match batches
    // one to one.
    if (std::exchange(traced, composed) == composed) return;
    traces.clear();
    for (const CanvasBatch& batch : batches) traces.push_back({ShapeOf(batch), ReachOf(batch)});
}

CanvasBatch Stage::All::MeshOf(const Canvas& canvas) {
    CanvasBatch batch;
    batch.vertices = canvas.mesh->vertices;
    batch.indices = canvas.mesh->indices;
    batch.material = canvas.meshMaterial;
    batch.texture = canvas.meshTexture;
    return batch;
}

// The looks of textures and materials are asked for in every frame; shapes change only with their layer.
void Stage::All::Trace(std::vector<Traced>& traces) {
    traces.clear();
    plates.clear();
    for (std::size_t i = first.layer; i < order.size(); ++i) {
        Layer& layer = *order[i].layer;
        if (layer.canvas->mesh) {
            const CanvasBatch mesh = MeshOf(*layer.canvas);
            traces.push_back({ShapeOf(mesh) ^ StateOf(mesh), ReachOf(mesh)});
        }
        layer.Trace();
        const std::size_t from = i == first.layer ? first.batch : 0;
        // plate.batch counts within the layer; here it becomes an index into traces, so this must
        // run before the layer's batches are pushed. With 5 traces so far and from at 2, batch 4
        // becomes 7.
        for (const Layer::Plate& plate : layer.plates)
            if (plate.batch >= from) plates.push_back({traces.size() + plate.batch - from, plate.part});
        for (std::size_t b = from; b < layer.batches.size(); ++b) {
            traces.push_back({layer.traces[b].state ^ StateOf(layer.batches[b]), layer.traces[b].reach});
        }
    }
}

Rect Stage::All::Seen(Rect part, std::size_t above) const {
    for (const Layer::Plate& plate : plates)
        if (plate.batch >= above) part = Beside(part, plate.part);
    return part;
}

// Where something came, went or changed between them, the others keep their places.
void Stage::Repaint(ChangedParts& changed) {
    All& all = Everything();
    if (!all.covered) Prepare();  // what a hook changed since the layout shows in this very picture
    // With shown empty, the next call that gets past here adds everything.
    if (changed.All() && !all.covered) return all.shown.clear();  // as in every frame of play
    static std::vector<Traced> now;
    all.Trace(now);
    const std::vector<Traced>& before = all.shown;
    if (before.empty()) changed.AddAll();
    const std::size_t shorter = std::min(before.size(), now.size()), longer = std::max(before.size(), now.size());
    // The lists are matched from both ends. Before 1 2 3, now 1 9 2 3: one matches below and two
    // above, so just the 9 at index 1 is added.
    std::size_t below = 0, above = 0;
    while (below < shorter && before[below] == now[below]) ++below;
    while (above < shorter - below && before[before.size() - 1 - above] == now[now.size() - 1 - above]) ++above;
    for (std::size_t i = below; i < longer - above; ++i) {
        if (shorter == longer && before[i] == now[i]) continue;
        // Plates above the change hide it. In lists of equal length those start right after i;
        // otherwise an index means different things in the two lists, and only plates in the
        // matching upper end count.
        const std::size_t higher = shorter == longer ? i + 1 : now.size() - above;
        if (i < before.size() - above) changed.Add(all.Seen(before[i].reach, higher));
        if (i < now.size() - above) changed.Add(all.Seen(now[i].reach, higher));
    }
    all.shown.swap(now);
}

void Stage::Draw() {
    All& all = Everything();
    for (std::size_t i = all.first.layer; i < all.order.size(); ++i) {
        const Canvas& canvas = *all.order[i].layer->canvas;
        if (canvas.mesh) {
            const CanvasBatch batch = All::MeshOf(canvas);
            DrawCanvasBatches({&batch, 1});
        } else if (!all.Drawn(i).empty()) {
            DrawCanvasBatches(all.Drawn(i));
        }
    }
}

} // namespace Engine
