#pragma once
#include "Engine.h"

namespace Marrowvane {

// Alphas in this game were chosen by eye for blending in gamma space, which is how the engine blends. On a renderer that
// blends in linear space these functions correct them so that the picture stays the same.
struct LinearBlend {
    static bool Linear();
    static void SetLinear(bool linear);  // tests look at both worlds
    static void ResetStatics();

    static float Dark(float a);                       // a black veil over anything
    static float Over(float a, float fg, float bg);   // a colour of luminance fg over a ground of luminance bg
    static float FloorLum();                          // of the fruit behind the effects
    static float Lum(Color32 c);
    static Color32 OverColor(Color32 c, float bg);
    static Color32 DarkColor(Color32 c);

    static float ToLinear(float gamma);
    static float ToGamma(float linear);
};

} // namespace Marrowvane
