// The tree of the void, drawn anew in every frame. Whatever can be bought sways; whatever was bought flashes and rings.

#include "game/platform/Ease.h"
#include "game/transcend/stage/TranscendStage.h"
#include "game/transcend/void/TranscendVoid.h"
#include "game/ui/kit/UiMotion.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;
using Vis = TranscendSystem::Vis;
using Gate = TranscendSystem::GateState;
using Rows = std::array<std::string_view, 5>;

// LongAgo is the age given to whatever has no recorded moment. It lies past every fill and pop
// below, so such a thing is drawn finished: 99 / 0.22 fills a box whole, and DrawPop draws nothing
// from 0.5 s on.
constexpr double LongAgo = 99, FillSeconds = 0.22, BuySeconds = 0.7, GateSeconds = 1.2;

// What a branch brings, in the order of Board::Glyph.
constexpr Rows Glyphs[] = {
    {},
    {"..#..", ".#.#.", "#...#", ".#.#.", "..#.."},  // Gem
    {"#.#.#", ".....", ".#.#.", ".....", "#.#.#"},  // Rain
    {"..#..", ".###.", "#.#.#", "..#..", "..#.."},  // Arrow
    {"#.#.#", "#####", "#####", ".....", "#####"},  // Crown
    {"#.#.#", "#.#.#", "#####", "#.#.#", "#.#.#"},  // Rack
    {"#####", "#...#", "#.#.#", "#...#", "#####"},  // M5
    {"..#..", "..#..", "#####", "..#..", "..#.."},  // M6
    {".###.", "#...#", "#####", "#####", ".###."},  // Jar
    {".#.#.", ".#.#.", "#####", "#####", ".###."},  // Hand
    {"#...#", ".#.#.", "..#..", "..#..", ".###."},  // Sprout
    {"..#..", ".#.#.", "#...#", ".#.#.", "..#.."},  // Rift
    {".....", ".###.", ".###.", ".###.", "....."},  // Dot
    {"..#..", ".###.", "#####", ".###.", "..#.."},  // Gem2
    {".###.", "#...#", "#...#", "#...#", ".###."},  // Ring
    {"#...#", "#...#", "#...#", "##.##", ".###."},  // Magnet
    {"#.#.#", ".###.", "..#..", ".###.", "#.#.#"},  // Grab
    {"#.#.#", "#.#.#", "#####", "..#..", "..#.."},  // Fork
};

// The tree grows from its origin upwards: how much is there of what stands in this row.
float Grown(float intro, int row, float from, float to) {
    // A negative intro means that none is running, so everything stands fully grown.
    if (intro < 0) return 1;
    // Higher rows have smaller numbers and start later: row 340 waits 0, row 180 waits 0.16 and
    // row 20 waits 0.32. A trunk node in row 180 with the window 0.28 to 0.36 therefore grows from
    // 0.44 to 0.52.
    const float later = float(340 - row) / 320 * 0.32f;
    return Ease::Seg(intro, later + from, later + to);
}

// A box that fills through the dither.
void FillThrough(TexelBuffer& to, const TexelRect& r, float part) {
    // x and y count from the corner of the box, so the dither pattern stays fixed to the box
    // wherever it stands. From a part of 1 on the threshold is skipped, and no texel can stay
    // empty.
    for (int y = 0; y < r.height; ++y)
        for (int x = 0; x < r.width; ++x)
            if (part >= 1 || part > TT::BayAt(x, y)) to.Plot(r.x + x, r.y + y, TT::Paper);
}

} // namespace

std::span<const std::string_view> TranscendVoid::Numeral(const DoorDef& door) {
    // Static, because the returned span only points at these rows and has to outlive the call.
    static constexpr Rows Numerals[] = {
        {"..#..", "..#..", "..#..", "..#..", "..#.."},
        {".#.#.", ".#.#.", ".#.#.", ".#.#.", ".#.#."},
        {"#.#.#", "#.#.#", "#.#.#", "#.#.#", "#.#.#"},
        {"#.#.#", "#.#.#", "#.#.#", "#..#.", "#..#."},
    };
    // The index is the distance from the start of Board::Doors, so the door must be the board's
    // own element. A reference to a copy would give a meaningless index.
    return Numerals[&door - Board::Doors.data()];
}

