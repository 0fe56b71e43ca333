#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <array>

namespace Marrowvane {

// The coloured pieces of a mythic relic: shards that fly apart when it appears, and dots that it leaves on its way.
class RelicSparks {
public:
    void Build(Node* layer);
    void Burst(Vec2 at, double now);
    void Leave(Vec2 at, float iconSize, double now);
    void Step(double now);
    void Hide();

private:
    struct Shard {
        Ref<Image> image;
        Vec2 velocity;
        float spin = 0;
    };
    struct Dot {
        Ref<Image> image;
        double born = 0;
    };
    std::array<Shard, 16> shards;
    std::array<Dot, 12> dots;
    std::size_t nextDot = 0;
    Vec2 origin;
    double burstAt = Time::LongAgo;
};

} // namespace Marrowvane
