#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/UiMotion.h"

#include <string>

namespace Marrowvane {

// A small framed plate that names for a moment what an effect is worth. It drops in, stays, and rises as it fades.
class EffectChip {
public:
    static constexpr float Height = 48;
    static float BelowBar();  // where chips may begin, from the upper edge of the level's bar: the door's own chip stays free

    struct Look {
        Color32 frame, inner;
        Ref<Sprite> icon;   // none: only text
        int margin = 4;     // of the icon, in texels
    };
    void Build(Node* parent, std::string name);
    void Prepare(const std::string& text, const Look& look);  // gives it its size
    void Show();
    void Step(float dt);
    void Hide();

    bool Shown() const { return shown; }
    float Lift() const { return UiMotion::Snap(rise.Value) + UiMotion::Snap(lift.Value); }  // over its place
    Node* Root() const { return root; }
    Rect Place() const { return shown ? root->WorldRect() : Rect{}; }  // on the screen; empty while hidden
    Vec2 IconPoint() const;  // its middle, in the chip's own space

private:
    Ref<Node> root;
    Ref<CanvasGroup> group;
    Ref<Image> frame, inner, shine, icon;
    Ref<Label> label;
    bool shown = false;
    float age = 0, waited = 0;
    UiSpring rise, fade, lift;
};

} // namespace Marrowvane
