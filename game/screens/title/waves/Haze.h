#pragma once
#include "surfaces/SurfaceRamps.h"

#include <cstdint>
#include <unordered_map>

namespace Marrowvane {

// What distance does to colours: they lose light and strength and fade into what is behind them.
class Haze {
public:
    Haze(double light, double saturation, double fog, SurfaceRamps::Rgb background)
        : light(light), saturation(saturation), fog(fog), behind(SurfaceRamps::Lin2Lab(background)) {}

    // Drawings have few colours: each is worked out once.
    Color32 operator()(Color32 color);

    static SurfaceRamps::Rgb Light(Color32 c) { return {SrgbToLinear(c.r / 255.0), SrgbToLinear(c.g / 255.0), SrgbToLinear(c.b / 255.0)}; }
    static Color32 Encode(SurfaceRamps::Rgb light, int alpha = 255);

private:
    double light, saturation, fog;
    SurfaceRamps::Lab behind;
    std::unordered_map<std::uint32_t, Color32> known;
};

} // namespace Marrowvane
