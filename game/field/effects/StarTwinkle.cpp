/*
 * Makes single bright texels of resting grade 5 pieces flash for a moment, at most two at a time.
 * About every quarter of a second a free slot may take a random piece that has no spark yet, and
 * one of its star points, which are worked out once for a sprite and then reused. Live sparks are
 * stepped each frame, stay on their host as it moves, and end early when it no longer qualifies.
 */
#include "effects/StarTwinkle.h"

#include "engine/picture/Renderer.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutleryOutline.h"
#include "effects/art/FxArt.h"
#include "kit/TexelArt.h"
#include "platform/GameSettings.h"
#include "progression/VoidPerks.h"
#include "run/AscensionSystem.h"
#include "run/CutleryTable.h"

#include <map>

namespace Marrowvane {
namespace {

constexpr double Every = 0.25;
constexpr float Seconds = 0.7f;
constexpr int SortingOrder = 840, StarGrade = 5;

// The same number for the same pixel, 0 to 1.
float StarHash(std::uint32_t x, std::uint32_t y) {
    // Unsigned arithmetic wraps, so coordinates of any size will do, and the shifts bind tighter
    // than the xors.
    std::uint32_t h = y * 668265263u + x * 374761393u - 2048144777u;
    h = (h ^ h >> 13) * 1274126177u;
    return float(h ^ h >> 16) * 0x1p-32f;
}

std::vector<Vec2> FindStars(const Sprite& sprite, const TexelImage& picture, float embedded) {
    std::vector<Vec2> stars;
    const Rect& rect = sprite.PixelRect();
    const int left = RoundToInt(rect.x), bottom = RoundToInt(rect.y);
    // y counts from the bottom while the picture's rows count from the top, hence the flip in At.
    // The embedded part and a little above it are left out: a share of 0.25 and a height of 42
    // start the scan at row 10 + 3 = 13.
    for (int y = CeilToInt(embedded * float(picture.H - 2)) + 3; y < picture.H; ++y)
        for (int x = 0; x < picture.W; ++x) {
            const Color32 c = picture.At(x, picture.H - 1 - y);
            const float light = Luminance(c) / 255;
            // The hash takes the sprite's offset in its texture too, so each scan finds the same
            // stars; about 6 in 100 bright, opaque texels pass.
            if (c.a >= 128 && light >= 0.16f && StarHash(std::uint32_t(left + x), std::uint32_t(bottom + y)) < 0.06f)
                stars.push_back((Vec2{float(x) + 0.5f, float(y) + 0.5f} - sprite.PivotPixels()) / sprite.PixelsPerUnit());
        }
    return stars;
}

} // namespace

void StarTwinkle::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &StarTwinkle::ClearAll);
    const FxArt::Sheet gleam = FxArt::Gleam();
    const float cell = float(gleam.picture->Width() / gleam.frames);
    for (std::size_t i = 0; i < frames.size(); ++i) {
        frames[i] = Sprite::Create(gleam.picture, {float(i) * cell, 0, cell, cell}, {0.5f, 0.5f}, FxArt::PixelsPerUnit);
    }
    for (Spark& spark : sparks) {
        spark.renderer = Node::Create("StarTwinkle", &GetNode())->Add<SpriteRenderer>();
        spark.renderer->SetOrder(SortingOrder);
        spark.renderer->color = CutleryOutline::StarColor();
        spark.renderer->SetEnabled(false);
    }
    candidates.reserve(64);
}

const std::vector<Vec2>& StarTwinkle::StarsOf(const CutleryInstance& piece) {
    static const std::vector<Vec2> none;
    // Lists are never dropped, and a std::map doesn't move its values when it grows, so a returned
    // reference stays valid.
    static std::map<std::int64_t, std::vector<Vec2>> known;
    Sprite* sprite = piece.visualRenderer ? piece.visualRenderer->GetSprite() : nullptr;
    if (!sprite || !piece.def) return none;
    const auto [at, fresh] = known.try_emplace(sprite->Id());
    // The empty list is in the map by now, so a sprite without a texel image is tried once and
    // then has no stars.
    if (fresh)
        if (const TexelImage* picture = TexelImage::Of(sprite)) at->second = FindStars(*sprite, *picture, piece.def->embedFraction);
    return at->second;
}

bool StarTwinkle::MaySparkle(const CutleryInstance* piece) {
    return piece && piece->ActiveAndEnabled() && piece->Resting() && piece->ShownGrade() == StarGrade;
}

void StarTwinkle::LateUpdate() {
    const double now = Time::Now();
    int shown = 0;
    for (Spark& spark : sparks) {
        if (!spark.live) continue;
        const float age = float(now - spark.born) / Seconds;
        // Asked before Show, which reads the host and must not meet one that is gone.
        if (age >= 1 || !MaySparkle(spark.host)) {
            End(spark);
            continue;
        }
        Show(spark, age);
        ++shown;
    }
    if (now < next) return;
    next = now + Every;
    // Perk and settings hold back new sparks only; a live one still plays to its end.
    if (shown < int(sparks.size()) && VoidPerks::MergeBreak >= 1 && GameSettings::Motion() <= 1 && !GameSettings::ReduceFlashing()) Begin();
}

void StarTwinkle::Begin() {
    candidates.clear();
    for (CutleryInstance* piece : CutleryInstance::Active)
        if (MaySparkle(piece)
            && std::none_of(sparks.begin(), sparks.end(), [&](const Spark& spark) { return spark.live && spark.host == piece; }))
            candidates.push_back(piece);
    if (candidates.empty()) return;
    CutleryInstance* host = candidates[std::size_t(Random::Range(0, int(candidates.size())))];
    const std::vector<Vec2>& stars = StarsOf(*host);
    Spark* spark = !sparks[0].live ? &sparks[0] : &sparks[1];
    // The assignment below replaces the whole slot, so the renderer has to be handed back to it.
    if (stars.empty() || spark->live) return;
    *spark = {spark->renderer, host, stars[std::size_t(Random::Range(0, int(stars.size())))], Time::Now(), true};
    spark->renderer->SetEnabled(true);
    Show(*spark, 0);
}

void StarTwinkle::Show(Spark& spark, float age) {
    // Five frames of 0.14 seconds each: an age of 0.5 gives int(2.5), the third one, where the
    // gleam is widest.
    spark.renderer->SetSprite(frames[std::size_t(std::min(int(age * 5), 4))]);
    spark.renderer->GetNode().SetPosition(spark.host->visual->ToWorld(spark.at));
}

void StarTwinkle::End(Spark& spark) {
    spark.live = false;
    spark.host = nullptr;
    spark.renderer->SetEnabled(false);
}

void StarTwinkle::ClearAll() {
    for (Spark& spark : sparks) End(spark);
}

} // namespace Marrowvane
