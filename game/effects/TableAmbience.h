#pragma once

#include "game/Engine.h"

#include <array>

namespace Engine {
class Sprite;
class SpriteRenderer;
class Texture;
}

namespace Marrowvane {

// The light over the table. It changes as the skill tree grows: a warm evening, dusk, and a night with one lamp.
class TableAmbience final : public Component {
public:
    std::array<Color, 4> stageTint{{{0, 0, 0, 0}, {1, 0.55f, 0.25f, 0.22f}, {0.15f, 0.2f, 0.45f, 0.38f}, {0.08f, 0.1f, 0.3f, 0.5f}}};
    int tintSortingOrder = 100;
    float fadeSeconds = 1.2f;

    TableAmbience();
    ~TableAmbience() override;
    void Created() override;
    void Update() override;

private:
    int Stage() const;

    Ref<SpriteRenderer> veil;
    Owned<Texture> flatPicture, lampPicture;
    Owned<Sprite> flat, lamp;  // one unit wide
    Color shown{0, 0, 0, 0};
};

} // namespace Marrowvane
