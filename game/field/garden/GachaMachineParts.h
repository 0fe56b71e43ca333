#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <array>

namespace Marrowvane {

// An image that turns about its middle. Its mesh turns, not its node, so that a press still moves it straight down.
class GachaMachinePartImage final : public Image {
public:
    void SetAngle(float degrees);  // counter-clockwise
    void Fill(MeshBuilder& mesh) override;

private:
    float angle = 0;
};

// What is made from the picture of the crank.
struct GachaHandleArt {
    static constexpr int RingMargin = 3;  // texels around the crank on which its rings are drawn

    // Rings around the crank, one to three texels wide; white next to it, cream farther out.
    std::array<Ref<Sprite>, 3> rings;
    Ref<Sprite> grey;  // while there is nothing to pull

    static const GachaHandleArt& Of(Sprite* handle);  // made once for each picture
};

} // namespace Marrowvane
