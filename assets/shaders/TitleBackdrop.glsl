// Marrowvane/TitleBackdrop
// The sky of the title: a gradient, light that turns behind the logo, and small things that drift over it. All of it stands on
// the title's own pixels, 384 × 216 of them on a wide screen.
uniform vec4 _BaseColor, _TopColor, _BottomColor, _RayColor, _PatternColor;
uniform float _RayStrength, _RayLength, _RayWidth, _RaySway, _RaySpread, _GlowStrength, _PatternOpacity, _PatternSpeed;
uniform vec4 _RayOrigin;
uniform float _UnscaledTime, _TitleLightTime, _TitleRayAngle;

const float Tau = 6.28318530718;
const float Rays = 11.0;

vec3 ToLight(vec3 c) { return mix(c / 12.92, pow((c + 0.055) / 1.055, vec3(2.4)), step(0.04045, c)); }
vec3 ToScreen(vec3 c) { return mix(c * 12.92, 1.055 * pow(max(c, 0.0), vec3(1.0 / 2.4)) - 0.055, step(0.0031308, c)); }

// The haze over the far fruit has these very colours.
vec3 Sky(float row) {
    float t = 1.0 - (clamp(row, 0.0, 215.0) + 0.5) / 216.0;
    float up = 0.9 * pow(smoothstep(0.42, 1.0, t), 1.35), down = 0.95 * pow(1.0 - smoothstep(0.0, 0.72, t), 1.2);
    vec3 c = mix(ToLight(_BaseColor.rgb), ToLight(_BottomColor.rgb), down);
    return ToScreen(mix(c, ToLight(_TopColor.rgb), up));
}

#include "Dither.glsl"

// How strongly a pixel lies in a ray.
float Ray(vec2 fromLogo) {
    float far = length(fromLogo), turn = atan(fromLogo.y, fromLogo.x) / Tau + _TitleRayAngle / Tau, light = 0.0;
    float nearest = floor(turn * Rays + 0.5);
    for (float side = -1.0; side <= 1.0; ++side) {
        float ray = mod(nearest + side, Rays), own = fract(sin(ray * 12.9898) * 43758.5453);
        float sway = _RaySway / 360.0 * sin(_TitleLightTime * (0.25 + 0.2 * own) + ray * 2.4);
        float away = abs(turn - (nearest + side) / Rays - sway) * Tau, width = _RayWidth * (0.8 + 1.6 * own);
        float length = _RayLength * (0.7 + 0.6 * own);
        light = max(light, (1.0 - smoothstep(width * 0.7, width * 1.3, away)) * pow(clamp(1.0 - far / length, 0.0, 1.0), 0.8));
    }
    return light;
}

// Forks and strawberries, row by row.
float Thing(ivec2 at, bool fork) {
    int forks[15] = int[15](0x49, 0x49, 0x49, 0x49, 0x49, 0x7f, 0x3e, 0x1c, 0x08, 0x08, 0x08, 0x08, 0x1c, 0x1c, 0x1c);
    int berries[15] = int[15](0, 0, 0x14, 0x3e, 0x7f, 0x5d, 0x7f, 0x77, 0x3e, 0x2a, 0x1c, 0x08, 0, 0, 0);
    if (at.x < 0 || at.y < 0 || at.x > 6 || at.y > 14) return 0.0;
    return float(((fork ? forks[at.y] : berries[at.y]) >> at.x) & 1);
}

float Pattern(vec2 pixel) {
    vec2 at = floor(pixel + vec2(-1.0, 0.5) * _UnscaledTime * _PatternSpeed);
    float row = floor(at.y / 26.0);
    at.x += mod(row, 2.0) * 17.0;
    vec2 cell = vec2(floor(at.x / 34.0), row);
    return Thing(ivec2(at - cell * vec2(34.0, 26.0)) - ivec2(13, 5), mod(cell.x + row, 2.0) < 1.0);
}

vec4 Fragment() {
    vec2 pixel = floor(vec2(192, 108) + world * vec2(21.6, -21.6));
    vec3 c = mix(Sky(pixel.y), _PatternColor.rgb, _PatternOpacity * Pattern(pixel));
    vec2 fromLogo = pixel + 0.5 - _RayOrigin.xy;
    const float steps = 6.0;
    float ray = floor(Ray(fromLogo) * steps + Dither(pixel)) / steps;
    float glow = floor(exp(-dot(fromLogo, fromLogo) / 9000.0) * 8.0 + Dither(pixel.yx)) / 8.0;
    return vec4(c + _RayColor.rgb * (ray * _RayStrength + glow * _GlowStrength), 1);
}
