/*
 * Draws dashed rings from a picture of a single dash, which the renderer repeats around the
 * middle. Fit bakes that picture and has to come before Place, which hands the sprite and the
 * number of dashes to a renderer. Place stores each ring in screen coordinates, and Finish
 * positions them and switches off renderers that weren't used. BeforeDrawing repeats the
 * positioning for the main camera, so a ring stays at its place on the screen even if the camera
 * has moved since.
 */
#include "input/CursorRings.h"

#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "effects/BossZoomFx.h"
#include "kit/UiScale.h"
#include "run/Homeward.h"

namespace Marrowvane {

void CursorRings::Open(SpriteRenderer* ring, Color color) {
    mainRing = ring;
    // Without a main ring there is also no model for further ones: RendererOf returns null and
    // Place draws nothing.
    if (!ring) return;
    ring->color = color;
    ring->SetOrder(SortingOrder);
}

void CursorRings::Close() {
    sprite.Reset();
    texture.Reset();
    builtRadius = -1;
}

// --- The picture ---

void CursorRings::Fit(float radius) {
    const int height = Screen::Height(), scale = UiScale::N();
    // Baking is costly, so the picture is kept until the radius, the screen's height or the
    // interface scale changes.
    if (sprite && Approximately(radius, builtRadius) && height == builtScreenHeight && scale == builtScale) return;
    const Camera* camera = Camera::Main();
    // The zoom is divided out, since PlaceAll scales the nodes by the same factor. At a height of
    // 1080, a halfHeight of 5 with factor 1 and one of 10 with factor 2 both give 108, so zooming
    // needs no new picture.
    const float pixelsAUnit = camera ? float(height) / (2 * camera->halfHeight / BossZoomFx::ZoomFactor(camera)) : 108;
    const float canvasPixel = UiScale::ScreenPerCanvas(), pixels = std::max(1.f, pixelsAUnit * radius);
    // A ring of 54 pixels radius is about 339 around; with a period of 16 that makes 21 dashes.
    // The period is held at 8 pixels or more, and the count at minDashes or more.
    dashes = std::max(look.minDashes, RoundToInt(pixels * 2 * Pi / std::max(8.f, canvasPixel * look.dashPeriodPixels)));
    sprite = BakeDash(TextureSize(2 * pixels), canvasPixel * look.whitePixels / pixels, canvasPixel * look.outlinePixels / pixels, dashes, look.dashDuty);
    texture = sprite->GetTexture();
    if (mainRing) mainRing->SetSprite(sprite), mainRing->copies = dashes;
    builtRadius = radius;
    builtScreenHeight = height;
    builtScale = scale;
}

// Rounds up to steps of 32 with 2 pixels to spare: 108 gives 110 / 32, so 4 steps and 128. The
// result stays between 64 and 2048.
int CursorRings::TextureSize(float diameterPx) { return Clamp(CeilToInt((diameterPx + 2) / 32), 2, 64) * 32; }

namespace {

// Each dash is a capsule that lies along the ring's middle. Places count from there, and the picture reaches from −1 to 1.
struct Dashes {
    static constexpr float Outer = 0.995f;
    // Lengths are fractions of half the picture. band and white are half widths measured from the
    // centre line at middle, straight is half the length of a dash without its round ends, and
    // soft is 1.2 pixels of edge.
    float half, inner, band, white, middle, period, straight, soft;

    Dashes(int size, float whiteWidth, float outlineWidth, int count, float duty) {
        half = float(size - 1) / 2;
        // From outside to inside come outline, white and outline. An outline of 0.02 and a white
        // of 0.04 put inner at 0.915, band at 0.04 and white at 0.02.
        inner = Outer - 2 * outlineWidth - whiteWidth;
        band = (Outer - inner) / 2;
        white = std::max(0.f, band - outlineWidth);
        middle = (inner + Outer) / 2;
        period = 2 * Pi / float(std::max(count, 1));
        // The round ends add band on each side, so it is subtracted to keep the whole dash at its
        // duty. A dash too short for that becomes a plain disc.
        straight = std::max(0.f, period * duty * middle / 2 - band);
        soft = 1.2f / half;
    }

