#include "engine/canvas/Stage.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Polygon.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/Roles.h"
#include "engine/core/Frame.h"
#include "engine/core/Lifecycle.h"
#include "engine/core/Maths.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/picture/CanvasDrawing.h"

#include <algorithm>
#include <memory>

namespace Engine {
namespace {

Rect BoundsOf(const Affine& place, const Rect& rect) {
    const Vec2 centre = place.Apply(rect.Centre());
    const Vec2 half{(std::abs(place.a) * rect.width + std::abs(place.c) * rect.height) / 2, (std::abs(place.b) * rect.width + std::abs(place.d) * rect.height) / 2};
    return {centre.x - half.x, centre.y - half.y, half.x * 2, half.y * 2};
}

Rect Shrunk(const Rect& rect, const Vec4& padding) {
    return Rect::FromEdges(rect.Left() + padding.x, rect.Bottom() + padding.y, rect.Right() - padding.z, rect.Top() - padding.w);
}

bool Upright(const Affine& place) { return (place.b == 0 && place.c == 0) || (place.a == 0 && place.d == 0); }

bool Holds(const Rect& outer, const Rect& inner) {
    return inner.Left() >= outer.Left() && inner.Right() <= outer.Right() && inner.Bottom() >= outer.Bottom() && inner.Top() <= outer.Top();
}

// Groups, clips and masks refer to the one above them by its index; −1 is none.
struct GroupOf {
    CanvasGroup* group;
    int above;
    CanvasGroup::State state;
};

struct ClipOf {
    RectClip* clip;
    int above;
    Polygon shape;  // what is left of it, on the screen
    Rect bounds;
    bool upright = true;
};

struct MaskOf {
    Graphic* graphic;
    int above;
};

} // namespace

// A graphic in its place.
struct Stage::Element {
    enum class What : std::uint8_t { Draw, RaiseMask, LowerMask };
    Graphic* graphic;
    Node* node;
    Canvas* canvas;
    int group = -1, clip = -1, mask = -1;
    int level = 0;  // masks around it
    What what = What::Draw;
    bool live = false;
    Affine place{};
    Rect rect{};
    Vec4 hitPadding{};
    Rect reach{};  // takes hits inside, on the screen
    Color tint{};
};

// What is drawn in one go: a root canvas without those inside that have an order of their own, or one of these.
struct Stage::Layer {
    Canvas* canvas;
    int order = 0;
    std::vector<Element> elements{};
    std::vector<CanvasBatch> batches{};
    std::vector<Ref<Object>> looks{};  // textures and materials of the batches
    std::vector<std::unique_ptr<MeshBuilder>> cut{};
    bool changed = true;

    bool OutOfDate() const {
        return changed || std::any_of(looks.begin(), looks.end(), [](const Ref<Object>& look) { return !look; });
    }
};

// A root canvas with all below it.
struct Stage::Tree {
    Canvas* canvas;
    std::vector<std::unique_ptr<Layer>> layers;
    std::vector<GroupOf> groups;
    std::vector<ClipOf> clips;
    std::vector<MaskOf> masks;
    struct Nested { Canvas* canvas; bool overrides; };
    std::vector<Nested> nested;
    float scale = 1;

    struct Above {
        Canvas* canvas;
        int layer = 0, group = -1, clip = -1, mask = -1, level = 0;
    };

    explicit Tree(Canvas* canvas) : canvas(canvas) {}

    bool OutOfDate() const {
        return canvas->changed || std::any_of(nested.begin(), nested.end(), [](const Nested& n) { return n.canvas->overrideOrder != n.overrides; });
    }

    // --- The lists ---

    void Collect() {
        canvas->changed = false;
        groups.clear();
        clips.clear();
        masks.clear();
        nested.clear();
        layers.clear();
        AddLayer(canvas);
        Collect(canvas->GetNode(), {canvas});
    }

    int AddLayer(Canvas* of) {
        layers.push_back(std::make_unique<Layer>(Layer{of}));
        return int(layers.size()) - 1;
    }

