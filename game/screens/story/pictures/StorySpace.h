#pragma once
#include "story/canvas/StoryScene.h"
#include "story/pictures/HamsterAura.h"
#include "story/pictures/PlanetArt.h"
#include "story/pictures/SkyArt.h"

#include <vector>

namespace Marrowvane {

// What the hamster dreams of: it floats in a violet sky among planets of fruit.
class StorySpace final : public StoryScene {
public:
    void Build(const StoryArtSet& art) override;
    void Render(Px& frame, double t) override;

private:
    struct Star { int x, y, size; Js::Rgb color; SkyArt::Twinkle twinkle; };
    void BuildSky();
    void BuildStars();
    void DrawSky(Px& frame, double t) const;
    void DrawStars(Px& frame, double t) const;
    void DrawPlanets(Px& frame, double t);

    HamsterAura aura;
    Px hamster;
    std::vector<Px> skies;  // one round of the nebula's colours
    std::vector<Star> stars;
    std::vector<Cv::StrokeMask> strokes;
    std::vector<TurningPlanet> planets;
};

} // namespace Marrowvane
