#pragma once

#include <string>

namespace Marrowvane {

// How touch feels. Lengths are millimetres of glass, so that a finger reaches equally far on every screen.
struct TouchTuning {
    float fingerMm = 4.5f;       // a finger's radius
    float ringMm = 4.5f;         // the least radius of a ring
    float ringNodeMm = 1;        // what the skill tree's circle node adds
    int fingers = 2;             // brushes without the rings, 1 to 3
    float tapSeconds = 0.25f, tapMm = 3;
    float liftMm = 0;            // moves every touch up
    bool rimPoke = true;         // a poke shows at the rim of the finger's circle
    bool edgeGuard = false;      // keeps the system's gestures off the screen's edges

    // Rings that stay where a finger leaves them.
    bool redesign = true;
    int cursorMode = 0;          // 1: one ring, else two
    float idleWait = 2;          // seconds until a ring drifts
    float driftSpeed = 0.8f, driftDistance = 3;  // world units
    float driftRest = 6;         // seconds between two drifts

    float hapticMs = 50;         // the least time between two hits that are felt
    float hapticGain = 1;
    int hapticStyle = 0;         // 0 plain pulses, 1 the system's effects, 2 composed ones

    std::string Summary() const;  // one line for the play log
};

} // namespace Marrowvane
