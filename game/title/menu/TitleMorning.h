#pragma once
#include "engine/picture/Renderer.h"
#include "game/Engine.h"
#include "game/story/canvas/StoryFeed.h"

#include <array>
#include <memory>

namespace Marrowvane {

// After the ending the title shows a morning in place of its sea, unless the player wants the first look back.
class TitleMorning final : public Component {
public:
    static constexpr int SortingOrder = -200;

    void Start() override;
    void Update() override;

private:
    struct Part { Ref<SpriteRenderer> view; Owned<Sprite> sprite; };
    void Apply();
    void Show();
    void Show(Part& part, Rect pixels, float left, bool turned, Color tint);

    std::array<Ref<Node>, 3> originals;  // the usual title: sea, sky, sparkles
    std::unique_ptr<StoryFeed> feed;     // while the morning is wanted
    // The picture, and for wider screens the room beyond it.
    std::array<Part, 4> parts;
};

} // namespace Marrowvane
