#pragma once
// The flat lists behind the stage: one tree for each root canvas.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Polygon.h"
#include "engine/canvas/Stage.h"
#include "engine/picture/CanvasDrawing.h"

#include <algorithm>
#include <memory>

namespace Engine {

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
    Rect bounds;  // on the screen
};

// A graphic in its place.
struct Stage::Element {
    enum class What : std::uint8_t { Draw, RaiseMask, LowerMask };
    Graphic* graphic;
    Node* node;
    Canvas* canvas;
    int group = -1, clip = -1, mask = -1;
    int level = 0;  // masks around it
    What what = What::Draw;
    ShapeMask* shapeOf = nullptr;  // the mask whose shape it is
    bool live = false, shown = true;
    Affine place{};
    Rect rect{};
    Vec4 hitPadding{};
    Rect reach{};  // takes hits inside, on the screen
    Color tint{};
};

// A batch in the picture: it looks the same as long as its state does.
struct Traced {
    std::uint64_t state;
    Rect reach;  // on the screen
    bool operator==(const Traced& o) const { return state == o.state; }
};

// What is drawn in one go: a root canvas without those inside that have an order of their own, or one of these.
struct Stage::Layer {
    Canvas* canvas;
    int order = 0;
    std::vector<Element> elements{};
    std::vector<CanvasBatch> batches{};
    std::vector<Ref<Object>> looks{};  // textures and materials of the batches
    std::vector<std::unique_ptr<MeshBuilder>> cuts{};  // meshes cut to turned clips
    std::size_t cutsUsed = 0;
    bool changed = true;
    struct Plate {
        std::size_t batch;
        Rect part;
        bool wholeTexture = false;  // nothing shows through any of it
    };
    std::vector<Plate> plates{};     // large parts of the screen that a batch hides
    std::size_t cover = NoCover;     // the last batch that hides the whole screen
    std::uint64_t composed = 0;      // no two pictures of any layer share it
    std::vector<Traced> traces{};    // of the batches, once asked for
    std::uint64_t traced = 0;        // the picture that they are of
    void Trace();
    static constexpr std::size_t NoCover = ~std::size_t(0);
    void Hide(const Rect& part);     // by the batch that was added last
    bool ShowsThrough() const;       // a texture that hid something was written anew, and is clear now

    MeshBuilder& NextCut() {
        if (cutsUsed == cuts.size()) cuts.push_back(std::make_unique<MeshBuilder>());
        return *cuts[cutsUsed++];
    }

    bool OutOfDate() const {
        return changed || std::any_of(looks.begin(), looks.end(), [](const Ref<Object>& look) { return !look; }) || ShowsThrough();
    }
};

// An element in the picture; `next` is the next one of its look.
struct Stage::Piece {
    CanvasBatch batch{};
    Rect bounds{};
    int next = -1;
    Rect hides{};  // all below this part
};

// A root canvas with all below it.
struct Stage::Tree {
    explicit Tree(Canvas* canvas) : canvas(canvas) {}

    Canvas* canvas;
    std::vector<std::unique_ptr<Layer>> layers;
    std::vector<GroupOf> groups;
    std::vector<ClipOf> clips;
    std::vector<MaskOf> masks;
    struct Nested { Canvas* canvas; bool overrides; };
    std::vector<Nested> nested;

    // The lists, from the nodes.
    bool OutOfDate() const;
    void Collect();

    // Where everything is now. Counts up `switches` when a group switches what is below it on or off.
    void Refresh(int& switches);
    bool IsHit(const Element& element, Vec2 point) const;

    // The picture.
    bool Visible(const Element& element) const;
    void BuildMeshes();
    void Compose(Layer& layer);

private:
    // What stands around a node on the way down.
    struct Above {
        Canvas* canvas;
        int layer = 0, group = -1, clip = -1, mask = -1, level = 0;
    };
    int AddLayer(Canvas* of);
    void Collect(Node& node, Above at);
    Element& Add(Graphic& graphic, const Above& at, Element::What what);
    void Refresh(ClipOf& clip);
    void Refresh(Element& element, Layer& layer);
    void BuildMesh(Graphic& graphic, const Rect& rect);
    bool WithinClip(const Element& element) const;
    static Affine Landing(const Element& element);
    static Rect Hidden(const Element& element, const Piece& piece);
    bool Put(Element& element, Layer& layer, Piece& piece);

    float scale = 1;  // screen pixels a unit
};

struct Stage::All {
    std::vector<std::unique_ptr<Tree>> trees;
    struct Place { Layer* layer; Tree* tree; };
    std::vector<Place> order;  // as drawn, below first
    bool rootsChanged = true, filling = false;
    int switches = 0;

    // What is drawn of them: all above the highest batch that hides the whole screen.
    struct { std::size_t layer = 0, batch = 0; } first;
    bool covered = false;
    std::vector<Traced> shown;  // what the last picture consists of; empty: it may have changed since
    std::vector<Layer::Plate> plates;  // of what is traced, by its place there
    void Trace(std::vector<Traced>& traces);
    Rect Seen(Rect part, std::size_t above) const;
    std::span<const CanvasBatch> Drawn(std::size_t layer) const;
    static CanvasBatch MeshOf(const Canvas& canvas);
};

// The upright rectangle around a placed one.
Rect BoundsOf(const Affine& place, const Rect& rect);
// What two rectangles share; without extent when it is nothing.
inline Rect Common(const Rect& a, const Rect& b) {
    const float left = std::max(a.Left(), b.Left()), bottom = std::max(a.Bottom(), b.Bottom());
    return {left, bottom, std::max(std::min(a.Right(), b.Right()) - left, 0.f), std::max(std::min(a.Top(), b.Top()) - bottom, 0.f)};
}
inline bool Upright(const Affine& place) { return (place.b == 0 && place.c == 0) || (place.a == 0 && place.d == 0); }

} // namespace Engine
