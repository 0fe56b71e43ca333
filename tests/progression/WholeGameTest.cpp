// From the first fork to the way home, played with a quick and with an easy hand: the game keeps its pace. docs/balance.md
// explains the moments.
//
// One life has its luck, and the smallest change of a rule deals other cards. So the mean of some lives is looked at.

#include "engine/core/Frame.h"
#include "devtools/SimulatedPlayer.h"
#include "run/AscensionAdvice.h"

#include <gtest/gtest.h>

#include <map>
#include <numeric>

namespace Marrowvane {
namespace {

using Player = SimulatedPlayer;

// A whole game, and half an hour beyond its ending.
struct Life {
    std::array<double, Player::MomentCount> at;  // minutes
    std::vector<Player::Run> runs;
    std::vector<Player::Cycle> cycles;
    double withoutChoice;                        // minutes, the longest
    Player::Collection afterTwoHours, atFirstTranscend;
    std::string report;
};

// Two of them with each hand, played once for all tests.
const std::vector<Life>& Played(const PlayerHand& hand) {
    static std::map<std::string_view, std::vector<Life>> played;
    std::vector<Life>& lives = played[hand.name];
    for (std::uint64_t seed = lives.size() + 1; seed <= 2; ++seed) {
        Frame::Restart();
        Player player(RunSystems::Create(), seed, hand);
        while (player.At(Player::Ending) < 0 && player.Runs().size() < 100) player.Play(600);
        player.Play(1800);
        Life& life = lives.emplace_back();
        for (int i = 0; i < Player::MomentCount; ++i) life.at[std::size_t(i)] = player.At(Player::Moment(i)) / 60;
        life.runs = player.Runs(), life.cycles = player.Cycles();
        life.withoutChoice = player.WithoutChoice().longest / 60;
        life.afterTwoHours = player.AfterTwoHours(), life.atFirstTranscend = player.AtFirstTranscend();
        life.report = player.Report();
    }
    return lives;
}

// Of all lives with a hand.
template <class Value> double Mean(const PlayerHand& hand, Value value) {
    const std::vector<Life>& lives = Played(hand);
    return std::accumulate(lives.begin(), lives.end(), 0.0, [&](double sum, const Life& life) { return sum + value(life); }) / double(lives.size());
}

// Minutes. The simulated player never reads, aims or hesitates: he may be a fifth faster than the aim, his quick hand some more.
TEST(WholeGame, KeepsItsPace) {
    struct Aim { Player::Moment moment; double from, to; } aims[] = {
        {Player::FirstKill, 0.7, 1.5},      {Player::FirstBoss, 3, 5},       {Player::FirstGarden, 27, 45}, {Player::RoadEnd, 75, 90}, {Player::FirstTranscend, 80, 95},
        {Player::FirstDoor, 130, 150},      {Player::SecondDoor, 165, 190},  {Player::ThirdDoor, 210, 235}, {Player::LastDoor, 250, 290}, {Player::Ending, 255, 300}};
    for (const PlayerHand& hand : {PlayerChoices::Quick, PlayerChoices::Easy}) {
        const bool quick = hand.name == PlayerChoices::Quick.name;
        SCOPED_TRACE(Played(hand).front().report);
        for (const Aim& aim : aims) {
            const double mean = Mean(hand, [&](const Life& life) { return life.at[aim.moment]; });
            EXPECT_GE(mean, aim.from * (quick ? 0.6 : 0.8)) << "moment " << aim.moment;
            EXPECT_LE(mean, aim.to) << "moment " << aim.moment;
        }
        EXPECT_LE(Mean(hand, [](const Life& life) { return life.withoutChoice; }), 5);  // the aim is 3
    }
}

TEST(WholeGame, EachRunBringsSomethingNewBeforeLong) {
    for (const PlayerHand& hand : {PlayerChoices::Quick, PlayerChoices::Easy}) {
        double waited = 0;
        int runs = 0;
        for (const Life& life : Played(hand)) {
            SCOPED_TRACE(life.report);
            for (std::size_t i = 0; i < life.runs.size(); ++i) {
                const Player::Run& run = life.runs[i];
                EXPECT_LE(run.length, 25 * 60) << "run " << i + 1;  // the aim is 17
                if (i < 2 || run.startedAt > life.at[Player::RoadEnd] * 60) continue;
                waited += run.firstNew < 0 ? run.length : run.firstNew;
                ++runs;
            }
        }
        EXPECT_LE(waited / runs, 4 * 60);
    }
}

// Behind the third door and behind the ending each journey leads deeper, but not through everything at once.
TEST(WholeGame, EachJourneyLeadsDeeper) {
    for (const PlayerHand& hand : {PlayerChoices::Quick, PlayerChoices::Easy}) {
        int beforeTheLastDoor = 0, behindTheEnding = 0, inVain = 0;
        for (const Life& life : Played(hand)) {
            SCOPED_TRACE(life.report);
            int best = 0;
            for (const Player::Cycle& cycle : life.cycles) {
                const double began = cycle.startedAt / 60;
                if (began + 3 > life.at[Player::ThirdDoor] && cycle.door.empty()) {
                    const bool ended = began + 3 > life.at[Player::Ending];
                    ++(ended ? behindTheEnding : beforeTheLastDoor);
                    inVain += cycle.deepest <= best;
                    EXPECT_LE(cycle.deepest - best, ended ? 60 : 75) << "from level " << best;
                }
                best = std::max(best, cycle.deepest);
            }
        }
        EXPECT_GE(Mean(hand, [](const Life& life) { return life.at[Player::LastDoor] - life.at[Player::ThirdDoor]; }), 25);  // the aim is 30
        EXPECT_GE(beforeTheLastDoor, 2 * 4);                                                                                 // … and 5 journeys
        EXPECT_GE(behindTheEnding, 2 * 3);
        EXPECT_LE(inVain, (beforeTheLastDoor + behindTheEnding) / 5);
    }
}

TEST(WholeGame, WhoHarvestsOftenIsAheadButNotOutOfSight) {
    EXPECT_LE(Mean(PlayerChoices::Quick, [](const Life& life) { return life.afterTwoHours.gold; }), 4 * Mean(PlayerChoices::Easy, [](const Life& life) { return life.afterTwoHours.gold; }));
    EXPECT_LE(Mean(PlayerChoices::Quick, [](const Life& life) { return life.atFirstTranscend.fullKinds; }), 11);
}

// Who always does what the pot and the hamster say has about as much jam again each time, or more, and reaches the void as soon as
// who doesn't listen.
TEST(WholeGame, ItsAdviceIsWorthTaking) {
    constexpr PlayerHand OwnHead{.name = "own head", .speed = 9, .harvestEvery = 240, .obeys = false};
    double all[2]{};
    for (std::uint64_t seed : {1, 2, 3, 4, 5}) {
        double toTheVoid[2];
        for (const bool obeys : {false, true}) {
            Frame::Restart();
            Player player(RunSystems::Create(), seed, obeys ? PlayerChoices::Easy : OwnHead);
            while (player.At(Player::FirstTranscend) < 0 && player.Runs().size() < 20) player.Play(60);
            SCOPED_TRACE(player.Report());
            toTheVoid[obeys] = player.At(Player::FirstTranscend);
            ASSERT_GT(toTheVoid[obeys], 0);
            all[obeys] += toTheVoid[obeys];
            std::int64_t before = AscensionAdvice::FirstJam - 1;
            for (const Player::Run& run : player.Runs()) {
                if (!obeys || run.startedAt > toTheVoid[obeys]) break;
                EXPECT_GT(run.jam, before / 4 * 3);
                before = run.jam;
            }
        }
    }
    EXPECT_LE(all[true], 1.2 * all[false]);
}

} // namespace
} // namespace Marrowvane
