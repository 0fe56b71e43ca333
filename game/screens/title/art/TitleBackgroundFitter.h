#pragma once
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "Engine.h"

namespace Marrowvane {

class TitleFruitWaves;

// The sky of the title. It is painted at the size of the title's own pixels and then enlarged, so that its lights cost next to
// nothing; they turn as fast as the player likes things to move.
class TitleBackgroundFitter final : public Component {
public:
    static constexpr int ExecutionOrder = -90;  // there before it gets its look
    static constexpr int SortingOrder = -300;

    Material* Sky() const { return sky; }  // its colours and lights
    Ref<TitleFruitWaves> waves;            // they hide much of it; may be missing

    void Created() override;
    void LateUpdate() override;

private:
    void Fit(const Camera* camera);
    void Paint();
    void FindSeen();

    Ref<MeshRenderer> display;
    Owned<Mesh> seen;
    Owned<Material> sky, shown;
    Owned<Texture> picture;
    Rect area;  // of the world that the picture covers
    float lightClock = 0, rayAngle = 0;
};

} // namespace Marrowvane
