#pragma once
#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/picture/Texture.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// A typeface with its glyph pictures. A glyph that it lacks comes from a fallback, in the end from the built-in font.
class Font final : public Object {
public:
    // A font file below assets/, "Fonts/Galmuri11"; none when missing or broken. The same file gives the same font.
    static Font* FromFile(const std::string& file, bool pixel);
    static Font* BuiltIn();  // always there
    void SetFallbacks(std::vector<Font*> fonts);
    void SetNarrower(std::vector<Font*> fonts);  // for texts with a word that is longer than a line, the next one first

    // A pixel font is drawn at whole multiples of its em, without smoothing.
    const bool pixel;
    // In font pixels at the em size; read from the file, a table may know better.
    float em = 16, ascent = 13, descent = 3, lineHeight = 16;

    bool HasGlyph(char32_t character) const;              // itself, without fallbacks
    float Advance(char32_t character, float size) const;  // 0 for a missing one
    // Makes glyphs ahead; size on the screen in pixels.
    void Request(std::string_view characters, float size);
    Filter filter;
    // This font's glyphs began a new texture. Texts already drawn keep the old one and stay as they are; drawn anew, they
    // share the new one with the others.
    static Event<Font*> OnAtlasRebuilt;

    struct Data;
    const std::unique_ptr<Data> data;

private:
    Font(std::unique_ptr<Data> data, bool pixel);
    ~Font() override;
};

} // namespace Engine
