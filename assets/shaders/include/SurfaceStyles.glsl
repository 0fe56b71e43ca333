// What makes the styles differ.

// How strongly the fruit's pattern shows, how much specks of another colour keep it, and the middle shade.
const vec3 Weights[19] = vec3[19](
    vec3(1, 1, 3),      // raw
    vec3(1, 1, 3),      // tanghulu
    vec3(0.5, 0, 3),    // frozen
    vec3(0.6, 0.8, 3),  // glass
    vec3(0, 0, 3),      // wax
    vec3(0.5, 0, 4),    // gilded
    vec3(1, 1, 3),      // pixel
    vec3(0.6, 0, 3),    // stone
    vec3(1, 1, 3),      // food
    vec3(0, 0, 3),      // crystal
    vec3(0, 0, 2),      // cosmic
    vec3(1, 1, 3),      // jelly
    vec3(0, 0, 3),      // nacre
    vec3(0.5, 0.7, 3),  // soda
    vec3(0.5, 0, 3),    // stained
    vec3(0.5, 0, 3),    // lava
    vec3(1, 1, 3),      // popit
    vec3(1, 1, 3),      // knit
    vec3(0, 0, 4)       // crepe
);

// How much of the fruit's own colour shows through what covers it; little on the calm look.
#ifdef _SURFACE_SOFT
const float Shows = 0.5;
#else
const float Shows = 1.0;
#endif

// Where in the fruit's pattern a texel lies.
vec2 InFruit(vec2 at) {
#if STYLE == PIXEL
    return floor(at / 4.0);    // each of its texels is four wide
#elif STYLE == POPIT
    return floor(at / 16.0) * 3.0;
#elif STYLE == KNIT
    return floor(at / 8.0) * 2.0;
#elif STYLE == JELLY
    return at + floor(Sway(at.yx * vec2(0.018, 0.015) + _Time * vec2(0.3, 0.25)) * 1.6 * _SurfKnob.z + 0.5);
#else
    return at;
#endif
}

// Light on a large uneven body: −1 to 1 in whole steps, whose borders are mixed from both sides.
float Body(vec2 at) {
    float light = Sway(at.x * 0.0031 + at.y * 0.0012) + Sway(at.y * 0.0046 - at.x * 0.0014 + 0.3) + 0.6 * Sway(at.x * 0.0083 - at.y * 0.0067);
    light = 0.7 * light + 0.003 * (at.y - 216.0) - 0.0015 * (at.x - 360.0);
    return clamp(floor(light + 0.5 + 0.35 * (Dither(at) - 0.5)), -1.0, 1.0);
}

