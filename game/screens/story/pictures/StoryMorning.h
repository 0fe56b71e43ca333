#pragma once
#include "story/canvas/StoryScene.h"

#include <vector>

namespace Marrowvane {

// The ending: the same room in warm morning light. The hamster is home, and dust drifts in the sun.
class StoryMorning final : public StoryScene {
public:
    void Build(const StoryArtSet& art) override;
    void Render(Px& frame, double t) override;

private:
    static constexpr int W = OutW / 2, H = OutH / 2;
    void LightRoom(Px& drawing) const;
    Px LightThing(const Px& source, int left, int top, bool hamster) const;

    std::vector<float> light = std::vector<float>(std::size_t(W) * H);  // of each texel
    Px room;  // at the frame's size
};

} // namespace Marrowvane
