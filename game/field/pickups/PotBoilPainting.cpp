// One picture of the boiling pot, thirty times a second. Later strokes cover earlier ones.

#include "kit/UiMotion.h"
#include "pickups/PotBoilFx.h"
#include "platform/GameSettings.h"

#include <string_view>

namespace Marrowvane {

namespace {

// The first colour equals the key of plain jam in the art, so painted texels blend with the still
// picture.
constexpr Color32 Jam{218, 102, 102}, JamShade{154, 69, 73}, JamLight{229, 141, 138}, JamBright{245, 214, 211}, JamDeep{119, 56, 56};
constexpr Color32 SteamLight{243, 234, 238}, SteamDark{205, 191, 199}, SparkHot{255, 246, 220}, SparkWarm{255, 214, 120}, LampOn{196, 240, 120};

// How the dark patches drift, how the gleam wanders, how steam sways, and which way a swirl curls.
constexpr int Churn[] = {0, 1, 0, -1}, Gleam[] = {0, 1, 2, 1}, SmallGleam[] = {0, 0, 1, 1}, Sway[] = {0, 1, 1, 0, -1, 0};
// Offsets in x and y for the texels of a swirl, taken in turn from its seed onwards.
constexpr int Curl[][2] = {{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {1, -1}, {2, 0}};

Color32 Mix(Color32 a, Color32 b, float t) {
    // A quarter of the way from 100 to 200 gives 125; fractions are cut off.
    const auto channel = [&](int from, int to) { return int(float(from) + float(to - from) * t); };
    return {channel(a.r, b.r), channel(a.g, b.g), channel(a.b, b.b)};
}

} // namespace

void PotBoilFx::Paint(double now) {
    for (PotLayer* layer : {&behind, &over, &top})
        if (layer->image) layer->Clear();
    // With reduced motion this clock stands at 0, which freezes churn, gleam and the calm fire in
    // their first phase. Things with an age still run on now.
    const double clock = UiMotion::Reduced() ? 0 : now;
    const int lift = now - riseAt < 0.18 ? 1 : 0;
    PaintJam(now, clock, lift);
    PaintSwirls(now, lift);
    PaintBubbles(now);
    // Two texels on each side move outwards by one every 0.05 s: at 0.07 s they are 1 and 2
    // columns from the middle.
    for (const Ripple& ripple : ripples)
        for (int ring = int((now - ripple.born) / 0.05), i = ring; i <= ring + 1; ++i)
            for (int x : {ripple.x - i, ripple.x + i})
                if (InJam(x, ripple.y)) over.Put(x, ripple.y, JamLight);
    PaintFire(now, clock);
    PaintSteam(now);
    for (const Drop& drop : drops) {
        const float age = float(now - drop.born);
        // The square term pulls the drop back down. One that starts at −20 texels a second turns
        // after about 0.14 s, some 1.4 texels up.
        top.Put(RoundToInt(drop.x + drop.vx * age), RoundToInt(drop.y + drop.vy * age + 70 * age * age), drop.light ? JamLight : Jam);
    }
    PaintJars(now);
    for (PotLayer* layer : {&behind, &over, &top})
        if (layer->image) layer->Upload();
}

void PotBoilFx::PaintJam(double now, double clock, int lift) {
    const bool flash = now - flashAt < 0.06 && !GameSettings::ReduceFlashing();
    const int churn = Churn[int(clock / 0.3) & 3];
    // Lifting moves each texel up a row and would bare the lowest one of each column, so plain jam
    // is laid beneath first.
    if (lift)
        for (const Cell& at : jamCells) over.Put(at.x, at.y, Jam);
    const auto colourAt = [&](const Cell& at) {
        const int depth = at.y - jamTop;
        if (flash && (depth == 2 || depth == 3)) return JamLight;
        if (depth == 0) return JamDeep;
        // Looks back by the churn to find the dark patches: at 1, column 11 shows what the art has
        // in column 10, so the patch seems to move right. InJam comes first to keep the index in
        // range.
        const bool dark = InJam(at.x - churn, at.y) && jam[std::size_t(at.y * width + at.x - churn)] == 2;
        return depth == 1 || dark ? JamShade : Jam;
    };
    for (const Cell& at : jamCells) over.Put(at.x, at.y - lift, colourAt(at));
    // Three texels of light step through 0, 1, 2, 1, one step every 0.4 s.
    const int gleam = JamColumn(11) + Gleam[int(clock / 0.4) & 3];
    for (int x = gleam; x < gleam + 3; ++x)
        if (InJam(x, jamTop + 2)) over.Put(x, jamTop + 2 - lift, JamLight);
    if (InJam(JamColumn(25), jamTop + 3)) over.Put(JamColumn(25) + SmallGleam[int(clock / 0.45) & 3], jamTop + 3 - lift, JamLight);
}

// A swirl drifts to the right while its tail sinks.
void PotBoilFx::PaintSwirls(double now, int lift) {
    for (const Swirl& swirl : swirls) {
        const double age = now - swirl.born;
        // The tail wears off evenly: a swirl of 5 loses a texel about every 0.27 s, has 2 left at
        // 0.8 s and none shortly before it expires.
        const int left = swirl.length - int(age / 1.6 * (swirl.length + 1));
        for (int i = 0; i < left; ++i) {
            const int* curl = Curl[(swirl.seed + i) % 6];
            const int x = swirl.x + int(age / 0.3) + curl[0], y = swirl.y + curl[1];
            // Curls that reach past the jam are clipped, so no colour lands on the pot's wall. The
            // head is a little paler than the rest.
            if (InJam(x, y)) over.Put(x, y - lift, i == 0 ? Mix(swirl.color, {255, 245, 235}, 0.25f) : swirl.color);
        }
    }
}

// A bubble rises, swells and bursts.
void PotBoilFx::PaintBubbles(double now) {
    for (const Bubble& bubble : bubbles) {
        const double age = now - bubble.born;
        // Bubbles that Gulp dated ahead aren't due yet.
        if (age < 0) continue;
        const int x = bubble.x, y = bubble.y, stage = int(age / (bubble.big ? 0.16 : 0.14));
        // Fills the columns from one offset to another, both included, counted from the bubble's
        // own column.
        const auto row = [&](int from, int to, int at, Color32 ink) { for (int i = from; i <= to; ++i) over.Put(x + i, at, ink); };
        if (bubble.big) {
            if (stage == 0) row(0, 1, y, JamDeep);
            if (stage == 1 || stage == 2) {
                row(-2, 2, y, JamLight);
                row(-1, 1, y - 1, JamLight);
            }
            if (stage == 2) {
                row(0, 0, y - 2, JamLight);
                row(-1, -1, y - 1, JamBright);
            }
            if (stage == 3) {
                row(-2, 2, y, JamLight);
                row(-1, 1, y, JamDeep);
            }
            if (stage >= 4) {
                // After the burst two flecks fly apart: 2 columns to either side in stage 4 and 3
                // in stage 5, just the margin that AddBubble keeps from the sides.
                row(2 - stage, 2 - stage, y + 2 - stage, JamLight);
                row(stage - 2, stage - 2, y + 1 - stage, JamLight);
            }
        } else {
            if (stage == 0) row(0, 0, y, JamDeep);
            if (stage == 1) row(0, 1, y, JamLight);
            if (stage == 2) {
                row(-1, 1, y, JamLight);
                row(0, 0, y - 1, JamBright);
            }
            if (stage == 3) {
                row(-1, 1, y, JamLight);
                row(0, 0, y, JamDeep);
            }
            if (stage == 4) row(0, 0, y - 2, JamLight);
        }
    }
}

void PotBoilFx::PaintFire(double now, double clock) {
    const bool high = now < boostUntil;
    // A boosted fire beats ten times a second on the real time, so it moves even under reduced
    // motion; the calm one follows the clock that may stand still.
    const PotFire fire{.hot = high, .beat = int(high ? now * 10 : clock * 6.7), .taller = high ? 2 : 0, .uneven = high};
    fire.InFront(over, frontColumns, bottomRow);
    // Without a stove there is no layer behind, and so neither back flames nor lamps.
    if (!behind.image) return;
    fire.Behind(behind, behindColumns, bottomRow);
    if (now - lightsAt <= 0.3)
        for (const Cell& lamp : stoveLights) behind.Put(lamp.x, lamp.y, LampOn);
}

void PotBoilFx::PaintSteam(double now) {
    for (const Steam& steam : steams) {
        const double age = now - steam.born;
        const int x = steam.x, y = steam.y;
        if (steam.puff) {
            // The cloud climbs a row per stage, holds its shape for three stages, then thins out
            // to two dark texels and at last to one.
            const int stage = int(age / 0.17);
            if (stage < 3) {
                for (int i = 0; i < 3; ++i) top.Put(x + i, y - stage - 2, SteamLight);
                for (int i = 0; i < 2; ++i) top.Put(x + i, y - stage - 3, SteamLight);
            } else {
                top.Put(x, y - stage - 2, SteamDark);
                if (stage < 5) top.Put(x + 2, y - stage - 3, SteamDark);
            }
            continue;
        }
        // The cap keeps the index within the six entries of Sway; the steam's own sway of −1 or 1
        // picks the side it leans to first.
        const int stage = std::min(int(age / 0.3), 5), swayed = x + steam.sway * Sway[stage];
        if (stage < 4) {
            top.Put(swayed, y - stage - 1, SteamLight);
            top.Put(swayed, y - stage, SteamDark);
        } else if (stage == 4) top.Put(swayed, y - 5, SteamDark);
        else top.Put(swayed + steam.sway, y - 6, SteamDark);
    }
}

// Up, over the rim, and gone in a sparkle.
void PotBoilFx::PaintJars(double now) {
    for (const Jar& jar : jars) {
        const float age = float(now - jar.born);
        // At −80 texels a second the jar is highest after 0.25 s, at row −12, and is falling again
        // when it bursts at 0.42 s.
        const int x = RoundToInt(jar.x + jar.vx * age), y = RoundToInt(jar.vy * age - 2 + 160 * age * age);
        if (age <= 0.42f) {
            for (int row = 0; row < 7; ++row)
                for (int column = 0; column < 6; ++column)
                    if (const char c = LittleJar::Rows[row][std::size_t(column)]; c != ' ') top.Put(x + column, y + row, LittleJar::Ink(c));
            continue;
        }
        // Counts 0, 1, 2 in the 0.13 s left after the flight. The sparks start around the outline
        // of the jar, hot at first and warm from the second step on.
        const int spread = int((age - 0.42f) / 0.05f);
        const Color32 ink = spread < 1 ? SparkHot : SparkWarm;
        top.Put(x - spread - 1, y, ink);
        top.Put(x + spread + 6, y + 1, ink);
        top.Put(x + 2, y - spread - 2, ink);
        top.Put(x + spread + 3, y + 6, ink);
    }
}

} // namespace Marrowvane
