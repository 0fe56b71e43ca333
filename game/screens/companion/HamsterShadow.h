#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <map>

namespace Marrowvane {

// The shadow below the hamster when it is out of its pot: an ellipse in whole texels, smaller the higher the hamster hangs.
class HamsterShadow {
public:
    static constexpr float Lifted = 0.82f;  // its size while the hamster is held

    void Use(Node* node, int order);  // of the scene; may be none
    void PlaceAt(Vec2 centre, float scale);
    void Hide();
    void SetColor(Color color);
    Vec2 Centre() const { return node ? node->AnchoredPosition() : Vec2{}; }
    Vec2 AuthoredOffset() const { return offset; }
    static Color Dark();

private:
    struct Ellipse {
        Owned<Texture> texture;
        Owned<Sprite> sprite;
    };
    Vec2 Resize(float scale);
    static Ellipse Draw(int width, int height);

    Ref<Node> node;
    Ref<Image> image;
    Vec2 offset;
    int widthShown = -1;
    std::map<int, Ellipse> ellipses;  // by width
};

} // namespace Marrowvane
