/*
 * Tells from the fingers that are down whether the credits run fast. Arm notes those already down;
 * Step then forgets lifted ones, times new ones and follows the longest held until it lifts.
 */
#include "story/ending/CreditsFastForward.h"

#include <algorithm>

namespace Marrowvane {

void CreditsFastForward::Arm(std::span<const int> down) {
    before.assign(down.begin(), down.end());
    seen.clear();
    latched = -1;
}

bool CreditsFastForward::Step(double now, std::span<const int> down) {
    const auto lifted = [&](int finger) { return std::ranges::find(down, finger) == down.end(); };
    std::erase_if(before, lifted);
    std::erase_if(seen, [&](const Seen& s) { return lifted(s.finger); });
    if (latched >= 0 && lifted(latched)) {
        latched = -1;
        for (Seen& other : seen) other.since = now;  // whoever takes over must be held as long
    }
    // A finger noted by Arm isn't timed until it has been lifted and pressed again.
    for (int finger : down)
        if (std::ranges::find(before, finger) == before.end() && std::ranges::find(seen, finger, &Seen::finger) == seen.end()) seen.push_back({finger, now});
    if (latched >= 0) return true;
    const auto first = std::ranges::min_element(seen, {}, &Seen::since);
    // Seen at 10.0, it takes over at the first step after 10.4.
    if (first != seen.end() && now - first->since > HoldSeconds) latched = first->finger;
    return latched >= 0;
}

} // namespace Marrowvane
