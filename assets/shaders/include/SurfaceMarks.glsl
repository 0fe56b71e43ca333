// What landings do to the skin.

vec4 Dug(vec2 offset) {
    vec2 at = texel + offset;
#if CHOICE == 6 || CHOICE == 17
    at = floor(at / 4.0) * 4.0 + 1.5;  // whole blocks and whole stitches
#endif
    at = (_TileWorld.xy + (at + 0.5) / front.z - _MaskRect.xy) / _MaskRect.zw;
    return texture(_ErosionMask, at);
}
// How many landings deep.
float Depth(float torn) { return torn < 0.2 ? 0.0 : 1.0 + floor(min(-1.1 * log2(1.002 - torn), 6.0)); }

// The edge of the skin where it is torn: a dark line. Pale surfaces borrow it from the flesh.
#define PALE (CHOICE == 2 || CHOICE == 12 || CHOICE == 18)

// A crack: white in what is clear, glowing over fire and in the sky, else dark.
#if CHOICE == 2 || CHOICE == 3 || CHOICE == 9
#define CRACK 7.0, 0.0
#elif CHOICE == 10 || CHOICE == 15
#define CRACK 6.0, 1.0
#else
#define CRACK 1.0, 0.0
#endif

void Mark(inout Swatch swatch) {
    vec4 dug = Dug(vec2(0));
    float depth = Depth(dug.r), above = Depth(Dug(vec2(-1, 1)).r), farAbove = Depth(Dug(vec2(-3, 3)).r), below = Depth(Dug(vec2(1, -1)).r);
    if (depth > 0.0) {
        // Terraces: each step down has its shadow at the upper left and its light at the lower right.
        float light = (above < depth ? -2.0 : farAbove < min(depth, 2.0) ? -1.0 : below < depth ? 1.0 : 0.0) + dug.b * 2.0 * _SurfTier.z - min(depth, 5.0) * 0.6;
        bool wall = above == 0.0;
#if CHOICE == 0 || CHOICE == 8
        vec3 flesh = texelFetch(_FleshTex, InTile(texel), 0).rgb;
        swatch.own = wall ? swatch.own * vec3(0.5, 0.36, 0.45) : mix(flesh, flesh * flesh, clamp(-0.2 * light - 0.1, 0.0, 1.0));
        swatch.white = wall ? 0.0 : clamp(0.3 + 0.2 * light, 0.0, 0.5);
        swatch.tint = vec3(1);
#else
        Paint(swatch, wall ? (PALE ? 0.0 : 1.0) : floor(6.0 + light + Pattern(_FleshIdx, texel) * (1.0 - 0.6 * _FleshFlatten)), wall && !PALE ? 0.0 : 1.0);
#endif
    } else if (dug.g > 0.1) {
#if CHOICE == 0 || CHOICE == 8
        swatch.own *= vec3(0.5, 0.36, 0.45);
#else
        Paint(swatch, CRACK);
#endif
    }
}
