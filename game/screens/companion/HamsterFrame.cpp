/*
 * Maps pixels of a hamster cell into the art's local space, makes images that are placed in that
 * space, and cuts a sheet into cell sprites.
 */
#include "companion/HamsterFrame.h"

#include "kit/UiKit.h"

namespace Marrowvane {

Vec2 HamsterFrame::ToArt(Vec2 pixel) const {
    const Rect cell = visual->LocalRect();
    // The way through world space makes the visual's own scale and place count. Pixel y runs down
    // and the rectangle's y runs up, hence the minus.
    return art->ToLocal(visual->ToWorld(Vec2{cell.Left() + pixel.x * Texel(), cell.Top() - pixel.y * Texel()}));
}

Image* HamsterFrame::NewImage(const char* name, Sprite* sprite, Color color, Vec2 pivot) const {
    Image* image = UiKit::MakeImage(art, name, sprite, color);
    // Anchored at the art's pivot, so a result of ToArt can serve directly as anchored position.
    image->GetNode().SetAnchor(art->Pivot());
    image->GetNode().SetPivot(pivot);
    if (sprite) image->GetNode().SetSizeDelta(sprite->PixelRect().Size() * Texel());
    return image;
}

HamsterFrame::Cells HamsterFrame::Cut(Texture* sheet, int count, const char* prefix, float pixelsPerUnit) {
    Cells cells;
    for (int i = 0; i < count; ++i) {
        cells.emplace_back(Sprite::Create(sheet, Rect{float(Size * i), 0, Size, Size}, {0.5f, 0.5f}, pixelsPerUnit));
        cells.back()->name = prefix + std::to_string(i);
    }
    return cells;
}

} // namespace Marrowvane
