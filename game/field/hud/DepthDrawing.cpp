// How the drawer of the depths looks. It is 36 × 120 texels of three canvas units; rows count from its top.

#include "engine/core/Ease.h"
#include "hud/DepthDrawer.h"
#include "hud/KitchenStripController.h"
#include "hud/PixelQuads.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "platform/GameSettings.h"
#include "platform/MobileRenderScale.h"
#include "platform/Platform.h"
#include "run/UpgradeSystem.h"

namespace Marrowvane {

namespace {

// At three units a texel the drawer measures 108 by 360 canvas units.
constexpr float Tx = UiMotion::Texel, Width = DepthStage::Width * Tx, Height = DepthStage::Height * Tx;
// At show 0 the drawer stands 120 units left of its resting place, which puts its body's right
// edge at 8 - 120 + 108 = -4, just inside the strip's right edge.
constexpr float GapRight = 8, TopY = 300, SlideWay = 120;
constexpr double BlendSeconds = 0.3, CoverSeconds = 0.24, ShakeSeconds = 0.12, StampSeconds = 0.1;

constexpr Color32 FrameOut{10, 8, 8}, FrameIn{58, 62, 72}, Sky{24, 22, 34}, Sun{255, 235, 200}, Rock{26, 23, 29}, Hatch{38, 34, 42}, CoverLine{255, 250, 235, 217},
    SeamOpen{8, 6, 8, 217}, SeamHidden{8, 6, 8, 115}, LevelSeam{8, 6, 8, 140}, BossMark{196, 44, 52}, StampInk{255, 250, 240, 230}, CrackInk{10, 8, 8, 230},
    RecordInk{255, 240, 220, 128}, LapInk{158, 237, 255};

// How a crack spreads, from the middle outwards.
constexpr int Arms[][2] = {{0, 1}, {-1, 1}, {1, 1}, {-2, 0}, {2, 0}, {-1, 2}, {1, 2}, {-3, 1}, {3, 1}, {0, 3}};

} // namespace

// The children are made from back to front: plate, strata, quads, fork, top quads. Root and fork
// hang by their top left corners, so places further down have a negative y.
void DepthDrawer::BuildUi() {
    canvas = UiKit::MakeOverlayCanvas(Node::CreateRect("DepthDrawerLayer", &GetNode()), Platform::IsMobile() ? -2 : -1, false);
    root = Node::CreateRect("Drawer", &canvas->GetNode());
    root->SetAnchor({0, 1});
    root->SetPivot({0, 1});
    root->SetSizeDelta({Width, Height});
    group = root->Add<CanvasGroup>();
    // The drawer lies beside controls and must not catch their clicks; the fade under the pointer
    // works from its position alone.
    group->blocksPointers = group->interactable = false;
    plate = AddQuads("Plate");
    strata = Node::CreateRect("Strata", root)->Add<RawImage>();
    strata->takesPointers = false;
    strata->GetNode().Stretch();
    over = AddQuads("Over");
    const CutleryTable* cutlery = UpgradeSystem::Instance ? UpgradeSystem::Instance->Table() : nullptr;
    const CutleryDef* forkDef = cutlery ? cutlery->Find("fork") : nullptr;
    // Without the upgrade system, its table or a fork in it the sprite is null; the image is then
    // switched off and keeps its default size.
    forkImage = UiKit::MakeImage(root, "Fork", forkDef ? forkDef->sprite.Get() : nullptr, Color::White());
    forkImage->SetEnabled(forkImage->GetSprite());
    forkImage->GetNode().SetAnchor({0, 1});
    forkImage->GetNode().SetPivot({0, 1});
    if (const Sprite* fork = forkImage->GetSprite()) forkImage->GetNode().SetSizeDelta(fork->PixelRect().Size() * Tx);
    top = AddQuads("Top");
    canvas->SetEnabled(false);
}

PixelQuads* DepthDrawer::AddQuads(const char* name) {
    auto* quads = Node::CreateRect(name, root)->Add<PixelQuads>();
    quads->takesPointers = false;
    quads->GetNode().Stretch();
    return quads;
}

// Both must stop: the canvas that shows the picture and the stage's camera, which would otherwise
// go on filling it. The next Draw turns both on again.
void DepthDrawer::Hide() {
    canvas->SetEnabled(false);
    stage.Rest();
}

// The reference may point to rowsNow, which the next call overwrites. Halfway through a blend, at
// 0.15 s, the eased value is 0.75, so the rows have already gone three quarters of their way.
const DepthRows& DepthDrawer::RowsNow() {
    const auto t = float((clock - rowsSince) / BlendSeconds);
    if (!blending || t >= 1) return rowsTo;
    DepthRows::Blend(rowsFrom, rowsTo, Ease::OutQuad(t), rowsNow);
    return rowsNow;
}

void DepthDrawer::Draw(float dt) {
    if (!canvas->EnabledSelf()) canvas->SetEnabled(true);
    // One set of rows serves the strata, the seams, the crack and the fork, so they stay aligned
    // while the layout blends.
    const DepthRows& rows = RowsNow();
    Place(dt);
    // On the desktop a texel takes 3 units times the canvas scale in screen pixels, so a scale of
    // 2 gives 6. On mobile the divisor of the render scale takes its place. Neither may fall below
    // 1, as the picture's size is multiplied by it.
    const int pixels = Platform::IsMobile() ? MobileRenderScale::AppliedDivisor() : std::max(1, RoundToInt(Tx * canvas->ScaleFactor()));
    stage.Draw(*strata, table, rows, revealed, rows.At(dug), std::max(pixels, 1));

    plate->Clear();
    plate->Add(-2 * Tx, -2 * Tx, Width + 4 * Tx, Height + 4 * Tx, FrameOut);
    plate->Add(-Tx, -Tx, Width + 2 * Tx, Height + 2 * Tx, FrameIn);
    plate->Commit();
    over->Clear();
    // The sky fills the four rows above the first level, which begins at row 4.
    over->Add(0, 0, Width, 4 * Tx, Sky);
    over->Add(26 * Tx, Tx, Tx, Tx, Sun);
    DrawGroups(rows);
    if (crack.on) DrawCrack(rows);
    over->Commit();

    const int lift = running ? queue.front().lift : 0;
    // The pivot is the sprite's top, so its height is added to bring the tips to the wanted row.
    // At row 40 with a lift of 2 they stand 3 * 38 = 114 units below the drawer's top.
    forkImage->GetNode().SetAnchoredPosition({DepthStage::ShaftLeft * Tx, forkImage->GetNode().SizeDelta().y - Round(Tx * (rows.At(fork) - float(lift)))});
    DrawTop(rows);
}

// Beside the strip, from behind it.
void DepthDrawer::Place(float dt) {
    Vec2 shake;
    // The shake reaches two texels each way at a multiplier of 1 and moves in whole texels. A
    // multiplier of 0 or reduced motion switches it off.
    const float most = 2 * GameSettings::ShakeMultiplier();
    if (clock - shakeSince < ShakeSeconds && most > 0 && !UiMotion::Reduced()) {
        shake.x = Tx * Round(Random::Range(-most, most));
        shake.y = Tx * Round(Random::Range(-most, most));
    }
    root->SetAnchoredPosition({UiMotion::Snap(StripRight() + GapRight - (1 - show) * SlideWay + shake.x), -UiMotion::Snap(shake.y + TopY)});
    FadeUnderPointer(dt);
}

// The search is repeated until a strip is found, then its node is kept. Its edge is divided by the
// scale to get canvas units; 280 stands in until then.
float DepthDrawer::StripRight() {
    if (!strip)
        if (auto* found = FindFirst<KitchenStripController>()) strip = &found->GetNode();
    return strip ? strip->WorldRect().Right() / canvas->ScaleFactor() : 280;
}

// Revealed groups get no fill, so the strata show through. In each group the rock comes first,
// then a moving cover, then the seams, which must stay visible on top of both.
void DepthDrawer::DrawGroups(const DepthRows& rows) {
    for (int g = 0; g < int(table.groups.size()); ++g) {
        const DepthTable::Group& layer = table.groups[std::size_t(g)];
        // The last layer goes on to the bottom.
        const float y0 = rows.Top(g), y1 = g + 1 == int(table.groups.size()) ? DepthStage::Height : rows.Bottom(g);
        const bool open = g <= revealed;
        if (!open) {
            over->Add(0, Tx * y0, Width, Tx * (y1 - y0), Rock);
            // Each row starts one texel further left than the one above, which makes diagonal
            // lines: row 10 starts at column 0, row 11 at 4, row 12 at 3.
            for (int j = CeilToInt(y0); float(j) < y1; ++j)
                for (int k = Mod(-j, 5); k < DepthStage::Width; k += 5) over->Add(Tx * float(k), Tx * float(j), Tx, Tx, Hatch);
        }
        // Closing rock rises from the group's bottom to its top; opening rock sinks the other way.
        // In both cases it fills the part below the edge.
        if (g == closing) DrawCover(y1, y0, float((clock - closingSince) / CoverSeconds), y1);
        if (g == opening && clock - openingSince < CoverSeconds) DrawCover(y0, y1, float((clock - openingSince) / CoverSeconds), y1);
        over->Add(0, Tx * y1 - Tx, Width, open && layer.hasBoss ? 2 * Tx : Tx, open ? SeamOpen : SeamHidden);
        if (open && layer.hasBoss) over->Add(32 * Tx, Tx * y1 - 3 * Tx, 2 * Tx, 2 * Tx, BossMark);
        // Lines between levels need room, so narrow groups go without. The last level is left out
        // because the group's own seam already ends it.
        if (open && rows.Wide(table, g))
            for (int level = layer.first; level < layer.last; ++level) over->Add(0, Tx * rows.levels[std::size_t(level) + 1] - Tx, Width, Tx, LevelSeam);
    }
}

// Rock that moves away or comes back, with a light edge.
void DepthDrawer::DrawCover(float from, float to, float t, float bottom) {
    const float edge = Lerp(from, to, t);
    over->Add(0, Tx * edge, Width, Tx * (bottom - edge), Rock);
    // The edge moves in fractions of a texel, but its line is floored to stay on the grid.
    over->Add(0, Tx * std::floor(edge), Width, Tx, CoverLine);
}

void DepthDrawer::DrawCrack(const DepthRows& rows) {
    const double age = clock - crack.since;
    if (crack.stamp) {
        // The stamp is a line one texel high, just above the level's last row, and is gone after
        // 0.1 s.
        if (age < StampSeconds) over->Add(0, Tx * rows.At(float(crack.level + 1)) - 2 * Tx, Width, Tx, StampInk);
        return;
    }
    // The crack grows in steps of 0.06 s: three marks, then six, then ten. Ten is the length of
    // Arms, so a larger count would read past its end.
    const int spread = int(age / 0.06), count = spread == 0 ? 3 : spread == 1 ? 6 : 10;
    const float y = Tx * rows.At(float(crack.level));
    // Column 18 is the middle of the shaft. A boss doubles the sideways reach only: the widest
    // arms go to columns 12 and 24 instead of 15 and 21.
    for (int i = 0; i < count; ++i) over->Add(Tx * float(18 + Arms[i][0] * (crack.boss ? 2 : 1)), y + Tx * float(Arms[i][1]), Tx, Tx, CrackInk);
}

// The deepest place so far, what falls, and the laps.
void DepthDrawer::DrawTop(const DepthRows& rows) {
    top->Clear();
    // Four dots mark the dug depth once the fork stands more than half a level above it; nearer
    // than that they would crowd the fork.
    if (!rewinding && dug > fork + 0.5f)
        for (int column = 14; column <= 20; column += 2) top->Add(Tx * float(column), Tx * rows.At(dug) - Tx, Tx, Tx, RecordInk);
    for (const Crumb& crumb : crumbs) {
        // A crumb is opaque for 70% of its life and fades over the rest: with a life of 1 s it is
        // half gone at 0.85 s.
        const float fade = crumb.age <= 0.7f * crumb.life ? 1 : 1 - (crumb.age - 0.7f * crumb.life) / (0.3f * crumb.life);
        top->Add(Tx * Round(crumb.at.x), Tx * Round(crumb.at.y), Tx * float(crumb.size), Tx * float(crumb.size),
                 crumb.color.WithAlpha(RoundToInt(255 * Clamp01(fade))));
    }
    // Laps are marked from column 10 leftwards. The limit of 8 ends them at column 3, inside the
    // drawer.
    const int laps = LevelController::Instance ? std::min(LevelController::Instance->Lap(), 8) : 0;
    for (int i = 0; i < laps; ++i) top->Add(Tx * float(10 - i), 116 * Tx, Tx, 3 * Tx, LapInk);
    top->Commit();
}

void DepthDrawer::FadeUnderPointer(float dt) {
    constexpr float LeastAlpha = 0.15f, Reach = 120;
    float target = 1;
    if (Vec2 at; !TouchBrushes::HoverGone() && ScreenToLocal(*root, PointerSource::ScreenPosition(), at)) {
        // This is the distance to the drawer's box, with y running from 0 at the top to -Height.
        // Inside, both parts are 0.
        const Vec2 away{std::max({-at.x, at.x - Width, 0.f}), std::max({at.y, -Height - at.y, 0.f})};
        // Alpha is 0.15 inside, 0.575 at 60 units away and 1 from 120 on.
        target = LeastAlpha + (1 - LeastAlpha) * std::min(1.f, away.Length() / Reach);
    }
    // Fading out runs twice as fast as coming back: about 0.11 s against 0.21 s for the full way.
    group->SetAlpha(MoveTowards(group->Alpha(), target, (target < group->Alpha() ? 8 : 4) * dt));
}

} // namespace Marrowvane
