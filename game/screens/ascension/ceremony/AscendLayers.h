#pragma once

#include "Engine.h"

#include <span>
#include <vector>

namespace Marrowvane {

// A place on the screen in whole pixels from its upper left corner, y downwards.
struct PixelBox {
    int x = 0, y = 0, width = 0, height = 0;

    int Right() const { return x + width; }
    int Bottom() const { return y + height; }
    bool Empty() const { return width <= 0 || height <= 0; }
    bool Contains(int px, int py) const { return px >= x && px < Right() && py >= y && py < Bottom(); }
    PixelBox Intersect(const PixelBox& o) const {
        const int left = std::max(x, o.x), top = std::max(y, o.y), right = std::min(Right(), o.Right()), bottom = std::min(Bottom(), o.Bottom());
        return right > left && bottom > top ? PixelBox{left, top, right - left, bottom - top} : PixelBox{};
    }
    bool operator==(const PixelBox&) const = default;
};

// Takes a picture of the screen apart into what lies on the table and what lies over it. All pictures have the screen's size
// and their bottom row first.
struct AscendLayers {
    using Boxes = std::span<const PixelBox>;

    int width = 0, height = 0;
    std::span<Color32> cover;  // the finished frame
    std::span<const Color32> field, cutlery;  // the world without cutlery; the cutlery alone, its colours darkened by its alpha
    std::span<Color32> ui;     // what lies over the world, else clear
    std::span<Color32> shell;  // the same with its pieces taken out and the holes filled
    std::span<Color32> ids;    // whose a pixel is: red and green a piece of cutlery, blue a piece of the interface, counted from 1

    // The steps, in this order. The shells are the panels beside the field.
    void FindUi(Boxes shells);
    void EraseCompanion(Boxes drawn, Boxes shells);
    void NumberPieces(Boxes pieces, Boxes uiPieces);
    void FillHoles(Boxes uiPieces);
    void Tighten(std::span<PixelBox> pieces, std::span<PixelBox> uiPieces) const;  // around a piece's own pixels; empty: it has none
    std::vector<PixelBox> Unclaimed(Boxes shells) const;  // around what belongs to no piece and no shell

    PixelBox Screen() const { return {0, 0, width, height}; }
    std::size_t At(int x, int y) const { return std::size_t(height - 1 - y) * std::size_t(width) + std::size_t(x); }

private:
    Color32 Around(const PixelBox& piece) const;
};

} // namespace Marrowvane
