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
    if (sprite && Approximately(radius, builtRadius) && height == builtScreenHeight && scale == builtScale) return;
    const Camera* camera = Camera::Main();
    const float pixelsAUnit = camera ? float(height) / (2 * camera->halfHeight / BossZoomFx::ZoomFactor(camera)) : 108;
    const float canvasPixel = UiScale::ScreenPerCanvas(), pixels = std::max(1.f, pixelsAUnit * radius);
    const int dashes = std::max(look.minDashes, RoundToInt(pixels * 2 * Pi / std::max(8.f, canvasPixel * look.dashPeriodPixels)));
    sprite = Bake(TextureSize(2 * pixels), canvasPixel * look.whitePixels / pixels, canvasPixel * look.outlinePixels / pixels, dashes, look.dashDuty);
    texture = sprite->GetTexture();
    if (mainRing) mainRing->SetSprite(sprite);
    builtRadius = radius;
    builtScreenHeight = height;
    builtScale = scale;
}

int CursorRings::TextureSize(float diameterPx) { return Clamp(CeilToInt((diameterPx + 2) / 32), 2, 64) * 32; }

// Each dash is a capsule that lies along the ring's middle. Only the band itself is visited.
Sprite* CursorRings::Bake(int size, float whiteWidth, float outlineWidth, int dashes, float duty) {
    static std::vector<Color32> pixels;  // kept for the next ring of this size
    pixels.assign(std::size_t(size) * std::size_t(size), {});

    const float half = float(size - 1) / 2, outer = 0.995f, inner = outer - 2 * outlineWidth - whiteWidth;
    const float band = (outer - inner) / 2, white = std::max(0.f, band - outlineWidth), middle = (inner + outer) / 2;
    const float period = 2 * Pi / float(std::max(dashes, 1)), straight = std::max(0.f, period * duty * middle / 2 - band);
    const float soft = 1.2f / half;
    // Half the width of a circle of this radius at a height.
    const auto chord = [](float radius, float y) { return radius > 0 ? radius * radius - y * y : -1; };

    for (int row = 0; row < size; ++row) {
        const float y = (float(row) - half) / half, wide = chord(outer + 2 * soft, y), hole = chord(inner - soft, y);
        if (wide <= 0) continue;
        const int from = std::max(0, FloorToInt(half - half * std::sqrt(wide))), to = std::min(size - 1, CeilToInt(half + half * std::sqrt(wide)));
        const int holeFrom = hole > 0 ? CeilToInt(half - half * std::sqrt(hole)) : size, holeTo = hole > 0 ? FloorToInt(half + half * std::sqrt(hole)) : 0;
        for (int column = from; column <= to; ++column) {
            if (column > holeFrom && column < holeTo) {
                column = holeTo - 1;
                continue;
            }
            const float x = (float(column) - half) / half, angle = std::atan2(y, x);
            const float across = std::sqrt(x * x + y * y) - middle, along = std::max(0.f, middle * std::abs(angle - Round(angle / period) * period) - straight);
            const float distance = std::sqrt(across * across + along * along);
            const float alpha = Clamp01((band - distance) / soft + 0.5f), whiteness = Clamp01((white - distance) / soft + 0.5f);
            const int grey = alpha > 1e-4f ? RoundToInt(whiteness * 235 + 20) : 0;
            pixels[std::size_t(row * size + column)] = {grey, grey, grey, RoundToInt(alpha * 255)};
        }
    }

    Texture* texture = Texture::Create(size, size, TextureFormat::Rgba8, Filter::Bilinear);
    texture->name = "CursorRing";
    texture->UploadBottomFirst(pixels);
    return Sprite::Create(texture, {0.5f, 0.5f}, float(size));  // one unit across
}

// --- The places ---

SpriteRenderer* CursorRings::RendererOf(int ring) {
    if (ring == 0 || !mainRing) return mainRing;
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
    renderer->color = color;
}

void CursorRings::Finish() {
    if (Homeward::HandRests()) placed = 0;
    if (const Camera* camera = Camera::Main()) PlaceAll(*camera);
    if (placed == 0 && mainRing) mainRing->SetEnabled(false);
    for (std::size_t i = std::size_t(std::max(placed - 1, 0)); i < extraRings.size(); ++i)
        if (extraRings[i]) extraRings[i]->SetEnabled(false);
}

void CursorRings::BeforeDrawing(Camera* camera) {
    if (camera && placed > 0 && camera == Camera::Main()) PlaceAll(*camera);
}

void CursorRings::PlaceAll(const Camera& camera) {
    const float zoom = BossZoomFx::ZoomFactor(&camera), turn = float(-std::fmod(look.rotateDegreesPerSecond * Time::Real(), 360.0));
    for (int i = 0; i < placed; ++i) {
        const Ring& ring = rings[std::size_t(i)];
        Node& node = RendererOf(i)->GetNode();
        node.SetPosition(camera.ScreenToWorld(ring.screen));
        node.SetAngle(turn);
        node.SetLocalScale(zoom * ring.diameter);
    }
}

} // namespace Marrowvane
