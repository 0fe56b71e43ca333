#include "relics/RelicFrame.h"

#include "kit/TexelArt.h"
#include "progression/RelicSystem.h"
#include "relics/GachaPullTimeline.h"

#include <array>
#include <map>
#include <tuple>

namespace Marrowvane {
namespace {

constexpr Color32 Ramps[RelicRarityCount][4] = {
    {{61, 56, 51}, {111, 104, 94}, {165, 157, 144}, {221, 215, 204}},
    {{18, 52, 89}, {36, 94, 156}, {77, 166, 255}, {184, 221, 255}},
    {{52, 31, 94}, {101, 68, 173}, {169, 123, 255}, {221, 208, 255}},
    {{94, 62, 12}, {168, 113, 22}, {255, 194, 61}, {255, 241, 179}},
    {{94, 24, 56}, {168, 48, 106}, {255, 95, 162}, {255, 208, 230}},
};
constexpr Color32 Bowls[RelicRarityCount][2] = {  // upper and lower part
    {{43, 39, 40}, {34, 31, 32}}, {{24, 37, 53}, {18, 28, 41}}, {{35, 27, 54}, {27, 21, 43}}, {{47, 37, 21}, {37, 29, 16}}, {{45, 21, 41}, {35, 16, 31}}};
constexpr Color32 OffRamp[4] = {{33, 29, 30}, {46, 40, 41}, {59, 52, 53}, {74, 66, 67}}, OffBowl[2] = {{46, 40, 41}, {41, 35, 36}};
constexpr Color32 Ink{13, 10, 11}, Lip{21, 17, 18}, White{255, 255, 255}, Black{0, 0, 0};

constexpr Color32 Rainbow[8] = {{255, 95, 122}, {255, 154, 61}, {255, 217, 61}, {140, 255, 106}, {61, 255, 208}, {77, 166, 255},
                                {157, 123, 255}, {255, 106, 213}};

constexpr double SweepEvery[RelicRarityCount] = {0, 5, 4, 3, 3}, SweepSeconds = 0.55;

// The places of a frame.
struct FrameTexels {
    TexelGrid& texels;
    int size = texels.W;

    void Set(int x, int y, Color32 color) const { texels.Put(x, y, color); }
    void Blend(int x, int y, Color32 color, float t) const { if (texels.Inside(x, y)) Set(x, y, TexelArt::Mix(texels.At(x, y), color, t)); }
    bool UpperLeft(int x, int y) const { return x + y < size - 1; }
    int Depth(int x, int y) const { return std::min({x, y, size - 1 - x, size - 1 - y}); }

