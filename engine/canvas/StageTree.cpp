/*
 * Turns the nodes below a root canvas into flat lists, keeps those in step with the nodes, and
 * tests points against them. Collect fills the lists on a walk down the nodes; Refresh then brings
 * groups, clips, masks and elements up to date; IsHit reads what the last Refresh stored. Parents
 * come before children in the lists, so one pass forward is enough. Whatever alters the picture
 * sets `changed` on the layers concerned.
 */
#include "engine/canvas/StageTree.h"

#include "engine/canvas/Roles.h"

namespace Engine {

// The absolute factors add up how far both sides reach along each axis. For a 4 by 2 rectangle
// after a quarter turn (a = d = 0, b = 1, c = -1), half is (1, 2), so the result is 2 wide and 4
// high.
Rect BoundsOf(const Affine& place, const Rect& rect) {
    const Vec2 centre = place.Apply(rect.Centre());
    const Vec2 half{(std::abs(place.a) * rect.width + std::abs(place.c) * rect.height) / 2,
                    (std::abs(place.b) * rect.width + std::abs(place.d) * rect.height) / 2};
    return {centre.x - half.x, centre.y - half.y, half.x * 2, half.y * 2};
}

namespace {

// The padding is left, bottom, right, top; negative values enlarge the rectangle.
Rect Shrunk(const Rect& rect, const Vec4& padding) {
    return Rect::FromEdges(rect.Left() + padding.x, rect.Bottom() + padding.y, rect.Right() - padding.z, rect.Top() - padding.w);
}

} // namespace

// --- The lists ---

bool Stage::Tree::OutOfDate() const {
    // Collect splits layers by `overrideOrder`, so a canvas that switches it needs new lists.
    return canvas->changed || std::any_of(nested.begin(), nested.end(), [](const Nested& n) { return n.canvas->overrideOrder != n.overrides; });
}

void Stage::Tree::Collect() {
    canvas->changed = false;
    groups.clear();
    clips.clear();
    masks.clear();
    nested.clear();
    layers.clear();
    AddLayer(canvas);
    Collect(canvas->GetNode(), {canvas});
}

int Stage::Tree::AddLayer(Canvas* of) {
    layers.push_back(std::make_unique<Layer>(Layer{of}));
    return int(layers.size()) - 1;
}

// `at` is a copy: what a node adds to it reaches its children, but not its siblings.
void Stage::Tree::Collect(Node& node, Above at) {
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
            // Only the group is carried into the new layer. Clip, mask and level start afresh, so
            // those further up don't cut this canvas, while the group's alpha still applies.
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
    // A second pass, since a group, mask or nested canvas may come behind the graphic among the
    // components, and `at` must be complete before an element copies it.
    for (Component* component : node.Components()) {
        if (!RolesOf(*component).Has(Role::Graphic) || !component->ActiveAndEnabled()) continue;
        auto* graphic = static_cast<Graphic*>(component);
        Element& element = Add(*graphic, at, Element::What::Draw);
        // Only the first active graphic becomes the shape of the mask; without one the mask does
        // nothing.
        if (!mask || masking) continue;
        masking = graphic;
        element.shapeOf = mask;
    }
    const Above around = at;
    if (masking) {
        Add(*masking, at, Element::What::RaiseMask);
        masks.push_back({masking, at.mask, {}});
        at.mask = int(masks.size()) - 1;
        ++at.level;
    }
    // Set after the node's own graphics were added, so the clip cuts the children only.
    if (clip) {
        clips.push_back({clip, at.clip, {}, {}});
        at.clip = int(clips.size()) - 1;
    }
    for (Node* child : node.Children())
        if (child->Active()) Collect(*child, at);
    // Comes after all children and with the surroundings of RaiseMask, so that the two enclose
    // what is masked.
    if (masking) Add(*masking, around, Element::What::LowerMask);
}

Stage::Element& Stage::Tree::Add(Graphic& graphic, const Above& at, Element::What what) {
    Element element{&graphic, &graphic.GetNode(), at.canvas};
    element.group = at.group;
    element.clip = at.clip;
    element.mask = at.mask;
    element.level = at.level;
    element.what = what;
    auto& elements = layers[std::size_t(at.layer)]->elements;
    elements.push_back(element);
    return elements.back();
}

// --- The present ---

void Stage::Tree::Refresh(int& switches) {
    // The group above has the lower index, so its state is already the new one here. Elements read
    // these states further down and must come last.
    for (GroupOf& group : groups) {
        const CanvasGroup::State state = group.group->Within(group.above < 0 ? CanvasGroup::State{} : groups[std::size_t(group.above)].state);
        if (state.interactable != group.state.interactable) ++switches;
        group.state = state;
    }
    for (ClipOf& clip : clips) Refresh(clip);
    for (MaskOf& mask : masks) mask.bounds = mask.graphic->GetNode().WorldRect();
    for (auto& layer : layers) {
        layer->order = layer->canvas->order;
        for (Element& element : layer->elements) Refresh(element, *layer);
    }
}

void Stage::Tree::Refresh(ClipOf& clip) {
    const Node& node = clip.clip->GetNode();
    const Affine& place = node.ToWorld();
    const ClipOf* above = clip.above < 0 ? nullptr : &clips[std::size_t(clip.above)];
    const Polygon before = clip.shape;
    const Rect rect = Shrunk(node.LocalRect(), clip.clip->padding);
    // One turned clip makes all clips below it count as turned, because their common shape is no
    // longer an upright rectangle.
    clip.upright = Upright(place) && (!above || above->upright);
    if (rect.width <= 0 || rect.height <= 0 || place.Determinant() == 0) {
        clip.shape = {};
    } else if (clip.upright) {
        // Upright clips need only their edges compared: 6 to 14 within 0 to 10 leaves 6 to 10,
        // while 12 to 14 has width 0 and gives an empty polygon.
        Rect bounds = BoundsOf(place, rect);
        if (above) bounds = Common(bounds, above->bounds);
        clip.shape = bounds.width > 0 && bounds.height > 0 ? Polygon::Of({}, bounds) : Polygon{};
    } else {
        clip.shape = Polygon::Of(place, rect);
        if (above) clip.shape = clip.shape.CutBy(above->shape);
    }
    if (clip.shape == before) return;
    clip.bounds = clip.shape.Bounds();
    // A clip doesn't know which layers use it, so all are marked.
    for (auto& layer : layers) layer->changed = true;
}

void Stage::Tree::Refresh(Element& element, Layer& layer) {
    const Graphic& graphic = *element.graphic;
    const bool live = graphic.ActiveAndEnabled(), shown = !element.shapeOf || element.shapeOf->showGraphic;
    if (live != element.live || shown != element.shown) {
        element.live = live;
        element.shown = shown;
        layer.changed = true;
    }
    // Place and tint may grow stale meanwhile; they are compared again once the graphic is live.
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
    // Factors multiply: 0.8 in the tint, 0.5 of its own and 0.5 from the group give 0.2.
    const float alpha = graphic.tint.a * graphic.renderAlpha * (element.group < 0 ? 1 : groups[std::size_t(element.group)].state.alpha);
    const Color tint = graphic.tint.WithAlpha(alpha);
    if (!(tint == element.tint)) {
        element.tint = tint;
        layer.changed = true;
    }
}

// --- Hits ---

bool Stage::Tree::IsHit(const Element& element, Vec2 point) const {
    const Graphic& graphic = *element.graphic;
    // A masking graphic has up to three elements; only the Draw one takes hits.
    if (!element.live || element.what != Element::What::Draw || !graphic.takesPointers || !element.canvas->takesPointers) return false;
    // A cheap test first. Without a determinant there is no inverse to take below.
    if (!element.reach.Contains(point) || element.place.Determinant() == 0) return false;
    if (element.group >= 0 && !groups[std::size_t(element.group)].state.blocksPointers) return false;
    if (element.clip >= 0 && !clips[std::size_t(element.clip)].shape.Contains(point)) return false;
    const Vec2 local = element.place.Inverse().Apply(point);
    // `reach` is only the box around a turned rectangle, so its corners are ruled out here.
    if (!Shrunk(element.rect, element.hitPadding).Contains(local)) return false;
    // The point must lie on the shape of every mask up the chain, not just the nearest.
    for (int mask = element.mask; mask >= 0; mask = masks[std::size_t(mask)].above) {
        const Graphic& shape = *masks[std::size_t(mask)].graphic;
        const Vec2 inside = shape.GetNode().ToLocal(point);
        if (!shape.GetNode().LocalRect().Contains(inside) || !shape.CoversAt(inside)) return false;
    }
    return graphic.HitAt(local);
}

} // namespace Engine
