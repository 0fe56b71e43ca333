// Marrowvane/FruitSurface, Materials/FruitSurface
// The skin of the fruit.
uniform sampler2D _RindTex, _FleshTex, _RindIdx, _FleshIdx, _RampTex, _ErosionMask;
uniform vec4 _TileWorld, _MaskRect;

vec4 Fragment() {
    float n = float(textureSize(_RindTex, 0).x) * _TileWorld.z;
    vec2 texel = floor((world - _TileWorld.xy) * n);
    vec2 at = _TileWorld.xy + (texel + 0.5) / n;
    ivec2 tile = ivec2(mod(texel, 48.0));
    vec4 dug = texture(_ErosionMask, (at - _MaskRect.xy) / _MaskRect.zw);
    return vec4(dug.r > 0.2 ? texelFetch(_FleshTex, tile, 0).rgb : texelFetch(_RindTex, tile, 0).rgb, 1);
}
