#pragma once

#include "Engine.h"

#include <ranges>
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

// Takes a picture of the screen apart into what lies on the table and what lies over it. All pictures have their bottom row first,
// and the screen's size but for the two of the world, whose pixels may be coarser.
struct AscendLayers {
    using Boxes = std::span<const PixelBox>;

    int width = 0, height = 0;
    std::span<Color32> cover;  // the finished frame
    std::span<const Color32> field, cutlery;  // the world without cutlery; the cutlery alone, its colours darkened by its alpha
    std::span<Color32> ui;     // what lies over the world, else clear; at the end its pieces are taken out and the holes filled
    // Whose a pixel is: red and green a piece of cutlery, blue a piece of the interface, counted from 1. Clear where only the world is seen.
    std::span<Color32> ids;
    int coarse = 1;            // pixels of the screen to one of the world, each way; the screen is a whole number of them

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
    auto RowOf(const PixelBox& box, int y) const {  // its pixels in that row
        const PixelBox row = box.Intersect({0, y, width, 1});
        return std::views::iota(At(row.x, y), At(row.x, y) + std::size_t(row.width));
    }
    std::size_t InWorld(int column, int row) const { return std::size_t(height / coarse - 1 - row) * std::size_t(width / coarse) + std::size_t(column); }
    Color32 Around(const PixelBox& piece) const;
};

} // namespace Marrowvane
