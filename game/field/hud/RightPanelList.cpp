// How the shop's list moves by itself.

#include "engine/canvas/Canvas.h"
#include "hud/RightPanelController.h"
#include "hud/ShopCategory.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/ClickFirstScrollRect.h"

namespace Marrowvane {

bool RightPanelController::HandOnList() const {
    const Node& list = scroll->GetNode();
    if (!TouchBrushes::Active()) return ContainsScreenPoint(list, PointerSource::ScreenPosition());
    return std::ranges::any_of(TouchBrushes::Fingers(), [&](const auto& finger) { return ContainsScreenPoint(list, finger.pos); });
}

// Where a tab opens or a row gets full, and nothing in sight can be bought, the next row that can comes into sight, unless a
// hand is there, or was just now: quick taps would buy something else.
void RightPanelController::MoveOn() {
    constexpr double AfterHand = 1;
    constexpr float PartOfRowBefore = 27;
    if (!unseen) return;
    const double now = Time::Real();
    if (HandOnList()) handOnListAt = now;
    if (now - handOnListAt < AfterHand || scroll->Flowing()) return;
    unseen = false;

    const float top = scrollContent->WorldRect().Top(), unit = scrollContent->WorldScale().y, from = scroll->Scrolled(), to = from + scroll->SeenHeight();
    const auto place = [&](const Component& line) { return (top - line.GetNode().WorldRect().Top()) / unit; };
    const PurchaseRow* next = nullptr;
    for (const PurchaseRow* row : scrollContent->AllInChildren<PurchaseRow>()) {
        if (row->Full()) continue;
        const float at = place(*row);
        if (at >= from - 1 && at + PurchaseRow::Height <= to + 1) return;
        if (!next || (place(*next) < from && at >= from)) next = row;
    }
    if (!next) return;
    // An upgrade comes with the name of its tool.
    const auto tool = std::ranges::find(categories, next->GetNode().Parent(), [](const auto& category) { return category->Body(); });
    const bool named = tool != categories.end() && place(*next) + PurchaseRow::Height - place(**tool) <= scroll->SeenHeight();
    scroll->GlideTo(named ? place(**tool) : place(*next) - PartOfRowBefore);
}

} // namespace Marrowvane
