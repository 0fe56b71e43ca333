/*
 * Cuts the chosen picture out of its texture into a new one that can repeat by itself. A sprite
 * goes before the texture and limits the copy to its own rectangle.
 */
#include "game/devtools/workbench/WorkbenchImage.h"

#include <stdexcept>

namespace Marrowvane {

Owned<Texture> WorkbenchImage::Copy() const {
    const Texture* from = sprite ? sprite->GetTexture() : texture.Get();
    if (!from) throw std::runtime_error("텍스처나 스프라이트를 선택하세요.");
    const Rect part = sprite ? sprite->PixelRect() : Rect{0, 0, from->Size().x, from->Size().y};
    const int left = RoundToInt(double(part.x)), bottom = RoundToInt(double(part.y)), width = RoundToInt(double(part.width)), height = RoundToInt(double(part.height));
    if (width <= 0 || height <= 0) throw std::runtime_error("이미지 영역이 비어 있습니다.");

    std::vector<Color32> read;
    // Holds the pixels that the span below looks at, so it must live until the loop ends.
    if (!from->Readable()) read = from->ReadBack();
    const std::span<const Color32> pixels = from->Readable() ? from->Pixels() : std::span<const Color32>(read);
    Owned<Texture> copy = Texture::Create(width, height);
    copy->name = name + " (Workbench)";
    copy->wrap = TextureWrap::Repeat;
    // In a source 64 wide, a part at left 8, bottom 4 starts at pixel 264.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) copy->Pixels()[std::size_t(y * width + x)] = pixels[std::size_t((bottom + y) * from->Width() + left + x)];
    copy->Apply();
    return copy;
}

} // namespace Marrowvane
