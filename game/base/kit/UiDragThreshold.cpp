#include "kit/UiDragThreshold.h"

#include "engine/canvas/Pointer.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "kit/UiScale.h"
#include "platform/Platform.h"

namespace Marrowvane {

namespace {
int appliedHeight = 0;
}

int UiDragThreshold::ForTouch(float dpi, int screenW, int screenH) {
    if (dpi <= 1) dpi = UiScale::FallbackDpi(screenW, screenH);
    return std::max(10, RoundToInt(dpi * 2.5f / 25.4f));
}

int UiDragThreshold::TouchPx() { return ForTouch(Screen::Density(), Screen::Width(), Screen::Height()); }

int UiDragThreshold::Px() { return Platform::IsMobile() ? TouchPx() : For(Screen::Height()); }

void UiDragThreshold::Bootstrap() {
    Frame::BeforeCanvases.Remove(&UiDragThreshold::Apply);
    Frame::BeforeCanvases.Add(&UiDragThreshold::Apply);
}

void UiDragThreshold::ResetStatics() {
    appliedHeight = 0;
    Frame::BeforeCanvases.Remove(&UiDragThreshold::Apply);
}

void UiDragThreshold::Apply() {
    if (Screen::Height() == appliedHeight) return;
    appliedHeight = Screen::Height();
    Pointers::SetDragThreshold(float(Px()));
}

} // namespace Marrowvane
