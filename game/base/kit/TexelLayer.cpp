/*
 * Keeps a picture in memory that effects blend into during a frame, then shows it through a sprite
 * in the world or an image over the screen. Begin sizes the picture and wipes it on the frame's
 * first call; after that Put and FillRect add to it. LateUpdate uploads it, moves the world sprite
 * to the matching origin and resets the drawn flag, so a frame without a successful Begin hides
 * the layer.
 */
#include "kit/TexelLayer.h"

#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "kit/FruitGrid.h"
#include "kit/LinearBlend.h"
#include "kit/UiScale.h"

namespace Marrowvane {

// Sets exactly one of the two views, and later code tells the kinds apart by which one is there.
// The layer stays hidden until its first upload.
TexelLayer* TexelLayer::Create(Node* parent, std::string name, Kind kind, int sortingOrder) {
    const bool overlay = kind == Kind::Overlay;
    Node* node = overlay ? Node::CreateRect(name, parent) : Node::Create(name, parent);
    if (overlay) node->Add<Canvas>()->order = sortingOrder;
    auto* layer = node->Add<TexelLayer>();
    layer->kind = kind;
    if (overlay) {
        Node* view = Node::CreateRect(name + "View", node);
        view->Stretch();
        auto* image = view->Add<RawImage>();
        image->takesPointers = false;
        layer->overlayView = image;
    } else {
        auto* renderer = Node::Create(name + "View", node)->Add<SpriteRenderer>();
        renderer->SetOrder(sortingOrder);
        layer->worldView = renderer;
    }
    layer->Show(false);
    return layer;
}

void TexelLayer::Show(bool shown) {
    if (worldView) worldView->SetEnabled(shown);
    if (overlayView) overlayView->SetEnabled(shown);
}

bool TexelLayer::Begin() {
    int newW, newH;
    if (kind == Kind::Overlay) {
        // A whole number of pixels a texel, at least 1: a reference height of 1080 gives 3.
        overlayPx = std::max(1.f, Round(UiScale::RefHeight() / OverlayTexelsTall));
        newW = CeilToInt(float(Screen::Width()) / overlayPx);
        newH = CeilToInt(float(Screen::Height()) / overlayPx);
    } else {
        Camera* camera = Camera::Main();
        if (!camera) return false;
        const auto [corner, texels] = FruitGrid::Now();
        // Has to be set before the lines below, which measure the view in texels.
        k = texels;
        const Vec2 centre = camera->GetNode().Position().XY();
        const float halfHeight = camera->halfHeight, halfWidth = halfHeight * camera->Aspect();
        // The corner lies on a block of the fruit's grid, at least one block beyond the view.
        origin.x = corner.x + (std::floor(k * (centre.x - halfWidth - corner.x) / Margin) * Margin - Margin) / k;
        // With k = 36, the grid corner at 0 and a view from -5 to 5, the origin lies at texel -208
        // and the width is 416. Snapping to blocks of 16 keeps the size mostly steady while the
        // camera moves.
        newW = int(std::ceil(k * (centre.x + halfWidth - origin.x) / Margin) * Margin + Margin);
        origin.y = corner.y + (std::ceil(k * (centre.y + halfHeight - corner.y) / Margin) * Margin + Margin) / k;
        newH = int(std::ceil(k * (origin.y - (centre.y - halfHeight)) / Margin) * Margin + Margin);
    }
    if (!tex || newW != px.W || newH != px.H) Rebuild(newW, newH);
    // Later calls in the same frame must not wipe what others have drawn.
    if (!drawn) {
        px.Clear();
        drawn = true;
    }
    return true;
}

void TexelLayer::Rebuild(int width, int height) {
    px = TexelGrid(width, height);
    tex = Texture::Create(width, height);
    tex->name = GetNode().name;
    if (overlayView) {
        // Sizes were rounded up, so the texture may reach past the screen: 1000 pixels at 3 a
        // texel need 334 texels, or 1002 pixels. The window cuts the surplus at the right and the
        // bottom.
        const float shownW = float(Screen::Width()) / (overlayPx * float(width)), shownH = float(Screen::Height()) / (overlayPx * float(height));
        overlayView->SetTexture(tex);
        overlayView->SetWindow({0, 1 - shownH, shownW, shownH});
    } else if (worldView) {
        // The pivot is the upper left corner, so the node's position is that of texel (0, 0).
        sprite = Sprite::Create(tex, Vec2{0, 1}, k);
        worldView->SetSprite(sprite);
    }
}

void TexelLayer::Put(int tx, int ty, Color32 c, float alpha) {
    if (!px.Inside(tx, ty) || alpha <= 0) return;
    Color32& texel = px.At(tx, ty);
    const float s = alpha * c.a / 255;
    if (s >= 0.999f) {
        texel = c.WithAlpha(255);
        return;
    }
    // Stored colours are not multiplied by their alpha, hence the division by out. White at half
    // strength over opaque black gives 127 and stays opaque; a clear texel underneath has no
    // weight.
    const float d = texel.a / 255.f, out = s + d * (1 - s);
    if (out <= 0) return;
    const auto blend = [&](int over, int under) { return int(Clamp((float(over) * s + float(under) * d * (1 - s)) / out, 0.f, 255.f)); };
    texel = {blend(c.r, texel.r), blend(c.g, texel.g), blend(c.b, texel.b), int(Clamp(out * 255, 0.f, 255.f))};
}

void TexelLayer::FillRect(int tx, int ty, int tw, int th, Color32 c, float alpha) {
    for (int y = std::max(0, ty); y < std::min(px.H, ty + th); ++y)
        for (int x = std::max(0, tx); x < std::min(px.W, tx + tw); ++x) Put(x, y, c, alpha);
}

Vec2 TexelLayer::ScreenToTexel(Vec2 screen) const {
    // Screen y counts from the bottom, texel y from the top.
    if (kind == Kind::Overlay) return {screen.x / overlayPx, (float(Screen::Height()) - screen.y) / overlayPx};
    Camera* camera = Camera::Main();
    return camera ? WorldToTexel(camera->ScreenToWorld(screen)) : Vec2{};
}

Vec2 TexelLayer::WorldToOverlayTexel(Vec2 world) const {
    Camera* camera = Camera::Main();
    if (!camera) return {};
    const Vec2 screen = camera->WorldToScreen(world);
    // Uses this layer's own overlayPx, which Begin updates only for an overlay.
    return {screen.x / overlayPx, (float(Screen::Height()) - screen.y) / overlayPx};
}

void TexelLayer::LateUpdate() {
    if (drawn) {
        // Changes the alphas in place, so it must run once per drawn frame and before the upload;
        // the next Begin wipes them.
        if (kind == Kind::World && LinearBlend::Linear()) CorrectAlphas();
        px.ShowOn(*tex);
        if (worldView) worldView->GetNode().SetPosition(origin);
        Show(true);
        drawn = false;
        uploaded = true;
    } else if (uploaded) {
        Show(false);
        uploaded = false;
    }
}

// Correcting every texel by itself would cost three powers each, so a table answers by luminance and alpha.
void TexelLayer::CorrectAlphas() {
    constexpr int LumSteps = 64;
    static std::vector<std::uint8_t> table;
    static float tableFloor = -1;
    const float floor = LinearBlend::FloorLum();
    // The table serves all layers and is made anew when the floor's luminance changes.
    if (table.empty() || std::abs(floor - tableFloor) > 0.0001f) {
        table.assign(LumSteps * 256, 0);
        for (int lum = 0; lum < LumSteps; ++lum) {
            for (int a = 1; a < 255; ++a)
                table[std::size_t(lum * 256 + a)] = std::uint8_t(
                    Clamp(RoundToInt(LinearBlend::Over(float(a) / 255, (float(lum) + 0.5f) / LumSteps, floor) * 255), 1, 255));
            table[std::size_t(lum * 256 + 255)] = 255;
        }
        tableFloor = floor;
    }
    for (Color32& c : px.Px)
        if (c.a != 0 && c.a != 255) c.a = table[std::size_t(((54 * c.r + 183 * c.g + 19 * c.b) >> 10) * 256 + c.a)];
}

} // namespace Marrowvane
