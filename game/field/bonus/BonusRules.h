#pragma once

#include "Engine.h"
#include "bonus/FlipArc.h"

namespace Marrowvane {

// The bonuses of the field in numbers: how often they come, and what they are worth with all that the player owns. The field
// plays by them, the simulated player reads them, and none of it needs a picture. Times are seconds.

struct HoneyRules {
    Vec2 spawnIntervalSeconds{33, 60};
    float durationSeconds = 5;
    double goldMultiplier = 2, damageMultiplier = 1.5;
    float gardenPullCooldown = 60;        // after honey time, before the garden may send a jar

    float WaitSeconds(float draw) const;  // for the next jar; the draw is 0 to 1
    float EffectiveDuration() const;
    double EffectiveGoldMultiplier() const;
    double EffectiveDamageMultiplier() const;
};

struct FlipRules {
    static constexpr float MinWait = 45, MeanWait = 80, MaxWait = 140;
    static constexpr double FieldSweeps = 8;  // what a strike is worth without a flip: all cutlery landing so often
    static constexpr double GoldShare = 0.5;
    static constexpr int MaxCarries = 8;

    static float ChanceASecond();             // once the shortest wait is over
    static bool Comes(float waited, float seconds);
    static FlipScore NewScore();
    static double Power(const FlipScore& score);  // in landings of all cutlery
    static float Reach(float bladeHeight);    // of a hand
};

struct CrepeRules {
    Vec2 spawnIntervalSeconds{90, 150};
    float durationSeconds = 5;
    float layerFirstSeconds = 0.16f, layerGrowth = 1.25f;  // what the first layer takes, and how much more each next one
    int maxLayers = 20;
    float dpsFloorFraction = 0.01f;    // of the fruit's hit points: the least damage a second that layers are made for
    float goldSecondsPerLayer = 4;     // of landing gold

    float WaitSeconds(float draw) const;
    float StaySeconds() const;
    double GoldOfLayer(double landingGoldASecond) const;
    // What so much broken crepe does to the fruit outside. The layers were made for that much damage a second.
    double Slam(double weight, double damageRate, double fruitMaxHp) const;
};

} // namespace Marrowvane