    void Collect(Node& node, Above at) {
        Graphic* masking = nullptr;
        ShapeMask* mask = nullptr;
        RectClip* clip = nullptr;
        for (Component* component : node.Components()) {
            const Roles roles = RolesOf(*component);
            if (roles.Has(Role::Canvas) && component != canvas) {
                auto* inner = static_cast<Canvas*>(component);
                if (!inner->ActiveAndEnabled()) return;  // hides all below it
                nested.push_back({inner, inner->overrideOrder});
                at.canvas = inner;
                if (inner->overrideOrder) at = {inner, AddLayer(inner), at.group};
            }
            if (!component->ActiveAndEnabled()) continue;
            if (roles.Has(Role::Group)) {
                groups.push_back({static_cast<CanvasGroup*>(component), at.group, {}});
                at.group = int(groups.size()) - 1;
            } else if (roles.Has(Role::Mask)) {
                mask = static_cast<ShapeMask*>(component);
            } else if (roles.Has(Role::Clip)) {
                clip = static_cast<RectClip*>(component);
            }
        }
        for (Component* component : node.Components()) {
            if (!RolesOf(*component).Has(Role::Graphic) || !component->ActiveAndEnabled()) continue;
            auto* graphic = static_cast<Graphic*>(component);
            if (!mask || masking || mask->showGraphic) Add(*graphic, at, Element::What::Draw);
            if (mask && !masking) masking = graphic;
        }
        const Above around = at;
        if (masking) {
            Add(*masking, at, Element::What::RaiseMask);
            masks.push_back({masking, at.mask});
            at.mask = int(masks.size()) - 1;
            ++at.level;
        }
        if (clip) {
            clips.push_back({clip, at.clip, {}, {}});
            at.clip = int(clips.size()) - 1;
        }
        for (Node* child : node.Children())
            if (child->Active()) Collect(*child, at);
        if (masking) Add(*masking, around, Element::What::LowerMask);
    }

    void Add(Graphic& graphic, const Above& at, Element::What what) {
        Element element{&graphic, &graphic.GetNode(), at.canvas};
        element.group = at.group;
        element.clip = at.clip;
        element.mask = at.mask;
        element.level = at.level;
        element.what = what;
        layers[std::size_t(at.layer)]->elements.push_back(element);
    }

    // --- The present ---

    void Refresh(int& switches) {
        for (GroupOf& group : groups) {
            const CanvasGroup::State state = group.group->Within(group.above < 0 ? CanvasGroup::State{} : groups[std::size_t(group.above)].state);
            if (state.interactable != group.state.interactable) ++switches;
            group.state = state;
        }
        for (ClipOf& clip : clips) Refresh(clip);
        for (auto& layer : layers) {
            layer->order = layer->canvas->order;
            for (Element& element : layer->elements) Refresh(element, *layer);
        }
    }

    void Refresh(ClipOf& clip) {
        const Node& node = clip.clip->GetNode();
        const Affine& place = node.ToWorld();
        const ClipOf* above = clip.above < 0 ? nullptr : &clips[std::size_t(clip.above)];
        const Polygon before = clip.shape;
        const Rect rect = Shrunk(node.LocalRect(), clip.clip->padding);
        clip.upright = Upright(place) && (!above || above->upright);
        if (rect.width <= 0 || rect.height <= 0 || place.Determinant() == 0) {
            clip.shape = {};
        } else if (clip.upright) {
            Rect bounds = BoundsOf(place, rect);
            if (above)
                bounds = Rect::FromEdges(std::max(bounds.Left(), above->bounds.Left()), std::max(bounds.Bottom(), above->bounds.Bottom()),
                                         std::min(bounds.Right(), above->bounds.Right()), std::min(bounds.Top(), above->bounds.Top()));
            clip.shape = bounds.width > 0 && bounds.height > 0 ? Polygon::Of({}, bounds) : Polygon{};
        } else {
            clip.shape = Polygon::Of(place, rect);
            if (above) clip.shape = clip.shape.CutBy(above->shape);
        }
        if (clip.shape == before) return;
        clip.bounds = clip.shape.Bounds();
        for (auto& layer : layers) layer->changed = true;
    }

    void Refresh(Element& element, Layer& layer) {
        const Graphic& graphic = *element.graphic;
        const bool live = graphic.ActiveAndEnabled();
        if (live != element.live) {
            element.live = live;
            layer.changed = true;
        }
        if (!live) return;
        const Affine& place = element.node->ToWorld();
        const Rect rect = element.node->LocalRect();
        if (!(place == element.place) || !(rect == element.rect) || !(element.hitPadding == graphic.hitPadding)) {
            element.place = place;
            element.rect = rect;
            element.hitPadding = graphic.hitPadding;
            element.reach = BoundsOf(place, Shrunk(rect, graphic.hitPadding));
            layer.changed = true;
        }
        const float alpha = graphic.tint.a * graphic.renderAlpha * (element.group < 0 ? 1 : groups[std::size_t(element.group)].state.alpha);
        const Color tint = graphic.tint.WithAlpha(alpha);
        if (!(tint == element.tint)) {
            element.tint = tint;
            layer.changed = true;
        }
    }

    // --- Hits ---

