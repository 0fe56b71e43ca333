/*
 * Runs a plate's opening and closing from two start times: Unfold and Fold set them, and Step,
 * called in each frame, turns the elapsed time into height and text visibility. Use must have
 * given it a plate before Unfold or Step.
 */
#include "kit/UnfoldingPlate.h"

#include "kit/UiMotion.h"

namespace Marrowvane {

namespace {
constexpr double OpenSeconds = 0.08, TextDelay = 0.06, CloseSeconds = 0.05;
}

void UnfoldingPlate::Unfold() {
    // Read before the plate is activated, or it would count as already open.
    const bool atOnce = Open() || UiMotion::Off();
    closeStart.reset();
    openStart = atOnce ? -10 : Time::Real();
    plate->SetActive(true);
    SetHeight(1);
    ShowTexts(atOnce);
}

void UnfoldingPlate::Fold() {
    if (!Open()) return;
    if (UiMotion::Off()) return Hide();
    // A repeated Fold keeps the first start, so closing isn't prolonged.
    if (!Closing()) closeStart = Time::Real();
    ShowTexts(false);
}

void UnfoldingPlate::Hide() {
    closeStart.reset();
    if (plate) plate->SetActive(false);
}

bool UnfoldingPlate::Step() {
    if (Closing()) {
        const double t = (Time::Real() - *closeStart) / CloseSeconds;
        if (t >= 1) Hide();
        else SetHeight(float(1 - 0.5 * t));
        return t < 1;
    }
    const double since = Time::Real() - openStart;
    SetHeight(since >= OpenSeconds ? 1 : float(0.5 + 0.5 * since / OpenSeconds));
    if (since >= TextDelay) ShowTexts(true);
    return true;
}

void UnfoldingPlate::SetHeight(float factor) {
    constexpr float texel = UiMotion::Texel;
    const float h = std::max(plate->Size().y, texel);
    // Heights go down to whole texels: 50 units at factor 0.75 become 36, a scale of 0.72.
    plate->SetLocalScale({1, factor >= 1 ? 1 : std::max(texel, std::floor(h * factor / texel) * texel) / h});
}

void UnfoldingPlate::ShowTexts(bool show) {
    if (show == textsShown) return;
    textsShown = show;
    for (Label* text : plate->AllInChildren<Label>(true)) text->SetRenderAlpha(show ? 1 : 0);
}

} // namespace Marrowvane
