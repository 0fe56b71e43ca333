/*
 * Turns events of the game into achievements. Start subscribes to the systems that exist by then,
 * and the handlers unlock at once or move a counter towards its goal. What was earned before the
 * subscriptions is caught by Resync, which gathers the present progress into one snapshot; it runs
 * in Start and once more about a second later, and again whenever TranscendSystem reports a
 * change. Update counts clicks on the field and drives Achievements::Tick.
 */
#include "AchievementWatcher.h"

#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "boons/BoonTip.h"
#include "companion/HamsterCompanion.h"
#include "effects/MergeFx.h"
#include "input/PointerSource.h"
#include "persistence/SaveSystem.h"
#include "platform/TimeDirector.h"
#include "progression/Achievements.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "toys/VoidRift.h"

namespace Marrowvane {

namespace {

// Used by the tree's event and by Resync, so that both ask for the same cutlery.
constexpr std::string_view LastCutlery = "trident";

void UnlockIf(bool earned, AchId id) {
    if (earned) Achievements::Unlock(id);
}

} // namespace

// A system whose Instance is still null here is skipped for good, as nothing subscribes later;
// only Resync may still pick up its progress.
void AchievementWatcher::Start() {
    // The inner lambda holds its own copy of the id, so it may outlive Start.
    const auto unlock = [](AchId id) { return [id] { Achievements::Unlock(id); }; };
    if (LevelController::Instance) LevelController::Instance->OnKillResolved.Add(this, &AchievementWatcher::OnKill);
    if (SkillTreeSystem::Instance)
        SkillTreeSystem::Instance->OnTreeChanged.Add(this, [] { UnlockIf(SkillTreeSystem::Instance->IsCutleryUnlocked(LastCutlery), AchId::FullCourse); });
    // A single grant counts as one draw and is ignored without a def. A pull of ten arrives as one
    // call with 10, which is what lets OnRelics judge the size of a pull.
    if (RelicSystem::Instance) {
        RelicSystem::Instance->OnGranted.Add(this, [this](const RelicGrant& grant) { if (grant.def) OnRelics(1); });
        RelicSystem::Instance->OnPulled.Add(this, [this](const std::vector<RelicGrant>& grants) { OnRelics(int(grants.size())); });
    }
    if (BoonSystem::Instance)
        BoonSystem::Instance->OnPicked.Add(this, [](const BoonDef& boon) {
            // A pick of another rarity resets the counter, so only legendary picks in a row lead
            // to LegendStreakNeeded.
            if (boon.rarity != BoonRarity::Legendary) Achievements::ResetCounter(Achievements::Counter::LegendStreak);
            else Achievements::UnlockAt(AchId::LegendStreak, Achievements::Counter::LegendStreak, Achievements::LegendStreakNeeded);
        });
    AscensionSystem::OnRunReset.Add(this, unlock(AchId::FromTheTop));
    TranscendSystem::Changed.Add(this, &AchievementWatcher::Resync);
    MergeFx::OnPromoted.Add(this, [](int grade) { UnlockIf(grade > 0, AchId::Merge); });
    FlipSword::Struck.Add(this, [](int flips) { UnlockIf(flips > 0, AchId::Flip); });
    HamsterCompanion::Petted.Add(this, [] { Achievements::UnlockAt(AchId::PatPat, Achievements::Counter::Pets, Achievements::PatsNeeded); });
    HamsterCompanion::Landed.Add(this, [this] { landedAt = Time::Real(); });
    HamsterCompanion::Bumped.Add(this, &AchievementWatcher::OnCompanionBumped);
    HamsterCompanion::PettedAway.Add(this, unlock(AchId::EmptySpot));
    // Subscriptions tell only of what happens from now on; earlier progress has to be read from
    // the state.
    Resync();
    resyncAt = Time::Now() + 1;
}

void AchievementWatcher::Update() {
    // Zero means that nothing is due. With Start at 12.0 the first Update at 13.0 or later runs
    // Resync, and clearing the time first keeps it to that one run.
    if (resyncAt > 0 && Time::Now() >= resyncAt) {
        resyncAt = 0;
        Resync();
    }
    if (PointerSource::Down() && FieldTakesClicks())
        Achievements::UnlockAt(AchId::Clickety, Achievements::Counter::FieldClicks, Achievements::FieldClicksNeeded);
    Achievements::Tick();
}

// The null test must stay in front, since InPreview is called on the level. Without a level no
// click counts.
bool AchievementWatcher::FieldTakesClicks() {
    const LevelController* level = LevelController::Instance;
    return level && !level->InPreview() && !PointerSource::OverUI() && !TimeDirector::IsPaused() && !BoonTip::IsCovered() &&
           !CrepeDimension::Active() && !CrepeDimension::PortalOut() && !VoidRift::IsOut();
}

// Each missing system leaves its fields at their defaults, so Resync may run before all of them
// exist.
void AchievementWatcher::Resync() {
    Achievements::ProgressSnapshot progress;
    if (const LevelController* level = LevelController::Instance) {
        progress.bestLevelIndex = level->BestLevelIndex();
        progress.firstBossIndex = TranscendSystem::FirstBossIndex(level->Table());
    }
    if (const RelicSystem* relics = RelicSystem::Instance) {
        progress.distinctRelics = relics->DistinctOwned();
        progress.totalRelics = int(relics->Defs().size());
    }
    if (const SkillTreeSystem* tree = SkillTreeSystem::Instance) {
        progress.tridentUnlocked = tree->IsCutleryUnlocked(LastCutlery);
        progress.mergeUnlocked = tree->CutleryMergeUnlocked();
    }
    progress.experienced = AscensionSystem::Instance && AscensionSystem::Instance->Experienced();
    progress.endingSeen = SaveSystem::Instance && SaveSystem::Instance->EndingSeen();
    progress.transcendCount = TranscendSystem::Count();
    progress.bestDepth = TranscendSystem::BestDepth();
    progress.gate = TranscendSystem::Gate();
    progress.honeySeen = TranscendSystem::SplitSeen(TranscendSystem::SplitHoney);
    progress.clearedC1 = VoidDoors::IsCleared(TranscendSystem::ForkDoor);
    progress.clearedC2 = VoidDoors::IsCleared(TranscendSystem::BossDoor);
    progress.clearedC3 = VoidDoors::IsCleared(TranscendSystem::BladeDoor);
    progress.clearedC4 = VoidDoors::IsCleared(TranscendSystem::HomewardDoor);
    Achievements::Resync(progress);
}

void AchievementWatcher::OnKill(const LevelController::KillInfo& kill) {
    Achievements::Unlock(AchId::FirstBite);
    UnlockIf(kill.isBoss, AchId::Watermelon);
    // The kill's index counts from 0, hence the added 1. Index 41 with a best depth of 60 compares
    // 60 with DeepLevelNeeded.
    UnlockIf(std::max(AddSat(kill.index, 1), TranscendSystem::BestDepth()) >= Achievements::DeepLevelNeeded, AchId::DeeperStill);
}

void AchievementWatcher::OnRelics(int drawn) {
    // Instance needs no test, as both callers are handlers that Start adds only when RelicSystem
    // exists.
    const int owned = RelicSystem::Instance->DistinctOwned(), all = int(RelicSystem::Instance->Defs().size());
    // An empty pull earns nothing. Without the test for owned, an empty list of defs would pass
    // the collection check below as 0 >= 0.
    if (drawn < 1 || owned < 1) return;
    Achievements::Unlock(AchId::FirstRelic);
    UnlockIf(owned >= all, AchId::Collection);
    UnlockIf(drawn >= Achievements::PullAtOnceNeeded, AchId::SavedUp);
}

void AchievementWatcher::OnCompanionBumped(int knocked) {
    // Reading the time also clears it, so one landing serves one bump. A second bump without a new
    // landing can earn Strike but not DashHome.
    const std::optional<double> since = std::exchange(landedAt, std::nullopt);
    UnlockIf(since && Time::Real() - *since >= Achievements::DashSeconds, AchId::DashHome);
    UnlockIf(knocked >= Achievements::StrikeCount, AchId::Strike);
}

} // namespace Marrowvane
