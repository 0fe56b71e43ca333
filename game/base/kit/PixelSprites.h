#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <initializer_list>
#include <string_view>

namespace Marrowvane {

// The small pictures of the interface, made from rows of text on first use. White and grey, so that an image's colour
// tints them; the outline stays near black. One sprite pixel is one interface texel: 3 canvas units.
struct PixelSprites {
    static constexpr float PPU = 100 / 3.f;

    static Sprite* Plate();         // bevelled; tint it with PlateTint
    static Sprite* PlateFlat();
    static Sprite* Inset();
    static Sprite* Socket();
    static Sprite* SocketDashed();
    static Sprite* Plus();
    static Sprite* KeyCap();
    static Sprite* KeyCapDown();
    static Sprite* MouseBody();
    static Sprite* MouseLeft();
    static Sprite* MouseRight();
    static Sprite* MouseWheel();
    static Sprite* Frame1();
    static Sprite* Dot();
    static Sprite* Pill();
    static Sprite* ArrowRight();
    static Sprite* ArrowDown();
    static Sprite* Pause();
    static Sprite* Lock();
    static Sprite* Cross();
    static Sprite* Check();
    static Sprite* Bracket();
    static Sprite* TailDown();
    static Sprite* TailUp();
    static Sprite* Pip();
    static Sprite* PipEmpty();
    static Sprite* Solid();
    static Sprite* GridDot();       // for tiled grounds

    static bool Valid(Sprite* sprite) { return sprite && sprite->GetTexture(); }
    // What was made once; made anew only when somebody destroyed it.
    template <class Make> static Sprite* Kept(Ref<Sprite>& kept, Make make) {
        if (!Valid(kept)) kept = make();
        return kept;
    }

    using Rows = std::initializer_list<std::string_view>;
    // "O" outline, "F" fill, "H" highlight, "S" shadow, anything else transparent; the first row is the top one.
    static Sprite* FromRows(Rows rows, Vec4 border = {});
    static Sprite* MakeBox(int size, float slice, bool bevel, bool flat);
    static Sprite* MakeInset(int size, float slice);
    static Sprite* MakeGrid(int size);
    static Sprite* MousePart(char part);  // "l", "r", "w", or "B" for the whole mouse
    static Sprite* Bake(std::span<const Color32> bottomFirst, int w, int h, Vec4 border = {});
    static Color32 Code(char c, bool flat = true);

    // The tint with which the plate's grey fill shows exactly this colour.
    static Color PlateTint(Color body);
};

// Puts a sprite into a box at a whole scale.
struct PixelIcon {
    // As large as fits, centred.
    static Image* Fit(Node* box, Sprite* sprite, int maxScale = 8);
    // At a fixed texel size; of a tall sprite only the top rows that fit.
    static Image* Head(Node* box, Sprite* sprite, float texel = 3);
    static Image* Art(Node* box);
    static Sprite* TopCrop(Sprite* sprite, int rows);
    // Half a unit where an odd margin would put the art between two units.
    static float HalfFix(float margin) { return RoundToInt(margin) % 2 != 0 ? 0.5f : 0; }
};

// A hard outline: eight copies of the graphic behind it, and on request three more as its shadow.
class PixelOutline final : public MeshEffect {
public:
    void Configure(Color color, float px, Vec2 shadow = {});
    void SetColor(Color color);
    Color EffectColor() const { return effectColor; }
    bool UseGraphicAlpha() const { return useGraphicAlpha; }
    void SetUseGraphicAlpha(bool use);
    void Modify(MeshBuilder& mesh) override;
    void Fields(auto& f) { f("effectColor", effectColor); f("distance", distance); f("shadowOffset", shadowOffset); f("useGraphicAlpha", useGraphicAlpha); }

private:
    Color effectColor{0.04f, 0.03f, 0.03f, 0.95f};
    float distance = 3;
    Vec2 shadowOffset;
    bool useGraphicAlpha = true;
};

// Twelve soft rays behind cards.
struct PixelRays {
    static Sprite* Get();
};

} // namespace Marrowvane