    bool IsHit(const Element& element, Vec2 point) const {
        const Graphic& graphic = *element.graphic;
        if (!element.live || element.what == Element::What::LowerMask || !graphic.takesPointers || !element.canvas->takesPointers) return false;
        if (!element.reach.Contains(point) || element.place.Determinant() == 0) return false;
        if (element.group >= 0 && !groups[std::size_t(element.group)].state.blocksPointers) return false;
        if (element.clip >= 0 && !clips[std::size_t(element.clip)].shape.Contains(point)) return false;
        const Vec2 local = element.place.Inverse().Apply(point);
        if (!Shrunk(element.rect, element.hitPadding).Contains(local)) return false;
        for (int mask = element.mask; mask >= 0; mask = masks[std::size_t(mask)].above) {
            const Graphic& shape = *masks[std::size_t(mask)].graphic;
            const Vec2 inside = shape.GetNode().ToLocal(point);
            if (!shape.GetNode().LocalRect().Contains(inside) || !shape.CoversAt(inside)) return false;
        }
        return graphic.HitAt(local);
    }

    // --- The picture ---

    // Whether any of it can be seen. Meshes may hang over their rectangle a little.
    bool Visible(const Element& element) const {
        constexpr float overhang = 96;  // pixels
        if (!element.live || (element.tint.a <= 0 && element.graphic->hidesWhenTransparent && element.what == Element::What::Draw)) return false;
        if (element.clip < 0) return true;
        const ClipOf& clip = clips[std::size_t(element.clip)];
        return clip.shape.count && clip.bounds.Overlaps(BoundsOf(element.place, element.rect).Grown(overhang));
    }

    void BuildMeshes() {
        for (auto& layer : layers)
            for (Element& element : layer->elements) {
                Graphic& graphic = *element.graphic;
                if (graphic.lookDirty) layer->changed = true;
                graphic.lookDirty = false;
                if (!graphic.meshDirty && graphic.builtFor == element.rect && graphic.builtAtScale == scale) continue;
                if (!Visible(element)) continue;
                BuildMesh(graphic, element.rect);
                layer->changed = true;
            }
    }

    void BuildMesh(Graphic& graphic, const Rect& rect) {
        ++CountCanvasWork().meshes;
        graphic.meshDirty = false;  // filling may ask for the next one
        graphic.builtFor = rect;
        graphic.builtAtScale = scale;
        MeshBuilder& mesh = graphic.mesh;
        mesh.Clear();
        Lifecycle::Guard([&] { graphic.Fill(mesh); });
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

    // Where the mesh lands: on whole pixels, if it should.
    static Affine Landing(const Element& element) {
        Affine place = element.place;
        if (!Upright(place)) return place;
        Vec2 start;
        if (element.canvas->pixelPerfect) start = place.Apply(element.rect.Min());
        else if (element.graphic->onWholePixels) start = place.Apply(element.graphic->mesh.vertices[0].position.XY());
        else return place;
        place.tx += Round(start.x) - start.x;
        place.ty += Round(start.y) - start.y;
        return place;
    }

    void Compose(Layer& layer);
};

namespace {

// Graphics of one look that are drawn one after another.
struct Run {
    const CanvasBatch* look;
    Rect bounds;
    int first, last;  // in the list of pieces
};

// What has its place in the picture; `next` is the next one of its run.
struct Piece {
    CanvasBatch batch;
    Rect bounds;
    int next = -1;
};

bool SameLook(const CanvasBatch& a, const CanvasBatch& b) {
    return a.texture == b.texture && a.material == b.material && a.values == b.values && a.level == b.level && a.clipped == b.clipped && (!a.clipped || a.clip == b.clip);
}

} // namespace

// Puts graphics of one look together where nothing in between lies over them, so that a list of rows with plates and
// texts takes few drawing calls.
void Stage::Tree::Compose(Layer& layer) {
    static auto& pieces = *new std::vector<Piece>;
    static auto& runs = *new std::vector<Run>;
    pieces.clear();
    pieces.reserve(layer.elements.size());
    runs.clear();
    layer.changed = false;
    layer.looks.clear();
    std::size_t cuts = 0, barrier = 0;
    const Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};

