#pragma once

#include "Engine.h"
#include "bonus/BonusRules.h"
#include "bonus/HoneyJar.h"
#include "bonus/HoneyRibbon.h"

namespace Marrowvane {

// Honey time: for some seconds every landing pays and hurts more. It begins when the hand passes over a honey jar, which
// drifts over the field now and then, comes from the garden, or because a boon asks for it.
class HotTime final : public Component, public HoneyRules {
public:
    static inline Ref<HotTime> Instance;

    // What the scene may tune, besides its rules.
    float driftSpeed = 1.1f, jarSize = 0.8f;
    int sortingOrder = 750;
    void Fields(auto& f) {
        f("spawnIntervalSeconds", spawnIntervalSeconds), f("driftSpeed", driftSpeed), f("jarSize", jarSize), f("sortingOrder", sortingOrder);
        f("durationSeconds", durationSeconds), f("goldMultiplier", goldMultiplier), f("damageMultiplier", damageMultiplier);
        f("gardenPullCooldown", gardenPullCooldown);
    }

    // Honey time. Outside of it the factors are exactly 1.
    static bool Active() { return active; }
    static float Remaining() { return remaining; }  // the share of it that is left
    static double GoldMultiplier() { return active && Instance ? Instance->EffectiveGoldMultiplier() : 1; }
    static double DamageMultiplier() { return active && Instance ? Instance->EffectiveDamageMultiplier() : 1; }
    static float DurationSeconds() { return Instance ? Instance->EffectiveDuration() : HoneyRules().durationSeconds; }
    static bool IsUnlocked();

    // The jar on the field.
    bool JarOut() const { return jarOut; }
    Vec2 JarPosition() const { return jarPosition; }

    // A boon asks for a jar: it comes at the next chance. Saves keep the question.
    void RequestJarNow();
    bool BoonRequestQueued() const { return boonJarQueued; }
    void RestoreBoonRequest(bool queued) { boonJarQueued = queued && IsUnlocked(); }

    // The garden sends jars too: reserved at a height of the field, with the place where the jar will wait; then it flies or
    // doesn't. When none can come now, it may wait for its turn.
    bool CanLaunchFromGarden() const;
    bool TryReserveGardenJar(float worldY, Vec2& jarAt);
    void ReleaseGardenJar();
    void CancelGardenJar() { gardenJarPending = false; }
    void QueueGardenJar() { gardenJarQueued = gardenJarQueued || IsUnlocked(); }

    void SpawnNow();    // for developers
    void TriggerNow();
    void ClearNow();

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    void StepBonus(double now);
    void ScheduleNext();
    bool MayLaunch() const;
    void LaunchFromEdge();
    void BeginDrift(float seconds = 0);  // 0: as long as the way takes
    void StepJar(double now);
    void PlaceJar(float age);
    void HideJar();
    bool Caught() const;
    void Catch();

    static inline Fresh<bool> active{false};
    static inline Fresh<float> remaining{0};
    double hotStart = 0, hotUntil = 0, lastEndAt = Time::LongAgo;

    // The jar's way, a curve.
    bool jarOut = false;
    double jarSpawnedAt = 0, nextSpawnAt = 0;
    Vec2 jarFrom, jarTo, jarBend, jarPosition;
    float driftDuration = 0;

    // Who asks for one.
    bool boonJarQueued = false, gardenJarQueued = false, gardenJarPending = false;
    double gardenJarReservedAt = 0;
    float gardenJarDuration = 0;

    HoneyJar jar;
    HoneyRibbon ribbon;
};

} // namespace Marrowvane
