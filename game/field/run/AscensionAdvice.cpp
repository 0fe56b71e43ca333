#include "run/AscensionAdvice.h"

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

} // namespace

std::int64_t AscensionAdvice::LeastJam() {
    return std::max(FirstJam, SkillTreeSystem::Instance ? SkillTreeSystem::Instance->JamSpent() : 0);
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
    if (!level || !run || !tree || run->AwaitingReentry() || level->InPreview() || level->SecondsOnLevel() < LeastSecondsOnLevel) return false;
    const std::int64_t jam = run->JamIfAscendNow();
    if (level->SecondsOnLevel() > PatienceBeforeTheVoid && PaysForTheVoid(jam)) return true;
    if (SecondsLeft(*level) <= (before ? KeptRatio : 1) * Patience) return false;
    return jam >= LeastJam() && tree->HasAffordableNode(jam);
}

} // namespace Marrowvane
