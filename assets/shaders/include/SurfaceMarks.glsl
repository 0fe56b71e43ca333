// What landings do to the skin.

// Pale surfaces borrow their dark lines from the flesh.
#define PALE (STYLE == FROZEN || STYLE == NACRE || STYLE == CREPE)

// A crack: white in what is clear, glowing over fire and in the sky, else dark.
#if STYLE == FROZEN || STYLE == GLASS || STYLE == CRYSTAL
#define CRACK 7.0, 0.0
#elif STYLE == COSMIC || STYLE == LAVA
#define CRACK 6.0, 1.0
#endif

// The fruit's inside, lighter or darker.
void BareFlesh(inout Swatch swatch, float light) {
#if STYLE == RAW || STYLE == FOOD
    vec3 flesh = texelFetch(_FleshTex, InTile(texel), 0).rgb;
    swatch.own = mix(flesh, flesh * flesh, clamp(-0.2 * light - 0.1, 0.0, 1.0));
    vec3 apart = sqrt(_RindAvgLin.rgb) - sqrt(_FleshAvgLin.rgb);  // flesh that looks like the rind is paler
    swatch.white = clamp(0.3 + 0.2 * light, 0.0, 0.5) + 0.4 * max(0.0, 1.0 - 6.0 * dot(apart, apart));
    swatch.tint = vec3(1);
#else
    Paint(swatch, floor(6.0 + light + Pattern(_FleshIdx, texel) * (1.0 - 0.6 * _FleshFlatten)), 1.0);
#if STYLE != COSMIC
    swatch.tint = vec3(1.04, 1.0, 0.93);  // warm, also where it is nearly white
#endif
#endif
}
// A dark line of the skin itself.
void Line(inout Swatch swatch) {
#if STYLE == RAW || STYLE == FOOD
    swatch.own *= vec3(0.5, 0.36, 0.45);
    swatch.white = 0.0;
#elif PALE
    Paint(swatch, 0.0, 1.0);
#else
    Paint(swatch, 1.0, 0.0);
#endif
}

void Mark(inout Swatch swatch) {
    vec4 dug = Dug(vec2(0));
    float above = Dug(vec2(-1, 1)).r, farAbove = Dug(vec2(-3, 3)).r, below = Dug(vec2(1, -1)).r;
    if (dug.r > Through) {
        // Every landing takes about half of what is left. So it leaves a step, with its shadow at the upper left and its
        // light at the lower right; deep down they are calmer.
        float left = 1.004 - dug.r, higher = 1.004 - 1.35 * left, landings = min(-1.1 * log2(left), 3.5);
        float light = above < higher ? -2.0 : farAbove < min(higher, 0.5) ? -1.0 : below < higher ? 1.0 : 0.0;
        light = light * (landings < 2.0 ? 1.0 : 0.5) + dug.b * 2.0 * _SurfTier.z - floor(landings + 1.0) * 0.45;
        if (above < Through) Line(swatch);
        else BareFlesh(swatch, light);
    } else if (dug.g > 0.1) {
#if defined(CRACK)
        Paint(swatch, CRACK);
#else
        Line(swatch);
#endif
    }
}
