#pragma once

#include "Engine.h"
#include "minions/MinionStrength.h"
#include "minions/MinionWalk.h"

#include <array>
#include <optional>
#include <vector>

namespace Engine {
class OrderGroup;
class Rig;
class Sprite;
class SpriteRenderer;
}

namespace Marrowvane {

class CutleryInstance;

// A small fruit that changed sides: it walks to the nearest piece of cutlery that no other one has claimed, bumps it into a
// hop, and rests after some of these. The super minion is larger and faster, never tires, and each of its blows also strikes
// the pieces around.
//
// Its node is its middle; `body` holds the parts that are seen. How it looks stands in MiniFruitLook.cpp.
class MiniFruitController final : public Component {
public:
    static inline std::vector<MiniFruitController*> All;  // that are on the field

    // The template's values. Lengths are world units, times seconds.
    float moveSpeed = 1.2f, arriveDistance = 0.25f;
    float reach = 0.3f;  // from which it strikes
    Ref<Rig> animator;   // knows "Moving", "Attack" and "Resting"
    float attackImpactDelay = 5 / 12.f, attackDuration = 7 / 12.f;
    float idleSearchSeconds = 0.4f, retargetSeconds = 2.5f;
    Vec2 plantIntervalSeconds{18, 32};
    float bodyScale = 0.9f;
    Ref<Node> body;
    Vec2 shadowSize{0.95f, 0.4f};  // in the body's units, as the next
    float shadowY = -0.3f;         // where it stands
    Color restTint{0.55f, 0.55f, 0.62f}, shadowColor{0, 0, 0, 0.42f};
    Ref<OrderGroup> sortingGroup;
    void Fields(auto& f) {
        f("moveSpeed", moveSpeed), f("arriveDistance", arriveDistance), f("reach", reach), f("animator", animator);
        f("attackImpactDelay", attackImpactDelay), f("attackDuration", attackDuration), f("idleSearchSeconds", idleSearchSeconds);
        f("retargetSeconds", retargetSeconds), f("plantIntervalSeconds", plantIntervalSeconds), f("bodyScale", bodyScale), f("body", body);
        f("shadowSize", shadowSize), f("shadowY", shadowY), f("restTint", restTint), f("shadowColor", shadowColor), f("sortingGroup", sortingGroup);
    }

    void MakeSuper();  // once, right after it was made
    bool IsSuper() const { return superMode; }
    bool IsResting() const { return state == State::Rest; }
    Vec2 FeetPoint() const;
    void Cheer(float delay);  // a small hop for joy

    static void ResetStatics();

    void Created() override;
    void Enabled() override;
    void Start() override;
    void Update() override;
    void Disabled() override;

private:
    enum class State { Seek, Attack, Rest };

    // What it is capable of.
    MinionStrength Strength() const;
    float Reach() const;

    // What it does.
    void Plant();  // now and then, a seed for the garden
    bool Seek();   // whether it moved
    void Attack();
    void Rest();
    void BeginAttack();
    void Strike();
    void Splash();
    void BeginRest();
    void Claim(CutleryInstance* piece);
    void Release();
    CutleryInstance* NearestPiece(Vec2 from, const Clearing& clearing) const;
    void PickWander(const Clearing& clearing);
    float FeetOffset() const;  // from its middle

    // How it looks.
    void StepLook();
    void PlaceBody();
    void StepGlow();
    void StepBlink();
    void CacheParts();
    void AddShadow();
    void AddGlow();
    void SetRestTint(bool on);
    void ShowTint();

    static inline std::vector<Ref<CutleryInstance>> claimed;  // by any of them

    State state = State::Seek;
    bool superMode = false;
    int facing = 1;
    Vec2 wanderTarget;
    MinionWalk walk;
    Ref<CutleryInstance> target;
    double nextSearchAt = 0, targetPickedAt = 0;
    Vec2 attackPoint;
    double attackEndsAt = 0, impactAt = 0, restEndsAt = 0;
    std::optional<double> nextPlantAt;
    bool impactDone = false;
    int staminaLeft = -1;  // blows until it rests

    struct Part {
        Ref<SpriteRenderer> renderer;
        Color color;  // awake
    };
    std::vector<Part> parts;
    float rigBaseScale = 1, appliedFieldScale = -1;
    int appliedFacing = 0;
    Vec3 bodyRest;
    double cheerAt = Time::LongAgo;
    bool tinted = false;
    std::array<Ref<SpriteRenderer>, 3> glow;  // discs over each other, so that it fades outwards
    Ref<SpriteRenderer> eye;
    Ref<Sprite> eyeOpen, eyeClosed;
    std::optional<double> blinkAt, blinkUntil;
    float restPhase = 0;  // of the glow's pulse
};

} // namespace Marrowvane
