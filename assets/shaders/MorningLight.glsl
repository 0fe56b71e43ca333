// Marrowvane/MorningLight, Materials/MorningLight
// The light of a morning comes in from the upper left and crosses the screen, in dithered steps of whole texels.
//! blend 5 1
uniform vec4 _Sweep;  // how far it has come, 1, the size of the screen in texels

const vec3 Gold = vec3(0.72, 0.58, 0.3);  // added to red fruit, white light would make it pink

#include "Dither.glsl"

vec4 Fragment() {
    vec2 texel = floor(ScreenUv() * _Sweep.zw);
    vec2 at = (texel + 0.5) / _Sweep.zw;
    float far = 0.7 * at.x + 0.3 * (1.0 - at.y);                  // 0 at the upper left corner, 1 at the lower right one
    float arrived = smoothstep(0.0, 0.3, _Sweep.x * 1.3 - far);
    float beams = 0.5 + 0.5 * sin((at.x + 0.55 * at.y) * 22.0);   // through a window with bars
    float light = arrived * mix(0.85, 0.45, far) * mix(0.75, 1.0, beams);
    return vec4(color.rgb * Gold, color.a * floor(light * 6.0 + Dither(texel)) / 6.0);
}
