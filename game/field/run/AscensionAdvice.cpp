#include "run/AscensionAdvice.h"

#include "garden/Garden.h"
#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "progression/TranscendSystem.h"
#include "run/AscensionSystem.h"
#include "run/AutoBuyer.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/LevelTable.h"
#include "run/UpgradeSystem.h"

#include <algorithm>

namespace Marrowvane {

namespace {

constexpr double LeastSecondsOnLevel = 20, LeastSecondsLeft = 20, KeptRatio = 0.8;

// The sooner of two guesses: by the damage of the last seconds, and by what was eaten since the clock began. What was missing
// before is not this time's work.
double SecondsLeft(const LevelController& level) {
    const double gone = double(level.WallFraction()), eaten = gone - double(level.GoneBefore());
    const double byPace = eaten > 0 ? (1 - gone) * level.SecondsOnLevel() / eaten : std::numeric_limits<double>::infinity();
    return std::min(level.SecondsToKillEstimate(), byPace);
}

// From its first hit to its last. What an earlier sitting ate counts as if it had been eaten like the rest.
double SecondsAltogether(const LevelController& level, double left) {
    const double earlier = double(level.GoneBefore() - level.CrackedStart());
    return level.SecondsOnLevel() + left + (earlier > 0 ? left * earlier * level.ProgressMaxHp() / level.ProgressHp() : 0);
}

// Whether only waiting is left: what doesn't buy itself is full, or dearer than what another minute earns.
bool NothingToBuy() {
    constexpr double Soon = 60;
    const UpgradeSystem* shop = UpgradeSystem::Instance;
    if (!shop) return false;
    const AutoBuyer* buyer = AutoBuyer::Instance;
    const double gold = shop->economy->Gold() + (Garden::Instance ? Garden::Instance->LandingGoldPerSecond() * Soon : 0);
    return std::ranges::none_of(shop->Table()->tiers, [&](const CutleryDef& def) {
        if (!shop->IsUnlocked(&def)) return false;
        const bool automatic = buyer && AutoBuyer::IsUnlocked(def.id);
        const auto sells = [&](UpgradeSystem::Track track) { return shop->GetLevel(track, &def) < shop->OpenLevel(track, &def) && shop->Cost(track, &def, 1) <= gold; };
        if (!(automatic && buyer->IsBuyOn(def.id)) && sells(UpgradeSystem::Track::Count)) return true;
        return !(automatic && buyer->IsUpgradeOn(def.id)) && shop->GetCountLevel(&def) > 0 && std::ranges::any_of(UpgradeSystem::UpgradeTracks, sells);
    });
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
    // A journey that would end where an earlier one did goes on as long as the tree still sells something.
    const TranscendSave& cycle = TranscendSystem::State;
    const bool deeper = cycle.cycleBest + 1 >= cycle.bestDepth && cycle.cycleBest + 1 > cycle.lastDepth;
    bool pays = false;
    for (const TreeNodeDef* node : tree->Nodes()) {
        if (tree->GetLevel(*node) >= node->maxLevel || !tree->IsUnlocked(node) || jam < tree->GetCost(node)) continue;
        if (node->effect == TreeEffect::TranscendUnlock) pays = true;
        else if (!deeper) return false;
    }
    return pays;
}

bool AscensionAdvice::Given(bool before) {
    const LevelController* level = LevelController::Instance;
    const AscensionSystem* run = AscensionSystem::Instance;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!level || !run || !tree || run->AwaitingReentry() || level->InPreview() || level->SecondsOnLevel() < LeastSecondsOnLevel || BoonIsFresh()) return false;
    const std::int64_t jam = run->JamIfAscendNow();
    if (level->SecondsOnLevel() > PatienceBeforeTheVoid && PaysForTheVoid(jam)) return true;
    // Where there is no shop, a long run has nothing else to offer: less jam and a shorter wait are enough.
    const std::int64_t least = VoidDoors::OneBlade() ? std::max(FirstJam, LeastJam() / 4) : LeastJam();
    if (jam < least || !tree->HasAffordableNode(jam)) return false;
    const double left = SecondsLeft(*level);
    if (level->CurrentLevel()->isBoss && left <= PatienceWithABoss / (before ? 1 : KeptRatio)) return false;
    if (SecondsToTheGoal(*level, left) <= PatienceWithADoor) return false;
    const double patience = VoidDoors::OneBlade() || jam / Fortune >= LeastJam() ? PatienceWithAFortune : NothingToBuy() ? PatienceWithoutShop : Patience;
    return left > LeastSecondsLeft && SecondsAltogether(*level, left) > (before ? KeptRatio : 1) * patience;
}

} // namespace Marrowvane
