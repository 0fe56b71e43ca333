/*
 * Paints the tree into the texel buffer from the present state of nodes, branches and doors, and
 * keeps nothing of its own between frames. Draw works from back to front, so the lines and the
 * record come before the boxes that stand on them. During the intro each row has a window of time
 * that opens later the higher it stands, and within a row the trunk's line comes first, then its
 * node, then the branches. Sway, flashes and the bars of a held press are all read from VoidState.
 */
#include "transcend/void/VoidTree.h"

#include "engine/core/Ease.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/VoidGlyphs.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;
using Vis = TranscendSystem::Vis;

constexpr double FillSeconds = 0.22;

// A box that fills through the dither.
void FillThrough(TexelBuffer& to, const TexelRect& r, float part) {
    // Each texel appears once part passes its threshold in the dither pattern. The pattern counts
    // from the box's own corner, so it travels with a swaying box instead of flickering.
    for (int y = 0; y < r.height; ++y)
        for (int x = 0; x < r.width; ++x)
            if (part >= 1 || part > TT::BayAt(x, y)) to.Plot(r.x + x, r.y + y, TT::Paper);
}

} // namespace

float VoidTree::Grown(float intro, int row, float from, float till) {
    if (intro < 0) return 1;
    // Higher rows have smaller numbers and come later: 160 rows above the origin adds 0.16, so the
    // window from 0.36 to 0.46 of a branch's line becomes 0.52 to 0.62 of the intro.
    const float later = float(VoidMap::OriginRow - row) / 320 * 0.32f;
    return Ease::Seg(intro, later + from, later + till);
}

void VoidTree::Draw(float intro) {
    DrawTrunkLines(intro);
    DrawRecord();
    // Only the trunk's lines grow by parts. Here and below the test merely asks whether the window
    // has opened, and the thing then appears whole.
    for (const Board::BranchDef& branch : Board::Branches)
        if (Grown(intro, map.RowOf(branch), 0.36f, 0.46f) > 0) DrawBranchLine(branch);
    for (const Board::TrunkDef& node : Board::Trunk)
        if (Grown(intro, map.RowOf(node.id), 0.28f, 0.36f) > 0) node.gate ? DrawGate() : DrawTrunkNode(node);
    // A second pass over the branches, so that no line is drawn over a box already standing.
    for (const Board::BranchDef& branch : Board::Branches)
        if (Grown(intro, map.RowOf(branch), 0.4f, 0.5f) > 0) DrawBranch(branch);
    if (Grown(intro, VoidMap::HomewardRow, 0.5f, 0.6f) > 0) DrawHomeward();
}

void VoidTree::DrawTrunkLines(float intro) {
    int below = 337;
    bool belowLit = true;
    // Joins a row to the one handled before it, leaving 6 texels free at both ends: from 337 to a
    // node in row 300 it runs from 331 up to 306. This needs Board::Trunk to be listed from the
    // foot upwards.
    const auto line = [&](int row, bool lit) {
        const float part = Grown(intro, row, 0.22f, 0.3f);
        const int foot = below - 6, head = row + 6;
        if (part > 0) {
            // Bright up to a lit node, middling for the step right after the last lit one, and
            // dark and dashed beyond that.
            const Color32 tone = lit ? TT::Paper : belowLit ? TT::Mid : TT::Deep;
            to.Line(TexelPoint{map.TX, foot}, {float(map.TX), Lerp(float(foot), float(head), part)}, tone, !lit && !belowLit);
        }
        // Moved on even when nothing was drawn, as the next line starts from here.
        below = row;
        belowLit = lit;
    };
    for (const Board::TrunkDef& node : Board::Trunk) line(map.RowOf(node.id), s.ShownLit(node));
    line(VoidMap::HomewardRow, VoidDoors::IsCleared(Board::HomewardDoor));

    constexpr double StreakSeconds = 0.4;
    constexpr float GateTop = 174, Streak = 150;
    // After the gate's event a streak shoots up from row 174, fast at first, and reaches row 24
    // just as its 0.4 seconds end.
    if (const double since = s.Since("gate"); since < StreakSeconds)
        to.Line({float(map.TX), GateTop}, {float(map.TX), GateTop - Streak * Ease::OutCubic(float(since / StreakSeconds))}, TT::Paper);
}

