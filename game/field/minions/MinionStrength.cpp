/*
 * Multiplies the skill tree's figures with the crowd factor and those of the boons to give a
 * minion's speeds and rest; stamina comes from the tree alone. Without a tree, the first minion's
 * figures or a factor of 1 take its place.
 */
#include "minions/MinionStrength.h"

#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"

namespace Marrowvane {

static constexpr float SuperMoveSpeed = 2, SuperAttackSpeed = 1.5f;

float MinionStrength::MoveSpeed() const {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return crowd * (tree ? tree->MinionMoveSpeedMultiplier() : 1) * (isSuper ? SuperMoveSpeed : 1);
}
float MinionStrength::AttackSpeed() const {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return crowd * (tree ? std::max(0.1f, tree->MinionAttackSpeedMultiplier()) : 1) * (isSuper ? SuperAttackSpeed : 1);
}
int MinionStrength::Stamina() {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return tree ? std::max(1, tree->MinionStamina()) : SkillTreeSystem::FirstMinionStamina;
}
float MinionStrength::RestSeconds() const {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    // Crowd divides here: at 2, a rest of 6 seconds lasts 3 before the boons' factor, so crowd
    // must not be 0.
    return (tree ? tree->MinionRestSeconds() : SkillTreeSystem::FirstMinionRest) * BoonSystem::MinionRestFactor / crowd;
}

} // namespace Marrowvane
