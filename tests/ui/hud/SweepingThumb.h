#pragma once
// The other thumb: it sweeps over the field in short strokes, as long as this lives.

#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"

namespace Marrowvane {

class SweepingThumb {
public:
    SweepingThumb() { Frame::BeforeCanvases.Add(&SweepingThumb::Move); }
    ~SweepingThumb() {
        Frame::BeforeCanvases.Remove(&SweepingThumb::Move);
        if (frame > 0) Input::Feed::TouchEnd(finger);
        frame = 0;
    }

private:
    static void Move() {
        constexpr int Stroke = 18, Gap = 6;
        const Vec2 at = Screen::Size() * Vec2{0.35f + 0.01f * float(frame), 0.65f};
        if (frame == 0) finger = Input::Feed::TouchBegin(at);
        else if (frame < Stroke) Input::Feed::TouchMove(finger, at);
        else if (frame == Stroke) Input::Feed::TouchEnd(finger);
        frame = (frame + 1) % (Stroke + Gap);
    }
    static inline int finger = 0, frame = 0;
};

} // namespace Marrowvane
