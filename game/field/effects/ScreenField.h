#pragma once

#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "Engine.h"
#include "kit/UiScale.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {

// The play field on the screen, in pixels, for what is written over it.
struct ScreenField {
    float centre, width;

    static ScreenField Now() {
        const Camera* camera = Camera::Main();
        if (!camera || !PlayfieldBounds::InScene()) return {Round(float(Screen::Width()) / 2), 0.7f * float(Screen::Width())};
        const Rect& field = PlayfieldBounds::PlayfieldRect;
        // The camera may shake just now.
        const float across = camera->WorldToScreen(field.Max()).x - camera->WorldToScreen(field.Min()).x;
        return {Round(PlayfieldBounds::VisibleFieldFrac.Centre().x * float(Screen::Width())), std::abs(across)};
    }
    // A texel of the interface, in whole pixels.
    static float Texel() { return std::max(1.f, Round(UiScale::RefHeight() * 3 / 1080)); }
};

} // namespace Marrowvane
