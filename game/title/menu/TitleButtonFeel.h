#pragma once
#include "engine/canvas/Controls.h"
#include "game/Engine.h"
#include "game/ui/kit/UiMotion.h"

namespace Marrowvane {

// Moves what a title button shows, in whole pixels of the title's art: up under the pointer, down under the press. Its hit
// area stays where it is.
class TitleButtonFeel final : public Component {
public:
    static constexpr float Pixel = 5, HoverLift = 1, PressSink = 1, HoverBrighten = 0.12f, ClickFlash = 0.35f, PressShade = 0.8f;

    static TitleButtonFeel* Attach(Node* node);
    void Collect();  // again after graphics were added
    bool Live() const { return !selectable || selectable->Interactable(); }

    void PointerEnter(PointerEvent&) override;
    void PointerExit(PointerEvent&) override;
    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent& event) override;
    void Update() override;
    void Disabled() override;

private:
    void Shade(bool on);
    void Retarget();
    void Apply();

    struct Plate { Ref<Graphic> graphic; Color color; };  // darkens while pressed
    std::vector<Ref<MotionOffset>> targets;
    std::vector<Plate> plates;
    Ref<Button> selectable;
    UiSpring lift{SpringPreset::Pop}, glow{SpringPreset::Snap};
    bool hover = false, pressed = false, shaded = false, dirty = false;
};

} // namespace Marrowvane
