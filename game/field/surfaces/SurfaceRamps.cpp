/*
 * Turns a fruit's average rind and flesh colours into eight shades each, dark to light, and bakes
 * ramps and palette indices into textures. Build chooses the vivid or soft rows by tier, BuildRow
 * makes each half, and TierAdjust is applied to the vivid ones. Colours come in and go out as
 * linear light, while shading is done in Oklab, where lightness, chroma and hue can be changed
 * separately. Nothing is cached here; each bake creates a new texture for the caller to keep.
 */
#include "surfaces/SurfaceRamps.h"

#include "engine/picture/Texture.h"

#include <algorithm>
#include <cstdlib>
#include <unordered_map>

namespace Marrowvane {
namespace {

constexpr double Deg = M_PI / 180, HueYellow = 105 * Deg, HueBlue = 265 * Deg;
const SurfaceRamps::Rgb Cream = SurfaceRamps::HexLin("#f3ead8");

// Snow: what the ends of icy ramps are pulled towards.
struct Tint { double a, b; };
const Tint VividSnow{0.045 * std::cos(HueBlue), 0.045 * std::sin(HueBlue)}, SoftSnow{0.035 * std::cos(HueBlue), 0.035 * std::sin(HueBlue)};

// NaN marks an optional number as not given, and it is the one value unequal to itself. Building
// with options that assume there are no NaNs would break this test.
bool Set(double value) { return value == value; }
// Brings an angle into the range from -180 to 180 degrees, so a difference of 350 becomes -10, the
// short way round.
double Wrap(double angle) { return std::atan2(std::sin(angle), std::cos(angle)); }
// The sign is handled apart because pow gives NaN for a negative base with a fractional exponent.
double Cbrt(double x) { return std::copysign(std::pow(std::abs(x), 1 / 3.0), x); }
SurfaceRamps::Rgb Clamped(SurfaceRamps::Rgb c) { return {Clamp01(c.r), Clamp01(c.g), Clamp01(c.b)}; }
SurfaceRamps::Rgb OfVector(Vec4 v) { return {v.x, v.y, v.z}; }

} // namespace

// --- Colour spaces ---

SurfaceRamps::Rgb SurfaceRamps::HexLin(const char* hex) {
    const long value = std::strtol(hex + 1, nullptr, 16);
    // The shift binds tighter than the mask: for "#f3ead8" a shift of 16 leaves 0xf3, which is 243
    // / 255 before conversion.
    const auto channel = [&](int shift) { return SrgbToLinear(double(value >> shift & 255) / 255); };
    return {channel(16), channel(8), channel(0)};
}

SurfaceRamps::Lab SurfaceRamps::Lin2Lab(Rgb c) {
    const double l = Cbrt(0.4122214708 * c.r + 0.5363325363 * c.g + 0.0514459929 * c.b);
    const double m = Cbrt(0.2119034982 * c.r + 0.6806995451 * c.g + 0.1073969566 * c.b);
    const double s = Cbrt(0.0883024619 * c.r + 0.2817188376 * c.g + 0.6299787005 * c.b);
    return {0.2104542553 * l + 0.7936177850 * m - 0.0040720468 * s, 1.9779984951 * l - 2.4285922050 * m + 0.4505937099 * s,
            0.0259040371 * l + 0.7827717662 * m - 0.8086757660 * s};
}

SurfaceRamps::Rgb SurfaceRamps::Lab2Lin(Lab c) {
    const auto cube = [](double x) { return x * x * x; };
    const double l = cube(c.L + 0.3963377774 * c.a + 0.2158037573 * c.b);
    const double m = cube(c.L - 0.1055613458 * c.a - 0.0638541728 * c.b);
    const double s = cube(c.L - 0.0894841775 * c.a - 1.2914855480 * c.b);
    return {4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s, -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
            -0.0041960863 * l - 0.7034186147 * m + 1.7076147010 * s};
}

bool SurfaceRamps::InGamut(Rgb c) {
    // The small margin lets through colours on the very edge, such as white, that rounding in the
    // matrices pushes slightly outside. Clamped removes the excess afterwards.
    const auto shown = [](double v) { return v >= -0.0001 && v <= 1.0001; };
    return shown(c.r) && shown(c.g) && shown(c.b);
}

// Keeps lightness and hue and gives up chroma when a colour can't be shown. Clamping the channels
// straight away would shift the hue. Twenty halvings narrow a chroma of 0.2 to within about
// 0.0000002, and low is returned because it is the end that fits.
SurfaceRamps::Rgb SurfaceRamps::Lch(double L, double C, double h) {
    const double x = std::cos(h), y = std::sin(h);
    const auto at = [&](double chroma) { return Lab2Lin({L, chroma * x, chroma * y}); };
    if (InGamut(at(C))) return Clamped(at(C));
    double low = 0, high = C;
    for (int i = 0; i < 20; ++i) {
        const double middle = (low + high) / 2;
        (InGamut(at(middle)) ? low : high) = middle;
    }
    return Clamped(at(low));
}

// Turns by the shorter way and never past the target: from 30 towards 105 degrees, a limit of 10
// gives 40 and a limit of 100 gives 105.
double SurfaceRamps::RotToward(double h, double target, double most) {
    const double way = Wrap(target - h);
    return way == 0 ? h : h + std::copysign(std::min(std::abs(way), most), way);
}

// --- Rows ---

SurfaceRamps::Shades SurfaceRamps::HueRampV(Rgb base, const V& v) {
    const Lab own = Lin2Lab(base);
    double h = std::atan2(own.b, own.a);
    if (Set(v.hueTo)) h += Wrap(v.hueTo * Deg - h) * v.huePull;
    // A chroma of 0.12 counts as 1. A fruit at 0.06 gives 0.5, which a cmin of 0.8 raises to 0.8.
    const double k = std::clamp(std::hypot(own.a, own.b) / 0.12, v.cmin, v.cmax);
    double light = own.L + v.dL;
    if (Set(v.pullTo)) light += (v.pullTo - light) * v.pull;
    light = std::clamp(light, 0.24, 0.86);

    // The curve moves so that its anchor lies on the fruit's lightness; it is squeezed where it would run out, never stretched.
    const double anchor = v.L[3];
    // With an anchor of 0.74, a top of 0.98 and a lightness of 0.86, up is 0.135 / 0.24 = 0.5625,
    // which puts the last step exactly at 0.995. The 0.001 guards against dividing by zero in a
    // flat curve.
    const double up = std::min(1.0, (0.995 - light) / std::max(0.001, v.L[7] - anchor)),
        down = std::min(1.0, (light - 0.05) / std::max(0.001, anchor - v.L[0]));
    Shades shades;
    for (int i = 0; i < 8; ++i) {
        const auto at = std::size_t(i);
        const double t = i / 7.0, L = light + (v.L[at] - anchor) * (v.L[at] >= anchor ? up : down);
        double hue = t < 0.5 ? RotToward(h, HueBlue, (1 - 2 * t) * v.cool * Deg) : RotToward(h, HueYellow, (t - 0.5) * 2 * v.warm * Deg);
        double C = k * v.cs * v.C[at];
        if (v.blueMix != 0) {
            const double mix = t < 0.5 ? (1 - 2 * t) * v.blueMix : v.snowMix * std::max(0.0, (t - 0.55) / 0.45);
            // Mixing is done on a and b rather than on the angle, so hue and chroma change
            // together and a colour opposite blue passes through grey.
            double x = C * std::cos(hue), y = C * std::sin(hue);
            x += (VividSnow.a - x) * mix;
            y += (VividSnow.b - y) * mix;
            hue = std::atan2(y, x);
            C = std::hypot(x, y);
        }
        shades[at] = Lch(L, C, hue);
    }
    return shades;
}

SurfaceRamps::Shades SurfaceRamps::HueRamp(Rgb base, const S& s) {
    const Lab own = Lin2Lab(base);
    const double h = std::atan2(own.b, own.a);
    double light = Set(s.Lc) ? own.L + (s.Lc - own.L) * s.pull : own.L;
    // A fruit may lose at most 0.04 of its lightness: at 0.9, with Lc 0.66 and a pull of 0.5, the
    // result is 0.86 instead of 0.78.
    if (s.keepLight) light = std::max(light, own.L - 0.04);
    light = std::clamp(light, 0.25, 0.9);
    // The root softens differences between fruits: a chroma of 0.03 gives 0.5 rather than 0.25,
    // and the factor ends at about 1.265. There is no lower limit, so grey stays at 0.
    const double q = std::sqrt(std::min(1.6, std::hypot(own.a, own.b) / 0.12));
    const Tint offset{std::cos(s.tintDeg * Deg) * s.tintAmt, std::sin(s.tintDeg * Deg) * s.tintAmt};
    Shades shades;
    for (int i = 0; i < 8; ++i) {
        const auto at = std::size_t(i);
        const double t = i / 7.0, C = std::min(s.cap, q * s.C[at]);
        // The turning point 0.43 lies just above step 3, at 3 / 7, so that step keeps practically
        // the fruit's own hue.
        const double hue = t < 0.43 ? RotToward(h, HueBlue, (1 - t / 0.43) * s.cool * Deg) : RotToward(h, HueYellow, (t - 0.43) / 0.57 * s.warm * Deg);
        double x = offset.a + C * std::cos(hue), y = offset.b + C * std::sin(hue);
        if (s.blueMix != 0) {
            const double mix = t < 0.43 ? (1 - t / 0.43) * s.blueMix : s.snowMix * std::max(0.0, (t - 0.5) * 2);
            x += (SoftSnow.a - x) * mix;
            y += (SoftSnow.b - y) * mix;
        }
        shades[at] = Lch(std::clamp(light + s.dL[at], 0.05, 0.975), std::hypot(x, y), std::atan2(y, x));
    }
    return shades;
}

SurfaceRamps::Shades SurfaceRamps::TintRamp(const std::array<const char*, 8>& hexes, Rgb toward, double amount, int fromStep) {
    const Lab to = Lin2Lab(toward);
    double length = std::hypot(to.a, to.b);
    // A grey has no direction to tint towards; a length of 1 avoids dividing by zero and makes the
    // tint nothing. Otherwise only the hue of toward matters, not its strength.
    if (length == 0) length = 1;
    Shades shades;
    for (int i = 0; i < 8; ++i) {
        // The tint sets in over three steps: from step 2 the weights are 1/3, 2/3 and then 1.
        // Below 1 every step gets it in full.
        const double weight = fromStep < 1 ? 1 : Clamp01((i - fromStep + 1) / 3.0);
        const Lab own = Lin2Lab(HexLin(hexes[std::size_t(i)]));
        shades[std::size_t(i)] = Clamped(Lab2Lin({own.L, own.a + weight * to.a / length * amount, own.b + weight * to.b / length * amount}));
    }
    return shades;
}

SurfaceRamps::Shades SurfaceRamps::TierAdjust(const Shades& shades, double chroma, double contrast, double lift) {
    if (chroma == 1 && contrast == 1 && lift == 0) return shades;
    const double middle = (Lin2Lab(shades[3]).L + Lin2Lab(shades[4]).L) / 2;
    Shades adjusted;
    for (int i = 0; i < 8; ++i) {
        const Lab own = Lin2Lab(shades[std::size_t(i)]);
        adjusted[std::size_t(i)] = Clamped(Lab2Lin({middle + (own.L - middle) * contrast + (1 - i / 7.0) * lift, own.a * chroma, own.b * chroma}));
    }
    return adjusted;
}

SurfaceRamps::Shades SurfaceRamps::Gray() {
    Shades shades;
    shades.fill({0.5, 0.5, 0.5});
    return shades;
}

// Fixed colours win over computed ones. A vivid call prefers v but falls back to s, and a row with
// nothing at all comes out grey.
SurfaceRamps::Shades SurfaceRamps::BuildRow(const Row& row, Rgb rind, Rgb flesh, bool isFlesh, bool vivid) {
    if (row.hex) {
        if (row.tint != 0) return TintRamp(*row.hex, isFlesh ? flesh : rind, row.tint, row.tintFrom);
        Shades shades;
        std::ranges::transform(*row.hex, shades.begin(), HexLin);
        return shades;
    }
    Rgb base = !isFlesh || row.fromRind ? rind : flesh;
    base = {base.r + (Cream.r - base.r) * row.cream, base.g + (Cream.g - base.g) * row.cream, base.b + (Cream.b - base.b) * row.cream};
    if (vivid && row.v) return HueRampV(base, *row.v);
    return row.s ? HueRamp(base, *row.s) : Gray();
}

SurfaceRamps::Ramp16 SurfaceRamps::Build(Vec4 rindAvgLin, Vec4 fleshAvgLin, SurfaceStyle style, SurfaceTierId tier) {
    const Rgb rind = OfVector(rindAvgLin), flesh = OfVector(fleshAvgLin);
    Shades rindShades = Gray(), fleshShades = Gray();
    // Tier C skips the vivid rows altogether, and a style without them drops to the soft branch,
    // where no tier adjustment takes place.
    if (const Def* vivid = tier == SurfaceTierId::C ? nullptr : Vivid(style)) {
        const SurfaceTier& record = tier == SurfaceTierId::A ? SurfaceTier::A : SurfaceTier::B;
        // Gold and night keep more of their colour.
        const bool precious = style == SurfaceStyle::Gilded || style == SurfaceStyle::Cosmic;
        // Applies to the rind alone: a tier chroma of 1.2 becomes 1.07. The flesh below takes the
        // full value but no lift.
        const double chroma = precious ? 1 + (record.chroma - 1) * 0.35 : record.chroma;
        rindShades = TierAdjust(BuildRow(vivid->R, rind, flesh, false, true), chroma, record.contrast, record.lift);
        fleshShades = TierAdjust(BuildRow(vivid->F, rind, flesh, true, true), record.chroma, record.contrast, 0);
    } else if (const Def* soft = Soft(style)) {
        rindShades = BuildRow(soft->R, rind, flesh, false, false);
        fleshShades = BuildRow(soft->F, rind, flesh, true, false);
    }
    Ramp16 ramp;
    for (std::size_t i = 0; i < 8; ++i) {
        const auto color = [](Rgb c) { return Color(float(c.r), float(c.g), float(c.b), 1); };
        ramp[i] = color(rindShades[i]);
        // Rind fills 0 to 7 and flesh 8 to 15, which become the two rows of the 8 by 2 texture.
        ramp[i + 8] = color(fleshShades[i]);
    }
    return ramp;
}

// Darker and stronger than the flesh: a lightness of 0.7 becomes 0.588 and a chroma of 0.1 becomes
// 0.17, with 0.2 as the limit. The result is in sRGB, unlike the ramps.
Color SurfaceRamps::JuiceOf(Vec4 fleshAvgLin) {
    const Lab own = Lin2Lab(OfVector(fleshAvgLin));
    const Rgb juice = Lch(0.84 * own.L, std::min(0.2, 1.5 * std::hypot(own.a, own.b) + 0.02), std::atan2(own.b, own.a));
    return {float(LinearToSrgb(juice.r)), float(LinearToSrgb(juice.g)), float(LinearToSrgb(juice.b)), 1};
}

// --- Textures ---

Texture* SurfaceRamps::BakeRampTexture(const Ramp16& ramp, std::string name) {
    Texture* texture = Texture::Create(8, 2, TextureFormat::RgbaHalf, Filter::Bilinear);
    texture->name = std::move(name);
    // Reads the sixteen colours as 64 floats in a row, so Color must stay four packed floats.
    texture->UploadFloats({&ramp[0].r, ramp.size() * 4});
    return texture;
}

std::vector<std::uint8_t> SurfaceRamps::PaletteIndex(const Texture& texture) {
    const auto pixels = texture.Pixels();
    const int width = texture.Width(), height = texture.Height();
    // Alpha is left out, so pixels differing only in transparency share one entry.
    const auto keyOf = [](Color32 c) { return c.r << 16 | c.g << 8 | c.b; };

    struct Main { int key, count; double light; Rgb color; };
    std::vector<Main> colours;  // in the order in which they appear, from the top
    std::unordered_map<int, std::size_t> known;
    for (int y = height - 1; y >= 0; --y)
        for (int x = 0; x < width; ++x) {
            const Color32 c = texture.Pixel(x, y);
            const auto [found, fresh] = known.try_emplace(keyOf(c), colours.size());
            if (fresh) {
                const Rgb linear{SrgbToLinear(c.r / 255.0), SrgbToLinear(c.g / 255.0), SrgbToLinear(c.b / 255.0)};
                colours.push_back({keyOf(c), 0, 0.2126 * linear.r + 0.7152 * linear.g + 0.0722 * linear.b, linear});
            }
            ++colours[found->second].count;
        }

    std::vector<Main> main = colours;
    // Both sorts are stable, so among equal counts the colour seen first is kept. The four most
    // frequent are then put in order from dark to light.
    std::ranges::stable_sort(main, std::greater{}, &Main::count);
    main.resize(std::min<std::size_t>(main.size(), 4));
    std::ranges::stable_sort(main, std::less{}, &Main::light);
    const int dominant = int(std::ranges::max_element(main, std::less{}, &Main::count) - main.begin());

    std::unordered_map<int, std::uint8_t> answers;
    for (const Main& each : colours) {
        const auto away = [&](const Main& to) {
            const double r = each.color.r - to.color.r, g = each.color.g - to.color.g, b = each.color.b - to.color.b;
            return r * r + g * g + b * b;
        };
        // The most frequent colour always gets 8, darker main colours less and lighter ones more,
        // within 5 to 11. With four of them and the second darkest dominant, the answers are 7, 8,
        // 9 and 10. Rarer colours take the number of the nearest main colour.
        answers[each.key] = std::uint8_t(std::ranges::min_element(main, std::less{}, away) - main.begin() + 8 - dominant);
    }
    std::vector<std::uint8_t> index(pixels.size());
    std::ranges::transform(pixels, index.begin(), [&](Color32 c) { return answers[keyOf(c)]; });
    return index;
}

Texture* SurfaceRamps::BakePaletteIndex(const Texture& texture) {
    const std::vector<std::uint8_t> index = PaletteIndex(texture);
    Texture* baked = Texture::Create(texture.Width(), texture.Height(), TextureFormat::R8);
    baked->name = texture.name + " (palette idx)";
    baked->wrap = TextureWrap::Repeat;
    // The index is in the order of the source's pixels, and the new texture has the same size, so
    // it can be written straight across, with the number in red.
    std::ranges::transform(index, baked->Pixels().begin(), [](std::uint8_t i) { return Color32{i, 0, 0, 255}; });
    baked->Apply(true);
    return baked;
}

} // namespace Marrowvane
