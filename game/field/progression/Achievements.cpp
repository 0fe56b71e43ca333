#include "progression/Achievements.h"

#include "engine/core/Preferences.h"
#include "engine/device/Device.h"
#include "persistence/SaveSystem.h"
#include "platform/FieldExit.h"
#include "platform/Moment.h"
#include "run/Homeward.h"

#include <bitset>

namespace Marrowvane {

namespace {

constexpr std::string_view ApiNames[] = {
    "ACH_FIRST_BITE", "ACH_FROM_THE_TOP", "ACH_WATERMELON", "ACH_HONEY", "ACH_MERGE", "ACH_FIRST_RELIC", "ACH_FLIP", "ACH_CREPE",
    "ACH_FULL_COURSE", "ACH_TRANSCEND", "ACH_COLLECTION", "ACH_ONE_PATH", "ACH_LIMIT_BREAK", "ACH_KINGS_ROAD", "ACH_ONE_FORK",
    "ACH_MORNING", "ACH_PAT_PAT", "ACH_DASH_HOME", "ACH_STRIKE", "ACH_CLICKETY", "ACH_DRAWING_BLANKS", "ACH_HANG_TIME",
    "ACH_TWELVEFOLD", "ACH_LEGEND_STREAK", "ACH_TWELVE_LAYERS", "ACH_SAVED_UP", "ACH_DEEPER_STILL", "ACH_EMPTY_SPOT", "ACH_WELCOME_BACK"};
static_assert(std::size(ApiNames) == std::size_t(AchId::WelcomeBack) + 1);

constexpr std::string_view CounterKeys[] = {"Marrowvane.Ach.pets", "Marrowvane.Ach.fieldClicks", "Marrowvane.Ach.emptyPulls",
                                            "Marrowvane.Ach.legendStreak"};
std::string_view KeyOf(Achievements::Counter counter) { return CounterKeys[std::size_t(counter)]; }

std::bitset<std::size(ApiNames)> sentThisSession;

bool SpectaclePlays() {
    return FieldExit::UnderWay() || Homeward::Active();
}

} // namespace

std::string_view Achievements::ApiName(AchId id) { return ApiNames[std::size_t(id)]; }

bool Achievements::Enabled() { return !SaveSystem::Suspended && !Moment::Is(Moment::TestRoom); }

void Achievements::Unlock(AchId id) {
    if (sentThisSession[std::size_t(id)] || !Enabled()) return;
    sentThisSession.set(std::size_t(id));
    Store::SetAchievement(ApiName(id));
}

void Achievements::Tick() {
    if (!SpectaclePlays()) Store::StoreAchievementsIfDirty();
}

int Achievements::Get(Counter counter) { return Preferences::GetInt(KeyOf(counter)); }

int Achievements::Bump(Counter counter, int by) {
    if (!Enabled()) return Get(counter);
    const int count = std::max(0, AddSat(Get(counter), by));
    Preferences::SetInt(KeyOf(counter), count);
    return count;
}

void Achievements::ResetCounter(Counter counter) {
    if (Enabled() && Get(counter) != 0) Preferences::SetInt(KeyOf(counter), 0);
}

std::vector<AchId> Achievements::ResyncSet(const ProgressSnapshot& p) {
    const std::pair<AchId, bool> proofs[] = {
        {AchId::FirstBite, p.bestLevelIndex >= 0},
        {AchId::FromTheTop, p.experienced},
        {AchId::Honey, p.honeySeen},
        {AchId::Merge, p.mergeUnlocked},
        {AchId::Watermelon, p.firstBossIndex >= 0 && p.bestLevelIndex >= p.firstBossIndex},
        {AchId::FirstRelic, p.distinctRelics > 0},
        {AchId::Collection, p.totalRelics > 0 && p.distinctRelics >= p.totalRelics},
        {AchId::FullCourse, p.tridentUnlocked || p.transcendCount > 0},
        {AchId::Transcend, p.transcendCount > 0},
        {AchId::OnePath, p.clearedC1},
        {AchId::LimitBreak, p.gate},
        {AchId::KingsRoad, p.clearedC2},
        {AchId::OneFork, p.clearedC3},
        {AchId::Morning, p.clearedC4 || p.endingSeen},
        {AchId::DeeperStill, p.bestDepth >= DeepLevelNeeded},
    };
    std::vector<AchId> achieved;
    for (const auto& [id, proven] : proofs)
        if (proven) achieved.push_back(id);
    return achieved;
}

void Achievements::Resync(const ProgressSnapshot& progress) {
    for (AchId id : ResyncSet(progress)) Unlock(id);
}

void Achievements::ResetStatics() { sentThisSession.reset(); }

} // namespace Marrowvane
