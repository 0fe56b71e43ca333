#pragma once
// How the engine learns about a component class at compile time.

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

template <class T> constexpr std::uint32_t HeardBy() {
    std::uint32_t bits = 0;
#define ENGINE_HEARS(method) \
    if constexpr (!std::is_same_v<decltype(&T::method), decltype(&Component::method)>) bits |= std::uint32_t(Hears::method);
    ENGINE_HEARS(Update) ENGINE_HEARS(LateUpdate) ENGINE_HEARS(PhysicsStep) ENGINE_HEARS(Start)
    ENGINE_HEARS(Paused) ENGINE_HEARS(Focused) ENGINE_HEARS(Quitting) ENGINE_HEARS(RectChanged)
    ENGINE_HEARS(PointerEnter) ENGINE_HEARS(PointerExit) ENGINE_HEARS(PointerDown) ENGINE_HEARS(PointerUp)
    ENGINE_HEARS(PointerClick) ENGINE_HEARS(PossibleDrag) ENGINE_HEARS(BeginDrag) ENGINE_HEARS(Drag)
    ENGINE_HEARS(EndDrag) ENGINE_HEARS(Scroll)
#undef ENGINE_HEARS
    return bits;
}

template <class T> Component* Make() {
    if constexpr (std::is_abstract_v<T>) return nullptr;
    else return new T();
}

// Collects the places of the authored fields of one object, in order.
struct FieldPlaces;

} // namespace Detail

template <class T> const ComponentType& TypeOf() {
    static_assert(std::is_base_of_v<Component, T>);
    static const ComponentType type{Detail::PlainTypeName<T>(), T::ExecutionOrder, Detail::HeardBy<T>(), &Detail::Make<T>,
                                    Detail::CopierOf<T>(), Detail::NextTypeIndex()};
    return type;
}

} // namespace Engine
