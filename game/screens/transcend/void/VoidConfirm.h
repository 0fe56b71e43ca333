#pragma once

#include "engine/canvas/TextGraphic.h"
#include "transcend/void/VoidShapes.h"

#include <functional>
#include <string>

namespace Marrowvane {

// What the void's dialogs need to know of the screen, in its texels.
struct VoidRoom {
    int width, height;
    TexelRect safe;
    bool touch;
};

// A question with two answers, over the void that stands still meanwhile. Whatever is pressed but yes means no.
class VoidConfirm {
public:
    struct Question {
        std::string title, ask, note, warning;  // the warning may be empty
        std::function<void()> yes, no;          // called when the dialog is closed; may be none
    };

    explicit VoidConfirm(Node* parent) : parent(parent) {}
    void Ask(Question what, const VoidRoom& room);
    void LayOut(const VoidRoom& room);  // again, on a screen that changed
    bool Open() const { return open; }
    void Tick(Vec2 pointer);
    void Press(Vec2 point, double pressed);  // … when the pointer went down
    void Decline() { Answer(question.no); }

private:
    struct Button {
        Ref<Image> fill;
        VoidEdges rim;
        Ref<Label> label;
        TexelRect pic, hit;  // on the screen
    };
    void Build();
    int ButtonAt(Vec2 point) const;
    void Paint();
    void Answer(const std::function<void()>& answer);

    Ref<Node> parent, root, panel;
    Owned<Texture> veilTexels;
    Ref<RawImage> veil;
    VoidFrame frame;
    Ref<Label> title, ask, note, warning;
    std::array<Button, 2> buttons;  // yes, no
    Ref<Image> flash;
    Question question;
    bool open = false;
    double openedAt = 0;
    int hovered = -1;
};

} // namespace Marrowvane
