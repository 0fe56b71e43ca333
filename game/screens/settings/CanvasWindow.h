#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/device/Input.h"
#include "Engine.h"
#include "input/BackKey.h"
#include "kit/UiScale.h"

#include <functional>

namespace Marrowvane {

// A window over the game. It is built under the canvas of whoever opens it, and from then on only shown and hidden.
template <class Window> class CanvasWindow : public Component {
public:
    // It hears the back key before the menu below it, so that one press closes one window.
    static constexpr int ExecutionOrder = -1;

    static bool IsOpen() { return active && active->ActiveAndEnabled(); }
    static void CloseIfOpen() {
        if (IsOpen()) active->Close();
    }
    void Close() { GetNode().SetActive(false); }

    void Created() override { UiScale::InsetsChanged.Add(this, &CanvasWindow::OnScreenChanged); }

    // However it was closed.
    void Disabled() override {
        if (const auto closed = std::exchange(onClosed, {})) closed();
    }

protected:
    // The screen has another size or other free edges, as after every unfolding of a phone. What the window measured by them holds
    // no more, whether it is open or waits for its next opening.
    virtual void OnScreenChanged() = 0;

    // The window under this canvas, shown above its siblings. It keeps the callback for its next closing.
    static Window* Bring(Canvas* canvas, const char* name, std::function<void()> closed) {
        Node& host = canvas->GetNode();
        if (!active || active->GetNode().Parent() != &host) active = host.InChildren<Window>(true);
        if (!active) {
            Node* node = Node::CreateRect(name, &host);
            node->Stretch();
            active = node->Add<Window>();
        }
        active->onClosed = std::move(closed);
        active->GetNode().SetActive(true);
        active->GetNode().MoveToFront();
        return active;
    }

private:
    static inline Ref<Window> active;
    std::function<void()> onClosed;
};

} // namespace Marrowvane
