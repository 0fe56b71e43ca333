#pragma once
// The game's windows, and a hand that opens them.

#include "settings/SettingsOverlay.h"
#include "settings/SettingsWindow.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {

class MenuScreen : public GameScreen {
protected:
    static void PressBack() {
        Input::Feed::Press(Key::Escape, true);
        Frame::Step(1 / 60.0);
        Input::Feed::Press(Key::Escape, false);
        Frame::Step(1 / 60.0);
    }
    // The front one of this name that is shown, below a node or on any canvas.
    static Node* Find(const Node& root, std::string_view name) {
        for (int i = root.ChildCount() - 1; i >= 0; --i) {
            Node* child = root.Child(i);
            if (!child->Active()) continue;
            if (child->name == name) return child;
            if (Node* found = Find(*child, name)) return found;
        }
        return nullptr;
    }
    static Node* Find(std::string_view name) {
        Node* found = nullptr;
        for (Canvas* canvas : Canvas::All())
            if (Node* node = Find(canvas->GetNode(), name)) found = node;
        return found;
    }
    static SettingsWindow& OpenSettings() {
        SettingsOverlay::Instance->Open();
        SettingsOverlay::Instance->OpenSettings();
        Play(0.1);
        return *FindFirst<SettingsWindow>();
    }
};

} // namespace Marrowvane
