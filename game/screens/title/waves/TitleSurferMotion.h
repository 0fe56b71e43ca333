#pragma once
#include "Engine.h"
#include "title/waves/TitleFruitWaveMath.h"

namespace Marrowvane {

// The surfer's hop above its board, in pixels, upwards. Pressed again in the air it rises further and turns over.
struct TitleSurferJumpMotion {
    static constexpr double Gravity = 200, SpinSpeed = 720, PlainSpeed = 110;  // a second; degrees; 30 pixels high

    double height = 0, velocity = 0;
    double rotation = 0, spinRemaining = 0;  // degrees
    double spinElapsed = 0;                  // seconds of the spin so far
    bool airborne = false;

    void Click(double risePixels);  // the rise counts in the air
    void Step(double dt, double maxHeight);
    void StopSpin() { rotation = spinRemaining = spinElapsed = 0; }
};

// What follows when a fruit has hit it: it tumbles into the wave, stays under for a while, and leaps back onto its board.
// Places are pixels of the title, y downwards.
struct TitleSurferEncounterMotion {
    static constexpr double Gravity = 240, SubmergedSeconds = 3, ReturnSeconds = 0.85;

    enum class Phase { Ready, Knocked, Submerged, Returning };
    struct Events { bool enteredWave = false, leftWave = false, landedBoard = false; };
    struct Place { double x, y; };

    Phase phase = Phase::Ready;
    double x = 0, y = 0, rotation = 0, stageElapsed = 0;
    double fallX = 0;  // where it went under

    bool Recovering() const { return phase != Phase::Ready; }
    void Hit(double hitX, double hitY, int direction);
    Events Step(double dt, const TitleFruitWaveMath::Surface& surface, Place board, double bodyRadius, double topY);

private:
    bool Tumble(double dt, const TitleFruitWaveMath::Surface& surface, double bodyRadius);  // true: it went under
    bool Return(double dt, const TitleFruitWaveMath::Surface& surface, Place board, double highest);  // true: it has landed
    double velocityX = 0, velocityY = 0;
};

} // namespace Marrowvane
