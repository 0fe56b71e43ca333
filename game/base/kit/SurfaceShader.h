#pragma once

#include "engine/picture/Material.h"
#include "Engine.h"

#include <string_view>

// What the surface shader is told, by name.
namespace Marrowvane::SurfaceShader {

inline constexpr std::string_view SoftKeyword = "_SURFACE_SOFT";
inline constexpr Vec4 NoWipe{0, 0, -1, 0};
inline constexpr int StillPass = 1;  // draws the fruit while nothing special happens to it

// Of a layer's material.
inline const ShaderId RindTex("_RindTex"), FleshTex("_FleshTex"), RindIdx("_RindIdx"), FleshIdx("_FleshIdx"), RampTex("_RampTex");
inline const ShaderId Style("_Style"), RindAvgLin("_RindAvgLin"), FleshAvgLin("_FleshAvgLin"), FleshFlatten("_FleshFlatten");
inline const ShaderId PixelCell("_PixelCell"), TileWorld("_TileWorld"), Under("_Under");
inline const ShaderId ErosionMaskTex("_ErosionMask"), MaskTexel("_MaskTexel"), MaskRect("_MaskRect");
inline const ShaderId Wipe("_Wipe"), WipeModeOf("_WipeMode"), KillPinch("_KillPinch"), UnderHole("_UnderHole"), DarkField("_DarkField");

// Global.
inline const ShaderId FruitTexel("_FruitTexel"), FxFloorLumS("_FxFloorLumS"), SurfViewFrac("_SurfViewFrac");

} // namespace Marrowvane::SurfaceShader
