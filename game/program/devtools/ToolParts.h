#pragma once

#include "engine/canvas/Controls.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "text/UiFonts.h"

#include <functional>
#include <string_view>

namespace Marrowvane {

// What the windows of the tools are made of, besides the parts of UiKit. Places are canvas units from the parent's upper left corner, downwards.
struct ToolParts {
    static constexpr Color Panel{0.08f, 0.1f, 0.12f, 0.98f}, Control{0.18f, 0.22f, 0.25f}, Selected{0.29f, 0.31f, 0.22f},
        Accent{0.85f, 0.72f, 0.38f}, Ink{0.91f, 0.93f, 0.94f};
    static constexpr float Inset = 5;

    static Node* Place(Node* node, Rect place);
    static Node* Box(Node* parent, std::string name, Rect place, Color color);  // takes clicks
    static Label* Text(Node* parent, Rect place, std::string_view text, TextRole role);
    static Button* MakeButton(Image* plate, std::function<void()> action);  // of a plate that stands already
    struct Pressed {
        Button* button;
        Image* plate;
        Label* title;
        void Mark(bool chosen) const;  // the one of several that is chosen
    };
    static Pressed Press(Node* parent, Rect place, std::string_view title, std::function<void()> action, TextRole role = TextRole::Small);
    static Slider* Slide(Node* parent, Vec2 corner, float width, Vec2 range, std::function<void(float)> changed);
    static RawImage* Show(Node* node, Texture* texture);  // lets clicks through
    static RawImage* Picture(Node* parent, Rect place);  // framed
    static ScrollView* Scroll(Node* view, float wheelStep);  // with contents as wide as the view
};

} // namespace Marrowvane
