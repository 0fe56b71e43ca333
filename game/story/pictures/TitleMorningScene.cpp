/*
 * Paints a hamster asleep in its bedding by a window in the morning. Build does the costly work
 * once: it shades the still parts into a back sheet, the hamster and a front sheet, and lists the
 * pixels that glow. Render then lays these over each other for a given clock, with the window, the
 * breathing sleeper, its bubble and the dust between or above them. Build must run before the
 * first Render, which uses the window and the sunbeam without a check.
 */
#include "game/story/pictures/TitleMorningScene.h"

#include "game/story/pictures/Sleeper.h"
#include "game/surfaces/SurfaceRamps.h"
#include "game/ui/kit/Mulberry.h"

#include <unordered_map>

namespace Marrowvane {
namespace {

constexpr int W = StoryScene::OutW, H = StoryScene::OutH, HamsterX = 192;
// NestDepth shapes both the hollow in SurfaceY and the shadows in Build, so hollow and shadow
// change together. KeyStrength also dims the dust.
constexpr double KeyStrength = 0.78, NestDepth = 0.75;

SurfaceRamps::Rgb Light(const std::uint8_t* c) { return {SrgbToLinear(c[0] / 255.0), SrgbToLinear(c[1] / 255.0), SrgbToLinear(c[2] / 255.0)}; }

// A ball of bedding as it looks from afar, in the haze of the wall behind its layer.
Px Recolor(const Px& ball, const TitleMorningScene::Layer& layer, const Px& room) {
    // The haze takes its colour from the wall's left column, a little below the layer's crest.
    const int row = Js::RoundI(Clamp01((layer.crest + 18) / H) * (H - 1));
    const auto fog = SurfaceRamps::Lin2Lab(Light(&room.D[room.At(0, row)]));
    // Each colour is converted once and then looked up. Alpha isn't part of the key, since it
    // doesn't influence the result and stays as it was.
    std::unordered_map<std::uint32_t, std::array<std::uint8_t, 3>> known;
    Px seen = ball;
    for (std::size_t i = 0; i < seen.D.size(); i += 4) {
        std::uint8_t* c = &seen.D[i];
        if (c[3] == 0) continue;
        const auto [found, fresh] = known.try_emplace(std::uint32_t(c[0] | c[1] << 8 | c[2] << 16));
        if (fresh) {
            const auto own = SurfaceRamps::Lin2Lab(Light(c));
            // Light scales the brightness and saturation the two colour axes, then fog pulls all
            // three towards the wall. With 1, 1 and 0 a colour stays the same but for rounding.
            const auto far = SurfaceRamps::Lab2Lin({Js::Mix(own.L * layer.light, fog.L, layer.fog), Js::Mix(own.a * layer.saturation, fog.a, layer.fog),
                                                    Js::Mix(own.b * layer.saturation, fog.b, layer.fog)});
            const auto byte = [](double v) { return std::uint8_t(Js::RoundI(Clamp01(LinearToSrgb(v)) * 255)); };
            found->second = {byte(far.r), byte(far.g), byte(far.b)};
        }
        std::copy(found->second.begin(), found->second.end(), c);
    }
    return seen;
}

} // namespace

// From back to front. The order matters: Build draws 0 and 1 behind the hamster and 2 before it,
// rests the hamster on 1, and HeapBalls derives its random seed from the index.
const std::array<TitleMorningScene::Layer, 3> TitleMorningScene::Layers{{
    {Layer::Pattern::Ripple, 122, 139, 142, 68, 0.81, 0.8, 0.18, 0},
    {Layer::Pattern::Double, 144, 162, 158, 78, 0.94, 0.95, 0.07, 5},
    {Layer::Pattern::Ripple, 166, 188, 184, 71, 1, 1, 0, 8},
}};

// The height of a heap's upper edge at x, where a larger y is lower on the screen. The waves wrap
// around at W, so they continue from one side to the other.
double TitleMorningScene::SurfaceY(double x, const Layer& layer) {
    constexpr double waveDepth = 0.4, pileHeight = 2;
    const double u = Js::Wrap(x - layer.valleyX, W) / W * Js::Tau, narrow = W / (layer.valleyWidth * Js::Tau), k = narrow * narrow, rest = std::exp(-4 * k);
    // Scaled to be exactly 1 at the valley's middle, where u is 0, and 0 half a turn away.
    const double trough = (std::exp(2 * k * (std::cos(u) - 1)) - rest) / (1 - rest);
    // Double has two valleys: its shape is 1 at u = 0 and at half a turn, but 0.08 at a quarter
    // turn.
    const double shape = layer.pattern == Layer::Pattern::Double ? 0.08 * std::sin(u) + 0.5 * std::cos(2 * u) + 0.5
                                                                 : trough + 0.12 * (std::sin(3 * u) + std::cos(5 * u) - 1);
    double y = layer.crest + shape * (layer.valley - layer.crest) * waveDepth - 3 * std::cos(Js::Wrap(x - 42, W) / W * Js::Tau) - pileHeight;
    // A soft stop instead of a hard clamp: 192 becomes about 191.3, and no value gets past 192
    // below or 112 above. The slope is 1 at the limit, so the edge has no kink there.
    if (y > 190) y = 190 + 2 * (1 - std::exp(-0.5 * (y - 190)));
    else if (y < 114) y = 114 - 2 * (1 - std::exp(-0.5 * (114 - y)));
    // The hollow comes after the limits and so may go beyond them. A nest of 8 lowers the middle
    // by 6, and 48 pixels to the side by about 3.6.
    const double fromNest = (x - HamsterX) / 48;
    return y + std::exp(-0.5 * fromNest * fromNest) * NestDepth * layer.nest;
}

// --- Once ---

Px TitleMorningScene::HeapBalls(const Px& room, const std::vector<Px>& balls, int number) const {
    // Fixed numbers, so a heap looks the same at every start, while each layer gets its own
    // sequence.
    constexpr std::uint32_t seed = 20261012, step = 7001;
    constexpr int rows = 12, rowHeight = 13;
    const Layer& layer = Layers[std::size_t(number)];
    std::vector<Px> seen;
    for (const Px& ball : balls) seen.push_back(Recolor(ball, layer, room));
    Mulberry chance(seed + step * std::uint32_t(number));
    Px sheet(W, H);
    // Lower rows are drawn over the upper ones. Odd rows start 9 pixels further right, so the
    // joints don't line up.
    for (int row = 0; row < rows; ++row)
        for (double x = row % 2 == 0 ? -26 : -17; x < W + 20;) {
            // The order of the random calls belongs to the picture: one more or one less changes
            // every ball after it.
            const Px& ball = seen[std::size_t(chance.NextDouble() * double(seen.size()))];
            const bool mirrored = chance.NextDouble() < 0.5;
            const double y = RoundHalfUp(SurfaceY(x + ball.W / 2.0, layer) + rowHeight * row + chance.NextDouble() * 4 - 2), left = RoundHalfUp(x);
            // A negative width from the right edge mirrors the ball.
            if (y < H) Cv::Draw(sheet, ball, {mirrored ? left + ball.W : left, y, double(mirrored ? -ball.W : ball.W), double(ball.H)});
            // A ball 24 wide moves on by 16 to 19, so neighbours overlap. The least step of 12
            // keeps narrow balls from stalling the loop.
            x += std::floor(chance.NextDouble() * 4) + std::max(12, ball.W - 8);
        }
    return sheet;
}

void TitleMorningScene::Build(const StoryArtSet& art) {
    using Material = DawnLight::Material;
    const DawnLight::Settings settings{KeyStrength, 0.5, 0.55, NestDepth, Js::Hex("#ffd5a3"), Js::Hex("#9b91cc"), Js::Hex("#e9b775")};
    const Px& roomArt = art.Get("illust_4_background");
    // One pixel of the room's art covers 2 × 2 here; BuildGlow and the window's place in Render
    // count on the same factor.
    const Px room = Cv::Scale(roomArt, 2);
    window.emplace(roomArt);
    BuildGlow();
    // Must be set before the first call of shade, which passes it on; DrawDust uses it later.
    beam = DawnLight::Beam(35.1, 25);

    std::vector<Px> balls;
    for (const char* ball : {"bedding-ball-round", "bedding-ball-wide", "bedding-ball-lobed"}) balls.push_back(Cv::CropOpaque(art.Get(ball)));

    const Px &hamster = art.Get("illust_4_hammer"), &seed = art.Get("illust_4_seed_alt"), &cage = art.Get("illust_4_hamcage");
    // The pose's lower edge lies 13 below the surface of the middle heap, so the hamster sinks
    // into it.
    const int poseWidth = 2 * hamster.W, poseHeight = 2 * hamster.H, contact = Js::RoundI(SurfaceY(HamsterX, Layers[1]) + 13);
    poseLeft = Js::RoundI(HamsterX - poseWidth / 2.0);
    poseTop = contact - poseHeight;
    const auto shade = [&](const Px& source, Material material, int layer) {
        return DawnLight::ShadeSurface(source, material, settings, {double(HamsterX), double(contact), double(poseHeight)}, layer, beam);
    };
    const auto shadeBedding = [&](int layer) { return shade(HeapBalls(room, balls, layer), Material::Bedding, layer); };

    // Behind the hamster: the wall, the cage's bars, two heaps.
    constexpr int cageY = 100, cageHeight = 38, barX = 6, barWidth = 5;
    // The bars are stretched from one short piece in three parts, 8 + 28 + 2 = 38 high, so that
    // only the middle part gets long. They repeat every 10 pixels.
    Px source(W, H);
    for (int x = 0; x < W; x += 2 * barWidth) {
        Cv::Draw(source, cage, {barX, 0, barWidth, 4}, {double(x), cageY, 2 * barWidth, 8});
        Cv::Draw(source, cage, {barX, 4, barWidth, 2}, {double(x), cageY + 8, 2 * barWidth, cageHeight - 10});
        Cv::Draw(source, cage, {barX, 6, barWidth, 1}, {double(x), cageY + cageHeight - 2, 2 * barWidth, 2});
    }
    daylightNest = shade(room, Material::Wall, 1);
    Cv::Draw(daylightNest, shade(source, Material::Metal, 1), 0, 0);
    for (int layer : {0, 1}) Cv::Draw(daylightNest, shadeBedding(layer), 0, 0);
    DawnLight::DrawNestShadow(daylightNest, HamsterX, contact, poseWidth, NestDepth);

    // The sheet is used again; without clearing it, the bars would be shaded into the hamster's
    // picture.
    source.Clear();
    Cv::Draw(source, hamster, {double(poseLeft), double(poseTop), double(poseWidth), double(poseHeight)});
    // Shaded at its place on the full sheet and cut out afterwards, so that Render can draw it
    // with the sleeper's lift.
    hamsterLit = shade(source, Material::Fur, 1).Crop(poseLeft, poseTop, poseWidth, poseHeight);

    // Before it: a seed and the front heap.
    constexpr int seedX = 30, seedY = 9;
    // A transparent sheet of its own, because the hamster is drawn between it and the back. The
    // seed's shadow goes first, then the seed, then the heap that may cover it.
    nestFront = Px(W, H);
    DawnLight::DrawNestShadow(nestFront, HamsterX + seedX, contact + seedY, seed.W, NestDepth * 0.6);
    source.Clear();
    Cv::Draw(source, seed, Js::RoundI(HamsterX + seedX - seed.W / 2.0), contact + seedY - seed.H);
    Cv::Draw(nestFront, shade(source, Material::Seed, 1), 0, 0);
    Cv::Draw(nestFront, shadeBedding(2), 0, 0);
}

// The window's frame catches the morning, and the wall beside it.
void TitleMorningScene::BuildGlow() {
    constexpr double left = WindowScene::WX, top = WindowScene::WY, right = left + WindowScene::CW, bottom = top + WindowScene::CH, strength = 0.65 * 255;
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x) {
            const double bx = (x + 0.5) / 2, by = (y + 0.5) / 2;
            // The distance to the window's rectangle, 0 inside it, in units of 3.2 art pixels.
            const double away = std::hypot(std::max({left - bx, 0.0, bx - right}), std::max({top - by, 0.0, by - bottom})) / 3.2;
            const bool inside = bx >= left && bx < right && by >= top && by < bottom;
            const bool rim = (bx >= right && bx < right + 2 && by >= top && by < bottom) || (bx >= 8 && bx < 49 && by >= 47 && by < 49);
            // Rounded to whole bytes so that faint pixels become 0 and stay out of the list. On
            // the rim 0.24 gives 40, inside the window 0.025 gives 4.
            const int v = Js::RoundI(std::max((inside ? 0.025 : 0.21) * std::exp(-0.5 * away * away), rim ? 0.24 : 0) * strength);
            if (v != 0) glow.push_back({(std::size_t(y) * W + std::size_t(x)) * 4, v / 255.0});
        }
}

