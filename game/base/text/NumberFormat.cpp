/*
 * Turns amounts into short texts for display. The buffer form of Short does the work: it picks
 * whole digits, a suffix or scientific form by magnitude, and writes them through Writer. The
 * string forms wrap it, and Exact and Plain hand over to it when a number outgrows their own
 * format.
 */
#include "text/NumberFormat.h"

#include "engine/core/Text.h"
#include "Engine.h"
#include "platform/GameSettings.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string_view>

namespace Marrowvane {
namespace {

// The position is the power of 1000, the same as in Pow1000: 2 is M and 1e6, 20 is NoDc and 1e60.
// Both tables, LastSuffix and SuffixLimit must change together.
constexpr std::string_view Suffixes[] = {"", "K", "M", "B", "T", "Qa", "Qi", "Sx", "Sp", "Oc", "No", "Dc", "UDc", "DDc", "TDc", "QaDc",
                                         "QiDc", "SxDc", "SpDc", "OcDc", "NoDc"};
constexpr double Pow1000[] = {1, 1e3, 1e6, 1e9, 1e12, 1e15, 1e18, 1e21, 1e24, 1e27, 1e30, 1e33, 1e36, 1e39, 1e42, 1e45, 1e48, 1e51, 1e54, 1e57, 1e60};
constexpr int LastSuffix = 20;
constexpr double ScientificFrom = 1e6, SuffixLimit = 1e63;

// Writes into a buffer that it never overruns.
struct Writer {
    NumberFormat::Buffer& buffer;
    int length = 0;

    void Add(char c) {
        if (length < int(buffer.size())) buffer[std::size_t(length++)] = c;
    }
    void Add(std::string_view text) {
        for (char c : text) Add(c);
    }
    // Takes no negative values; Short writes the sign itself. The digits come out last first and
    // are turned round, and the do loop gives zero its one digit.
    void AddWhole(std::int64_t value) {
        char digits[20];
        int count = 0;
        do digits[count++] = char('0' + value % 10);
        while (value /= 10);
        while (count) Add(digits[--count]);
    }
    // Rounded to so many decimals, without zeros at the end. True when there were any.
    bool AddTrimmed(double value, int decimals) {
        std::int64_t scale = 1;
        for (int i = 0; i < decimals; ++i) scale *= 10;
        // With 1.5 and 2 decimals, scaled is 150: "1.50" is written, then cut to "1.5".
        const std::int64_t scaled = RoundToLong(value * double(scale));
        AddWhole(scaled / scale);
        Add('.');
        for (std::int64_t place = scale / 10; place; place /= 10) Add(char('0' + scaled / place % 10));
        const int whole = length;
        while (buffer[std::size_t(length - 1)] == '0') --length;
        // The point stops the loop above, so 20.0 becomes "20" and never "2".
        if (buffer[std::size_t(length - 1)] == '.') --length;
        return length != whole;
    }
    bool AddScientific(double m) {
        int exponent = FloorToInt(std::log10(m));
        double f = Round((m / std::pow(10.0, exponent) + 1e-12) * 100) / 100;
        // Rounding can reach ten: 9.996 becomes 10, which is written as 1 with the next exponent.
        if (f >= 10) { f /= 10; ++exponent; }
        if (f < 1) { f *= 10; --exponent; }
        const bool trimmed = AddTrimmed(f, 2);
        Add('e');
        AddWhole(exponent);
        return trimmed;
    }
};

} // namespace

int NumberFormat::Short(double value, Buffer& buffer, bool& trimmed) {
    trimmed = false;
    if (value != value) value = 0;
    Writer out{buffer};
    // Infinity becomes the largest finite double, so that the logarithm stays finite.
    const double m = std::min(std::abs(value), std::numeric_limits<double>::max());
    if (value < 0) out.Add('-');
    if (m < 1000) {
        out.AddWhole(RoundToLong(m));
        return out.length;
    }
    if (m >= SuffixLimit || (m >= ScientificFrom && GameSettings::NumberNotation() == 1)) {
        trimmed = out.AddScientific(m);
        return out.length;
    }
    // For 45,600,000 the logarithm is 7.66, a third of it 2.55, so i is 2 and the text 45.6M.
    int i = std::min(LastSuffix, FloorToInt(std::log10(m) / 3));
    // The logarithm may miss by a hair at the borders.
    if (m / Pow1000[i] >= 1000 && i < LastSuffix) ++i;
    else if (m / Pow1000[i] < 1 && i > 0) --i;
    const double c = m / Pow1000[i];
    // Three digits are kept: 1.23K, 12.3K, 123K. The tiny addend lifts a quotient that division
    // left a hair below a whole number.
    if (c >= 100) out.AddWhole(ToLong(c + 1e-9));
    else trimmed = out.AddTrimmed(c, c >= 10 ? 1 : 2);
    out.Add(Suffixes[i]);
    return out.length;
}

int NumberFormat::Short(double value, Buffer& buffer) {
    bool trimmed;
    return Short(value, buffer, trimmed);
}

std::string NumberFormat::Short(double value) {
    Buffer buffer;
    return {buffer.data(), std::size_t(Short(value, buffer))};
}

// Below this limit a double still holds every whole number exactly.
std::string NumberFormat::Exact(double value) { return std::abs(value) < 1e15 ? Text::Number(RoundToLong(value), "#,##0") : Short(value); }

std::string NumberFormat::Plain(double value) {
    constexpr double Long = 100'000;
    return std::abs(value) < Long ? Text::Number(value, "0.##") : Short(value);
}

} // namespace Marrowvane
