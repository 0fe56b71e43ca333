#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <vector>

namespace Marrowvane {

// Plain rectangles of the slam's layout, all in one mesh. Later ones lie above earlier ones.
class SlamQuads final : public Graphic {
public:
    static SlamQuads* Make(Node& canvas);

    void Begin() { quads.clear(); }
    void Add(float x, float y, float width, float height, Color32 color);  // x and y of the upper left corner
    void Commit();

    void Fill(MeshBuilder& mesh) override;

private:
    struct Quad { float x, y, width, height; Color32 color; };
    std::vector<Quad> quads;
    bool shown = false;  // the last mesh had some
};

} // namespace Marrowvane