// --- Every frame ---

void TitleMorningScene::Render(Px& frame, double clock) {
    // Overwrites the last frame completely; what follows is painted from back to front.
    frame.CopyFrom(daylightNest);
    window->Draw(frame, 2 * WindowScene::WX, 2 * WindowScene::WY, clock, 1);
    Sleeper::Draw(frame, hamsterLit, poseLeft, poseTop, Sleeper::Lift(clock));
    Cv::Draw(frame, nestFront, 0, 0);
    // While rising from 0 to 1, the bubble drifts 2 pixels left and 10 up from a point at two
    // thirds of the hamster's width.
    if (const auto bubble = Sleeper::BubbleAt(clock))
        Sleeper::DrawBubble(frame, *bubble, Js::RoundI(hamsterLit.W * 14 / 21.0 + poseLeft - 2 * bubble->rise), Js::RoundI(poseTop - 2 - 10 * bubble->rise));
    // Comes after hamster and bedding, so the glow also brightens what lies before the wall.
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
    std::array<Seen, std::size(motes)> seen;
    std::size_t count = 0;
    for (const Mote& mote : motes) {
        // A mote shows during the first 42% of its period: with a period of 13, for about 5.5. The
        // squared sine lets it swell from 0 and fade back to 0, so it doesn't pop.
        const double share = Js::Wrap(mote.phase + clock, mote.period) / mote.period;
        if (share >= awake) continue;
        const double swell = std::sin(Js::Tau / 2 * share / awake), s = swell * swell;
        if (s < faint) continue;
        const int x = Js::RoundI(mote.x + 2 * std::sin(clock / 19 + mote.phase)), y = Js::RoundI(mote.y + 2 * std::cos(clock / 23 + mote.phase));
        const double alpha = s * strength * beam(x, y) * KeyStrength;
        if (alpha > faint) seen[count++] = {x, y, alpha};
    }
    // Stable, so motes of equal strength keep the table's order and don't swap places among the
    // three.
    std::stable_sort(seen.begin(), seen.begin() + std::ptrdiff_t(count), [](const Seen& a, const Seen& b) { return a.alpha > b.alpha; });
    for (std::size_t i = 0; i < std::min<std::size_t>(3, count); ++i) {
        // A faint halo of 3 × 3 under the single bright pixel.
        Cv::Fill(frame, seen[i].x - 1, seen[i].y - 1, 3, 3, {255, 212, 164}, seen[i].alpha * 0.07);
        Cv::Fill(frame, seen[i].x, seen[i].y, 1, 1, {255, 241, 206}, seen[i].alpha);
    }
}

} // namespace Marrowvane
