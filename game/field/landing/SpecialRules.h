#pragma once

#include "Engine.h"

namespace Marrowvane {

// What landings start by chance, in numbers: how far it reaches, whom it finds, and what it is worth with all that the player
// owns. Lengths are world units, times seconds.
struct SpecialRules {
    float shockwaveRadius = 2.2f;
    int shockwaveMaxTargets = 3;
    float goldBurstRadius = 2.6f;
    int goldBurstMaxTargets = 20;
    double goldBurstShare = 0.5;  // of the landing's gold, for each piece
    float mineRadius = 1.2f, mineSeconds = 12;
    float mineBlastRadius = 2.2f;
    int mineBlastMaxTargets = 6;
    float lightningRadius = 3;    // of one bolt
    int miniCount = 5;            // small pieces for each luck, and how long they stay
    float miniSeconds = 6;
    static constexpr int MostMiniRolls = 32;  // however many pieces merged
    static constexpr int MaxMines = 2, MaxBolts = 4;

    // Of a landing that pays so much gold or does so much damage.
    double GoldBurstCoin(double gold) const { return std::max(1.0, std::floor(goldBurstShare * gold)); }
    static double MineDamage(double damage);
    static int MostBolts();
    static double LightningDamage(double damage, int bolts);
};

// What a fizzy fruit does: a wave lets so many pieces hop, and for some seconds every landing counts for more.
struct FizzRules {
    int maxTargets = 60;
    float surgeSeconds = 4;
    double surgeFactor = 2;
};

// The patches that special fruit of the garden leave on the field: ellipses in which landings pay or hurt more.
struct ZoneRules {
    float semiA = 2.2f, semiB = 1.3f, baseSeconds = 5;
    double sugarGold = 3, frostDamage = 3;

    float Seconds() const;
    Vec2 Half() const;
};

} // namespace Marrowvane
