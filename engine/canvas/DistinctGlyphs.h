#pragma once
// Amounts end in units such as "B", "Oc" and "Dc". So that none passes for a figure or for another one, a zero has a stroke, a D is
// pointed and a B has a smaller upper half, whatever the font thinks.

#include <cstdint>

struct FT_FaceRec_;

namespace Engine {

// The font's own zero with a stroke, if it keeps one beside the plain zero; else the same glyph.
std::uint32_t DistinctIndex(FT_FaceRec_* face, char32_t character, std::uint32_t index);

// Changes the picture in the face's slot where it must, one of a pixel font.
void MakeDistinct(FT_FaceRec_* face, char32_t character);
// Draws the outline in the face's slot. Whether there is a picture then.
bool RenderDistinct(FT_FaceRec_* face, char32_t character);

} // namespace Engine
