#pragma once

#include "engine/picture/Renderer.h"
#include "kit/TexelGrid.h"

#include <functional>
#include <string>

namespace Marrowvane {

struct VoidToyArt;

// A picture on the field that a toy paints anew whenever something moves. Each of its texels covers one of the fruit's.
// Places in it are texels from its foot, to the right and up.
class VoidToyView {
public:
    // The foot is counted from the lower left corner.
    void Build(Node& parent, const std::string& name, int width, int height, TexelPoint foot, int order);
    void Build(Node& parent, const std::string& name, int width, int height, int order) { Build(parent, name, width, height, {width / 2, height / 2}, order); }

    void Clear() { texels.Clear(); }
    void Put(int x, int y, Color32 color);
    // Dithered: a density of 1 leaves no gaps.
    void Disc(Vec2 centre, Vec2 half, Color32 color, float density) { Ellipse(centre, half, color, density, 0); }
    void Ring(Vec2 half, Color32 color, float density, float thick) { Ellipse({}, half, color, density, thick); }
    // Its first rows, from the top left corner on. Each may be shifted to the side; what dissolves loses ever more texels.
    void Draw(const VoidToyArt& art, int rows, const std::function<int(int row)>& shift, float dissolved);

    void Show(Vec2 at);  // what was painted, its foot on the texel at a place of the world
    void Hide();
    bool Shown() const { return view->EnabledSelf(); }

private:
    void Ellipse(Vec2 centre, Vec2 half, Color32 color, float density, float thick);

    TexelGrid texels;
    Owned<Texture> texture;
    Owned<Sprite> sprite;
    Ref<SpriteRenderer> view;
    TexelPoint foot;
};

} // namespace Marrowvane
