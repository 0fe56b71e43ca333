#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

#include <array>
#include <vector>

namespace Engine {
class SpriteRenderer;
}

namespace Marrowvane {

class CutleryInstance;

// Cutlery of the fifth grade has stars in its metal; now and then one of them sparkles.
class StarTwinkle final : public Component {
public:
    static inline Ref<StarTwinkle> Instance;
    void ClearAll();
    void Created() override;
    void LateUpdate() override;

    // The bright points of a piece's picture where a star may sparkle, in its own space; the same ones every time.
    static const std::vector<Vec2>& StarsOf(const CutleryInstance& piece);

private:
    struct Spark {
        Ref<SpriteRenderer> renderer;
        Ref<CutleryInstance> host;
        Vec2 at;  // in the host's picture
        double born = 0;
        bool live = false;
    };
    static bool MaySparkle(const CutleryInstance* piece);
    void Begin();
    void Show(Spark& spark, float age);
    static void End(Spark& spark);

    std::array<Spark, 2> sparks;
    std::array<Owned<Sprite>, 5> frames;
    std::vector<CutleryInstance*> candidates;
    double next = 0;
};

} // namespace Marrowvane
