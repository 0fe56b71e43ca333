// What landings, kills and the field around do to the skin.

vec4 Dug(vec2 offset) { return texture(_ErosionMask, (place + offset / front.z - _MaskRect.xy) / _MaskRect.zw); }
// How many landings deep.
float Depth(float torn) { return torn < 0.2 ? 0.0 : 1.0 + floor(min(-1.1 * log2(1.002 - torn), 6.0)); }

vec3 Marked(Skin skin) {
    vec4 dug = Dug(vec2(0));
    float depth = Depth(dug.r), above = Depth(Dug(vec2(-1, 1)).r), below = Depth(Dug(vec2(1, -1)).r);
    float shade = 5.5 - min(depth, 5.0) * 0.6 + FleshPattern(texel) * (1.0 - 0.6 * _FleshFlatten);
    shade += above < depth ? -2.0 : below < depth ? 1.0 : 0.0;
    shade += dug.b * 2.0 * _SurfTier.z;
    vec3 flesh = Ramp(floor(shade + 0.5), 1);
    vec3 wall = Ramp(1.0, 0);
    vec3 cracked = mix(skin.color, Ramp(1.0, 0), step(0.25, dug.g));
    vec3 inside = above == 0.0 ? wall : flesh;
    return depth > 0.0 ? inside : cracked;
}

#include "SurfaceTorn.glsl"

vec3 Darkened(vec3 color) {
    color *= mix(vec3(1), vec3(0.6, 0.6, 0.68), _DarkField);
    return color * (1.0 - _HomewardHushField);
}
