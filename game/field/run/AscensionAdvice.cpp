#include "run/AscensionAdvice.h"

#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "progression/TranscendSystem.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "run/LevelTable.h"

#include <algorithm>

namespace Marrowvane {

namespace {

constexpr double LeastSecondsOnLevel = 20, KeptRatio = 0.8;

// The sooner of two guesses: by the damage of the last seconds, and by what was eaten so far.
double SecondsLeft(const LevelController& level) {
    const double eaten = double(level.WallFraction());
    const double byPace = eaten > 0 ? (1 - eaten) * level.SecondsOnLevel() / eaten : std::numeric_limits<double>::infinity();
    return std::min(level.SecondsToKillEstimate(), byPace);
}

// So much more than is needed makes the way home worth a shorter wait.
double PatienceFor(std::int64_t jam) {
    using Advice = AscensionAdvice;
    return std::max(Advice::LeastPatience, Advice::Patience * std::sqrt(double(Advice::LeastJam()) / double(std::max<std::int64_t>(1, jam))));
}

// Behind a door: until its goal falls, if nothing got stronger on the way.
double SecondsToTheGoal(const LevelController& level, double left) {
    const TranscendSystem::DoorDef* door = VoidDoors::Active();
    if (!door || door->goalLevel <= 1 || !(level.CurrentHp() > 0)) return std::numeric_limits<double>::infinity();
    const LevelTable& road = *level.Table();
    double hp = level.CurrentHp();
    for (int i = level.LevelIndex() + 1; i < door->goalLevel; ++i)
        if (!VoidDoors::BossOnly() || road.Get(i)->isBoss) hp += road.MaxHpAt(i);
    return left * hp / level.CurrentHp();
}

bool BoonIsFresh() {
    const BoonSystem* boons = BoonSystem::Instance;
    return boons && Time::Now() - boons->LastPickAt() < AscensionAdvice::BoonSeconds;
}

} // namespace

std::int64_t AscensionAdvice::LeastJam() {
    return std::max(FirstJam, SkillTreeSystem::Instance ? SkillTreeSystem::Instance->JamSpent() / 4 * 3 : 0);
}

bool AscensionAdvice::PaysForTheVoid(std::int64_t jam) {
    const LevelController* level = LevelController::Instance;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!level || !tree || VoidDoors::InAny() || level->BestLevelIndex() < level->Table()->Count() - 1) return false;
    return std::ranges::any_of(tree->Nodes(), [&](const TreeNodeDef* node) {
        return node->effect == TreeEffect::TranscendUnlock && tree->IsUnlocked(node) && jam >= tree->GetCost(node);
    });
}

bool AscensionAdvice::Given(bool before) {
    const LevelController* level = LevelController::Instance;
    const AscensionSystem* run = AscensionSystem::Instance;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!level || !run || !tree || run->AwaitingReentry() || level->InPreview() || level->SecondsOnLevel() < LeastSecondsOnLevel || BoonIsFresh()) return false;
    const std::int64_t jam = run->JamIfAscendNow();
    if (level->SecondsOnLevel() > PatienceBeforeTheVoid && PaysForTheVoid(jam)) return true;
    if (jam < LeastJam() || !tree->HasAffordableNode(jam)) return false;
    const double left = SecondsLeft(*level);
    if (level->CurrentLevel()->isBoss && left <= PatienceWithABoss) return false;
    if (SecondsToTheGoal(*level, left) <= PatienceWithADoor) return false;
    return left > (before ? KeptRatio : 1) * PatienceFor(jam);
}

} // namespace Marrowvane
