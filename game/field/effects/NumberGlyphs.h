#pragma once

#include "engine/picture/Texture.h"
#include "Engine.h"

#include <string_view>

namespace Marrowvane {

// The letters of flying numbers: small, with an outline of their own, and all on one texture, so that hundreds of numbers
// are one mesh. Beside them lie two badges for critical hits.
struct NumberGlyphs {
    // All that the short form of a number can hold, and both signs. A glyph's number is its place here.
    static constexpr std::string_view Charset = "0123456789.-KMBTQaixSp+OcNoDUe";
    static constexpr int Of(char c) { return Charset.find(c) == Charset.npos ? -1 : int(Charset.find(c)); }

    // Sizes in texels.
    static constexpr int CellWidth = 8, CellHeight = 10, BadgeSize = 10;

    static Texture* Paint();  // a new one, which belongs to the caller
    static Rect Uv(int glyph);
    static Rect BadgeUv(bool superCrit);
};

} // namespace Marrowvane