// The sine is rounded to whole texels, so a swaying thing rests at −1, 0 or 1: at 0.7 s it stands
// at 1, at 1.4 s at 0 and at 2.1 s at −1. With reduced motion it stays at 0.
int TranscendVoid::SwayAt(double now) {
    constexpr double Period = 2.8;
    return UiMotion::Reduced() ? 0 : RoundToInt(std::sin(now * 2 * double(Pi) / Period));
}

// --- What is lit ---

double TranscendVoid::Since(std::string_view id) const {
    const auto found = boughtAt.find(id);
    return found == boughtAt.end() ? LongAgo : now - found->second;
}

// The new segments form a range that ends at NewSegment. With NewSegmentFrom 2 and NewSegment 4
// these are 2, 3 and 4; with NewSegmentFrom 0 only 4 is new. A NewSegment of 0 matches nothing.
bool TranscendVoid::IsNew(const TrunkDef& node) const {
    return node.N > 0 && node.N <= NewSegment && node.N >= (NewSegmentFrom > 0 ? NewSegmentFrom : NewSegment);
}

// A node that the running rise lights takes its age from the rise, not from boughtAt. Before the
// rise reaches it the age is negative, which DrawPop ignores.
double TranscendVoid::SinceLit(const TrunkDef& node) const { return rise.Started() && rise.Lights(node) ? now - rise.LightsAt(node) : Since(node.Id); }

// The screen lags behind the rules: what this transcend lit waits for its moment.
bool TranscendVoid::ShownLit(const TrunkDef& node) const {
    // The order matters: waiting segments and the nodes of the rise are answered here first, as
    // the rules may already count them as lit. Only the rest is left to System.
    if (IsNew(node) && NewWait()) return false;
    if (rise.Lights(node)) return rise.Started() && now >= rise.LightsAt(node);
    return System::TrunkIsLit(node);
}

// Goes by what is shown, not by the rules, so the mark for the next depth moves up together with
// the rise.
const TranscendBoard::TrunkDef* TranscendVoid::FirstUnlitDepth() const {
    for (const TrunkDef& node : Board::Trunk)
        if (node.Depth > 0 && !ShownLit(node)) return &node;
    return nullptr;
}

TranscendVoid::NodeLook TranscendVoid::LookOf(const TrunkDef& node) const {
    if (ShownLit(node)) return NodeLook::Lit;
    // A new segment that isn't shown lit yet is drawn as the next one, although TrunkLit() may
    // already have counted it.
    if (node.N > 0 && IsNew(node)) return NodeLook::Next;
    // With 3 segments lit, segment 4 is next, but not while new ones still wait, or two stages of
    // the trunk would be marked at once. Depth nodes are compared by address, so the node must
    // come from Board::Trunk itself.
    const bool next = node.N > 0 ? node.N == System::TrunkLit() + 1 && !NewWait() : System::Gate() && &node == FirstUnlitDepth();
    if (next) return System::DoorBlocks(&node) ? NodeLook::Blocked : NodeLook::Next;
    return node.Depth > 0 && System::Gate() ? NodeLook::Open : NodeLook::Far;
}

// DrawTree calls this in every frame past its threshold, so nothing may happen unless segments
// wait. All of them get the same moment and flash together.
void TranscendVoid::LightNewSegments(double vt, bool sound) {
    if (!NewWait()) return;
    NewSegAt = vt;
    for (const TrunkDef& node : Board::Trunk)
        if (IsNew(node)) boughtAt[node.Id] = vt;
    TextsDirty = true;
    if (sound) Say("transcend_seg");
}

// The counters of WatchDepthRise start over with each new rise; a count left from the last one
// would swallow the sounds of the first nodes.
void TranscendVoid::SetDepthRise(int from, int to, int record, int recordFrom, double at) {
    rise.Set(from, to, record, recordFrom, at);
    risen = 0;
    riseRow.reset();
    TextsDirty = true;
}

void TranscendVoid::StartDepthRiseIfPending(double vt) {
    if (!rise.Waits()) return;
    rise.Start(vt);
    TextsDirty = true;
}

// Words follow the rise, and every node that it passes is heard.
void TranscendVoid::WatchDepthRise() {
    // The count and the label row are compared with those of the last frame. If a slow frame takes
    // the count from 2 to 4, there is one sound, not two. A changed row alone refreshes the texts
    // in silence.
    if (!rise.Started()) return;
    const auto row = rise.LabelRow(now);
    const int passed = rise.Passed(now);
    if (passed > risen) Say("transcend_seg");
    if (passed != risen || row != riseRow) TextsDirty = true;
    risen = passed;
    riseRow = row;
}

