#pragma once

#include "engine/canvas/Controls.h"
#include "Engine.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

class ListEnd;

// A list in which presses come first: on the desktop a press on a button never scrolls it, on phones a coasting list is
// stopped by a tap instead of pressing what lies under the finger.
class ClickFirstScrollRect final : public ScrollView {
public:
    static constexpr float TouchDecelerationRate = 0.135f, TouchStopSpeed = 40;

    void EnableTouchInertia();
    bool Flowing() const;
    static bool IsFlowing(bool inertiaOn, bool fingerDragging, float velocityY) { return inertiaOn && !fingerDragging && velocityY != 0; }
    static bool ShouldStopFlow(float speed, float moved) { return std::abs(moved) < 0.01f || std::abs(speed) < TouchStopSpeed; }
    void CatchTap(Vec2 screen);

    float Range() const { return content ? std::max(0.f, content->Size().y - View()->Size().y) : 0; }  // what the view hides
    float Scrolled() const { return Place() * Range(); }  // the part of it above the view
    float SeenHeight() const;                             // of the view, above the sill
    void GlideTo(float scrolled);  // until a hand takes it
    void Rest();

    void PossibleDrag(PointerEvent& event) override;
    void BeginDrag(PointerEvent& event) override;
    void Scroll(PointerEvent& event) override;
    void LateUpdate() override;
    void Disabled() override;

private:
    void SyncCatcher(bool on);
    void StepGlide();
    float lastContentY = 0;
    Ref<Node> catcher;
    Ref<ListEnd> end;
    UiSpring glide{SpringPreset::Glide};
    bool gliding = false;
};

// Lies over a coasting list and takes the tap that stops it.
class FlowCatcher final : public Graphic {
public:
    Ref<ClickFirstScrollRect> owner;
    void Fill(MeshBuilder& mesh) override { mesh.Clear(); }
    void PointerDown(PointerEvent& event) override { if (owner) owner->CatchTap(event.position); }
};

} // namespace Marrowvane
