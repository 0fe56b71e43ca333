#pragma once

#include "Engine.h"

#include <array>

namespace Engine {
class Sprite;
class SpriteRenderer;
class Texture;
}

namespace Marrowvane {

// The light over the table. It changes as the skill tree grows: a warm evening, dusk, and a night around one lamp.
class TableAmbience final : public Component {
public:
    // Only towards the corners, and never so strong that the fruit loses its colours.
    std::array<Color, 4> stageTint{{{0, 0, 0, 0}, {1, 0.55f, 0.2f, 0.16f}, {0.5f, 0.2f, 0.4f, 0.16f}, {0.14f, 0.12f, 0.4f, 0.16f}}};
    int tintSortingOrder = 100;
    float fadeSeconds = 1.2f;

    TableAmbience();
    ~TableAmbience() override;
    void Created() override;
    void Update() override;

private:
    int Stage() const;

    Ref<SpriteRenderer> veil;
    Owned<Texture> picture;
    Owned<Sprite> lamp;  // one unit wide
    Color shown{0, 0, 0, 0};
};

} // namespace Marrowvane
