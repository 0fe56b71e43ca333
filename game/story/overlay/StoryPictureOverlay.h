#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// Shows the pictures of the story. So far it shows none.
class StoryPictureOverlay : public Component {
public:
    static bool IsOpen() { return false; }
    static bool Busy() { return false; }
    static std::int64_t EscHandledFrame() { return -1; }  // the frame in which it last took the back key
};

} // namespace Marrowvane
