#pragma once

#include "game/Engine.h"

#include <functional>

namespace Marrowvane {

// Shows the pictures of the story. So far it shows none.
class StoryPictureOverlay : public Component {
public:
    static bool IsOpen() { return false; }
    static bool Busy() { return false; }
    // As soon as nothing else fills the screen; the callback runs when it was closed.
    static void Reveal(int, std::function<void()>) {}
    // At once, above that canvas.
    static void View(int, Canvas*, std::function<void()>) {}
    static std::int64_t EscHandledFrame() { return -1; }  // the frame in which it last took the back key
};

} // namespace Marrowvane
