#pragma once

#include "game/Engine.h"

namespace Marrowvane {

struct CutleryDef;
struct SaveData;

// The cards of a run. So far none are dealt; these are the factors that the run reads.
class BoonSystem : public Component {
public:
    static inline Ref<BoonSystem> Instance;
    Event<> OnChanged;
    virtual void Import(const SaveData& save) = 0;  // its part of a save
    virtual void Export(SaveData& save) const = 0;

    static inline double GoldLayer = 1, DamageLayer = 1, KillGoldFactor = 1;
    static inline double BossDamageMult = 1, ExecuteMult = 1, FrenzyMult = 1;
    static inline float ExecuteThreshold = 0;  // of the hit points
    static inline float FrenzySeconds = 0;     // after a kill
    static inline float CrackedFraction = 0;   // of each new fruit's hit points, gone at once
    static inline float CritDamageFactor = 1, CursorRadiusFactor = 1, JumpSpeedFactor = 1;
    static inline double MineDamageFactor = 1;
    static inline float LightningShareFactor = 1;
    static inline float CritBonus = 0, ProjectileBonus = 0, LightningBonus = 0;  // in points
    static inline const CutleryDef* TopTierDef = nullptr;  // a tier singled out, and its factor
    static inline double TopTierMult = 1;
};

} // namespace Marrowvane
