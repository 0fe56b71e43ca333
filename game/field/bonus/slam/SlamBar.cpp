/*
 * Paints the slam's share of a fruit's hit points into whichever LevelHpBarController stands now.
 * Draw first calls Hook, which builds four sprites once per controller, and then goes one of two
 * ways. While inside or morphing, the thin bar paints health, stripes and warning ring itself;
 * otherwise it is hidden, and chunk, glow and flash lie over the large bar. Thin bar and chunk are
 * painted anew whenever they are drawn, whereas flash and glow are baked in Hook and later only
 * shown or hidden. Hiding does not build parts, so it has to cope with ones that do not exist yet.
 */
#include "bonus/slam/SlamBar.h"

#include "engine/core/Ease.h"
#include "bonus/CrepeColors.h"
#include "bonus/slam/SlamLayout.h"
#include "hud/HpBarFill.h"
#include "hud/LevelHpBarController.h"
#include "kit/LinearBlend.h"
#include "kit/TexelArt.h"
#include "kit/UiMotion.h"
#include "platform/GameSettings.h"

namespace Marrowvane {
namespace {

using C = CrepeColors;
constexpr float Texel = UiMotion::Texel;
constexpr int PlateWidth = HpBarFill::PlateWidth, PlateHeight = 15;  // in texels, without the shadow
constexpr float Gap = 24;                                    // that the thin bar needs
constexpr int ThinRows = 6, ThinInner = PlateWidth - 2;
constexpr Color32 Fill{222, 74, 92}, FillDark{178, 46, 66}, Empty{38, 33, 40}, Frame{10, 8, 8};

// The bar's plate has cut corners; `inset` 1 is its inner area.
bool InPlate(int x, int row, int inset = 0) {
    if (row < inset || row >= PlateHeight - inset) return false;
    // The cut shrinks by one per row from the nearer edge: without inset, rows 0, 1 and 2 lose 2,
    // 1 and 0 texels on each side. With inset 1, row 1 loses 2 and row 2 loses 1, which leaves a
    // rim one texel wide between the two shapes.
    const int fromEdge = std::min(row, PlateHeight - 1 - row) - inset, cut = inset + (inset ? std::max(0, 1 - fromEdge) : std::max(0, 2 - fromEdge));
    return x >= cut && x < PlateWidth - cut;
}

// Columns of dough and syrup, from the first one that the slam will take; x and rows in texels.
void PaintBank(CrepeCanvas& canvas, int from, int to, int left, int top, int bottom) {
    // Starts one column early for a dark edge, which falls away when `from` is 0. Dividing by 4
    // makes stripes four columns wide.
    for (int i = std::max(0, from - 1); i < to; ++i) {
        const Color32 c = i < from ? C::Plum : i == from ? C::Cream : TexelArt::Mix(C::Pale(i / 4), C::Cream, 0.15f);
        for (int y = top; y < bottom; ++y) canvas.Put(left + i, y, c);
    }
}

float GlowNow() {
    // Swings between 0.1 and 0.8 once in 1.25 seconds, or rests at 0.45 with reduced motion.
    const float pulse = UiMotion::Reduced() ? 0 : float(std::sin(Time::Now() * 2 * double(Pi) * 0.8));
    return (0.45f + 0.35f * pulse) * (GameSettings::ReduceFlashing() ? 0.6f : 1);
}

} // namespace

bool SlamBar::Hook() {
    LevelHpBarController* now = LevelHpBarController::Instance;
    if (!now || !now->BodyRect()) return false;
    // The parts hang in the controller's own nodes, so another controller needs new ones.
    if (bar == now && thin) return true;
    bar = now;
    thin.emplace("CrepeMiniBar", now->GetNode());
    Node& hanging = thin->GetNode();
    hanging.SetAnchor({0.5f, 0});
    hanging.SetPivot({0.5f, 1});
    hanging.SetSiblingIndex(1);  // above the bar, below its texts
    const auto over = [&](std::optional<SlamSprite>& sprite, const char* name, float inset) {
        sprite.emplace(name, *now->BodyRect());
        sprite->GetNode().Stretch(inset, inset, inset, inset);
    };
    over(chunk, "CrepeReserve", 2 * Texel);
    over(flash, "CrepeFrameFlash", 0);
    // One texel larger on each side, because the baked ring is two texels wider and higher than
    // the plate.
    over(glow, "CrepeFrameGlow", -Texel);
    BakeFrames();
    return true;
}

// The rim of the plate, and a ring around it.
void SlamBar::BakeFrames() {
    flash->Begin(PlateWidth, PlateHeight);
    glow->Begin(PlateWidth + 2, PlateHeight + 2);
    // Runs one texel past the plate on each side to find the ring, hence the shift by one when the
    // glow is put.
    for (int row = -1; row <= PlateHeight; ++row)
        for (int x = -1; x <= PlateWidth; ++x) {
            if (InPlate(x, row)) {
                if (!InPlate(x, row, 1)) flash->Put(x, row, C::White);
            } else if (InPlate(x - 1, row) || InPlate(x + 1, row) || InPlate(x, row - 1) || InPlate(x, row + 1)) {
                glow->Put(x + 1, row + 1, C::White);
            }
        }
}

void SlamBar::ShowInside(bool on) {
    if (on) {
        if (Hook()) bar->SetUnderBarGap(Gap);
        return;
    }
    if (thin) thin->Hide();
    if (bar) bar->SetUnderBarGap(0);
}

void SlamBar::HideBank() {
    for (std::optional<SlamSprite>* part : {&chunk, &flash, &glow})
        if (*part) (*part)->Hide();
}

void SlamBar::Hide() {
    ShowInside(false);
    HideBank();
}

Vec2 SlamBar::Target(float hp) const {
    constexpr float Inset = 6, Before = 10;
    if (!bar) return {SlamLayout::ScreenWidth() / 2, 110};
    const auto in = [](const SlamLayout::Box& box, float share) { return Vec2{Lerp(box.left, box.right, share) - Before, (box.top + box.bottom) / 2}; };
    // Hook alone sets `bar` and builds `thin` right after it, so past the check above `thin`
    // exists. The large bar tells its own edge; `hp` counts only for the thin one.
    if (!thin->Visible()) return in(SlamLayout::BarFill(), bar->ShownEdge());
    const SlamLayout::Box box = SlamLayout::Of(thin->GetNode());
    return in({box.left + Inset, box.top + Inset, box.right - Inset, box.bottom - Inset}, hp);
}

// --- Each frame ---

void SlamBar::Draw(const Look& look) {
    if (!Hook()) return;
    if (look.inside || look.morph) {
        const float way = Ease::OutCubic(Clamp01(look.morph.value_or(0)));
        // At way 0 there are 6 rows, one texel below the bar. At 1 there are 15, and the top lies
        // one texel above the bar's height, leaving room for the ring.
        DrawThin(look, ThinRows + RoundToInt(way * float(PlateHeight - ThinRows)));
        thin->GetNode().SetAnchoredPosition({0, way * (LevelHpBarController::BarHeight + 2 * Texel) - Texel});
        return HideBank();
    }
    thin->Hide();
    if (look.hp <= 0) return HideBank();
    DrawChunk(bar->ShownEdge(), look.bank);
    if (look.lethal && !look.striking) glow->Show(LinearBlend::Over(GlowNow(), 1, LinearBlend::FloorLum()));
    else glow->Hide();
    if (look.flash) flash->Show();
    else flash->Hide();
}

void SlamBar::DrawThin(const Look& look, int rows) {
    const int width = PlateWidth + 2, full = RoundToInt(Clamp01(look.hp) * ThinInner);
    thin->Begin(width, rows + 2);
    const auto colourAt = [&](int x, int row) {
        if (row == 0 || row == rows - 1 || x == 1 || x == PlateWidth) return Frame;
        // Inner columns begin at x 2: with `full` at 1 only that one is filled, with 0 none.
        if (full < x - 1) return Empty;
        return row == rows - 2 ? FillDark : Fill;
    };
    for (int row = 0; row < rows; ++row)
        for (int x = 1; x <= PlateWidth; ++x) thin->Put(x, row + 1, colourAt(x, row));
    if (look.bank > 0 && full > 0) PaintBank(*thin, RoundToInt(Clamp01(look.hp - look.bank) * ThinInner), full, 2, 2, rows);
    // The slam would take all that is left, so the spare outer ring pulses.
    if (look.hp <= look.bank) {
        const Color32 c = C::White.WithAlpha(RoundToInt(Clamp01(GlowNow()) * 255));
        for (int x = 0; x < width; ++x) {
            thin->Put(x, 0, c);
            thin->Put(x, rows + 1, c);
        }
        for (int y = 1; y <= rows; ++y) {
            thin->Put(0, y, c);
            thin->Put(width - 1, y, c);
        }
    }
    thin->GetNode().SetSizeDelta(Vec2{float(width), float(rows + 2)} * Texel);
    thin->Show();
}

void SlamBar::DrawChunk(float edge, float bank) {
    constexpr int Width = HpBarFill::StripWidth, Height = HpBarFill::StripHeight;
    const int end = RoundToInt(Clamp01(edge) * Width), start = RoundToInt(Clamp01(edge - bank) * Width);
    // Without a column of its own, a tiny bank would still leave PaintBank's dark edge standing
    // alone.
    if (bank <= 0 || end <= start) return chunk->Hide();
    chunk->Begin(Width, Height);
    PaintBank(*chunk, start, end, 0, 0, Height);
    chunk->Show();
}

} // namespace Marrowvane
