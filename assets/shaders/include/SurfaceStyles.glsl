// What makes the styles differ. For each: how strongly the fruit's pattern shows, how much specks of another colour keep
// it, and the middle shade.
#if CHOICE == 1     // tanghulu
#define STYLE 1.0, 1.0, 3.0
#elif CHOICE == 2   // frozen
#define STYLE 0.5, 0.35, 3.0
#elif CHOICE == 3   // glass
#define STYLE 0.6, 0.8, 3.0
#elif CHOICE == 4   // wax
#define STYLE 0.0, 0.0, 3.0
#elif CHOICE == 5   // gilded
#define STYLE 0.5, 0.0, 4.0
#elif CHOICE == 6   // pixel
#define STYLE 1.0, 1.0, 3.0
#elif CHOICE == 7   // stone
#define STYLE 0.6, 0.0, 3.0
#elif CHOICE == 9   // crystal
#define STYLE 0.5, 0.5, 3.0
#elif CHOICE == 10  // cosmic
#define STYLE 0.0, 0.0, 2.0
#elif CHOICE == 11  // jelly
#define STYLE 1.0, 1.0, 3.0
#elif CHOICE == 12  // nacre
#define STYLE 0.5, 0.0, 3.0
#elif CHOICE == 13  // soda
#define STYLE 0.5, 0.7, 3.0
#elif CHOICE == 14  // stained
#define STYLE 0.5, 0.0, 3.0
#elif CHOICE == 15  // lava
#define STYLE 0.5, 0.0, 3.0
#elif CHOICE == 16  // popit
#define STYLE 1.0, 1.0, 3.0
#elif CHOICE == 17  // knit
#define STYLE 1.0, 1.0, 3.0
#elif CHOICE == 18  // crepe
#define STYLE 0.0, 0.0, 4.0
#else
#define STYLE 1.0, 1.0, 3.0
#endif

// The fruit's own picture, lighter or darker.
vec3 Own(vec2 at, float light) {
    vec3 own = texelFetch(_RindTex, InTile(at), 0).rgb;
    return light < 0.0 ? own * mix(vec3(1), vec3(0.7, 0.62, 0.68), -light * 0.5) : mix(own, vec3(1, 0.98, 0.88), light * 0.16);
}

// Where in the fruit's pattern a texel lies.
vec2 InFruit(vec2 at) {
#if CHOICE == 6
    return floor(at / 4.0);    // each of its texels is four wide
#elif CHOICE == 16
    return floor(at / 16.0) * 3.0;
#elif CHOICE == 17
    return floor(at / vec2(8, 8)) * 2.0;
#elif CHOICE == 11
    vec2 sway = sin(at.yx * vec2(0.11, 0.09) + _Time.x * vec2(1.9, 1.6));
    return at + floor(sway * 1.6 * _SurfKnob.z + 0.5);
#else
    return at;
#endif
}

vec2 InRelief(vec2 at) {
#if CHOICE == 11
    return InFruit(at);
#elif CHOICE == 13
    return at - vec2(0, floor(mod(_Time.x * 7.0 * _SurfKnob.z, 256.0)));
#else
    return at;
#endif
}

Skin Covered(vec2 at) {
    vec3 style = vec3(STYLE);
    vec4 relief = Relief(InRelief(at));
    vec2 fruit = InFruit(at);
    float light = Steps(relief.r);
#if CHOICE == 0
    vec3 color = mix(Own(fruit, light), vec3(1, 1, 0.96), relief.a * 0.45 * _FxHi);
#elif CHOICE == 8
    vec3 own = Own(fruit, 0.0) * vec3(0.95, 0.8, 0.58);
    vec3 color = mix(mix(own, vec3(0.26, 0.12, 0.08), clamp(-light * 0.27, 0.0, 0.8)), vec3(1, 0.92, 0.7), relief.a * 0.3);
#else
    float pattern = floor(Pattern(fruit) * style.x + 0.5);
    float shade = Shining(style.z + pattern + light, relief.a);
    vec3 color = WithAccents(Ramp(shade, 0), fruit, light, style.y);
#endif
#if CHOICE == 12
    // Mother of pearl: the light's colour changes from band to band.
    float band = relief.b * 4.0;
    color *= band < 1.0 ? vec3(1.02, 0.94, 0.98) : band < 2.0 ? vec3(0.92, 1.03, 1.01) : band < 3.0 ? vec3(1.04, 1.0, 0.9) : vec3(0.96, 0.94, 1.06);
#elif CHOICE == 14
    // Most panes have the fruit's colour, some another.
    float pane = floor(mod(relief.b * 255.0, 7.0));
    if (relief.r > -5.0) color *= pane == 1.0 ? vec3(1.0, 0.62, 0.5) : pane == 4.0 ? vec3(0.55, 0.8, 1.15) : pane == 5.0 ? vec3(1.15, 1.0, 0.55) : vec3(1);
#elif CHOICE == 15
    float pulse = 0.5 + 0.5 * sin(_Time.x * 1.3 + relief.b * 6.3);
    float heat = relief.g < 0.6 ? 5.0 + pulse : relief.g < 1.4 ? 3.5 + pulse : relief.g < 2.2 ? 1.0 + pulse : -1.0;
    if (heat > 0.0) color = Ramp(floor(heat + 0.5), 1);
#endif
    return Skin(color, relief.g, relief.b);
}
