// The way into the void: the tree turns into a drawing, shows the field behind it, breaks apart and folds into a point, from
// which the void grows.

#include "engine/core/Ease.h"
#include "progression/TranscendSystem.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {
namespace {

// Shifts in texels, one for each region number in the world's Reg, when the planes are fully
// apart. RenderExplode scales up to them and BuildDebris adds them whole, so both have to use the
// same table.
constexpr StagePasses::Shifts Planes{{{-4, 6}, {3, 9}, {-2, 12}, {5, 15}, {-12, 4}, {12, 8}, {0, -4}}};

// 3725 seconds read 1:02:05; hours aren't padded, and a negative time counts as zero.
std::string HoursMinutesSeconds(double seconds) {
    const std::int64_t s = ToLong(std::max(0.0, seconds));
    return fmt::format("{}:{:02}:{:02}", s / 3600, s % 3600 / 60, s % 60);
}

// What floats slowly through the void.
constexpr int AshCount = 34;
struct Mote {
    float x, y, speed;
    int length;
};
const std::array<Mote, AshCount>& Ash() {
    static const std::array<Mote, AshCount> ash = [] {
        std::array<Mote, AshCount> made{};
        for (int i = 0; i < AshCount; ++i)
            made[std::size_t(i)] = {TT::H2(i, 1), TT::H2(i, 2), TT::H2(i, 3) * 6 + 2.5f, TT::H2(i, 4) > 0.75f ? 2 : 1};
        return made;
    }();
    return ash;
}

} // namespace

TranscendStage::Beats TranscendStage::Beats::Make() {
    constexpr float lengths[BeatCount] = {Hold, 0.12f, 0.9f, 1, 1.1f, 0.5f, 2.4f};
    Beats beats{};
    float at = 0;
    for (std::size_t i = 0; i < BeatCount; ++i) {
        // Each beat starts where the one before ended: the second at Hold, the third at Hold +
        // 0.12, the fourth at Hold + 1.02. RenderIn relies on there being no gaps.
        beats.begins[i] = at;
        beats.ends[i] = at += lengths[i];
    }
    return beats;
}

void TranscendStage::RenderHold(float k) {
    if (tree) StagePasses::Hold(*tb, *tree, centre, Clamp01(k), float(tb->StepsToCorner(centre)));
}

// Picks the picture by the first beat that hasn't begun yet, so the tests must stay in the order
// of time. Debris ages from the start of bFold in the later beats too, which lets the pieces fly
// on without a jump. The ring comes last, on top.
void TranscendStage::RenderIn(float t, double vt) {
    if (!tree) return;
    if (t < beats.begins[bSee]) StagePasses::Blueprint(*tb, *tree, Flash() && t - beats.begins[bOk] < 0.07f);
    else if (t < beats.begins[bExplode]) RenderSee(t);
    else if (t < beats.begins[bFold]) RenderExplode(t);
    else if (t < beats.begins[bVoid]) RenderFold(t);
    else if (t < beats.begins[bOrigin]) {
        tb->Fill(TT::Ink);
        DrawDebris(t - beats.begins[bFold]);
        tb->Dot(centre, TT::Paper);
    } else {
        const float intro = Ease::Seg(t, beats.begins[bOrigin], beats.ends[bOrigin]);
        DrawVoidBack(vt, Ease::Seg(intro, 0.15f, 0.45f), t - beats.begins[bFold]);
        DrawIntroLine(intro);
        if (theVoid) theVoid->DrawTree(vt, intro);
    }
    if (t >= beats.begins[bSee] && t < beats.begins[bOrigin]) DrawCursorRing(t);
}

void TranscendStage::RenderSee(float t) {
    StagePasses::See(*tb, *tree, world, centre, Ease::InOutCubic(Ease::Seg(t, beats.begins[bSee], beats.ends[bSee])) * float(tb->StepsToCorner(centre) + 8));
}

void TranscendStage::RenderExplode(float t) {
    // The planes wait for the first fifth of the beat. Halfway apart, {-4, 6} becomes {-2, 3}. The
    // tree is drawn after the field, the number and the cross-hair, and so lies over them.
    const float beat = Ease::Seg(t, beats.begins[bExplode], beats.ends[bExplode]), apart = Ease::InOutCubic(Ease::Seg(beat, 0.2f, 1));
    tb->Fill(TT::Ink);
    StagePasses::Shifts shifts;
    for (std::size_t i = 0; i < shifts.size(); ++i) shifts[i] = TexelPoint::Nearest(Vec2(Planes[i]) * apart);
    if (world) StagePasses::ExplodeWorld(*tb, *world, shifts, Ease::Seg(beat, 0.1f, 0.6f));
    DrawCycleNumber(Ease::Seg(beat, 0.08f, 0.25f), beat);

    // A cross-hair grows from the point to the edges.
    const float grown = Ease::OutCubic(Ease::Seg(beat, 0, 0.3f));
    const Vec2 p = centre, size{float(GW()), float(GH())};
    tb->Line({p.x - grown * p.x, p.y}, {p.x + grown * (size.x - p.x), p.y}, TT::Paper, true);
    tb->Line({p.x, p.y - grown * p.y}, {p.x, p.y + grown * (size.y - p.y)}, TT::Paper, true);

    StagePasses::ExplodeTree(*tb, *tree, RoundToInt(18 * apart), RoundToInt(8 * apart));
    tb->RegMark(centre.x, centre.y, 4, TT::Paper);
}

