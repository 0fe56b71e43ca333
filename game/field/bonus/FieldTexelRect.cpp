// Where the visible field lies in whole texels of the fruit, for what frames it.

#include "bonus/CrepeDimension.h"

#include "engine/picture/Camera.h"
#include "kit/FruitGrid.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {

bool CrepeDimension::FieldTexelRect(Vec4& edges, Vec2& quadMiddle, Vec2& quadSize) {
    edges = {};
    quadMiddle = {};
    quadSize = {1, 1};
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    const auto [corner, texels] = FruitGrid::Now();
    const Rect view = camera->WorldView(), share = PlayfieldBounds::VisibleFieldFrac;
    const auto x = [&](float part) { return Round((view.x + view.width * part - corner.x) * texels); };
    const auto y = [&](float part) { return Round((view.y + view.height * part - corner.y) * texels); };
    edges = {x(share.Left()), y(share.Bottom()), x(share.Right()), y(share.Top())};
    quadMiddle = view.Centre();
    quadSize = view.Size() + Vec2{1, 1};
    return true;
}

} // namespace Marrowvane
