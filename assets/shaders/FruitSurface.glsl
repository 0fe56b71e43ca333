// Marrowvane/FruitSurface
// The skin of the fruit, texel by texel: its own pattern, shaped by what covers it (the style), torn by landings, and wiped
// away when it is killed. Every style is a program of its own; what they differ in stands in include/SurfaceStyles.glsl.
// Each step only says which shade a texel has; the colour is looked up once, at the end.
//! choose _Style 19 _ST
//! shared
uniform vec4 _TileWorld;  // the grid's corner, tiles to a unit
uniform sampler2D _RindTex;
uniform vec4 _Wipe;       // origin, seconds, largest radius
uniform float _WipeMode;
VARYING vec2 spot;        // in texels from the grid's corner
flat VARYING vec3 front;  // of a wipe: where it stands, what lags behind it; texels to a unit
#include "SurfaceWipe.glsl"

//! vertex
void Vertex() {
    float texels = _TileWorld.z * float(textureSize(_RindTex, 0).x);
    spot = (world - _TileWorld.xy) * texels;
    front = vec3(WipeFront(_Wipe.z, _Wipe.w), WipeLag(_Wipe.z, _Wipe.w), texels);
}

//! fragment
uniform sampler2D _FleshTex, _RindIdx, _FleshIdx, _RampTex, _ErosionMask, _Relief;
uniform vec4 _RindAvgLin, _MaskRect, _UnderHole, _KillPinch;
uniform float _FleshFlatten, _Under;
uniform vec4 _SurfTier, _SurfKnob;
uniform float _DarkField, _FxHi, _HomewardHushField;
uniform vec4 _SurfImp[8], _RiftZone, _RiftZoneP;

// Styles in which the fruit keeps some colours of its own.
#define OWN_COLORS (CHOICE == 0 || CHOICE == 1 || CHOICE == 3 || CHOICE == 6 || CHOICE == 8 || CHOICE == 11 || CHOICE == 13 || CHOICE == 16 || CHOICE == 17)
#include "SurfaceTools.glsl"
#include "SurfaceStyles.glsl"
#include "SurfaceMarks.glsl"
#include "SurfaceTorn.glsl"

vec4 Fragment() {
    texel = floor(spot);
    place = _TileWorld.xy + (texel + 0.5) / front.z;
    Swatch swatch = Covered(texel);
    Mark(swatch);
    Wipe(swatch);
    return vec4(ColorOf(swatch) * mix(vec3(1), vec3(0.6, 0.6, 0.68), _DarkField) * (1.0 - _HomewardHushField), swatch.alpha);
}
