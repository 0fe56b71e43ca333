// What lies below something opaque lives on and isn't drawn, and a picture in which nothing has changed stays.

#include "engine/canvas/StageTree.h"
#include "engine/device/Device.h"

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

} // namespace

bool Stage::Tree::Hides(const Element& element, const Piece& piece) {
    const Graphic& graphic = *element.graphic;
    const CanvasBatch& batch = piece.batch;
    const bool plain = !batch.material && batch.mask == CanvasBatch::Mask::None && batch.level == 0 && Upright(batch.place);
    if (!plain || element.tint.a < 1 || !ReachesUp(piece.bounds, WholeScreen())) return false;
    return Fills(graphic.mesh, graphic.meshBounds) && (!batch.texture || Opaque(*batch.texture));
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

std::uint64_t Stage::All::State() const {
    std::uint64_t state = 1;
    for (std::size_t i = first.layer; i < order.size(); ++i) {
        if (order[i].layer->canvas->mesh) return 0;
        if (Drawn(i).empty()) continue;  // composed anew or not, it shows nothing
        const auto looks = StateOf(Drawn(i));
        if (!looks) return 0;
        state = (state ^ order[i].layer->composed ^ *looks) * 0x9e3779b97f4a7c15u;
    }
    return state;
}

void Stage::KeepPicture(bool& still) {
    All& all = Everything();
    const std::uint64_t now = all.State();
    if (!now || std::exchange(all.shown, now) != now) still = false;
}

void Stage::Draw() {
    All& all = Everything();
    if (!all.covered) {
        Prepare();  // what a hook changed since the layout shows in this very picture
        all.shown = 0;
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
