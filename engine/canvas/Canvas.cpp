/*
 * Places root canvases on the screen, sorts canvases for drawing and works out the scale of a unit
 * and what groups make of a node. A scaler's setters, and its switching on or off, lead to
 * FitToScreen, which asks ScaleFactor, and that asks the root's scaler for PixelsAUnit. Canvases,
 * groups, clips and masks tell Stage when they are switched on or off, and RebuildAll hands over
 * to Stage::Prepare.
 */
#include "engine/canvas/Canvas.h"

#include "engine/canvas/Stage.h"
#include "engine/core/Maths.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

#include <algorithm>

namespace Engine {

Canvas* Node::GetCanvas() const { return InParents<Canvas>(); }

// --- Canvases ---

Canvas* Canvas::Make(std::string name, int order, Node* parent) {
    Node* node = Node::CreateRect(std::move(name), parent);
    Canvas* canvas = node->Add<Canvas>();
    canvas->order = order;
    node->Add<CanvasScaler>();
    return canvas;
}

Canvas* Canvas::Root() const {
    Canvas* root = nullptr;
    for (const Node* node = &GetNode(); node; node = node->Parent())
        if (Canvas* found = node->Get<Canvas>()) root = found;
    return root;
}

bool Canvas::IsRoot() const { return Root() == this; }

float Canvas::ScaleFactor() const {
    const Canvas* root = Root();
    const CanvasScaler* scaler = root ? root->GetNode().Get<CanvasScaler>() : nullptr;
    // Only the root's scaler counts; one on a nested canvas changes nothing here. Without it, or
    // with it off, a unit is a pixel.
    return scaler && scaler->EnabledSelf() ? scaler->PixelsAUnit(Screen::Size()) : 1;
}

void Canvas::FitToScreen() {
    if (!IsRoot()) return;
    Node& node = GetNode();
    const Vec2 screen = Screen::Size();
    const float scale = ScaleFactor();
    node.SetAnchors({0, 0}, {0, 0});
    node.SetPivot({0.5f, 0.5f});
    node.SetSizeDelta(screen / scale);
    // The screen's, whatever stands above it.
    const Affine wanted{scale, 0, 0, scale, screen.x / 2, screen.y / 2};
    if (node.ToWorld() == wanted) return;
    const Node* parent = node.Parent();
    const Vec2 above = parent ? parent->WorldScale() : Vec2{1, 1};
    // World scale is the product down the tree, so what stands above is divided out: for a scale
    // of 2 under a parent of 4 the canvas takes 0.5. A zero above can't be divided out.
    node.SetLocalScale({above.x != 0 ? scale / above.x : scale, above.y != 0 ? scale / above.y : scale});
    node.SetAngle(0);
    node.SetPosition({wanted.tx, wanted.ty, node.Position().z});
}

void Canvas::Created() {
    GetNode().MakeRect();
    FitToScreen();
}

void Canvas::Enabled() {
    Stage::CanvasesChanged(GetNode());
    FitToScreen();
}

void Canvas::Disabled() { Stage::CanvasesChanged(GetNode()); }

void Canvas::SetMesh(Mesh* value, Material* material, Texture* texture) {
    mesh = value;
    meshMaterial = material;
    meshTexture = texture;
}

std::vector<Canvas*> Canvas::All() {
    std::vector<Canvas*> all = FindAll<Canvas>();
    const auto drawnAt = [](const Canvas* canvas) {
        while (!canvas->overrideOrder) {
            // Begins at the parent, as GetCanvas on the node itself would find the same canvas
            // again. A nested canvas with order 5 and no override below a root of order 2 counts
            // as 2.
            Canvas* above = canvas->GetNode().Parent() ? canvas->GetNode().Parent()->GetCanvas() : nullptr;
            if (!above) break;
            canvas = above;
        }
        return canvas->order;
    };
    std::stable_sort(all.begin(), all.end(), [&](const Canvas* a, const Canvas* b) {
        const int first = drawnAt(a), second = drawnAt(b);
        return first != second ? first < second : Stage::Earlier(a->GetNode(), b->GetNode());
    });
    return all;
}

void Canvas::RebuildAll() { Stage::Prepare(); }

// --- Scaling ---

void CanvasScaler::SetConstant(float value) {
    mode = Mode::ConstantPixelSize;
    factor = std::max(value, 0.01f);
    Enabled();
}

void CanvasScaler::SetWithScreen(Vec2 size, float value) {
    mode = Mode::WithScreen;
    match = Match::WidthOrHeight;
    reference = size;
    matchValue = Clamp01(value);
    Enabled();
}

void CanvasScaler::SetExpand(Vec2 size) {
    mode = Mode::WithScreen;
    match = Match::Expand;
    reference = size;
    Enabled();
}

void CanvasScaler::CopyFrom(const CanvasScaler& other) {
    mode = other.mode;
    match = other.match;
    reference = other.reference;
    matchValue = other.matchValue;
    factor = other.factor;
    Enabled();
}

float CanvasScaler::PixelsAUnit(Vec2 screen) const {
    if (mode == Mode::ConstantPixelSize) return factor;
    // At least one pixel and one unit, so that the scale stays above zero: FitToScreen divides by
    // it.
    const Vec2 share{std::max(screen.x, 1.f) / std::max(reference.x, 1.f), std::max(screen.y, 1.f) / std::max(reference.y, 1.f)};
    // The smaller share lets the whole reference fit: 2560 x 1080 pixels for 1920 x 1080 units
    // give 1.33 and 1, so the scale is 1 and the canvas 2560 units wide.
    if (match == Match::Expand) return std::min(share.x, share.y);
    if (matchValue <= 0) return share.x;
    if (matchValue >= 1) return share.y;
    return std::pow(share.x, 1 - matchValue) * std::pow(share.y, matchValue);  // half way between 2 and 1/2 is 1
}

void CanvasScaler::Enabled() {
    if (Canvas* canvas = GetNode().Get<Canvas>()) canvas->FitToScreen();
}

// --- Groups, clips, masks ---

CanvasGroup::State CanvasGroup::Within(const State& above) const {
    if (ignoresParents) return {alpha, interactable, blocksPointers};
    return {alpha * above.alpha, interactable && above.interactable, blocksPointers && above.blocksPointers};
}

CanvasGroup::State CanvasGroup::Above(const Node& node) {
    State state;
    for (const Node* at = &node; at; at = at->Parent()) {
        const CanvasGroup* group = at->Get<CanvasGroup>();
        if (!group || !group->EnabledSelf()) continue;
        // Alpha multiplies, 0.5 within 0.5 is 0.25, while one group that says no is enough for a
        // switch.
        state = {state.alpha * group->alpha, state.interactable && group->interactable, state.blocksPointers && group->blocksPointers};
        // Its own values still count; a disabled group was passed over before and stops nothing.
        if (group->ignoresParents) break;
    }
    return state;
}

bool ScreenToLocal(const Node& node, Vec2 screen, Vec2& local) {
    // A flattened transform has no inverse; local then keeps what it held, so callers must look at
    // the result first.
    if (node.ToWorld().Determinant() == 0) return false;
    local = node.ToLocal(screen);
    return true;
}

bool ContainsScreenPoint(const Node& node, Vec2 screen) {
    Vec2 local;
    return ScreenToLocal(node, screen, local) && node.LocalRect().Contains(local);
}

void CanvasGroup::Enabled() { Stage::Changed(GetNode()); }
void RectClip::Enabled() { Stage::Changed(GetNode()); }
void ShapeMask::Enabled() { Stage::Changed(GetNode()); }

} // namespace Engine
