#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// Shows the pictures of the story. So far it shows none.
class StoryPictureOverlay : public Component {
public:
    static bool IsOpen() { return false; }
};

} // namespace Marrowvane
