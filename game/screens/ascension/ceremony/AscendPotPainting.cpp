// What the pot's jam and fire look like at one moment of the ceremony.

#include "engine/core/Ease.h"
#include "ascension/ceremony/AscendPotView.h"
#include "kit/Mulberry.h"
#include "kit/TexelArt.h"
#include "platform/GameSettings.h"

namespace Marrowvane {

namespace {

// Bubbles and steam were drawn for a pot whose jam spans these columns.
constexpr int ReferenceLeft = 3, ReferenceRight = 33;

// How far the whirlpool has turned: ever faster while it sucks, and slower afterwards.
float SpinAt(float sucking) {
    // Past SuckSeconds the clock `s` runs on at 0.4 of its pace, so the angle slows without a
    // jump. In turns it is 0.25 s + 0.35 s², which is 0.6 at s = 1 and 1.9 at s = 2.
    const float s = std::min(sucking, AscendTimes::SuckSeconds) + 0.4f * std::max(0.f, sucking - AscendTimes::SuckSeconds);
    return (0.25f * s + 0.35f * s * s) * 2 * Pi;
}

} // namespace

// Takes a reference column to the same share of this pot's jam: with jam from 5 to 25, column 18
// gives 5 + 15 / 30 * 20 = 15.
int AscendPotView::JamColumn(int reference) const {
    return pot.jamLeft + RoundToInt(float(reference - ReferenceLeft) / float(ReferenceRight - ReferenceLeft) * float(pot.jamRight - pot.jamLeft));
}

// From the back to the front, into one picture: each layer on the screen would cost as much as all of them together.
void AscendPotView::Paint(const AscendPose& pose, float t) {
    // It falls from 1 to 0 in the half second after Suck, and scales both the bubbles' counts and
    // the steam's alpha.
    const float boiling = 1 - Clamp01(2 * (t - AscendTimes::Suck));  // the whirlpool swallows every bubble
    // At heat 1.9 the flames turn hot and are 1 texel taller; from 2.5 on they are 2 taller.
    const PotFire flames{.hot = pose.heat >= 1.9f, .beat = FloorToInt(firePhase), .taller = RoundToInt(2 * Ease::Seg(pose.heat, 1.3f, 2.5f))};
    whole.Clear();
    flames.Behind(whole, backFlames, pot.bottomRow);
    PaintArt();
    PaintJam(t);
    flames.InFront(whole, frontFlames, pot.bottomRow);
    PaintBubbles(pose.heat, t, boiling);
    PaintSteam(pose.heat, t, boiling);
    whole.Upload();
}

void AscendPotView::PaintArt() {
    const TexelImage* art = TexelImage::Of(pot.picture);
    if (!art) return;
    for (int y = 0; y < art->H; ++y)
        for (int x = 0; x < art->W; ++x) whole.PutOver(x, y, art->At(x, y));
}

// The jam goes into its own layer first, because JamPicture hands that texture out, and is then
// copied over the pot.
void AscendPotView::PaintJam(float t) {
    jam.Clear();
    PaintWhirl(t - AscendTimes::Suck);
    if (t >= AscendTimes::Swell && t < AscendTimes::Burst) PaintDome(Ease::InCubic(Ease::Seg(t, AscendTimes::Swell, AscendTimes::Burst)), t);
    jam.Upload();
    const std::vector<Color32>& above = jam.texels.Px;
    // One index serves both layers, so they must have the same size, as Build gives them. A
    // painted texel replaces what is below it and is not blended.
    for (std::size_t i = 0; i < above.size(); ++i)
        if (above[i].a) whole.texels.Px[i] = above[i];
}

// Two dark arms that wind into the eye.
void AscendPotView::PaintWhirl(float sucking) {
    if (sucking <= 0) return;
    // `arms` is the height a texel must exceed to be dark. It starts at 1, which a sine can't
    // exceed, and drops to 0.55 in 0.6 seconds, so the arms grow out of nothing.
    const float spin = SpinAt(sucking), eye = 0.12f + 0.2f * Clamp01(sucking / AscendTimes::SuckSeconds), arms = 1 - 0.45f * Clamp01(sucking / 0.6f);
    for (const AscendPot::Cell& at : pot.jam) {
        // From the texel's centre, in half axes of the surface, so that a distance of 1 is the
        // ellipse's edge.
        const float u = (float(at.x) + 0.5f - pot.surface.x) / pot.surfaceHalf.x, v = (float(at.y) + 0.5f - pot.surface.y) / pot.surfaceHalf.y;
        // Twice the angle makes two arms, so they turn by half of `spin`. The logarithm winds them
        // ever tighter towards the middle, and 0.06 keeps it finite there.
        const float distance = std::sqrt(u * u + v * v), height = std::sin(2 * std::atan2(v, u) + 3.2f * std::log(distance + 0.06f) - spin);
        if (distance < eye) jam.Put(at.x, at.y, AscendJam::Core);
        else if (height > arms) jam.Put(at.x, at.y, distance < 0.5f ? AscendJam::Dark : AscendJam::Streak);
        else if (distance > 0.45f && height < -0.1f - arms) jam.Put(at.x, at.y, AscendJam::Light);
        else if (sucking >= 0.4f) jam.Put(at.x, at.y, AscendJam::Base);
    }
}

// It swells over the rim before it bursts.
void AscendPotView::PaintDome(float strength, float t) {
    constexpr float highest = 5;
    if (strength <= 0) return;
    for (int x = 0; x < int(pot.jamTop.size()); ++x) {
        const int top = pot.jamTop[std::size_t(x)];
        if (top < 0) continue;
        const float u = (float(x) + 0.5f - pot.surface.x) / pot.surfaceHalf.x;
        // The strength is eased in, so the trembling starts late, and it follows the player's
        // shake setting.
        const float wobble = strength > 0.5f ? 0.5f * std::sin(40 * t + float(x)) * GameSettings::ShakeMultiplier() : 0;
        // An arch over the surface: at full strength 5 rows in the middle and 5 * 0.8 = 4 at u =
        // 0.6. Columns beyond the ellipse count as its edge, which keeps the root real.
        const int rows = RoundToInt(highest * strength * std::sqrt(std::max(0.f, 1 - u * u)) + wobble);
        for (int i = 1; i <= rows; ++i) jam.Put(x, top - i, i == rows ? AscendJam::Light : i == rows - 1 ? AscendJam::Base : AscendJam::Streak);
    }
}

void AscendPotView::PaintBubbles(float heat, float t, float boiling) {
    // The seed changes only when 6 * t * heat passes a whole number, so at heat 1 a set of bubbles
    // stays for a sixth of a second.
    Mulberry chance(std::uint32_t(FloorToInt(6 * t * heat) + 11));
    const auto column = [&](Mulberry& from, int left, int right) { return JamColumn(left) + int(from.Next() * float(JamColumn(right) - JamColumn(left))); };
    for (int i = 0, count = RoundToInt(boiling * heat * 1.5f); i < count; ++i) {
        const int x = column(chance, 6, 31), y = pot.jamTopRow + 4 + int(chance.Next() * 3), size = chance.Next() < 0.4f ? 2 : 1;
        for (int dy = 0; dy < size; ++dy)
            for (int dx = 0; dx < size; ++dx) whole.Put(x + dx, y + dy, AscendJam::Light);
        whole.Put(x, y, AscendJam::Shine);
    }
    // Drops jump up, each from another place every time.
    for (int i = 0, count = RoundToInt(boiling * (heat - 1) * 3); i < count; ++i) {
        // 2.4 jumps a second, with the drops 0.37 of a jump apart.
        const float turns = 2.4f * t + 0.37f * float(i), phase = turns - std::floor(turns);
        // Seeded by the drop and the number of its jump, so place, height and ink hold until it
        // lands.
        Mulberry jump(std::uint32_t(31 * i + FloorToInt(turns)));
        // Phase * (1 - phase) is at most 1/4, hence the 4: a height of 12 lifts the drop by 3
        // texels.
        const int x = column(jump, 8, 29), height = (int(jump.Next() * 3) + 3) * 4;
        const Color32 ink = jump.Next() < 0.5f ? AscendJam::Base : AscendJam::Light;
        whole.Put(x, pot.jamTopRow + 4 - RoundToInt(phase * (1 - phase) * float(height)), ink);
    }
}

void AscendPotView::PaintSteam(float heat, float t, float boiling) {
    constexpr Color32 steam{0xFF, 0xF8, 0xF0};
    for (int i = 0, count = RoundToInt(heat); i < count; ++i) {
        // Each puff has its own pace, 0.7 rises a second for the first and 0.85 for the second,
        // and begins again at the jam after each rise.
        const float rise = std::fmod(0.37f * float(i) + (0.15f * float(i) + 0.7f) * t, 1.f);
        const int alpha = RoundToInt(boiling * (1 - rise) * 255 * 0.7f);
        const int x = JamColumn(5 * i + 12) + RoundToInt(1.5f * std::sin(2 * t + float(i))), y = pot.jamTopRow + 2 - int(12 * rise);
        if (alpha == 0) continue;
        for (int dy = 0; dy < 2; ++dy)
            for (int dx = 0; dx < 2; ++dx) whole.PutOver(x + dx, y + dy, steam.WithAlpha(alpha));
    }
}

} // namespace Marrowvane
