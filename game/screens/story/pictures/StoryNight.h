#pragma once
#include "story/canvas/StoryScene.h"

namespace Marrowvane {

// The hamster's room at night: cold light falls through the window, and it sleeps.
class StoryNight final : public StoryScene {
public:
    void Build(const StoryArtSet& art) override;
    void Render(Px& frame, double t) override;

private:
    Px room, hamster;  // at the frame's size
};

} // namespace Marrowvane
