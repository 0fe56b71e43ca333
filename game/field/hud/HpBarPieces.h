#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <array>

namespace Marrowvane {

// The crumbs that fly off the bar of hit points, as flat squares on its texel grid.
class HpBarPieces final : public Graphic {
public:
    static constexpr int MaxPieces = 40;
    enum class Shape { Square, Sliver, Drop };

    // In canvas units from the upper left corner, y downwards.
    struct Piece {
        Vec2 at, velocity;
        float age = 0, life = 0, gravity = 0;
        Color color;
        int size = 1;  // texels
        Shape shape = Shape::Square;
    };

    void Add(const Piece& piece);  // dropped when there are too many
    void Step(float dt);
    int Count() const { return count; }
    const Piece& At(int i) const { return list[std::size_t(i)]; }
    void Fill(MeshBuilder& mesh) override;

private:
    std::array<Piece, MaxPieces> list;
    int count = 0;
};

} // namespace Marrowvane
