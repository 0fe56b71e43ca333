#include "ascension/tree/TreeTouchLayout.h"

namespace Marrowvane {

TreeTouchLayout TreeTouchLayout::For(Vec2 canvas, Insets insets, float tenMm, float twoMm, float codexWidth, float retraceWidth) {
    constexpr float margin = 15, gap = 18, titleInset = 36, columnBottom = 18, pauseCentre = 37.5f;
    TreeTouchLayout at{};
    at.HeaderHeight = insets.top + Band;
    at.ItemY = insets.top + Band / 2;
    at.PauseReach = CeilTexel(tenMm / 2 + pauseCentre);

    at.CloseRight = at.PauseReach + twoMm + margin;
    at.CodexRight = at.CloseRight + Item + margin + twoMm;
    at.PeekRight = at.CodexRight + codexWidth + twoMm + margin;
    at.JamRight = at.PeekRight + Item + gap;
    at.StripRight = at.JamRight + JamW + gap;

    at.TitleLeft = insets.left + titleInset;
    const auto roomBeside = [&](float reach) { return canvas.x - insets.right - reach - gap - at.TitleLeft; };
    at.TitleRoomJam = roomBeside(at.JamRight + JamW);
    at.TitleRoomRetrace = roomBeside(at.StripRight + retraceWidth);
    at.TitleRoomSwitch = roomBeside(at.StripRight + SwitchW);

    // Three slots of 10 mm, or of a third of what is free.
    const float third = std::floor((canvas.y - at.HeaderHeight - insets.bottom - 2 * columnBottom - 2 * twoMm) / 9) * 3;
    const float slot = std::min(tenMm, third);
    at.JumpSlot = at.StartSlot = std::max(slot, StartH);
    at.PriceSlot = std::max(slot, PriceH);
    at.StartBottom = insets.bottom + columnBottom;
    at.PriceBottom = at.StartBottom + at.StartSlot + twoMm;
    at.JumpBottom = at.PriceBottom + at.PriceSlot + twoMm;
    at.SlotGap = twoMm;
    return at;
}

} // namespace Marrowvane
