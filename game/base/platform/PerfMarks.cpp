/*
 * Logs the sample count and mean microseconds of each marker; one without samples is skipped,
 * which also keeps the division from meeting zero.
 */
#include "platform/PerfMarks.h"

namespace Marrowvane {

void PerfMarks::Report() {
    for (const Marker* marker : {&Land, &LandSound, &Resolve, &Pickup, &Popup, &Erosion, &Debris, &Specials, &Fragments, &Damage,
                                 &Mines, &Shockwave, &GoldBurst, &Lightning, &Mini})
        if (marker->samples > 0) Log::Info("[Perf] {}: {} × {:.2f} µs", marker->name, marker->samples, marker->seconds * 1e6 / marker->samples);
}

} // namespace Marrowvane
