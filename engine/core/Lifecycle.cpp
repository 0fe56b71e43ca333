/*
 * Decides which component gets which callback, and in what order. A registry keeps components by
 * class, beside three call lists sorted by execution order. Match compares a component's state
 * with what it should be, runs the callbacks due and notes the change in toStart, joining or
 * leaving. StartNew passes toStart on to joining, and UpdateLists works joining and leaving into
 * the call lists before each walk. Taking down runs SayDisabled and SayDestroyed, and ForgetDead
 * must follow before the memory is freed.
 */
#include "engine/core/Lifecycle.h"

#include "engine/core/Scene.h"

#include <algorithm>

namespace Engine {
namespace {

// By execution order, equal orders as they were created.
bool Earlier(const Component* a, const Component* b) {
    return a->Type().order != b->Type().order ? a->Type().order < b->Type().order : a->Number() < b->Number();
}

// The components that one callback goes to in every frame, in their order.
struct CallList {
    Hears what;
    std::vector<Component*> members{};

    // Newcomers, sorted, take their places among the others: from the back, whoever comes later is put down first.
    void Add(const std::vector<Component*>& newcomers) {
        const auto hears = [&](const Component* component) { return component->Type().Handles(what); };
        // The list grows once to its final size and is merged in place. Orders 1, 3 with newcomers
        // 2, 4 get four slots: 4 goes into the last, 3 moves up to the third, 2 takes the second
        // and 1 stays.
        std::size_t old = members.size(), place = old + std::size_t(std::count_if(newcomers.begin(), newcomers.end(), hears));
        members.resize(place);
        for (std::size_t i = newcomers.size(); i-- > 0;) {
            if (!hears(newcomers[i])) continue;
            while (old && Earlier(newcomers[i], members[old - 1])) members[--place] = members[--old];
            members[--place] = newcomers[i];
        }
    }
};

// All components of exactly one class, in the order of creation.
struct Family {
    const ComponentType* type = nullptr;
    std::vector<Component*> members;
    bool hasDead = false;
    // The families of this class and of those derived from it; outdated when another family got its first member.
    std::vector<int> kinds;
    // Compared with Registry::populated, which is never -1, so the first lookup builds kinds.
    int kindsKnown = -1;
};

struct Registry {
    std::vector<Family> families;  // by the type's index
    int populated = 0;             // counts up whenever a family gets its first member
    std::int64_t lastNumber = 0;

    CallList physics{Hears::PhysicsStep}, update{Hears::Update}, lateUpdate{Hears::LateUpdate};
    CallList* const lists[3] = {&physics, &update, &lateUpdate};
    // Both may hold a component twice, if it was switched off and on meanwhile, or one that is no
    // longer live. StartNew and UpdateLists sort that out.
    std::vector<Component*> toStart, joining;
    bool leaving = false;  // some members of the lists are no longer live

