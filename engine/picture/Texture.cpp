/*
 * Holds pictures on the processor, on the driver or on both, and moves their contents between the
 * two. Uploads and Apply raise the version, which marks the contents as changed. Reading takes the
 * processor's copy where there is one and turns to the driver otherwise. That copy lies in
 * `pixels`, or in `handedOver` once it was dropped, and Stored picks between them; float formats
 * keep theirs in `floats`.
 */
#include "engine/picture/Texture.h"

#include "engine/core/Log.h"
#include "engine/picture/driver/PictureDriver.h"

#include <algorithm>

namespace Engine {
namespace {

constexpr int LargestSide = 16384;

bool IsFloat(TextureFormat format) { return format == TextureFormat::RgbaHalf || format == TextureFormat::RgbaFloat; }

bool HasExtension(std::string_view name) {
    GLint count = 0;
    // The count stays 0 if the driver gives no answer, and the extension then counts as absent.
    gl.GetIntegerv(GL_NUM_EXTENSIONS, &count);
    for (GLint i = 0; i < count; ++i) {
        const auto* extension = reinterpret_cast<const char*>(gl.GetStringi(GL_EXTENSIONS, GLuint(i)));
        if (extension && name == extension) return true;
    }
    return false;
}

} // namespace

bool Texture::failTargets = false;

bool Texture::Supports(TextureFormat format, bool asTarget) {
    if (!Picture::Available() || !asTarget || !IsFloat(format)) return true;
    static int asked = 0;
    static bool floats = false, halves = false;
    // The answers hold for one context, so the names are searched again only when its number has
    // changed.
    if (asked != Gpu::context) {
        asked = Gpu::context;
        floats = HasExtension("GL_EXT_color_buffer_float");
        // The extension for full floats covers half floats too.
        halves = floats || HasExtension("GL_EXT_color_buffer_half_float");
    }
    return format == TextureFormat::RgbaHalf ? halves : floats;
}

Texture* Texture::Create(int width, int height, TextureFormat format, Filter filter) {
    auto* texture = new Texture;
    // A size out of range is pulled into it, not refused as in CreateTarget: 0 by 20000 becomes 1
    // by 16384. No texture is thus ever without a texel.
    texture->width = std::clamp(width, 1, LargestSide);
    texture->height = std::clamp(height, 1, LargestSide);
    texture->format = format;
    texture->filter = filter;
    const std::size_t count = std::size_t(texture->width) * std::size_t(texture->height);
    if (IsFloat(format)) texture->floats.resize(count * 4);
    else texture->pixels.resize(count);
    return texture;
}

Texture* Texture::CreateTarget(int width, int height, TextureFormat format, Filter filter, int slices) {
    // All reasons to refuse are checked before anything is made; callers must be ready for null.
    if (failTargets || width < 1 || height < 1 || width > LargestSide || height > LargestSide || !Supports(format, true)) return nullptr;
    auto* texture = new Texture;
    texture->width = width;
    texture->height = height;
    texture->slices = std::max(1, slices);
    texture->format = format;
    texture->filter = filter;
    texture->target = true;
    return texture;
}

Texture::~Texture() { PictureDriver::Release(*this); }

void Texture::Apply(bool dropPixels) {
    ++version;
    // Readable turns false at once, while Stored still finds the colours. The test for empty keeps
    // a second call from replacing them with nothing.
    if (dropPixels && !pixels.empty()) handedOver = std::exchange(pixels, {});
}

void Texture::UploadBottomFirst(std::span<const Color32> rows) {
    if (target || IsFloat(format)) return Log::Error("[Picture] '{}' takes no pixels", name);
    // After a drop this is `handedOver`, so an upload doesn't make the texture readable again. The
    // store may be empty by now, hence the resize.
    auto& stored = Stored();
    stored.resize(std::size_t(width) * std::size_t(height));
    // Surplus colours are ignored; with too few, the rest of the store keeps what it held.
    std::copy_n(rows.begin(), std::min(rows.size(), stored.size()), stored.begin());
    ++version;
}

void Texture::UploadTopFirst(std::span<const Color32> rows) {
    if (target || IsFloat(format)) return Log::Error("[Picture] '{}' takes no pixels", name);
    auto& stored = Stored();
    // Only whole rows count: 10 colours for a width of 4 give 2 rows, and the last 2 colours are
    // left out.
    const auto length = std::size_t(width), count = std::min(std::size_t(height), rows.size() / length);
    stored.resize(length * std::size_t(height));
    // Rows are laid from the end of the store backwards: at 4 by 3, the first row given starts at
    // 8, the next at 4, the last at 0.
    for (std::size_t row = 0; row < count; ++row)
        std::copy_n(rows.begin() + std::ptrdiff_t(row * length), length, stored.end() - std::ptrdiff_t((row + 1) * length));
    ++version;
}

void Texture::UploadFloats(std::span<const float> rgba) {
    if (target || !IsFloat(format)) return Log::Error("[Picture] '{}' takes no floats", name);
    // `floats` keeps the size that Create gave it, four to a texel, so a longer array is cut and a
    // shorter one changes only the beginning.
    std::copy_n(rgba.begin(), std::min(rgba.size(), floats.size()), floats.begin());
    ++version;
}

std::vector<Color32> Texture::ReadBack(int slice) const {
    std::vector<Color32> read;
    // The slice matters only when the driver is asked. With neither a stored copy nor a picture,
    // the result is blank but has its full size.
    if (!Stored().empty()) read = Stored();
    else if (Picture::Available()) PictureDriver::ReadPixels(*this, slice, read);
    else read.resize(std::size_t(width) * std::size_t(height));
    return read;
}

Color32 Texture::ReadBackPixel(int x, int y, int slice) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return {};
    // In a texture 4 wide, the pixel at 1, 2 is entry 9.
    if (!Stored().empty()) return Stored()[std::size_t(y) * std::size_t(width) + std::size_t(x)];
    return Picture::Available() ? PictureDriver::ReadPixel(*this, slice, x, y) : Color32{};
}

