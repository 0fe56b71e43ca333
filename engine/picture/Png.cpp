/*
 * Reads and writes PNG files through libpng's simplified interface, as 8-bit RGBA with the bottom
 * row first in memory.
 */
#include "engine/picture/Png.h"

#include <png.h>

namespace Engine::Png {

std::string Read(const std::string& path, int& width, int& height, std::vector<Color32>& pixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    // On failure here the caller's size and pixels are untouched; if finishing fails further down,
    // they have already been changed.
    if (!png_image_begin_read_from_file(&image, path.c_str())) return image.message;
    image.format = PNG_FORMAT_RGBA;
    width = int(image.width);
    height = int(image.height);
    pixels.resize(std::size_t(width) * std::size_t(height));
    // A negative length of a row begins with the bottom one.
    const bool read = png_image_finish_read(&image, nullptr, pixels.data(), -width * 4, nullptr);
    // The message lies inside the image structure, so it is copied out before the return.
    std::string error = read ? "" : image.message;
    png_image_free(&image);
    return error;
}

std::string Write(const std::string& path, int width, int height, std::span<const Color32> pixels) {
    // Pixels beyond width times height are allowed and ignored.
    if (width <= 0 || height <= 0 || pixels.size() < std::size_t(width) * std::size_t(height)) return "there is no picture";
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGBA;
    if (png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), -width * 4, nullptr)) return {};
    return image.message;
}

} // namespace Engine::Png
