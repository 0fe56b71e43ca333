/*
 * Reports achievements to the store and keeps the counters some of them need. Unlock drops what
 * was already sent this session and passes the rest on under its API name; Tick later asks the
 * store to save them, once no spectacle runs. Counters live in Preferences, outside any game's own
 * progress. Resync derives from a progress snapshot what must have been achieved and sends it
 * through the same Unlock, so repeats cost nothing.
 */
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

struct ApiName {
    AchId id;
    std::string_view name;
};
using enum AchId;
constexpr ApiName ApiNames[] = {
    {FirstBite, "ACH_FIRST_BITE"}, {FromTheTop, "ACH_FROM_THE_TOP"}, {Watermelon, "ACH_WATERMELON"}, {Honey, "ACH_HONEY"},
    {Merge, "ACH_MERGE"}, {FirstRelic, "ACH_FIRST_RELIC"}, {Flip, "ACH_FLIP"}, {Crepe, "ACH_CREPE"},
    {FullCourse, "ACH_FULL_COURSE"}, {Transcend, "ACH_TRANSCEND"}, {Collection, "ACH_COLLECTION"}, {OnePath, "ACH_ONE_PATH"},
    {LimitBreak, "ACH_LIMIT_BREAK"}, {KingsRoad, "ACH_KINGS_ROAD"}, {OneFork, "ACH_ONE_FORK"}, {Morning, "ACH_MORNING"},
    {PatPat, "ACH_PAT_PAT"}, {DashHome, "ACH_DASH_HOME"}, {Strike, "ACH_STRIKE"}, {Clickety, "ACH_CLICKETY"},
    {DrawingBlanks, "ACH_DRAWING_BLANKS"}, {HangTime, "ACH_HANG_TIME"}, {Twelvefold, "ACH_TWELVEFOLD"},
    {LegendStreak, "ACH_LEGEND_STREAK"}, {TwelveLayers, "ACH_TWELVE_LAYERS"}, {SavedUp, "ACH_SAVED_UP"},
    {DeeperStill, "ACH_DEEPER_STILL"}, {EmptySpot, "ACH_EMPTY_SPOT"}, {WelcomeBack, "ACH_WELCOME_BACK"},
};
// ApiName and the session bits use the enum's number as an index, so a row in the wrong place
// would report another achievement.
static_assert(Enum::InOrder(ApiNames, &ApiName::id), "an achievement without its row, or in another's place");

// Counts are stored under these texts, so changing one makes its counter start again from nothing.
std::string_view KeyOf(Achievements::Counter counter) {
    switch (counter) {
        using enum Achievements::Counter;
        case Pets: return "Marrowvane.Ach.pets";
        case FieldClicks: return "Marrowvane.Ach.fieldClicks";
        case EmptyPulls: return "Marrowvane.Ach.emptyPulls";
        case LegendStreak: return "Marrowvane.Ach.legendStreak";
    }
    return {};
}

std::bitset<std::size(ApiNames)> sentThisSession;

bool SpectaclePlays() {
    return FieldExit::UnderWay() || Homeward::Active();
}

} // namespace

std::string_view Achievements::ApiName(AchId id) { return ApiNames[std::size_t(id)].name; }

// Unlock, Bump and ResetCounter all ask this first, so neither the store nor the counters change
// while saving is suspended or in the test room.
bool Achievements::Enabled() { return !SaveSystem::Suspended && !Moment::Is(Moment::TestRoom); }

void Achievements::Unlock(AchId id) {
    if (sentThisSession[std::size_t(id)] || !Enabled()) return;
    // Marked after the Enabled check, so an unlock refused there can still go out later in the
    // session.
    sentThisSession.set(std::size_t(id));
    Store::SetAchievement(ApiName(id));
}

void Achievements::Tick() {
    if (!SpectaclePlays()) Store::StoreAchievementsIfDirty();
}

int Achievements::Get(Counter counter) { return Preferences::GetInt(KeyOf(counter)); }

int Achievements::Bump(Counter counter, int by) {
    // Answers the stored count unchanged, so UnlockAt still has a number to compare, and Unlock
    // then refuses by itself.
    if (!Enabled()) return Get(counter);
    // The sum saturates instead of wrapping round, and a negative step stops at 0.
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

// Forgets what was sent, so the same achievements can go to the store again.
void Achievements::ResetStatics() { sentThisSession.reset(); }

} // namespace Marrowvane