    for (Element& element : layer.elements) {
        Graphic& graphic = *element.graphic;
        if (element.what == Element::What::Draw) graphic.culled = false;
        if (!Visible(element)) {
            graphic.culled = element.live && element.clip >= 0 && element.tint.a > 0;
            continue;
        }
        if (graphic.mesh.indices.empty()) continue;
        Piece piece;
        CanvasBatch& batch = piece.batch;
        batch.vertices = graphic.mesh.vertices;
        batch.indices = graphic.mesh.indices;
        batch.place = Landing(element);
        batch.tint = element.tint;
        batch.material = graphic.material;
        batch.texture = graphic.MainTexture();
        batch.values = graphic.values.get();
        batch.level = element.level;
        piece.bounds = BoundsOf(batch.place, graphic.meshBounds);
        const bool masking = element.what != Element::What::Draw;
        if (masking) {
            batch.mask = element.what == Element::What::RaiseMask ? CanvasBatch::Mask::Raise : CanvasBatch::Mask::Lower;
            batch.tint = {};
        } else if (!screen.Overlaps(piece.bounds)) {
            continue;
        }
        if (element.clip >= 0) {
            const ClipOf& clip = clips[std::size_t(element.clip)];
            if (!clip.bounds.Overlaps(piece.bounds)) {
                graphic.culled = true;
                if (!masking) continue;
            }
            if (clip.upright) {
                batch.clipped = !Holds(clip.bounds, piece.bounds);
                batch.clip = clip.bounds;
            } else if (!clip.shape.Contains(piece.bounds)) {
                if (cuts == layer.cut.size()) layer.cut.push_back(std::make_unique<MeshBuilder>());
                MeshBuilder& cut = *layer.cut[cuts++];
                CutMesh(batch.vertices, batch.indices, batch.place, clip.shape, cut);
                batch.vertices = cut.vertices;
                batch.indices = cut.indices;
                batch.place = {};
            }
        }
        const int index = int(pieces.size());
        pieces.push_back(piece);

        // The last run of this look, unless something of a later run lies in the way.
        int home = -1;
        constexpr int furthest = 24;
        for (int i = int(runs.size()) - 1; !masking && i >= int(barrier) && i >= int(runs.size()) - furthest; --i) {
            const Run& run = runs[std::size_t(i)];
            if (SameLook(*run.look, batch)) {
                home = i;
                break;
            }
            if (!run.bounds.Overlaps(piece.bounds)) continue;
            int other = run.first;
            while (other >= 0 && !pieces[std::size_t(other)].bounds.Overlaps(piece.bounds)) other = pieces[std::size_t(other)].next;
            if (other >= 0) break;
        }
        if (home < 0) {
            runs.push_back({&pieces.back().batch, piece.bounds, index, index});
            if (masking) barrier = runs.size();
            continue;
        }
        Run& run = runs[std::size_t(home)];
        pieces[std::size_t(run.last)].next = index;
        run.last = index;
        run.bounds = Rect::FromEdges(std::min(run.bounds.Left(), piece.bounds.Left()), std::min(run.bounds.Bottom(), piece.bounds.Bottom()),
                                     std::max(run.bounds.Right(), piece.bounds.Right()), std::max(run.bounds.Top(), piece.bounds.Top()));
    }

