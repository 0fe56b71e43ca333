/*
 * Tells a press from a sweep by its distance, and carries from frame to frame whether what a
 * finger has read still stays.
 */
#include "kit/Reading.h"

#include "engine/core/Frame.h"
#include "engine/device/Input.h"
#include "kit/UiScale.h"

namespace Marrowvane {

namespace {
constexpr double StrokeGap = 0.5;  // the longest between two strokes of a thumb that sweeps on
Fresh<bool> lasted{false};         // when the last frame ended
Fresh<double> sweptAt{Time::LongAgo};
} // namespace

// 25.4 mm are an inch, so at 254 dpi the limit is 60 pixels.
bool Reading::Swept(float pixels) { return pixels > SlipMm * UiScale::Dpi() / 25.4f; }

bool Reading::Lasts() {
    bool lasts = lasted;
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Ended) lasts |= !Swept(Distance(touch.start, touch.position));
        // A new touch ends it, unless a sweep was seen less than StrokeGap ago.
        if (touch.phase == TouchPhase::Began) lasts &= Time::Real() - sweptAt < StrokeGap;
    }
    return lasts;
}

void Reading::Remember() {
    lasted = Lasts();
    for (const Touch& touch : Input::Touches())
        if (Swept(Distance(touch.start, touch.position))) sweptAt = Time::Real();
}

void Reading::Bootstrap() {
    // Removing first keeps a second Bootstrap from adding Remember twice.
    Frame::BeforeCanvases.Remove(&Reading::Remember);
    Frame::BeforeCanvases.Add(&Reading::Remember);
    Pointers::SetSweep(&Reading::Swept);
}

} // namespace Marrowvane
