#pragma once
#include "Engine.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

// Moves what a title button shows, in whole pixels of the title's art: up under the pointer, down under the press. Its hit
// area stays where it is.
class TitleButtonFeel final : public ButtonFeel {
public:
    static constexpr float Pixel = 5, HoverLift = 1, PressSink = 1, HoverBrighten = 0.12f, ClickFlash = 0.35f, PressShade = 0.8f;

    static TitleButtonFeel* Attach(Node* node);
    void Collect();  // again after graphics were added

    void Update() override;
    void Disabled() override;

private:
    void Retarget() override;
    void Land() override;
    void Clicked() override;
    void Shade(bool on);
    void Apply();

    struct Plate { Ref<Graphic> graphic; Color color; };  // darkens while pressed
    std::vector<Ref<MotionOffset>> targets;
    std::vector<Plate> plates;
    bool shaded = false;
};

} // namespace Marrowvane
