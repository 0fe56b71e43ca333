#pragma once
#include "story/canvas/StoryScene.h"
#include "story/pictures/DawnLight.h"
#include "story/pictures/InHaze.h"
#include "story/pictures/WindowScene.h"
#include "title/waves/TitleFruitWaveMath.h"

#include <array>
#include <optional>
#include <vector>

namespace Marrowvane {

// The title after the ending: the hamster's room at dawn. It sleeps in its bedding, a sunbeam crosses the wall, and the city
// behind the window wakes.
class TitleMorningScene final : public StoryScene {
public:
    void Build(const StoryArtSet& art) override;
    void Render(Px& frame, double clock) override;
    const Sides* Beside() const override { return &sides; }

    // One heap of bedding.
    struct Layer {
        TitleFruitWaveMath::Layer heap;
        Distance distance;
        int nest;  // how deep the hamster lies in it
    };
    static const std::array<Layer, 3> Layers;
    static double SurfaceY(double x, const Layer& layer);  // its top

private:
    Px HeapBalls(const Px& room, const std::vector<Px>& balls, int number) const;
    void BuildGlow();
    void DrawDust(Px& frame, double clock) const;

    Px daylightNest, nestFront, hamsterLit;
    Sides sides;
    std::optional<WindowScene> window;
    DawnLight::Beam beam;
    struct Glow { std::size_t at; double alpha; };
    std::vector<Glow> glow;  // around the window
    int poseLeft = 0, poseTop = 0;
};

} // namespace Marrowvane
