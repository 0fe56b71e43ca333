#pragma once

#include "kit/TexelGrid.h"

namespace Marrowvane {

// A small picture that is painted anew in every frame: shapes first, then the outline around them.
class CrepeCanvas {
public:
    explicit CrepeCanvas(std::string name) : name(std::move(name)) {}

    void Begin(int width, int height);   // at least 1 × 1; the texture behind it only grows
    void Paint(int x, int y, Color32 c);  // of a shape
    void Put(int x, int y, Color32 c);    // of light and streaks, which outlines ignore
    void InkOutline();
    void Outline(bool wide);              // ink and white; a wide one has more white
    void Upload();
    static float Grain(int x, int y);     // any number from 0 to 1, but always the same one there

    int Width() const { return width; }
    int Height() const { return height; }
    Color32 At(int x, int y) const { return texels.At(x, y); }
    Texture* Picture() const { return texture; }
    Rect Window() const;  // of the texture, 0 to 1: what is in use

private:
    bool Inside(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }
    std::uint8_t& Away(int x, int y) { return away[std::size_t(x + texels.W * y)]; }
    void MeasureDistances();

    std::string name;
    TexelGrid texels;  // as large as the texture
    Owned<Texture> texture;
    std::vector<std::uint8_t> away;  // of each texel from the nearest shape, in steps along the grid
    int width = 0, height = 0;
};

} // namespace Marrowvane
