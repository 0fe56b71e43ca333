#pragma once

#include "Engine.h"

#include <span>
#include <string_view>

namespace Marrowvane {

// Makes the systems of the game's scene of which there is one each: effects, rules, ceremonies and windows, below one node. One
// that stands in the scene by hand is used instead.
struct EffectsBootstrap {
    static constexpr const char* RootName = "[Auto] Effects";

    struct System {
        std::string_view name;
        bool (*exists)() = nullptr;
        void (*add)(Node& node) = nullptr;
        void (*ensure)() = nullptr;  // one that sees to itself, on a node that survives scene loads
        bool (*wanted)() = nullptr;  // not in every game
    };
    // Found by its Instance where it has one, else by a search.
    template <class T> static System Of(bool (*wanted)() = nullptr) {
        return {TypeOf<T>().name,
                [] {
                    if constexpr (requires { T::Instance.Get(); }) return bool(T::Instance);
                    else return FindFirst<T>() != nullptr;
                },
                [](Node& node) { node.Add<T>(); }, nullptr, wanted};
    }

    static void Init();
    static void OnSceneLoaded(Scene* scene) { Ensure(scene); }
    static void Ensure(Scene* scene);
    static void Ensure(Scene* scene, std::span<const System> systems);
};

} // namespace Marrowvane
