#include "engine/canvas/TextLayout.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

namespace Engine {
namespace {

bool IsIdeograph(char32_t c) {
    return (c >= 0x2E80 && c < 0x3130) || (c >= 0x31A0 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFF66)
        || (c >= 0x20000 && c < 0x30000);
}

// Takes no room: joiners, marks that only steer other characters, line feeds.
bool IsInvisible(char32_t c) { return c == '\n' || (c >= 0x200B && c <= 0x200F) || c == 0x2060 || c == 0xFEFF || (c >= 0xFE00 && c <= 0xFE0F); }

bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x200B || c == 0x3000; }
bool Holds(char32_t c) { return c == 0xA0 || c == 0x202F || c == 0x2060 || c == 0xFEFF || c == 0x2011; }  // what stands beside it
bool IsHyphen(char32_t c) { return c == '-' || c == 0x2010; }
bool IsDash(char32_t c) { return c == 0x2013 || c == 0x2014; }
bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }
bool IsHiragana(char32_t c) { return c >= 0x3041 && c < 0x30A0; }
bool IsKatakana(char32_t c) { return c >= 0x30A0 && c < 0x3100; }

constexpr std::u32string_view NeverFirst = U"、。，．・：；？！）］｝」』】〉》〕”’…‥ーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヶ々ゝゞ〜～!?),.:;]}%";
constexpr std::u32string_view NeverLast = U"（［｛「『【〈《〔“‘([{";
constexpr std::u32string_view NeverFirstWord = U"·:;!?%»";  // though a space stands before it
constexpr std::u32string_view Stops = U"、。，．；：？！）」』】》〉…!?,.";
constexpr std::u32string_view Particles = U"をはがにでともへのてば", Suffixes = U"的了着著过過们們吗嗎呢吧啊地得里裡上下中个個";
constexpr char32_t Divider = 0xB7;  // "·" between two remarks

bool Has(std::u32string_view all, char32_t c) { return all.find(c) != all.npos; }

constexpr float Never = -1;

// How unwillingly a line ends between the two, as a share of a line's length. Korean and the alphabets end at spaces and behind
// hyphens; Chinese and Japanese nearly everywhere, but best behind a stop, and then where a word seems to begin.
float Reluctance(char32_t before, char32_t after) {
    constexpr float BehindWord = 0.1f, BehindHyphen = 0.2f, BeforeWord = 0.25f, BehindParticle = 0.4f, Anywhere = 0.5f, WithinWord = 0.8f,
                    BeforeDash = 0.9f;
    if (Holds(before) || Holds(after)) return Never;
    if (IsSpace(before)) return IsSpace(after) || Has(NeverFirstWord, after) ? Never : IsDash(after) ? BeforeDash : BehindWord;
    if (IsDash(before)) return after != ' ' ? 0 : Never;
    if (IsHyphen(before)) return after >= 'A' && Text::IsLetterOrDigit(after) ? BehindHyphen : Never;  // "−5" stays whole
    if ((!IsIdeograph(before) && !IsIdeograph(after)) || after <= ' ' || Has(NeverFirst, after) || Has(NeverLast, before)) return Never;
    if (Has(Stops, before)) return 0;
    if (Has(NeverLast, after)) return BeforeWord;
    if (IsDigit(before) || IsDigit(after)) return Never;  // a number stays with what it counts
    if (IsHiragana(after)) return IsHiragana(before) && Has(Particles, before) ? BehindParticle : WithinWord;
    if (IsHiragana(before)) return BeforeWord;
    if (IsKatakana(before) && IsKatakana(after)) return WithinWord;
    return Has(Suffixes, after) ? WithinWord : Has(Suffixes, before) ? BehindParticle : Anywhere;
}

constexpr float Lonely = 10, WithinTooLongWord = 50, WithinRemark = 0.5f, BehindLetter = 0.3f;  // what else a line's end may cost
constexpr float Slack = 0.01f;  // a text fits into the width that was measured for it
const FontGlyph Nothing;

