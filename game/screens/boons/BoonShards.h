#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <array>

namespace Marrowvane {

// The bits that fly off a slot of the tray when a card lands there.
class BoonShards {
public:
    void Build(Node* layer);
    void Burst(Vec2 at, Color color);
    void Update();
    void Clear();

private:
    static constexpr int PerBurst = 7;
    struct Shard {
        Ref<Image> image;
        double start = 0;
        float life = 0, size = 0;  // no life: not in use
        Vec2 at, speed;
    };
    std::array<Shard, 16> shards;
    int alive = 0;
};

} // namespace Marrowvane