    // The coloured rim: the outer ring without its corners, and the inner one.
    bool OnOuterRim(int x, int y) const { return Depth(x, y) == 1 && !((x == 1 || x == size - 2) && (y == 1 || y == size - 2)); }
    bool OnRim(int x, int y) const { return Depth(x, y) == 2 || OnOuterRim(x, y); }
    template <class Do> void EachOfRim(Do each) const {
        for (int y = 1; y < size - 1; ++y)
            for (int x = 1; x < size - 1; ++x)
                if (OnRim(x, y)) each(x, y);
    }
    // Clockwise along the outer rim from the upper left, 0 to 1.
    float Around(int x, int y) const {
        const int side = size - 3, last = size - 2;
        const auto steps = [&] {
            if (y < 2) return x - 1;
            if (x == last) return side + y - 1;
            if (y == last) return 2 * side + last - x;
            return 3 * side + last - y;
        };
        return float(steps()) / float(4 * side);
    }
};

Color32 BowlAt(const FrameTexels& frame, int x, int y, const Color32 (&bowl)[2], const Color32 (&ramp)[4], bool owned) {
    const float down = float(y - 4) / float(frame.size - 9);
    Color32 color = bowl[down < 0.45f ? 0 : 1];
    if (owned && down >= 0.78f) color = TexelArt::Mix(color, ramp[1], down < 0.84f ? 0.14f : 0.28f);  // its floor glows
    if (y == 4) color = TexelArt::Mix(color, Black, 0.4f);
    if (owned && x >= 5 && y >= 5 && x + y >= 10 && x + y <= 11) color = TexelArt::Mix(color, White, 0.1f);
    return color;
}

Color32 StillAt(const FrameTexels& frame, int x, int y, const Color32 (&bowl)[2], const Color32 (&ramp)[4], bool owned) {
    const int last = frame.size - 1;
    if ((x == 0 || x == last) && (y == 0 || y == last)) return {0, 0, 0, 0};
    switch (frame.Depth(x, y)) {
        case 0: return Ink;
        case 1: return !frame.OnOuterRim(x, y) ? Ink : frame.UpperLeft(x, y) ? ramp[3] : ramp[0];
        case 2: return frame.UpperLeft(x, y) ? ramp[2] : ramp[1];
        case 3: return Lip;
        default: return BowlAt(frame, x, y, bowl, ramp, owned);
    }
}

// --- What moves ---

void RunRainbow(const FrameTexels& frame, int seed, double now) {
    frame.EachOfRim([&](int x, int y) {
        if (!frame.OnOuterRim(x, y)) return;
        const Color32 color = RelicFrame::Prism(FloorToInt(16 * double(frame.Around(x, y)) - 2.2 * now + seed));
        frame.Set(x, y, frame.UpperLeft(x, y) ? color : TexelArt::Mix(color, {26, 16, 24}, 0.55f));
    });
}

void Sweep(const FrameTexels& frame, double every, int seed, double now) {
    const double since = every > 0 ? Repeat(0.731 * seed + now, every) : SweepSeconds;
    if (since >= SweepSeconds) return;
    const float front = float(since / SweepSeconds) * float(2 * frame.size + 6) - 4;
    frame.EachOfRim([&](int x, int y) {
        const float behind = float(x + y) - front;
        if (behind >= 0 && behind < 2.5f) frame.Blend(x, y, White, 0.55f);
    });
}

void Twinkle(const FrameTexels& frame, int seed, double now) {
    const double beat = 2 * now + seed;
    const int turn = FloorToInt(beat);
    if (beat - turn >= 0.24) return;
    const int last = frame.size - 2, along = FloorToInt(double(GachaPullTimeline::Hash(turn + 7, seed)) * (frame.size - 4)) + 2;
    const int side = std::min(3, FloorToInt(double(GachaPullTimeline::Hash(turn, seed)) * 4));
    const std::pair<int, int> onSide[] = {{along, 1}, {last, along}, {along, last}, {1, along}};
    const auto [x, y] = onSide[side];
    frame.Set(x, y, White);
    for (auto [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) frame.Blend(x + dx, y + dy, White, 0.5f);
}

void Embers(const FrameTexels& frame, int seed, double now) {
    for (int i = 0; i < 3; ++i) {
        const double beat = 0.32 * now + i / 3. + 0.13 * seed;
        const int turn = FloorToInt(beat);
        const double risen = beat - turn;
        const int x = FloorToInt(double(GachaPullTimeline::Hash(i, seed + turn)) * (frame.size - 10)) + 5;
        frame.Set(x, frame.size - 6 - FloorToInt(risen * (frame.size - 11)),
                  risen < 0.55 ? Color32{255, 210, 122} : risen < 0.85 ? Color32{201, 138, 44} : Color32{107, 74, 28});
    }
}

void Sparkles(const FrameTexels& frame, int seed, double now) {
    for (int i = 0; i < 3; ++i) {
        const double beat = 1.4 * now + 0.33 * i;
        const int turn = FloorToInt(beat);
        if (beat - turn >= 0.5) continue;
        const auto place = [&](int salt) { return FloorToInt(double(GachaPullTimeline::Hash(turn + salt, i + seed)) * (frame.size - 10)) + 5; };
        frame.Set(place(0), place(3), beat - turn < 0.25 ? White : Color32{255, 179, 214});
    }
}

} // namespace

Color32 RelicFrame::Ramp(RelicRarity rarity, int shade) { return Ramps[Clamp(int(rarity), 0, RelicRarityCount - 1)][Clamp(shade, 0, 3)]; }
Color32 RelicFrame::Off(int shade) { return OffRamp[Clamp(shade, 0, 3)]; }
Color32 RelicFrame::Prism(int index) { return Rainbow[Mod(index, 8)]; }

const TexelGrid& RelicFrame::Still(int size, RelicRarity rarity, bool owned) {
    static std::map<std::tuple<int, RelicRarity, bool>, TexelGrid> kept;
    TexelGrid& texels = kept[{size, rarity, owned}];
    if (texels.W) return texels;

    texels = TexelGrid(size, size);
    const FrameTexels frame{texels};
    const auto& ramp = owned ? Ramps[int(rarity)] : OffRamp;
    const auto& bowl = owned ? Bowls[int(rarity)] : OffBowl;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) frame.Set(x, y, StillAt(frame, x, y, bowl, ramp, owned));

    if (!owned) frame.Blend(size / 2, 1, RelicSystem::RarityColor(rarity), 0.55f);  // a hint of what it will be
    if (owned && rarity == RelicRarity::Legendary)
        for (int y : {2, size - 4})
            for (int x : {2, size - 4}) {  // studs
                for (auto [dx, dy] : {std::pair{0, 0}, {1, 0}, {0, 1}}) frame.Set(x + dx, y + dy, ramp[3]);
                frame.Set(x + 1, y + 1, ramp[0]);
            }
    return texels;
}

void RelicFrame::Animate(TexelGrid& texels, RelicRarity rarity, int seed, double now) {
    const FrameTexels frame{texels};
    if (rarity == RelicRarity::Mythic) RunRainbow(frame, seed, now);
    Sweep(frame, SweepEvery[int(rarity)], seed, now);
    if (rarity == RelicRarity::Epic) Twinkle(frame, seed, now);
    if (rarity == RelicRarity::Legendary) Embers(frame, seed, now);
    if (rarity == RelicRarity::Mythic) Sparkles(frame, seed, now);
}

void RelicFrame::Flash(TexelGrid& texels, float strength) {
    if (strength <= 0) return;
    const FrameTexels frame{texels};
    frame.EachOfRim([&](int x, int y) { frame.Blend(x, y, White, strength); });
}

} // namespace Marrowvane
