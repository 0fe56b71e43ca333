/*
 * Paints the hamster's room at dawn in two stages. Build shades the wall, the cage, the bedding,
 * the hamster and a seed once, on sheets wider than the scene, and cuts them into a back, a
 * hamster, a front and two side strips. Render stacks these ready pictures and adds what changes
 * with the clock: the window, the hamster's lift, its bubble and the dust. Build has to run first,
 * since Render uses the window, the beam, the glow and the pose that it leaves behind.
 */
#include "story/pictures/TitleMorningScene.h"

#include "kit/Mulberry.h"
#include "story/pictures/Sleeper.h"

namespace Marrowvane {
namespace {

constexpr int W = StoryScene::OutW, H = StoryScene::OutH, HamsterX = 192;
// Two kinds of x are in use: column Side of a sheet is column 0 of the scene. Whatever is drawn on
// a sheet adds Side, and the final crops take it off again.
constexpr int Side = 192, WholeW = W + 2 * Side;  // the room is painted as wide as the widest screens
constexpr double KeyStrength = 0.78, NestDepth = 0.75;

// A ball of bedding as it looks from its layer, before the wall.
Px Recolor(const Px& ball, const TitleMorningScene::Layer& layer, const Px& room) {
    // The haze takes its colour from the wall's left edge, at the height 18 below the heap's
    // crest. The clamp keeps the row inside the picture for a crest beyond it.
    const std::uint8_t* wall = &room.D[room.At(0, Js::RoundI(Clamp01((layer.heap.crest + 18) / H) * (H - 1)))];
    return InHaze(ball, layer.distance, {wall[0], wall[1], wall[2]});
}

// Between the balls one looks at the rim of the one above, not at the wall.
void FillGaps(Px& heap) {
    // Going down each column lets a colour run through a gap of any height, as the pixel above has
    // been filled already. Above the first ball there is only emptiness to copy, so the heap's
    // outline stays as it is.
    for (int x = 0; x < heap.W; ++x)
        for (int y = 1; y < heap.H; ++y) {
            const std::uint8_t* above = &heap.D[heap.At(x, y - 1)];
            if (std::uint8_t* pixel = &heap.D[heap.At(x, y)]; pixel[3] == 0) std::copy_n(above, 4, pixel);
        }
}

// The room between its sides, on which the wallpaper goes on.
Px WholeRoom(const Px& roomArt) {
    // At double size the strip is 32 wide, so six of them fill the 192 columns on the left exactly
    // and the room begins where a strip ends. The room goes on last and covers the strips beneath
    // it.
    constexpr int repeat = 16;  // of the wallpaper, whose last strip nothing hangs on
    const Px room = Cv::Scale(roomArt, 2), strip = room.Crop(W - 2 * repeat, 0, 2 * repeat, H);
    Px whole(WholeW, H);
    for (int x = 0; x < WholeW; x += strip.W) Cv::Draw(whole, strip, x, 0);
    Cv::Draw(whole, room, Side, 0);
    return whole;
}

} // namespace

// Heaped as the title's sea of fruit is.
const std::array<TitleMorningScene::Layer, 3> TitleMorningScene::Layers{{
    {{122, 139, 142, 68, TitleFruitWaveMath::Pattern::Ripple, 0}, {0.81, 0.8, 0.18}, 0},
    {{144, 162, 158, 78, TitleFruitWaveMath::Pattern::Double, 0}, {0.94, 0.95, 0.07}, 5},
    {{166, 188, 184, 71, TitleFruitWaveMath::Pattern::Ripple, 0}, {1, 1, 0}, 8},
}};

// A larger y is lower on the screen, so the bell curve presses a hollow into the heap around the
// hamster. With nest 5 it is 5 * 0.75 = 3.75 deep at x 192 and about 2.3 deep at x 240; with nest
// 0 there is none.
double TitleMorningScene::SurfaceY(double x, const Layer& layer) {
    const double fromNest = (x - HamsterX) / 48;
    return TitleFruitWaveMath::SurfaceY(x, layer.heap, {.pileHeight = 2, .waveDepth = 0.4}) + std::exp(-0.5 * fromNest * fromNest) * NestDepth * layer.nest;
}

// --- Once ---

Px TitleMorningScene::HeapBalls(const Px& room, const std::vector<Px>& balls, int number) const {
    // Fixed seeds give the same heap on each call, and the step gives each layer its own.
    constexpr std::uint32_t seed = 20261012, step = 7001;
    constexpr int rows = 12, rowHeight = 13;
    const Layer& layer = Layers[std::size_t(number)];
    std::vector<Px> seen;
    for (const Px& ball : balls) seen.push_back(Recolor(ball, layer, room));
    Px sheet(WholeW, H);
    // Lays one row from x up to end and returns where the next ball would start, so that another
    // call can go on without a seam. A ball 30 wide moves x on by 22 to 25, so neighbours overlap;
    // the step is at least 12, which ends the loop.
    const auto lay = [&](Mulberry& chance, int row, double x, double end) {
        while (x < end) {
            // Each ball takes its draws in a fixed order: which ball, mirrored or not, height,
            // step. Another order or an extra draw changes the whole heap after it. The list of
            // balls must not be empty.
            const Px& ball = seen[std::size_t(chance.NextDouble() * double(seen.size()))];
            const bool mirrored = chance.NextDouble() < 0.5;
            const double y = RoundHalfUp(SurfaceY(x + ball.W / 2.0, layer) + rowHeight * row + chance.NextDouble() * 4 - 2), left = RoundHalfUp(x) + Side;
            // A mirrored ball starts at its right edge and has a negative width, so it covers the
            // same columns. The test comes after the draws, so balls below the picture still use
            // up their chance.
            if (y < H) Cv::Draw(sheet, ball, {mirrored ? left + ball.W : left, y, double(mirrored ? -ball.W : ball.W), double(ball.H)});
            x += std::floor(chance.NextDouble() * 4) + std::max(12, ball.W - 8);
        }
        return x;
    };
    // The sides have a generator of their own, so that the width of Side can change without moving
    // a ball in the middle.
    Mulberry middle(seed + step * std::uint32_t(number)), beside(1 + step * std::uint32_t(number));
    for (int row = 0; row < rows; ++row) {
        // Every other row is shifted by 9, so that the balls don't stand in columns. Rows go from
        // the top down, and each covers the lower part of the one before.
        const double first = row % 2 == 0 ? -26 : -17;
        lay(beside, row, first - Side, first);
        // The inner call runs first and hands over the x at which the middle stopped; the right
        // side goes on from there.
        lay(beside, row, lay(middle, row, first, W + 20), W + Side);
    }
    FillGaps(sheet);
    return sheet;
}

// The order matters: the beam must be set before the first call of shade, which passes it on, and
// the pose before the hamster is lit. All sheets share one place for the light's centre, so that
// separately shaded parts fit together.
void TitleMorningScene::Build(const StoryArtSet& art) {
    using Material = DawnLight::Material;
    const DawnLight::Settings settings{KeyStrength, 0.5, 0.55, NestDepth, Js::Hex("#ffd5a3"), Js::Hex("#9b91cc"), Js::Hex("#e9b775")};
    const Px& roomArt = art.Get("illust_4_background");
    const Px room = WholeRoom(roomArt);
    window.emplace(roomArt);
    BuildGlow();
    beam = DawnLight::Beam(35.1, 25);

    std::vector<Px> balls;
    for (const char* ball : {"bedding-ball-round", "bedding-ball-wide", "bedding-ball-lobed"}) balls.push_back(Cv::CropOpaque(art.Get(ball)));

    const Px &hamster = art.Get("illust_4_hammer"), &seed = art.Get("illust_4_seed_alt"), &cage = art.Get("illust_4_hamcage");
    // The hamster is shown at twice its drawn size. Its lower edge lies 13 below the top of the
    // second heap, and the front heap is drawn over it later.
    const int poseWidth = 2 * hamster.W, poseHeight = 2 * hamster.H, contact = Js::RoundI(SurfaceY(HamsterX, Layers[1]) + 13);
    poseLeft = Js::RoundI(HamsterX - poseWidth / 2.0);
    poseTop = contact - poseHeight;
    const auto shade = [&](const Px& source, Material material, int layer) {
        return DawnLight::ShadeSurface(source, material, settings, {double(HamsterX), double(contact), double(poseHeight)}, layer, beam, -Side);
    };
    const auto shadeBedding = [&](int layer) { return shade(HeapBalls(room, balls, layer), Material::Bedding, layer); };

    // Behind the hamster: the wall, the cage's bars, two heaps.
    constexpr int cageY = 100, cageHeight = 38, barX = 6, barWidth = 5;
    Px source(WholeW, H);
    // The first bar starts at 192 % 10 - 10 = -8, so that a bar falls exactly on sheet column 192,
    // the scene's left edge, however many stand beside it.
    for (int x = Side % (2 * barWidth) - 2 * barWidth; x < WholeW; x += 2 * barWidth) {
        // One bar is cut out of the drawing and set in three pieces, 8 + 28 + 2 = 38 high. Only
        // the middle piece is stretched, so the ends keep their shape.
        Cv::Draw(source, cage, {barX, 0, barWidth, 4}, {double(x), cageY, 2 * barWidth, 8});
        Cv::Draw(source, cage, {barX, 4, barWidth, 2}, {double(x), cageY + 8, 2 * barWidth, cageHeight - 10});
        Cv::Draw(source, cage, {barX, 6, barWidth, 1}, {double(x), cageY + cageHeight - 2, 2 * barWidth, 2});
    }
    Px nest = shade(room, Material::Wall, 1);
    Cv::Draw(nest, shade(source, Material::Metal, 1), 0, 0);
    for (int layer : {0, 1}) Cv::Draw(nest, shadeBedding(layer), 0, 0);
    DawnLight::DrawNestShadow(nest, Side + HamsterX, contact, poseWidth, NestDepth);

    // The sheet is used again, so the bars have to go first. The hamster is shaded at its place on
    // the full sheet and cut out afterwards, because the light depends on where it lies.
    source.Clear();
    Cv::Draw(source, hamster, {double(Side + poseLeft), double(poseTop), double(poseWidth), double(poseHeight)});
    hamsterLit = shade(source, Material::Fur, 1).Crop(Side + poseLeft, poseTop, poseWidth, poseHeight);

    // Before it: a seed and the front heap.
    constexpr int seedX = 30, seedY = 9;
    Px front(WholeW, H);
    // The shadow goes on before the seed and the front heap, so it darkens neither of them.
    DawnLight::DrawNestShadow(front, Side + HamsterX + seedX, contact + seedY, seed.W, NestDepth * 0.6);
    source.Clear();
    Cv::Draw(source, seed, Side + Js::RoundI(HamsterX + seedX - seed.W / 2.0), contact + seedY - seed.H);
    Cv::Draw(front, shade(source, Material::Seed, 1), 0, 0);
    Cv::Draw(front, shadeBedding(2), 0, 0);

    // Both crops must be taken before the front is drawn into the nest. Otherwise the front heap
    // would also be in the picture behind the hamster. The sides can have it merged, as nothing
    // moves between their layers.
    daylightNest = nest.Crop(Side, 0, W, H);
    nestFront = front.Crop(Side, 0, W, H);
    Cv::Draw(nest, front, 0, 0);
    sides = {nest.Crop(0, 0, Side, H), nest.Crop(Side + W, 0, Side, H)};
}

// The window's frame catches the morning, and the wall beside it.
void TitleMorningScene::BuildGlow() {
    // Works in pixels of the drawing, two screen pixels each: the panes reach from 11 to 46 across
    // and from 5 to 46 down.
    constexpr double left = WindowScene::WX, top = WindowScene::WY, right = left + WindowScene::CW, bottom = top + WindowScene::CH, strength = 0.65 * 255;
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x) {
            const double bx = (x + 0.5) / 2, by = (y + 0.5) / 2;
            // The distance to the panes, 0 inside them, in units of 3.2 drawing pixels.
            const double away = std::hypot(std::max({left - bx, 0.0, bx - right}), std::max({top - by, 0.0, by - bottom})) / 3.2;
            const bool inside = bx >= left && bx < right && by >= top && by < bottom;
            const bool rim = (bx >= right && bx < right + 2 && by >= top && by < bottom) || (bx >= 8 && bx < 49 && by >= 47 && by < 49);
            // Right beside the panes this gives 0.21 * 165.75, rounded to 35, within them 4 and on
            // the rim 40. It rounds to nothing a little over 9 drawing pixels away, so the list
            // holds only pixels that change.
            const int v = Js::RoundI(std::max((inside ? 0.025 : 0.21) * std::exp(-0.5 * away * away), rim ? 0.24 : 0) * strength);
            // The index counts bytes, four to a pixel, and holds only for a frame that is exactly
            // W wide.
            if (v != 0) glow.push_back({(std::size_t(y) * W + std::size_t(x)) * 4, v / 255.0});
        }
}

