#pragma once
#include "story/canvas/Cv.h"

#include <array>
#include <vector>

namespace Marrowvane {

// A soft light around a figure: pastel colours circle it, a thin ring shimmers, and now and then something glints.
class HamsterAura {
public:
    HamsterAura() = default;
    HamsterAura(const Px& figure, int scale);  // of the frame's pixels for one of the figure

    // The figure's upper left corner, in pixels of the frame.
    void Draw(Px& frame, int x, int y, double seconds, double strength);

private:
    struct Glint { int x, y; double offset, period; Js::Rgb color; };
    void FindOutside(const Px& figure);
    void PaintFrames(const Px& figure);

    int scale = 1, margin = 0;
    std::vector<bool> outside;  // the pixels around the figure, without holes in it
    std::vector<Px> frames;     // of one round of the colours; none: nothing glows
    Px surface;
    double shown = -1;  // the frame in the surface
    std::array<Glint, 3> glints{};
};

} // namespace Marrowvane
