#pragma once

#include "Engine.h"

#include <array>

namespace Engine {
class SpriteRenderer;
}

namespace Marrowvane {

// Juice on the fruit: it spreads for a moment and dries up. The oldest stain makes room for a new one.
class JuiceStains {
public:
    enum Size { Large, Medium, Small };

    void Build(Node& parent);
    void Add(Vec2 at, Size size, double appears, float life, Color color);
    void Step();
    void Clear();

private:
    static constexpr int Order = -900;
    struct Stain {
        Ref<SpriteRenderer> renderer;
        bool alive = false;
        double born = 0;
        float life = 0;
        Size size = Large;
        int variant = 0, shown = -1;  // the step of growth that it shows
        Color color;
    };
    std::array<Stain, 24> stains;
};

} // namespace Marrowvane
