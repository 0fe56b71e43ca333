/*
 * Keeps the tree of nodes and brings components into line with each change to it. A node stands in
 * its parent's children or, without a parent, in its scene's roots; Leave and Enter move it
 * between these lists. Moving or switching a node then ends in Lifecycle::MatchTree, which runs
 * the callbacks due. The end has two steps: Vanish takes a subtree out of the tree and marks it
 * without any callback, and TakenDown delivers the last ones.
 */
#include "engine/core/Node.h"

#include "engine/core/Lifecycle.h"
#include "engine/core/Rectangle.h"
#include "engine/core/Scene.h"

#include <algorithm>

namespace Engine {

void (*Node::childrenChanged)(Node& parent) = nullptr;

Node::Node(std::string name) { this->name = std::move(name); }
Node::~Node() = default;

Node* Node::Create(std::string name, Node* parent) {
    Node* node = new Node(std::move(name));
    node->Enter(parent, parent ? parent->scene : Scenes::Active());
    // Set directly, without MatchTree: a new node has no components that would need a callback.
    node->activeInTree = !parent || parent->activeInTree;
    if (parent && parent->DestroyCalled()) Destroy(node);
    return node;
}

Node* Node::CreateRect(std::string name, Node* parent) {
    Node* node = Create(std::move(name), parent);
    node->MakeRect();
    return node;
}

// --- The tree ---

std::vector<Node*>& Node::Siblings() const { return parent ? parent->children : scene->roots; }

void Node::Enter(Node* newParent, Scene* newScene) {
    // Parent and scene come first, because Siblings picks the list by them.
    parent = newParent;
    if (scene != newScene) SetScene(newScene);
    Siblings().push_back(this);
    TellChildrenChanged();
}

void Node::SetScene(Scene* newScene) {
    scene = newScene;
    for (Node* child : children) child->SetScene(newScene);
}

// parent stays set, so the old parent can still be told. Until Enter follows, the node points to a
// parent that no longer lists it.
void Node::Leave() {
    std::erase(Siblings(), this);
    TellChildrenChanged();
}

void Node::TellChildrenChanged() const {
    if (childrenChanged && parent && parent->rect) childrenChanged(*parent);
}

void Node::SetParent(Node* newParent, Keep keep) {
    if (newParent == parent || DestroyCalled()) return;
    if (newParent && newParent->IsUnder(this)) {
        Log::Error("{} can't stand below itself", name);
        return;
    }
    // Read before the move, while the old parent still determines the place in the world.
    const Vec3 position = keep == Keep::WorldPlace ? Position() : Vec3{};
    const float angle = keep == Keep::WorldPlace ? Angle() : 0;
    const Vec2 scale = keep == Keep::WorldPlace ? WorldScale() : Vec2{};
    Leave();
    Enter(newParent, newParent ? newParent->scene : scene);
    PlaceChanged();
    if (rect) AreaChanged();
    if (keep == Keep::WorldPlace) {
        // A world scale of 3 below a parent of scale 2 becomes a local 1.5. Below a scale of 0 no
        // value would fit, so it becomes 0.
        const Vec2 above = parent ? parent->WorldScale() : Vec2{1, 1};
        SetLocalScale({above.x != 0 ? scale.x / above.x : 0, above.y != 0 ? scale.y / above.y : 0});
        SetAngle(angle);
        SetPosition(position);
    }
    if (newParent && newParent->DestroyCalled()) Destroy(this);  // goes with it
    else Lifecycle::MatchTree(*this);
}

int Node::ChildCount() const { return int(children.size()); }

Node* Node::Child(int index) const { return index >= 0 && index < ChildCount() ? children[std::size_t(index)] : nullptr; }

// Goes down one name at a time. If two children are called "arm" and only the second has a "hand",
// "arm/hand" still finds it, since a failed branch moves on to the next namesake.
Node* Node::Find(std::string_view path) const {
    const std::size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (Node* child : children)
        if (child->name == first) {
            Node* found = slash == std::string_view::npos ? child : child->Find(path.substr(slash + 1));
            if (found) return found;
        }
    return nullptr;
}

int Node::SiblingIndex() const {
    const auto& siblings = Siblings();
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Node::SetSiblingIndex(int index) {
    auto& siblings = Siblings();
    const auto from = std::find(siblings.begin(), siblings.end(), this);
    if (from == siblings.end()) return;  // destroyed
    const auto to = siblings.begin() + std::clamp(index, 0, int(siblings.size()) - 1);
    if (from == to) return;
    // Only the stretch between both places turns: in a, b, c, d, moving a to 2 gives b, c, a, d,
    // and moving d to 1 gives a, d, b, c.
    if (from < to) std::rotate(from, from + 1, to + 1);
    else std::rotate(to, from, from + 1);
    TellChildrenChanged();
}

void Node::MoveToFront() { SetSiblingIndex(int(Siblings().size()) - 1); }
void Node::MoveToBack() { SetSiblingIndex(0); }

Node* Node::Root() {
    Node* node = this;
    while (node->parent) node = node->parent;
    return node;
}

// A node counts as under itself, so SetParent refuses that case too.
bool Node::IsUnder(const Node* ancestor) const {
    const Node* node = this;
    while (node && node != ancestor) node = node->parent;
    return node != nullptr;
}

void Node::DestroyChildren() {
    for (Node* child : std::vector(children)) Destroy(child);
}

void Node::MoveToScene(Scene& other) {
    SetParent(nullptr, Keep::WorldPlace);
    if (scene == &other) return;
    const bool waits = !scene->open;  // everything does until the scene is built
    Leave();
    Enter(nullptr, &other);
    // Match held its callbacks back while the old scene wasn't open, so they are made up for here.
    if (waits) Lifecycle::ComeToLife({this});
}

void Node::KeepOverLoads() { MoveToScene(Scenes::Kept()); }

// --- On or off ---

void Node::SetActive(bool active) {
    if (activeSelf == active) return;
    activeSelf = active;
    Lifecycle::MatchTree(*this);
    TellChildrenChanged();
}

void Component::SetEnabled(bool enabled) {
    if (enabledSelf == enabled) return;
    enabledSelf = enabled;
    Lifecycle::Match(*this);
}

std::string_view Component::TypeName() const { return type->name; }

Component* Node::AddComponent(const ComponentType& type) {
    Component* component = type.make ? type.make() : nullptr;
    if (!component) {
        Log::Error("{} can't be added: it is no complete component", type.name);
        return nullptr;
    }
    // Registered first, since Match needs the node and the type. On an active node of an open
    // scene Created has run when this returns, while Start waits for StartNew. On a destroyed node
    // neither comes.
    Lifecycle::Register(*component, *this, type);
    if (DestroyCalled()) Objects::MarkDestroyed(*component);
    else Lifecycle::Match(*component);
    return component;
}

// --- The end ---

namespace {

template <class Act> void ForSubtree(Node& node, const Act& act) {
    act(node);
    for (Node* child : node.Children()) ForSubtree(*child, act);
}

} // namespace

void Node::Vanish() {
    Leave();
    // Clearing live makes a walk that is under way skip these components from now on.
    ForSubtree(*this, [](Node& node) {
        Objects::MarkDestroyed(node);
        for (Component* component : node.components) {
            component->Vanish();
            Objects::MarkDestroyed(*component);
        }
    });
}

void Node::TakenDown() {
    // The whole subtree goes inactive before the first callback, so nothing that a callback
    // switches on can come to life here again.
    ForSubtree(*this, [](Node& node) {
        node.activeInTree = false;
        Objects::Show(node, true);
        for (Component* component : node.components) Objects::Show(*component, true);
    });
    std::vector<Component*> leaving;
    Lifecycle::Collect(*this, leaving);
    // Two passes: each component hears Disabled before the first one hears Destroyed. The separate
    // list keeps the walk steady if a callback adds components.
    for (Component* component : leaving) Lifecycle::SayDisabled(*component);
    for (Component* component : leaving) Lifecycle::SayDestroyed(*component);
    // Comes last, because the callbacks above still use the nodes and components.
    ForSubtree(*this, [](Node& node) {
        for (Component* component : node.components) Objects::LetGo(*component);
        Objects::LetGo(node);
    });
}

} // namespace Engine
