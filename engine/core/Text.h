#pragma once
// Texts are UTF-8. These helpers know characters, the length in 16-bit units, and number formats free of any culture.

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Engine::Text {

// One character at `at`, which moves on; a broken byte reads as U+FFFD.
char32_t Next(std::string_view text, std::size_t& at);
void Append(std::string& text, char32_t character);
int Length16(std::string_view text);  // in 16-bit units: a Hangul syllable is 1
std::u16string ToUtf16(std::string_view text);
// Where each character that a reader sees begins, the end included.
std::vector<std::size_t> Breaks(std::string_view text);
// The first characters, cut between two that a reader sees.
std::string_view Cut(std::string_view text, int characters);

bool IsLetterOrDigit(char32_t character);
bool IsWhite(char32_t character);
// Right behind a digit: "2.9Oc" reads like "2.90c", "12Sx" like "125x". Whoever draws numbers sets such a letter a little apart.
constexpr bool LooksLikeDigit(char32_t letter) { return letter == 'O' || letter == 'S' || letter == 'Q'; }
std::string FoldCase(std::string_view text);
std::string Capitalized(std::string_view text);  // with a large first letter
std::string_view Trim(std::string_view text);
std::vector<std::string_view> Split(std::string_view text, char separator);
bool StartsWithIgnoringCase(std::string_view text, std::string_view start);

// Numbers by a pattern: "0", "00", "0.0", "0.##", "#,##0", "X2"; an empty pattern is the shortest exact form.
std::string Number(double value, std::string_view pattern = {});
std::string Number(std::int64_t value, std::string_view pattern = {});
inline std::string Number(int value, std::string_view pattern = {}) { return Number(std::int64_t(value), pattern); }

// Templates with {0}, {1:00} and doubled braces. None when the template doesn't fit its arguments.
using Argument = std::variant<std::string, std::int64_t, double>;
std::optional<std::string> Format(std::string_view form, std::span<const Argument> arguments);

} // namespace Engine::Text