    layer.batches.clear();
    for (const Run& run : runs) {
        if (run.look->texture) layer.looks.push_back(run.look->texture);
        if (run.look->material) layer.looks.push_back(run.look->material);
        for (int i = run.first; i >= 0; i = pieces[std::size_t(i)].next) layer.batches.push_back(pieces[std::size_t(i)].batch);
    }
}

// --- All canvases ---

struct Stage::All {
    std::vector<std::unique_ptr<Tree>> trees;
    struct Place { Layer* layer; Tree* tree; };
    std::vector<Place> order;  // as drawn, below first
    bool rootsChanged = true;
    int switches = 0;
};

Stage::All& Stage::Everything() {
    static All& all = *new All;
    return all;
}

namespace {
CanvasCounters workNow, workBefore;
}
const CanvasCounters& CanvasWork() { return workBefore; }
CanvasCounters& CountCanvasWork() { return workNow; }

void Stage::Install() {
    Node::childrenChanged = [](Node& parent) {
        Changed(parent);
        Layout::Mark(&parent);
    };
    Frame::LayOut.Add(+[] {
        Prepare();
        workBefore = std::exchange(workNow, {});
    });
    OnDrawCanvases.Add(&Stage::Draw);
    Screen::OnResized.Add(+[] {
        for (Canvas* canvas : FindAll<Canvas>()) canvas->FitToScreen();
    });
}

void Stage::Changed(Node& node) {
    for (const Node* at = &node; at; at = at->Parent())
        if (Canvas* canvas = at->Get<Canvas>()) canvas->changed = true;
}

void Stage::CanvasesChanged(Node& node) {
    Changed(node);
    Everything().rootsChanged = true;
}

int Stage::GroupSwitches() { return Everything().switches; }

bool Stage::Earlier(const Node& a, const Node& b) {
    const auto depth = [](const Node* node) {
        int above = 0;
        while ((node = node->Parent())) ++above;
        return above;
    };
    const Node *first = &a, *second = &b;
    const int depthA = depth(first), depthB = depth(second);
    for (int i = depthA; i > depthB; --i) first = first->Parent();
    for (int i = depthB; i > depthA; --i) second = second->Parent();
    if (first == second) return depthA < depthB;  // an ancestor comes first
    while (first->Parent() != second->Parent()) {
        first = first->Parent();
        second = second->Parent();
    }
    if (first->GetScene() != second->GetScene()) return first->GetScene()->Id() < second->GetScene()->Id();
    return first->SiblingIndex() < second->SiblingIndex();
}

void Stage::FindRoots() {
    All& all = Everything();
    std::vector<std::unique_ptr<Tree>> before = std::exchange(all.trees, {});
    for (Canvas* canvas : FindAll<Canvas>()) {
        if (!canvas->ActiveAndEnabled() || !canvas->IsRoot()) continue;
        const auto known = std::find_if(before.begin(), before.end(), [&](const auto& tree) { return tree && tree->canvas == canvas; });
        all.trees.push_back(known != before.end() ? std::move(*known) : std::make_unique<Tree>(canvas));
        if (known == before.end()) canvas->changed = true;
    }
    all.order.clear();
}

void Stage::Refresh() {
    All& all = Everything();
    const bool newRoots = std::exchange(all.rootsChanged, false);
    if (newRoots) FindRoots();
    bool newLayers = newRoots;
    for (auto& tree : all.trees) {
        if (tree->OutOfDate()) {
            tree->Collect();
            newLayers = true;
        }
        tree->Refresh(all.switches);
    }
    if (newLayers) {
        all.order.clear();
        for (auto& tree : all.trees)
            for (auto& layer : tree->layers) all.order.push_back({layer.get(), tree.get()});
    }
    // Nearly always in order already.
    const auto below = [](const All::Place& a, const All::Place& b) {
        return a.layer->order != b.layer->order ? a.layer->order < b.layer->order : Earlier(a.layer->canvas->GetNode(), b.layer->canvas->GetNode());
    };
    for (std::size_t i = 1; i < all.order.size(); ++i)
        for (std::size_t j = i; j > 0 && below(all.order[j], all.order[j - 1]); --j) std::swap(all.order[j], all.order[j - 1]);
}

void Stage::Prepare() {
    All& all = Everything();
    if (all.rootsChanged) Refresh();
    for (auto& tree : all.trees) tree->canvas->FitToScreen();
    Layout::RunMarked();
    Refresh();
    for (auto& tree : all.trees) {
        tree->scale = tree->canvas->ScaleFactor();
        tree->BuildMeshes();
        for (auto& layer : tree->layers)
            if (layer->OutOfDate()) tree->Compose(*layer);
    }
}

void Stage::Draw() {
    Prepare();  // what a hook changed since the layout shows in this very picture
    for (const All::Place& place : Everything().order) {
        const Canvas& canvas = *place.layer->canvas;
        if (const Mesh* mesh = canvas.mesh) {
            CanvasBatch batch;
            batch.vertices = mesh->vertices;
            batch.indices = mesh->indices;
            batch.material = canvas.meshMaterial;
            batch.texture = canvas.meshTexture;
            DrawCanvasBatches({&batch, 1});
        } else if (!place.layer->batches.empty()) {
            DrawCanvasBatches(place.layer->batches);
        }
    }
}

void Stage::HitsAt(Vec2 screen, const std::function<bool(Node& node)>& hit) {
    Refresh();
    const auto& order = Everything().order;
    for (std::size_t i = order.size(); i-- > 0;) {
        const auto& elements = order[i].layer->elements;
        for (std::size_t e = elements.size(); e-- > 0;)
            if (order[i].tree->IsHit(elements[e], screen) && !hit(*elements[e].node)) return;
    }
}

void Stage::ForVisible(const std::function<void(Graphic& graphic, const Rect& place)>& call) {
    const Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};
    for (const All::Place& place : Everything().order)
        for (const Element& element : place.layer->elements) {
            if (element.what != Element::What::Draw || !place.tree->Visible(element) || element.graphic->mesh.indices.empty()) continue;
            const Rect bounds = BoundsOf(element.place, element.graphic->meshBounds);
            const bool cut = element.clip >= 0 && !place.tree->clips[std::size_t(element.clip)].bounds.Overlaps(bounds);
            if (!cut && element.tint.a > 0.01f && screen.Overlaps(bounds)) call(*element.graphic, bounds);
        }
}

} // namespace Engine
