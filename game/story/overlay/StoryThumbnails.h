#pragma once
#include "game/Engine.h"

namespace Engine { class Texture; }

namespace Marrowvane {

// Small stills of the story's pictures. So far none is painted.
struct StoryThumbnails {
    static Texture* Get(int) { return nullptr; }
};

} // namespace Marrowvane
