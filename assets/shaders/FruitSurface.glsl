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
uniform vec4 _Wipe;       // origin, seconds, largest radius
uniform float _WipeMode, _Under;
uniform vec4 _UnderHole;  // origin, radius within which the layer below may show; below 0 everywhere
VARYING vec2 spot;        // in texels from the grid's corner
flat VARYING vec3 front;  // of a wipe: where it stands, what lags behind it; texels to a unit
uniform vec4 _SurfImp[8];  // ripples: centre, when they began, strength
flat VARYING float ripples;  // how many of them to look at
#include "SurfaceWipe.glsl"

//! vertex
void Vertex() {
    if (_Under > 0.5 && _UnderHole.z >= 0.0) world = clamp(world, _UnderHole.xy - _UnderHole.z, _UnderHole.xy + _UnderHole.z);
    float texels = _TileWorld.z * float(textureSize(_RindTex, 0).x);
    spot = (world - _TileWorld.xy) * texels;
    front = vec3(WipeFront(_Wipe.z, _Wipe.w), WipeLag(_Wipe.z, _Wipe.w), texels);
    ripples = 0.0;
    for (int i = 0; i < 8; ++i)
        if (_SurfImp[i].w > 0.0 && abs(_Time.x - _SurfImp[i].z - 0.45) < 0.5) ripples = float(i + 1);
}

//! fragment
uniform sampler2D _FleshTex, _RindIdx, _FleshIdx, _RampTex, _ErosionMask, _Relief;
uniform vec4 _RindAvgLin, _FleshAvgLin, _MaskRect;
uniform float _FleshFlatten;
uniform vec4 _KillPinch;      // centre, depth of the dent, radius
uniform vec4 _SurfTier, _SurfKnob;
uniform float _FxHi, _ComfortCalm, _DarkField, _HomewardHushField;
uniform vec4 _RiftZone, _RiftZoneP;  // a diamond: centre and half axes; its share of them, how far it has faded, 0, 1 while open

// Styles in which the fruit keeps some colours of its own.
#define OWN_COLORS (STYLE == RAW || STYLE == TANGHULU || STYLE == GLASS || STYLE == PIXEL || STYLE == FOOD || STYLE == JELLY || STYLE == SODA || STYLE == POPIT || STYLE == KNIT)
#include "SurfaceTools.glsl"
#include "SurfaceStyles.glsl"
#include "SurfaceMarks.glsl"
#include "SurfaceTorn.glsl"
#include "SurfaceField.glsl"

vec4 Fragment() {
    texel = floor(spot);
#if PASS == 0
    place = _TileWorld.xy + (texel + 0.5) / front.z;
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