    std::vector<Component*> touched;  // room for the work of MatchTree, shared by nested calls
};
Registry& All() {
    static Registry& registry = *new Registry;
    return registry;
}

// The reference holds only until a call for a type with a higher index makes the vector grow.
Family& FamilyOf(const ComponentType& type) {
    auto& families = All().families;
    if (families.size() <= std::size_t(type.index)) families.resize(std::size_t(type.index) + 1);
    Family& family = families[std::size_t(type.index)];
    family.type = &type;
    return family;
}

// `fits` needs an actual object, so the front member speaks for its family and empty families are
// left out. Hence the rebuild whenever populated has risen. A family that empties later stays in
// kinds and yields nothing.
const std::vector<int>& KindsOf(const ComponentType& wanted) {
    Registry& all = All();
    Family& family = FamilyOf(wanted);
    if (family.kindsKnown != all.populated) {
        family.kindsKnown = all.populated;
        family.kinds.clear();
        for (std::size_t i = 0; i < all.families.size(); ++i)
            if (!all.families[i].members.empty() && wanted.fits(*all.families[i].members.front())) family.kinds.push_back(int(i));
    }
    return family.kinds;
}

} // namespace

int Detail::NextTypeIndex() {
    static int next = 0;
    return next++;
}

// Kept per class in kinship, so `fits` is asked once: 0 is unknown, 1 yes, -1 no.
bool Component::IsA(const ComponentType& wanted) const {
    auto& kinship = type->kinship;
    if (kinship.size() <= std::size_t(wanted.index)) kinship.resize(std::size_t(wanted.index) + 1);
    signed char& known = kinship[std::size_t(wanted.index)];
    if (!known) known = wanted.fits(*this) ? 1 : -1;
    return known > 0;
}

// --- Who comes when ---

void Lifecycle::Register(Component& component, Node& node, const ComponentType& type) {
    Registry& all = All();
    component.node = &node;
    component.type = &type;
    component.number = ++all.lastNumber;
    node.components.push_back(&component);
    Family& family = FamilyOf(type);
    if (family.members.empty()) ++all.populated;
    family.members.push_back(&component);
}

void Lifecycle::Match(Component& c) {
    const auto mayRun = [&] { return !c.destroyed && c.node->activeInTree && c.node->scene->open; };
    if (!c.created && mayRun()) {
        c.created = true;
        Guard([&] { c.Created(); });
    }
    // Asked anew, since Created may have switched the component or its node off.
    const bool live = c.enabledSelf && mayRun();
    if (live == c.live) return;
    // Set before the callbacks: if Enabled switches its own component off, the nested Match must
    // find live true to run Disabled.
    c.live = live;
    if (live) {
        c.owesDisabled = true;
        if (!c.started) All().toStart.push_back(&c);
        else if (!c.listed) All().joining.push_back(&c);
        Guard([&] { c.Enabled(); });
    } else {
        All().leaving = true;
        if (std::exchange(c.owesDisabled, false)) Guard([&] { c.Disabled(); });
    }
}

// Children that are off themselves are skipped with all below them, as they stay inactive either
// way. No callback runs here, so the whole subtree has its flags before the first one.
void Lifecycle::SetActivity(Node& node, bool active) {
    node.activeInTree = active;
    for (Component* component : node.components) All().touched.push_back(component);
    for (Node* child : node.children)
        if (child->activeSelf) SetActivity(*child, active);
}

void Lifecycle::MatchTree(Node& root) {
    const bool active = root.activeSelf && (!root.parent || root.parent->activeInTree);
    if (root.activeInTree == active) return;
    auto& touched = All().touched;
    // touched works as a stack. A callback that switches another subtree appends behind our part
    // and cuts its own off again. The loop goes by index because the vector may be reallocated
    // meanwhile.
    const std::size_t from = touched.size();
    SetActivity(root, active);
    const std::size_t to = touched.size();
    for (std::size_t i = from; i < to; ++i) {
        Component& component = *touched[i];
        Match(component);
        // Routines end when the node becomes inactive; switching off just the component doesn't
        // stop them.
        if (component.hasRoutines && !component.node->activeInTree) Routines::StopAll(component);
    }
    touched.resize(from);
}

void Lifecycle::Collect(Node& node, std::vector<Component*>& found) {
    found.insert(found.end(), node.components.begin(), node.components.end());
    for (Node* child : node.children) Collect(*child, found);
}

void Lifecycle::ComeToLife(const std::vector<Node*>& roots) {
    std::vector<Component*> components;
    for (Node* root : roots) Collect(*root, components);
    // Sorted over all roots together, so execution order holds across the scene and not tree by
    // tree.
    std::sort(components.begin(), components.end(), Earlier);
    for (Component* component : components) Match(*component);
}

void Lifecycle::Open(Scene& scene) {
    scene.open = true;
    ComeToLife(scene.roots);
}

void Lifecycle::Close(Scene& scene) {
    scene.loaded = false;
    // Over a copy, as a callback may change the roots. All are switched off before the destroying
    // begins.
    for (Node* root : std::vector(scene.roots)) root->SetActive(false);
    scene.open = false;  // what the last callbacks add never comes to life
    while (!scene.roots.empty()) DestroyNow(scene.roots.front());
}

// --- The steps of a frame ---

// The lists take in who was started or enabled again and drop who isn't live any more. Never while one is walked.
void Lifecycle::UpdateLists() {
    Registry& all = All();
    // listed follows live here, so a component switched off and on since the last time keeps its
    // place.
    if (std::exchange(all.leaving, false))
        for (CallList* list : all.lists) std::erase_if(list->members, [](Component* c) { return !(c->listed = c->live); });
    // The exchange also drops doubles: the first entry sets listed, the second finds it set.
    std::erase_if(all.joining, [](Component* c) { return !c->live || std::exchange(c->listed, true); });
    if (all.joining.empty()) return;
    std::sort(all.joining.begin(), all.joining.end(), Earlier);
    for (CallList* list : all.lists) list->Add(all.joining);
    all.joining.clear();
}

// One try block around many calls: after an error the walk goes on behind the component that threw.
template <class Call> void Lifecycle::ForAll(const std::vector<Component*>& list, Call call) {
    // Both loops share i. If the third of five calls throws, Guard logs it with i at 2, the outer
    // loop steps to 3 and a new try block takes the last two. live is asked right before each
    // call, since an earlier one may have cleared it.
    for (std::size_t i = 0; i < list.size(); ++i)
        Guard([&] {
            for (; i < list.size(); ++i)
                if (list[i]->live) call(*list[i]);
        });
}

void Lifecycle::StartNew() {
    Registry& all = All();
    while (!all.toStart.empty()) {  // a start may bring in more components
        std::vector<Component*> starting = std::exchange(all.toStart, {});
        std::sort(starting.begin(), starting.end(), Earlier);
        ForAll(starting, [&](Component& component) {
            if (std::exchange(component.started, true)) return;
            // Noted before Start, so a component whose Start throws still gets its updates.
            all.joining.push_back(&component);
            component.Start();
        });
    }
}

void Lifecycle::PhysicsStep() {
    UpdateLists();
    ForAll(All().physics.members, [](Component& component) { component.PhysicsStep(); });
}
void Lifecycle::Update() {
    UpdateLists();
    ForAll(All().update.members, [](Component& component) { component.Update(); });
}
void Lifecycle::LateUpdate() {
    UpdateLists();
    ForAll(All().lateUpdate.members, [](Component& component) { component.LateUpdate(); });
}

// Collected from the families and not from the call lists, so a live component hears it even
// before its Start.
void Lifecycle::Tell(Hears what, void (*call)(Component& component)) {
    std::vector<Component*> hearing;
    for (const Family& family : All().families)
        if (family.type && family.type->Handles(what)) hearing.insert(hearing.end(), family.members.begin(), family.members.end());
    std::sort(hearing.begin(), hearing.end(), Earlier);
    ForAll(hearing, call);
}

// --- The end ---

void Component::Vanish() { live = false; }

void Component::TakenDown() {
    Objects::Show(*this, true);
    Lifecycle::SayDisabled(*this);
    Lifecycle::SayDestroyed(*this);
    std::erase(node->components, this);
}

void Lifecycle::SayDisabled(Component& component) {
    component.live = false;
    All().leaving = true;
    // Vanish clears live but leaves this debt, so Disabled still comes, and only once.
    if (std::exchange(component.owesDisabled, false)) Guard([&] { component.Disabled(); });
    if (component.hasRoutines) Routines::StopAll(component);
}

void Lifecycle::SayDestroyed(Component& component) {
    if (std::exchange(component.created, false)) Guard([&] { component.Destroyed(); });
    FamilyOf(*component.type).hasDead = true;
}

void Lifecycle::ForgetDead() {
    Registry& all = All();
    const auto dead = [](const Component* component) { return component->takenDown; };
    for (Family& family : all.families)
        if (std::exchange(family.hasDead, false)) std::erase_if(family.members, dead);
    std::erase_if(all.toStart, dead);
    std::erase_if(all.joining, dead);
    // SayDisabled cleared live and set leaving, so this takes the dead out of the call lists. It
    // must not happen while one of them is walked.
    if (all.leaving) UpdateLists();
}

// --- Looking for components ---

Component* Detail::FindFirst(const ComponentType& type, bool inactive) {
    // Finds the oldest match. Members stand by rising number, so a family is done at its first hit
    // or once its numbers pass the best so far: with 5 in hand, a family of 3 (inactive) and 7
    // ends at 7.
    Component* first = nullptr;
    for (int kind : KindsOf(type))
        for (Component* component : All().families[std::size_t(kind)].members) {
            if (first && first->Number() < component->Number()) break;
            if (component->Gone() || !(inactive || component->GetNode().Active())) continue;
            first = component;
            break;
        }
    return first;
}

void Detail::FindAll(const ComponentType& type, bool inactive, std::vector<Component*>& found) {
    const auto& kinds = KindsOf(type);
    for (int kind : kinds)
        for (Component* component : All().families[std::size_t(kind)].members)
            if (!component->Gone() && (inactive || component->GetNode().Active())) found.push_back(component);
    // A single family is already in creation order. The sort also takes in whatever the caller had
    // in found.
    if (kinds.size() > 1) std::sort(found.begin(), found.end(), [](Component* a, Component* b) { return a->Number() < b->Number(); });
}

} // namespace Engine
