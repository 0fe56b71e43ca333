// Marrowvane/GroundShadow, Materials/GroundShadow
// The shadow of a thing on the field: an ellipse in whole texels of the ground. Its quad is twice as large as the ellipse,
// so that a texel at the rim always finds room.
uniform vec4 _FruitTexel;  // origin of the ground's texels, and how many there are to a unit

vec4 Fragment() {
    float texels = _FruitTexel.z > 0.0 ? _FruitTexel.z : 36.0;
    vec2 middle = (floor((world - _FruitTexel.xy) * texels) + 0.5) / texels + _FruitTexel.xy;
    vec2 perUnit = vec2(dFdx(spriteUv.x) / dFdx(world.x), dFdy(spriteUv.y) / dFdy(world.y));
    vec2 at = (spriteUv + (middle - world) * perUnit - 0.5) * 4.0;
    return vec4(color.rgb, dot(at, at) <= 1.0 ? color.a : 0.0);
}