// --- Drawing ---

void TranscendVoid::DrawTree(double vt, float intro) {
    // Shares of the intro at which the new segments light up and the depth rise starts. Outside an
    // intro the value is negative, so neither is triggered from here.
    constexpr float SegmentsAt = 0.55f, RiseAt = 0.62f;
    // All drawing below measures ages against this one moment, so it has to be set first.
    now = vt;
    // On phones the tree has a plate of its own, which is cleared here. Resetting composed lets
    // ComposeWorld bring the new picture to the screen once.
    if (touch) {
        tree.Fill(Color32());
        composed = false;
        if (intro >= 0) PanIntro(intro);
    }
    // These come before any drawing, so that ShownLit already gives this frame's answer to the
    // lines and nodes.
    if (intro >= SegmentsAt) LightNewSegments(vt, true);
    if (intro >= RiseAt) StartDepthRiseIfPending(vt);
    WatchDepthRise();

    // Painted from back to front: lines lie under the boxes that they join. The windows overlap in
    // the same order, a trunk line growing from 0.22 and its node from 0.28, so a node appears as
    // its line arrives.
    if (Grown(intro, OriginRow, 0.12f, 0.22f) > 0) DrawOrigin();
    DrawTrunkLines(intro);
    DrawRecord();
    for (const BranchDef& branch : Board::Branches)
        if (Grown(intro, RowOf(branch), 0.36f, 0.46f) > 0) DrawBranchLine(branch);
    for (const TrunkDef& node : Board::Trunk)
        if (Grown(intro, RowOf(node.Id), 0.28f, 0.36f) > 0) node.Gate ? DrawGate() : DrawTrunkNode(node);
    for (const BranchDef& branch : Board::Branches)
        if (Grown(intro, RowOf(branch), 0.4f, 0.5f) > 0) DrawBranch(branch);
    if (Grown(intro, HomewardRow, 0.5f, 0.6f) > 0) DrawHomeward();

    if (alignAt >= 0 && now >= alignAt) {
        st.AlignGrid();
        alignAt = -1;
    }
    // On phones the plate isn't on the screen yet; there DrawTouchPanels flashes after composing.
    if (!touch) FlashAll();
}

void TranscendVoid::FlashAll() {
    if (flashAt >= 0 && now - flashAt < FlashSeconds) st.BigFlash();
}

void TranscendVoid::DrawTrunkLines(float intro) {
    // Each piece joins a row to the one before it, so the nodes must be listed from the bottom up.
    // The piece that leads from something lit to the first unlit node is solid in Mid; those
    // further up are dashed in Deep.
    int below = 337;
    bool belowLit = true;
    const auto line = [&](int row, bool lit) {
        const float part = Grown(intro, row, 0.22f, 0.3f);
        // Six texels stay free at either end for the nodes. From row 337 to row 300 the line runs
        // from 331 to 306, and at a part of 0.5 it has come to 318.5.
        const int from = below - 6, to = row + 6;
        if (part > 0) tree.Line(TexelPoint{TX, from}, {float(TX), Lerp(float(from), float(to), part)}, lit ? TT::Paper : belowLit ? TT::Mid : TT::Deep, !lit && !belowLit);
        // Carried on even if nothing was drawn, or the next piece would start too low.
        below = row;
        belowLit = lit;
    };
    for (const TrunkDef& node : Board::Trunk) line(RowOf(node.Id), ShownLit(node));
    line(HomewardRow, System::IsCleared("c4"));

    // For 0.4 s after gateAt a streak shoots up from row 174 and slows down towards row 24.
    constexpr double StreakSeconds = 0.4;
    if (gateAt < 0 || now - gateAt >= StreakSeconds) return;
    constexpr float GateTop = 174, Streak = 150;
    tree.Line({float(TX), GateTop}, {float(TX), GateTop - Streak * Ease::OutCubic(float((now - gateAt) / StreakSeconds))}, TT::Paper);
}

