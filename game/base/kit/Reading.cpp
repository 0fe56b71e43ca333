#include "kit/Reading.h"

#include "engine/core/Frame.h"
#include "engine/device/Input.h"

namespace Marrowvane {

namespace {
Fresh<bool> lasted{false};  // when the last frame ended
}

bool Reading::Lasts() {
    bool lasts = lasted;
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Began) lasts = false;
        if (touch.phase == TouchPhase::Ended) lasts = touch.time - touch.startTime >= Seconds;
    }
    return lasts;
}

void Reading::Remember() { lasted = Lasts(); }

void Reading::Bootstrap() {
    Frame::BeforeCanvases.Remove(&Reading::Remember);
    Frame::BeforeCanvases.Add(&Reading::Remember);
}

} // namespace Marrowvane
