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
