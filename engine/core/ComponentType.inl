#pragma once
// How the engine learns about a component class at compile time.

#include "engine/core/Clone.h"

namespace Engine {
namespace Detail {

int NextTypeIndex();

template <class T> constexpr std::string_view PlainTypeName() {
    std::string_view text = __PRETTY_FUNCTION__;
    auto from = text.find("T = ") + 4;
    text = text.substr(from, text.find_first_of(";]", from) - from);
    auto colons = text.rfind("::");
    return colons == std::string_view::npos ? text : text.substr(colons + 2);
}

// The class that declares a callback, found by the callback's exact form: other methods may share its name.
template <class T> std::type_identity<T> Declares(void (T::*)());
template <class T> std::type_identity<T> Declares(void (T::*)(bool));
template <class T> std::type_identity<T> Declares(void (T::*)(PointerEvent&));

template <class T> constexpr std::uint32_t HeardBy() {
    std::uint32_t bits = 0;
#define ENGINE_HEARS(method)                                                                          \
    if constexpr (requires { Declares(&T::method); })                                                 \
        if constexpr (!std::is_same_v<decltype(Declares(&T::method)), std::type_identity<Component>>) \
            bits |= std::uint32_t(Hears::method);
    ENGINE_HEARS(Update) ENGINE_HEARS(LateUpdate) ENGINE_HEARS(PhysicsStep) ENGINE_HEARS(Start)
    ENGINE_HEARS(Paused) ENGINE_HEARS(Focused) ENGINE_HEARS(Quitting) ENGINE_HEARS(RectChanged)
    ENGINE_HEARS(PointerEnter) ENGINE_HEARS(PointerExit) ENGINE_HEARS(PointerDown) ENGINE_HEARS(PointerUp)
    ENGINE_HEARS(PointerClick) ENGINE_HEARS(PossibleDrag) ENGINE_HEARS(BeginDrag) ENGINE_HEARS(Drag)
    ENGINE_HEARS(EndDrag) ENGINE_HEARS(Scroll)
#undef ENGINE_HEARS
    return bits;
}

template <class T> constexpr void RequirePublicCallbacks() {
    static_assert(requires(T& t) { t.Update(); t.LateUpdate(); t.PhysicsStep(); t.Start(); },
                  "a component's callbacks are public, or nobody would call them");
    static_assert(requires(T& t, PointerEvent& e) { t.PointerEnter(e); t.PointerExit(e); t.PointerDown(e); t.PointerUp(e); t.PointerClick(e); },
                  "a component's callbacks are public, or nobody would call them");
}

template <class T> Component* Make() {
    if constexpr (std::is_abstract_v<T>) return nullptr;
    else return new T();
}

template <class T> bool Fits(const Component& component) { return dynamic_cast<const T*>(&component) != nullptr; }

template <class T> auto CopierOf() -> void (*)(Component&, Component&) {
    if constexpr (HasFields<T>) return [](Component& from, Component& to) { CopyFields(static_cast<T&>(from), static_cast<T&>(to)); };
    else return nullptr;
}

} // namespace Detail

template <class T> const ComponentType& TypeOf() {
    static_assert(std::is_base_of_v<Component, T>);
    Detail::RequirePublicCallbacks<T>();
    static const ComponentType type{Detail::PlainTypeName<T>(), T::ExecutionOrder, Detail::HeardBy<T>(), &Detail::Make<T>,
                                    Detail::CopierOf<T>(), &Detail::Fits<T>, Detail::NextTypeIndex(), {}};
    return type;
}

template <class T> bool Component::Is() const { return type == &TypeOf<T>() || (!std::is_final_v<T> && IsA(TypeOf<T>())); }

} // namespace Engine
