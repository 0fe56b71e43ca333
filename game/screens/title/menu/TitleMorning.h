#pragma once
#include "engine/picture/Renderer.h"
#include "Engine.h"
#include "story/canvas/StoryFeed.h"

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
    struct Part { Ref<SpriteRenderer> view; Owned<Sprite> sprite; Owned<Texture> still; };
    void Apply();
    void Show();
    static void Show(Part& part, Texture* picture, float left);
    static void ShowStill(Part& part, const Px& picture, float left);

    std::array<Ref<Node>, 3> originals;  // the usual title: sea, sky, sparkles
    std::unique_ptr<StoryFeed> feed;     // while the morning is wanted
    std::array<Part, 3> parts;           // the picture, and the room to its left and right
};

} // namespace Marrowvane
