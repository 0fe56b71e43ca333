// Marrowvane/EndingSky, Materials/EndingSky
// Behind the credits: an evening from plum to ink, in few dithered tones, with dots of a tablecloth that drift by.
uniform vec4 _Resolution;     // in its own pixels
uniform float _UnscaledTime;

const vec3 Tones[5] = vec3[5](vec3(0.055, 0.043, 0.067), vec3(0.098, 0.067, 0.098), vec3(0.157, 0.086, 0.129), vec3(0.227, 0.114, 0.165), vec3(0.306, 0.137, 0.196));

#include "Dither.glsl"

vec4 Fragment() {
    vec2 pixel = floor(ScreenUv() * _Resolution.xy);
    float height = pixel.y / _Resolution.y;
    float wave = 0.025 * sin(pixel.x * 0.021 + _UnscaledTime * 0.24) + 0.015 * sin(pixel.x * 0.047 - _UnscaledTime * 0.17);
    float light = clamp(1.0 - height * 1.15 + wave, 0.0, 1.0) * 3.4;
    float tone = floor(light + Dither(pixel));

    // Every other row of dots stands between those of its neighbours.
    vec2 cloth = pixel + floor(_UnscaledTime * vec2(4.0, -2.5));
    float row = floor(cloth.y / 20.0);
    vec2 cell = vec2(mod(cloth.x + 10.0 * mod(row, 2.0), 20.0), mod(cloth.y, 20.0)) - 9.5;
    if (dot(cell, cell) < 7.0) tone += 1.0;
    return vec4(Tones[int(clamp(tone, 0.0, 4.0))], color.a);
}
