/*
 * Paints the seed texel by texel from a fixed set of 576 fibres. The first Render builds the one
 * Shell, whose seeded draws give each fibre a tone and whose averages serve small sizes; later
 * calls only read it, so rows can be painted side by side. For a texel, Render turns the offset
 * from the centre into a place along and across the seed, asks Shell for the width there, and
 * writes rim, fibre tone or outline.
 */
#include "story/homeward/HomewardSeedArt.h"

#include "engine/core/Jobs.h"
#include "kit/Mulberry.h"
#include "kit/TT.h"

#include <array>
#include <vector>

namespace Marrowvane {
namespace {

constexpr int Fibres = 576;

// How light the seed is across: four stripes. s runs from −1 to 1.
float StripeAt(float s) {
    struct Stripe { float centre, halfWidth, strength; };
    constexpr Stripe stripes[] = {{-0.58f, 0.085f, 0.95f}, {-0.2f, 0.075f, 0.68f}, {0.2f, 0.085f, 0.95f}, {0.58f, 0.075f, 0.68f}};
    constexpr float shade = 0.06f, edge = 0.03f;
    float light = shade;
    // Full within halfWidth less edge, nothing beyond halfWidth plus edge: the first stripe is
    // full up to 0.055 from its centre and gone at 0.115.
    for (const Stripe& stripe : stripes)
        light = std::max(light, stripe.strength * SmoothStep(0, 1, (stripe.halfWidth + edge - std::abs(s - stripe.centre)) / (2 * edge)));
    return light;
}

// What the seed is made of. It never changes.
class Shell {
public:
    Shell() {
        // Average reads the tones that Spin lays down, so it must come second.
        Spin();
        Average();
        for (std::size_t i = 0; i < widths.size(); ++i) {
            const float a = float(i) / half - 1, inside = 1 - a * a;
            // The factor with a makes the end at 1 broader than the end at −1; both taper to 0 at
            // the tips.
            widths[i] = inside > 0 ? (1 + 0.14f * a) * std::pow(inside, 0.55f) : 0;
        }
    }

    // Half its width at a place along it, from −1 to 1.
    float WidthAt(float along) const {
        const float at = (along + 1) * half;
        return at <= 0 || at >= 2 * half ? 0 : widths[std::size_t(at)];
    }

    // The tone of its skin; `aside` runs from −1 to 1 over the width at this place.
    int ToneAt(float along, float aside, float zoom, float width, int column, int row) const {
        // The fibres bend and waver a little.
        const float bent = 0.03f * along * along + aside - 0.012f * along + 0.0025f * std::sin(14 * along + 40 * aside);
        const float place = Clamp((bent + 1) * 0.5f * Fibres, 0.f, float(Fibres - 1));
        // The full width is 576 fibres on 12 texels at a zoom of 1, hence 48 to a texel; at
        // ShellZoom it is one. The floor of 0.15 bounds the number near the tips.
        const float perTexel = 48 / (std::max(width, 0.15f) * zoom);
        return perTexel <= 1.25f ? FibreTone(std::size_t(place), along) : MixedTone(place, perTexel, column, row);
    }

private:
    static constexpr float half = 1024;
    struct Run { float frequency, threshold; };  // neighbouring fibres that share a tone and break at the same places

    // The order of the draws decides how the seed looks.
    void Spin() {
        Mulberry chance(9);
        for (int i = 0; i < Fibres;) {
            const float light = StripeAt((float(i) + 0.5f) * 2 / Fibres - 1);
            const bool stripe = light > 0.4f;
            const int length = int(3 * chance.Next()) + 1;
            const float kind = chance.Next();
            int tone = 0, count = length;
            const auto thin = [&](int of) {
                tone = of;
                count = chance.Next() < 0.3f ? 2 : 1;
            };
            if (stripe && kind < 0.12f) {
                count = 1;
            } else if (stripe) {
                // A light of 0.95 gives tones 2 to 3, one of 0.68 gives 1 to 3.
                tone = Clamp(RoundToInt(3 * light + 2 * (chance.Next() - 0.5f)), 0, 3);
                if (tone == 0) count = 1;
            } else if (kind < 0.16f) {
                thin(1);
            } else if (kind < 0.185f) {
                thin(2);
            }
            Run run{7 * chance.Next() + 3, 0};
            if (tone != 0) run.threshold = stripe ? 0.2f * chance.Next() + 0.12f : 0.25f * chance.Next() + 0.35f;
            // This inner loop is what moves i on, and the last run is cut at the end. Dark runs
            // are stored too, so that the number in runOf stays the index of its run.
            for (const int end = std::min(Fibres, i + count); i < end; ++i) {
                tones[std::size_t(i)] = tone;
                runOf[std::size_t(i)] = int(runs.size());
            }
            runs.push_back(run);
        }
    }

    // From afar, several fibres share a texel: each level holds the means of two of the level before.
    void Average() {
        levels.emplace_back();
        for (const int tone : tones) levels[0].push_back(float(tone) / 3);
        // 576 halves six times to 9, which makes seven levels.
        while (levels.back().size() > 9) {
            const std::vector<float>& finer = levels.back();
            std::vector<float> means;
            for (std::size_t i = 0; i + 1 < finer.size(); i += 2) means.push_back((finer[i] + finer[i + 1]) / 2);
            // This may move the vector that finer refers to, so it comes after the last read.
            levels.push_back(std::move(means));
        }
    }

