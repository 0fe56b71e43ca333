#pragma once
#include "story/canvas/StoryScene.h"
#include "story/pictures/InHaze.h"
#include "story/pictures/PlanetArt.h"
#include "story/pictures/SkyArt.h"
#include "story/pictures/WindowFx.h"
#include "title/waves/TitleFruitWaveMath.h"

#include <array>
#include <vector>

namespace Marrowvane {

// The way home: on hills of fruit, between planted cutlery, the hamster sees a lit window in the sky.
class StoryHomeward final : public StoryScene {
public:
    void Build(const StoryArtSet& art) override;
    void Render(Px& frame, double clock) override;

private:
    static constexpr int W = OutW / 2, H = OutH / 2;  // of the drawing, in which all places are given
    static constexpr int SkyMargin = 48;              // rows of sky above and below it: the view goes up and down

    // The sky (StoryHomeward.cpp).
    struct SkyStar { double x, y, size; SkyArt::Twinkle twinkle; Js::Rgb color; bool cross; };
    struct GalaxyStar { double x, y, t; SkyArt::Twinkle twinkle; };  // t: along the galaxy
    static Js::Rgb SkyColor(double y);
    void BuildSky();
    void BuildSkyStars();
    void BuildGalaxyStars();
    void DrawSky(Px& frame, double clock, double offset) const;
    void DrawStars(Px& frame, double clock, double offset) const;
    void DrawPlanets(Px& frame, double clock);

    std::vector<Px> skies;  // one round of the galaxy's colours
    std::vector<SkyStar> skyStars;
    std::vector<GalaxyStar> galaxyStars;
    std::vector<TurningPlanet> planets;
    WindowFx window;

    // The hills, and what stands on them (StoryHomewardHills.cpp).
    struct Hill { TitleFruitWaveMath::Layer heap; Distance distance; };
    static const std::array<Hill, 3> Hills;  // from the back
    struct Piece { const char* name; double buried, x, angle; };
    static double HillY(double x, const Hill& hill);
    static Px FromAfar(const Px& image, const Hill& hill) { return InHaze(image, hill.distance, SkyColor(hill.heap.crest / 2 + 9)); }
    static Px HeapFruit(const StoryArtSet& art, std::size_t hill);
    static void Plant(Px& to, const Px& image, const Piece& piece, const Px& ground, double scale, double startY, double lower);
    static Px FrontCutlery(const StoryArtSet& art, const Px& hill);
    static Px RearCutlery(const StoryArtSet& art, const Px& hill);
    void BuildHills(const StoryArtSet& art);
    void BuildHamster(const StoryArtSet& art, const Px& hill);
    void DrawHamster(Px& frame, double clock) const;

    Px back, front;  // before and behind the hamster
    Px hamster, surprise, shadow;
    int contact = 0, shadowX = 0, shadowY = 0;  // the row it stands on
};

} // namespace Marrowvane
