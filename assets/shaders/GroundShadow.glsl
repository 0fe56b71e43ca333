// Marrowvane/GroundShadow, Materials/GroundShadow
// The shadow of a thing on the field: an ellipse of whole texels of the ground, alike on both sides. Its quad is twice as
// large as the ellipse, so that a texel at the rim always finds room.
#include "Homeward.glsl"
uniform vec4 _FruitTexel;  // origin of the ground's texels, and how many there are to a unit

vec4 Fragment() {
    float texels = _FruitTexel.z > 0.0 ? _FruitTexel.z : 36.0;
    vec2 size = texels * vec2(dFdx(world.x) / dFdx(spriteUv.x), dFdy(world.y) / dFdy(spriteUv.y));  // of the quad
    vec2 here = (world - _FruitTexel.xy) * texels;
    vec2 fromCentre = floor(here) - floor(here + (0.5 - spriteUv) * size);
    vec2 at = fromCentre / (floor(size * 0.25) + 0.5);
    return vec4(color.rgb, dot(at, at) <= 1.0 ? color.a * HomewardAlpha() : 0.0);
}