// How long the cycle was, counting up. It stands beside the point, where the finished number has room.
void TranscendStage::DrawCycleNumber(float f, float beat) {
    constexpr int Scale = 11, Reach = 236;
    // Measured on the finished number, so the start stays put while it counts. With the point in
    // the left half, the finished number ends 236 texels right of it; otherwise the number starts
    // 236 left of it.
    const int width = TexelBuffer::BigTextWidth(HoursMinutesSeconds(cycleSeconds), Scale);
    const int x = centre.x < GW() / 2 ? centre.x - width + Reach : centre.x - Reach;
    tb->BigText(HoursMinutesSeconds(cycleSeconds * double(Ease::OutQuad(Ease::Seg(beat, 0.15f, 0.6f)))), x,
                Clamp(centre.y - 38, 4, GH() - 81), Scale, TT::Mid, f);
}

void TranscendStage::RenderFold(float t) {
    // Done once: the last moment of the explosion is painted into the buffer and gathered from
    // there, before the Fill below wipes it. The mask names the blocks that DrawDebris shows as
    // pieces, so BuildDebris must have run.
    if (!foldReady) {
        RenderExplode(beats.ends[bExplode] - 0.0001f);
        Snapshot(centre, true);
        foldReady = true;
    }
    tb->Fill(TT::Ink);
    DrawDebris(t - beats.begins[bFold]);
    DrawFold(centre, t, beats.begins[bFold], beats.ends[bFold]);
}

void TranscendStage::Snapshot(TexelPoint target, bool skipDebris) {
    // An empty span leaves nothing out. The fold here and the closing in RenderOut share
    // foldPoints, so each takes its snapshot right before its first DrawFold.
    StagePasses::Gather(*tb, target, skipDebris ? std::span<const std::uint8_t>(debrisMask) : std::span<const std::uint8_t>(), foldPoints);
}

void TranscendStage::DrawFold(TexelPoint target, float t, float start, float end) { StagePasses::Fold(*tb, foldPoints, target, t, start, end - start); }

// A ring around the point, which shrinks into it.
void TranscendStage::DrawCursorRing(float t) {
    // Stays 0 for the first half of the way from bFold to bOrigin. The cube keeps the ring wide at
    // first: 18 texels, still 16 at s = 0.5, then 1, where a dot takes over.
    const float s = Ease::Seg(Ease::Seg(t, beats.begins[bFold], beats.begins[bOrigin]), 0.5f, 1);
    const int r = RoundToInt(18 - 17 * s * s * s);
    if (r > 1) tb->DashedRing(centre.x, centre.y, r, TT::Paper, r < 4 ? 0 : std::max(2 * r, 8));
    else tb->Plot(centre.x, centre.y, TT::Paper);
}

void TranscendStage::DrawTravel(TexelPoint from, TexelPoint to, float u) {
    // Runs to 2, one for each leg: up to 1 the head goes sideways to {end.x, start.y}, then up or
    // down to the end.
    const float way = 2 * Ease::InOutCubic(u);
    const Vec2 start = from, end = to, head = StagePasses::AlongL(start, end, way, true);
    tb->Line(start, {head.x, start.y}, TT::Deep);
    if (way > 1) tb->Line({end.x, start.y}, head, TT::Deep);
    tb->Dot(TexelPoint::Nearest(head), TT::Paper);
}

void TranscendStage::DrawIntroLine(float u) {
    if (u < 0.2f) DrawTravel(introFrom.value_or(centre), origin, u / 0.2f);
}

float TranscendStage::SkipToOrigin(float t, float duration) {
    // Read before the beat is changed. Halfway through, with a duration of 1, the beat becomes t -
    // 0.5 to t + 0.5, so progress stays at 0.5; one that hasn't begun runs from t to t + 1.
    const float done = t >= beats.begins[bOrigin] ? Ease::Seg(t, beats.begins[bOrigin], beats.ends[bOrigin]) : 0;
    for (std::size_t i = 0; i < bOrigin; ++i) {
        // Earlier beats are cut off at t, so that RenderIn passes them by and goes straight to
        // bOrigin.
        beats.begins[i] = std::min(beats.begins[i], t);
        beats.ends[i] = std::min(beats.ends[i], t);
    }
    beats.ends[bOrigin] = t + (1 - done) * duration;
    beats.begins[bOrigin] = std::min(beats.ends[bOrigin] - duration, t);
    return done;
}

