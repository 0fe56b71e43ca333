// How the skin gives way at the front of a wipe. Beyond the front it is whole, but for cracks that run ahead; behind it, each
// style breaks, peels, melts or unravels in its own way. Where it is gone, the next fruit shows.

void Shadow(inout Swatch swatch, float texels) {  // of the edge, on the next fruit
    swatch.tint = vec3(0.15, 0.06, 0.15);
    swatch.white = 0.0;
    swatch.alpha = texels < 3.0 ? 0.4 : 0.0;
}

// `far` is this texel's distance from where the wipe began; `swept`, how far the front is past it.
void Tear(inout Swatch swatch, float far, float swept) {
    float inner = far - front.y;  // above 0: still covered by what curls or melts
#if SHATTERS
    // Along the seams; the shards shrink as they fall. The farthest ones break early enough, and fall fast enough, to be gone when
    // the shortest of these wipes ends.
    float begins = min(ShatterDelay + far / ShatterSpeed, ShatterSeconds - ShatterHurry), since = _Wipe.z - begins;
    if (since < 0.0) {
        if (swatch.edge < 0.8 && since > -0.08) Paint(swatch, 1.0, 0.0);
        return;
    }
    float hurry = max(1.0, 0.7 / (ShatterSeconds - begins)), fallen = max(0.0, since * hurry - 0.1 * swatch.number), gap = 0.8 + 60.0 * fallen * sqrt(fallen);
    if (swatch.edge < gap + 1.0) Paint(swatch, 6.0, 0.0);
    swatch.tint *= 1.0 - min(1.6 * fallen, 0.6);
    swatch.white = since < 0.004 ? 0.35 + 0.4 * _FxHi : swatch.white;
    swatch.alpha = step(gap, swatch.edge);
#elif STYLE == PIXEL
    // Each block shrinks away.
    float left = swept < 0.0 ? 2.0 : swept < 0.35 ? 1.0 : swept < 0.8 ? 0.5 : 0.0;
    vec2 inBlock = abs(mod(texel, 4.0) - 1.5);
    swatch.alpha = max(inBlock.x, inBlock.y) < left ? 1.0 : 0.0;
    swatch.white = swept < 0.0 ? swatch.white : 0.3;
#elif STYLE == COSMIC
    // Swallowed behind a shining horizon.
    if (swept < 0.0) {
        swatch.tint *= swept > -0.5 ? 0.6 : 1.0;
        return;
    }
    Paint(swatch, swept < 0.07 ? 7.0 : swept < 0.16 ? 4.0 : 6.0, 1.0);
    swatch.alpha = swept < 0.16 || swatch.number < 0.12 - 0.1 * swept ? 1.0 : 0.0;
#else
    if (swept < 0.0) return;
#if STYLE == JELLY || STYLE == SODA
    // Melts in waves.
    inner -= 0.22 + 0.2 * Sway(Around(place - _Wipe.xy) * 2.25 + far * 0.3);
    float wave = fract(inner * 1.6 - _Wipe.z * 3.0);
    if (inner < 0.06 || swept < 0.06 || wave < 0.65) Paint(swatch, inner < 0.06 ? 7.0 : swept < 0.06 ? 6.0 : wave < 0.3 ? 5.0 : 4.0, 0.0);
#elif STYLE == KNIT
    // Row by row the thread is drawn out.
    inner -= 0.16 * step(4.0, mod(texel.y, 8.0));
    float thread = mod(texel.y + floor(1.5 * Sway(texel.x / 14.0) + 0.5), 4.0);
    Paint(swatch, thread < 2.0 ? 5.0 - thread : 2.0, thread < 2.0 ? 0.0 : 1.0);
#elif STYLE == CREPE
    // Folds over.
    inner -= 0.2;
    Paint(swatch, inner < 0.06 ? 6.0 : swept < 0.08 ? 1.0 : 4.0, 0.0);
#else
    // The skin comes off, and for a moment the flesh lies bare. Rags hang on at the front; of gold and pearl, whole flakes stick.
#if STYLE == GILDED || STYLE == NACRE
    bool sticks = swatch.number * 1.2 < inner / max(front.x - front.y, 0.01) && swatch.edge > 1.5;
#else
    bool sticks = swept < 0.9 * swatch.number * min(swatch.edge * 0.1, 1.0);
#endif
    inner -= 0.1 + 0.5 * swatch.number * min(swatch.edge * 0.12, 1.0);
    if (swept < 0.05) Line(swatch);
    else if (!sticks) BareFlesh(swatch, swept < 0.18 ? -3.0 : inner < 0.06 ? 1.0 : -0.6);
#endif
    if (inner < 0.0) Shadow(swatch, -inner * grid.x);
#endif
}

void Wipe(inout Swatch swatch) {
    if (_Under > 0.5) {
        swatch.alpha = _UnderHole.z < 0.0 || distance(place, _UnderHole.xy) < _UnderHole.z ? 1.0 : 0.0;
        return;
    }
    if (_Wipe.z <= 0.0) return;
#if STYLE == PIXEL
    float far = distance(place + (1.5 - mod(texel, 4.0)) * grid.y, _Wipe.xy);
#else
    float far = distance(place, _Wipe.xy);
#endif
    float swept = front.x - far;
    if (_WipeMode < 0.5) {
        Tear(swatch, far, swept);
        return;
    }
    // Into another dimension and back: a clean edge that opens, and one that closes.
    if (abs(swept) < 0.08) Paint(swatch, 7.0, 0.0);
    swatch.alpha = step(0.0, _WipeMode > 1.5 ? swept : -swept);
}
