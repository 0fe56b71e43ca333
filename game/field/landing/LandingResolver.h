#pragma once

#include "Engine.h"
#include "cutlery/HopSource.h"

namespace Marrowvane {

struct CutleryDef;

// One landing of one piece on the field.
struct Landing {
    const CutleryDef* def = nullptr;
    Vec2 at;
    int weight = 1;                 // how many merged pieces it stands for
    HopSource by = HopSource::Auto; // what made it hop
    bool slam = false;              // the void's hand struck it down
    double gold = 1, damage = 1;    // factors of the place, besides those that the field's own systems know

    bool Manual() const { return by == HopSource::Manual; }
};

// How often the landings of some cutlery hit hard, and how hard.
struct CritOdds {
    float crit, critFactor, superCrit, superFactor;

    static CritOdds Of(const CutleryDef& def);
    double Mean() const { return 1 + double(crit) * (double(critFactor) * (1 + double(superCrit) * double(superFactor - 1)) - 1); }
};

// The central rule: what one landing of one piece of cutlery pays, and how much it hurts.
struct LandingResolver {
    static constexpr int MaxChainDepth = 6;        // how deep landings may start others
    static constexpr int MaxTriggersPerFrame = 40; // and how many in one frame

    struct Outcome { double gold = 0, damage = 0; };
    static Outcome Resolve(const Landing& landing);
    // A piece on display marks the fruit and does nothing else.
    static void Showcase(const CutleryDef* def, Vec2 position);

    // One landing of one piece, without its spot and without chance.
    static double SpotlessGold(const CutleryDef* def);
    static double SpotlessDamage(const CutleryDef* def);
    // The same for every piece on the field together.
    static double FieldGoldPerSweep();
    static double FieldDamagePerSweep();

    // The gold of all landings since it was last taken.
    static inline double PendingLandingGold = 0;
    static double TakeLandingGold() { return std::exchange(PendingLandingGold, 0); }

    static inline bool SpecialsWarned = false;  // their missing component was named in the log
    static void ResetStatics();
};

} // namespace Marrowvane
