#pragma once

#include "kit/TT.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Engine { class Texture; }

namespace Marrowvane {

// A picture of the screen in texels: how light each is, whether it belongs to a line, and the region with which it moves.
class TexelScene {
public:
    // The whole screen is 360 texels high, and at least 320 wide.
    static constexpr int ScreenRows = 360;
    static float ScreenPx();  // screen pixels a texel
    static int ScreenColumns();

    const int W, H;
    // Top row first.
    std::vector<float> L;
    std::vector<std::uint8_t> Mask, Reg;
    int Lines = 0;  // texels in lines

    TexelScene(int w, int h);  // blank

    enum class Kind {
        Tree,   // a window with light lines; its header, so many rows high, is region 0, the rest 1
        World,  // the field: dark outlines; regions 0 to 3 from top to bottom, 4 left, 5 right, 6 in the middle above
    };
    static std::unique_ptr<TexelScene> FromTexture(const Texture* picture, int w, int h, Kind kind, int headerTexels = 0);

private:
    void Sample(const Texture& picture);
    void FindLines(Kind kind, int header);
    float StepAt(int x, int y) const;  // the largest difference from a neighbour
    int FieldRegion(int x, int y) const;
};

} // namespace Marrowvane
