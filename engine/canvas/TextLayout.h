#pragma once
// Breaks a text into lines and tells where each character stands. All lengths are in font pixels of the text's font.
//
// There are as few lines as possible, each about as long as the others. A word that is too long for a line brings the text into
// the font's next narrower one.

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
    float letters = 1;        // the em of the font that is worn, in ems of the text's own

private:
    void Read(Font& font, std::string_view text, bool tags);
    bool Wear(Font& face);
    float LongestWord() const;
    void Break(float room);
    void Balance(int first, int end, float room);
    struct Chance;  // to end a line
    void FindChances(int first, int end, float room, std::vector<Chance>& chances) const;
    static int FewestLines(const std::vector<Chance>& chances, float room);
    void EndLine(int first, int end, bool atBreak);
    int Trimmed(int first, int end) const;
    int EndBefore(int first, int next) const;
    float RightEdge(int first, int end) const;
    bool IsLonely(int first, int next) const;

    float longest = 0;        // as it would be without breaks
};

// Takes no quad.
bool IsBlank(char32_t character);

} // namespace Engine
