#pragma once
// How people press. Whoever taps slowly, slips, always taps twice, or sweeps with the other thumb gets as far as a quick finger.

#include "Engine.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"

#include <cmath>
#include <optional>
#include <ostream>

namespace Marrowvane {

struct Pressing {
    const char* name;
    double seconds = 0.06;
    float slipMm = 0;
    bool twice = false, sweeps = false;

    // `field`: where the other thumb may sweep.
    void At(Vec2 place, Vec2 field) const {
        std::optional<int> thumb;
        if (sweeps) thumb = Input::Feed::TouchBegin(field);
        const double began = Time::Real();
        const auto play = [&](double time) {
            for (const double end = Time::Real() + time; Time::Real() < end;) {
                if (thumb) Input::Feed::TouchMove(*thumb, field + Vec2{0, 120 * float(std::sin((Time::Real() - began) * 9))});
                Frame::Step(1 / 60.0);
            }
        };
        if (sweeps) play(0.3);
        for (int i = 0; i < (twice ? 2 : 1); ++i) {
            const int finger = Input::Feed::TouchBegin(place);
            play(seconds / 2);
            if (slipMm > 0) Input::Feed::TouchMove(finger, place + Vec2{slipMm * Screen::Density() / 25.4f, 0});
            play(seconds / 2);
            Input::Feed::TouchEnd(finger);
            play(0.2);
        }
        if (thumb) Input::Feed::TouchEnd(*thumb);
        play(0.6);  // to read what came of it
    }
};

inline std::ostream& operator<<(std::ostream& out, const Pressing& press) { return out << press.name; }

inline constexpr Pressing Presses[] = {
    {"quickly"}, {"slowly", 0.6}, {"slipping", 0.3, 2}, {"twice", 0.06, 0, true}, {"beside a thumb that sweeps", 0.3, 0, false, true}};

} // namespace Marrowvane