    Color32 At(float x, float y, float angle) const {
        // across is the distance from the centre line and along the arc length beyond the straight
        // part; together they give the distance to the capsule's axis.
        const float across = std::sqrt(x * x + y * y) - middle, along = std::max(0.f, middle * std::abs(angle) - straight);
        const float distance = std::sqrt(across * across + along * along);
        // Both edges are at half strength exactly on the border and fade over the width of soft.
        const float alpha = Clamp01((band - distance) / soft + 0.5f), whiteness = Clamp01((white - distance) / soft + 0.5f);
        const int grey = alpha > 1e-4f ? RoundToInt(whiteness * 235 + 20) : 0;
        return {grey, grey, grey, RoundToInt(alpha * 255)};
    }
};

Texture* Upload(int width, int height, std::span<const Color32> pixels) {
    Texture* texture = Texture::Create(width, height, TextureFormat::Rgba8, Filter::Bilinear);
    texture->name = "CursorRing";
    texture->UploadBottomFirst(pixels);
    return texture;
}

} // namespace

// Only the band itself is visited.
Sprite* CursorRings::Bake(int size, float whiteWidth, float outlineWidth, int dashes, float duty) {
    const Dashes look(size, whiteWidth, outlineWidth, dashes, duty);
    std::vector<Color32> pixels(std::size_t(size) * std::size_t(size));
    // Half the width of a circle of this radius at a height.
    const auto chord = [](float radius, float y) { return radius > 0 ? radius * radius - y * y : -1; };
    const float half = look.half;
    for (int row = 0; row < size; ++row) {
        const float y = (float(row) - half) / half, wide = chord(look.Outer + 2 * look.soft, y), hole = chord(look.inner - look.soft, y);
        if (wide <= 0) continue;
        const int from = std::max(0, FloorToInt(half - half * std::sqrt(wide))), to = std::min(size - 1, CeilToInt(half + half * std::sqrt(wide)));
        // Rows that miss the hole get a start of size and an end of 0, so the test below never
        // skips anything there.
        const int holeFrom = hole > 0 ? CeilToInt(half - half * std::sqrt(hole)) : size, holeTo = hole > 0 ? FloorToInt(half + half * std::sqrt(hole)) : 0;
        for (int column = from; column <= to; ++column) {
            if (column > holeFrom && column < holeTo) {
                // The loop's own step then lands on holeTo, the first column on the far side of
                // the hole.
                column = holeTo - 1;
                continue;
            }
            const float x = (float(column) - half) / half, angle = std::atan2(y, x);
            // Takes off whole periods, which leaves the angle to the middle of the nearest dash.
            pixels[std::size_t(row * size + column)] = look.At(x, y, angle - Round(angle / look.period) * look.period);
        }
    }
    return Sprite::Create(Upload(size, size, pixels), {0.5f, 0.5f}, float(size));  // one unit across
}

// Its pivot is the middle of the ring, far outside.
Sprite* CursorRings::BakeDash(int size, float whiteWidth, float outlineWidth, int dashes, float duty) {
    const Dashes look(size, whiteWidth, outlineWidth, dashes, duty);
    // Half the angle a dash covers, with its round end and soft edge, but at most half a period,
    // where the next copy begins.
    const float half = look.half, end = std::min((look.straight + look.band + look.soft) / look.middle, look.period / 2);
    // The leftmost point is the inner edge at the dash's end, the rightmost the outer edge at
    // angle 0. One more pixel on each side keeps the border empty for filtering.
    const int left = FloorToInt(half + half * (look.inner - look.soft) * std::cos(end)) - 1, right = CeilToInt(half + half * (look.Outer + look.soft)) + 1;
    // The dash lies symmetrically about the horizontal axis, so the bottom mirrors the top: with a
    // size of 128, a top of 70 gives 57.
    const int top = CeilToInt(half + half * (look.Outer + look.soft) * std::sin(end)) + 1, bottom = size - 1 - top;
    const int width = right - left + 1, height = top - bottom + 1;
    std::vector<Color32> pixels(std::size_t(width) * std::size_t(height));
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            const float x = (float(left + column) - half) / half, y = (float(bottom + row) - half) / half, angle = std::atan2(y, x);
            if (std::abs(angle) <= look.period / 2) pixels[std::size_t(row * width + column)] = look.At(x, y, angle);
        }
    const float centre = float(size) / 2;
    // The ring's middle as a fraction of the cropped picture: a centre of 64, a left of 100 and a
    // width of 28 give -36 / 28, about -1.29. Passing the full size as pixels per unit keeps the
    // whole ring one unit across.
    return Sprite::Create(Upload(width, height, pixels), {(centre - float(left)) / float(width), (centre - float(bottom)) / float(height)}, float(size));
}

