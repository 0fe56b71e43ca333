#pragma once
// Texts on a canvas, and the outline and shadow that graphics can have.

#include "engine/canvas/Font.h"
#include "engine/canvas/Graphic.h"

#include <string>

namespace Engine {

class GlyphSheet;
class TextLayout;

enum class TextAnchor { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight };

class Label final : public Graphic {
public:
    Label();
    ~Label() override;

    const std::string& GetText() const { return text; }
    void SetText(std::string_view value);  // the same text again costs nothing
    Font* GetFont() const { return font; }
    void SetFont(Font* value);          // none: the built-in one
    float Size() const { return size; }
    void SetSize(float units);          // of an em
    TextAnchor Anchor() const { return anchor; }
    void SetAnchor(TextAnchor value);
    void SetLineSpacing(float factor);  // times the font's line height
    void SetWrap(bool wrap);            // else it runs on
    bool Wraps() const { return wrap; }
    void SetCut(bool cut);              // lines below the rectangle aren't drawn
    void SetColorTags(bool on);         // <color=#RRGGBB>…</color>
    bool ColorTags() const { return tags; }
    void SetVisibleCharacters(int count);  // −1: all; no new layout
    int CharacterCount() const;            // without tags

    // Exact and at once, also for texts that were never drawn. Measured once for each text, font, size and width.
    float PreferredWidth();              // without wrapping
    float PreferredWidth(float room);    // of the longest line in such a room
    float PreferredHeight(float width);  // lines times line height
    float PreferredHeight() { return PreferredHeight(GetNode().Size().x); }
    Vec2 Measure(std::string_view other, float width = 0) const;  // another text with these settings; width 0: no wrapping
    int LineCount(float width);
    std::vector<std::string> Lines();    // as they stand now, each with the white space that ends it
    float LineHeight() const;            // in units

    Texture* MainTexture() const override;
    // One quad of four vertices for each visible character that isn't white space, in order.
    void Fill(MeshBuilder& mesh) override;
    Vec2 PreferredSize(float width) override;
    void Fields(auto& f) {
        Graphic::Fields(f); f("text", text); f("font", font); f("size", size); f("anchor", anchor);
        f("lineSpacing", lineSpacing); f("wrap", wrap); f("cut", cut); f("tags", tags); f("visible", visible);
    }

private:
    template <class T> bool Change(T& field, T value, bool measuresAnew);
    Font& Face() const;
    float Unit() const;  // units a font pixel
    const TextLayout& LaidOut(float width) const;
    bool Write(const TextLayout& laid, GlyphSheet& from, MeshBuilder& mesh) const;

    std::string text;
    Ref<Font> font;
    float size = 14, lineSpacing = 1;
    TextAnchor anchor = TextAnchor::UpperLeft;
    bool wrap = true, cut = false, tags = false;
    int visible = -1;

    // The last layout and what it was made for; its sheet holds the glyphs of the mesh.
    mutable std::unique_ptr<TextLayout> layout;
    mutable float layoutRoom = 0;
    mutable int layoutVersion = 0;  // of the font
    mutable bool measured = false;
    float widest = -1;  // without wrapping; −1 is unknown
    std::shared_ptr<GlyphSheet> sheet;
};

// Copies of a graphic's mesh behind it, in the four diagonal directions.
class Outline final : public MeshEffect {
public:
    Color color{0, 0, 0, 0.5f};
    Vec2 distance{1, -1};
    void Modify(MeshBuilder& mesh) override;
    void Fields(auto& f) { f("color", color); f("distance", distance); }
};
// One copy behind it.
class Shadow final : public MeshEffect {
public:
    Color color{0, 0, 0, 0.5f};
    Vec2 distance{1, -1};
    void Modify(MeshBuilder& mesh) override;
    void Fields(auto& f) { f("color", color); f("distance", distance); }
};

} // namespace Engine
