// What happens when a fruit falls: a boss waits for its zoom, then the kill is paid and the next fruit stands.

#include "run/LevelController.h"

#include "audio/AudioPool.h"
#include "effects/BossZoomFx.h"
#include "effects/LevelBurstFx.h"
#include "garden/Garden.h"
#include "garden/GardenView.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "pickups/JamPot.h"
#include "pickups/PickupSystem.h"
#include "platform/IntensityDirector.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "run/Contribution.h"
#include "run/EconomyManager.h"
#include "run/PlayfieldBounds.h"
#include "run/RunRecord.h"
#include "run/UpgradeSystem.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

std::int64_t LevelController::JamReward() const {
    // Outside a preview CurrentLevel() is null without a table, so this check also guards the use
    // of levels below. The relic percentage comes last, on top of the tree's bonuses.
    if (InPreview() || seedMode || homewardReturn || !CurrentLevel()) return 0;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    const std::int64_t jam = levels->KillJam(levelIndex, bestLevelIndex, tree ? tree->JamPotBonus() : 0, tree ? tree->KillJamFlat() : 0);
    return RelicSystem::Instance ? LevelTable::WithJamPercent(jam, RelicSystem::Instance->Stat(RelicStat::JamPercent)) : jam;
}

void LevelController::Kill() {
    const LevelDef* level = CurrentLevel();
    // Only a boss with a zoom effect at hand waits; other fruits, and bosses on the way home, fall
    // at once.
    if (!level || !level->isBoss || !BossZoomFx::Instance || IsKilling() || homewardReturn) return KillNow();
    // The serial ties the callback to this kill. If kill 7 was completed early and boss 8 now
    // waits, the callback of 7 finds 8 in pendingKill and does nothing.
    const int serial = pendingKill = ++killSerial;
    const bool firstSight = levels && bestLevelIndex < levelIndex && levelIndex < levels->Count();
    // The run may be another one when the zoom ends: then its kill was completed or given up already.
    BossZoomFx::Instance->Play([self = Ref<LevelController>(this), serial] {
        if (self && self->pendingKill == serial) self->CompletePendingKill();
    }, firstSight);
}

void LevelController::CompletePendingKill() {
    if (!IsKilling()) return;
    // Cleared before KillNow, so that the same kill can't be paid again by the zoom's callback or
    // a listener.
    pendingKill = 0;
    KillNow();
}

void LevelController::KillNow() {
    if (homewardReturn && !InPreview()) return KillHomeward();

    // The reward compares with the best level, so it comes first.
    std::int64_t jam = JamReward();
    // These are read before any event or SetLevel, because listeners may end the preview and
    // SetLevel moves levelIndex.
    const bool real = !InPreview();
    const int index = levelIndex;
    const LevelDef* const level = CurrentLevel();
    const bool firstEver = real && bestLevelIndex < index;
    const bool isBoss = level && level->isBoss;
    const bool final = real && levels && levels->IsFinal(index);
    if (firstEver) bestLevelIndex = index;

    Color rind, flesh;
    if (SurfaceRenderer::Instance) SurfaceRenderer::Instance->LevelColors(level, rind, flesh);
    IntensityDirector::ReportKill();
    OnLevelKilled();
    if (!real && !InPreview()) return;  // that was the last one: the real fruit stands again
    Burst(firstEver, real && (isBoss || final || (firstEver && IsGroupStartIndex(index + 1))), rind, flesh);

    if (real && isBoss) AnnounceBossKill();

    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (tree && Random::Roll(tree->GoldenJamChance())) jam = TripleAsGolden(jam);
    PayJam(jam, rind, level);
    const int next = real && levels && VoidDoors::BossOnly() ? levels->NextBossAfter(index) : AddSat(index, 1);
    // Must run before SetLevel, which restarts the levelStartTime that caps the seconds paid.
    GrantKillGold(tree);
    if (real && VoidDoors::OneBlade() && UpgradeSystem::Instance) UpgradeSystem::Instance->GrantKillForks(1);

    if (!real) {
        // A preview kill ends here: the queued level takes over, or the same one stands again with
        // full HP. Best level, tickets and OnKillResolved belong to real kills.
        if (nextPreview.level) preview = std::exchange(nextPreview, {});
        maxHp = currentHp = preview.hp;
        return OnLevelChanged();
    }

    SetLevel(next, BoonSystem::CrackedFraction);
    lastKillTime = Time::Now();
    const bool ticket = firstEver && isBoss && TryGrantBossTicket();
    TryGrantKillTicket(lastHitPosition);
    // levelIndex already points to the new fruit here, while index still names the killed one. The
    // ending follows last, when pay and next fruit are settled.
    OnKillResolved({index, level, isBoss, firstEver, firstEver && IsGroupStartIndex(levelIndex), ticket, final});
    if (final) OnEnding();
}

