// Where the visible field lies in whole texels of the fruit, for what frames it.

#include "game/bonus/CrepeDimension.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Material.h"
#include "game/run/PlayfieldBounds.h"

namespace Marrowvane {

bool CrepeDimension::FieldTexelRect(Vec4& edges, Vec2& quadMiddle, Vec2& quadSize) {
    // Set before the camera is looked for, so that the caller has defined values even when the
    // answer is false.
    edges = {};
    quadMiddle = {};
    quadSize = {1, 1};
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    static const ShaderId FruitTexel("_FruitTexel");
    const Vec4 grid = GlobalShaderValues().GetVector(FruitTexel);
    // Without a grid from the shader values, 36 texels to a unit are assumed: an edge 10.02 units
    // from the grid's origin lands on texel 361.
    const float texels = grid.z > 0 ? grid.z : 36;
    const Rect view = camera->WorldView(), share = PlayfieldBounds::VisibleFieldFrac;
    const auto x = [&](float part) { return Round((view.x + view.width * part - grid.x) * texels); };
    const auto y = [&](float part) { return Round((view.y + view.height * part - grid.y) * texels); };
    edges = {x(share.Left()), y(share.Bottom()), x(share.Right()), y(share.Top())};
    quadMiddle = view.Centre();
    // Half a unit more on each side than the view.
    quadSize = view.Size() + Vec2{1, 1};
    return true;
}

} // namespace Marrowvane
