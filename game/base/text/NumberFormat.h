#pragma once

#include <array>
#include <string>
#include <string_view>

namespace Marrowvane {

// Large amounts in few characters: 999, 1.5K, 45.6M, 789NoDc, 1.23e66. Numbers look the same in all languages.
struct NumberFormat {
    using Buffer = std::array<char, 16>;

    static std::string Short(double value);
    // Writes from the start of the buffer and answers the length; takes no memory.
    static int Short(double value, Buffer& buffer);
    static int Short(double value, Buffer& buffer, bool& trimmed);  // whether zeros at the end were left out
    // Every digit of a whole number, in groups: 1,234,567. The short form from 10^15 on.
    static std::string Exact(double value);

    static std::string Percent(std::string_view number) { return std::string(number) + "%"; }
    static std::string Percent(int number) { return Percent(std::to_string(number)); }
    // Amounts of an effect, mostly small: 12, 2.5, 0.33, 1234.5.
    static std::string Plain(double value);
};

} // namespace Marrowvane
