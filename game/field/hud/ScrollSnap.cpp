/*
 * Puts a list's content at snapped positions each frame while logicalY keeps the exact scroll
 * position, so moves too small to show aren't lost. During Flowing the content is left alone and
 * both stored values follow it, so snapping later resumes from there.
 */
#include "hud/ScrollSnap.h"

#include "kit/ClickFirstScrollRect.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

void ScrollSnap::ToTop() {
    if (!scroll) scroll = Get<ClickFirstScrollRect>();
    scroll->Rest();
    scroll->content->SetAnchoredPosition({});
    logicalY = writtenY = 0;
}

void ScrollSnap::LateUpdate() {
    if (!scroll) scroll = Get<ClickFirstScrollRect>();
    if (!scroll || !scroll->content) return;
    Node& content = *scroll->content;
    const Vec2 place = content.AnchoredPosition();
    const float range = std::max(0.f, content.Size().y - (scroll->viewport ? scroll->viewport->Size().y : content.Size().y - place.y));
    if (scroll->Flowing()) {
        logicalY = Clamp(place.y, 0.f, range);
        writtenY = place.y;
        return;
    }
    // With writtenY at 3 and the content found at 3.4, something else moved it by 0.4, and only
    // that difference is added.
    if (!Approximately(place.y, writtenY)) logicalY += place.y - writtenY;
    logicalY = Clamp(logicalY, 0.f, range);
    constexpr float rounding = 0.01f;  // of sizes that went through the screen's scale
    const Vec2 snapped{0, UiMotion::SnapDown(logicalY + rounding)};
    if (place != snapped) content.SetAnchoredPosition(snapped);
    writtenY = snapped.y;
}

} // namespace Marrowvane
