/*
 * Shows an ellipse under the hamster on a node that the scene supplies. PlaceAt picks a width from
 * the scale, and Resize draws the ellipse for that width once and keeps it for later use. The
 * pictures are white, so the darkness comes from the image's colour. Use must come first; without
 * a node, placing and hiding do nothing.
 */
#include "companion/HamsterShadow.h"

#include "kit/LinearBlend.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

namespace {

constexpr float WidthTexels = 26, Aspect = 0.42f;

} // namespace

Color HamsterShadow::Dark() { return {0, 0, 0, LinearBlend::Dark(0.42f)}; }

void HamsterShadow::Use(Node* shadow, int order) {
    node = shadow;
    if (!node) return;
    // Read before PlaceAt can overwrite it; AuthoredOffset hands out this value.
    offset = node->AnchoredPosition();
    node->SetLocalScale(1);
    node->SetSiblingIndex(order);
    node->SetActive(false);
    image = node->Get<Image>();
    if (!image) return;
    image->SetType(Image::Type::Simple);
    image->SetKeepAspect(false);
    SetColor(Dark());
}

void HamsterShadow::SetColor(Color color) { if (image) image->SetColor(color); }
void HamsterShadow::Hide() { if (node) node->SetActive(false); }

// Its lower left corner stands on a whole texel.
void HamsterShadow::PlaceAt(Vec2 centre, float scale) {
    if (!node) return;
    const Vec2 half = Resize(scale) / 2;
    // Snaps the corner, not the centre: at 21 texels wide, half is 10.5, and a snapped centre
    // would leave the edges between texels.
    node->SetAnchoredPosition({UiMotion::Snap(centre.x - half.x) + half.x, UiMotion::Snap(centre.y - half.y) + half.y});
    node->SetActive(true);
}

Vec2 HamsterShadow::Resize(float scale) {
    // At the Lifted scale, 26 * 0.82 = 21.3 gives 21 wide and 21 * 0.42 = 8.8 gives 9 high. The
    // lower bounds keep a texture of valid size at scale 0.
    const int width = std::max(4, RoundToInt(WidthTexels * scale)), height = std::max(2, RoundToInt(float(width) * Aspect));
    const Vec2 size = Vec2{float(width), float(height)} * UiMotion::Texel;
    // Height follows from width, so width alone serves as key and as the test for change.
    if (width != widthShown && image) {
        widthShown = width;
        auto found = ellipses.find(width);
        if (found == ellipses.end()) found = ellipses.emplace(width, Draw(width, height)).first;
        image->SetSprite(found->second.sprite);
        node->SetSizeDelta(size);
    }
    return size;
}

HamsterShadow::Ellipse HamsterShadow::Draw(int width, int height) {
    Texture* texture = Texture::Create(width, height);
    texture->name = "HamsterShadow" + std::to_string(width);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Measures from texel centres, scaled so that the ellipse becomes the unit circle.
            const Vec2 at{(float(x) + 0.5f) * 2 / float(width) - 1, (float(y) + 0.5f) * 2 / float(height) - 1};
            texture->Pixels()[std::size_t(y * width + x)] = {255, 255, 255, at.SqrLength() <= 1 ? 255 : 0};
        }
    texture->Apply();
    return {texture, Sprite::Create(texture)};
}

} // namespace Marrowvane
