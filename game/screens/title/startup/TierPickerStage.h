#pragma once

#include "Engine.h"

#include <array>
#include <string>
#include <vector>

namespace Engine {
class Camera;
class Material;
class Mesh;
class RawImage;
class Texture;
}

namespace Marrowvane {

class CutleryInstance;
class LevelTable;
struct FruitDef;
struct SurfaceDef;

// The live pictures above the picker's choices: a large one and six small ones. Each is a camera that looks at a piece of
// fruit lying in the world, on which small forks hop and leave real marks.
class TierPickerStage {
public:
    static constexpr int Tiles = 6;

    TierPickerStage();
    ~TierPickerStage();
    void Build(Node& canvas);
    void Layout(int width, int height, int preview, float scale);  // screen pixels, and how many a canvas unit has
    void Refresh();  // the look was changed
    void SpawnPieces();  // in place of those that hop there
    void Step();
    bool Painted() const { return painted > Tiles; }  // each of them once
    void Release();

    // Which fruit the small pictures show: those on a list of wishes, else what the levels have, each surface once if they can.
    struct Pair {
        const FruitDef* fruit = nullptr;
        const SurfaceDef* surface = nullptr;
    };
    static std::array<Pair, Tiles> ChoosePairs(const LevelTable& levels);

    // Where they lie: in rows above and below the large one, or in columns beside it, whichever sticks out less.
    using Places = std::array<Rect, Tiles>;
    static Places Arrange(const std::array<Vec2, Tiles>& sizes, Rect around, Rect inside);

private:
    struct View {
        Ref<Camera> camera;
        Owned<Texture> target;
        Ref<RawImage> image;
        Pair pair;
        Owned<Material> material;
        Ref<Node> quad;
        Rect world;
    };
    View MakeView(Node& canvas, const std::string& name, Pair pair);
    void Show(View& view, Vec2 pixels, Rect world) const;
    void Configure(const View& view) const;
    void BindMask(const View& view) const;
    void AddPiece(Rect area, Vec2 at, double firstHop, int tile);
    void TakeTurns();
    void RemovePieces();

    Ref<Node> stage;
    Owned<Mesh> square;
    View large;
    std::array<View, Tiles> tiles;
    int painted = 0;  // how many of them were, the large one first
    bool drawing = true;  // the last frame was

    static constexpr int Large = -1;
    struct Piece {
        Ref<CutleryInstance> piece;
        double nextHop = 0;
        int tile = Large;
        bool flying = false;
        double landedAt = Time::LongAgo;
    };
    std::vector<Piece> pieces;
};

} // namespace Marrowvane
