#pragma once

#include "engine/picture/Texture.h"
#include "Engine.h"

#include <initializer_list>
#include <string_view>

namespace Marrowvane::FxBaking {

// A drawn picture from "Fx/", or none.
Texture* Drawn(std::string_view name);
// The same in the greys that can be tinted: four of them, or two.
Texture* DrawnGrey(std::string_view name, bool fourTones);

// Paints pixel by pixel: colorAt(x, y), with y from the bottom.
template <class ColorAt> Texture* Paint(int width, int height, ColorAt colorAt) {
    Texture* texture = Texture::Create(width, height);
    texture->name = "FxArt";
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) texture->Pixels()[std::size_t(y) * std::size_t(width) + std::size_t(x)] = colorAt(x, y);
    texture->Apply();
    return texture;
}

// Rows of letters, the upper one first. A letter that has no colour is transparent.
struct Ink {
    char letter;
    Color32 color;
};
Texture* PaintRows(std::initializer_list<std::string_view> rows, std::initializer_list<Ink> inks);

constexpr Color32 Grey(int shade) { return {shade, shade, shade}; }

// What was made once; made anew only when somebody destroyed it.
template <class T, class Make> T* Kept(Ref<T>& kept, Make make) {
    if (!kept) kept = make();
    return kept;
}

} // namespace Marrowvane::FxBaking