float Apart(char32_t before, char32_t character, const Font& font) {
    return IsDigit(before) && Text::LooksLikeDigit(character) ? std::max(1.f, std::round(font.em / 6)) : 0;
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

struct TextLayout::Chance {
    int next;             // the character that begins the next line
    float start, edge;    // of that line; of the one before it
    float reluctance;
    int from = 0, lines = 0;  // the best way here: where its last line begins, how many lines, and what they cost
    float cost = 0;
};

// Each filled to the brim.
int TextLayout::FewestLines(const std::vector<Chance>& chances, float room) {
    int lines = 1;
    float start = chances[0].start;
    for (std::size_t i = 1; i < chances.size(); ++i)
        if (chances[i].edge - start > room + Slack && chances[i - 1].start != start) {
            start = chances[i - 1].start;
            ++lines;
        }
    return lines;
}

bool IsBlank(char32_t c) { return c <= ' ' || c == 0xA0 || (c >= 0x2000 && c <= 0x200A) || c == 0x202F || c == 0x3000 || IsInvisible(c); }

void TextLayout::Build(Font& font, std::string_view text, float room, bool tags) {
    Read(font, text, tags);
    lines.clear();
    width = 0;
    letters = 1;
    if (room > 0 && longest > room + Slack)
        for (const auto& narrower : font.data->narrower) {
            if (LongestWord() <= room + Slack) break;
            if (narrower && Wear(*narrower)) letters = narrower->em / font.em;
        }
    Break(room);
}

void TextLayout::Read(Font& font, std::string_view text, bool tags) {
    characters.clear();
    colors.clear();
    longest = 0;
    std::vector<std::int16_t> open;
    Font::Data& data = *font.data;
    const FontGlyph* space = &data.Glyph(font, ' ');
    float x = 0;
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
        const FontGlyph* glyph = IsInvisible(code) ? &Nothing : code <= ' ' || code == 0xA0 ? space : &data.Glyph(font, code);
        if (!characters.empty()) x += Apart(characters.back().code, code, font);
        characters.push_back({glyph, x, code, open.empty() ? std::int16_t(-1) : open.back()});
        x = code == '\n' ? 0 : x + glyph->advance;
        longest = std::max(longest, x);
    }
}

// The same text in another font, unless that lacks one of its letters.
bool TextLayout::Wear(Font& face) {
    Font::Data& data = *face.data;
    for (const Character& c : characters)
        if (Text::IsLetterOrDigit(c.code) && !face.HasGlyph(c.code)) return false;
    float x = 0;
    char32_t before = 0;
    for (Character& c : characters) {
        if (c.glyph != &Nothing) c.glyph = &data.Glyph(face, c.code <= ' ' || c.code == 0xA0 ? U' ' : c.code);
        c.x = x += Apart(std::exchange(before, c.code), c.code, face);
        x = c.code == '\n' ? 0 : x + c.glyph->advance;
    }
    return true;
}

float TextLayout::LongestWord() const {
    float start = 0, most = 0;
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const Character& c = characters[i];
        if (i == 0 || characters[i - 1].code == '\n' || Reluctance(characters[i - 1].code, c.code) != Never) start = c.x;
        if (!IsSpace(c.code)) most = std::max(most, c.x + c.glyph->advance - start);
    }
    return most;
}

// --- Lines ---

void TextLayout::Break(float room) {
    const int count = int(characters.size());
    for (int first = 0, end = 0;; first = ++end) {
        while (end < count && characters[std::size_t(end)].code != '\n') ++end;
        if (room > 0 && longest > room + Slack && RightEdge(first, Trimmed(first, end)) > room + Slack) Balance(first, end, room);
        else EndLine(first, end, false);
        if (end >= count) return;
    }
}

int TextLayout::Trimmed(int first, int end) const {
    while (end > first && IsSpace(characters[std::size_t(end - 1)].code)) --end;
    return end;
}

// Where a line ends that breaks there: spaces say nothing, nor does a divider.
int TextLayout::EndBefore(int first, int next) const {
    const int end = Trimmed(first, next);
    int said = end - 1;
    if (said <= first || characters[std::size_t(said)].code != Divider) return end;
    while (said > first && (IsSpace(characters[std::size_t(said - 1)].code) || characters[std::size_t(said - 1)].code == 0xA0)) --said;
    return said < end - 1 ? said : end;
}

float TextLayout::RightEdge(int first, int end) const {
    return end > first ? characters[std::size_t(end - 1)].x + characters[std::size_t(end - 1)].glyph->advance : 0;
}

