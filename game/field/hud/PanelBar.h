#pragma once
#include "engine/canvas/Controls.h"
#include "Engine.h"
#include "text/UiFonts.h"

namespace Marrowvane {

// The rows of light and dark buttons at the top of the shop.
struct PanelBar {
    static constexpr Color Ink{0.12f, 0.08f, 0.04f};  // of the labels

    struct Key { Button* button; Image* image; Label* text; };

    static Node* Make(Node* panel, std::string name, float height, bool expandWidth);
    // Without a width it shares what the bar has.
    static Key AddKey(Node* bar, std::string name, std::string_view label, TextRole role, float width, std::function<void()> onClick);
    static void Paint(Image* image, bool on);
};

} // namespace Marrowvane
