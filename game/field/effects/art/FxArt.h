#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

#include <string_view>
#include <vector>

namespace Marrowvane {

// The small pictures of the effects: chips, sparks, splashes, wedges of fruit, stains. Each is painted by code when it is first
// asked for, unless a drawn one lies under "Fx/", and then kept. 36 pixels make a world unit.
struct FxArt {
    static constexpr float PixelsPerUnit = 36;

    // The middle of the field's texel there.
    static Vec2 OnTexel(Vec2 at) {
        return {(std::floor(at.x * PixelsPerUnit) + 0.5f) / PixelsPerUnit, (std::floor(at.y * PixelsPerUnit) + 0.5f) / PixelsPerUnit};
    }

    // Single pictures.
    static Sprite* Mine();
    static Sprite* MineLight();
    static Sprite* Dot();
    static Sprite* UnitSquare();  // white
    static Sprite* GroundShadow();
    static Texture* Chip();
    static Texture* Spark();
    static Texture* Puff();
    static Texture* PunchSmall();

    // Sheets of frames, side by side; several rows are variants. Grey ones are tinted when they are shown (FxSheets.cpp).
    struct Sheet {
        Texture* picture;
        int frames, rows;
        // Of a frame, in units.
        Vec2 Size() const { return {float(picture->Width() / frames) / PixelsPerUnit, float(picture->Height() / rows) / PixelsPerUnit}; }
    };
    static Sheet Pop(int size, Color core, Color edge, std::string_view key);  // one for each key
    static Sheet PopGray(int size);
    static Sheet Ring(int diameter);
    static Sheet Gleam();
    static Sheet Splash(bool large);
    static Sheet Drops();
    static Sheet Chips(bool large);

    // Wedges of a fruit in its own colours: 6 shapes in 4 turns of 22.5 degrees. Paints into a sheet that was made here before
    // (FxWedges.cpp).
    static constexpr int WedgeShapes = 6, WedgeTurns = 4;
    static Texture* BakeWedges(Color rind, Color flesh, Texture* reuse = nullptr);
    static std::vector<Owned<Sprite>> WedgeSprites(Texture* sheet);  // by shape, then by turn

    // A stain of juice: large, medium or small, in three steps as it grows (FxStains.cpp).
    static Sprite* Stain(int size, int variant, int step);
};

} // namespace Marrowvane
