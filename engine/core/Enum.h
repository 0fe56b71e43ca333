#pragma once
// The names of an enumeration's values at run time, as they are written in the code. For values from −16 to 239.

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

namespace Engine::Enum {
namespace Detail {

template <class E> constexpr int Lowest = std::is_unsigned_v<std::underlying_type_t<E>> ? 0 : -16;
constexpr int Count = 256;

// Empty for a number that no value has: the compiler writes "(Corner)7" then.
template <auto V> constexpr std::string_view NameOf() {
    std::string_view text = __PRETTY_FUNCTION__;
    text = text.substr(text.find("V = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    return text[0] == '(' ? std::string_view() : text.substr(text.rfind(':') + 1);
}

template <class E, int... I> constexpr auto NamesOf(std::integer_sequence<int, I...>) {
    return std::array{NameOf<static_cast<E>(I + Lowest<E>)>()...};
}
template <class E> constexpr std::array<std::string_view, Count> Names = NamesOf<E>(std::make_integer_sequence<int, Count>());

} // namespace Detail

// Empty when no value has this number.
template <class E> constexpr std::string_view Name(E value) {
    const auto at = std::int64_t(value) - Detail::Lowest<E>;
    return at >= 0 && at < Detail::Count ? Detail::Names<E>[std::size_t(at)] : std::string_view();
}
template <class E> constexpr bool IsDefined(E value) { return !Name(value).empty(); }

// Upper and lower case count.
template <class E> constexpr std::optional<E> Parse(std::string_view name) {
    for (int i = 0; i < Detail::Count && !name.empty(); ++i)
        if (Detail::Names<E>[std::size_t(i)] == name) return static_cast<E>(i + Detail::Lowest<E>);
    return std::nullopt;
}

// How many values there are from 0 on.
template <class E> constexpr int Count() {
    int count = 0;
    while (IsDefined(static_cast<E>(count))) ++count;
    return count;
}

// Whether each row of a table names the value whose place it has, and none is missing.
template <class Row, std::size_t Rows, class E> constexpr bool InOrder(const Row (&table)[Rows], E Row::*value) {
    for (std::size_t i = 0; i < Rows; ++i)
        if (table[i].*value != static_cast<E>(i)) return false;
    return int(Rows) == Count<E>();
}

} // namespace Engine::Enum
