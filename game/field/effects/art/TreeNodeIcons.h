#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

#include <string_view>

namespace Marrowvane {

struct CutleryDef;
struct TreeNodeDef;

// The small pictures of the skill tree: glyphs of 16 × 16 and corner badges of 8 × 8, on one texture that is made on first
// use. Boon cards name them too, exactly as they are written here.
struct TreeNodeIcons {
    enum class Glyph {
        Diamond, Coin, Burst, Plus, Clock, Star, Arrow, Drop, Leaf, Seed, Minion, Ring, Jar, Sun, Key, Gear, GoldenStar, Map, Fruit, Sword,
    };
    enum class Corner { None, Coin, CoinStack, Burst, Sparkle, Plus, Key, Tag, Star };
    static constexpr int GlyphCount = Enum::Count<Glyph>(), CornerCount = Enum::Count<Corner>();
    static constexpr float PPU = 100 / 3.f;

    static Sprite* Get(Glyph glyph);    // none for a number beyond the list
    static Sprite* Get(Corner corner);  // none for None
    static Sprite* JamJar();

    // What a node shows where its own row names no picture.
    static Glyph GlyphOf(const TreeNodeDef* node);
    static Corner CornerOf(const TreeNodeDef* node);        // of one about cutlery
    static Glyph SpecialGlyph(std::string_view target);
    static const CutleryDef* CutleryOf(const TreeNodeDef* node);  // the tier that it is about, or none
    static Sprite* CutleryArt(const CutleryDef* tier);
};

} // namespace Marrowvane
