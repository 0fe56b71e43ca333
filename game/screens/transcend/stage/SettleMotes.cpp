/*
 * Moves carriers of dust in texels, with y growing downwards, and draws them with a short trail.
 * The caller steps them with Scatter, which lets them drift before launch, or with Fly, which
 * leaves them in place until then; both go on to FollowWay, which sets done at the goal. A done
 * mote stays in the list, skipped by the steps and by Draw, until Clear.
 */
#include "transcend/stage/SettleMotes.h"

#include "transcend/void/VoidGlyphs.h"

namespace Marrowvane {
namespace {

constexpr std::string_view Small[] = {".#.", "###", ".#."};

} // namespace

// True for an empty list too.
bool SettleMotes::AllArrived() const {
    return std::all_of(motes.begin(), motes.end(), [](const Mote& mote) { return mote.done; });
}

void SettleMotes::Age(Mote& mote, float dt) {
    constexpr float TrailStep = 0.035f;
    mote.sampled += dt;
    // Runs before the move, so the trail gets the place of the step before.
    if (mote.sampled > TrailStep) {
        mote.trail[1] = std::exchange(mote.trail[0], mote.at);
        mote.trailLength = std::min(2, mote.trailLength + 1);
        mote.sampled = 0;
    }
    mote.age += dt;
}

void SettleMotes::FollowWay(Mote& mote, Vec2 goal) {
    const float r = std::min(1.f, (mote.age - mote.launch) / mote.flight);
    mote.at = Bezier(mote.from, mote.bend, goal, SmoothStep(0, 1, r));
    mote.done = r >= 1;
}

double SettleMotes::Scatter(float dt, TexelPoint target) {
    constexpr float Gravity = 40, Height = 53;
    // Damping leaves 2% of the speed after a second, however the second is cut into frames.
    const float damping = std::pow(0.02f, dt);
    const Vec2 goal = target;
    double arrived = 0;
    for (Mote& mote : motes) {
        if (mote.done) continue;
        Age(mote, dt);
        if (mote.age < mote.launch) {
            mote.speed = mote.speed * damping + Vec2{0, Gravity * dt};
            mote.from = mote.at += mote.speed * dt;
            // Start and bend follow the drift until launch, so the curve begins where the mote
            // then is. The sideways part hangs on launch alone and so doesn't jitter.
            mote.bend = {(mote.at.x + goal.x) / 2 + (TT::H2(int(mote.launch * 100), 7) - 0.5f) * 20, std::min(mote.at.y, goal.y) - Height};
            continue;
        }
        FollowWay(mote, goal);
        if (mote.done) arrived += mote.value;
    }
    return arrived;
}

void SettleMotes::Fly(float dt, TexelPoint goal) {
    for (Mote& mote : motes) {
        if (mote.done) continue;
        Age(mote, dt);
        // Nothing here sets from and bend, so a mote for Fly must be added with them.
        if (mote.age >= mote.launch) FollowWay(mote, goal);
    }
}

void SettleMotes::Draw(TexelBuffer& to, bool onlyLaunched) const {
    const auto glyph = [&](std::span<const std::string_view> rows, Vec2 at, Color32 c, int dx = 0, int dy = 0) {
        to.Glyph(rows, RoundToInt(at.x) + dx, RoundToInt(at.y) + dy, c);
    };
    for (const Mote& mote : motes) {
        const bool launched = mote.age >= mote.launch;
        if (mote.done || (onlyLaunched && !launched)) continue;
        if (mote.spark) {
            glyph(Small, mote.at, launched ? TT::Paper : TT::Mid);
            continue;
        }
        if (mote.trailLength > 1) glyph(Small, mote.trail[1], TT::Deep);
        if (mote.trailLength > 0) glyph(Small, mote.trail[0], TT::Mid);
        for (int dy = -1; dy <= 1; ++dy)
            for (int dx = -1; dx <= 1; ++dx)
                if (dx || dy) glyph(VoidGlyphs::Dust, mote.at, TT::Ink, dx, dy);
        glyph(VoidGlyphs::Dust, mote.at, TT::Paper);
    }
}

} // namespace Marrowvane
