/*
 * Keeps the layers of the root canvases in one drawing order and brings them up to date for each
 * picture. Changes in the tree just set marks; Refresh turns them into new trees and a new order,
 * and Prepare adds layout, meshes and batches around it. Hit tests walk that order from the front,
 * ForVisible from the back. The shared state sits in Everything(), where filling holds the lists
 * still while meshes are built.
 */
#include "engine/canvas/Stage.h"

#include "engine/canvas/Layout.h"
#include "engine/canvas/StageTree.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"

namespace Engine {

// Made once and not deleted, so nodes that go during shutdown can still reach it.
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
        // Comes after Prepare, so CanvasWork answers with the finished count up to here, and later
        // work falls into the next one.
        workBefore = std::exchange(workNow, {});
    });
    OnCoverWorld.Add(&Stage::CoverWorld);
    OnRepaint.Add(&Stage::Repaint);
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
    // The deeper node climbs to the depth of the other: at depths 5 and 3 it takes two steps. Then
    // both climb together until their parents match; two roots match at null and are told apart by
    // scene first.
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
        // Trees already moved out are null here, hence the first test. Those left in before die
        // with it, so the order that points into them is cleared at the end.
        const auto known = std::find_if(before.begin(), before.end(), [&](const auto& tree) { return tree && tree->canvas == canvas; });
        all.trees.push_back(known != before.end() ? std::move(*known) : std::make_unique<Tree>(canvas));
        if (known == before.end()) canvas->changed = true;
    }
    all.order.clear();
}

void Stage::Refresh() {
    All& all = Everything();
    if (all.filling) return;  // a graphic asks while its mesh is filled: the lists must stand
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
    // Insertion sort: about one comparison a layer when nothing moved. It runs even when the list
    // wasn't rebuilt.
    for (std::size_t i = 1; i < all.order.size(); ++i)
        for (std::size_t j = i; j > 0 && below(all.order[j], all.order[j - 1]); --j) std::swap(all.order[j], all.order[j - 1]);
}

void Stage::Prepare() {
    All& all = Everything();
    if (all.filling) return;
    // The steps depend on each other: new canvases must be in the list before they are fitted,
    // layout needs their size, and Refresh reads the places that layout made. Meshes come last,
    // with filling set, so a graphic that asks for Refresh or Prepare meanwhile gets an early
    // return.
    if (all.rootsChanged) Refresh();
    for (auto& tree : all.trees) tree->canvas->FitToScreen();
    Layout::RunMarked();
    Refresh();
    all.filling = true;
    for (auto& tree : all.trees) {
        tree->BuildMeshes();
        for (auto& layer : tree->layers)
            if (layer->OutOfDate()) tree->Compose(*layer);
    }
    all.filling = false;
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

void Stage::ForVisible(const std::function<void(const Sight& sight)>& call) {
    Refresh();
    const Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};
    for (const All::Place& place : Everything().order)
        for (const Element& element : place.layer->elements) {
            if (element.what != Element::What::Draw || !place.tree->Visible(element) || element.graphic->mesh.indices.empty()) continue;
            const Rect whole = BoundsOf(element.place, element.graphic->meshBounds);
            // A graphic 200 wide that hangs 50 over the screen's left edge gives a seen 150 wide
            // and a whole of 200.
            Rect seen = Common(screen, whole);
            if (element.clip >= 0) seen = Common(seen, place.tree->clips[std::size_t(element.clip)].bounds);
            if (seen.width > 0 && seen.height > 0 && element.tint.a > 0.01f) call({*element.graphic, seen, whole, element.tint.a});
        }
}

} // namespace Engine
