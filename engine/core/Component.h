#pragma once
// What gives a node its behaviour.

#include "engine/core/Object.h"
#include "engine/core/Routine.h"

#include <string_view>
#include <type_traits>
#include <vector>

namespace Engine {

class Node;
class Scene;
struct PointerEvent;
struct ComponentType;

// One behaviour of a node. Override what you need, in the public part; only what is overridden is ever called.
// A derived class may set its place in every frame: static constexpr int ExecutionOrder = -100;
// A class whose nodes are cloned lists its authored fields: void Fields(auto& f) { f("speed", speed); }
class Component : public Object {
public:
    static constexpr int ExecutionOrder = 0;

    // The life of a component, in this order.
    virtual void Created() {}    // inside the call that adds it, once its node is active
    virtual void Enabled() {}    // at every activation
    virtual void Start() {}      // once, before its first update
    virtual void PhysicsStep() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void Disabled() {}   // once for each deactivation, whatever caused it
    virtual void Destroyed() {}  // only if it was created

    // Notices.
    virtual void Paused(bool paused) { (void)paused; }
    virtual void Focused(bool focused) { (void)focused; }
    virtual void Quitting() {}
    virtual void RectChanged() {}  // the node's own rectangle changed its size

    // Pointer events of the canvas. A node handles an event when one of its components overrides it.
    virtual void PointerEnter(PointerEvent& event) { (void)event; }
    virtual void PointerExit(PointerEvent& event) { (void)event; }
    virtual void PointerDown(PointerEvent& event) { (void)event; }
    virtual void PointerUp(PointerEvent& event) { (void)event; }
    virtual void PointerClick(PointerEvent& event) { (void)event; }
    virtual void PossibleDrag(PointerEvent& event) { (void)event; }
    virtual void BeginDrag(PointerEvent& event) { (void)event; }
    virtual void Drag(PointerEvent& event) { (void)event; }
    virtual void EndDrag(PointerEvent& event) { (void)event; }
    virtual void Scroll(PointerEvent& event) { (void)event; }

    Node& GetNode() const { return *node; }
    Node* operator->() const { return node; }
    std::string_view TypeName() const;
    const ComponentType& Type() const { return *type; }
    template <class T> bool Is() const;  // of this class or one derived from it

    std::int64_t Number() const { return number; }  // counts up in the order of creation

    void SetEnabled(bool enabled);
    bool EnabledSelf() const { return enabledSelf; }
    // Switched on, and its node active in the scene.
    bool ActiveAndEnabled() const { return live; }

    // A routine of this component; it ends with it, or when its node is deactivated (Routine.cpp).
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(RoutineHandle handle);
    void StopAllRoutines();

    // Shorthands for the node's.
    template <class T> T* Get() const;

protected:
    Component() = default;
    void Vanish() final;
    void TakenDown() final;  // a component's own end is in Destroyed

private:
    friend class Node;
    friend struct Lifecycle;
    friend struct Routines;
    bool IsA(const ComponentType& wanted) const;

    Node* node = nullptr;
    const ComponentType* type = nullptr;
    std::int64_t number = 0;
    bool enabledSelf = true, live = false, created = false, started = false;
    bool owesDisabled = false;  // has heard that it is enabled, and not yet the opposite
    bool listed = false;        // stands in the lists of what is called in every frame
    bool hasRoutines = false;
};

// Which callbacks a class overrides.
enum class Hears : std::uint32_t {
    Update = 1, LateUpdate = 2, PhysicsStep = 4, Start = 8, Paused = 16, Focused = 32, Quitting = 64, RectChanged = 128,
    PointerEnter = 1 << 8, PointerExit = 1 << 9, PointerDown = 1 << 10, PointerUp = 1 << 11, PointerClick = 1 << 12,
    PossibleDrag = 1 << 13, BeginDrag = 1 << 14, Drag = 1 << 15, EndDrag = 1 << 16, Scroll = 1 << 17,
};

// What the engine knows of a component class; one for each class.
struct ComponentType {
    std::string_view name;  // without namespaces
    int order;
    std::uint32_t hears;
    Component* (*make)();                                // none for abstract classes
    void (*copyFields)(Component& from, Component& to);  // none without authored fields
    bool (*fits)(const Component& component);            // is the component of this class or a derived one?
    int index;  // counts up as classes are first used
    mutable std::vector<signed char> kinship;  // by another class's index: 1 derived from it, −1 not, 0 not known yet

    bool Handles(Hears what) const { return hears & std::uint32_t(what); }
};

template <class T> const ComponentType& TypeOf();

} // namespace Engine

#include "engine/core/ComponentType.inl"
