/*
 * Prepares the sprites and shader values that give the cutlery its outline and grade colours. Boot
 * drops what earlier calls cached, then publishes the outline colour and both ramps. Padded makes
 * a sprite with room around the body: its pixels go into a bordered texture, one for each source
 * texture, and MarkOutline writes into the transparent ones where the outline runs. Both caches go
 * by the source's id and last until the next Boot. UpdateCrowd changes the outline's alpha with
 * the number of pieces, and Apply publishes it.
 */
#include "cutlery/CutleryOutline.h"

#include "engine/picture/Material.h"
#include "engine/picture/Sprite.h"
#include "platform/GameSettings.h"

#include <unordered_map>

namespace Marrowvane {
namespace {

// Border exceeds Margin, so even a sprite at the edge of its texture keeps a texel beyond its
// widened rectangle.
constexpr int Margin = 1, Border = 2;
constexpr float FullAlpha = 0.8f, CrowdAlphaFloor = 0.25f, CrowdFromCount = 40, CrowdToCount = 150;
float crowdAlpha = FullAlpha;

// Five shades each, darkest first: steel, blue, violet, gold.
constexpr const char* GradeRamp[] = {
    "#252f3a", "#5c6b7a", "#9cadbd", "#c7d3de", "#ffffff", "#1a2e4c", "#2b5180", "#4378ad", "#75acd2", "#d9efff",
    "#2f1d4a", "#563576", "#7c549e", "#b18ec7", "#efe4ff", "#502e19", "#80521e", "#aa7d25", "#cfb660", "#fff5da",
};
// Night and white, five shades each; the colour of the stars; the outlines of both.
constexpr const char* GradeRamp2[] = {
    "#09090f", "#11142a", "#191d3a", "#2f3760", "#e6e8ff", "#8e8e94", "#edece8", "#edece8", "#edece8", "#0b0b0d",
    "#f6efd2", "#7f88b8", "#0b0b0d",
};

std::unordered_map<std::int64_t, Ref<Sprite>> padded;     // by the source's id
std::unordered_map<std::int64_t, Ref<Texture>> bordered;

template <std::size_t N> void Publish(ShaderId id, const char* const (&colors)[N]) {
    Vec4 ramp[N];
    for (std::size_t i = 0; i < N; ++i) {
        Color color;
        Color::Parse(colors[i], color);
        ramp[i] = {color.r, color.g, color.b, color.a};
    }
    GlobalShaderValues().SetVectors(id, ramp);
}

// Every pixel of the outline would else ask for its four neighbours. What is transparent has room for the answer.
void MarkOutline(Texture& texture, const Rect& place) {
    const int left = int(place.x), bottom = int(place.y), right = int(place.Right()), top = int(place.Top()), width = texture.Width();
    const std::span<Color32> pixels = texture.Pixels();
    // Outside the rectangle nothing is solid, so a neighbour there is never looked up. The marks
    // below have alpha 0, so a pixel already written can't turn solid for a later one.
    const auto solid = [&](int x, int y) { return x >= left && x < right && y >= bottom && y < top && pixels[std::size_t(y * width + x)].a >= 128; };
    for (int y = bottom; y < top; ++y)
        for (int x = left; x < right; ++x) {
            if (solid(x, y)) continue;
            const bool besideOrBelow = solid(x - 1, y) || solid(x + 1, y) || solid(x, y + 1), onTop = solid(x, y - 1);
            pixels[std::size_t(y * width + x)] = {besideOrBelow ? 255 : 0, onTop ? 255 : 0, 0, 0};
        }
    texture.Apply();
}

} // namespace

void CutleryOutline::Boot() {
    for (auto& [id, sprite] : padded) {
        // Where no border could be made, the source itself stands here.
        if (sprite && sprite->Id() != id) Destroy(sprite);
    }
    for (auto& [id, texture] : bordered) Destroy(texture);
    padded.clear();
    bordered.clear();
    // Removed first, so that a repeated Boot doesn't leave Apply registered twice.
    GameSettings::OnChanged.Remove(&CutleryOutline::Apply);
    GameSettings::OnChanged.Add(&CutleryOutline::Apply);
    crowdAlpha = FullAlpha;
    Apply();
    ApplyGradeRamp();
}

void CutleryOutline::Apply() {
    static const ShaderId outline("_CutleryOutlineColor");
    GlobalShaderValues().SetColor(outline, GameSettings::CutleryOutline() ? Color::White().WithAlpha(crowdAlpha) : Color::Clear());
}

void CutleryOutline::UpdateCrowd(int pieces) {
    // Logarithmic, so each doubling of the pieces between 40 and 150 fades the outline by the same
    // step. With 77 pieces crowd is about 0.5 and alpha about 0.53.
    const float crowd = pieces <= CrowdFromCount ? 0 : Clamp01(std::log(float(pieces) / CrowdFromCount) / std::log(CrowdToCount / CrowdFromCount));
    const float alpha = FullAlpha + (CrowdAlphaFloor - FullAlpha) * crowd;
    if (std::abs(alpha - crowdAlpha) < 0.01f) return;
    crowdAlpha = alpha;
    Apply();
}

void CutleryOutline::ApplyGradeRamp() {
    Publish("_CutleryGradeRamp", GradeRamp);
    Publish("_CutleryGradeRamp2", GradeRamp2);
}

Color CutleryOutline::StarColor() {
    Color star;
    // Entries 0 to 4 are night, 5 to 9 white; 10 is the stars, before the two outlines.
    Color::Parse(GradeRamp2[10], star);
    return star;
}

float CutleryOutline::GradeVertexR(int grade) {
    // Grades from 4 up share the last red; GradeVertexB tells them apart.
    constexpr float Red[] = {1, 0.9f, 0.75f, 0.48f, 0.15f};
    return Red[Clamp(grade, 0, 4)];
}

Sprite* CutleryOutline::Padded(Sprite* source) {
    if (!source) return nullptr;
    Ref<Sprite>& known = padded[source->Id()];
    if (known) return known;
    // Cached before the copy is tried: a source that can't get a border is answered with itself
    // from then on.
    known = source;
    Texture* from = source->GetTexture();
    Texture* to = Bordered(from);
    if (!to) return source;
    const Rect& place = source->PixelRect();
    from->CopyTo(*to, int(place.x), int(place.y), int(place.width), int(place.height), int(place.x) + Border, int(place.y) + Border);
    const Rect wider{place.x + Border - Margin, place.y + Border - Margin, place.width + 2 * Margin, place.height + 2 * Margin};
    MarkOutline(*to, wider);
    // The pivot moves with the body. For 16 × 16 pixels with the pivot at 8, (8 + 1) / 18 is again
    // the middle.
    const Vec2 pivot = (source->PivotPixels() + Vec2{Margin, Margin}) * Vec2{1 / wider.width, 1 / wider.height};
    known = Sprite::Create(to, wider, pivot, source->PixelsPerUnit());
    known->name = source->name + "_outline";
    return known;
}

Texture* CutleryOutline::Bordered(Texture* source) {
    if (!source || source->Format() != TextureFormat::Rgba8) return nullptr;
    Ref<Texture>& known = bordered[source->Id()];
    if (!known) {
        known = Texture::Create(source->Width() + 2 * Border, source->Height() + 2 * Border);
        known->name = source->name + "_outline";
    }
    return known;
}

void CutleryOutline::BodyUvRange(const Sprite* drawn, const Sprite* source, float& min, float& range) {
    const bool isPadded = drawn && drawn != source && drawn->PixelRect().height > 0;
    // A drawn sprite 18 pixels high has its body from 1/18 on, over 16/18 of the height. An
    // unpadded one gives 0 and 1.
    min = isPadded ? float(Margin) / drawn->PixelRect().height : 0;
    range = std::max(1 - 2 * min, 1e-4f);
}

} // namespace Marrowvane
