// Marrowvane/Cutlery, Materials/Cutlery
// A piece of cutlery with its outline. The colour of its sprite is no tint: red and blue name the merged grade, green falls
// towards 0 for a white flash, and alpha is 1 less the height below which the piece is buried.
uniform vec4 _CutleryOutlineColor;
uniform vec4 _CutleryGradeRamp[20];   // four grades of five shades, darkest first
uniform vec4 _CutleryGradeRamp2[13];  // two grades more; the stars; the outlines of these two
#include "Homeward.glsl"
#ifdef _DISSOLVE
uniform float _Dissolve;  // 1: all gone
uniform vec4 _DissolveUv; // where the body begins in the sprite, and how much of it it covers
uniform vec4 _Shade;      // the colour of the dark that lies on it, and how much
#endif

int Grade() {
    if (color.b < 0.3) return 6;
    if (color.b < 0.75) return 5;
    return color.r > 0.95 ? 0 : color.r > 0.82 ? 1 : color.r > 0.6 ? 2 : color.r > 0.3 ? 3 : 4;
}

vec3 Graded(vec3 own, int grade) {
    if (grade == 0) return own;
    float light = dot(own, vec3(0.299, 0.587, 0.114));
    int shade = light < 0.2 ? 0 : light < 0.47 ? 1 : light < 0.68 ? 2 : light < 0.87 ? 3 : 4;
    return grade < 5 ? _CutleryGradeRamp[(grade - 1) * 5 + shade].rgb : _CutleryGradeRamp2[(grade - 5) * 5 + shade].rgb;
}

vec4 Shown() {
    vec2 texel = TexelSize();
    float row = floor((uv.y - uvRect.y) / texel.y) - floor((1.0 - color.a) * (uvRect.w - uvRect.y) / texel.y + 0.5);  // above the ground
    if (row < 0.0) return vec4(0);
#ifdef _DISSOLVE
    // In loose texels, the upper ones a little earlier.
    vec2 cell = floor((uv - uvRect.xy) / texel);
    float grain = fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453);
    float height = clamp((spriteUv.y - _DissolveUv.x) / _DissolveUv.y, 0.0, 1.0);
    if (0.7 * grain + 0.3 * (1.0 - height) < _Dissolve) return vec4(0);
#endif
    int grade = Grade();
    vec4 own = texture(_MainTex, uv);
    if (own.a >= 0.5) return vec4(mix(vec3(1), Graded(own.rgb, grade), color.g), 1);

    // Around the body the picture itself tells where the outline runs: red beside and below it, green on top of it.
    if ((own.r < 0.5 && (own.g < 0.5 || row < 1.0)) || _CutleryOutlineColor.a == 0.0) return vec4(0);
    return grade < 5 ? _CutleryOutlineColor : vec4(_CutleryGradeRamp2[grade + 6].rgb, _CutleryOutlineColor.a);
}

vec4 Fragment() {
    vec4 shown = Shown();
#ifdef _DISSOLVE
    shown.rgb = mix(shown.rgb, _Shade.rgb, _Shade.a);
#endif
    return vec4(shown.rgb, shown.a * HomewardAlpha());
}
