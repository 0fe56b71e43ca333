#pragma once
// Breaks a text into lines and tells where each character stands. All lengths are in font pixels of the text's font.

#include "engine/canvas/FontGlyphs.h"
#include "engine/core/Geometry.h"

#include <string_view>
#include <vector>

namespace Engine {

class TextLayout {
public:
    struct Character {
        const FontGlyph* glyph;
        float x;             // of its pen, from the start of its line
        char32_t code;
        std::int16_t color;  // in `colors`; −1 is the text's own
    };
    struct Line {
        int first, end;      // characters
        float width;         // without the spaces at a break
    };

    // A width of 0 or less never wraps. Colour tags are read when asked, else shown as they stand.
    void Build(Font& font, std::string_view text, float width, bool tags);

    std::vector<Character> characters;
    std::vector<Line> lines;  // at least one
    std::vector<Color> colors;
    float width = 0;          // of the longest line

private:
    void Read(Font& font, std::string_view text, bool tags);
    void Break(float room);
    void EndLine(int first, int end, bool atBreak);
};

// Takes no quad.
bool IsBlank(char32_t character);

} // namespace Engine
