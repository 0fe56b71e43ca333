#pragma once

#include "engine/canvas/Controls.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

// The panel of the test room, and what it is made of: one long column of controls, for developers. What shows something says
// how it is brought up to date; that happens after every press.
class TestPanel {
public:
    static constexpr Color Plain{0.35f, 0.35f, 0.42f}, White{1, 1, 1}, Faint{1, 1, 1, 0.5f};

    void Open(Canvas& host, std::function<void()> leave);
    void Close();
    bool IsOpen() const { return bool(root); }
    void Show(bool on);  // hidden, a small button brings it back
    bool Shown() const { return root && root->ActiveSelf(); }
    void LeaveStage(bool away) { if (root) root->SetActive(!away); }  // without the button
    void Refresh() const;
    void OnRefresh(std::function<void()> refresh) { refreshers.push_back(std::move(refresh)); }

    // Rooms for controls, each below the last one. In a row everyone says which part of its width is his.
    Node* Row(float height);
    Node* Grid(int columns, float cellHeight);
    Node* Grid(int columns, float cellHeight, std::span<const std::string> names);  // fewer columns for longer names
    Node* List(float height);  // scrolls by itself
    struct Part { float from = 0, to = 1; };
    static Node* Place(Node* node, Part part);

    // Texts. One with a function says its own words. What is too long for its height gets more.
    using Words = std::function<std::string()>;
    void Section(std::string_view title);
    void Note(std::string_view text);
    Label* Line(float height, Color color, Words words, TextAnchor anchor = TextAnchor::MiddleLeft);
    Label* Caption(Node* parent, Part part, Words words);

    // What can be pressed. Answers the caption.
    struct Look { Color color = Plain; Part part{}; };
    Label* Press(Node* parent, std::string_view caption, std::function<void()> action, Look look);
    Label* Press(Node* parent, std::string_view caption, std::function<void()> action) { return Press(parent, caption, std::move(action), Look()); }
    // Two arrows that step through something.
    void Stepper(float height, Words words, std::function<void(int direction)> step);
    // … through fixed values.
    using Format = std::function<std::string(float value)>;
    void Knob(std::string label, std::vector<float> values, std::function<float()> get, std::function<void(float)> set, Format format = {});
    void Switch(std::string label, std::function<bool()> get, std::function<void(bool)> set);
    // The neighbour of the value that comes nearest; behind the last one the first.
    static float Step(const std::vector<float>& values, float current, int direction);
    static std::string Shortened(const std::string& text);

    // A texture in a row, tiled.
    static RawImage* Swatch(Node* row, float from);
    static void Tile(RawImage* swatch, Texture* texture, Color tint);

private:
    Label* Write(Node* parent, std::string_view text, float size, TextAnchor anchor) const;
    Node* Column(Node* view, float spacing);

    Ref<Canvas> host;
    Ref<Node> root, body, showButton;
    std::vector<std::function<void()>> refreshers;
};

} // namespace Marrowvane
