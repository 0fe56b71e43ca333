#pragma once

#include "Engine.h"

namespace Engine {
class Material;
class Mesh;
}

namespace Marrowvane {

// Making a program for the graphics driver can take longer than a frame. So those that the game will need are made ahead, never
// two in one frame: one after another behind the curtain and while nothing moves, and one in a second while somebody plays.
// What is drawn for it is never seen.
struct FirstUseWarmup {
    // The fruit's surface in one style, as it is drawn when calm is `soft`.
    static Routine Surface(Ref<Material> surface, Ref<Mesh> quad, int style, bool soft);
    // Whoever shows many surfaces at once waits with each until then.
    static bool SurfaceReady(int style, bool soft);
    // What the first landing throws up.
    static Routine Debris();
    // The materials of ceremonies and windows.
    static Routine Windows();
    static bool OneForWindows();  // at once, for whoever knows that nobody sees a slow frame; false when all are there
    static inline Event<> Done;  // with all of them: whoever has sounds to prepare may begin
    static void ResetStatics();
};

} // namespace Marrowvane
