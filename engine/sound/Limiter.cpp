#include "engine/sound/Limiter.h"

#include "engine/sound/Mixer.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Engine {

void Limiter::Apply(float* l, float* r, int frames) {
    constexpr float Rise = 1 / (0.3f * Mixer::Rate);
    for (int i = 0; i < frames; ++i) {
        const float peak = std::max(std::abs(l[i]), std::abs(r[i])), needed = peak > Ceiling ? Ceiling / peak : 1;
        if (needed <= gain) {
            gain = needed;
            held = Ahead;
        } else if (held > 0) {
            --held;
        } else {
            gain = std::min(gain + Rise, needed);
        }
        sum += double(gain) - double(std::exchange(gains[std::size_t(at)], gain));
        const float heard = float(sum / Ahead);
        l[i] = std::exchange(left[std::size_t(at)], l[i]) * heard;
        r[i] = std::exchange(right[std::size_t(at)], r[i]) * heard;
        if (++at == Ahead) at = 0;
    }
}

} // namespace Engine
