#pragma once
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "game/Engine.h"

namespace Marrowvane {

// Keeps the backdrop as large as the view, and turns its rays as fast as the player likes things to move.
class TitleBackgroundFitter final : public Component {
public:
    void Created() override;
    void LateUpdate() override;

private:
    void Fit();
    Ref<Camera> camera;
    Ref<MeshRenderer> quad;
    float lightClock = 0, rayAngle = 0;
};

} // namespace Marrowvane
