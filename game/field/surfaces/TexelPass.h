#pragma once

#include "engine/picture/Material.h"
#include "Engine.h"

#include <array>

namespace Engine {
class Camera;
class Mesh;
}

namespace Marrowvane {

// Draws the fruit into a small picture first, one pixel for each of its texels, and lets the screen only look them up. On
// phones that picture is split into sheets of every so many rows, of which only some are drawn anew in a frame.
// Whenever this can't be done, the fruit is drawn at the screen's own resolution.
class TexelPass {
public:
    struct Layers {
        Mesh* quad;
        Material *top, *under;  // under: none while no wipe runs
        Affine place;
        bool rippling;
        float drift = 0;  // seconds that the picture takes to follow; 0: it doesn't lag behind
    };

    bool Init();
    // Draws what the camera will see. False: not this time.
    bool Render(const Camera& camera, const Layers& layers);
    Material* View() const { return view; }  // shows it

    // No target could be made: nobody tries again until the program ends.
    static inline bool Unavailable = false;
    static bool FloorCrop();  // leaves out what panels hide
    static TextureFormat Format();  // of its pictures
    static void ResetStatics();

    static constexpr int MostSheets = 8;
    int TargetWidth() const;   // 0 before the first drawing
    int TargetHeight() const;

private:
    // Columns and rows of texels; left and bottom included, right and top not.
    struct Range {
        int left = 0, right = 0, bottom = 0, top = 0;
        int Width() const { return right - left; }
        int Height() const { return top - bottom; }
        bool Contains(const Range& o) const { return left <= o.left && right >= o.right && bottom <= o.bottom && top >= o.top; }
    };
    struct Grid;  // of the fruit's texels in the world

    static bool Eligible(const Layers& layers);
    static std::uint64_t LookOf(const Layers& layers, const Range& range);
    Range DrawnRange(const Camera& camera, const Grid& grid, int sheets);
    bool DrawWhole(const Layers& layers, const Grid& grid, const Range& range);
    bool DrawSheets(const Layers& layers, const Grid& grid, const Range& range, int sheets, int firstRow, int rows);
    // Those of one picture or sheet.
    struct Rows { int first, count, step; };
    void Refresh(Texture& picture, int slice, const Layers& layers, const Grid& grid, const Range& range, Rows rows, std::uint64_t look);
    bool MovesWhileDrifting(const Layers& layers) const { return layers.drift > 0 && drawnAs[0] != 0 && seen.frameId != frameId && seen.sheets == frame.sheets; }
    void Blend(Texture& picture, int slice, Texture& from, Vec4 part, float share);
    static void DrawRows(Texture& picture, int slice, const Layers& layers, const Grid& grid, const Range& columns, Rows rows);
    bool EnsureTarget(int width, int height);
    bool EnsureSheets(int width, int rows, int sheets);

    Owned<Material> view;
    Owned<Texture> target, sheetTarget;

    // For a picture that changes softly: the newest one, of which a little is mixed into the other, and the one that was seen
    // before the frame moved.
    Owned<Texture> newest, former;
    Owned<Material> mixing;
    Owned<Mesh> page;
    struct { int left = 0, firstRow = 0, width = 0, rows = 0, sheets = 0, frameId = -1; } seen;
    bool carriesOver = false;

    // What the sheets cover. It only moves when the view leaves it, so that a shake costs nothing.
    struct Frame {
        Range range;
        Vec4 tileWorld{};
        bool cropped = false;
        int sheets = 0;
    } frame;
    int frameId = 0;
    std::array<std::int64_t, MostSheets> drawnAt{};
    std::array<int, MostSheets> drawnFor{};
    std::array<std::uint64_t, MostSheets> drawnAs{};
    std::array<double, MostSheets> drawnWhen{};

    static inline int floorCrop = -1;
};

} // namespace Marrowvane