void TranscendVoid::DrawBranchLine(const BranchDef& branch) {
    const Vis seen = System::BranchVis(branch);
    const Color32 tone = seen == Vis::Owned ? TT::Paper : seen == Vis::Hidden ? TT::Deep : TT::Mid;
    const bool dashed = seen != Vis::Owned;
    const BranchDef* from = Board::BranchById(branch.Req);
    // A branch that stands above its requirement is joined by an upright line; all others are
    // reached sideways.
    if (branch.Up && from) return tree.Line(TexelPoint{ColumnOf(*from), RowOf(*from) - 6}, TexelPoint{ColumnOf(branch), RowOf(branch) + 6}, tone, dashed);
    const int way = branch.Col > 0 ? 1 : -1, row = RowOf(branch);
    // In the same row as its requirement the line starts at the edge of that box, otherwise beside
    // the trunk.
    const bool chained = from && RowOf(*from) == row;
    const int start = chained ? ColumnOf(*from) + way * (HalfOf(*from) + 1) : way > 0 ? TX + 16 : TX - 17;
    // The line stops one texel short of the box: for a branch to the right in column 200 with a
    // half of 6, the box starts at 194 and the line ends at 193.
    tree.Line(TexelPoint{start, row}, TexelPoint{ColumnOf(branch) - way * (HalfOf(branch) + 1), row}, tone, dashed);
}

void TranscendVoid::DrawTrunkNode(const TrunkDef& node) {
    const TexelRect box = PicOf(node);
    const int row = RowOf(node.Id);
    const double since = SinceLit(node);
    switch (LookOf(node)) {
        case NodeLook::Lit:
            // The dither fills the box within 0.22 s, half of it after 0.11 s. The outline is
            // drawn over it and is whole from the start.
            FillThrough(tree, box, float(since / FillSeconds));
            tree.Box(box, TT::Paper);
            break;
        case NodeLook::Next: tree.Box(box, TT::Paper); break;
        case NodeLook::Blocked:
            tree.Box(box, TT::Mid);
            for (int x : {TX - 25, TX + 17}) tree.Rect(x, row, 8, 1, TT::Mid);
            break;
        case NodeLook::Open: tree.Box(box, TT::Mid); break;
        case NodeLook::Far: tree.Box(box, TT::Deep, true); break;
    }
    DrawPop(TX, row, 8, since);
}

void TranscendVoid::DrawBranch(const BranchDef& branch) {
    const Vis seen = System::BranchVis(branch);
    const DoorDef* door = Board::DoorById(branch.Door);
    const bool canBuy = System::CanBuy(branch), over = Hovered(VoidKey::Branch, branch.Id), next = door && System::NextDoorId() == door->Id;
    const int half = HalfOf(branch), row = RowOf(branch), x = ColumnOf(branch) + (canBuy ? Sway() : 0);
    // The side is odd, so that the glyph has a true middle: a half of 6 gives 13 texels.
    const TexelRect box{x - half, row - half, 2 * half + 1, 2 * half + 1};
    // A branch that leads to a door shows the door's numeral instead of its own picture.
    const auto glyph = [&](Color32 tone) { tree.Glyph(door ? Numeral(*door) : std::span<const std::string_view>(Glyphs[int(branch.Picture)]), x, row, tone); };
    const double since = Since(branch.Id);

    if (seen == Vis::Owned) {
        constexpr double Seconds = 0.18;
        FillThrough(tree, box, float(since / Seconds));
        glyph(TT::Ink);
        tree.Corners(x, row, half, TT::Mid);
    } else if (seen == Vis::Hidden) {
        tree.Box(box, TT::Deep, true);
    } else {
        const Color32 tone = canBuy || over || next ? TT::Paper : TT::Mid;
        tree.Box(box, tone);
        if (door) tree.Box(box.Grown(-2), next ? TT::Paper : TT::Deep, !next);
        glyph(tone);
        if (over || next) tree.Corners(x, row, half, TT::Paper);
    }
    // The bar under the box shows how long the branch has been held: with a half of 6, 0.35 s of
    // 0.7 s give 6 of 12 texels. Clamp01 keeps it from growing past the box.
    if (hold.key == VoidKey{VoidKey::Branch, branch.Id})
        tree.Rect(box.x, box.Bottom() + 1, RoundToInt(Clamp01((now - hold.since) / BuySeconds) * 2 * half), 1, TT::Paper);
    DrawPop(x, row, half, since);
}

