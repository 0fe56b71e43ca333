// What the surface's parts share.
vec2 place = vec2(0);  // the middle of this texel in the world
vec2 texel = vec2(0);  // the texel of the fruit that lies there now

// The look of a texel.
struct Swatch {
    float shade;   // 0 to 7, dark to light
    float row;     // of the rind's colours (0) or the flesh's (1)
    vec3 tint;     // multiplies them
    float white;   // a share of white over all
    vec3 own;      // the fruit's own colour, which shows instead by this share:
    float keeps;
    float alpha;   // 0: gone
    float edge;    // distance to the nearest seam of the surface, in texels
    float number;  // 0 to 1, of the piece between the seams
};

float Largest(vec3 c) { return max(c.r, max(c.g, c.b)); }
// Back and forth between −1 and 1 once in every turn, like a sine, and cheaper where a processor draws.
float Sway(float turns) {
    float t = abs(fract(turns) - 0.5) * 4.0 - 1.0;
    return t * (1.5 - 0.5 * t * t);
}
vec2 Sway(vec2 turns) { return vec2(Sway(turns.x), Sway(turns.y)); }
// How much may twinkle and pulse.
float Calm() { return _SurfKnob.z * (1.0 - _ComfortCalm); }
// The threshold of a texel when two shades are mixed, 0 to 1.
float Dither(vec2 at) {
    vec2 coarse = floor(at * 0.5);
    return fract(at.x * 0.5 + at.y * at.y * 0.75) + 0.25 * fract(coarse.x * 0.5 + coarse.y * coarse.y * 0.75);
}
// The direction of a vector, 0 to 4 around the circle.
float Around(vec2 v) {
    float a = v.y / max(abs(v.x) + abs(v.y), 0.0001);
    return v.x < 0.0 ? 3.0 - a : 1.0 + a;
}

vec3 ColorOf(Swatch swatch) {
    vec3 light = texelFetch(_RampTex, ivec2(int(clamp(swatch.shade + 0.5, 0.0, 7.0)), int(swatch.row)), 0).rgb;
    // As a screen wants it, to a 255th.
    vec3 root = sqrt(light), color = root + (1.0 - root) * (root - 0.1) * (0.292 - 0.2125 * root);
#if OWN_COLORS || WORN || STYLE == FROZEN || STYLE == COSMIC
    color = mix(color, swatch.own, swatch.keeps);
#endif
    return mix(color * swatch.tint, vec3(1, 0.99, 0.94), swatch.white);
}

void Paint(inout Swatch swatch, float shade, float row) {
    swatch.shade = shade;
    swatch.row = row;
    swatch.keeps = 0.0;
    swatch.tint = vec3(1);
    swatch.white = 0.0;
}

ivec2 InTile(vec2 at) { return ivec2(at - tile.xy * floor((at + 0.5) * tile.zw)); }
// The fruit's own pattern: 0 its main colour, above lighter, below darker.
float Pattern(sampler2D index, vec2 at) { return floor(texelFetch(index, InTile(at), 0).r * 255.0 - 7.5); }

// The style's relief: shades, distance to a seam, number of the piece, highlight. art/surfaces.py draws it; each tile hangs
// half its height lower than the one to its left.
vec4 Relief(vec2 at) {
    const ivec2 corner = ivec2(STYLE % 5, STYLE / 5) * 256;
    ivec2 on = ivec2(at);
    on.y += (on.x >> 8) * 128;
    vec4 r = texelFetch(_Relief, corner + (on & 255), 0) * 255.0;
    return vec4((r.r - 128.0) / 16.0, r.g / 4.0, r.b / 255.0, floor((r.a - 45.0) / 100.0));
}

float Steps(float relief) {
#ifdef _SURFACE_SOFT
    return floor(relief * 0.6 + 0.5);
#else
    return floor(relief * _SurfTier.x * _SurfKnob.x + 0.5);
#endif
}

const float Through = 0.2;  // so deep a tear shows the flesh
// What the mask says of the texel that lies so far from here.
vec4 Dug(vec2 offset) {
    vec2 at = texel + offset + 0.5;
#if STYLE == PIXEL || STYLE == KNIT
    at = floor(at / 4.0) * 4.0 + 2.0;  // whole blocks, whole stitches
#endif
    return texelFetch(_ErosionMask, clamp(ivec2(at * toMask.xy + toMask.zw), ivec2(0), textureSize(_ErosionMask, 0) - 1), 0);
}
