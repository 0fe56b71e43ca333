#include "landing/SpecialRules.h"

#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"

namespace Marrowvane {

double SpecialRules::MineDamage(double damage) {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    const double power = tree ? tree->MineDamageMultiplier() : SkillTreeSystem::FirstMineDamage;
    return power * damage * BoonSystem::MineDamageFactor;
}

int SpecialRules::MostBolts() { return SkillTreeSystem::Instance ? Clamp(SkillTreeSystem::Instance->LightningChain(), 1, MaxBolts) : 1; }

double SpecialRules::LightningDamage(double damage, int bolts) {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return tree ? double(tree->LightningDamageShare() * BoonSystem::LightningShareFactor) * damage * bolts : 0;
}

float ZoneRules::Seconds() const { return baseSeconds + (SkillTreeSystem::Instance ? SkillTreeSystem::Instance->GardenZoneBonusSeconds() : 0); }
Vec2 ZoneRules::Half() const { return Vec2{semiA, semiB} * float(1 + double(SkillTreeSystem::Relic(RelicStat::GardenZoneSize)) / 100); }

} // namespace Marrowvane