void VoidTree::DrawBranchLine(const Board::BranchDef& branch) {
    const Vis seen = VoidPerks::BranchVis(branch);
    const Color32 tone = seen == Vis::Owned ? TT::Paper : seen == Vis::Hidden ? TT::Deep : TT::Mid;
    const bool dashed = seen != Vis::Owned;
    const Board::BranchDef* from = Board::BranchById(branch.req);
    // Such a branch stands above the one it requires and is joined to it from top to bottom; the
    // others are reached sideways along their row.
    if (branch.up && from) {
        return to.Line(TexelPoint{map.ColumnOf(*from), map.RowOf(*from) - 6}, TexelPoint{map.ColumnOf(branch), map.RowOf(branch) + 6}, tone, dashed);
    }
    const int way = branch.column > 0 ? 1 : -1, row = map.RowOf(branch);
    const bool chained = from && map.RowOf(*from) == row;
    // A chained branch starts one texel outside the box of the one it requires: at column 100 with
    // a half of 7, going right, that is 108. Otherwise the line starts beside the trunk.
    const int start = chained ? map.ColumnOf(*from) + way * (map.HalfOf(*from) + 1) : way > 0 ? map.TX + 16 : map.TX - 17;
    to.Line(TexelPoint{start, row}, TexelPoint{map.ColumnOf(branch) - way * (map.HalfOf(branch) + 1), row}, tone, dashed);
}

void VoidTree::DrawTrunkNode(const Board::TrunkDef& node) {
    const TexelRect box = map.PicOf(node);
    const int row = map.RowOf(node.id);
    const double since = s.SinceLit(node);
    switch (s.LookOf(node)) {
        case VoidState::NodeLook::Lit:
            // The outline follows the fill, so the box is whole from the first frame while its
            // inside is still coming.
            FillThrough(to, box, float(since / FillSeconds));
            to.Box(box, TT::Paper);
            break;
        case VoidState::NodeLook::Next: to.Box(box, TT::Paper); break;
        case VoidState::NodeLook::Blocked:
            to.Box(box, TT::Mid);
            for (int x : {map.TX - 25, map.TX + 17}) to.Rect(x, row, 8, 1, TT::Mid);
            break;
        case VoidState::NodeLook::Open: to.Box(box, TT::Mid); break;
        case VoidState::NodeLook::Far: to.Box(box, TT::Deep, true); break;
    }
    TranscendStage::Pop(to, map.TX, row, 8, since);
}

void VoidTree::DrawBranch(const Board::BranchDef& branch) {
    const Vis seen = VoidPerks::BranchVis(branch);
    const Board::DoorDef* door = Board::DoorById(branch.door);
    const bool canBuy = VoidPerks::CanBuy(branch), over = s.Over(VoidKey::Branch, branch.id), next = door && VoidDoors::NextId() == door->id;
    // The sway goes into x alone, from which box, glyph, corners and bar are derived, so they move
    // together while the line to the branch stands still.
    const int half = map.HalfOf(branch), row = map.RowOf(branch), x = map.ColumnOf(branch) + (canBuy ? s.Sway() : 0);
    const TexelRect box{x - half, row - half, 2 * half + 1, 2 * half + 1};
    const auto glyph = [&](Color32 tone) { to.Glyph(door ? VoidGlyphs::Numeral(*door) : VoidGlyphs::Of(branch), x, row, tone); };
    const double since = s.Since(branch.id);

    if (seen == Vis::Owned) {
        constexpr double Seconds = 0.18;
        FillThrough(to, box, float(since / Seconds));
        glyph(TT::Ink);
        to.Corners(x, row, half, TT::Mid);
    } else if (seen == Vis::Hidden) {
        to.Box(box, TT::Deep, true);
    } else {
        const Color32 tone = canBuy || over || next ? TT::Paper : TT::Mid;
        to.Box(box, tone);
        // Doors have a second frame two texels inside the first, solid only for the door that is
        // next.
        if (door) to.Box(box.Grown(-2), next ? TT::Paper : TT::Deep, !next);
        glyph(tone);
        if (over || next) to.Corners(x, row, half, TT::Paper);
    }
    // Grows under the box while the press is held: with a half of 8, a value of 0.5 gives 8
    // texels.
    to.Rect(box.x, box.Bottom() + 1, RoundToInt(s.Held({VoidKey::Branch, branch.id}) * 2 * half), 1, TT::Paper);
    TranscendStage::Pop(to, x, row, half, since);
}

