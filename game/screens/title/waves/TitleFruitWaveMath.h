#pragma once
#include "Engine.h"

#include <functional>
#include <string_view>

namespace Marrowvane {

// The surface of the title's sea of fruit, and the paths of what leaps from it. Drawing, physics and hit tests all ask here.
// Everything is in pixels of the title, y downwards; angles turn with it.
struct TitleFruitWaveMath {
    enum class Pattern { Basin, Double, Ripple, Unknown };
    static Pattern PatternNamed(std::string_view name);
    static std::string_view NameOf(Pattern pattern);

    // One band of fruit.
    struct Layer {
        double crest, valley;        // heights of the highest line and of the trough's bottom
        double valleyX, valleyWidth;
        Pattern pattern;
        double drift;                // its speed, of the shared one
        double waveHeight = 1, waveWidth = 1, waveShift = 0;
        bool operator==(const Layer&) const = default;
    };
    struct Settings {
        double pileHeight = 0, waveDepth = 1;
        bool operator==(const Settings&) const = default;
    };
    using Surface = std::function<double(double x)>;

    static int RoundPixel(double value) { return ToInt(RoundHalfUp(value)); }
    static double PositiveModulo(double value, int period) { return std::fmod(std::fmod(value, period) + period, period); }

    static int WavePeriod(const Layer& layer);
    static double HeapY(double x, const Layer& layer, const Settings& settings);     // the line of such a heap anywhere
    static double SurfaceY(double x, const Layer& layer, const Settings& settings);  // … at rest, kept within the title
    static double WaveOffset(const Layer& layer, double travel) { return PositiveModulo(layer.drift * travel, WavePeriod(layer)); }
    static double SampleWaveY(double x, const Layer& layer, double travel, const Settings& settings) {
        return SurfaceY(x - WaveOffset(layer, travel), layer, settings);
    }
    static double SampleWaveSlope(double x, const Layer& layer, double travel, const Settings& settings);
    // Where the centre of a disc must lie for all of it to be under the surface.
    static double SubmergedWaveY(double x, int radius, const Surface& surface);

    // Where a sprite is drawn.
    struct Pose { double x = 0, y = 0, angle = 0; bool descending = false, visible = false; };

    struct Particle { double x, y, vx, vy, gravity, lifetime, startQuarter, spin; };  // turned by quarters of a circle
    static Pose FragmentPose(const Particle& particle, double age);

    struct Flight { double startX, endX, startY, endY, duration, height, startAngle, turns; };
    static Pose FlightPose(const Flight& flight, double age);

    // How far the highest opaque pixel of a sprite lies below the surface; negative when it is out of the water. Found at
    // the pixels of the screen: `rasterScale` of them to one of the title, the first one at `rasterOriginX`.
    struct Gap { double gap, x; };
    using Opaque = std::function<bool(int column, int row)>;
    static Gap SpriteSurfaceGap(const Pose& pose, int width, int height, const Opaque& opaque, const Surface& surface, double rasterScale = 4,
                                double rasterOriginX = 0);
    enum class Crossing { None, Exit, Entry };
    static Crossing WaterCrossing(double previousGap, double currentGap);
};

} // namespace Marrowvane
