/*
 * Works out the height of a fruit band at any x and the poses of the things that leap over it,
 * without keeping any state. HeapY gives the raw line, SurfaceY keeps it within bounds, and the
 * sampling methods shift it by the drift. Flights and chips are plain functions of age, so the
 * same age gives the same pose however the frames fall. SpriteSurfaceGap and WaterCrossing turn a
 * pose and a surface into the moment of a splash.
 */
#include "title/waves/TitleFruitWaveMath.h"

#include "title/art/TitleLayout.h"

#include <numbers>
#include <stdexcept>

namespace Marrowvane {

static constexpr double Tau = 2 * std::numbers::pi;
static constexpr std::string_view PatternNames[] = {"basin", "double", "ripple"};

TitleFruitWaveMath::Pattern TitleFruitWaveMath::PatternNamed(std::string_view name) {
    // The names must stand in the order of the enum. A name that isn't found gives index 3, which
    // is Unknown.
    const auto found = std::find(std::begin(PatternNames), std::end(PatternNames), name);
    return Pattern(found - std::begin(PatternNames));  // behind the last one stands the unknown one
}

std::string_view TitleFruitWaveMath::NameOf(Pattern pattern) { return pattern == Pattern::Unknown ? "" : PatternNames[int(pattern)]; }

// At least 1, because the period is used as a divisor and a modulus.
int TitleFruitWaveMath::WavePeriod(const Layer& layer) { return std::max(1, RoundPixel(layer.waveWidth * TitleLayout::ReferenceWidth)); }

// The shader of the waves repeats this, so that what floats and what is cut off agree with the picture.
double TitleFruitWaveMath::HeapY(double x, const Layer& layer, const Settings& settings) {
    const int period = WavePeriod(layer);
    // The phase is 0 at the valley's middle and runs to a full turn over one period.
    const double u = PositiveModulo(x - layer.valleyX - layer.waveShift, period) / period * Tau;
    // Near the valley the trough falls off as exp(-(d / w)²), with d the distance in pixels and w
    // = valleyWidth * waveWidth, so a larger width gives a broader valley.
    const double narrow = period / (std::max(0.001, layer.valleyWidth * layer.waveWidth) * Tau), k = narrow * narrow;
    const auto trough = [&] {
        // What the bell still has at the far side of the period. Taking it off and rescaling makes
        // the depth exactly 1 in the valley and 0 half a period away, and the ends of the period
        // meet without a step.
        const double rest = std::exp(-4 * k);
        return (std::exp(2 * k * (std::cos(u) - 1)) - rest) / (1 - rest);
    };
    double depth;
    switch (layer.pattern) {
        // Two troughs in each period: the depth is 1 at phase 0 and at half a turn, and 0.08 at a
        // quarter.
        case Pattern::Double: depth = 0.08 * std::sin(u) + 0.5 * std::cos(2 * u) + 0.5; break;
        case Pattern::Ripple: depth = trough() + 0.12 * (std::sin(3 * u) + std::cos(5 * u) - 1); break;
        default: depth = trough();
    }
    const double swell = std::cos(PositiveModulo(x - layer.waveShift - 42, period) / period * Tau);
    // Depth 0 lies on the crest and 1 in the valley. As y points down, subtracting the swell and
    // the pile height raises the line.
    return layer.crest + settings.waveDepth * layer.waveHeight * depth * (layer.valley - layer.crest) - 3 * swell - settings.pileHeight;
}

double TitleFruitWaveMath::SurfaceY(double x, const Layer& layer, const Settings& settings) {
    const double y = HeapY(x, layer, settings);
    constexpr double lowest = 190, highest = 114;
    // Bends instead of cutting: a height of 192 becomes 190 + 2 * (1 - 1/e), about 191.3, and none
    // passes 192. The slope is 1 where the bend begins, so there is no kink; the upper limit works
    // the same way, down to 112.
    if (y > lowest) return lowest + 2 * (1 - std::exp(-0.5 * (y - lowest)));
    if (y < highest) return highest - 2 * (1 - std::exp(-0.5 * (highest - y)));
    return y;
}

double TitleFruitWaveMath::SampleWaveSlope(double x, const Layer& layer, double travel, const Settings& settings) {
    // The difference over six pixels evens out small ripples, so what rides on the slope doesn't
    // jitter.
    return (SampleWaveY(x + 3, layer, travel, settings) - SampleWaveY(x - 3, layer, travel, settings)) / 6;
}

double TitleFruitWaveMath::SubmergedWaveY(double x, int radius, const Surface& surface) {
    double deepest = surface(x);
    // Looks across the whole width of the disc, as the surface may dip beside its centre. A
    // deepest point of 150 and a radius of 9 give 161.
    for (int i = -radius; i <= radius; ++i) deepest = std::max(deepest, surface(x + i));
    return deepest + radius + 2;
}

TitleFruitWaveMath::Pose TitleFruitWaveMath::FragmentPose(const Particle& p, double age) {
    return {.x = p.x + p.vx * age,
            .y = p.y + p.vy * age + p.gravity * age * age / 2,
            .angle = (p.startQuarter + p.spin * age) * Tau / 4,
            .descending = p.vy + p.gravity * age > 0,
            .visible = age >= 0 && age <= p.lifetime};
}

TitleFruitWaveMath::Pose TitleFruitWaveMath::FlightPose(const Flight& f, double age) {
    // A flight without duration is at its end at once, which avoids dividing by zero.
    const double progress = f.duration > 0 ? Clamp01(age / f.duration) : age < 0 ? 0 : 1;
    return {.x = f.startX + progress * (f.endX - f.startX),
            .y = f.startY + progress * (f.endY - f.startY) - 4 * progress * (1 - progress) * f.height,
            .angle = f.startAngle + progress * f.turns * Tau,
            .visible = age >= 0 && age <= f.duration};
}

TitleFruitWaveMath::Gap TitleFruitWaveMath::SpriteSurfaceGap(const Pose& pose, int width, int height, const Opaque& opaque, const Surface& surface,
                                                             double rasterScale, double rasterOriginX) {
    if (!std::isfinite(rasterScale) || rasterScale <= 0) throw std::out_of_range("rasterScale");
    if (!std::isfinite(rasterOriginX)) throw std::out_of_range("rasterOriginX");
    const double c = std::cos(pose.angle), s = std::sin(pose.angle), halfWidth = width / 2.0, halfHeight = height / 2.0;
    const double radius = std::hypot(halfWidth, halfHeight);
    const int left = FloorToInt((pose.x - radius - rasterOriginX) * rasterScale), right = CeilToInt((pose.x + radius - rasterOriginX) * rasterScale);
    const int top = FloorToInt((pose.y - radius) * rasterScale), bottom = CeilToInt((pose.y + radius) * rasterScale);
    // Stays infinite when no opaque pixel is met, which WaterCrossing takes as under water.
    Gap best{std::numeric_limits<double>::infinity(), pose.x};
    for (int i = left; i <= right; ++i) {
        const double x = (i + 0.5) / rasterScale + rasterOriginX, dx = x - pose.x, surfaceY = surface(x);
        // The first opaque pixel from above is the column's highest.
        for (int j = top; j <= bottom; ++j) {
            const double y = (j + 0.5) / rasterScale, dy = y - pose.y;
            // Further down the gap only grows, so this column can't beat the best one any more.
            if (y - surfaceY >= best.gap) break;
            // Turns the pixel's centre back by the pose's angle to find which pixel of the drawing
            // lies there.
            const int column = FloorToInt(halfWidth + c * dx + s * dy), row = FloorToInt(halfHeight + c * dy - s * dx);
            if (column < 0 || row < 0 || column >= width || row >= height || !opaque(column, row)) continue;
            best = {y - surfaceY, x};
            break;
        }
    }
    return best;
}

TitleFruitWaveMath::Crossing TitleFruitWaveMath::WaterCrossing(double previousGap, double currentGap) {
    // A gap of exactly 0 counts as in the water, so touching the surface isn't yet an exit.
    if (currentGap < 0 && previousGap >= 0) return Crossing::Exit;
    if (currentGap >= 0 && previousGap < 0) return Crossing::Entry;
    return Crossing::None;
}

} // namespace Marrowvane
