#include "engine/canvas/TextLayout.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <string>

namespace Engine {
namespace {

bool IsIdeograph(char32_t c) {
    return (c >= 0x2E80 && c < 0x3130) || (c >= 0x31A0 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFF66)
        || (c >= 0x20000 && c < 0x30000);
}

// Takes no room: joiners, marks that only steer other characters, line feeds.
bool IsInvisible(char32_t c) { return c == '\n' || (c >= 0x200B && c <= 0x200F) || c == 0x2060 || c == 0xFEFF || (c >= 0xFE00 && c <= 0xFE0F); }

bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x200B || c == 0x3000; }

constexpr std::u32string_view NeverFirst = U"、。，．・：；？！）］｝」』】〉》〕”’…‥ーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ々!?),.:;]}%";
constexpr std::u32string_view NeverLast = U"（［｛「『【〈《〔“‘([{";

// May a line end between the two? Korean and the alphabets break at spaces, Chinese and Japanese nearly everywhere.
bool MayBreak(char32_t before, char32_t after) {
    if (IsSpace(before)) return !IsSpace(after);
    if (before == 0x2014 || before == 0x2013) return after != ' ';
    const auto isDigit = [](char32_t c) { return c >= '0' && c <= '9'; };
    if ((!IsIdeograph(before) && !IsIdeograph(after)) || isDigit(before) || isDigit(after)) return false;  // a number stays with what it counts
    return after > ' ' && NeverFirst.find(after) == NeverFirst.npos && NeverLast.find(before) == NeverLast.npos;
}

// Reads "<color=…>" or "</color>" at the start; 0 when there is neither.
std::size_t TagLength(std::string_view text, bool& opens, Color& color) {
    constexpr std::string_view opening = "<color=", closing = "</color>";
    if (text.starts_with(closing)) {
        opens = false;
        return closing.size();
    }
    const std::size_t end = text.substr(0, 64).find('>');
    if (!text.starts_with(opening) || end == text.npos) return 0;
    opens = true;
    return Color::Parse(std::string(text.substr(opening.size(), end - opening.size())).c_str(), color) ? end + 1 : 0;
}

} // namespace

bool IsBlank(char32_t c) { return c <= ' ' || c == 0xA0 || (c >= 0x2000 && c <= 0x200A) || c == 0x202F || c == 0x3000 || IsInvisible(c); }

void TextLayout::Build(Font& font, std::string_view text, float room, bool tags) {
    Read(font, text, tags);
    lines.clear();
    width = 0;
    Break(room);
}

void TextLayout::Read(Font& font, std::string_view text, bool tags) {
    characters.clear();
    colors.clear();
    std::vector<std::int16_t> open;
    Font::Data& data = *font.data;
    static const FontGlyph nothing;
    const FontGlyph* space = &data.Glyph(font, ' ');
    for (std::size_t at = 0; at < text.size();) {
        if (tags && text[at] == '<') {
            bool opens = false;
            Color color;
            if (const std::size_t length = TagLength(text.substr(at), opens, color)) {
                at += length;
                if (opens) {
                    open.push_back(std::int16_t(colors.size()));
                    colors.push_back(color);
                } else if (!open.empty()) {
                    open.pop_back();
                }
                continue;
            }
        }
        const char32_t code = Text::Next(text, at);
        if (code == '\r') continue;
        const FontGlyph* glyph = IsInvisible(code) ? &nothing : code <= ' ' || code == 0xA0 ? space : &data.Glyph(font, code);
        characters.push_back({glyph, 0, code, open.empty() ? std::int16_t(-1) : open.back()});
    }
}

void TextLayout::Break(float room) {
    constexpr float slack = 0.01f;  // a text fits into the width that was measured for it
    const int count = int(characters.size());
    int first = 0, chance = 0;  // the last place where this line may end
    float x = 0;
    for (int i = 0; i < count; ++i) {
        Character& c = characters[std::size_t(i)];
        c.x = x;
        if (c.code == '\n') {
            EndLine(first, i, false);
            first = chance = i + 1;
            x = 0;
            continue;
        }
        if (room > 0 && i > first) {
            if (MayBreak(characters[std::size_t(i - 1)].code, c.code)) chance = i;
            if (x + c.glyph->advance > room + slack && !IsSpace(c.code)) {
                const int next = chance > first ? chance : i;  // a word too long for a line is cut
                EndLine(first, next, true);
                const float back = characters[std::size_t(next)].x;
                for (int moved = next; moved <= i; ++moved) characters[std::size_t(moved)].x -= back;
                x -= back;
                first = chance = next;
            }
        }
        x += c.glyph->advance;
    }
    EndLine(first, count, false);
}

void TextLayout::EndLine(int first, int end, bool atBreak) {
    constexpr char32_t divider = 0xB7;  // "·" between two remarks
    const auto trimmed = [&](int last) {
        while (last > first && IsSpace(characters[std::size_t(last - 1)].code)) --last;
        return last;
    };
    int last = atBreak ? trimmed(end) : end;
    if (atBreak && last > first + 1 && characters[std::size_t(last - 1)].code == divider && IsSpace(characters[std::size_t(last - 2)].code)) {
        characters[std::size_t(last - 1)].code = ' ';  // the break divides them
        last = trimmed(last);
    }
    const float length = last > first ? characters[std::size_t(last - 1)].x + characters[std::size_t(last - 1)].glyph->advance : 0;
    lines.push_back({first, end, length});
    width = std::max(width, length);
}

} // namespace Engine
