#pragma once

#include "Engine.h"

#include <array>

namespace Engine {
class LineRenderer;
class Material;
}

namespace Marrowvane {

// The bolts that lightning draws from piece to piece. The oldest makes room for a new one.
class LightningBolts {
public:
    float seconds = 0.12f, width = 0.06f;

    LightningBolts();
    ~LightningBolts();
    void Build(Node& parent, int order);
    void Draw(Vec2 from, Vec2 to);
    void Step();
    void Clear();

private:
    struct Bolt {
        Ref<LineRenderer> line;
        double born = 0;
    };
    std::array<Bolt, 8> bolts;
    std::size_t next = 0;
    Owned<Material> material;
};

} // namespace Marrowvane
