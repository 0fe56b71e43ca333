#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "game/Engine.h"

namespace Marrowvane {

// How far a pointer travels before a press becomes a drag: a length for fingers, a share of the screen for a mouse.
struct UiDragThreshold {
    static int For(int screenHeight) { return std::max(10, RoundToInt(float(screenHeight * 10) / 1080)); }
    static int ForTouch(float dpi, int screenW, int screenH);
    static int TouchPx();
    static void Bootstrap();
    static void ResetStatics();
    static void Apply();
};

// A list in which presses come first: on the desktop a press on a button never scrolls it, on phones a coasting list is
// stopped by a tap instead of pressing what lies under the finger.
class ClickFirstScrollRect : public ScrollView {
public:
    static constexpr float TouchDecelerationRate = 0.135f, TouchStopSpeed = 40;

    void EnableTouchInertia();
    bool Flowing() const;
    static bool IsFlowing(bool inertiaOn, bool fingerDragging, float velocityY) { return inertiaOn && !fingerDragging && velocityY != 0; }
    static bool ShouldStopFlow(float speed, float moved) { return std::abs(moved) < 0.01f || std::abs(speed) < TouchStopSpeed; }
    void CatchTap() { StopMoving(); }

    void PossibleDrag(PointerEvent& event) override;
    void LateUpdate() override;
    void Disabled() override;

private:
    void SyncCatcher(bool on);
    float lastContentY = 0;
    Ref<Node> catcher;
};

// Lies over a coasting list and takes the tap that stops it.
class FlowCatcher final : public Graphic {
public:
    Ref<ClickFirstScrollRect> owner;
    void Fill(MeshBuilder& mesh) override { mesh.Clear(); }
    void PointerDown(PointerEvent&) override { if (owner) owner->CatchTap(); }
};

// Switches its canvas off while a window covers the field.
class HideWhenCovered final : public Component {
public:
    static void Attach(Canvas* canvas) { if (canvas) canvas->GetNode().GetOrAdd<HideWhenCovered>(); }
    void LateUpdate() override;
};

} // namespace Marrowvane
