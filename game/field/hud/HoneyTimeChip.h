#pragma once

#include "Engine.h"
#include "hud/EffectChip.h"

#include <array>

namespace Marrowvane {

// Tells what honey time is worth: drops fly from the caught jar to a chip under the level's bar, which shows the factors for
// a moment. It is made when it is first needed.
class HoneyTimeChip final : public Component {
public:
    static void Launch(Vec2 jarWorld, double gold, double damage);
    static bool Showing() { return Instance && Instance->chip.Shown(); }
    static Rect Place() { return Instance ? Instance->chip.Place() : Rect{}; }
    static void ClearAll();

    void Update() override;

private:
    static HoneyTimeChip* Make();
    void Build(Node* canvas);
    void Begin(Vec2 jarWorld, double gold, double damage);
    void StepFlight(float dt);
    void Arrive(Vec2 at);
    void StepSplash(float dt);
    void Clear();

    static inline Ref<HoneyTimeChip> Instance;

    EffectChip chip;
    Ref<Node> layer;  // the drops fly on a layer of their own

    bool flying = false;
    float flightAge = 0;
    Vec2 flightFrom;
    std::array<Ref<Image>, 4> flight;

    struct Drop {
        Ref<Image> image;
        Vec2 velocity;
        float age = 0, life = 0;
    };
    std::array<Drop, 4> splash;
};

} // namespace Marrowvane
