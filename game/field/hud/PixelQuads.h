#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <vector>

namespace Marrowvane {

// Plain rectangles, told anew in every frame. Its mesh is made again only when they changed.
class PixelQuads final : public Graphic {
public:
    void Clear() { quads.clear(); }
    // In canvas units from the upper left corner, y downwards.
    void Add(float x, float y, float w, float h, Color32 color);
    void Commit();
    void Fill(MeshBuilder& mesh) override;

private:
    struct Quad {
        float x, y, w, h;
        Color32 color;
        bool operator==(const Quad&) const = default;
    };
    std::vector<Quad> quads, committed;
};

} // namespace Marrowvane
