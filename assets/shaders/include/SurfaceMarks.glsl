// What landings do to the skin.

vec4 Dug(vec2 offset) {
    vec2 at = (place + offset / front.z - _MaskRect.xy) / _MaskRect.zw;
    return texelFetch(_ErosionMask, ivec2(clamp(at, 0.0, 0.999) * vec2(textureSize(_ErosionMask, 0))), 0);
}
// How many landings deep.
float Depth(float torn) { return torn < 0.2 ? 0.0 : 1.0 + floor(min(-1.1 * log2(1.002 - torn), 6.0)); }

void Mark(inout Swatch swatch) {
    vec4 dug = Dug(vec2(0));
    float depth = Depth(dug.r), above = Depth(Dug(vec2(-1, 1)).r), below = Depth(Dug(vec2(1, -1)).r);
    if (depth > 0.0) {
        // Terraces: each step down has its shadow at the upper left and its light at the lower right.
        float shade = 5.5 - min(depth, 5.0) * 0.6 + Pattern(_FleshIdx, texel) * (1.0 - 0.6 * _FleshFlatten);
        shade += (above < depth ? -2.0 : below < depth ? 1.0 : 0.0) + dug.b * 2.0 * _SurfTier.z;
        bool wall = above == 0.0;
        Paint(swatch, wall ? 1.0 : floor(shade + 0.5), wall ? 0.0 : 1.0);
    } else if (dug.g > 0.25) {
        Paint(swatch, 1.0, 0.0);
    }
}
