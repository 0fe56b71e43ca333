#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

namespace Marrowvane {

class CreditsHamster;
class CreditsStage;

// Rises at the right end when the credits are over. A hamster that stands there for two seconds ends them.
class CreditsSign {
public:
    void Build(CreditsStage& stage, Node* layer);
    void BuildGauge(Node* layer);
    void Show();
    void Tick(float dt, const CreditsHamster& hamster);
    bool Reached(const CreditsHamster& hamster) const;  // also when nobody could get there

private:
    static constexpr float DwellSeconds = 2;
    CreditsStage* stage = nullptr;
    Ref<Image> sign, gauge, gaugeFill;
    Vec2 size;
    float x = 0, dwell = 0;
    std::optional<float> since;  // seconds since it began to rise
};

} // namespace Marrowvane
