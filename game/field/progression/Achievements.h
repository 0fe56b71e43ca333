#pragma once

#include "Engine.h"

#include <string_view>
#include <vector>

namespace Marrowvane {

enum class AchId {
    FirstBite, FromTheTop, Watermelon, Honey, Merge, FirstRelic, Flip, Crepe, FullCourse, Transcend, Collection,
    OnePath, LimitBreak, KingsRoad, OneFork, Morning,
    PatPat, DashHome, Strike, Clickety, DrawingBlanks, HangTime, Twelvefold, LegendStreak, TwelveLayers, SavedUp,
    DeeperStill, EmptySpot, WelcomeBack,
};

// What the player has achieved, for the client of a store. Whoever sees it happen unlocks it; a loaded game makes up for what
// was never reported.
struct Achievements {
    static constexpr int PatsNeeded = 10, StrikeCount = 3, FieldClicksNeeded = 100, EmptyPullsNeeded = 5, LegendStreakNeeded = 3,
                         CrepeLayersNeeded = 12, PullAtOnceNeeded = 50, DeepLevelNeeded = 350;
    static constexpr double DashSeconds = 2.5, AwaySecondsNeeded = 30, HangTimeSeconds = 10, FlipMultNeeded = 12;

    static void Unlock(AchId id);
    static std::string_view ApiName(AchId id);
    static bool Enabled();  // not while developers play with the game
    static void Tick();     // lets the store show what is new, but not over a spectacle

    // Counted over all slots.
    enum class Counter { Pets, FieldClicks, EmptyPulls, LegendStreak };
    static int Get(Counter counter);
    static int Bump(Counter counter, int by = 1);  // answers the new count
    static void ResetCounter(Counter counter);
    static void UnlockAt(AchId id, Counter counter, int needed) { if (Bump(counter) >= needed) Unlock(id); }

    // What a game's own state proves.
    struct ProgressSnapshot {
        int bestLevelIndex = -1, firstBossIndex = -1, transcendCount = 0, bestDepth = 0, distinctRelics = 0, totalRelics = 0;
        bool experienced = false, tridentUnlocked = false, gate = false, endingSeen = false;
        bool clearedC1 = false, clearedC2 = false, clearedC3 = false, clearedC4 = false, honeySeen = false, mergeUnlocked = false;
    };
    static std::vector<AchId> ResyncSet(const ProgressSnapshot& progress);
    static void Resync(const ProgressSnapshot& progress);

    static void ResetStatics();
};

} // namespace Marrowvane
