/*
 * Builds the shape of a lightning stroke once and then draws it differently as it ages. The
 * constructor rasterises a jagged path into the core, lays a halo around that and adds branches,
 * in this order because the halo is derived from the finished core. Every cell carries its
 * fraction of the way along its own path, which lets the stroke grow cell by cell. At turns an age
 * into a phase without touching any bolt, and Draw picks colours and cells for that phase, leaving
 * the shape as it is.
 */
#include "boons/legend/LightningBolt.h"

#include <unordered_set>

namespace Marrowvane {

namespace {
constexpr Color32 White{255, 255, 255}, Pale = TexelArt::Rgb(0xd9deff), Light = TexelArt::Rgb(0xe2e6ff), Twig = TexelArt::Rgb(0xaab3ff);
constexpr Color32 Blue = TexelArt::Rgb(0x8e97ff), Deep = TexelArt::Rgb(0x5d66d8), HaloBig = TexelArt::Rgb(0xb4bdff), HaloSmall = TexelArt::Rgb(0xa3adff);
constexpr Color32 GlowCore = TexelArt::Rgb(0x7b84f0), GlowBranch = TexelArt::Rgb(0x4b52b8);

using Seen = std::unordered_set<std::int64_t>;
// True only the first time a cell is seen. The row fills the upper 32 bits and the column the
// lower; going through unsigned keeps the sign bits of a negative column out of the row.
bool Add(Seen& seen, int x, int y) { return seen.insert(std::int64_t(y) << 32 ^ std::uint32_t(x)).second; }
} // namespace

LightningBolt::Moment LightningBolt::At(float age, bool big, bool calm) {
    // The lead lasts equally long for both sizes, the rest is stretched for big ones. Usually the
    // stroke dims from 0.075 to 0.095 s, glows from 0.13 s and is gone at 0.34 s, so an age of
    // 0.235 s gives 1 - 0.105 / 0.21 = 0.5 of the glow. Calm replaces the whole flicker with one
    // steady phase.
    const float longer = big ? 1.35f : 1, glow = 0.13f * longer;
    if (age < 0) return {};
    if (age < LeadSeconds) return {Phase::Lead, age / LeadSeconds};
    if (age < glow) return {calm ? Phase::Soft : age >= 0.075f * longer && age < 0.095f * longer ? Phase::Dim : Phase::Bright};
    if (age < 0.34f * longer) return {Phase::Glow, 1 - (age - glow) / (0.21f * longer)};
    return {};
}

LightningBolt::LightningBolt(Vec2 strike, float sky, bool big, const TexelArt::Chance& chance) : big(big) {
    const std::vector<Vec2> way = TexelArt::BoltPath({strike.x - 50 + 100 * chance(), sky}, strike, 0.16f, 16 / 3.f, chance);
    Thicken(TexelArt::Raster(way));
    AddHalo();
    // Fork looks three points ahead of its start and subtracts 4 from the unsigned size, so it
    // needs a path of some length. With 7 points the start is at most index 2, and it reads up to
    // index 5.
    if (way.size() > 6) Fork(way, chance);
}

// Broad above, thin where it strikes.
void LightningBolt::Thicken(const Cells& way) {
    Seen seen;
    const auto add = [&](int x, int y, float f) { if (Add(seen, x, y)) core.push_back({x, y, f}); };
    for (const TexelArt::PathCell& cell : way) {
        add(cell.x, cell.y, cell.f);
        // A usual bolt is two cells wide down to 0.65 of the way, then one; a big one has three
        // down to 0.45 and two down to 0.8.
        if (cell.f < (big ? 0.8f : 0.65f)) add(cell.x + 1, cell.y, cell.f);
        if (big && cell.f < 0.45f) add(cell.x - 1, cell.y, cell.f);
    }
}

void LightningBolt::AddHalo() {
    Seen seen;
    // With the core's cells marked as seen first, the halo gets only cells outside it, each once.
    for (const TexelArt::PathCell& cell : core) Add(seen, cell.x, cell.y);
    for (const TexelArt::PathCell& cell : core)
        for (int dy = -1; dy <= 1; ++dy)
            for (int dx = -1; dx <= 1; ++dx)
                if (Add(seen, cell.x + dx, cell.y + dy)) halo.push_back({cell.x + dx, cell.y + dy, cell.f});
}

void LightningBolt::Fork(const std::vector<Vec2>& way, const TexelArt::Chance& chance) {
    const auto between = [&](float low, float high) { return low + (high - low) * chance(); };
    const auto aside = [&](float low, float high) { const float side = chance() < 0.5f ? -1 : 1; return side * between(low, high); };
    const auto towards = [](float angle, float length) { return Vec2{std::cos(angle), std::sin(angle)} * length; };
    const int count = big ? 5 : chance() < 0.5f ? 3 : 2;
    const float longest = big ? 240 : 160, twigs = big ? 0.8f : 0.4f;
    for (int n = 0; n < count; ++n) {
        const std::size_t i = std::size_t(between(0.12f, 0.72f) * float(way.size() - 4));
        const Vec2 start = way[i], along = way[i + 3] - start;
        // A branch leaves the path's local direction by 0.35 to 0.85 radians, to either side.
        const float angle = std::atan2(along.y, along.x) + aside(0.35f, 0.85f), fork = float(i) / float(way.size());
        // Lower branches are shorter: halfway down the factor is 0.75, which gives a usual bolt
        // 17.5 to 40 texels.
        const float length = (1 - 0.5f * fork) * between(70, longest) / 3;
        const std::vector<Vec2> branch = TexelArt::BoltPath(start, start + towards(angle, length), 0.22f, 14 / 3.f, chance);
        branches.push_back({TexelArt::Raster(branch), fork, false});
        if (chance() >= twigs) continue;
        const Vec2 knot = branch[std::min(branch.size() - 1, std::size_t(between(0.3f, 0.6f) * float(branch.size())))];
        const float turn = angle + aside(0.3f, 0.7f);
        branches.push_back({TexelArt::Raster(TexelArt::BoltPath(knot, knot + towards(turn, length * between(0.3f, 0.5f)), 0.25f, 4,
                                                                chance)), fork + 0.05f, true});
    }
}

void LightningBolt::Draw(TexelLayer& layer, Moment now) const {
    // What of the cells is there yet, or still.
    const auto draw = [&](const Cells& cells, Color32 color, auto shows) {
        for (const TexelArt::PathCell& cell : cells)
            if (shows(cell)) layer.Put(cell.x, cell.y, color);
    };
    const auto all = [](const TexelArt::PathCell&) { return true; };
    const auto reached = [](float far) { return [far](const TexelArt::PathCell& cell) { return cell.f <= far; }; };
    // The threshold belongs to the cell's position, so as the cover sinks cells go out one after
    // another without flickering back.
    const auto dithered = [](float cover) { return [cover](const TexelArt::PathCell& cell) { return cover > TexelArt::BayerAt(cell.x, cell.y); }; };
    switch (now.phase) {
        case Phase::None: return;
        case Phase::Lead:
            draw(core, Blue, reached(now.progress));
            // A branch waits until the lead has passed its fork, then grows three times as fast:
            // forked at 0.3, it is complete at 0.63.
            for (const Branch& branch : branches)
                if (now.progress > branch.fork) draw(branch.cells, Deep, reached(3 * (now.progress - branch.fork)));
            return;
        case Phase::Bright:
            // Halo first and core last, so that the white line stays on top where cells overlap.
            draw(halo, big ? HaloBig : HaloSmall, all);
            for (const Branch& branch : branches) draw(branch.cells, branch.twig ? Twig : Light, all);
            return draw(core, White, all);
        case Phase::Soft:
            for (const Branch& branch : branches) draw(branch.cells, Blue, all);
            return draw(core, Pale, all);
        case Phase::Dim:
            for (const Branch& branch : branches) draw(branch.cells, Deep, all);
            return draw(core, Blue, all);
        case Phase::Glow:
            for (const Branch& branch : branches) draw(branch.cells, GlowBranch, dithered(0.6f * now.progress));
            return draw(core, GlowCore, dithered(now.progress));
    }
}

} // namespace Marrowvane
