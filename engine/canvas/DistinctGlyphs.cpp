/*
 * Alters three characters: a zero gets a slanting stroke, D blunter corners and B a narrower upper
 * half. DistinctIndex gives the index to load, which may be the font's own other zero; the two
 * others work on the glyph in the face's slot. MakeDistinct edits one-bit pictures in place, while
 * RenderDistinct draws outlines, with the stroke added to a zero as a further contour.
 */
#include "engine/canvas/DistinctGlyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_BITMAP_H
#include FT_OUTLINE_H

#include <algorithm>

namespace Engine {
namespace {

struct Ink {
    FT_Bitmap& picture;
    int width = int(picture.width), height = int(picture.rows);

    // Eight pixels a byte, the leftmost in the highest bit: x = 10 is bit 0x20 of the second byte
    // in its row.
    unsigned char& ByteOf(int x, int y) const { return picture.buffer[y * picture.pitch + x / 8]; }
    bool At(int x, int y) const { return ByteOf(x, y) >> (7 - x % 8) & 1; }
    void Set(int x, int y, bool on) const {
        const auto bit = static_cast<unsigned char>(0x80 >> x % 8);
        ByteOf(x, y) = static_cast<unsigned char>(on ? ByteOf(x, y) | bit : ByteOf(x, y) & ~bit);
    }
    int LastIn(int y) const {
        int x = width - 1;
        while (x >= 0 && !At(x, y)) --x;
        return x;
    }
};

// From the lower left to the upper right, as far as the sides are straight.
void StrokeThrough(const Ink& zero) {
    for (int x = 1; x + 1 < zero.width; ++x)
        if (zero.At(x, zero.height / 2)) return;  // it has one
    int top = 0, bottom = zero.height - 1;
    while (top < bottom && !zero.At(0, top)) ++top;
    while (top < bottom && !zero.At(0, bottom)) --bottom;
    if (zero.width < 4 || top >= bottom) return;
    // Rounds to the nearest column and keeps off both sides: with width 5, top 1 and bottom 5 the
    // rows get columns 3, 2, 2, 1, 1.
    for (int y = top; y <= bottom; ++y) zero.Set(zero.width - 2 - ((y - top) * (zero.width - 3) * 2 + bottom - top) / (2 * (bottom - top)), y, true);
}

// A corner that was rounded by one pixel is rounded by two.
void Point(const Ink& letter) {
    for (const int side : {0, letter.height - 1}) {
        const int next = side ? side - 1 : 1, corner = letter.LastIn(side);
        // Only a corner rounded by exactly one pixel is touched, so a second pass changes nothing.
        if (letter.height < 5 || corner != letter.width - 2 || letter.LastIn(next) != corner + 1) continue;
        letter.Set(corner, side, false);
        letter.Set(corner + 1, next, false);
        letter.Set(corner, next, true);
    }
}

// Its upper half is one pixel narrower.
void NarrowUpperHalf(const Ink& letter) {
    const auto isBar = [&](int y) {
        for (int x = 0; x + 1 < letter.width; ++x)
            if (!letter.At(x, y)) return false;
        return true;
    };
    int middle = letter.height / 3;
    while (middle < letter.height && !isBar(middle)) ++middle;
    if (middle >= letter.height - 2) return;
    for (int y = 0; y < middle; ++y) {
        const int last = letter.LastIn(y);
        int start = last;
        while (start > 0 && letter.At(start - 1, y)) --start;
        if (last < 2) continue;
        letter.Set(last, y, false);
        // The stroke moves left by one and keeps its thickness. A run that begins at column 0 or 1
        // only gets shorter.
        if (start > 1) letter.Set(start - 1, y, true);
    }
}

} // namespace

std::uint32_t DistinctIndex(FT_Face face, char32_t character, std::uint32_t index) {
    constexpr FT_ULong OwnZero = 0xF000;  // where Galmuri keeps it
    // FreeType gives 0 for a character the font lacks; the index passed in stands then.
    const FT_UInt own = character == '0' && FT_IS_SCALABLE(face) ? FT_Get_Char_Index(face, OwnZero) : 0;
    return own ? own : index;
}

void MakeDistinct(FT_Face face, char32_t character) {
    const FT_GlyphSlot slot = face->glyph;
    // The slot must own its picture before it is edited, as the bitmap may belong to the font.
    // When that fails, the glyph stays as it was.
    if (!character || slot->bitmap.pixel_mode != FT_PIXEL_MODE_MONO || !slot->bitmap.buffer || FT_GlyphSlot_Own_Bitmap(slot)) return;
    const Ink ink{slot->bitmap};
    if (character == '0') StrokeThrough(ink);
    if (character == 'D') Point(ink);
    if (character == 'B') NarrowUpperHalf(ink);
}

bool RenderDistinct(FT_Face face, char32_t character) {
    const FT_GlyphSlot slot = face->glyph;
    if (character != '0' || slot->format != FT_GLYPH_FORMAT_OUTLINE) return !FT_Render_Glyph(slot, FT_RENDER_MODE_LIGHT);
    FT_Outline plain = slot->outline, stroked;
    if (FT_Outline_New(slot->library, FT_UInt(plain.n_points + 4), plain.n_contours + 1, &stroked)) return false;
    std::copy_n(plain.points, plain.n_points, stroked.points);
    std::copy_n(plain.tags, plain.n_points, stroked.tags);
    std::copy_n(plain.contours, plain.n_contours, stroked.contours);
    // The owner flag says who frees the arrays: stroked keeps its own, or FT_Outline_Done would
    // leave them.
    stroked.flags = (plain.flags & ~FT_OUTLINE_OWNER) | (stroked.flags & FT_OUTLINE_OWNER);

    // Ends within the letter's own strokes.
    FT_BBox box;
    FT_Outline_Get_CBox(&plain, &box);
    const FT_Pos width = box.xMax - box.xMin, height = box.yMax - box.yMin, thick = width / 7;
    const FT_Pos left = box.xMin + width / 5, right = box.xMax - width / 5, low = box.yMin + height / 4, high = box.yMax - height / 4;
    FT_Vector corners[] = {{left, low}, {left, low + thick}, {right, high}, {right, high - thick}};  // clockwise
    // The stroke must turn the same way as the outer contour, or the fill could cancel where they
    // cross.
    if (FT_Outline_Get_Orientation(&plain) == FT_ORIENTATION_POSTSCRIPT) std::reverse(std::begin(corners), std::end(corners));
    std::copy_n(corners, 4, stroked.points + plain.n_points);
    std::fill_n(stroked.tags + plain.n_points, 4, FT_CURVE_TAG_ON);
    stroked.contours[plain.n_contours] = static_cast<short>(plain.n_points + 3);

    slot->outline = stroked;
    const bool drawn = !FT_Render_Glyph(slot, FT_RENDER_MODE_LIGHT);
    // Put back before the stroked arrays are freed, so that the slot isn't left pointing at them.
    slot->outline = plain;
    FT_Outline_Done(slot->library, &stroked);
    return drawn;
}

} // namespace Engine
