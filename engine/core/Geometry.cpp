#include "engine/core/Geometry.h"

#include <cstring>
#include <string_view>

namespace Engine {

// --- Places ---

Affine Affine::Inverse() const {
    const float determinant = Determinant();
    if (determinant == 0) return {1, 0, 0, 1, -tx, -ty};
    const float f = 1 / determinant;
    return {d * f, -b * f, -c * f, a * f, (c * ty - d * tx) * f, (b * tx - a * ty) * f};
}

// --- Colours ---

// Rounds as Round does, without a call for each channel.
static std::uint8_t ToByte(float channel) { return std::uint8_t(std::lrint(Clamp01(channel) * 255)); }

Color32::Color32(Color c) : r(ToByte(c.r)), g(ToByte(c.g)), b(ToByte(c.b)), a(ToByte(c.a)) {}

namespace {

struct NamedColor {
    std::string_view name;
    std::uint32_t rgb;
};
constexpr NamedColor NamedColors[] = {
    {"red", 0xff0000}, {"cyan", 0x00ffff}, {"blue", 0x0000ff}, {"darkblue", 0x0000a0}, {"lightblue", 0xadd8e6},
    {"purple", 0x800080}, {"yellow", 0xffff00}, {"lime", 0x00ff00}, {"fuchsia", 0xff00ff}, {"white", 0xffffff},
    {"silver", 0xc0c0c0}, {"grey", 0x808080}, {"gray", 0x808080}, {"black", 0x000000}, {"orange", 0xffa500},
    {"brown", 0xa52a2a}, {"maroon", 0x800000}, {"green", 0x008000}, {"olive", 0x808000}, {"navy", 0x000080},
    {"teal", 0x008080}, {"aqua", 0x00ffff}, {"magenta", 0xff00ff},
};

int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    c |= 32;
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

} // namespace

bool Color::Parse(const char* text, Color& out) {
    std::string_view rest = text ? text : "";
    if (!rest.starts_with('#')) {
        for (const NamedColor& named : NamedColors)
            if (rest.size() == named.name.size() && strncasecmp(rest.data(), named.name.data(), rest.size()) == 0) {
                out = Color32(int(named.rgb >> 16), int(named.rgb >> 8 & 255), int(named.rgb & 255));
                return true;
            }
        return false;
    }
    rest.remove_prefix(1);
    const std::size_t digits = rest.size() == 3 || rest.size() == 4 ? 1 : 2;  // for each channel
    if (rest.size() != 3 && rest.size() != 4 && rest.size() != 6 && rest.size() != 8) return false;
    int channels[4] = {0, 0, 0, 255};
    for (std::size_t i = 0; i < rest.size() / digits; ++i) {
        const int high = HexDigit(rest[i * digits]), low = HexDigit(rest[i * digits + digits - 1]);
        if (high < 0 || low < 0) return false;
        channels[i] = high * 16 + low;
    }
    out = Color32(channels[0], channels[1], channels[2], channels[3]);
    return true;
}

Color Color::FromHsv(float hue, float saturation, float value) {
    const float sector = Repeat(hue, 1.f) * 6;
    const auto channel = [&](float shift) {
        const float k = std::fmod(shift + sector, 6.f);
        return value - value * saturation * Clamp01(std::min(k, 4 - k));
    };
    return {channel(5), channel(3), channel(1)};
}

void Color::ToHsv(float& hue, float& saturation, float& value) const {
    value = std::max({r, g, b});
    const float spread = value - std::min({r, g, b});
    saturation = value > 0 ? spread / value : 0;
    if (spread <= 0) hue = 0;
    else if (value == r) hue = Repeat((g - b) / spread / 6, 1.f);
    else if (value == g) hue = ((b - r) / spread + 2) / 6;
    else hue = ((r - g) / spread + 4) / 6;
}

} // namespace Engine
