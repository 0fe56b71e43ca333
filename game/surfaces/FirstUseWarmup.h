#pragma once

#include "game/Engine.h"

#include <vector>

namespace Engine {
class Material;
class Mesh;
}

namespace Marrowvane {

// Making a program for the graphics driver can take longer than a frame. So those that the game will need are made ahead,
// one at a time, in moments in which nothing moves: the first frame waits for none of them, and the first sight of a later
// surface doesn't stutter. The drawn pictures are never seen.
struct FirstUseWarmup {
    // The materials that ceremonies and windows use, then the surface in these styles, as it is drawn when calm is `soft`.
    static Routine Run(Ref<Material> surface, Ref<Mesh> quad, std::vector<int> styles, bool soft);
    static void ResetStatics();
};

} // namespace Marrowvane
