// Where nodes stand: places in the world, and rectangles on a canvas.

#include "engine/core/Lifecycle.h"
#include "engine/core/Maths.h"
#include "engine/core/Rectangle.h"

#include <cmath>

namespace Engine {
namespace {

float Signed(float degrees) { return DeltaAngle(0, degrees); }
// Zero counts as positive, so that a product of signs is never zero.
float Sign(float v) { return v < 0 ? -1.f : 1.f; }

} // namespace

// --- Places ---

void Node::PlaceChanged() {
    // A valid node can't stand below an outdated one, since FindPlace makes the parent valid too.
    if (!toWorldValid) return;
    toWorldValid = false;
    for (Node* child : children) child->PlaceChanged();
}

Vec3 Node::LocalPosition() const {
    if (rect) RefreshRect();
    return localPosition;
}

void Node::SetLocalPosition(Vec3 position) {
    if (LocalPosition() == position) return;
    // The comparison above has refreshed the origin. With the origin at (100, 50), the position
    // (130, 40) is stored as anchored (30, -10).
    if (rect) rect->anchored = position.XY() - rect->origin;
    localPosition = position;
    PlaceChanged();
}

void Node::SetLocalAngle(float degrees) {
    degrees = Signed(degrees);
    if (localAngle == degrees) return;
    localAngle = degrees;
    PlaceChanged();
}

void Node::SetLocalScale(Vec2 scale) {
    if (localScale == scale) return;
    localScale = scale;
    PlaceChanged();
}

void Node::FindPlace() const {
    // Has to come first: until then the local position of a rectangle may be an old one.
    if (rect) RefreshRect();
    toWorld = Affine::Place(localPosition.XY(), localAngle, localScale);
    toWorldValid = true;
    if (parent) FindPlaceBelowParent();
}

// Apart from it, since the compiler would mix both cases: that costs a sprite without a parent a tenth of its time.
[[gnu::noinline]] void Node::FindPlaceBelowParent() const { toWorld = parent->ToWorld() * toWorld; }

Vec3 Node::Position() const {
    const Affine& place = ToWorld();
    return {place.tx, place.ty, Depth()};
}

void Node::SetPosition(Vec3 position) {
    if (!parent) return SetLocalPosition(position);
    // Depths are only added up, without turning or scaling: for 3 under a parent at 5, the local z
    // becomes -2.
    SetLocalPosition({parent->ToLocal(position.XY()), position.z - parent->Position().z});
}

// A mirrored ancestor turns the other way round.
float Node::Angle() const {
    if (!parent) return localAngle;
    // A local 20 under a parent at 30 gives 50, or 10 if the parent is mirrored.
    return Signed(parent->Angle() + localAngle * Sign(parent->ToWorld().Determinant()));
}

void Node::SetAngle(float degrees) {
    // The same sign undoes what Angle does: 10 under a mirrored parent at 30 gives (10 - 30) * -1
    // = 20.
    SetLocalAngle(parent ? (degrees - parent->Angle()) * Sign(parent->ToWorld().Determinant()) : degrees);
}

Vec2 Node::WorldScale() const {
    Vec2 sign{1, 1};
    // The lengths taken below lose the signs, so these are gathered from the whole chain: -2 under
    // 3 gives -6.
    for (const Node* node = this; node; node = node->parent) sign = sign * Vec2{Sign(node->localScale.x), Sign(node->localScale.y)};
    const Affine& place = ToWorld();
    return sign * Vec2{Vec2{place.a, place.b}.Length(), Vec2{place.c, place.d}.Length()};
}

// --- Rectangles ---

namespace {

// Nodes whose rectangle may have another size than their components know.
std::vector<Ref<Node>>& ToTell() {
    // Weak references, since a node may be destroyed before its turn comes.
    static auto& nodes = *new std::vector<Ref<Node>>;
    return nodes;
}

} // namespace

void Node::MakeRect() {
    if (rect) return;
    rect = std::make_unique<RectData>();
    rect->anchored = localPosition.XY();
    rect->valid = true;  // so that the children are marked
    AreaChanged();
}

void Node::AreaChanged() {
    // The flag keeps a node from being listed twice while it waits.
    if (!rect->toTell) {
        rect->toTell = true;
        ToTell().push_back(this);
    }
    // An outdated rectangle has already passed the mark on. None below it can be valid again
    // without refreshing this one first.
    if (!rect->valid) return;
    rect->valid = false;
    PlaceChanged();
    for (Node* child : children)
        if (child->rect) child->AreaChanged();
}

void Node::RefreshRect() const {
    if (rect->valid) return;
    const Rect area = parent && parent->rect ? parent->LocalRect() : Rect{};
    const Vec2 spread = rect->anchorMax - rect->anchorMin;
    // Along one axis: a parent from -100 to 100, anchors 0.25 and 0.75, size delta 10 and pivot
    // 0.5 give the size 0.5 * 200 + 10 = 110 and the origin -100 + 200 * 0.5 = 0.
    rect->size = spread * area.Size() + rect->sizeDelta;
    rect->origin = area.Min() + area.Size() * (rect->anchorMin + spread * rect->pivot);
    const Vec2 position = rect->origin + rect->anchored;
    localPosition = {position, localPosition.z};
    rect->valid = true;
}

void Node::TellRectChanges() {
    auto& nodes = ToTell();
    // The list grows when a component answers with a new size. Two that never agree go on in the next frame.
    const std::size_t most = nodes.size() * 10 + 1000;
    std::size_t told = 0;
    while (told < nodes.size() && told < most) {
        Node* node = nodes[told++];
        if (!node) continue;
        // Cleared before the callbacks, so that a change made by one of them lists the node again.
        node->rect->toTell = false;
        const Vec2 size = node->Size();
        // A rectangle that only moved, or is back at its old size, tells nobody.
        if (size == node->rect->toldSize) continue;
        node->rect->toldSize = size;
        // Counted by index, because a callback may add components and move the list.
        for (std::size_t c = 0; c < node->components.size(); ++c) {
            Component& component = *node->components[c];
            if (component.live && component.Type().Handles(Hears::RectChanged)) Lifecycle::Guard([&] { component.RectChanged(); });
        }
    }
    // Whatever lies beyond the limit stays listed for the next call.
    nodes.erase(nodes.begin(), nodes.begin() + std::ptrdiff_t(told));
}

Vec2 Node::AnchorMin() const { return rect ? rect->anchorMin : Vec2{}; }
Vec2 Node::AnchorMax() const { return rect ? rect->anchorMax : Vec2{}; }
Vec2 Node::Pivot() const { return rect ? rect->pivot : Vec2{}; }
Vec2 Node::AnchoredPosition() const { return rect ? rect->anchored : localPosition.XY(); }
Vec2 Node::SizeDelta() const { return rect ? rect->sizeDelta : Vec2{}; }
// Anchored at 10 with size delta 40 and pivot 0.5, the offsets are -10 and 30.
Vec2 Node::OffsetMin() const { return AnchoredPosition() - SizeDelta() * Pivot(); }
Vec2 Node::OffsetMax() const { return AnchoredPosition() + SizeDelta() * (Vec2{1, 1} - Pivot()); }

void Node::SetArea(Vec2 RectData::*part, Vec2 value) {
    MakeRect();
    if (rect.get()->*part == value) return;
    rect.get()->*part = value;
    AreaChanged();
}

void Node::SetPivot(Vec2 pivot) { SetArea(&RectData::pivot, pivot); }
void Node::SetSizeDelta(Vec2 size) { SetArea(&RectData::sizeDelta, size); }
void Node::SetAnchors(Vec2 min, Vec2 max) {
    SetArea(&RectData::anchorMin, min);
    SetArea(&RectData::anchorMax, max);
}

void Node::SetAnchoredPosition(Vec2 position) {
    MakeRect();
    if (rect->anchored == position) return;
    rect->anchored = position;
    // An outdated one gets its position from the next RefreshRect. Otherwise the size is
    // unchanged, so only the place is marked and no size change is listed.
    if (!rect->valid) return;
    localPosition = {rect->origin + position, localPosition.z};
    PlaceChanged();
}

void Node::SetOffsetMin(Vec2 offset) {
    // Moves the lower left corner and leaves the upper right one. By 10 with pivot 0.25, the size
    // shrinks by 10 and the pivot moves by 7.5, so OffsetMax stays: 7.5 - 10 * 0.75 = 0.
    const Vec2 by = offset - OffsetMin();
    SetSizeDelta(SizeDelta() - by);
    SetAnchoredPosition(AnchoredPosition() + by * (Vec2{1, 1} - Pivot()));
}

void Node::SetOffsetMax(Vec2 offset) {
    const Vec2 by = offset - OffsetMax();
    SetSizeDelta(SizeDelta() + by);
    SetAnchoredPosition(AnchoredPosition() + by * Pivot());
}

void Node::Stretch(float left, float bottom, float right, float top) {
    SetAnchors({0, 0}, {1, 1});
    SetSizeDelta({-left - right, -bottom - top});
    // Margins of 10 left and 30 right with pivot 0.5 give size delta -40 and position -10, hence
    // the offsets 10 and -30.
    SetAnchoredPosition(Vec2{left, bottom} * (Vec2{1, 1} - Pivot()) - Vec2{right, top} * Pivot());
}

void Node::SetSize(Axis axis, float size) {
    MakeRect();
    // The part of the size that comes from the anchors: if that is 100, a wanted size of 130 needs
    // a delta of 30.
    const Vec2 fromAnchors = Size() - rect->sizeDelta;
    Vec2 delta = rect->sizeDelta;
    if (axis == Axis::Horizontal) delta.x = size - fromAnchors.x;
    else delta.y = size - fromAnchors.y;
    SetSizeDelta(delta);
}

Rect Node::LocalRect() const {
    if (!rect) return {};
    RefreshRect();
    // The pivot lies at zero: a width of 100 with pivot 0.25 reaches from -25 to 75.
    return {-rect->size.x * rect->pivot.x, -rect->size.y * rect->pivot.y, rect->size.x, rect->size.y};
}

std::array<Vec2, 4> Node::WorldCorners() const {
    const Rect r = LocalRect();
    const Affine& place = ToWorld();
    return {place.Apply(r.Min()), place.Apply({r.Left(), r.Top()}), place.Apply(r.Max()), place.Apply({r.Right(), r.Bottom()})};
}

Rect Node::WorldRect() const {
    const auto corners = WorldCorners();
    // Starts from a corner, since starting from zero would pull the origin into the rectangle.
    Vec2 low = corners[0], high = corners[0];
    for (Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

} // namespace Engine
