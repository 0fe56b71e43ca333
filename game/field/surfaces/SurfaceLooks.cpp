/*
 * Averages the pixels of a fruit's rind and flesh pictures and keeps what is derived from them:
 * colour statistics, palette index textures and sixteen-colour ramps. StatsFor feeds ComputeStats,
 * and its result is what RampFor and RampColorsFor expect as their stats; both go through
 * FindRamp. Everything lives in one store keyed by texture ids, so a changed picture under the
 * same id isn't noticed until ResetStatics.
 */
#include "surfaces/SurfaceLooks.h"

#include "engine/picture/Texture.h"
#include "run/LevelTable.h"

#include <algorithm>
#include <map>
#include <set>
#include <tuple>

namespace Marrowvane {
namespace {

// A missing texture counts as id 0, so keys can be built without a null check.
std::int64_t IdOf(const Texture* texture) { return texture ? texture->Id() : 0; }

struct Ramp { SurfaceRamps::Ramp16 colors; Owned<Texture> texture; };
struct Store {
    std::map<std::pair<std::int64_t, std::int64_t>, SurfaceLooks::FruitStats> stats;
    std::map<std::int64_t, Owned<Texture>> indices;
    std::map<std::tuple<std::int64_t, std::int64_t, SurfaceStyle, SurfaceTierId>, Ramp> ramps;
    std::set<std::int64_t> warned;
};
Store& Known() {
    // Allocated and never deleted, so the textures it owns aren't destroyed during static
    // destruction at exit.
    static auto& store = *new Store;
    return store;
}

bool Readable(const Texture* texture) {
    if (!texture) return false;
    if (texture->Readable()) return true;
    // insert reports true only for a new id, which limits the warning to one per texture.
    if (Known().warned.insert(texture->Id()).second)
        Log::Warning("SurfaceRenderer: 텍스처 '{}'가 isReadable이 아니라 파편색 · 속살 대표색 · 팔레트 색인이 폴백된다. 임포트 설정에서 Read/Write를 켤 것.", texture->name);
    return false;
}

// A sum of pixels, both as stored and as light.
struct Sum {
    double stored[3] = {}, light[3] = {};
    int count = 0;
    void Add(Color32 c) {
        const std::uint8_t channels[3] = {c.r, c.g, c.b};
        for (int i = 0; i < 3; ++i) {
            stored[i] += channels[i];
            light[i] += SrgbToLinear(channels[i] / 255.0);
        }
        ++count;
    }
    Color Stored() const {
        const double k = std::max(count, 1) * 255.0;
        return {float(stored[0] / k), float(stored[1] / k), float(stored[2] / k), 1};
    }
    Vec4 Light() const {
        const double k = std::max(count, 1);
        return {float(light[0] / k), float(light[1] / k), float(light[2] / k), 1};
    }
};

double LightOf(Color32 c) { return 0.299 * SrgbToLinear(c.r / 255.0) + 0.587 * SrgbToLinear(c.g / 255.0) + 0.114 * SrgbToLinear(c.b / 255.0); }

} // namespace

SurfaceLooks::FruitStats SurfaceLooks::ComputeStats(const Texture* rind, const Texture* flesh) {
    FruitStats stats;
    // One unreadable picture is enough to leave both at the default greys.
    if (!Readable(rind) || !Readable(flesh)) return stats;

    Sum all;
    double rindLight = 0;
    for (Color32 c : rind->Pixels()) {
        all.Add(c);
        rindLight += LightOf(c);
    }
    rindLight /= std::max(all.count, 1);
    stats.rindAvg = all.Stored();
    const auto linear = [](float v) { return float(SrgbToLinear(v)); };
    // Taken from the stored average, unlike the flesh, which is averaged as light. Half black and
    // half white gives 0.214 this way, but 0.5 the other.
    stats.rindAvgLinear = {linear(stats.rindAvg.r), linear(stats.rindAvg.g), linear(stats.rindAvg.b), 1};

    std::vector<double> lights;
    std::ranges::transform(flesh->Pixels(), std::back_inserter(lights), LightOf);
    const auto darker = std::ranges::count_if(lights, [&](double light) { return light < rindLight; });
    // Doubled, so a quarter of darker pixels gives 0.5 and a half already gives 1.
    stats.fleshFlatten = Clamp01(2 * float(darker) / float(lights.size()));

    // A copy is sorted because lights must stay in pixel order for the loop below.
    std::vector<double> sorted = lights;
    std::ranges::sort(sorted);
    const double median = sorted[sorted.size() / 2];
    Sum bright;
    // Equal values count as bright, so a flesh of one flat colour uses all its pixels.
    for (std::size_t i = 0; i < lights.size(); ++i)
        if (lights[i] >= median) bright.Add(flesh->Pixels()[i]);
    stats.fleshAvg = bright.Stored();
    stats.fleshAvgLinear = bright.Light();
    return stats;
}

const SurfaceLooks::FruitStats& SurfaceLooks::StatsFor(const FruitDef& fruit) {
    const Texture *rind = fruit.rindTexture, *flesh = fruit.fleshTexture;
    // Defaults from unreadable pictures are kept too and not tried again.
    const auto [found, fresh] = Known().stats.try_emplace({IdOf(rind), IdOf(flesh)});
    if (fresh) found->second = ComputeStats(rind, flesh);
    return found->second;
}

Texture* SurfaceLooks::PaletteIndexFor(const Texture* texture) {
    if (!texture) return nullptr;
    Owned<Texture>& index = Known().indices[texture->Id()];
    // An empty slot is tried again at the next call, unlike the statistics.
    if (!index && Readable(texture)) index = SurfaceRamps::BakePaletteIndex(*texture);
    return index;
}

static Ramp& FindRamp(const Texture* rind, const Texture* flesh, SurfaceStyle style, SurfaceTierId tier, const SurfaceLooks::FruitStats& stats) {
    // The key leaves out stats: the first caller's values decide the ramp, and later ones are
    // ignored.
    Ramp& ramp = Known().ramps[{IdOf(rind), IdOf(flesh), style, tier}];
    if (!ramp.texture) {
        ramp.colors = SurfaceRamps::Build(stats.rindAvgLinear, stats.fleshAvgLinear, style, tier);
        ramp.texture = SurfaceRamps::BakeRampTexture(ramp.colors, fmt::format("ramp {} {} {}", rind ? rind->name : "?", Enum::Name(style), Enum::Name(tier)));
    }
    return ramp;
}

Texture* SurfaceLooks::RampFor(const Texture* rind, const Texture* flesh, SurfaceStyle style, SurfaceTierId tier, const FruitStats& stats) {
    return FindRamp(rind, flesh, style, tier, stats).texture;
}

const SurfaceRamps::Ramp16& SurfaceLooks::RampColorsFor(const Texture* rind, const Texture* flesh, SurfaceStyle style,
                                                        SurfaceTierId tier, const FruitStats& stats) {
    return FindRamp(rind, flesh, style, tier, stats).colors;
}

// References from StatsFor and RampColorsFor end here, so holders must fetch them again.
void SurfaceLooks::ResetStatics() { Known() = {}; }

} // namespace Marrowvane
