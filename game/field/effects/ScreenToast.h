#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/UiMotion.h"

#include <string_view>

namespace Marrowvane {

// One short line on a small plate below the banner's place.
class ScreenToast {
public:
    void Build(Node* canvas);
    static constexpr float Usual = 3.5f;  // seconds, if it can be read in them
    void Show(std::string_view line, float fromTop, float seconds);  // the banner's place, as a share of the screen's height
    void Raise(bool up);  // to the upper edge, where it hides least of a window
    void Step(float dt);
    void Leave() { if (Shown()) elapsed = std::max(elapsed, shownFor); }  // as if its time were over
    void Hide();
    bool Shown() const { return elapsed >= 0; }
    Rect Place() const { return root->WorldRect(); }

private:
    Ref<Node> root;
    Ref<CanvasGroup> group;
    Ref<Label> text;
    Vec2 usual;
    UiSpring fade{SpringPreset::Snap};
    float elapsed = -1, shownFor = Usual;
};

} // namespace Marrowvane
