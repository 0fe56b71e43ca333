/*
 * Lays a glow of turning colours around a figure, with three glints that flash now and then. The
 * constructor does the costly work once: FindOutside marks the surface around the figure, and
 * PaintFrames paints a closed loop of frames on the marked pixels, so it has to run second. Draw
 * then brings the surface to the moment asked for and screens it onto the frame. The figure is not
 * needed after construction.
 */
#include "story/pictures/HamsterAura.h"

#include "story/pictures/SkyArt.h"

namespace Marrowvane {
namespace {

// The padding has to exceed the reach of 11.5 in PaintFrames, or the glow would be cut at the
// surface's border.
constexpr int Padding = 12, FrameCount = 32;  // pixels of the figure
constexpr double ColorPeriod = 64, BreathPeriod = 28;

// Four colours of one brightness.
const std::array<SkyArt::Light, 4> Palette = [] {
    constexpr double brightness = 213;
    std::array<SkyArt::Light, 4> even;
    std::size_t i = 0;
    for (const Js::Rgb& c : {Js::Rgb{177, 224, 232}, Js::Rgb{221, 206, 251}, Js::Rgb{248, 201, 227}, Js::Rgb{213, 214, 230}}) {
        const double luminance = 0.2126 * c[0] + 0.7152 * c[1] + 0.0722 * c[2];
        // The first colour has a luminance of 214.6, so it is scaled by 0.993 to reach 213.
        even[i++] = {c[0] * brightness / luminance, c[1] * brightness / luminance, c[2] * brightness / luminance};
    }
    return even;
}();

// Places off the figure count as clear, so the margin can be asked about and pixels on the
// figure's border count as edges.
bool Solid(const Px& figure, int x, int y) { return x >= 0 && y >= 0 && x < figure.W && y < figure.H && figure.A(x, y) != 0; }

bool AtEdge(const Px& figure, int x, int y) {
    return Solid(figure, x, y) && !(Solid(figure, x - 1, y) && Solid(figure, x + 1, y) && Solid(figure, x, y - 1) && Solid(figure, x, y + 1));
}

} // namespace

HamsterAura::HamsterAura(const Px& figure, int scale)
    : scale(scale), margin(Padding * scale), surface(scale * (figure.W + 2 * Padding), scale * (figure.H + 2 * Padding)) {
    FindOutside(figure);
    PaintFrames(figure);
    const auto at = [&](double v) { return Js::RoundI(v * scale); };
    // Places count from the surface's corner, with 12 pixels of padding before the figure: 10.5
    // lies 1.5 to the left of it, and W + 13.5 lies 1.5 to the right.
    glints = {{{at(10.5), at(0.27 * figure.H + Padding), 0.55, 23, Js::Hex("#e2faf9")},
               {at(figure.W + 13.5), at(0.63 * figure.H + Padding), 8.3, 29, Js::Hex("#eedaff")},
               {at(0.63 * figure.W + Padding), at(10), 16.2, 31, Js::Hex("#ffe4f2")}}};
}

// What can be reached from the corner.
void HamsterAura::FindOutside(const Px& figure) {
    const int w = surface.W, h = surface.H;
    outside.assign(std::size_t(w) * std::size_t(h), false);
    // Both the queue and the list of what was found. The corner is clear because of the padding.
    // Holes enclosed by the figure are not reached and so get no glow.
    std::vector<int> reached{0};
    outside[0] = true;
    for (std::size_t next = 0; next < reached.size(); ++next) {
        const int x = reached[next] % w, y = reached[next] / w;
        constexpr int steps[][2] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
        for (const auto& [dx, dy] : steps) {
            const int nx = x + dx, ny = y + dy;
            if (nx < 0 || ny < 0 || nx >= w || ny >= h || outside[std::size_t(ny * w + nx)]) continue;
            // Rounded down, not towards zero: at scale 2, the pixel just left of the figure gives
            // -0.5, which must become column -1 and not 0.
            if (Solid(figure, FloorToInt(double(nx - margin) / scale), FloorToInt(double(ny - margin) / scale))) continue;
            outside[std::size_t(ny * w + nx)] = true;
            reached.push_back(ny * w + nx);
        }
    }
}

void HamsterAura::PaintFrames(const Px& figure) {
    struct Edge { double x, y; };
    std::vector<Edge> edges;
    for (int y = 0; y < figure.H; ++y)
        for (int x = 0; x < figure.W; ++x)
            if (AtEdge(figure, x, y)) edges.push_back({double(x), double(y)});

    struct Lit { std::size_t at; double away, fade, base, angle, height; };
    constexpr double reach = 11.5;
    std::vector<Lit> field;
    for (int y = 0; y < surface.H; ++y)
        for (int x = 0; x < surface.W; ++x) {
            if (!outside[std::size_t(y * surface.W + x)]) continue;
            const double px = (x + 0.5 - margin) / scale, py = (y + 0.5 - margin) / scale;
            // Starts at the limit, so a pixel with no edge within reach is dropped below.
            double squared = reach * reach;
            for (const Edge& edge : edges) {
                // Distance to the square of the edge pixel, 0 inside it: for an edge at 5 and px
                // at 7.25 it is 1.25.
                const double dx = std::max({edge.x - px, 0.0, px - edge.x - 1}), dy = std::max({edge.y - py, 0.0, py - edge.y - 1});
                squared = std::min(squared, dx * dx + dy * dy);
            }
            if (squared >= reach * reach) continue;
            const double away = std::sqrt(squared);
            // The glow starts near 0.26 at the figure and is faded to nothing between 7.5 and 11.5
            // pixels away.
            field.push_back({surface.At(x, y), away, 1 - Js::Smoothstep(7.5, reach, away), 0.17 * std::exp(-squared / 12) + 0.09 * std::exp(-squared / 57),
                             std::atan2(py - 0.48 * figure.H, px - 0.5 * figure.W), py / figure.H});
        }
    // A figure without solid pixels leaves no frames, and Draw then does nothing.
    if (field.empty()) return;

    frames.assign(FrameCount, Px(surface.W, surface.H));
    for (int f = 0; f < FrameCount; ++f) {
        // Stops at 31/32 of a round, so the first frame follows the last without a repeat.
        const double round = double(f) / FrameCount, turn = Js::Tau * round;
        for (const Lit& lit : field) {
            // The palette is laid once around the figure and turns once per loop. A place of 3.25
            // is a quarter of the way from the last colour back to the first.
            const double place = Js::Wrap(lit.angle / Js::Tau + 0.1 * lit.height - round, 1) * double(Palette.size());
            const std::size_t k = std::size_t(place) % Palette.size();
            std::uint8_t* pixel = &frames[std::size_t(f)].D[lit.at];
            for (std::size_t c = 0; c < 3; ++c) pixel[c] = Js::Byte(Js::Mix(Palette[k][c], Palette[(k + 1) % Palette.size()][c], place - double(k)));
            // The angle is multiplied by whole numbers, so no seam shows where atan2 jumps from
            // half a turn to minus half a turn.
            const double shimmer = std::max(0.0, std::cos(2 * lit.angle - turn)), fromRing = lit.away - (5.5 + 0.9 * std::sin(3 * lit.angle - turn));
            const double ring = (0.65 * shimmer * shimmer + 0.35) * 0.013 * std::exp(-0.5 * fromRing * fromRing);
            pixel[3] = Js::Byte((ring + lit.base) * lit.fade * 255);
        }
    }
}

void HamsterAura::Draw(Px& frame, int x, int y, double seconds, double strength) {
    strength = Clamp(strength, 0.0, 1.5);
    if (strength == 0 || frames.empty()) return;
    // A place between frames: 32 frames in 64 seconds put second 5 at 2.5.
    const double at = Js::Wrap(seconds / ColorPeriod * FrameCount, FrameCount);
    // The surface keeps the last moment, so drawing the same one again skips this work.
    if (at != std::exchange(shown, at)) Cv::DrawMoment(surface, frames, at);
    const int left = x - margin, top = y - margin;
    Cv::Draw(frame, surface, left, top, Clamp01((0.965 + 0.035 * std::sin(Js::Tau * seconds / BreathPeriod)) * strength), Blend::Screen);

    constexpr double flash = 2.1;
    for (const Glint& glint : glints) {
        // A flash fills the first 2.1 seconds of each period and peaks at 1.05. The first glint
        // starts at age 0.55, where s * s is about 0.54.
        const double age = Js::Wrap(glint.offset + seconds, glint.period), s = std::sin(Js::Tau / 2 * age / flash);
        // A glint whose place falls on the figure is left out.
        if (age < flash && outside[std::size_t(glint.y * surface.W + glint.x)])
            Cv::Fill(frame, left + glint.x, top + glint.y, 1, 1, glint.color, Clamp01(0.62 * strength * s * s), Blend::Screen);
    }
}

} // namespace Marrowvane
