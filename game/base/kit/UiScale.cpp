/*
 * Measures the screen, derives whole-number texel sizes and safe-area insets from it, and answers
 * from those while active, or for a layout 1080 units high otherwise. The first call of Active
 * decides which and measures, so getters that ask it find the shared state filled. Afterwards Tick
 * measures again, passes new scales to the bound canvases and the camera, and tells listeners of a
 * new size one Tick later.
 */
#include "kit/UiScale.h"

#include "engine/device/Device.h"
#include "platform/Platform.h"

namespace Marrowvane {

Event<> UiScale::Resized;
Event<UiScale::CameraRested&> UiScale::CameraMoves;
Event<> UiScale::InsetsChanged;

namespace {

int state = -1;  // not measured yet, inactive, active
int width = 0, height = 0, n = 1, m = 1, bufferDivisor = 1;
int insetL = 0, insetR = 0, insetT = 0, insetB = 0;  // in texels
Rect safe;
bool landscape = true, resizePending = false;
std::vector<Ref<CanvasScaler>> bound;
Ref<CanvasScaler> stripScaler;
Ref<Camera> camera;
Vec3 cameraRest;

struct Change { bool size = false, insets = false; };

// Derives n from the size, then the insets in texels of n, then m, which needs both. On 2400 ×
// 1080, n is min(1080 / 270, 2400 / 500) = 4, and an inset of 101 pixels is rounded up to 26
// texels, which cover 104.
Change Measure() {
    const int newWidth = Screen::Width(), newHeight = Screen::Height();
    const Rect newSafe = Screen::SafeArea();
    const bool newLandscape = Screen::Landscape();
    // A screen without pixels counts as no change, so the last usable numbers stay.
    if (newWidth < 1 || newHeight < 1) return {};
    const Change change{newWidth != width || newHeight != height, newSafe != safe || newLandscape != landscape};
    if (!change.size && !change.insets) return change;
    width = newWidth;
    height = newHeight;
    safe = newSafe;
    landscape = newLandscape;
    n = UiScale::NFor(width, height);
    insetL = UiScale::InsetTexels(safe.x, n);
    insetR = UiScale::InsetTexels(float(width) - safe.Right(), n);
    insetB = UiScale::InsetTexels(safe.y, n);
    insetT = UiScale::InsetTexels(float(height) - safe.Top(), n);
    m = UiScale::MFor(n, height, n * (insetT + insetB));
    return change;
}

float Inset(int texels, float times) { return UiScale::Active() ? float(texels) * times : 0; }

} // namespace

// The largest m at which StripNeed units fit between the insets, but at least 1 and not above n.
// With n = 4 and 1080 free pixels, 3 × 1080 / 1010 is about 3.2, so m is 3. The 0.001 keeps float
// error from losing an exact fit.
int UiScale::MFor(int n, int height, int insetPx) {
    const int fits = FloorToInt(float(3 * (height - insetPx)) / StripNeed + 0.001f);
    return fits < 1 ? 1 : std::min(fits, std::max(n, 1));
}

// An odd number of buffer pixels puts the centre of the picture inside a pixel; half a pixel in
// world units moves it to an edge. At n = 4 and divisor 1, a height of 1081 gives 1 / 288, an even
// one 0.
Vec2 UiScale::BufferNudge(int width, int height, int n, int divisor) {
    const int d = std::max(divisor, 1);
    const float half = float(d) / float(std::max(n, 1) * 2 * WorldTexelsPerUnit);
    return {width / d % 2 ? half : 0, height / d % 2 ? half : 0};
}

bool UiScale::Active() {
    if (state < 0) {
        state = Platform::IsMobile() ? 1 : 0;
        Measure();
    }
    return state == 1;
}

int UiScale::N() { return Active() ? n : 1; }
int UiScale::M() { return Active() ? m : 1; }
float UiScale::ScreenPerCanvas() { return Active() ? CanvasFor(n) : float(Screen::Height()) / 1080; }
float UiScale::CanvasPerScreen() { return Active() ? 3 / float(n) : 1080 / float(std::max(Screen::Height(), 1)); }
float UiScale::RefHeight() { return Active() ? float(n * 360) : float(Screen::Height()); }
float UiScale::CanvasHeight() { return Active() ? 3 * float(height) / float(n) : 1080; }
float UiScale::CanvasWidth() { return Active() ? 3 * float(width) / float(n) : float(Screen::Width()) * CanvasPerScreen(); }
// At n = 4 a scale of 0.9 becomes 3 / 4, and 0.1 is held at 1 / 4, so that a texel keeps at least
// one pixel.
float UiScale::WholeTexels(float scale) { return Active() ? std::max(1.f, std::floor(scale * float(n) + 0.001f)) / float(n) : scale; }
Rect UiScale::Safe() { return Active() ? safe : Screen::SafeArea(); }
float UiScale::Ortho() { return OrthoFor(height, n); }
Vec3 UiScale::CameraRest() { return cameraRest + Vec3(BufferNudge(width, height, n, bufferDivisor)); }

float UiScale::LeftPx() { return Inset(insetL, float(n)); }
float UiScale::RightPx() { return Inset(insetR, float(n)); }
float UiScale::TopPx() { return Inset(insetT, float(n)); }
float UiScale::BottomPx() { return Inset(insetB, float(n)); }
float UiScale::LeftCanvas() { return Inset(insetL, TexelUnits); }
float UiScale::RightCanvas() { return Inset(insetR, TexelUnits); }
float UiScale::TopCanvas() { return Inset(insetT, TexelUnits); }
float UiScale::BottomCanvas() { return Inset(insetB, TexelUnits); }
float UiScale::StripLeft() { return LeftPx() * 3 / float(M()); }
float UiScale::StripTop() { return TopPx() * 3 / float(M()); }
float UiScale::StripBottom() { return BottomPx() * 3 / float(M()); }
float UiScale::StripWidthCanvas() { return float(M() * StripWidth) / float(N()); }

float UiScale::CentreShift() {
    if (!Active()) return 0;
    // With n = 4, m = 3 and 25 texels of inset on the left alone, (75 − 0 − (280 − 210)) / 2 =
    // 2.5, which rounds to one texel, 3 units.
    return std::floor((LeftCanvas() - RightCanvas() - (StripWidth - StripWidthCanvas())) * 0.5f / 3 + 0.5f) * 3;
}

float UiScale::MmCanvas(float mm) {
    return float(MmToTexels(mm, Dpi(), N()) * TexelUnits);
}

float UiScale::Dpi() {
    const float reported = Screen::Density();
    return reported > 1 ? reported : FallbackDpi(Screen::Width(), Screen::Height());
}

void UiScale::Bind(CanvasScaler* scaler) {
    if (!scaler || !Active()) return;
    scaler->SetConstant(CanvasFor(n));
    // Dropping this scaler along with the dead ones keeps it in the list only once when it is
    // bound again.
    std::erase_if(bound, [&](const auto& other) { return !other || other.Get() == scaler; });
    bound.push_back(scaler);
}

void UiScale::BindStrip(CanvasScaler* scaler) {
    if (!scaler || !Active()) return;
    scaler->SetConstant(CanvasFor(m));
    stripScaler = scaler;
}

void UiScale::AdoptCanvas(Canvas* canvas) {
    if (canvas) Bind(canvas->Root()->GetNode().Get<CanvasScaler>());
}

void UiScale::AdoptCamera(Camera* adopted) {
    // The same camera must not be adopted twice in a row: its position already holds the nudge,
    // which would then become part of its place of rest.
    if (!adopted || !Active() || adopted == camera.Get()) return;
    camera = adopted;
    cameraRest = adopted->GetNode().Position();
    ApplyCamera();
}

void UiScale::SetBufferDivisor(int divisor) {
    if (!Active() || divisor == bufferDivisor) return;
    bufferDivisor = divisor;
    ApplyCamera();
}

void UiScale::ApplyCamera() {
    if (!camera || !Active()) return;
    CameraRested rested{CameraRest(), Ortho()};
    CameraMoves(rested);
    camera->halfHeight = rested.halfHeight;
    camera->GetNode().SetPosition(rested.place);
}

void UiScale::Boot() {
    Active();  // measures
    Node* node = Node::Create("UiScale Watcher");
    node->KeepOverLoads();
    node->Add<UiScaleWatcher>();
}

void UiScale::Tick() {
    if (resizePending) {
        resizePending = false;
        Resized();
        InsetsChanged();
    }
    const Change change = Measure();
    if (!change.size && !change.insets) return;
    // Insets can change m but not n, so the strip is rescaled even when the size stayed the same.
    if (stripScaler) stripScaler->SetConstant(CanvasFor(m));
    if (!change.size) {
        InsetsChanged();
        return;
    }
    std::erase_if(bound, [](const auto& scaler) { return !scaler; });
    for (const auto& scaler : bound) scaler->SetConstant(CanvasFor(n));
    ApplyCamera();
    resizePending = true;
}

void UiScale::ResetState() {
    state = -1;
    // With a size of zero the next Measure sees a change and derives the numbers anew.
    width = height = insetL = insetR = insetT = insetB = 0;
    n = m = bufferDivisor = 1;
    resizePending = false;
    camera = nullptr;
    bound.clear();
    stripScaler = nullptr;
    Resized.Clear();
    CameraMoves.Clear();
    InsetsChanged.Clear();
}

} // namespace Marrowvane