// --- Debris ---

void TranscendStage::BuildDebris() {
    constexpr int Block = StagePasses::Block, FullEnough = 40, MostPieces = 12;
    debris.clear();
    std::fill(debrisMask.begin(), debrisMask.end(), std::uint8_t(0));
    if (!world) return;

    // Blocks with much line in them, far from the point.
    struct Candidate { float key; int bx, by; };
    std::vector<Candidate> candidates;
    const auto eachLineTexel = [&](int bx, int by, const auto& visit) {
        for (int y = by * Block; y < (by + 1) * Block; ++y)
            for (int x = bx * Block; x < (bx + 1) * Block; ++x)
                if (const auto at = std::size_t(x + y * GW()); world->Mask[at]) visit(x, y, world->Reg[at]);
    };
    const auto centreOf = [](int bx, int by) { return TexelPoint{bx * Block + Block / 2, by * Block + Block / 2}; };
    for (int by = 0; by < GH() / Block; ++by)
        for (int bx = 0; bx < GW() / Block; ++bx) {
            int lines = 0;
            eachLineTexel(bx, by, [&](int, int, int) { ++lines; });
            if (lines > FullEnough && float(Steps(centreOf(bx, by), centre)) > 0.3f * float(tb->StepsToCorner(centre))) {
                // The hashed key mixes the blocks, so the 12 kept aren't simply those of the upper
                // rows, and the same field gives the same pieces.
                candidates.push_back({TT::H2(bx + 17, by + 5), bx, by});
            }
        }
    std::stable_sort(candidates.begin(), candidates.end(), [](const Candidate& a, const Candidate& b) { return a.key < b.key; });
    if (candidates.size() > MostPieces) candidates.resize(MostPieces);

    for (const auto& [key, bx, by] : candidates) {
        const Vec2 away = Vec2(centreOf(bx, by)) - Vec2(centre);
        Debris piece{away / std::max(1.f, away.Length()), TT::H2(bx, by) * 8 + 6, {}, {}};
        eachLineTexel(bx, by, [&](int x, int y, int region) {
            // Starts with the whole shift of its region, where the explosion leaves the lines.
            piece.texels.push_back({x + Planes[std::size_t(region)].x, y + Planes[std::size_t(region)].y});
        });
        debris.push_back(std::move(piece));
        debrisMask[std::size_t(by * (GW() / Block) + bx)] = 1;
    }
}

// Fast at first, then it drifts on.
void TranscendStage::DrawDebris(float age) {
    constexpr float Fast = 1.1f;
    if (age < 0) return;
    for (const Debris& piece : debris) {
        // At a speed of 10, an age of 2 gives 0.9 * 0.25 + 1.1 * 10 * 0.6 = 6.825 texels; after
        // 1.1 s all pieces drift equally fast.
        const float travelled = std::max(0.f, age - Fast) * 0.25f + std::min(age, Fast) * piece.speed * 0.6f;
        const TexelPoint flown = TexelPoint::Nearest(piece.way * travelled);
        for (TexelPoint texel : piece.texels)
            tb->Plot(texel.x + flown.x + piece.shift.x, texel.y + flown.y + piece.shift.y, age < 0.6f ? TT::Mid : TT::Deep);
    }
}

// --- The void itself ---

// A broken grid that creeps once the gate is open, what is left of the field, and ash.
void TranscendStage::DrawVoidBack(double vt, float k, float debrisAge) {
    tb->Fill(TT::Ink);
    if (k > 0) {
        // Each plate has a fixed threshold, so as k grows they switch on in a scattered order and
        // don't flicker.
        for (int i = 0; i < int(plates.size()); ++i) plates[std::size_t(i)].on = TT::H2(i, 77) <= 1.2f * k;
        StagePasses::Grid(*tb, plates, TranscendSystem::Gate() ? int(Repeat(std::floor(vt), 24.0)) : 0);
    }
    // Drawn even with k at 0, so the pieces don't vanish before the grid appears.
    DrawDebris(debrisAge);
    if (k <= 0) return;
    const float width = float(GW()), height = float(GH());
    for (const Mote& mote : Ash()) {
        const float home = mote.x * width;
        // Sways 2 texels to either side, in a phase taken from its home, while it rises with vt
        // and comes in again below.
        const int x = ToInt(double(home) + 2 * std::sin(vt * 0.25 + double(home))),
            y = ToInt(Repeat(double(mote.y * height) - double(mote.speed) * vt, double(height)));
        for (int i = 0; i < mote.length; ++i) tb->Plot(x, y + i, TT::Mid);
    }
}

void TranscendStage::BigFlash() {
    if (Flash()) StagePasses::SwapInkAndPaper(*tb);
}

} // namespace Marrowvane