void VoidTree::DrawGate() {
    const Vis state = TranscendSystem::GateNow();
    const bool canBreak = TranscendSystem::CanBreakGate();
    // The width is not fixed: LabelGate sets map.gateW from the measured words, and the gate is
    // drawn to match.
    const int row = map.RowOf("gate"), x = map.TX + (canBreak ? s.Sway() : 0), half = map.gateW / 2, top = row - VoidMap::GateH / 2;
    const double since = s.Since("gate");
    if (state == Vis::Owned) {
        constexpr double Seconds = 0.3;
        // Each half moves 3 texels outwards, leaving a gap of 6. LabelGate counts on the same 3
        // for its words.
        const int apart = RoundToInt(3 * Ease::OutCubic(Clamp01(float(since / Seconds))));
        to.Rect(x - apart - half, top, half, VoidMap::GateH, TT::Paper);
        to.Rect(x + apart, top, half, VoidMap::GateH, TT::Paper);
    } else {
        const Color32 tone = state == Vis::Hidden ? TT::Deep : canBreak ? TT::Paper : TT::Mid;
        to.Box(x - half, top, map.gateW, VoidMap::GateH, tone, state == Vis::Hidden);
        for (int side : {x - half - 9, x + half + 1}) to.Rect(side, row, 8, 1, tone);
    }
    to.Rect(x - half, row + 8, RoundToInt(s.Held({VoidKey::Trunk, "gate"}) * map.gateW), 1, TT::Paper);
    TranscendStage::Pop(to, x, row, 12, since);
}

void VoidTree::DrawHomeward() {
    const Board::DoorDef& door = *Board::DoorById(Board::HomewardDoor);
    const VoidDoor state(door);
    const bool over = s.hover.kind == VoidKey::Homeward || s.Over(VoidKey::Door, door.id);
    TexelRect box = map.HomewardPic();
    box.x += state.open && !state.cleared ? s.Sway() : 0;
    // Filled with ink even when not cleared, as the frames alone would let what lies behind show
    // through.
    to.Rect(box, state.cleared ? TT::Paper : TT::Ink);
    to.Box(box, state.open ? TT::Paper : over ? TT::Mid : TT::Deep, !state.open);
    to.Box(box.Grown(-2), state.cleared ? TT::Ink : state.open ? TT::Paper : TT::Deep, !state.open);
    if (state.open) to.Glyph(VoidGlyphs::Numeral(door), box.x + box.width / 2, VoidMap::HomewardRow, state.cleared ? TT::Ink : TT::Paper);
}

void VoidTree::DrawRecord() {
    if (!TranscendSystem::Gate()) return;
    // A rise that is on but has no tip yet draws nothing, not even the mark of the last depth;
    // that returns when no rise is on.
    if (const auto tip = s.rise.At(s.now)) {
        constexpr double Stays = 0.25;
        // A finished rise keeps its full bar for a quarter of a second, then only the ends remain.
        if (tip->done && tip->seconds >= Stays) return DrawRestTick(tip->row);
        to.Rect(map.TX, tip->row, 1, s.rise.StartRow() - tip->row, TT::Paper);
        to.Rect(map.TX - 19, tip->row, 39, 1, TT::Paper);
    } else if (!s.rise.On() && TranscendSystem::LastDepth() > 0) {
        DrawRestTick(DepthRise::RowOf(TranscendSystem::LastDepth()));
    }
}

void VoidTree::DrawRestTick(int row) {
    // These are the outermost 3 texels on either side of the 39 wide bar in DrawRecord, so the bar
    // seems to lose its middle without moving.
    for (int x : {map.TX - 19, map.TX + 17}) to.Rect(x, row, 3, 1, TT::Mid);
}

} // namespace Marrowvane
