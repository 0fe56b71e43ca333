#pragma once
#include "Engine.h"

namespace Engine { class Texture; }

namespace Marrowvane {

// Small stills of the story's pictures, each painted once in the background. Their first row is the top one.
struct StoryThumbnails {
    static Texture* Get(int picture);  // 1 to 4; none while it is being painted, which the first question starts
};

} // namespace Marrowvane
