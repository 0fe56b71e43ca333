#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/core/Event.h"

#include <string>

namespace Engine {

// A typeface with its glyph pictures. A glyph that it lacks comes from the fallback.
class Font final : public Object {
public:
    static constexpr std::string_view AssetType = "font";  // a font file below assets/ or of an installed package

    static Font* FromFile(const std::string& file, bool pixel);  // none when missing or broken
    static Font* BuiltIn();  // always there
    void SetFallbacks(std::vector<Font*> fonts);

    // A pixel font is drawn at whole multiples of its em, without smoothing.
    bool pixel = false;
    float em = 16, ascent = 13, descent = 3, lineHeight = 16;  // in font pixels at the em size

    bool HasGlyph(char32_t character) const;
    float Advance(char32_t character, float size) const;  // 0 for a missing one
    // Makes glyphs ahead; size on the screen in pixels.
    void Request(std::string_view characters, float size);
    Filter filter = Filter::Point;
    static Event<Font*> OnAtlasRebuilt;

    struct Data;
    std::unique_ptr<Data> data;
private:
    friend struct FontStore;
    Font() = default;
    ~Font() override;
};

enum class TextAnchor { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight };

class Label final : public Graphic {
public:
    const std::string& GetText() const { return text; }
    void SetText(std::string_view value);  // the same text again costs nothing
    Font* GetFont() const { return font; }
    void SetFont(Font* value);
    float Size() const { return size; }
    void SetSize(float units);
    TextAnchor Anchor() const { return anchor; }
    void SetAnchor(TextAnchor value);
    void SetLineSpacing(float factor);  // times the font's line height
    float LineSpacing() const { return lineSpacing; }
    void SetWrap(bool wrap);            // else it runs on
    bool Wraps() const { return wrap; }
    void SetCut(bool cut);              // lines below the rectangle aren't drawn
    void SetColorTags(bool on);         // <color=#RRGGBB>…</color>
    bool ColorTags() const { return tags; }
    void SetVisibleCharacters(int count);  // −1: all; no new layout
    int CharacterCount() const;            // without tags

    // Exact and at once, also for texts that were never drawn. Measured once for each text, font, size and width.
    float PreferredWidth();              // without wrapping
    float PreferredHeight(float width);
    float PreferredHeight() { return PreferredHeight(GetNode().Size().x); }
    Vec2 Measure(std::string_view other, float width = 0) const;  // another text with these settings; width 0: no wrapping
    int LineCount(float width);

    Texture* MainTexture() const override;
    void Fill(MeshBuilder& mesh) override;  // one quad for each visible character, in order
    Vec2 PreferredSize(float width) override;
    void Fields(auto& f) { Graphic::Fields(f); f("text", text); f("font", font); f("size", size); f("anchor", anchor); f("lineSpacing", lineSpacing); f("wrap", wrap); f("cut", cut); f("tags", tags); f("visible", visible); }

private:
    std::string text;
    Ref<Font> font;
    float size = 14, lineSpacing = 1;
    TextAnchor anchor = TextAnchor::UpperLeft;
    bool wrap = true, cut = false, tags = false;
    int visible = -1;
};

// Copies of a graphic's mesh behind it.
class Outline final : public MeshEffect {
public:
    Color color{0, 0, 0, 0.5f};
    Vec2 distance{1, -1};
    void Modify(MeshBuilder& mesh) override;
    void Fields(auto& f) { f("color", color); f("distance", distance); }
};
class Shadow final : public MeshEffect {
public:
    Color color{0, 0, 0, 0.5f};
    Vec2 distance{1, -1};
    void Modify(MeshBuilder& mesh) override;
    void Fields(auto& f) { f("color", color); f("distance", distance); }
};

} // namespace Engine