Swatch Covered(vec2 at) {
    const vec3 weights = Weights[STYLE];
    vec2 fruit = InFruit(at);
#if STYLE == JELLY
    vec4 relief = Relief(fruit);
#elif STYLE == SODA
    vec4 relief = Relief(at - vec2(0, floor(mod(_Time * 7.0 * _SurfKnob.z, 256.0))));
#else
    vec4 relief = Relief(at);
#endif
#if STYLE == POPIT
    // A dome that was hit in its middle is popped: a hollow.
    if (Dug(floor(at / 16.0) * 16.0 + 7.5 - at).r > Through && relief.g < 6.3) relief.ra = vec2(-1.5 * relief.r - 1.0, 0.0);
#endif
    float light = Steps(relief.r);
#if STYLE == RAW || STYLE == SODA || STYLE == CREPE
    light += Body(at);
#endif
    Swatch swatch = Swatch(0.0, 0.0, vec3(1), 0.0, vec3(0), 0.0, 1.0, relief.g, relief.b);

#if OWN_COLORS || STYLE == GILDED
    swatch.own = texelFetch(_RindTex, InTile(fruit), 0).rgb;
#endif
#if STYLE == RAW || STYLE == FOOD
    // The fruit's own picture, lighter or darker.
    swatch.keeps = 1.0;
    swatch.white = relief.a * 0.45 * _FxHi + max(light, 0.0) * 0.09;
    swatch.own *= mix(vec3(1), swatch.own * 0.92, max(-light, 0.0) * 0.32);
#if STYLE == FOOD
    swatch.tint = vec3(0.95, 0.8, 0.58) * mix(vec3(1), vec3(0.5, 0.4, 0.4), min(-light, 3.0) * 0.35);
#endif
#else
    swatch.shade = weights.z + light;
#if STYLE == POPIT
    if (relief.g < 6.3)
#endif
#if STYLE == GILDED
    swatch.shade += floor(dot(swatch.own, vec3(1.2, 2.4, 0.4)) - even + 0.5);  // the pattern once more, without looking it up
#else
    if (weights.x > 0.0) swatch.shade += floor(Pattern(_RindIdx, fruit) * weights.x + 0.5);
#endif
    // A highlight pulls it towards white.
    swatch.shade = floor(mix(swatch.shade, 7.0, relief.a * 0.5 * sqrt(_FxHi)) + 0.5);
#if OWN_COLORS
    // Seeds, tips and specks of another colour than the fruit keep it.
    vec3 main = sqrt(_RindAvgLin.rgb), away = swatch.own / max(Largest(swatch.own), 0.01) - main / max(Largest(main), 0.01);
    swatch.keeps = step(0.13, dot(away, away)) * weights.y;
#if STYLE == POPIT
    swatch.keeps *= step(relief.g, 6.3);  // only the domes
#endif
    swatch.own *= 1.0 + 0.08 * light;
#endif
#endif

#if WORN
    // Where the relief is deepest, it is open: the fruit lies there, at its edge in shadow.
    bool open = relief.r < -6.5;
#if STYLE == WAX
    swatch.own = juice;
    swatch.white = open ? 0.4 * relief.a : 0.0;
#elif STYLE == STONE
    swatch.own = juice * (1.0 + 0.15 * Pattern(_RindIdx, fruit));
#endif
    swatch.own *= relief.r < -7.5 ? 1.0 : 0.6;
    swatch.keeps = open ? Shows : 0.0;
#ifdef _SURFACE_SOFT
    if (open) swatch.shade = weights.z;
#endif
#elif STYLE == COSMIC
    // Clouds that drift, and stars that twinkle.
    vec2 drift = at + vec2(100, 330) + _Time * _SurfKnob.z * vec2(0.7, 0.25);  // small pictures show the grid's corner: a cloud lies there
    float cloud = Sway(drift.x * 0.0031 + drift.y * 0.0017) + Sway(drift.y * 0.0052 - drift.x * 0.0013 + 0.3) + 0.5 * Sway(drift.x * 0.0079 - drift.y * 0.0061);
    float bright = 2.3 + cloud + relief.r + 0.4 * (Dither(at) - 0.5) + 0.7 * sign(Pattern(_RindIdx, fruit));
    swatch.shade = clamp(floor(bright), 0.0, 4.0);
    swatch.own = (0.2 + 0.2 * swatch.shade) * juice;  // the clouds have the fruit's colour
    swatch.keeps = min(0.28 * swatch.shade, 0.85) * Shows;
    if (relief.a * (0.8 + 0.5 * Sway(_Time * 0.14 * Calm() + relief.b)) > 0.6) swatch.shade = relief.a > 1.0 ? 7.0 : 5.0, swatch.row = 1.0, swatch.keeps = 0.0;
#elif STYLE == FROZEN
    // Frost is white and blue on every fruit.
    swatch.own = mix(vec3(0.56, 0.74, 0.92), vec3(0.95, 0.99, 1.0), clamp(relief.r * 0.3 + 0.06 * swatch.shade - 0.1, 0.0, 1.0));
    swatch.keeps = relief.r > 1.5 ? 0.9 : relief.r > 0.5 ? 0.7 : 0.12;
#elif STYLE == NACRE
    // Mother of pearl: the light's colour changes from band to band.
    float band = relief.b * 4.0;
    swatch.tint = band < 1.0 ? vec3(1.02, 0.94, 0.98) : band < 2.0 ? vec3(0.92, 1.03, 1.01) : band < 3.0 ? vec3(1.04, 1.0, 0.9) : vec3(0.96, 0.94, 1.06);
#elif STYLE == STAINED
    // Most panes have the fruit's colour, some another.
    float pane = floor(mod(relief.b * 255.0, 7.0));
    if (relief.r > -5.0) swatch.tint = pane == 1.0 ? vec3(1.0, 0.62, 0.5) : pane == 4.0 ? vec3(0.55, 0.8, 1.15) : pane == 5.0 ? vec3(1.15, 1.0, 0.55) : vec3(1);
#elif STYLE == LAVA
    float pulse = 0.5 + 0.5 * Sway(_Time * 0.2 * Calm() + relief.b);
    float heat = relief.g < 0.6 ? 4.5 + pulse : relief.g < 1.4 ? 3.0 + pulse : relief.g < 2.2 ? 1.0 + pulse : -1.0;
    if (heat > 0.0) swatch.shade = floor(heat + 0.5), swatch.row = 1.0;
#endif
    return swatch;
}
