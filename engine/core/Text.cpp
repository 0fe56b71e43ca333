/*
 * Decodes and builds UTF-8 text and turns numbers into text by patterns. The character helpers
 * walk a text with Next, which reads one character and moves the position on, and build new texts
 * with Append. For a decimal pattern, Pattern takes the form apart, Decimal holds the value as
 * digits, and Write rounds and lays them out. Format sends its arguments through Show to the same
 * number code. Cut, Trim and Split return views into the caller's text, which has to outlive them.
 */
#include "engine/core/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include <fmt/format.h>
#include <utf8proc.h>

namespace Engine::Text {

// --- Characters ---

char32_t Next(std::string_view text, std::size_t& at) {
    const auto first = static_cast<unsigned char>(text[at]);
    if (first < 0x80) return ++at, first;
    utf8proc_int32_t character;
    const auto length = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data() + at), utf8proc_ssize_t(text.size() - at), &character);
    // An error comes back as a negative length; one byte is skipped then, so a loop over broken
    // text still ends.
    at += std::size_t(std::max<utf8proc_ssize_t>(length, 1));
    return length > 0 ? char32_t(character) : U'\uFFFD';
}

void Append(std::string& text, char32_t character) {
    utf8proc_uint8_t bytes[4];
    // Surrogates and values above 0x10FFFF become U+FFFD, so there is always something to encode,
    // at most four bytes.
    const auto length = utf8proc_encode_char(utf8proc_int32_t(utf8proc_codepoint_valid(utf8proc_int32_t(character)) ? character : U'\uFFFD'), bytes);
    text.append(reinterpret_cast<const char*>(bytes), std::size_t(length));
}

int Length16(std::string_view text) {
    int units = 0;
    for (std::size_t at = 0; at < text.size();) units += Next(text, at) > 0xFFFF ? 2 : 1;
    return units;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    for (std::size_t at = 0; at < text.size();) {
        const char32_t character = Next(text, at);
        if (character > 0xFFFF) {
            // U+1F600 less 0x10000 is 0xF600: its upper bits give 0xD83D, the lower ten bits
            // 0xDE00.
            units += char16_t(0xD800 + ((character - 0x10000) >> 10));
            units += char16_t(0xDC00 + (character & 0x3FF));
        } else {
            units += char16_t(character);
        }
    }
    return units;
}

std::vector<std::size_t> Breaks(std::string_view text) {
    std::vector<std::size_t> breaks;
    utf8proc_int32_t state = 0, before = 0;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t start = at;
        const auto character = utf8proc_int32_t(Next(text, at));
        // The state carries over from pair to pair, since some breaks depend on more than two
        // neighbours, as between flag letters.
        if (start == 0 || utf8proc_grapheme_break_stateful(before, character, &state)) breaks.push_back(start);
        before = character;
    }
    breaks.push_back(text.size());
    return breaks;
}

std::string_view Cut(std::string_view text, int characters) {
    if (characters <= 0) return {};
    const auto breaks = Breaks(text);
    // Entry n is where the first n characters end; a larger number is held to the last entry, the
    // whole text.
    return text.substr(0, breaks[std::min(std::size_t(characters), breaks.size() - 1)]);
}

bool IsLetterOrDigit(char32_t character) {
    switch (utf8proc_category(utf8proc_int32_t(character))) {
    case UTF8PROC_CATEGORY_LU: case UTF8PROC_CATEGORY_LL: case UTF8PROC_CATEGORY_LT:
    case UTF8PROC_CATEGORY_LM: case UTF8PROC_CATEGORY_LO: case UTF8PROC_CATEGORY_ND: return true;
    default: return false;
    }
}

bool IsWhite(char32_t character) {
    if (character <= ' ') return character == ' ' || (character >= '\t' && character <= '\r');
    // A control character by category, so the switch below would miss it.
    if (character == 0x85) return true;
    switch (utf8proc_category(utf8proc_int32_t(character))) {
    case UTF8PROC_CATEGORY_ZS: case UTF8PROC_CATEGORY_ZL: case UTF8PROC_CATEGORY_ZP: return true;
    default: return false;
    }
}

