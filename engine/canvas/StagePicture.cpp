// What the canvases hand to the picture: meshes, and graphics of one look together.

#include "engine/canvas/Roles.h"
#include "engine/canvas/StageTree.h"
#include "engine/core/Lifecycle.h"
#include "engine/core/Maths.h"
#include "engine/device/Device.h"

namespace Engine {

// Whether its clips leave any of it. Before its mesh is built nobody knows by how much that hangs over the rectangle.
bool Stage::Tree::WithinClip(const Element& element) const {
    constexpr float overhang = 96;  // pixels
    if (element.clip < 0) return true;
    const ClipOf& clip = clips[std::size_t(element.clip)];
    if (!clip.shape.count) return false;
    // The grown rectangle serves while the mesh isn't built yet, the second test a built mesh that
    // reaches further than the overhang.
    return clip.bounds.Overlaps(BoundsOf(element.place, element.rect).Grown(overhang))
        || clip.bounds.Overlaps(BoundsOf(element.place, element.graphic->meshBounds));
}

bool Stage::Tree::Visible(const Element& element) const {
    if (!element.live || !element.shown) return false;
    // Masks are let through at zero alpha: Put gives them no tint, so it doesn't count for them.
    if (element.tint.a <= 0 && element.graphic->hidesWhenTransparent && element.what == Element::What::Draw) return false;
    return WithinClip(element);
}

// --- Meshes ---

void Stage::Tree::BuildMeshes() {
    scale = canvas->ScaleFactor();
    for (auto& layer : layers)
        for (Element& element : layer->elements) {
            Graphic& graphic = *element.graphic;
            // A new look needs no new mesh, but the batches hold texture and material, so the
            // layer has to be composed again.
            if (graphic.lookDirty) layer->changed = true;
            graphic.lookDirty = false;
            if (!graphic.meshDirty && graphic.builtFor == element.rect && graphic.builtAtScale == scale) continue;
            // Nothing is marked as built here, so the mesh is filled in the first Prepare that
            // finds the element live and within its clip.
            if (!element.live || !WithinClip(element)) continue;  // what is only faded out is made ready
            BuildMesh(graphic, element.rect);
            layer->changed = true;
        }
}

void Stage::Tree::BuildMesh(Graphic& graphic, const Rect& rect) {
    ++CountCanvasWork().meshes;
    graphic.meshDirty = false;  // filling may ask for the next one
    graphic.builtFor = rect;
    graphic.builtAtScale = scale;
    MeshBuilder& mesh = graphic.mesh;
    mesh.Clear();
    Lifecycle::Guard([&] { graphic.Fill(mesh); });
    // Effects run after Fill in the order of the components, one upon the result of the other. The
    // bounds are measured last, so they count what effects add.
    for (Component* component : graphic.GetNode().Components())
        if (RolesOf(*component).Has(Role::Effect) && component->ActiveAndEnabled())
            Lifecycle::Guard([&] { static_cast<MeshEffect*>(component)->Modify(mesh); });
    if (mesh.vertices.empty()) return;
    Vec2 low = mesh.vertices[0].position.XY(), high = low;
    for (const Vertex& vertex : mesh.vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
    }
    graphic.meshBounds = Rect::FromEdges(low.x, low.y, high.x, high.y);
}

// --- Places ---

namespace {

bool Holds(const Rect& outer, const Rect& inner) {
    return inner.Left() >= outer.Left() && inner.Right() <= outer.Right() && inner.Bottom() >= outer.Bottom() && inner.Top() <= outer.Top();
}

} // namespace

// Where the mesh lands: on whole pixels, if it should.
Affine Stage::Tree::Landing(const Element& element) {
    Affine place = element.place;
    if (!Upright(place)) return place;
    Vec2 start;
    // A start at 10.3 shifts the whole mesh by -0.3; its size stays. With pixelPerfect the
    // rectangle's corner lands on the pixel, otherwise the first vertex. Put has checked that the
    // mesh isn't empty.
    if (element.canvas->pixelPerfect) start = place.Apply(element.rect.Min());
    else if (element.graphic->onWholePixels) start = place.Apply(element.graphic->mesh.vertices[0].position.XY());
    else return place;
    place.tx += Round(start.x) - start.x;
    place.ty += Round(start.y) - start.y;
    return place;
}

namespace {

bool Clear(const MeshBuilder& mesh, float tint) {
    // Alpha goes from 0 to 255, so less than a half rounds to nothing: 255 at a tint of 0.001 is
    // 0.255 and clear, at 0.002 it is 0.51 and isn't.
    return std::ranges::all_of(mesh.vertices, [&](const Vertex& vertex) { return float(vertex.color.a) * tint < 0.5f; });
}

} // namespace

// False when nothing of it is on the screen. Masks always are: what they raise must be lowered.
bool Stage::Tree::Put(Element& element, Layer& layer, Piece& piece) {
    Graphic& graphic = *element.graphic;
    const bool masking = element.what != Element::What::Draw;
    if (!Visible(element)) return false;
    if (graphic.mesh.indices.empty()) return false;
    if (!masking && graphic.hidesWhenTransparent && Clear(graphic.mesh, element.tint.a)) return false;  // it takes presses all the same

    CanvasBatch& batch = piece.batch;
    batch.vertices = graphic.mesh.vertices;
    batch.indices = graphic.mesh.indices;
    batch.place = Landing(element);
    batch.material = graphic.material;
    batch.texture = graphic.MainTexture();
    batch.values = graphic.values.get();
    batch.level = element.level;
    piece.bounds = BoundsOf(batch.place, graphic.meshBounds);
    if (masking) batch.mask = element.what == Element::What::RaiseMask ? CanvasBatch::Mask::Raise : CanvasBatch::Mask::Lower;
    else batch.tint = element.tint;

    const Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};
    if (!masking && !screen.Overlaps(piece.bounds)) return false;
    if (!masking && element.mask >= 0 && !masks[std::size_t(element.mask)].bounds.Overlaps(piece.bounds)) return false;
    // Hidden reads the batch and the bounds, so it comes after both. The clip below can still take
    // its answer back, since a piece that is cut no longer covers its full part.
    piece.hides = Hidden(element, piece);
    if (element.clip < 0) return true;
    const ClipOf& clip = clips[std::size_t(element.clip)];
    if (!masking && !clip.bounds.Overlaps(piece.bounds)) return false;
    if (clip.upright) {
        // A piece wholly inside keeps clipped false. SameLook then passes over the clip, and
        // pieces from different clips can share a run.
        batch.clipped = !Holds(clip.bounds, piece.bounds);
        batch.clip = clip.bounds;
        if (batch.clipped) piece.hides = {};
    } else if (!clip.shape.Contains(piece.bounds)) {
        piece.hides = {};
        MeshBuilder& cut = layer.NextCut();
        CutMesh(batch.vertices, batch.indices, batch.place, clip.shape, cut);
        batch.vertices = cut.vertices;
        batch.indices = cut.indices;
        // The cut vertices already have the place worked in; keeping it would move them twice.
        batch.place = {};
    }
    return true;
}

