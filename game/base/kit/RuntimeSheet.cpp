/*
 * Packs small pictures into shared textures, in rows from left to right, so that many sprites can
 * use one texture. Add picks a page, copies the pixels with a padded rim and returns a sprite for
 * the part within the rim.
 */
#include "kit/RuntimeSheet.h"

namespace Marrowvane {

RuntimeSheet& RuntimeSheet::Garden() {
    static RuntimeSheet sheet("GardenSheet", 512);
    return sheet;
}

Texture* RuntimeSheet::NewTexture(int w, int h) {
    Texture* texture = Texture::Create(w, h);
    texture->name = name + std::to_string(pages.size());
    return texture;
}

Sprite* RuntimeSheet::Add(std::span<const Color32> src, int w, int h, Vec2 pivot, float pixelsPerUnit, std::string spriteName) {
    const int blockW = w + 2 * Pad, blockH = h + 2 * Pad;
    // A block too large for a page gets a texture of its own, which never enters pages.
    Page own, *page = &own;
    if (blockW > size || blockH > size) {
        own.tex = NewTexture(blockW, blockH);
    } else {
        const auto open = [&] {
            Texture* texture = NewTexture(size, size);
            return &pages.emplace_back(Page{texture});
        };
        page = pages.empty() || !pages.back().tex ? open() : &pages.back();
        // The next row starts above the tallest block of this one, so blocks of unlike height
        // don't overlap.
        if (page->x + blockW > size) {
            page->x = 0;
            page->y += page->rowH;
            page->rowH = 0;
        }
        if (page->y + blockH > size) page = open();
    }
    Texture& texture = *page->tex;
    for (int y = 0; y < blockH; ++y)
        for (int x = 0; x < blockW; ++x) {
            // Clamping repeats the edge pixels into the rim, so that sampling just past the
            // sprite's edge finds its own colours, not a neighbour's.
            const int fromX = Clamp(x - Pad, 0, w - 1), fromY = Clamp(y - Pad, 0, h - 1);
            texture.Pixels()[std::size_t(page->y + y) * std::size_t(texture.Width()) + std::size_t(page->x + x)] = src[std::size_t(fromY * w + fromX)];
        }
    texture.Apply();  // one upload a frame, however many blocks were added
    Sprite* sprite = Sprite::Create(&texture, Rect{float(page->x + Pad), float(page->y + Pad), float(w), float(h)}, pivot, pixelsPerUnit);
    sprite->name = std::move(spriteName);
    page->rowH = std::max(page->rowH, blockH);
    page->x += blockW;
    return sprite;
}

} // namespace Marrowvane
