// Marrowvane/GroundShadow, Materials/GroundShadow
// The shadow of a thing on the field: an ellipse of whole texels of the ground, alike on both sides. Its quad is twice as
// large as the ellipse, so that a texel at the rim always finds room; of that, no more is painted than the shadow may need.
//! shared
#include "Homeward.glsl"
uniform vec4 _FruitTexel;  // origin of the ground's texels, and how many there are to a unit
#define TEXELS (_FruitTexel.z > 0.0 ? _FruitTexel.z : 36.0)

//! vertex
void Vertex() {
#ifdef SPRITES
    vec2 size = TEXELS * abs(quadAxes.xy + quadAxes.zw), around = min(vec2(0.5), 0.25 + 1.25 / size);
    spriteUv = 0.5 + (2.0 * corner - 1.0) * around;
    world = quadOrigin + quadAxes.xy * spriteUv.x + quadAxes.zw * spriteUv.y;
#endif
}

//! fragment
vec4 Fragment() {
    vec2 size = TEXELS * vec2(dFdx(world.x) / dFdx(spriteUv.x), dFdy(world.y) / dFdy(spriteUv.y));  // of the quad
    vec2 here = (world - _FruitTexel.xy) * TEXELS;
    vec2 fromCentre = floor(here) - floor(here + (0.5 - spriteUv) * size);
    vec2 at = fromCentre / (floor(size * 0.25) + 0.5);
    return vec4(color.rgb, dot(at, at) <= 1.0 ? color.a * HomewardAlpha() : 0.0);
}