void TranscendVoid::DrawGate() {
    const Gate state = System::GateNow();
    const bool canBreak = System::CanBreakGate();
    const int row = RowOf("gate"), x = TX + (canBreak ? Sway() : 0), half = gateW / 2, top = row - GateH / 2;
    const double since = Since("gate");
    if (state == Gate::Owned) {
        constexpr double Seconds = 0.3;
        // The two halves slide 3 texels apart within 0.3 s. A gate with no recorded moment has the
        // age LongAgo and stands open at once.
        const int apart = RoundToInt(3 * Ease::OutCubic(Clamp01(float(since / Seconds))));
        tree.Rect(x - apart - half, top, half, GateH, TT::Paper);
        tree.Rect(x + apart, top, half, GateH, TT::Paper);
    } else {
        const Color32 tone = state == Gate::Hidden ? TT::Deep : canBreak ? TT::Paper : TT::Mid;
        tree.Box(x - half, top, gateW, GateH, tone, state == Gate::Hidden);
        for (int side : {x - half - 9, x + half + 1}) tree.Rect(side, row, 8, 1, tone);
    }
    if (hold.key.kind == VoidKey::Trunk) tree.Rect(x - half, row + 8, RoundToInt(Clamp01((now - hold.since) / GateSeconds) * gateW), 1, TT::Paper);
    DrawPop(x, row, 12, since);
}

void TranscendVoid::DrawHomeward() {
    const DoorDef& door = *Board::DoorById("c4");
    const DoorState state = StateOf(door);
    const bool over = hover.kind == VoidKey::Homeward || Hovered(VoidKey::Door, door.Id);
    TexelRect box = HomewardPic();
    // Sways only while the door is open and not yet cleared. The box is moved before anything is
    // drawn, so frame and numeral follow.
    box.x += state.open && !state.cleared ? Sway() : 0;
    tree.Rect(box, state.cleared ? TT::Paper : TT::Ink);
    tree.Box(box, state.open ? TT::Paper : over ? TT::Mid : TT::Deep, !state.open);
    tree.Box(box.Grown(-2), state.cleared ? TT::Ink : state.open ? TT::Paper : TT::Deep, !state.open);
    if (state.open) tree.Glyph(Numeral(door), box.x + box.width / 2, HomewardRow, state.cleared ? TT::Ink : TT::Paper);
}

void TranscendVoid::DrawRecord() {
    if (!System::Gate()) return;
    // While the rise runs, a line from its start row and a bar 39 texels wide follow its tip; 0.25
    // s after the end only the tick stays. Without a rise the tick marks the last depth, if there
    // is one.
    if (const auto tip = rise.At(now)) {
        constexpr double Stays = 0.25;
        if (tip->done && tip->seconds >= Stays) return RestTick(tip->row);
        tree.Rect(TX, tip->row, 1, rise.StartRow() - tip->row, TT::Paper);
        tree.Rect(TX - 19, tip->row, 39, 1, TT::Paper);
    } else if (!rise.On() && System::LastDepth() > 0) {
        RestTick(DepthRise::RowOf(System::LastDepth()));
    }
}

void TranscendVoid::RestTick(int row) {
    // The outer 3 texels at either end of the bar that DrawRecord moves up, so the bar seems to
    // shrink to its ends.
    for (int x : {TX - 19, TX + 17}) tree.Rect(x, row, 3, 1, TT::Mid);
}

// What was just lit turns over for a moment and sends out a ring.
void TranscendVoid::DrawPop(int x, int y, int half, double since) {
    // Must follow the drawing of its node, since the flash reads back what is there.
    constexpr double StepSeconds = 0.06;
    if (since < 0 || since >= 0.5) return;
    if (since < FlashSeconds && TranscendStage::Flash()) {
        const int reach = half + 6;
        for (int py = y - reach; py <= y + reach; ++py)
            for (int px = x - reach; px <= x + reach; ++px) {
                // Empty texels and Ink turn to Paper, everything else to Ink. The square reaches 6
                // texels past the node.
                const Color32 there = tree.Get(px, py);
                tree.Plot(px, py, there.a == 0 || there == TT::Ink ? TT::Paper : TT::Ink);
            }
    }
    // The ring grows in steps, not smoothly: after 0.13 s it is at step 2, with a radius of half +
    // 9 in Mid. After step 3, from about 0.24 s on, it is gone.
    const int step = FloorToInt(since / StepSeconds);
    if (step <= 3) tree.Ring(x, y, half + 3 * step + 3, step < 2 ? TT::Paper : TT::Mid);
}

