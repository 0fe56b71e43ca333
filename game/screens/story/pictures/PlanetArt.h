#pragma once
#include "story/canvas/Cv.h"

#include <functional>
#include <vector>

namespace Marrowvane {

// Fruits as small planets, lit from the right.
struct PlanetArt {
    enum class Fruit { Orange, Watermelon, Grape };  // the grape has a ring
    using Palette = std::array<Js::Rgb, 8>;          // from dark to light
    static const Palette OrangePalette;

    // On clear ground, seen from the side; it turns by radians.
    static Px Create(Fruit fruit, int diameter, double rotation);
};

// A planet that turns too slowly to be painted anew for every frame: some steps are painted once and mixed.
class TurningPlanet {
public:
    // All steps of several planets at once, which may take all processors.
    using Painter = std::function<Px(std::size_t planet, double rotation)>;
    static std::vector<TurningPlanet> Paint(std::size_t count, int steps, const Painter& painter);

    const Px& At(double turns);

private:
    std::vector<Px> steps;
    Px image;
    double shown = -1;  // the step in the image
};

} // namespace Marrowvane
