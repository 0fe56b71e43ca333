#pragma once

#include "Engine.h"

namespace Marrowvane {

// The game clock: the only one that changes how fast game time runs. A pause stands as long as anyone holds it; a hitstop
// slows the game for a moment on a heavy hit.
struct TimeDirector {
    static bool IsPaused();
    static bool IsHitstopping();

    static void Pause(Object* owner);  // counts once for each owner
    static void Resume(Object* owner);
    static void ReleaseAll();  // where the game leaves its state wholesale

    static void Hitstop(float seconds, float scale);  // only a deeper one replaces one that runs
    static void Tick(double unscaledDelta);           // counts the hitstop down

    // Whoever plays with fewer than 60 frames a second earns as much: a longer frame stands for several usual ones.
    static constexpr double UsualFrame = 1.0 / 60;
    static int InThisFrame(int inAUsualOne);    // what may happen in each of them
    static double Unseen(double secondsAgo);    // how much earlier they would have noticed what was over so long ago

    // Real seconds of this frame for what counts how long somebody played. A longer one was a stall, such as a phone in a pocket.
    static constexpr float StallSeconds = 1;
    static double PlayedSeconds() { return Time::RealDelta() < StallSeconds ? double(Time::RealDelta()) : 0; }

    static float BaseScale() { return baseScale; }
    static void SetBaseScale(float scale);

    static void Boot();
    static void ResetStatics();

private:
    static void Apply();
    static void DropDestroyed();
    static inline float baseScale = 1;
};

} // namespace Marrowvane
