/*
 * Measures the phone screen in texels and works out which part of the tree's plate is seen.
 * Measure sets the safe area, View cuts the room for the tree out of it, and the pan functions
 * choose the plate's texel in its corner. The pan is limited by the size of the view, so it must
 * be set again after the measures or the zoom change.
 */
#include "game/transcend/void/touch/VoidTouchLayout.h"

#include "game/ui/kit/UiScale.h"

namespace Marrowvane {

void VoidTouchLayout::Measure(int width, int height, Rect safe, int n, int cornerPad) {
    N = std::max(n, 1);
    const auto texel = float(N);
    SW = CeilToInt(float(width) / texel), SH = CeilToInt(float(height) / texel);
    L = UiScale::InsetTexels(safe.x, N);
    T = UiScale::InsetTexels(float(height) - safe.Top(), N);
    // Right and bottom round down to stay inside the safe area; the 0.001 keeps a float just below
    // a whole texel from losing it.
    R = FloorToInt(safe.Right() / texel + 0.001f);
    B = FloorToInt((float(height) - safe.y) / texel + 0.001f);
    PadL = L <= 0 ? cornerPad : 0;
    PadR = SW - R <= 1 ? cornerPad : 0;
}

TexelRect VoidTouchLayout::View() const {
    const int right = Z == 1 ? R - PanelW : R, left = L + Rail;
    return {std::min(left, right), std::min(T, B), std::abs(right - left), std::abs(B - T)};
}

Vec2 VoidTouchLayout::Seen() const {
    const TexelRect view = View();
    return Vec2{float(view.width), float(view.height)} / float(Z);
}

void VoidTouchLayout::SetPan(int x, int y) {
    // If the whole width fits, it is centred; otherwise the pan stops at the edges. Seeing 100
    // texels, PanX stays within 28 to 214.
    const Vec2 seen = Seen();
    PanX = seen.x >= float(PanXMax - PanXMin) ? RoundToInt(float(PanXMin + PanXMax) / 2 - seen.x / 2)
         : x < PanXMin ? PanXMin : std::min(x, PanXMax - CeilToInt(seen.x));
    PanY = seen.y >= float(WorldBottom - PanTop) ? RoundToInt(float(WorldBottom) - seen.y)
         : y < PanTop ? PanTop : std::min(y, WorldBottom - CeilToInt(seen.y));
}

void VoidTouchLayout::PanRest(int nextY) {
    const Vec2 seen = Seen();
    SetPan(RoundToInt(float(PanCentre) - seen.x / 2), RoundToInt(nextY < 0 ? float(WorldBottom) - seen.y : float(nextY) - 0.35f * seen.y));
}

Vec2 VoidTouchLayout::WorldToScreen(Vec2 world) const {
    const TexelRect view = View();
    return (world - Vec2{float(PanX), float(PanY)}) * float(Z) + Vec2{float(view.x), float(view.y)};
}

TexelRect VoidTouchLayout::ClipToPlate(const TexelRect& view, int plateW, int plateH) {
    const int left = std::max(0, view.x), right = std::min(plateW, view.Right()), top = std::max(0, view.y), bottom = std::min(plateH, view.Bottom());
    return left < right && top < bottom ? TexelRect{left, top, right - left, bottom - top} : TexelRect{};
}

TexelPoint VoidTouchLayout::OriginOnPlate(TexelPoint origin, const TexelRect& view, int n, int screenW, int screenH, int plateW, int plateH, TexelPoint fallback) {
    if (!view.Contains(origin)) return fallback;
    const auto along = [n](int at, int plate, int screen) {
        // Goes through the texel's middle: texel 10 at n = 3, on a plate of 200 over 600 pixels,
        // gives 10.
        return Clamp(FloorToInt((float(at) + 0.5f) * float(n) * float(plate) / float(screen)), 0, plate - 1);
    };
    return {along(origin.x, plateW, screenW), along(origin.y, plateH, screenH)};
}

} // namespace Marrowvane