// --- The origin ---

// How far it has opened into a pill.
float TranscendVoid::PillK() const {
    constexpr double Seconds = 0.3;
    if (PillOpenAt < 0) return 0;
    const float open = Ease::OutCubic(Clamp01(float((now - PillOpenAt) / Seconds)));
    // The smaller of opening and closing counts, so a pill that is let go early shrinks from where
    // it is instead of jumping open first.
    return PillShut > 0 ? std::min(open, 1 - Ease::InCubic(Clamp01(PillShut))) : open;
}

TranscendVoid::Pill TranscendVoid::PillOf(float k) const {
    const auto up = [](float v) { return FloorToInt(v + 0.5f); };
    // Up to 0.35 the mark swells from radius 6 to 8 and its arms shrink from 3 to 0; only then
    // does it stretch sideways. At 0.35 the pill is still a plain circle {8, 0, 0}, at 1 it is {8,
    // PillHalf(), 0}.
    const float swell = Ease::Seg(k, 0, 0.35f), stretch = Ease::Seg(k, 0.35f, 1);
    return {up(6 + 2 * swell), up(Ease::OutCubic(stretch) * float(PillHalf())), up((1 - swell) * 3)};
}

// After the first transcend, once something was bought: there is a table to go back to.
bool TranscendVoid::OriginCalls() const {
    if (System::Count() != 1 || System::State.owned.empty()) return false;
    // Levels are summed over the whole shop, so one item at level 2 counts as much as two at level
    // 1.
    int levels = 0;
    for (const IdLevelEntry& item : System::State.shop) levels += item.level;
    return levels > 1;
}

// Stands still while it is held, so it doesn't move under the finger.
int TranscendVoid::PillSway() const { return OriginCalls() && !OutHolding ? Sway() : 0; }

void TranscendVoid::DrawOrigin() {
    const float k = PillK();
    const int x = TX + PillSway(), y = OriginRow;
    const bool calls = OriginCalls();
    if (k <= 0) {
        tree.RegMark(x, y, 6, OutHolding || calls ? TT::Paper : TT::Mid);
        tree.Dot({x, y}, TT::Paper);
        if (calls && !OutHolding) tree.Ring(x, y, 12, TT::Paper);
        return;
    }
    const Pill pill = PillOf(k);
    const int r = pill.radius, half = pill.half, end = half + r;
    const Color32 tone = k > 0.2f ? TT::Paper : TT::Mid;
    // The filling runs from the left tip over the full width: with an end of 40 and a PillFill of
    // 0.25 the first 20 of 80 texels are Deep.
    const int filled = x - end + FloorToInt(float(2 * end) * Clamp01(PillFill) + 0.5f);
    for (int row = 1 - r; row < r; ++row) {
        // Half the width of this row inside the round ends, less one texel for the outline. With a
        // radius of 8 the middle row reaches 7 past the straight part, and row 7 reaches 3.
        const int reach = half + FloorToInt(std::sqrt(float((r + row) * (r - row))) + 0.5f) - 1;
        for (int px = x - reach; px <= x + reach; ++px) tree.Plot(px, y + row, px < filled ? TT::Deep : TT::Ink);
    }
    tree.HalfRing(x - half, y, r, tone, -1);
    tree.HalfRing(x + half, y, r, tone, 1);
    for (int edge : {y - r, y + r}) tree.Rect(x - half, edge, 2 * half + 1, 1, tone);
    for (int arm : {x - end - pill.arm, x + end + 1}) tree.Rect(arm, y, pill.arm, 1, tone);
    tree.Rect(x, y + r + 1, 1, pill.arm, tone);
    if (k < 0.5f && half == 0) tree.Dot({x, y}, TT::Paper);
}

bool TranscendVoid::OnOrigin(Vec2 world) const {
    const Vec2 off{std::abs(world.x - float(TX)), std::abs(world.y - float(OriginRow))};
    const float k = PillK();
    // The closed mark is touched within a diamond: 5 across and 8 down hits, 7 and 7 doesn't. Once
    // open, the box around the pill counts, corners included.
    if (k <= 0) return off.x + off.y < 14;
    const Pill pill = PillOf(k);
    return off.y <= float(pill.radius) && off.x <= float(pill.half + pill.radius);
}

} // namespace Marrowvane
