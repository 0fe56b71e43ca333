#pragma once
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "Engine.h"
#include "kit/Mulberry.h"

#include <vector>

namespace Marrowvane {

// Sparkles that drift down over the title, a few at a time, swaying and twinkling.
class TitleSparkleEmitter final : public Component {
public:
    int poolSize = 16;
    int burstMin = 2, burstMax = 5;
    Vec2 burstIntervalSeconds{1.5f, 4}, fallSpeedPixels{15, 25};
    int sortingOrder = -150;

    // By the share of its life that is over, in quarters: it comes and goes within a fifth.
    static float AlphaAt(float t) { return Round(4 * Clamp(std::min(5 * t, 5 * (1 - t)), 0.f, 1.f)) / 4; }
    static float ScaleAt(float t) { return (t >= 0.2f && t < 0.4f) || (t >= 0.6f && t < 0.8f) ? 2 : 1; }

    void Created() override;
    void Update() override;

private:
    struct Sparkle {
        Ref<SpriteRenderer> display;
        float speed = 0, drift = 0, age = 0, lifetime = 0, phase = 0, baseAlpha = 1;
    };
    void Burst();
    void Drop(Sparkle& sparkle);
    float Draw(float a, float b) { return Lerp(std::min(a, b), std::max(a, b), chance.Next()); }

    Ref<Camera> camera;
    Owned<Texture> texture;
    Owned<Sprite> sprite;
    std::vector<Sparkle> sparkles;
    std::size_t nextSlot = 0;  // the oldest one makes room
    float timeUntilBurst = 0;
    Mulberry chance{0};
};

} // namespace Marrowvane
