#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

namespace Marrowvane {

// The hand-drawn art of the interface: what the table "UiSkin" names. Any of it may be missing.
struct UiSkin {
    Ref<Sprite> panel, panelInset, heading, buttonOn, buttonOff, coin, pot, potPlate, gachaMachine, gachaHandle,
        gachaCapsuleSheet, gachaTicket, honeyJar, mine, mineLight, gardenSoil, gardenPlankTop;
    Rect gardenSoilRect{2 / 31.f, 3 / 41.f, 27 / 31.f, 35 / 41.f};  // the plantable part of the soil
    Rect potFillRect{0.191f, 0.167f, 0.66f, 0.75f};                 // the part of the pot that shows the jam
};

struct UiSprites {
    static constexpr float SkinPixelMultiplier = 1 / 3.f;

    static const UiSkin* Skin();  // loaded once; none when the table is missing
    static Sprite* SkinPanel() { return Skin() ? Skin()->panel.Get() : nullptr; }
    static Sprite* SkinPanelInset() { return Skin() ? Skin()->panelInset.Get() : nullptr; }
    static Sprite* SkinHeading() { return Skin() ? Skin()->heading.Get() : nullptr; }
    static Sprite* SkinButtonOn() { return Skin() ? Skin()->buttonOn.Get() : nullptr; }
    static Sprite* SkinButtonOff() { return Skin() ? Skin()->buttonOff.Get() : nullptr; }
    static Sprite* SkinCoin() { return Skin() ? Skin()->coin.Get() : nullptr; }
    static void SetSkin(const UiSkin* skin);  // tests and the gallery look at the game without one
    static void ResetStatics();

    // The skin's sprite in white, or the fallback in its colour; sliced either way.
    static void Paint(Image* image, Sprite* skinned, Sprite* fallback, Color fallbackColor, float skinAlpha = 1);
    static void PaintToggle(Image* image, bool on, Color onColor, Color offColor);

    // Smooth shapes that need no art.
    static Sprite* Panel();
    static Sprite* PanelSmall();
    static Sprite* RoundedSquare();
    static Sprite* RoundedSquareOutline();
    static Sprite* Circle();
    static Sprite* MakeRounded(int size, float radius, float border, float slice = 0);
    static Sprite* MakeCircle(int size);
    static float RoundedDistance(float x, float y, float size, float r);
};

} // namespace Marrowvane
