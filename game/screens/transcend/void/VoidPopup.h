#pragma once

#include "engine/canvas/TextGraphic.h"
#include "transcend/void/VoidShapes.h"

#include <string>
#include <vector>

namespace Marrowvane {

// The box that explains what the pointer is over: lines of text, for doors in sections. The terms of the glossary that occur
// in it are told below, or in a box of their own. Measures are canvas units.
class VoidPopup {
public:
    struct Line {
        std::string text;
        TextRole role = TextRole::Caption;
        Color32 tone = TT::Paper;
    };
    struct Content {
        std::vector<Line> lines;
        int dust = -1;                        // the line that has the glyph of dust
        int goal = -1, reward = -1, hint = -1;  // lines that begin a section
        bool band = false;                    // light behind the reward

        void Add(std::string text, Color32 tone = TT::Paper) { lines.push_back({std::move(text), TextRole::Caption, tone}); }
        void Title(std::string text) { lines.push_back({std::move(text), TextRole::Body, TT::Paper}); }
        bool Sections() const { return goal >= 1; }
    };

    explicit VoidPopup(Node* parent);
    Vec2 Fill(const Content& content, const std::string& terms);  // either may be empty; answers its size
    void Show(Vec2 corner);  // from the top left
    void MoveTo(Vec2 corner);
    void Hide() { VoidShapes::Show(*root, false); }
    bool Shown() const { return root->ActiveSelf(); }
    Vec2 Size() const { return size; }

    static constexpr float Margin = 24;

private:
    Label* LineText(std::size_t i);
    void PlaceDust(const Line& line, float y);
    float FillTerms(const std::string& terms, float width, float y);

    Ref<Node> root, body;
    VoidFrame frame;
    Ref<Image> band, goalRule, rewardRule, termsRule;
    Ref<RawImage> dust;
    Owned<Texture> dustGlyph;
    std::vector<Ref<Label>> texts;
    Ref<Label> terms;
    Vec2 size;
};

// The box in the lower right corner, on the desktop.
class VoidTermBox {
public:
    explicit VoidTermBox(Node* parent);
    void Show(const std::string& terms);  // none: hidden
    void Hide() { VoidShapes::Show(*root, false); }
    bool Shown() const { return root->ActiveSelf(); }
    Vec2 Size() const { return root->SizeDelta(); }
    void HangAt(float top);  // from the upper edge; 0: in the lower corner
    static constexpr float FromCorner = 36;

private:
    Ref<Node> root;
    VoidFrame frame;
    Ref<Label> text;
};

} // namespace Marrowvane