    int FibreTone(std::size_t fibre, float along) const {
        const int tone = tones[fibre], run = runOf[fibre];
        if (tone == 0) return 0;
        const auto [frequency, threshold] = runs[std::size_t(run)];
        // Fibres of a run share the offset 17.3 * run, so they darken by one tone at the same
        // places; a higher threshold means more gaps.
        return HomewardSeedArt::Noise1(17.3f * float(run) + frequency * along) < threshold ? tone - 1 : tone;
    }

    int MixedTone(float place, float perTexel, int column, int row) const {
        // 12 fibres to a texel give level 3, whose entries are means of 8: place 300 falls in
        // entry 37, fibres 296 to 303.
        const int level = Clamp(int(std::log2(perTexel)), 1, int(levels.size()) - 1);
        const std::vector<float>& means = levels[std::size_t(level)];
        const float dither = level < 3 ? 0.9f : level < 5 ? 0.5f : 0;
        const float v = means[std::min(means.size() - 1, std::size_t(place / float(1 << level)))] * 3 + dither * (TT::BayAt(column, row) - 0.5f);
        return (v > 0.5f) + (v > 1.4f) + (v > 2.2f);
    }

    std::array<float, 2 * std::size_t(half) + 1> widths{};
    std::array<int, Fibres> tones{}, runOf{};
    std::vector<Run> runs;
    std::vector<std::vector<float>> levels;
};

// Now and then a texel is a tone lighter or darker than its fibre.
int Flicker(int tone, float grain, int column, int row) {
    const float h = TT::H2(column + 7, row + 13);
    // Only dark tones go up and only light ones down, so the result stays a valid index into Tone.
    if (h < 0.011f * grain && tone <= 1) return tone + 1;
    return tone > 1 && h >= 1 - 0.004f * grain ? tone - 1 : tone;
}

} // namespace

float HomewardSeedArt::Noise1(float x) {
    const int i = FloorToInt(x);
    return LerpUnclamped(TT::H2(i, 91), TT::H2(i + 1, 91), SmoothStep(0, 1, x - float(i)));
}

float HomewardSeedArt::Noise2(float x, float y) {
    const int i = FloorToInt(x), j = FloorToInt(y);
    const float fx = SmoothStep(0, 1, x - float(i)), fy = SmoothStep(0, 1, y - float(j));
    return LerpUnclamped(LerpUnclamped(TT::H2(i, j), TT::H2(i + 1, j), fx), LerpUnclamped(TT::H2(i, j + 1), TT::H2(i + 1, j + 1), fx), fy);
}

void HomewardSeedArt::Render(std::span<Color32> texels, int width, int height, const View& view) {
    static const Shell shell;
    constexpr float texel = TexelUnits, rimlessZoom = 6;
    constexpr int mid = 2, deep = 1;
    // The longer half serves both ways, so the box holds at every tilt; the extra 8 leave room for
    // the outline.
    const float halfLength = HalfLength * view.zoom, halfWidth = HalfWidth * view.zoom, reach = std::max(halfLength, halfWidth) + 8;
    const Vec2 from = (view.centre - Vec2{reach, reach}) / texel, to = (view.centre + Vec2{reach, reach}) / texel;
    const int top = std::max(0, FloorToInt(from.y)), bottom = std::min(height - 1, CeilToInt(to.y));
    const int left = std::max({0, view.firstColumn, FloorToInt(from.x)}), right = std::min({width - 1, view.lastColumn, CeilToInt(to.x)});
    if (top > bottom || left > right) return;
    const float sine = std::sin(view.tilt), cosine = std::cos(view.tilt);

    Jobs::For(bottom - top + 1, 8, [&](int first, int end) {
        for (int row = top + first; row < top + end; ++row)
            for (int column = left; column <= right; ++column) {
                const Vec2 d = Vec2{float(column) + 0.5f, float(row) + 0.5f} * texel - view.centre;
                const float along = (cosine * d.y - sine * d.x) / halfLength, aside = (sine * d.y + cosine * d.x) / halfWidth;
                if (std::abs(along) >= 1.1f) continue;
                const float edge = shell.WidthAt(along);
                Color32& out = texels[std::size_t(row) * std::size_t(width) + std::size_t(column)];
                if (std::abs(aside) < edge) {
                    // The nearest edge, sideways or towards the tip, in thirds of a texel: a rough
                    // measure, enough for a rim one texel wide.
                    const float toEdge = std::min(halfWidth * (edge - std::abs(aside)), 0.55f * halfLength * (1 - std::abs(along)));
                    if (view.zoom < rimlessZoom && toEdge < texel) {
                        out = TT::Tone[aside < 0 ? mid : deep];
                    } else {
                        // edge is above 0 here, since the size of aside is below it, so the
                        // division holds.
                        const int tone = shell.ToneAt(along, aside / edge, view.zoom, edge, column, row);
                        out = TT::Tone[view.grain > 0 ? Flicker(tone, view.grain, column, row) : tone];
                    }
                } else if (std::abs(along) < 1.07f && std::abs(aside) < edge + texel / halfWidth) {
                    // aside counts in half widths, so texel / halfWidth is one texel beyond the
                    // skin.
                    out = TT::Ink;
                }
            }
    });
}

} // namespace Marrowvane
