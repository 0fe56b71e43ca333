#pragma once

#include "Engine.h"
#include "effects/CameraShake.h"
#include "effects/FruitWedges.h"
#include "effects/JoltWave.h"
#include "effects/JuiceStains.h"
#include "effects/MaterialBurst.h"
#include "effects/ParticleLayers.h"

namespace Marrowvane {

class SurfaceRenderer;
struct LevelDef;

// The burst of a killed fruit, and the shake of the camera that every effect shares. All of it runs on real time: the burst
// stops the game for a moment and goes on itself.
//
// First the fruit flinches: a flash, a dent, time stands still. Then it tears: juice, wedges and a wave through the cutlery,
// while its skin is wiped away.
class LevelBurstFx final : public Component {
public:
    static inline Ref<LevelBurstFx> Instance;

    // What the scene may tune; pairs are for calm and for busy play.
    Vec2 shakeAmplitudeByHeat{0.16f, 0.28f}, hitstopSecondsByHeat{0.08f, 0.02f};
    float shakeDuration = 0.35f, hitstopScale = 0.12f, hitstopCooldown = 1.5f;
    int sortingOrder = 650;

    void Shake(float amplitude, float seconds, FxWeight weight) { shake.Begin(amplitude, seconds, weight); }  // in world units
    void MoveCameraBase(Vec3 rest) { shake.MoveBase(rest); }
    Vec2 ShakeOffset() const { return shake.Offset(); }  // by which the camera is off its place now

    // Rare ones are a boss, the last fruit of a lap and the first sight of a new group.
    void Burst(Rect field, Vec2 origin, Color rind, Color flesh, bool firstEver, bool rare);
    void ClearAll();

    static Color JuiceColor(Color rind, Color flesh);

    void Created() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;

private:
    enum class Tier { Rapid, Full, Rare };  // rapid: close behind another one
    struct Pending {
        bool active = false;
        double releaseAt = 0;
        Vec2 origin;
        Rect field;
        Color rind, flesh;
        Tier tier = Tier::Full;
        bool sweep = false;  // rapid, and seen before
        MaterialBurst material;
    };

    // The flinch.
    float StopTime(float hitstop, float density);
    void BeginWipe(Vec2 origin, float delay, Tier tier);
    void OnChainBreak(Vec2 origin, float speed, const LevelDef* torn);
    void StepPinch();

    // The tear.
    void Release();
    void Splash(const Pending& burst, Color juice, float amount);
    void EmitDrops(Vec2 at, int count, Color main, Color alt, Vec2 push, float speedFactor);
    void BeginTear(const Pending& burst, Color juice, float amount);
    void StepTear();
    void Cheer(Vec2 origin, int count);

    CameraShake shake;
    ParticleLayers layers;
    Ref<ParticleSystem> pop, largeCrown, smallCrown, drops, streaks;
    Vec2 largeCrownSize, smallCrownSize;
    float dropSize = 0;
    FruitWedges wedges;
    JuiceStains stains;
    JoltWave wave;

    Pending pending;
    double lastKill = Time::LongAgo, lastHitstop = Time::LongAgo;
    struct Pinch {
        bool active = false;
        Vec2 centre;
        double releaseAt = 0;
    } pinch;
    struct Tear {  // bits along the front of the wipe
        bool active = false, chips = false;
        float rate = 0, due = 0;
        Rect field;
        Color bright, alt;
    } tear;
};

} // namespace Marrowvane
