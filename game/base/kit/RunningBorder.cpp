/*
 * Moves four dashes around a target along a ring of texel cells. Attach builds the node and its
 * images once; Running or Pulse then lets LateUpdate place them in each frame, and Hide switches
 * them off when neither holds.
 */
#include "kit/RunningBorder.h"

#include "engine/canvas/Canvas.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

RunningBorder* RunningBorder::Attach(Node* target) {
    Node* node = Node::CreateRect("RunningBorder", target);
    // One texel larger on each side, so the ring lies just outside the target.
    node->Stretch(-UiMotion::Texel, -UiMotion::Texel, -UiMotion::Texel, -UiMotion::Texel);
    if (!target->InParents<RectClip>()) node->Add<Canvas>()->takesPointers = false;
    auto* border = node->Add<RunningBorder>();
    for (auto& part : border->parts) {
        Image* dash = UiKit::MakeImage(node, "Dash", PixelSprites::Solid(), Color::White());
        dash->GetNode().SetAnchor({0, 1});
        dash->GetNode().SetPivot({0, 1});
        dash->SetEnabled(false);
        part = dash;
    }
    return border;
}

// A shorter pulse doesn't cut off a longer one.
void RunningBorder::Pulse(float seconds) { pulseUntil = std::max(pulseUntil, Time::Real() + double(seconds)); }

void RunningBorder::SetInk(Color ink) {
    for (auto& part : parts)
        if (part) part->SetColor(ink);
}

void RunningBorder::Hide() {
    if (!shown) return;
    shown = false;
    for (auto& part : parts)
        if (part) part->SetEnabled(false);
}

void RunningBorder::LateUpdate() {
    if (!parts[0]) return;
    const Vec2 size = GetNode().Size();
    const int w = FloorToInt(size.x / UiMotion::Texel), h = FloorToInt(size.y / UiMotion::Texel);
    if ((!Running && Time::Real() >= pulseUntil) || w <= 2 || h <= 2) return Hide();
    // The corners belong to two sides but count once: 10 by 6 cells make 28.
    const int ring = 2 * (w + h) - 4;
    // With motion off the dashes still show, but stand still.
    if (!UiMotion::Off()) offset = Repeat(offset + Time::RealDelta() * BaseSpeed * std::max(SpeedScale, 0.1f), float(ring));

    // Where a cell of the ring lies, clockwise from the top left, y downwards; and on which side.
    struct Cell { int x, y, side; };
    // At 10 by 6 the sides hold 10, 5, 9 and 4 cells. Cell 12 is the third on the right side, at x
    // 9, y 3.
    const auto cellAt = [&](int i) -> Cell {
        i = Mod(i, ring);
        if (i < w) return {i, 0, 0};
        if ((i -= w) < h - 1) return {w - 1, i + 1, 1};
        if ((i -= h - 1) < w - 1) return {w - 2 - i, h - 1, 2};
        return {0, h - 2 - (i - (w - 1)), 3};
    };
    // A dash has two images and so may touch two sides at most. The shortest side holds as few as
    // shortSide - 2 cells, so shortSide - 1 can't reach past it on both ends.
    const int shortSide = std::min(w, h), length = shortSide < 6 ? shortSide - 1 : DashTexels;
    for (int dash = 0; dash < Pieces; ++dash) {
        const int first = FloorToInt(float(ring) * float(dash) / Pieces + offset);
        const int firstSide = cellAt(first).side;
        for (int half = 0; half < 2; ++half) {
            int left = w, right = -1, top = h, bottom = -1;
            for (int i = 0; i < length; ++i) {
                const Cell cell = cellAt(first + i);
                // The first half takes the cells on the side where the dash begins, the second
                // those round the corner.
                if ((cell.side == firstSide) != (half == 0)) continue;
                left = std::min(left, cell.x); right = std::max(right, cell.x);
                top = std::min(top, cell.y); bottom = std::max(bottom, cell.y);
            }
            Image* image = parts[std::size_t(dash * 2 + half)];
            if (!image) continue;
            // Without a corner the second half finds no cell, and right stays -1.
            image->SetEnabled(right >= 0);
            if (right < 0) continue;
            image->GetNode().SetAnchoredPosition({float(left) * UiMotion::Texel, -float(top) * UiMotion::Texel});
            image->GetNode().SetSizeDelta({float(right - left + 1) * UiMotion::Texel, float(bottom - top + 1) * UiMotion::Texel});
        }
    }
    shown = true;
}

} // namespace Marrowvane
