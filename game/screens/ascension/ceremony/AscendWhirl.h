#pragma once

#include "engine/picture/Mesh.h"
#include "ascension/ceremony/AscendLayers.h"

#include <array>
#include <functional>
#include <span>

namespace Marrowvane {

// A whirlpool that pulls cloth into its middle. Places are pixels from the screen's upper left corner.
struct Whirl {
    Vec2 sink;
    float rho = 0;    // what lay nearer than this is swallowed
    float kappa = 0;  // how far it turns on the way
    float well = 0, wellRadius = 1;  // the cloth sags in the middle

    // How far from the sink the point lay that is now seen so far from it.
    float SourceDistance(float distance) const { return std::sqrt(distance * distance + rho * rho) * (1 + well * std::exp(-distance / wellRadius)); }
    Vec2 Source(Vec2 seen) const;  // where it lay that is seen there
    // How far from it a point is seen that lay so far from it; 0: swallowed.
    float SeenDistance(float source) const;
};

// What a whirl leaves of pieces of cloth, as nets over the screen: their threads run around the sink and towards it, and there are
// none where a piece isn't seen. Each corner knows the place from which it was pulled.
class WhirlNet {
public:
    explicit WhirlNet(Vec2 screen) : screen(screen), mesh(Mesh::Create()) {}

    // Only what is seen there matters, and not nearer to the sink than so far.
    void Begin(const PixelBox& seen, float nearest);
    // The shader is told the piece's number. A shadow has a strength, and falls beside the piece.
    struct Mark { int id = 0; float shadow = 0; Vec2 beside; };
    void Add(const PixelBox& piece, const Mark& mark, const Whirl& whirl);
    // Only in squares of the screen: wherever one shows some of the piece, unless it is hidden there by where its middle lay.
    void AddSquares(const PixelBox& piece, const Mark& mark, const Whirl& whirl, std::span<const Vec2> corners, float side,
                    const std::function<bool(Vec2 source)>& hidden);
    bool Empty() const { return mesh->indices.empty(); }
    const Mesh& Finished();

private:
    static constexpr int MostThreads = 64;  // towards the sink
    struct Corner { Vec2 seen, source; std::uint32_t number; };
    using Thread = std::array<Corner, MostThreads + 1>;  // around the sink

    void Take(const Mark& mark);
    void AddPlain(const PixelBox& piece, const Whirl& whirl);
    void FindDirections(const PixelBox& piece, Vec2 sink);
    Corner AddCorner(Vec2 seen, Vec2 source);
    void AddThread(Thread& thread, const Whirl& whirl, float distance);
    void AddMeshes(const Thread& inner, const Thread& outer, const PixelBox& piece, float slack);

    Vec2 screen;
    Owned<Mesh> mesh;
    Rect view;
    float nearest = 0;
    // Of the piece that is being added.
    std::array<Vec2, MostThreads + 1> directions;
    int threads = 0;
    float angle = 0;  // between two of them
    Color32 ink;
    Vec2 beside;
};

} // namespace Marrowvane
