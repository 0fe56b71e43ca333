#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/picture/Camera.h"
#include "Engine.h"

namespace Marrowvane {

// On phones the whole picture stands on one grid: a texel of the interface and one of the field are both N × N screen
// pixels, N a whole number. Canvases that are bound follow it, the field's camera too. Elsewhere it is inactive, and every
// question has an answer for the 1920 × 1080 layout.
struct UiScale {
    static constexpr int MinRows = 270, MinCols = 500, TexelUnits = 3, StripNeed = 1010, StripWidth = 280, WorldTexelsPerUnit = 36;

    // The formulas.
    static int NFor(int width, int height) { return std::max(1, std::min(height / MinRows, width / MinCols)); }
    static int MFor(int n, int height, int insetPx);
    static float CanvasFor(int n) { return float(n) / 3; }
    static float OrthoFor(int height, int n) { return float(height) / (float(n) * 2 * WorldTexelsPerUnit); }
    static int InsetTexels(float px, int n) { return px <= 0.01f ? 0 : CeilToInt(px / float(std::max(n, 1)) - 0.001f); }
    static int MmToTexels(float mm, float dpi, int n) { return CeilToInt(mm * dpi / 25.4f / float(std::max(n, 1)) - 0.001f); }
    static Vec2 BufferNudge(int width, int height, int n, int divisor);
    static float FallbackDpi(int width, int height) { return std::hypot(float(width), float(height)) / 6.1f; }  // of a screen that doesn't tell

    static bool Active();
    static int N();
    static int M();  // of the side strip, which needs more height
    static float ScreenPerCanvas();
    static float CanvasPerScreen();
    static float RefHeight();
    // The next smaller scale at which a texel still covers whole pixels. Elsewhere any scale will do.
    static float WholeTexels(float scale);
    static float CanvasHeight();
    static float CanvasWidth();
    static Rect Safe();
    static float Ortho();
    static Vec3 CameraRest();
    // Safe-area insets in screen pixels, canvas units and the strip's units.
    static float LeftPx();
    static float RightPx();
    static float TopPx();
    static float BottomPx();
    static float LeftCanvas();
    static float RightCanvas();
    static float TopCanvas();
    static float BottomCanvas();
    static float StripLeft();
    static float StripTop();
    static float StripBottom();
    static float StripWidthCanvas();
    static float CentreShift();
    static float MmCanvas(float mm);
    static float Dpi();  // told by the screen, or guessed

    static void Bind(CanvasScaler* scaler);
    static void BindStrip(CanvasScaler* scaler);
    static void AdoptCanvas(Canvas* canvas);
    static void AdoptCamera(Camera* camera);
    static void SetBufferDivisor(int divisor);
    static void ApplyCamera();

    // The camera gets another place of rest and height. Whoever moves it for a while goes on from there, and may keep its own height.
    struct CameraRested { Vec3 place; float halfHeight; };
    static Event<CameraRested&> CameraMoves;

    // The one notice of a new screen, in both forms: a phone was unfolded, a window dragged. Whoever keeps a measure of the
    // screen listens. It comes one frame after the change, when the canvases stand.
    static Event<> Resized;
    static Event<> InsetsChanged;  // also after every Resized

    static void Boot();
    static void Tick();
    static void ResetState();
};

class UiScaleWatcher final : public Component {
public:
    static constexpr int ExecutionOrder = -3000;
    void Update() override { UiScale::Tick(); }
};

} // namespace Marrowvane
