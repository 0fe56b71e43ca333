#pragma once

#include "game/Engine.h"

namespace Engine {
class Material;
class Mesh;
}

namespace Marrowvane {

// Making a program for the graphics driver can take longer than a frame. So those that the game will need soon are made
// ahead, one at a time, in moments in which nothing moves: the first frame waits for none of them, and a kill that brings a
// new surface doesn't stutter. What is drawn for it is never seen.
struct FirstUseWarmup {
    // The fruit's surface in one style, as it is drawn when calm is `soft`.
    static Routine Surface(Ref<Material> surface, Ref<Mesh> quad, int style, bool soft);
    // The materials of ceremonies and windows.
    static Routine Windows(Ref<Mesh> quad);
    static void ResetStatics();
};

} // namespace Marrowvane
