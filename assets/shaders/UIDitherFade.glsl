// Marrowvane/UIDitherFade, Materials/UIDitherFade
// Takes a picture away cell by cell, each cell a texel of the interface, in a loose pattern that never changes.
uniform float _Fade;            // from 0 to 1, all gone
uniform float _Texel;           // = 3
uniform float _HomewardHushUi;  // the same for everything that wears it

#include "Dither.glsl"

// Loosened, so that no grid is seen.
float Threshold(vec2 cell) { return mix(Dither(cell), fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453), 0.4); }

vec4 Fragment() {
    float gone = max(_Fade, _HomewardHushUi);
    if (gone > 0.0 && Threshold(floor(gl_FragCoord.xy / max(_Texel, 1.0))) < gone) return vec4(0);
    return texture(_MainTex, uv) * color;
}