// A single sign of Chinese or Japanese, with or without a stop.
bool TextLayout::IsLonely(int first, int next) const {
    if (!IsIdeograph(characters[std::size_t(first)].code)) return false;
    while (++first < next && (Has(NeverFirst, characters[std::size_t(first)].code) || IsSpace(characters[std::size_t(first)].code))) {}
    return first >= next;
}

// As few lines as possible, and of all ways to do so the one with the most even lines and the most willing ends.
void TextLayout::Balance(int first, int end, float room) {
    static auto& chances = *new std::vector<Chance>;
    FindChances(first, end, room, chances);
    const float even = (chances.back().edge - chances[0].start) / float(FewestLines(chances, room));
    for (std::size_t to = 1; to < chances.size(); ++to) {
        Chance& chance = chances[to];
        for (std::size_t from = to; from-- > 0;) {
            const Chance& begin = chances[from];
            const float length = chance.edge - begin.start, share = length / even;
            if (length > room + Slack && from + 1 < to) break;
            float cost = begin.cost + share * share + chance.reluctance;
            if (IsLonely(begin.next, chance.next)) cost += Lonely;
            if (chance.lines && (chance.lines < begin.lines + 1 || (chance.lines == begin.lines + 1 && chance.cost <= cost))) continue;
            chance.lines = begin.lines + 1;
            chance.cost = cost;
            chance.from = int(from);
        }
    }
    static auto& ends = *new std::vector<int>;
    ends.clear();
    for (int at = int(chances.size()) - 1; at > 0; at = chances[std::size_t(at)].from) ends.push_back(chances[std::size_t(at)].next);
    for (int line = first; !ends.empty(); ends.pop_back()) {
        EndLine(line, ends.back(), ends.back() < end);
        line = ends.back();
    }
}

// Everywhere that a line of this paragraph may end, from its start to its end.
void TextLayout::FindChances(int first, int end, float room, std::vector<Chance>& chances) const {
    const auto codeAt = [&](int i) { return characters[std::size_t(i)].code; };
    const auto add = [&](int next, float reluctance) {
        const bool last = next == end;
        chances.push_back({next, last ? 0 : characters[std::size_t(next)].x, RightEdge(first, last ? Trimmed(first, next) : EndBefore(first, next)), reluctance});
    };
    const auto behindDivider = [&](int next) {
        const int said = Trimmed(first, next);
        return said > first && said < next && codeAt(said - 1) == Divider;
    };
    chances.clear();
    chances.push_back({first, characters[std::size_t(first)].x, 0, 0});
    bool remarks = false;
    for (int i = first + 1; i <= end; ++i) {
        float reluctance = i == end ? 0 : Reluctance(codeAt(i - 1), codeAt(i));
        if (reluctance == Never) continue;
        const int word = chances.back().next;
        if (RightEdge(word, Trimmed(word, i)) - chances.back().start > room + Slack)
            for (int cut = word + 1; cut < i; ++cut) add(cut, WithinTooLongWord);  // no font is narrow enough
        // A word of one letter belongs to the next one.
        if (i < end && i > first + 1 && IsSpace(codeAt(i - 1)) && Text::IsLetterOrDigit(codeAt(i - 2)) && (i == first + 2 || IsSpace(codeAt(i - 3)))) reluctance += BehindLetter;
        if (i < end && IsSpace(codeAt(i - 1)) && i > first + 1 && Has(Stops, codeAt(i - 2)) && !IsDash(codeAt(i))) reluctance = 0;
        add(i, reluctance);
        remarks |= behindDivider(i);
    }
    if (!remarks) return;
    for (Chance& chance : chances)
        if (!behindDivider(chance.next)) chance.reluctance += WithinRemark;
}

void TextLayout::EndLine(int first, int end, bool atBreak) {
    const int last = atBreak ? EndBefore(first, end) : end;
    for (int i = last; i < end; ++i)
        if (characters[std::size_t(i)].code == Divider) characters[std::size_t(i)].code = ' ';  // the break divides them
    if (const float back = first < end ? characters[std::size_t(first)].x : 0; back != 0)
        for (int i = first; i < end; ++i) characters[std::size_t(i)].x -= back;
    const float length = last > first ? RightEdge(first, last) : 0;
    lines.push_back({first, end, length});
    width = std::max(width, length);
}

} // namespace Engine
