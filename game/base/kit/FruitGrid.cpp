/*
 * Reads the grid's origin and density from a global shader value, with 36 texels to a unit if none
 * is set, and moves places to texel middles.
 */
#include "kit/FruitGrid.h"

#include "kit/SurfaceShader.h"

namespace Marrowvane {

FruitGrid FruitGrid::Now() {
    const Vec4 grid = GlobalShaderValues().GetVector(SurfaceShader::FruitTexel);
    return {{grid.x, grid.y}, grid.z > 0 ? grid.z : FruitGrid{}.texels};
}

Vec2 FruitGrid::Middle(Vec2 at) const {
    const Vec2 texel = (at - origin) * texels;
    return origin + Vec2{std::floor(texel.x) + 0.5f, std::floor(texel.y) + 0.5f} / texels;
}

} // namespace Marrowvane
