// Marrowvane/LegendRage
// Rage closes in from the edges of the field: tongues of heat, texel by texel, that leap with every heartbeat.
uniform vec4 _FruitTexel;  // origin of the field's texels, and how many there are to a unit
uniform vec4 _Rect;        // the field in these texels: left, bottom, right, top
uniform vec4 _Rage;        // seconds, strength, heartbeat, and whether it stays calm

const vec3 Hot = vec3(1.0, 0.55, 0.3), Red = vec3(0.86, 0.13, 0.17), Deep = vec3(0.42, 0.03, 0.12);

#include "Dither.glsl"

// How far the tongues reach in at a place along the edge.
float Tongue(float along, float time) {
    return 0.55 + 0.25 * sin(along * 0.075 + time * 3.1) + 0.2 * sin(along * 0.19 - time * 5.3) * sin(along * 0.031 + 1.7);
}

vec4 Fragment() {
    float texels = _FruitTexel.z > 0.0 ? _FruitTexel.z : 36.0;
    vec2 at = floor((world - _FruitTexel.xy) * texels) + 0.5, low = at - _Rect.xy, high = _Rect.zw - at, inside = min(low, high);
    if (_Rage.y <= 0.0 || min(inside.x, inside.y) < 0.0) return vec4(0);
    float time = _Rage.w > 0.5 ? 0.0 : _Rage.x, reach = 0.34 * min(_Rect.z - _Rect.x, _Rect.w - _Rect.y) * (0.55 + 0.45 * _Rage.y + 0.25 * _Rage.z);
    // Both edges add up, so that the corners burn most.
    vec2 heat = clamp(1.0 - inside / (reach * vec2(Tongue(at.y, time), Tongue(at.x + 90.0, time))), 0.0, 1.0);
    float level = (heat.x + heat.y - heat.x * heat.y) * _Rage.y;
    // Six steps, dithered into each other.
    level = floor(level * 6.0 + Dither(at)) / 6.0;
    if (level <= 0.0) return vec4(0);
    vec3 color = level > 0.8 ? mix(Red, Hot, _Rage.z) : level > 0.45 ? Red : Deep;
    return vec4(color, min(0.2 + 0.55 * level, 0.72));
}
