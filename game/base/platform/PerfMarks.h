#pragma once

#include "Engine.h"

namespace Marrowvane {

struct PerfMarker {
    const char* name;
    double seconds = 0;  // in all samples
    int samples = 0;
    double since = 0;  // of an open sample
};

// Where the time of a landing goes. Builds made for profiling tell it in the log when the program ends.
struct PerfMarks {
    using Marker = PerfMarker;
    static inline Marker Land{"MVN.Land"}, LandSound{"MVN.Land.Sound"}, Resolve{"MVN.Resolve"}, Pickup{"MVN.Resolve.Pickup"},
        Popup{"MVN.Resolve.Popup"}, Erosion{"MVN.Resolve.Erosion"}, Debris{"MVN.Resolve.Debris"}, Specials{"MVN.Resolve.Specials"},
        Fragments{"MVN.Resolve.Fragments"}, Damage{"MVN.Resolve.Damage"}, Mines{"MVN.Fx.Mines"}, Shockwave{"MVN.Fx.Shockwave"},
        GoldBurst{"MVN.Fx.GoldBurst"}, Lightning{"MVN.Fx.Lightning"}, Mini{"MVN.Fx.Mini"};

#ifdef MARROWVANE_PROFILING
    static void Begin(Marker& marker) { marker.since = Time::Stopwatch(); }
    static void End(Marker& marker) { marker.seconds += Time::Stopwatch() - marker.since; ++marker.samples; }
#else
    static void Begin(Marker&) {}
    static void End(Marker&) {}
#endif

    // A sample for as long as this lives.
    class Stage {
    public:
        explicit Stage(Marker& marker) : marker(marker) { Begin(marker); }
        ~Stage() { End(marker); }
        Stage(const Stage&) = delete;

    private:
        Marker& marker;
    };

    static void Report();
};

} // namespace Marrowvane