// --- The places ---

SpriteRenderer* CursorRings::RendererOf(int ring) {
    if (ring == 0 || !mainRing) return mainRing;
    // Further renderers are made when first needed and then kept. They take over the main ring's
    // parent, layer and material, so they draw alike.
    while (int(extraRings.size()) < ring) {
        Node* node = Node::Create(fmt::format("TouchRing{}", extraRings.size() + 1), mainRing->GetNode().Parent());
        node->layer = mainRing->GetNode().layer;
        auto* extra = node->Add<SpriteRenderer>();
        extra->SetMaterial(mainRing->GetMaterial());
        extra->SetOrder(SortingOrder);
        extraRings.push_back(extra);
    }
    return extraRings[std::size_t(ring - 1)];
}

void CursorRings::Place(Vec2 world, float radius, Color color) {
    SpriteRenderer* renderer = Full() ? nullptr : RendererOf(placed);
    if (!renderer) return;
    const Camera* camera = Camera::Main();
    rings[std::size_t(placed++)] = {camera ? camera->WorldToScreen(world) : world, 2 * radius};
    renderer->SetEnabled(true);
    renderer->SetSprite(sprite);
    renderer->copies = dashes;
    renderer->color = color;
}

void CursorRings::Finish() {
    // Clearing the count here also switches off, below, the renderers that Place had just enabled.
    if (Homeward::HandRests()) placed = 0;
    if (const Camera* camera = Camera::Main()) PlaceAll(*camera);
    if (placed == 0 && mainRing) mainRing->SetEnabled(false);
    // extraRings[i] shows ring i + 1, so with 3 rings placed the first unused entry is 2, and with
    // 0 or 1 it is 0.
    for (std::size_t i = std::size_t(std::max(placed - 1, 0)); i < extraRings.size(); ++i)
        if (extraRings[i]) extraRings[i]->SetEnabled(false);
}

void CursorRings::BeforeDrawing(Camera* camera) {
    if (camera && placed > 0 && camera == Camera::Main()) PlaceAll(*camera);
}

void CursorRings::PlaceAll(const Camera& camera) {
    // The remainder is taken in double before the cast, so the turn stays smooth however long the
    // game runs.
    const float zoom = BossZoomFx::ZoomFactor(&camera), turn = float(-std::fmod(look.rotateDegreesPerSecond * Time::Real(), 360.0));
    for (int i = 0; i < placed; ++i) {
        const Ring& ring = rings[std::size_t(i)];
        Node& node = RendererOf(i)->GetNode();
        node.SetPosition(camera.ScreenToWorld(ring.screen));
        node.SetAngle(turn);
        // The sprite is one unit across, so its scale is directly the diameter, enlarged by the
        // current zoom.
        node.SetLocalScale(zoom * ring.diameter);
    }
}

} // namespace Marrowvane
