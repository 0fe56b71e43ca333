#pragma once

#include <string>

namespace Marrowvane {

// How touch feels. Lengths are millimetres of glass, so that a finger reaches equally far on every screen.
struct TouchTuning {
    float FingerMm = 4.5f;       // a finger's radius
    float RingMm = 4.5f;         // the least radius of a ring
    float RingNodeMm = 1;        // what the skill tree's circle node adds
    int Fingers = 2;             // brushes without the rings, 1 to 3
    float TapSeconds = 0.25f, TapMm = 3;
    float LiftMm = 0;            // moves every touch up
    bool RimPoke = true;         // a poke shows at the rim of the finger's circle
    bool EdgeGuard = false;      // keeps the system's gestures off the screen's edges

    // Rings that stay where a finger leaves them.
    bool Redesign = true;
    int CursorMode = 0;          // 1: one ring, else two
    float IdleWait = 2;          // seconds until a ring drifts
    float DriftSpeed = 0.8f, DriftDistance = 3;  // world units
    float DriftRest = 6;         // seconds between two drifts

    float HapticMs = 50;         // the least time between two hits that are felt
    float HapticGain = 1;
    int HapticStyle = 0;         // 0 plain pulses, 1 the system's effects, 2 composed ones

    std::string Summary() const;  // one line for the play log
};

} // namespace Marrowvane
