#pragma once
// Small pictures lie together on large sheets, so that many different sprites are drawn in one go.

#include "engine/picture/driver/Gpu.h"
#include "engine/picture/Texture.h"

#include <map>
#include <vector>

namespace Engine::Gpu {

class Sheets {
public:
    static constexpr int LargestPicture = 512;

    // The room of one picture; a texel of its own edge lies all around it.
    struct Place {
        int sheet = -1, x = 0, y = 0, width = 0, height = 0;
        explicit operator bool() const { return sheet >= 0; }
    };

    Place Take(int width, int height);
    void Free(const Place& place);
    void Upload(const Place& place, std::span<const Color32> pixels);
    GLuint Handle(const Place& place) const { return sheets[std::size_t(place.sheet)].texture; }
    Rect Window(const Place& place) const;  // of the sheet, 0 to 1
    void Forget();  // the context is gone

private:
    struct Shelf { int y, height, used; };
    struct Sheet { GLuint texture; std::vector<Shelf> shelves; };
    bool Find(int sheet, int width, int height, Place& place);
    std::vector<Sheet> sheets;
    std::map<std::pair<int, int>, std::vector<Place>> freed;  // by size
    std::vector<Color32> framed;
    static constexpr int Size = 2048;
};

extern Sheets sheets;

} // namespace Engine::Gpu
