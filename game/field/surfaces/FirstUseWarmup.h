#pragma once

#include "Engine.h"

namespace Engine {
class Material;
class Mesh;
}

namespace Marrowvane {

// Making a program for the graphics driver can take longer than a frame. So those that the game will need are made ahead: behind
// the curtain, which stays closed for them the first time, and what is left or becomes near later one by one, never two in a
// frame: while nothing moves, else one in a second. What is drawn for it is never seen.
struct FirstUseWarmup {
    // The fruit's surface in one style, as it is drawn when calm is `soft`.
    static Routine Surface(Ref<Material> surface, Ref<Mesh> quad, int style, bool soft);
    // Whoever shows many surfaces at once waits with each until then.
    static bool SurfaceReady(int style, bool soft);
    // The materials of windows, of what may happen on the field, and of the ascension.
    static Routine Others();
    static bool OneOfOthers();  // at once, for whoever knows that nobody sees a slow frame; false when all are there
    static inline Event<> Done;  // with all of them: whoever has sounds to prepare may begin

    static inline bool Preparing = false;  // what the save has reached isn't ready yet
    static bool KeepsCurtain();
    static void ResetStatics();
};

} // namespace Marrowvane
