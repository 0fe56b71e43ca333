#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <functional>

namespace Marrowvane {

// A panel over the visible field: a head with a button that closes it, and below it contents that can be moved.
struct BoonPanel {
    static constexpr float Gap = 12, CloseWidth = 78;

    // What the panels at both sides and the screen's edges leave free, in canvas units.
    struct Room {
        float left, right, bottom, height;
        float Width() const { return right - left - 2 * Gap; }
    };
    static Room FreeField();

    Ref<Node> node, view, content;
    Ref<Image> close;
    double openedAt = Time::LongAgo;

    void Build(Node* canvas, const char* name, std::function<void()> onClose);
    void Open();
    bool IsOpen() const { return node && node->ActiveSelf(); }
    // As high as its contents, if there is room; in the middle of the height.
    void Fit(const Room& room, float left, float width, float side, float head, float contents, float foot);
};

} // namespace Marrowvane
