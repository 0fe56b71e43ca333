// Marrowvane/LegendRipple
// Two rings run over the ground. Each is a swell that pushes the picture outwards, with light on its crest.
uniform sampler2D _SceneCopy;
uniform vec4 _FruitTexel;  // origin of the field's texels, and how many there are to a unit
uniform vec4 _W0, _W1;     // middle and radius in texels, width
uniform vec4 _P0, _P1;     // how many texels the picture moves, light on the crest, flash, steps of the light
uniform vec4 _C0, _C1;
uniform float _K;          // = 0.36

#include "Dither.glsl"

// Moves the place that is shown, and answers the light there.
float Swell(vec2 at, vec4 ring, vec4 look, inout vec2 moved) {
    if (look.w <= 0.0) return 0.0;
    vec2 off = at - ring.xy;
    off.y /= _K;
    float far = length(off), side = (far - ring.z) / ring.w;
    if (abs(side) >= 1.0 || far < 1.0) return 0.0;
    float height = 0.5 + 0.5 * cos(3.14159265 * side);
    vec2 outwards = off / far;
    outwards.y *= _K;
    moved -= outwards * look.x * height;
    return floor((look.y + look.z) * height * height * look.w + Dither(at)) / look.w;
}

vec4 Fragment() {
    float texels = _FruitTexel.z > 0.0 ? _FruitTexel.z : 36.0;
    vec2 at = floor((world - _FruitTexel.xy) * texels) + 0.5, moved = vec2(0);
    float first = Swell(at, _W0, _P0, moved), second = Swell(at, _W1, _P1, moved);
    moved = floor(moved + 0.5);
    if (moved == vec2(0) && first <= 0.0 && second <= 0.0) return vec4(0);
    // A whole number of texels away, so that the pixels stay pixels.
    vec2 worldAPixel = vec2(dFdx(world.x), dFdy(world.y));
    vec3 below = texture(_SceneCopy, ScreenUv() + moved / texels / worldAPixel * _TargetSize.zw).rgb;
    below = mix(below, _C0.rgb, clamp(first, 0.0, 1.0));
    return vec4(mix(below, _C1.rgb, clamp(second, 0.0, 1.0)), 1);
}
