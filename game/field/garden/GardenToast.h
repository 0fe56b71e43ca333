#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "text/Hearing.h"

#include <functional>
#include <string_view>

namespace Marrowvane {

// A line or two beside the shelf, at the height of the plant that they are about.
class GardenToast {
public:
    static constexpr float Seconds = 2.2f;  // for what the hand asks; news stay until they can be read

    void Build(Node* shelf);
    // `up` from the shelf's lower edge. `heard` is called once it could be read.
    void Show(std::string_view text, float up, float seconds = Seconds, std::function<void()> heard = {});
    bool Says(std::string_view text) const { return root && root->ActiveSelf() && label->GetText() == text; }
    void End(std::string_view text);             // fades, if it says that
    void Stay();                                 // shown for its whole time again, without fading in
    void Update();
    void Hide();
    Rect Place() const { return root && root->ActiveSelf() ? root->WorldRect() : Rect{}; }  // on the screen; empty while hidden

private:
    static constexpr double FadeIn = 0.12;

    void KeepClear();

    Ref<Node> root;
    Ref<CanvasGroup> group;
    Ref<Label> label;
    double start = Time::LongAgo;
    float stays = Seconds;
    Hearing hearing;
    std::function<void()> onHeard;
};

} // namespace Marrowvane
