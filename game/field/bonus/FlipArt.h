#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

#include <string>

namespace Engine {
class Material;
class SpriteRenderer;
}

namespace Marrowvane {

// What the flip sword is drawn with: its colours, the pictures of its light, and two materials that bury a sprite's foot.
class FlipArt {
public:
    static constexpr int Order = 900;  // of the blade; all else lies around it
    static constexpr Color Gold{1, 0.83f, 0.35f}, Cold{0.62f, 0.78f, 1};
    static Color Heat(int flips);  // from warm white over gold, orange and red to white-hot

    FlipArt();
    ~FlipArt();
    void Paint();
    static SpriteRenderer* Add(Node& parent, std::string name, int order, Sprite* sprite = nullptr, Material* material = nullptr);
    Material* Clip() const;   // as the sprite is
    Material* Solid() const;  // as a flat shape; where its shader is missing, as the sprite is

    Material* Light() const;  // adds to what is below

    Owned<Sprite> glow, ring, streak, fallbackBlade;
    Owned<Texture> spark;

private:
    Owned<Texture> glowPicture, ringPicture, streakPicture, bladePicture;
    Owned<Material> clip, solid, light;
};

} // namespace Marrowvane