// --- Order ---

namespace {

// Tint and place may differ within a run. The mask isn't compared, because masks get no home and
// the barrier keeps HomeOf from their runs.
bool SameLook(const CanvasBatch& a, const CanvasBatch& b) {
    return a.texture == b.texture && a.material == b.material && a.values == b.values && a.level == b.level && a.clipped == b.clipped
        && (!a.clipped || a.clip == b.clip);
}

// Puts pieces of one look together where nothing in between lies over them, so that a list of rows with plates and texts
// takes few drawing calls.
class Order {
public:
    void Begin(std::size_t most) {
        pieces.clear();
        pieces.reserve(most);
        runs.clear();
        barrier = 0;
    }

    void Add(const Stage::Piece& piece) {
        const bool masking = piece.batch.mask != CanvasBatch::Mask::None;
        // Take plate, text, plate, text in two rows that don't overlap: the second plate passes
        // the first text and joins the first plate, and the second text joins the first text. That
        // makes two runs instead of four.
        const int home = masking ? -1 : HomeOf(piece), index = int(pieces.size());
        pieces.push_back(piece);
        if (home < 0) {
            runs.push_back({piece.bounds, index, index});
            if (masking) barrier = int(runs.size());  // nothing moves past a mask
            return;
        }
        Run& run = runs[std::size_t(home)];
        // Pieces stay in the order of arrival; a run threads through them by next, so adding to an
        // early run moves nothing.
        pieces[std::size_t(run.last)].next = index;
        run.last = index;
        run.bounds = run.bounds.With(piece.bounds);
    }

    template <class Call> void ForRuns(Call call) const {
        for (const Run& run : runs) {
            for (int i = run.first; i >= 0; i = pieces[std::size_t(i)].next) call(pieces[std::size_t(i)], i == run.first);
        }
    }

private:
    struct Run {
        Rect bounds;
        int first, last;  // in the list of pieces
    };

    // The last run of this look, unless something of a later run lies in the way.
    int HomeOf(const Stage::Piece& piece) const {
        constexpr int furthest = 24;
        // When this or the count of runs above is used up, the piece starts a run of its own,
        // which costs a drawing call but leaves the order right.
        int patience = 256;  // comparisons
        for (int i = int(runs.size()) - 1; i >= std::max(barrier, int(runs.size()) - furthest); --i) {
            const Run& run = runs[std::size_t(i)];
            // The look is tested before the overlap: a piece may lie over its own run, since it is
            // drawn after the pieces already in it.
            if (SameLook(pieces[std::size_t(run.first)].batch, piece.batch)) return i;
            if (!run.bounds.Overlaps(piece.bounds)) continue;
            // The run's bounds can span gaps between its pieces, so an overlap with them is
            // checked piece by piece.
            for (int other = run.first; other >= 0; other = pieces[std::size_t(other)].next)
                if (--patience < 0 || pieces[std::size_t(other)].bounds.Overlaps(piece.bounds)) return -1;
        }
        return -1;
    }

    std::vector<Stage::Piece> pieces;
    std::vector<Run> runs;
    int barrier = 0;
};

} // namespace

void Stage::Tree::Compose(Layer& layer) {
    static auto& order = *new Order;
    order.Begin(layer.elements.size());
    layer.changed = false;
    layer.cutsUsed = 0;
    for (Element& element : layer.elements)
        if (Piece piece; Put(element, layer, piece)) order.Add(piece);

    layer.batches.clear();
    layer.looks.clear();
    layer.plates.clear();
    layer.cover = Layer::NoCover;
    static std::uint64_t composed = 0;
    // One counter serves all layers, so a number isn't used twice; Layer::Trace tells by it
    // whether its traces are old.
    layer.composed = ++composed;
    // Runs come out in drawing order, and newLook holds for the first piece of a run, so a texture
    // or material shared by a run is noted once for it.
    order.ForRuns([&](const Piece& piece, bool newLook) {
        const CanvasBatch& batch = piece.batch;
        layer.batches.push_back(batch);
        if (piece.hides.width > 0) layer.Hide(piece.hides);
        if (newLook && batch.texture) layer.looks.push_back(batch.texture);
        if (newLook && batch.material) layer.looks.push_back(batch.material);
    });
}

} // namespace Engine
