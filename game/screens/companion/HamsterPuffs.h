#pragma once

#include "Engine.h"
#include "companion/HamsterFrame.h"

#include <array>

namespace Marrowvane {

// The dust that the hamster's feet kick up when it runs home.
class HamsterPuffs {
public:
    void Build(const HamsterFrame& frame, int order, float pixelsPerUnit);
    void Kick(Vec2 runDirection);  // one step
    void Step();
    void Clear();
    void SetMaterial(Material* material);

private:
    struct Picture {
        Owned<Texture> texture;
        Owned<Sprite> sprite;
    };
    struct Puff {
        Ref<Image> image;
        bool alive = false;
        double born = 0;
        Vec2 at, back;
    };
    HamsterFrame frame;
    std::array<Picture, 3> pictures;
    std::array<Puff, 6> puffs;
    std::size_t next = 0;
    bool leftFoot = false;
};

} // namespace Marrowvane
