#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "Engine.h"

#include <map>
#include <vector>

namespace Marrowvane {

class SurfaceRenderer;
struct DepthRows;
struct DepthTable;
struct FruitDef;
struct SurfaceDef;

// The layers of earth themselves. Each is a band of its level's own fruit, drawn by the field's own shader on a small stage
// far from the field; a camera takes a picture of them for the drawer.
class DepthStage {
public:
    static constexpr int Width = 36, Height = 120;     // texels
    static constexpr int ShaftLeft = 15, ShaftRight = 21;

    // Shows the groups up to the revealed one, with a shaft down to a row; so many pixels a texel.
    void Draw(RawImage& image, const DepthTable& table, const DepthRows& rows, int revealed, float dugRow, int pixels);
    void Rest();         // the camera stops
    void TierChanged();  // the fruit looks different now

private:
    void Build();
    void Resize(RawImage& image, int pixels);
    void DigShaft(float dugRow);
    void AddBand(const FruitDef* fruit, const SurfaceDef* surface, float top, float bottom);
    void Configure(Material* material, const FruitDef* fruit, const SurfaceDef* surface) const;

    Ref<Node> stage;
    Ref<Camera> camera;
    Owned<Texture> picture, shaft;
    Owned<Mesh> quad;
    std::vector<Ref<MeshRenderer>> bands;
    std::size_t used = 0;
    int texelPixels = 0, shaftRow = -1;
    std::map<std::pair<const FruitDef*, const SurfaceDef*>, Owned<Material>> materials;
};

} // namespace Marrowvane
