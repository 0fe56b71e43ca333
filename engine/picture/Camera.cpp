/*
 * Keeps the list of cameras that are switched on and converts points between the world, the view
 * from −1 to 1, and the pixels of the target. The conversions rest on the node's position and
 * angle, on halfHeight, and on Aspect, which follows from PixelRect. A new target or screen size
 * therefore counts from the next call, with nothing to refresh.
 */
#include "engine/picture/Camera.h"

#include "engine/device/Device.h"
#include "engine/picture/driver/FrameDrawing.h"

#include <algorithm>

namespace Engine {
namespace {

std::vector<Camera*>& Live() {
    // Never freed, so a camera that is disabled while the program ends still finds its list.
    static auto& cameras = *new std::vector<Camera*>;
    return cameras;
}

} // namespace

int Camera::worldDivisor = 1;
Event<> Camera::OnBeginFrame;
Event<Camera*> Camera::OnBegin, Camera::OnEnd;

void Camera::Enabled() { Live().push_back(this); }
void Camera::Disabled() { std::erase(Live(), this); }

Camera* Camera::Main() {
    // With several main cameras, the one enabled first wins.
    const auto found = std::ranges::find_if(Live(), [](const Camera* camera) { return camera->main && !camera->Gone(); });
    return found == Live().end() ? nullptr : *found;
}

// A view into the list itself: enabling or disabling a camera while walking through it can
// invalidate it.
std::span<Camera* const> Camera::All() { return Live(); }

Rect Camera::PixelRect() const {
    if (const Texture* into = target) return {0, 0, float(into->Width()), float(into->Height())};
    return {0, 0, float(Screen::Width()), float(Screen::Height())};
}

float Camera::Aspect() const {
    const Rect pixels = PixelRect();
    return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Affine Camera::View() const {
    const Affine fromView = Affine::Place(GetNode().Position().XY(), GetNode().Angle(), {halfHeight * Aspect(), halfHeight});
    return fromView.Inverse();
}

Rect Camera::WorldView() const {
    const Affine view = Affine::Place(GetNode().Position().XY(), GetNode().Angle(), {halfHeight * Aspect(), halfHeight});
    // The upright box around a view that may be turned. With halfHeight 5 and aspect 2, half is 10
    // by 5; turned by 90 degrees it is 5 by 10.
    const Vec2 half{std::abs(view.a) + std::abs(view.c), std::abs(view.b) + std::abs(view.d)};
    return {view.tx - half.x, view.ty - half.y, 2 * half.x, 2 * half.y};
}

Vec2 Camera::WorldToScreen(Vec2 world) const {
    const Vec2 at = View().Apply(world);
    const Rect pixels = PixelRect();
    return {(at.x + 1) / 2 * pixels.width, (at.y + 1) / 2 * pixels.height};
}

Vec2 Camera::ScreenToWorld(Vec2 screen) const {
    const Rect pixels = PixelRect();
    // Pixel 480 of 1920 becomes −0.5. The lower limit of 1 avoids a division by zero for an empty
    // target.
    const Vec2 at{screen.x / std::max(1.f, pixels.width) * 2 - 1, screen.y / std::max(1.f, pixels.height) * 2 - 1};
    return Affine::Place(GetNode().Position().XY(), GetNode().Angle(), {halfHeight * Aspect(), halfHeight}).Apply(at);
}

void Camera::Render() { FrameDrawing::DrawCamera(*this); }

} // namespace Engine
