/*
 * Makes sprites from a texture and a pixel rectangle, and derives from these the two rectangles
 * that place them: one in units about the pivot, one in fractions of the texture.
 */
#include "engine/picture/Sprite.h"

namespace Engine {

Sprite* Sprite::Create(Texture* texture, Rect rect, Vec2 pivot, float pixelsPerUnit, Vec4 border) {
    if (!texture) return nullptr;
    auto* sprite = new Sprite;
    sprite->name = texture->name;
    sprite->texture = texture;
    sprite->rect = rect;
    sprite->pivot = pivot;
    // Zero and less become 100, so Bounds never divides by zero.
    sprite->pixelsPerUnit = pixelsPerUnit > 0 ? pixelsPerUnit : 100;
    sprite->border = border;
    return sprite;
}

Sprite* Sprite::Create(Texture* texture, Vec2 pivot, float pixelsPerUnit, Vec4 border) {
    return texture ? Create(texture, {0, 0, float(texture->Width()), float(texture->Height())}, pivot, pixelsPerUnit, border) : nullptr;
}

Rect Sprite::Bounds() const {
    // 32 by 16 pixels at 16 to the unit are 2 by 1 units; a pivot of 0.5, 0 puts the corner at -1,
    // 0.
    const Vec2 size = rect.Size() / pixelsPerUnit;
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

Rect Sprite::UvRect() const {
    const Texture* picture = texture;
    if (!picture) return {0, 0, 1, 1};
    const float width = float(picture->Width()), height = float(picture->Height());
    return {rect.x / width, rect.y / height, rect.width / width, rect.height / height};
}

} // namespace Engine
