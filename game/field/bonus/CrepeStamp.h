#pragma once

#include "Engine.h"

namespace Engine {
class Image;
class Sprite;
class Texture;
class Label;
}

namespace Marrowvane {

// "CLICK!" over an open crepe portal, with an arrow down to it. Where the screen ends above it, it stands below the portal.
class CrepeStamp {
public:
    CrepeStamp();
    ~CrepeStamp();
    void Build(Node& parent);
    void Show(Vec2 portal, float height, float alpha);  // the height as a share of the screen's
    void Hide();

private:
    Owned<Texture> arrowPicture;
    Owned<Sprite> arrowSprite;
    Ref<Label> text;
    Ref<Image> arrow;
};

} // namespace Marrowvane
