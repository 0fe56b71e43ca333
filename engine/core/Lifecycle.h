#pragma once
// The engine's own side of nodes, components and routines: who is called when. The game never needs this header.

#include "engine/core/Log.h"
#include "engine/core/Node.h"

namespace Engine {

struct Lifecycle {
    // Objects.
    static void Doom(Object& object);
    static void TakeDown(Object& object);
    static void ForgetDead();  // all lists let go of components that are about to be freed

    // Components.
    static void Register(Component& component, Node& node, const ComponentType& type);
    // Runs the callbacks that a component is owed: created, enabled or disabled, by its switch and its place.
    static void Match(Component& component);
    // The same for a whole subtree after its place or its switch changed.
    static void MatchTree(Node& root);
    // All components of a scene that was just built, by execution order.
    static void Open(Scene& scene);
    static void ComeToLife(const std::vector<Node*>& roots);
    // Every component of the scene, then every node: disabled, then destroyed.
    static void Close(Scene& scene);

    // The steps of a frame.
    static void StartNew();
    static void PhysicsStep();
    static void Update();
    static void LateUpdate();

    // The last callbacks.
    static void SayDisabled(Component& component);
    static void SayDestroyed(Component& component);

    // A notice to all live components that hear it, by execution order.
    static void Tell(Hears what, void (*call)(Component& component));

    // Runs something of the game; an error is logged with its text and goes no further.
    template <class Call> static void Guard(Call&& call);

    // All components of a subtree, in tree order.
    static void Collect(Node& node, std::vector<Component*>& found);

private:
    static void SetActivity(Node& node, bool active);
    static void UpdateLists();
    template <class Call> static void ForAll(const std::vector<Component*>& list, Call call);
};

// Routines that are under way (Routine.cpp).
struct Routines {
    static void Resume();            // after the updates
    static void ResumeEndOfFrame();  // after all is drawn
    static void StopAll(Component& owner);
    static void Clear();
};

template <class Call> void Lifecycle::Guard(Call&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        Log::Exception(error);
    } catch (...) {
        Log::Error("unknown exception");
    }
}

} // namespace Engine
