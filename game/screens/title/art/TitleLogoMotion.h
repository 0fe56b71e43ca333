#pragma once
#include "Engine.h"

namespace Marrowvane {

// Lets the logo bob by a pixel or so around its place.
class TitleLogoMotion final : public Component {
public:
    Vec2 amplitudePixels{1, 1};
    float periodSeconds = 4, phase = 0;

    void Created() override { rest = GetNode().LocalPosition(); }
    void Update() override;
    void Disabled() override { GetNode().SetLocalPosition(rest); }

private:
    Vec3 rest;
};

} // namespace Marrowvane
