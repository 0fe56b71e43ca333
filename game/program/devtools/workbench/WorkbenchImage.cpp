/*
 * Turns a chosen picture into a texture of its own and keeps the list of pictures on offer. Copy
 * takes the sprite's part of its texture if there is a sprite, otherwise the file, and both ways
 * end in the same Pixels. Failures travel as std::runtime_error up to the caller, except in Show,
 * which turns them into null.
 */
#include "devtools/workbench/WorkbenchImage.h"

#include "engine/core/Assets.h"
#include "engine/picture/Png.h"

#include <stdexcept>

namespace Marrowvane {
namespace {

struct Pixels {
    int width = 0, height = 0;
    std::vector<Color32> colors;  // bottom row first
};

Pixels ReadFile(const std::string& path) {
    const std::string file = path.empty() ? "" : Assets::Find(path, {".png"});
    if (file.empty()) throw std::runtime_error("텍스처나 스프라이트를 선택하세요.");
    Pixels read;
    if (const std::string error = Png::Read(file, read.width, read.height, read.colors); !error.empty()) throw std::runtime_error(error);
    return read;
}

Pixels CutOut(const Sprite& sprite) {
    const Texture* from = sprite.GetTexture();
    if (!from) throw std::runtime_error("텍스처나 스프라이트를 선택하세요.");
    const Rect part = sprite.PixelRect();
    const int left = RoundToInt(double(part.x)), bottom = RoundToInt(double(part.y));
    Pixels cut{RoundToInt(double(part.width)), RoundToInt(double(part.height)), {}};
    if (cut.width <= 0 || cut.height <= 0) throw std::runtime_error("이미지 영역이 비어 있습니다.");

    std::vector<Color32> read;
    // The vector must outlive the span below, which points into it when the texture can't be read
    // directly.
    if (!from->Readable()) read = from->ReadBack();
    const std::span<const Color32> all = from->Readable() ? from->Pixels() : std::span<const Color32>(read);
    for (int y = 0; y < cut.height; ++y) {
        // Rows are cut one by one because the texture is wider than the part. With left 3, bottom
        // 2 and a texture 64 wide, row y = 1 starts at (2 + 1) * 64 + 3 = 195.
        const auto row = all.subspan(std::size_t((bottom + y) * from->Width() + left), std::size_t(cut.width));
        cut.colors.insert(cut.colors.end(), row.begin(), row.end());
    }
    return cut;
}

} // namespace

Owned<Texture> WorkbenchImage::Copy() const {
    const Pixels pixels = sprite ? CutOut(*sprite) : ReadFile(file);
    Owned<Texture> copy = Texture::Create(pixels.width, pixels.height);
    copy->name = name + " (Workbench)";
    copy->wrap = TextureWrap::Repeat;
    copy->UploadBottomFirst(pixels.colors);
    return copy;
}

void WorkbenchImages::Read() {
    all.clear();
    // This frees the textures that Show gave out, so its pointers hold only until the next Read
    // and must be asked for again.
    shown.clear();
    for (const std::string folder : {"Art/Fruit", "Art/Surface", "Art/Kitchen"})
        for (const std::string& name : Assets::List(folder, ".png")) all.push_back({folder + "/" + name, {}, folder + "/" + name});
}

Texture* WorkbenchImages::Show(const WorkbenchImage& image) {
    // One entry for each file. A failed reading leaves a null entry, so the file isn't tried again
    // until Read clears the map.
    const auto [found, fresh] = shown.try_emplace(image.file);
    try {
        if (fresh) found->second = image.Copy();
    } catch (const std::runtime_error&) {
        // Whoever chooses it is told why.
    }
    return found->second;
}

} // namespace Marrowvane
