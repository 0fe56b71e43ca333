/*
 * Packs small pictures into square textures of 2048 texels, in rows called shelves. Take first
 * reuses a freed place of the same rounded size, then asks Find for room on each sheet, and makes
 * a new sheet only when none has any. Upload then writes the picture with a copied edge around it,
 * and Window gives the part inside that edge. A place goes back through Free, under the size it
 * was taken for.
 */
#include "engine/picture/driver/Sheets.h"

#include <algorithm>

namespace Engine::Gpu {

Sheets sheets;

namespace {
// Room is handed out in steps, so that freed places fit the next picture of about the same size.
int Room(int pixels) { return (pixels + 2 + 7) & ~7; }
}

bool Sheets::Find(int number, int width, int height, Place& place) {
    Sheet& sheet = sheets[std::size_t(number)];
    int top = 0;
    for (Shelf& shelf : sheet.shelves) {
        // Shelves are stacked without gaps, so after the loop this is where the next one may
        // begin.
        top = shelf.y + shelf.height;
        // A shelf may be taller than needed by a quarter and 8: room of height 32 goes on shelves
        // of 32 to 48. Taller ones are left to taller pictures.
        if (shelf.height < height || shelf.height > height + height / 4 + 8 || shelf.used + width > Size) continue;
        place = {number, shelf.used, shelf.y, width, height};
        shelf.used += width;
        return true;
    }
    if (top + height > Size) return false;
    sheet.shelves.push_back({top, height, width});
    place = {number, 0, top, width, height};
    return true;
}

Sheets::Place Sheets::Take(int width, int height) {
    const int roomWidth = Room(width), roomHeight = Room(height);
    Place place;
    auto& free = freed[{roomWidth, roomHeight}];
    if (!free.empty()) {
        place = free.back();
        free.pop_back();
    } else {
        for (int i = 0; i < int(sheets.size()) && !place; ++i) Find(i, roomWidth, roomHeight, place);
        if (!place) {
            GLuint texture = 0;
            gl.GenTextures(1, &texture);
            BindTexture(UploadUnit, GL_TEXTURE_2D, texture);
            gl.TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, Size, Size, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
            for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) gl.TexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
            for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) gl.TexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
            sheets.push_back({texture, {}});
            Find(int(sheets.size()) - 1, roomWidth, roomHeight, place);
        }
    }
    // From here on the place holds the picture's own size, and Free rounds it again to the same
    // key: 30 becomes 32, 31 becomes 40.
    place.width = width;
    place.height = height;
    return place;
}

void Sheets::Free(const Place& place) {
    if (place) freed[{Room(place.width), Room(place.height)}].push_back(place);
}

void Sheets::Upload(const Place& place, std::span<const Color32> pixels) {
    const int width = place.width, height = place.height, stride = width + 2;
    framed.resize(std::size_t(stride) * std::size_t(height + 2));
    // Rows -1 and height are clamped to the first and the last, so the edge repeats them. The
    // picture needs at least one texel.
    for (int y = -1; y <= height; ++y) {
        const Color32* from = &pixels[std::size_t(std::clamp(y, 0, height - 1)) * std::size_t(width)];
        Color32* to = &framed[std::size_t(y + 1) * std::size_t(stride)];
        to[0] = from[0];
        std::copy(from, from + width, to + 1);
        to[width + 1] = from[width - 1];
    }
    BindTexture(UploadUnit, GL_TEXTURE_2D, Handle(place));
    gl.TexSubImage2D(GL_TEXTURE_2D, 0, place.x, place.y, stride, height + 2, GL_RGBA, GL_UNSIGNED_BYTE, framed.data());
}

Rect Sheets::Window(const Place& place) const {
    constexpr float texel = 1.f / Size;
    return {float(place.x + 1) * texel, float(place.y + 1) * texel, float(place.width) * texel, float(place.height) * texel};
}

void Sheets::Forget() {
    sheets.clear();
    freed.clear();
}

} // namespace Engine::Gpu
