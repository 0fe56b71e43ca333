#pragma once

#include "devtools/workbench/WorkbenchImage.h"

#include <string>

namespace Engine {
class Camera;
}

namespace Marrowvane {

class ErosionMask;
class SurfaceRenderer;

// Where the skins of fruit are made: two pictures lie on a fruit that nobody plays, at any size, and clicks tear it. The tears
// stay while the pictures change.
class SurfaceArtWorkbench final : public Component {
public:
    static constexpr float SmallestScale = 0.25f, LargestScale = 8;

    // What the scene sets.
    Ref<SurfaceRenderer> surface;
    Ref<ErosionMask> erosion;
    Ref<Camera> camera;
    float baselineTilesPerUnit = 0.33f;  // at scale 1

    const WorkbenchImage& Rind() const { return rind; }
    const WorkbenchImage& Flesh() const { return flesh; }
    void SetSources(WorkbenchImage rind, WorkbenchImage flesh);
    void RefreshTextures();  // reads both anew; what can't be read leaves everything as it was
    const Texture* RindCopy() const { return rindCopy; }
    const Texture* FleshCopy() const { return fleshCopy; }

    float TextureScale() const { return textureScale; }
    void SetTextureScale(float scale);
    float ErosionStrength() const { return erosionStrength; }
    void SetErosionStrength(float strength);

    void StampAt(Vec2 world);
    void ClearSurface();

    bool ignoresClicks = false;  // a window lies over the fruit
    const std::string& Status() const { return status; }  // what became of the last step
    Event<> OnChanged;  // anything of the above

    void Start() override;
    void Update() override;

private:
    void Say(std::string words);

    WorkbenchImage rind, flesh;
    Owned<Texture> rindCopy, fleshCopy;
    float textureScale = 1, erosionStrength = 0.5f;
    std::string status;
};

} // namespace Marrowvane
