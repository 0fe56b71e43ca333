// From the first fork to the way home, played with a quick and with an easy hand: the game keeps its pace. docs/balance.md
// explains the moments.
//
// One life has its luck, and the smallest change of a rule deals other cards. So single runs and cycles may miss their aim by
// some minutes; all of them together may not.

#include "engine/core/Frame.h"
#include "devtools/SimulatedPlayer.h"
#include "progression/TranscendSystem.h"
#include "run/AscensionAdvice.h"

#include <gtest/gtest.h>

#include <map>

namespace Marrowvane {
namespace {

using Player = SimulatedPlayer;

// A whole game, played once for all tests.
struct Life {
    std::array<double, Player::MomentCount> at;  // minutes
    std::vector<Player::Run> runs;
    std::vector<Player::Cycle> cycles;
    double withoutChoice, withoutNewFruit;  // minutes, the longest
    Player::Collection afterTwoHours, atFirstTranscend;
    std::string report;
};

const Life& Played(const Player::Hand& hand) {
    static std::map<std::string_view, Life> played;
    const auto [at, isNew] = played.try_emplace(hand.name);
    if (!isNew) return at->second;
    Frame::Restart();
    Player player(RunSystems::Create(), 1, hand);
    while (player.At(Player::Ending) < 0 && player.Runs().size() < 100) player.Play(600);
    Life& life = at->second;
    for (int i = 0; i < Player::MomentCount; ++i) life.at[std::size_t(i)] = player.At(Player::Moment(i)) / 60;
    life.runs = player.Runs(), life.cycles = player.Cycles();
    life.withoutChoice = player.WithoutChoice().longest / 60, life.withoutNewFruit = player.WithoutNewFruit().longest / 60;
    life.afterTwoHours = player.AfterTwoHours(), life.atFirstTranscend = player.AtFirstTranscend();
    life.report = player.Report();
    return life;
}

TEST(WholeGame, KeepsItsPace) {
    struct Aim { Player::Moment moment; double quick, easy, latest; } aims[] = {  // minutes; the soonest for each hand
        {Player::FirstKill, 0.7, 0.7, 1.5},  {Player::FirstBoss, 2.5, 3, 5},       {Player::FirstGarden, 20, 25, 45}, {Player::RoadEnd, 50, 60, 95},
        {Player::FirstTranscend, 55, 65, 100}, {Player::FirstDoor, 100, 120, 160}, {Player::SecondDoor, 135, 150, 205}, {Player::ThirdDoor, 170, 180, 250},
        {Player::LastDoor, 180, 190, 310},   {Player::Ending, 180, 190, 320}};
    for (const Player::Hand& hand : {Player::Quick, Player::Easy}) {
        const Life& life = Played(hand);
        SCOPED_TRACE(life.report);
        for (const Aim& aim : aims) {
            EXPECT_GE(life.at[aim.moment], hand.name == Player::Quick.name ? aim.quick : aim.easy) << "moment " << aim.moment;
            EXPECT_LE(life.at[aim.moment], aim.latest) << "moment " << aim.moment;
        }
        EXPECT_LE(life.withoutChoice, 4);
        EXPECT_LE(life.withoutNewFruit, 60);
    }
}

TEST(WholeGame, EachRunBringsSomethingNewBeforeLong) {
    for (const Player::Hand& hand : {Player::Quick, Player::Easy}) {
        const Life& life = Played(hand);
        SCOPED_TRACE(life.report);
        double waited = 0;
        int runs = 0;
        for (std::size_t i = 0; i < life.runs.size(); ++i) {
            const Player::Run& run = life.runs[i];
            EXPECT_LE(run.length, 35 * 60) << "run " << i + 1;  // the aim is 25
            EXPECT_LT(run.jam, std::numeric_limits<std::int64_t>::max()) << "run " << i + 1;
            if (i < 2 || run.startedAt > life.at[Player::RoadEnd] * 60) continue;
            const double forNew = run.firstNew < 0 ? run.length : run.firstNew;
            EXPECT_LE(forNew, 8 * 60) << "run " << i + 1;  // the aim is 4
            waited += forNew;
            ++runs;
        }
        EXPECT_LE(waited / runs, 4 * 60);
    }
}

// Doors last, and behind the third one each journey leads clearly deeper, but not through everything at once.
TEST(WholeGame, EachCycleHasItsOwnStretchOfTheRoad) {
    for (const Player::Hand& hand : {Player::Quick, Player::Easy}) {
        const Life& life = Played(hand);
        SCOPED_TRACE(life.report);
        int best = 0, behindThirdDoor = 0, inVain = 0;
        for (std::size_t i = 0; i < life.cycles.size(); ++i) {
            const Player::Cycle& cycle = life.cycles[i];
            if (cycle.door == TranscendSystem::HomewardDoor) break;
            if (!cycle.door.empty()) { EXPECT_GE(cycle.length, 2 * 60) << cycle.door; }  // the aim is 8
            if (cycle.startedAt / 60 + 3 > life.at[Player::ThirdDoor]) {
                ++behindThirdDoor;
                inVain += cycle.deepest <= best;
                EXPECT_LE(TranscendSystem::DepthReached(cycle.deepest) - TranscendSystem::DepthReached(best), 3) << "cycle " << i + 1;
            }
            best = std::max(best, cycle.deepest);
        }
        EXPECT_LE(life.cycles.at(1).length, 90 * 60);
        EXPECT_GE(behindThirdDoor, 3);
        EXPECT_LE(behindThirdDoor, 10);
        EXPECT_LE(inVain, 2);
    }
}

TEST(WholeGame, WhoHarvestsOftenIsAheadButNotOutOfSight) {
    const Life &quick = Played(Player::Quick), &easy = Played(Player::Easy);
    EXPECT_LE(quick.afterTwoHours.gold, 4 * easy.afterTwoHours.gold);
    EXPECT_LE(quick.atFirstTranscend.fullKinds, 11);
}

// Who always does what the pot and the hamster say has more jam each time, and reaches the void as soon as who doesn't listen.
TEST(WholeGame, ItsAdviceIsWorthTaking) {
    constexpr Player::Hand Obedient{.name = "obedient", .speed = 9, .harvestEvery = 240, .obeys = true};
    double all[2]{};
    for (std::uint64_t seed : {1, 2, 3, 4, 5}) {
        double toTheVoid[2];
        for (const bool obeys : {false, true}) {
            Frame::Restart();
            Player player(RunSystems::Create(), seed, obeys ? Obedient : Player::Easy);
            while (player.At(Player::FirstTranscend) < 0 && player.Runs().size() < 20) player.Play(60);
            SCOPED_TRACE(player.Report());
            toTheVoid[obeys] = player.At(Player::FirstTranscend);
            ASSERT_GT(toTheVoid[obeys], 0);
            all[obeys] += toTheVoid[obeys];
            std::int64_t before = AscensionAdvice::FirstJam - 1;
            for (const Player::Run& run : player.Runs()) {
                if (!obeys || run.startedAt > toTheVoid[obeys]) break;
                EXPECT_GT(run.jam, before);
                before = run.jam;
            }
        }
    }
    EXPECT_LE(all[true], 1.2 * all[false]);
}

} // namespace
} // namespace Marrowvane
