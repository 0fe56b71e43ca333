/*
 * Converts between world places, screen pixels counted upwards from the lower left, and layout
 * units counted downwards from the upper left. Scale() links pixels and units, and each conversion
 * flips y against the screen height. The bar's rectangle is read from the HUD at each call, so
 * nothing here goes stale; fixed figures stand in while there is no bar.
 */
#include "bonus/slam/SlamLayout.h"

#include "engine/canvas/Canvas.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "hud/LevelHpBarController.h"
#include "kit/UiScale.h"

namespace Marrowvane {
namespace {

constexpr float BarBorder = 6;
// Where it would be if there were one.
constexpr SlamLayout::Box UsualFill{702, 56, 1218, 92};
constexpr float UsualBottom = 95, FieldMiddle = 540;

const Node* BarBody() { return LevelHpBarController::Instance ? LevelHpBarController::Instance->BodyRect() : nullptr; }

} // namespace

// Taken from the bar's own canvas, so that the slam lines up with it. A factor of 0 isn't passed
// on, because the callers divide by the result.
float SlamLayout::Scale() {
    const Node* body = BarBody();
    const Canvas* canvas = body ? body->GetCanvas() : nullptr;
    const float factor = canvas ? canvas->ScaleFactor() : 0;
    return factor > 0 ? factor : UiScale::ScreenPerCanvas();
}

float SlamLayout::ScreenWidth() { return float(Screen::Width()) / Scale(); }
Vec2 SlamLayout::ToScreen(Vec2 at) { return {at.x * Scale(), float(Screen::Height()) - at.y * Scale()}; }

Vec2 SlamLayout::FromWorld(Vec2 world) {
    const Camera* camera = Camera::Main();
    if (!camera) return {ScreenWidth() / 2, FieldMiddle};
    const Vec2 screen = camera->WorldToScreen(world);
    return Vec2{screen.x, float(Screen::Height()) - screen.y} / Scale();
}

Vec2 SlamLayout::ToWorld(Vec2 at) { return Camera::Main()->ScreenToWorld(ToScreen(at)); }

SlamLayout::Box SlamLayout::Of(const Node& rectangle) {
    const Rect place = rectangle.WorldRect();  // in pixels from the lower left corner
    const float scale = Scale(), height = float(Screen::Height());
    // Top() is the larger pixel value and turns into the smaller unit: with a height of 1080 and a
    // scale of 2, a top of 1000 becomes 40.
    return {place.Left() / scale, (height - place.Top()) / scale, place.Right() / scale, (height - place.Bottom()) / scale};
}

SlamLayout::Box SlamLayout::BarFill() {
    const Node* body = BarBody();
    if (!body) return UsualFill;
    const Box bar = Of(*body);
    return {bar.left + BarBorder, bar.top + BarBorder, bar.right - BarBorder, bar.bottom - BarBorder};
}

float SlamLayout::BarBottom() {
    const Node* body = BarBody();
    return body ? Of(*body).bottom : UsualBottom;
}

} // namespace Marrowvane
