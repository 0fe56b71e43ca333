#pragma once

#include "Engine.h"
#include "surfaces/SurfaceStyle.h"
#include "surfaces/SurfaceTier.h"

#include <array>
#include <cstdint>
#include <limits>
#include <string>
#include <vector>

namespace Engine { class Texture; }

namespace Marrowvane {

// The colours of a fruit under a surface: eight shades of rind and eight of flesh, dark to light, made from the fruit's own
// average colours. They are shaped by perceived lightness, chroma and hue: shade turns towards blue, light towards yellow,
// and what no screen can show loses chroma, never lightness.
struct SurfaceRamps {
    struct Rgb { double r = 0, g = 0, b = 0; };  // light, 0 to 1
    struct Lab { double L = 0, a = 0, b = 0; };
    using Curve = std::array<double, 8>;
    using Shades = std::array<Rgb, 8>;
    using Ramp16 = std::array<Color, 16>;
    static constexpr double Unset = std::numeric_limits<double>::quiet_NaN();

    // A vivid row. Angles in degrees.
    struct V {
        Curve L{}, C{};                  // lightness and chroma; the fourth lightness is the anchor that the fruit's own replaces
        double cool = 0, warm = 0;       // largest turn of the hue at the dark and the light end
        double dL = 0, cs = 1;
        double cmin = 0.5, cmax = 1.35;  // how far the fruit's own chroma counts
        double blueMix = 0, snowMix = 0;
        double pullTo = Unset, pull = 0.6;
        double hueTo = Unset, huePull = 0.5;
    };
    // A soft row.
    struct S {
        double Lc = Unset, pull = 0.7;
        bool keepLight = true;  // never much darker than the fruit
        Curve dL{}, C{};
        double cap = 0.08;
        double cool = 10, warm = 10;
        double tintDeg = 0, tintAmt = 0;
        double blueMix = 0, snowMix = 0;
    };
    // How one row is made: of fixed shades, else vivid, else soft.
    struct Row {
        const V* v = nullptr;
        const S* s = nullptr;
        const std::array<const char*, 8>* hex = nullptr;
        double tint = 0;
        int tintFrom = 0;
        bool fromRind = false;
        double cream = 0;
    };
    struct Def { Row R, F; };

    static Ramp16 Build(Vec4 rindAvgLin, Vec4 fleshAvgLin, SurfaceStyle style, SurfaceTierId tier);
    static Texture* BakeRampTexture(const Ramp16& ramp, std::string name);

    // Which of a texture's few main colours each texel shows, counted from the commonest one, which is 8; darker ones lie
    // below, lighter ones above.
    static std::vector<std::uint8_t> PaletteIndex(const Texture& texture);
    static Texture* BakePaletteIndex(const Texture& texture);

    static Color JuiceOf(Vec4 fleshAvgLin);

    // The tools.
    static Rgb HexLin(const char* hex);
    static Lab Lin2Lab(Rgb c);
    static Rgb Lab2Lin(Lab c);
    static bool InGamut(Rgb c);
    static Rgb Lch(double L, double C, double h);
    static double RotToward(double h, double target, double most);
    static Shades HueRampV(Rgb base, const V& v);
    static Shades HueRamp(Rgb base, const S& s);
    static Shades TintRamp(const std::array<const char*, 8>& hexes, Rgb toward, double amount, int fromStep);
    static Shades TierAdjust(const Shades& shades, double chroma, double contrast, double lift);
    static Shades Gray();
    static Shades BuildRow(const Row& row, Rgb rind, Rgb flesh, bool isFlesh, bool vivid);

    // The authored rows (SurfaceRampRows.cpp); none for styles without.
    static const Def* Vivid(SurfaceStyle style);
    static const Def* Soft(SurfaceStyle style);
};

} // namespace Marrowvane