std::vector<float> Texture::ReadBackFloats(int slice) const {
    std::vector<float> read;
    if (!floats.empty()) return floats;
    if (Stored().empty() && Picture::Available()) {
        PictureDriver::ReadFloats(*this, slice, read);
        return read;
    }
    read.reserve(std::size_t(width) * std::size_t(height) * 4);
    // Reached with stored colours or without a picture; ReadBack then needs no driver, and each
    // colour becomes four floats.
    for (Color color : ReadBack(slice)) read.insert(read.end(), {color.r, color.g, color.b, color.a});
    return read;
}

void Texture::CopyTo(Texture& other) const { CopyTo(other, 0, 0, width, height, 0, 0); }

void Texture::CopyTo(Texture& other, int x, int y, int w, int h, int toX, int toY) const {
    // Only what lies inside both.
    const int cutX = std::max({0, -x, -toX}), cutY = std::max({0, -y, -toY});
    // Both corners move by the same cut, so texels still match. Copying 10 by 10 from -3, 0 to 2,
    // 0 cuts 3 columns: x becomes 0, toX 5, and at most 7 columns remain.
    x += cutX, toX += cutX, y += cutY, toY += cutY;
    w = std::min({w - cutX, width - x, other.width - toX});
    h = std::min({h - cutY, height - y, other.height - toY});
    if (w <= 0 || h <= 0) return;
    // Targets and float formats are changed on the driver itself. In runs without a picture they
    // take the way below, like all others.
    if (Picture::Available() && (other.target || IsFloat(other.format))) {
        PictureDriver::Copy(*this, other, {float(x), float(y), float(w), float(h)}, {float(toX), float(toY)});
        return;
    }
    // Stored colours are used where they lie; a copy is made only when there are none.
    const std::vector<Color32> read = Stored().empty() ? ReadBack() : std::vector<Color32>{};
    const std::vector<Color32>& from = read.empty() ? Stored() : read;
    // What lies outside the rectangle must survive, so the whole other picture is fetched before a
    // part of it is overwritten.
    if (other.Stored().empty()) other.handedOver = other.ReadBack();
    auto& to = other.Stored();
    const auto at = [](const Texture& texture, int column, int row) { return std::ptrdiff_t(row) * texture.width + column; };
    for (int row = 0; row < h; ++row)
        std::copy_n(from.begin() + at(*this, x, y + row), w, to.begin() + at(other, toX, toY + row));
    ++other.version;
}

void Texture::Resize(int newWidth, int newHeight) {
    newWidth = std::clamp(newWidth, 1, LargestSide);
    newHeight = std::clamp(newHeight, 1, LargestSide);
    // The clamped size is compared, so asking again for the present size keeps the picture.
    if (!target || (newWidth == width && newHeight == height)) return;
    PictureDriver::Release(*this);
    width = newWidth;
    height = newHeight;
    // Stored colours are counted by the old width and height and would no longer fit.
    handedOver.clear();
}

} // namespace Engine
