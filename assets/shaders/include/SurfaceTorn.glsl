// How the skin gives way at the front of a wipe. Beyond the front it is whole, but for cracks that run ahead; behind it, each
// style breaks, peels, melts or unravels in its own way. Where it is gone, the next fruit shows.

const vec4 Gone = vec4(0);
vec4 ShadowBelow(float texels) { return texels < 3.0 ? vec4(0.1, 0.04, 0.1, 0.4) : Gone; }  // of the edge, on the next fruit

// `far` is this texel's distance from where the wipe began, `swept` how long ago in units the front went over it.
vec4 Tearing(Skin skin, vec3 color, float far, float swept) {
    float inner = far - front.y;  // above 0: still covered by what curls or melts
#if SHATTERS
    // Along the seams; the shards shrink as they fall.
    if (swept < 0.0) return vec4(skin.edge < 0.8 && swept > -1.2 ? Ramp(1.0, 0) : color, 1);
    float fallen = max(0.0, swept / 15.0 - 0.1 * skin.number), gap = 0.8 + 60.0 * fallen * sqrt(fallen);
    if (skin.edge < gap) return Gone;
    color = swept < 0.1 ? mix(color, vec3(1, 0.98, 0.92), 0.35 + 0.4 * _FxHi) : color * (1.0 - min(1.6 * fallen, 0.6));
    return vec4(skin.edge < gap + 1.0 ? Ramp(6.0, 0) * (1.0 - min(1.6 * fallen, 0.6)) : color, 1);
#elif CHOICE == 6
    // Each block shrinks away.
    vec2 inBlock = mod(texel, 4.0);
    float left = swept < 0.0 ? 2.0 : swept < 0.35 ? 1.0 : swept < 0.8 ? 0.5 : 0.0;
    bool there = all(lessThan(abs(inBlock - 1.5), vec2(left)));
    return there ? vec4(swept < 0.0 ? color : mix(color, vec3(1), 0.3), 1) : Gone;
#elif CHOICE == 10
    // Swallowed behind a shining horizon.
    if (swept < 0.0) return vec4(swept > -0.5 ? color * 0.6 : color, 1);
    if (swept < 0.07) return vec4(Ramp(7.0, 1), 1);
    if (swept < 0.16) return vec4(Ramp(4.0, 1), 1);
    return skin.number < 0.12 - 0.1 * swept ? vec4(Ramp(6.0, 1), 1) : Gone;
#else
    if (swept < 0.0) return vec4(color, 1);
    float band = max(front.x - front.y, 0.01), along = clamp(inner / band, 0.0, 1.0);  // 0 at the inner edge, 1 at the front
    vec2 from = place - _Wipe.xy;
    float around = atan(from.y, from.x);
#if CHOICE == 5 || CHOICE == 12
    // A leaf that rolls up.
    inner -= 0.3 * skin.number;
    if (inner < 0.0) return ShadowBelow(-inner * front.z);
    float roll = 1.0 - along;
    return vec4(Ramp(roll < 0.08 ? 1.0 : roll < 0.2 ? 4.0 : roll < 0.34 ? 7.0 : roll < 0.6 ? 5.0 : roll < 0.8 ? 4.0 : 3.0, 0), 1);
#elif CHOICE == 11 || CHOICE == 13
    // Melts in waves.
    inner -= 0.22 + 0.2 * sin(around * 9.0 + far * 2.0);
    if (inner < 0.0) return ShadowBelow(-inner * front.z);
    float wave = fract(inner * 1.6 - _Wipe.z * 3.0);
    return vec4(inner < 0.06 ? Ramp(7.0, 0) : swept < 0.06 ? Ramp(6.0, 0) : wave < 0.3 ? Ramp(5.0, 0) : wave < 0.65 ? Ramp(4.0, 0) : color, 1);
#elif CHOICE == 17
    // Row by row the thread is drawn out.
    inner -= 0.16 * step(4.0, mod(texel.y, 8.0));
    if (inner < 0.0) return ShadowBelow(-inner * front.z);
    float thread = mod(texel.y + floor(1.5 * sin(texel.x * 0.45) + 0.5), 4.0);
    return vec4(thread < 2.0 ? Ramp(5.0 - thread, 0) : Ramp(2.0, 1), 1);
#elif CHOICE == 18
    // Folds over.
    inner -= 0.2;
    if (inner < 0.0) return ShadowBelow(-inner * front.z);
    return vec4(inner < 0.06 ? Ramp(6.0, 0) : swept < 0.08 ? Ramp(1.0, 0) : Ramp(4.0, 0), 1);
#else
    // Skin, torn in strips that curl and show their inner side.
    float strip = around * 5.0 + 0.35 * sin(far * 3.0), length = 0.6 * fract(sin(floor(strip) * 12.9898) * 43758.5453);
    float beside = abs(fract(strip) - 0.5) * 2.0;
    inner -= length * (1.0 - beside * beside) + 0.1;
    if (inner < 0.0) return ShadowBelow(-inner * front.z);
    return vec4(inner < 0.05 ? Ramp(7.0, 1) : swept < 0.06 ? Ramp(1.0, 0) : swept < 0.2 ? Ramp(5.0, 0) : Ramp(beside > 0.9 ? 3.0 : 5.0, 1), 1);
#endif
#endif
}

vec4 Wiped(Skin skin, vec3 color) {
    if (_Under > 0.5) return vec4(color, _UnderHole.z < 0.0 || distance(place, _UnderHole.xy) < _UnderHole.z ? 1.0 : 0.0);
    if (_Wipe.z <= 0.0) return vec4(color, 1);
#if CHOICE == 6
    float far = distance(place + (1.5 - mod(texel, 4.0)) / front.z, _Wipe.xy);
#else
    float far = distance(place, _Wipe.xy);
#endif
    float swept = front.x - far;
    if (_WipeMode > 1.5) return vec4(swept < 0.08 ? Ramp(7.0, 0) : color, swept > 0.0 ? 1.0 : 0.0);
    if (_WipeMode > 0.5) return vec4(swept > -0.08 ? Ramp(7.0, 0) : color, swept < 0.0 ? 1.0 : 0.0);
    return Tearing(skin, color, far, swept);
}
