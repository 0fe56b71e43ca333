#pragma once

#include "engine/device/Input.h"
#include "Engine.h"
#include "input/MobileCursors.h"
#include "input/TouchTracker.h"
#include "input/TouchTuning.h"
#include "kit/UiScale.h"

#include <span>

namespace Marrowvane {

// Touch play. It exists on phones and tablets from the start to the end of the program, and works out at the start of every
// frame what the fingers do: taps, the ways of those that brush over the field, and the rings they leave there.
class TouchBrushes final : public Component {
public:
    static constexpr int ExecutionOrder = -1100;
    static inline Ref<TouchBrushes> Instance;
    static inline TouchTuning Tune;
    static inline Event<> FramePolled;  // this frame's facts stand

    static bool Active();      // touch is what the player plays with
    static bool Redesign();    // … with rings that stay
    static bool CircleAlways() { return Redesign(); }

    // The pointer that the newest brush or tap stands for.
    static Vec2 PointerScreen();
    static bool PointerOverUI();
    static bool TapNow();
    static bool AnyDown();
    static bool HoverGone() { return Active() ? !AnyDown() : Input::MouseGone(); }
    // A press on the field, however long it was, of a finger that came down when what it means had stood there for so many seconds.
    static bool TryPress(Vec2& world, double stood);

    // Single fingers, by the device's id. A latch is the id of the finger that began something.
    static std::span<const TouchTracker::Finger> Fingers();
    static int FingerCount() { return int(Fingers().size()); }
    static bool IsDown(int touchId);
    static bool TryMoved(int touchId, float& px);
    static int LatchNewest();  // −1 when none is down
    static bool HeldBy(int latch);
    static bool OverrideTaken() { return false; }

    // The brushes, oldest first, each with its way of this frame.
    static int BrushCount();
    static int LiveBrushCount();
    static std::span<const Vec2> BrushPath(int brush);
    static Vec2 BrushWorld(int brush);
    static bool BrushLive(int brush);
    static const std::vector<Vec2>& WorldPath();
    static const std::vector<Vec2>& ScreenPath();
    static bool AnyFingerWithin(Vec2 p, float r);
    static bool AnyFingerTouchesRect(Vec2 min, Vec2 max, float r);
    static float NearestFingerSq(Vec2 p);
    static int InFrameSamples();

    // The rings.
    static MobileCursors& Cursors();
    static int CursorCount();
    static Vec2 CursorWorldAt(int i) { return Cursors().Cursors()[std::size_t(i)].pos; }
    static float NearestCursorSq(Vec2 p);
    static int CursorTarget();

    // Sizes on this screen, in world units and pixels (TouchScale.cpp).
    static float UnitsPerMm();
    static float PixelsPerMm();
    static float MmPerUnit();
    static float FingerRadius();
    static float Delta();      // what touch adds to the skill tree's click radius
    static float HitRadius();  // of a ring
    static bool Circle();
    static int CircleNodeRingPercent();
    static float UnitsPerMmFor(float halfHeight, int pixelHeight, float dpi, int screenW, int screenH);
    // Of a screen that doesn't tell its density: one with a diagonal of 6.1 inches.
    static float FallbackDpi(int screenW, int screenH) { return UiScale::FallbackDpi(screenW, screenH); }
    static float DeltaUnits(float unitsPerMm, float ringMm, float baseRadius) { return std::max(0.f, unitsPerMm * ringMm - baseRadius); }

    static Vec2 ScreenToWorld(Vec2 screen);
    static void Boot();
    static void ResetStatics();

    void Created() override;
    void Destroyed() override;
    void Update() override;
    void LateUpdate() override;
    void Focused(bool focused) override;
    void Paused(bool paused) override;

private:
    static void Poll();
    static void MarkResting();
    static void BuildWorldPath();
    static void DeriveFacts();
    static void LookAway();
    static void UpdateScale();
    static void UpdateCursors();
};

} // namespace Marrowvane