std::string FoldCase(std::string_view text) {
    std::string folded;
    folded.reserve(text.size());
    for (std::size_t at = 0; at < text.size();) Append(folded, char32_t(utf8proc_tolower(utf8proc_int32_t(Next(text, at)))));
    return folded;
}

std::string Capitalized(std::string_view text) {
    if (text.empty()) return {};
    std::size_t at = 0;
    std::string result;
    Append(result, char32_t(utf8proc_toupper(utf8proc_int32_t(Next(text, at)))));
    return result.append(text.substr(at));
}

std::string_view Trim(std::string_view text) {
    std::size_t start = 0, end = 0;  // of what isn't white
    bool inside = false;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t from = at;
        if (IsWhite(Next(text, at))) continue;
        if (!inside) start = from;
        inside = true;
        // Moves behind each character that isn't white, so the last one counts; a text of white
        // alone leaves both at 0 and gives an empty view.
        end = at;
    }
    return text.substr(start, end - start);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (;;) {
        const std::size_t end = text.find(separator);
        // With no separator left, substr takes the rest. "a,,b" gives three parts, the middle one
        // empty; an empty text gives one empty part.
        parts.push_back(text.substr(0, end));
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

bool StartsWithIgnoringCase(std::string_view text, std::string_view start) { return FoldCase(text).starts_with(FoldCase(start)); }

// --- Numbers ---

namespace {

// How a pattern wants a number: "+0.##%" has a text before it, at least one whole digit, up to two decimals, a text behind it.
struct Pattern {
    std::string_view before, behind;
    int wholeDigits = 0, leastDecimals = 0, mostDecimals = 0;
    bool commas = false;

    explicit Pattern(std::string_view pattern) {
        const std::size_t from = std::min(pattern.find_first_of("0#."), pattern.size());
        const std::size_t to = std::min(pattern.find_first_not_of("0#.,", from), pattern.size());
        before = pattern.substr(0, from);
        behind = pattern.substr(to);
        bool decimals = false;
        for (const char c : pattern.substr(from, to - from)) {
            if (c == '.') decimals = true;
            else if (c == ',') commas = true;
            else if (decimals) { ++mostDecimals; if (c == '0') leastDecimals = mostDecimals; }
            else if (c == '0') ++wholeDigits;
        }
    }
};

// A number as its decimal digits: 0.digits × 10^point.
struct Decimal {
    std::string digits;
    int point = 0;
    bool negative = false;

    // The digits that a double can be trusted with; half of the last place is then rounded away from zero.
    explicit Decimal(double value) : negative(std::signbit(value)) {
        // One digit, the point and 14 more: 15 significant digits. 2.675, stored slightly lower,
        // becomes 2.67500000000000 here and so rounds to 2.68. The value must be finite, which
        // Number checks first.
        const std::string text = fmt::format("{:.14e}", std::abs(value));
        digits = text.substr(0, 1) + text.substr(2, 14);
        point = std::stoi(text.substr(text.find('e') + 1)) + 1;
        if (value == 0) digits.clear();
    }
    explicit Decimal(std::int64_t value) : digits(std::to_string(value)), negative(value < 0) {
        // The sign is taken from the text, not from the value: the lowest 64-bit number has no
        // positive counterpart.
        if (negative) digits.erase(0, 1);
        point = int(digits.size());
        if (value == 0) digits.clear(), point = 0;
    }

    void RoundTo(int decimals) {
        // How many digits stay. 0.5 without decimals keeps none, yet its 5 rounds up to 1; below 0
        // even the first dropped place is a zero, so nothing is left.
        const int kept = point + decimals;
        if (kept >= int(digits.size())) return;
        const bool up = kept >= 0 && digits[std::size_t(kept)] >= '5';
        digits.resize(std::size_t(std::max(kept, 0)));
        if (!up) return;
        for (std::size_t i = digits.size(); i-- > 0;) {
            if (++digits[i] <= '9') return;
            digits[i] = '0';
        }
        // The kept digits were all nines, or there were none: 9.96 to one decimal goes from 99 to
        // 00 to 100, with the point one further right, 10.0.
        digits.insert(digits.begin(), '1');
        ++point;
    }
    char At(int place) const { return place >= 0 && place < int(digits.size()) ? digits[std::size_t(place)] : '0'; }
    bool IsZero() const { return digits.find_first_not_of('0') == digits.npos; }
};

std::string Write(Decimal number, std::string_view form) {
    const Pattern pattern(form);
    // Moving the point by two multiplies by 100, and before rounding: 0.256 with "0%" gives 26%.
    // For zero it would only add more zeros.
    if (pattern.behind.find('%') != form.npos && !number.digits.empty()) number.point += 2;
    number.RoundTo(pattern.mostDecimals);

    // Asked after rounding, so -0.004 with "0.00" shows no minus.
    std::string text = number.negative && !number.IsZero() ? "-" : "";
    text += pattern.before;
    const int whole = std::max(number.point, pattern.wholeDigits);
    // 7 with "00" reads place -1, which is 0, and then the 7. A comma follows where the digits
    // still to come are a multiple of three: 1,234,567.
    for (int left = whole; left > 0; --left) {
        text += number.At(number.point - left);
        if (pattern.commas && left > 1 && left % 3 == 1) text += ',';
    }
    // Zeros go from the end, down to the least: 2.5 with "0.##" is rounded to 2.50 and shown as
    // 2.5, and 3 loses its point as well.
    int decimals = pattern.mostDecimals;
    while (decimals > pattern.leastDecimals && number.At(number.point + decimals - 1) == '0') --decimals;
    if (decimals) text += '.';
    for (int i = 0; i < decimals; ++i) text += number.At(number.point + i);
    return text += pattern.behind;
}

} // namespace

std::string Number(double value, std::string_view pattern) {
    if (std::isfinite(value) && !pattern.empty()) return Write(Decimal(value), pattern);
    if (!std::isfinite(value)) return value != value ? "NaN" : value > 0 ? "Infinity" : "-Infinity";
    char digits[32];
    return {digits, std::to_chars(digits, digits + sizeof digits, value).ptr};
}

std::string Number(std::int64_t value, std::string_view pattern) {
    if (pattern.empty()) return std::to_string(value);
    if ((pattern[0] | 32) == 'x') {
        int width = 0;
        std::from_chars(pattern.data() + 1, pattern.data() + pattern.size(), width);
        // Negative numbers show their two's complement, so -1 gives sixteen F with "X". With "X2",
        // 10 gives 0A.
        return pattern[0] == 'X' ? fmt::format("{:0{}X}", std::uint64_t(value), width) : fmt::format("{:0{}x}", std::uint64_t(value), width);
    }
    return Write(Decimal(value), pattern);
}

// --- Templates ---

namespace {

std::string Show(const Argument& argument, std::string_view pattern) {
    if (const auto* text = std::get_if<std::string>(&argument)) return *text;
    if (const auto* whole = std::get_if<std::int64_t>(&argument)) return Number(*whole, pattern);
    return Number(std::get<double>(argument), pattern);
}

} // namespace

std::optional<std::string> Format(std::string_view form, std::span<const Argument> arguments) {
    std::string text;
    for (std::size_t i = 0; i < form.size(); ++i) {
        const char c = form[i];
        if (c != '{' && c != '}') {
            text += c;
            continue;
        }
        // Has to come before the search for a placeholder: "{{0}}" stands for the text {0}.
        if (i + 1 < form.size() && form[i + 1] == c) {
            text += c;
            ++i;
            continue;
        }
        const std::size_t end = form.find('}', i);
        if (c == '}' || end == form.npos) return std::nullopt;
        const std::string_view inside = form.substr(i + 1, end - i - 1);
        std::size_t index = 0;
        const auto [rest, error] = std::from_chars(inside.data(), inside.data() + inside.size(), index);
        const std::string_view pattern(rest, std::size_t(inside.data() + inside.size() - rest));
        // In "{1:00}" the index is 1 and the rest ":00". A missing number, an index beyond the
        // arguments or other text behind it fails the whole template.
        if (error != std::errc() || index >= arguments.size() || (!pattern.empty() && pattern[0] != ':')) return std::nullopt;
        text += Show(arguments[index], pattern.empty() ? pattern : pattern.substr(1));
        i = end;
    }
    return text;
}

} // namespace Engine::Text
