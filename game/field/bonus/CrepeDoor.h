#pragma once

#include "bonus/CrepePortalArt.h"

#include <optional>

namespace Engine {
class Sprite;
class SpriteRenderer;
}

namespace Marrowvane {

// The crepe portal as it stands on the field, on the texels of the fruit.
class CrepeDoor {
public:
    static float TexelsPerUnit();
    static float Diameter() { return 2 * CrepePortalArt::Radius / TexelsPerUnit(); }

    CrepeDoor();
    ~CrepeDoor();
    void Build(Node& parent);

    struct Look {
        float open = 0, age = 0;
        int scallops = CrepePortalArt::Scallops;
        bool hover = false;
        std::optional<double> keyTurnedAt;  // a key opened it then
    };
    void Draw(Vec2 at, const Look& look);
    void Hide();

    void Advance(float layersPerSecond);  // into its tunnel, as far as the player likes motion
    void Restart() { depth = 0; }

private:
    void FitSprite();

    std::optional<CrepePortalArt> art;
    Owned<Sprite> sprite;
    Ref<SpriteRenderer> view;
    float spriteTexels = 0;  // to a unit, for which the sprite was made
    float depth = 0;
};

} // namespace Marrowvane
