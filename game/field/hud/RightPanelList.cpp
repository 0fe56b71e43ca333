// How the shop's list moves by itself.

#include "engine/canvas/Canvas.h"
#include "hud/RightPanelController.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/ClickFirstScrollRect.h"

namespace Marrowvane {

bool RightPanelController::HandOnList() const {
    const Node& list = scroll->GetNode();
    if (!TouchBrushes::Active()) return ContainsScreenPoint(list, PointerSource::ScreenPosition());
    return std::ranges::any_of(TouchBrushes::Fingers(), [&](const auto& finger) { return ContainsScreenPoint(list, finger.pos); });
}

// Once a row is full and nothing in sight can be bought any more, the next one that can comes into sight, unless a hand is
// there, or was just now: quick taps would buy something else.
void RightPanelController::MoveOn() {
    constexpr double AfterHand = 1;
    constexpr float PartOfRowBefore = 27;
    bool& filled = tab == Tab::Shop ? shopRowFilled : upgradeRowFilled;
    if (!filled) return;
    const double now = Time::Real();
    if (HandOnList()) handOnListAt = now;
    if (now - handOnListAt < AfterHand || scroll->Flowing()) return;
    filled = false;

    const float top = scrollContent->WorldRect().Top(), unit = scrollContent->WorldScale().y, from = scroll->Scrolled(), to = from + scroll->SeenHeight();
    std::optional<float> next;
    for (const PurchaseRow* row : scrollContent->AllInChildren<PurchaseRow>()) {
        if (row->Full()) continue;
        const float at = (top - row->GetNode().WorldRect().Top()) / unit;
        if (at >= from - 1 && at + PurchaseRow::Height <= to + 1) return;
        if (!next || (*next < from && at >= from)) next = at;
    }
    if (next) scroll->GlideTo(*next - PartOfRowBefore);
}

} // namespace Marrowvane