// --- Every frame ---

void TitleMorningScene::Render(Px& frame, double clock) {
    // From back to front; the copy also wipes out the last frame. The glow comes after the hamster
    // and the bedding, so it lies on them too, and Screen can only brighten.
    frame.CopyFrom(daylightNest);
    window->Draw(frame, 2 * WindowScene::WX, 2 * WindowScene::WY, clock);
    Sleeper::Draw(frame, hamsterLit, poseLeft, poseTop, Sleeper::Lift(clock));
    Cv::Draw(frame, nestFront, 0, 0);
    if (const auto bubble = Sleeper::BubbleAt(clock))
        Sleeper::DrawBubble(frame, *bubble, Js::RoundI(hamsterLit.W * 14 / 21.0 + poseLeft - 2 * bubble->rise), Js::RoundI(poseTop - 2 - 10 * bubble->rise));
    for (const Glow& pixel : glow) Cv::Put(&frame.D[pixel.at], 255, 205, 166, pixel.alpha, Blend::Screen);
    DrawDust(frame, clock);
}

// The three brightest motes in the sunbeam.
void TitleMorningScene::DrawDust(Px& frame, double clock) const {
    struct Mote { double x, y, phase, period; };
    constexpr Mote motes[] = {{104, 73, 0, 13}, {113, 104, 13, 17}, {142, 118, 5, 19}, {128, 94, 8, 16},
                              {153, 133, 4, 21}, {236, 187, 15, 18}, {177, 145, 11, 23}, {162, 137, 2, 20}};
    constexpr double awake = 0.42, strength = 0.65, faint = 0.025;
    struct Seen { int x, y; double alpha; };
    std::array<Seen, std::size(motes)> seen;  // the brightest first
    std::size_t count = 0;
    for (const Mote& mote : motes) {
        // Each mote shows during the first 42 percent of its own period; the first, with period
        // 13, for about 5.5 seconds. The periods differ, so the pattern takes long to repeat.
        const double share = Js::Wrap(mote.phase + clock, mote.period) / mote.period;
        if (share >= awake) continue;
        // The squared half wave is 0 at both ends and 1 in the middle, so a mote fades in and out
        // without a jump.
        const double swell = std::sin(Js::Tau / 2 * share / awake), s = swell * swell;
        if (s < faint) continue;
        const int x = Js::RoundI(mote.x + 2 * std::sin(clock / 19 + mote.phase)), y = Js::RoundI(mote.y + 2 * std::cos(clock / 23 + mote.phase));
        const double alpha = s * strength * beam(x, y) * KeyStrength;
        if (alpha <= faint) continue;
        std::size_t place = count++;
        // Sorts while inserting: weaker motes move one place back. There is a place for every
        // mote, so count can't run past the array.
        for (; place > 0 && seen[place - 1].alpha < alpha; --place) seen[place] = seen[place - 1];
        seen[place] = {x, y, alpha};
    }
    for (std::size_t i = 0; i < std::min<std::size_t>(3, count); ++i) {
        Cv::Fill(frame, seen[i].x - 1, seen[i].y - 1, 3, 3, {255, 212, 164}, seen[i].alpha * 0.07);
        Cv::Fill(frame, seen[i].x, seen[i].y, 1, 1, {255, 241, 206}, seen[i].alpha);
    }
}

} // namespace Marrowvane
