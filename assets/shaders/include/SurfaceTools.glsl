// What the surface's parts share.
vec2 texel, place;  // this texel, and its middle in the world

// What covers the fruit at a texel.
struct Skin {
    vec3 color;
    float edge;    // distance to the nearest seam, in texels
    float number;  // 0 to 1, of the piece
};

float Hash(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453); }
float Largest(vec3 c) { return max(c.r, max(c.g, c.b)); }

// Light as a screen wants it.
vec3 Encoded(vec3 light) {
    vec3 a = sqrt(light), b = sqrt(a), c = sqrt(b);
    return 0.585122381 * a + 0.783140355 * b - 0.368262736 * c;
}

// One of the eight shades of rind (0) or flesh (1).
vec3 Ramp(float shade, int row) { return Encoded(texelFetch(_RampTex, ivec2(int(clamp(shade + 0.5, 0.0, 7.0)), row), 0).rgb); }

ivec2 InTile(vec2 at) {
    vec2 size = vec2(textureSize(_RindTex, 0));
    return ivec2(at - size * floor(at / size));
}
// The fruit's own pattern: 0 its main colour, above lighter, below darker.
float Pattern(vec2 at) { return floor(texelFetch(_RindIdx, InTile(at), 0).r * 255.0 - 7.5); }
float FleshPattern(vec2 at) { return floor(texelFetch(_FleshIdx, InTile(at), 0).r * 255.0 - 7.5); }

// The style's relief: shades, distance to a seam, number of the piece, highlight.
vec4 Relief(vec2 at) {
    const ivec2 corner = ivec2(CHOICE % 5, CHOICE / 5) * 256;
    vec4 r = texelFetch(_Relief, corner + (ivec2(at) & 255), 0) * 255.0;
    return vec4(floor((r.r - 120.0) / 16.0), r.g / 4.0, r.b / 255.0, floor((r.a - 45.0) / 100.0));
}

// Seeds, tips and specks of another colour than the fruit keep it; `light` is how many shades the relief lightens them.
vec3 WithAccents(vec3 color, vec2 at, float light, float amount) {
    vec3 own = texelFetch(_RindTex, InTile(at), 0).rgb, main = sqrt(_RindAvgLin.rgb);
    vec3 away = own / max(Largest(own), 0.01) - main / max(Largest(main), 0.01);
    return mix(color, own * (1.0 + 0.08 * light), step(0.13, dot(away, away)) * amount);
}

float Steps(float relief) {
#ifdef _SURFACE_SOFT
    return floor(relief * 0.6 + 0.5);
#else
    return floor(relief * _SurfTier.x * _SurfKnob.x + 0.5);
#endif
}
// A highlight pulls a shade towards white.
float Shining(float shade, float shine) { return floor(mix(shade, 7.0, shine * 0.5 * _FxHi) + 0.5); }
