#pragma once
#include "story/canvas/Cv.h"

#include <array>
#include <vector>

namespace Marrowvane {

// A window with light behind it: warm light flows over its panes, a halo stands behind it, and sparks flash around its frame.
// In pixels of the drawing; it is shown at twice its size.
class WindowFx {
public:
    WindowFx() = default;
    explicit WindowFx(const Px& window);

    void Draw(Px& frame, double time, int x, int y);

private:
    using Noise = std::vector<float>;
    static double Sample(const Noise& noise, double x, double y);
    void Recolor(double time);
    void DrawSparkles(Px& frame, double time, int x, int y) const;

    Noise coarse, fine;  // 32 × 32, without a seam
    struct Spot { int x, y; };
    std::array<Spot, 8> spots{};  // from the window's upper left corner
    Px source, lit, halo;
    double litTime = std::numeric_limits<double>::quiet_NaN();
};

} // namespace Marrowvane
