// Marrowvane/FruitSurface
// The skin of the fruit, texel by texel: its own pattern, shaped by what covers it (the style), torn by landings, and wiped
// away when it is killed. Every style is a program of its own; what they differ in stands in include/SurfaceStyles.glsl.
// Each step only says which shade a texel has; the colour is looked up once, at the end.
// Pass 1 is for frames in which nothing special happens: no wipe, no dent, no ripples, no rift.
//! choose _Style 19 _ST
//! shared
#include "SurfaceNames.glsl"
uniform vec4 _TileWorld;  // the grid's corner, tiles to a unit
uniform sampler2D _RindTex;
uniform vec4 _RindAvgLin, _FleshAvgLin;
uniform vec4 _Wipe;       // origin, seconds, largest radius
uniform float _WipeMode, _Under;
uniform vec4 _UnderHole;  // origin, radius within which the layer below may show; below 0 everywhere
uniform vec4 _MaskRect;   // what the erosion mask covers
uniform sampler2D _ErosionMask;
uniform vec4 _KillPinch;  // a dent: centre, depth, radius
uniform vec4 _RiftZone, _RiftZoneP;  // a diamond: centre and half axes; its share of them, how far it has faded, 0, 1 while open
VARYING vec2 spot;        // in texels from the grid's corner
flat VARYING vec2 front;  // of a wipe: where it stands, and what lags behind it

// What is the same for all texels is reckoned once, so that none of them has to divide.
flat VARYING vec2 grid;      // texels to a unit, and 1 / that
flat VARYING vec4 tile;      // the size of the fruit's pattern, and 1 / that
flat VARYING vec4 toMask;    // from texels to those of the mask: times xy, plus zw
flat VARYING vec3 perAxis;   // 1 / the rift's half axes; 1 / the dent's radius squared
uniform vec4 _SurfImp[8];  // ripples: centre, when they began, strength
#if STYLE == JELLY
flat VARYING vec4 ring0, ring1, ring2, ring3;  // those that run: centre, radius, how far they push
#elif STYLE == WAX || STYLE == STONE || STYLE == COSMIC
flat VARYING vec3 juice;  // the fruit's colour where it shines through
#elif STYLE == GILDED
flat VARYING float even;  // how light the fruit is on the whole
#endif
#include "SurfaceWipe.glsl"

//! vertex
float Paleness(vec3 c) { return min(c.r, min(c.g, c.b)) / max(c.r, max(c.g, c.b)); }

void Vertex() {
    if (_Under > 0.5 && _UnderHole.z >= 0.0) world = clamp(world, _UnderHole.xy - _UnderHole.z, _UnderHole.xy + _UnderHole.z);
    tile.xy = vec2(textureSize(_RindTex, 0));
    tile.zw = 1.0 / tile.xy;
    grid.x = _TileWorld.z * tile.x;
    grid.y = 1.0 / grid.x;
    spot = (world - _TileWorld.xy) * grid.x;
    front = vec2(WipeFront(_Wipe.z, _Wipe.w), WipeLag(_Wipe.z, _Wipe.w));
    vec2 maskTexels = vec2(textureSize(_ErosionMask, 0)) / _MaskRect.zw;
    toMask = vec4(maskTexels * grid.y, (_TileWorld.xy - _MaskRect.xy) * maskTexels);
    perAxis = 1.0 / max(vec3(_RiftZone.zw, _KillPinch.w * _KillPinch.w), 0.0001);
#if STYLE == JELLY
    ring0 = ring1 = ring2 = ring3 = vec4(0);
    for (int i = 0; i < 8; ++i) {
        float age = (_Time - _SurfImp[i].z) / 0.9;
        if (_SurfImp[i].w <= 0.0 || age < 0.0 || age >= 1.0) continue;
        ring3 = ring2, ring2 = ring1, ring1 = ring0;
        ring0 = vec4(_SurfImp[i].xy, 4.5 * age, 5.0 * _SurfImp[i].w * (1.0 - age));
    }
#elif STYLE == WAX
    juice = sqrt(Paleness(_RindAvgLin.rgb) < Paleness(_FleshAvgLin.rgb) ? _RindAvgLin.rgb : _FleshAvgLin.rgb);  // a kiwi's is green
#elif STYLE == COSMIC
    juice = _RindAvgLin.rgb / max(_RindAvgLin.r, max(_RindAvgLin.g, _RindAvgLin.b));  // as bright as it can be
    juice = mix(juice, sqrt(juice), 0.5);
#elif STYLE == STONE
    juice = sqrt(_RindAvgLin.rgb);
#elif STYLE == GILDED
    even = dot(sqrt(_RindAvgLin.rgb), vec3(1.2, 2.4, 0.4));
#endif
}

//! fragment
uniform sampler2D _FleshTex, _RindIdx, _FleshIdx, _RampTex, _Relief;
uniform float _FleshFlatten;
uniform vec4 _SurfTier, _SurfKnob;
uniform float _FxHi, _ComfortCalm, _DarkField, _HomewardHushField;

// Styles in which the fruit keeps some colours of its own.
#define OWN_COLORS (STYLE == RAW || STYLE == TANGHULU || STYLE == GLASS || STYLE == PIXEL || STYLE == FOOD || STYLE == JELLY || STYLE == SODA || STYLE == POPIT || STYLE == KNIT)
// Styles that are worn off here and there, so that the fruit shows.
#define WORN (STYLE == GILDED || STYLE == STONE || STYLE == WAX)
#include "SurfaceTools.glsl"
#include "SurfaceStyles.glsl"
#include "SurfaceMarks.glsl"
#include "SurfaceTorn.glsl"
#include "SurfaceField.glsl"

vec4 Fragment() {
    texel = floor(spot);
#if PASS == 0
    place = _TileWorld.xy + (texel + 0.5) * grid.y;
    texel = floor(spot + Bent());
#endif
    Swatch swatch = Covered(texel);
    Mark(swatch);
#if PASS == 0
    Wipe(swatch);
    return vec4(InRift(Lit(ColorOf(swatch))), swatch.alpha);
#else
    return vec4(Lit(ColorOf(swatch)), 1);
#endif
}