// Pays no jam, gold or tickets and leaves bestLevelIndex alone.
void LevelController::KillHomeward() {
    const int index = levelIndex;
    const LevelDef* level = CurrentLevel();
    const bool wasBoss = level && level->isBoss;
    Color rind, flesh;
    if (const SurfaceRenderer* renderer = SurfaceRenderer::Instance) {
        rind = renderer->CurrentRindColor();
        flesh = renderer->CurrentFleshColor();
    }
    OnLevelKilled();
    Burst(false, wasBoss, rind, flesh);
    lastKillTime = Time::Now();
    // From level 12 the next is 11, or 8 if homewardNext says 8; a value of 12 or more is ignored.
    // From level 0 the target is −1, which ApplyLevel lifts to 0.
    const int target = homewardNext && *homewardNext < index ? *homewardNext : index - 1;
    // Used once, and cleared before the next fruit's events so that a listener can set a new one.
    homewardNext.reset();
    SetLevel(target);
    OnHomewardKill(index, wasBoss);
}

void LevelController::Burst(bool firstEver, bool rare, Color rind, Color flesh) {
    if (LevelBurstFx::Instance) LevelBurstFx::Instance->Burst(PlayfieldBounds::PlayfieldRect, lastHitPosition, rind, flesh, firstEver, rare);
}

void LevelController::AnnounceBossKill() {
    if (AudioPool::Instance) AudioPool::Instance->PlayBossKill();
    if (TouchBrushes::Active()) TouchHaptics::Event(HapticEvent::BossKill);
}

std::int64_t LevelController::TripleAsGolden(std::int64_t jam) {
    // A golden kill without jam isn't marked on the pot, though the sound may still play.
    if (jam > 0 && JamPot::Instance) JamPot::Instance->MarkGoldenKill();
    if (AudioPool::Instance && !AudioPool::AsmrQuiet()) AudioPool::Instance->PlayJar();
    return MulSat(jam, GoldenJamMultiplier);
}

// Jam flies to the pot where there is one; it always reaches the wallet.
void LevelController::PayJam(std::int64_t jam, Color rind, const LevelDef* level) {
    if (PickupSystem::Instance) PickupSystem::Instance->SpawnJam(lastHitPosition, jam, rind, level ? level->fruit : nullptr);
    else if (JamPot::Instance) JamPot::Instance->Receive(jam, {.animate = false});
    else if (AscensionSystem::Instance) AscensionSystem::Instance->GrantJam(jam);
}

// Some seconds of landing income, in eight coins.
void LevelController::GrantKillGold(const SkillTreeSystem* tree) {
    if (InPreview() || !tree || !Garden::Instance) return;
    // A quick kill earns only for the time the fruit stood: with 10 seconds from the tree and 4 on
    // the field, 4 count. At 50 gold a second that makes 200 before the boon factor.
    const double seconds = std::min(double(tree->KillGoldSeconds()), Time::Now() - levelStartTime);
    if (seconds <= 0) return;
    const double earned = Garden::Instance->LandingGoldPerSecond() * seconds * BoonSystem::KillGoldFactor;
    // Also stops NaN; less than 1 gold is neither recorded nor paid.
    if (!(earned >= 1)) return;
    const double gold = EconomyManager::ToGold(earned);
    Contribution::Add(Contribution::Kind::Gold, Contribution::Kill, gold);
    RunRecord::AddGold(RunRecord::Source::Kill, gold);

    PickupSystem::PayGold(lastHitPosition, gold, 8);
}

bool LevelController::TryGrantBossTicket() {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!levels || !tree || !tree->GardenUnlockedCached() || !RelicSystem::Instance) return false;
    RelicSystem::Instance->AddTickets(1);
    return true;
}

void LevelController::TryGrantKillTicket(Vec2 at) {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!levels || !tree || !tree->GardenUnlockedCached() || !Random::Roll(tree->TicketOnKillChance()) || !RelicSystem::Instance) return;
    // The ticket is added before the view is asked, so it counts even where no GardenView shows
    // its flight.
    const int tickets = RelicSystem::Instance->AddTickets(1);
    if (GardenView::Instance) GardenView::Instance->TryLaunchTicket(at, tickets);
}

} // namespace Marrowvane
