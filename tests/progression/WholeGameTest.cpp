// From the first fork to the way home, played with a quick and with an easy hand: the game keeps its pace. docs/balance.md
// explains the moments.

#include "engine/core/Frame.h"
#include "devtools/SimulatedPlayer.h"
#include "run/AscensionAdvice.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

using Player = SimulatedPlayer;

struct Aim { Player::Moment moment; double from, to; };  // minutes

void Play(const Player::Hand& hand, std::initializer_list<Aim> aims) {
    Frame::Restart();
    Player player(RunSystems::Create(), 1, hand);
    player.Play(12 * 3600);
    SCOPED_TRACE(player.Report());
    for (const Aim& aim : aims) {
        EXPECT_GE(player.At(aim.moment), aim.from * 60) << "moment " << aim.moment;
        EXPECT_LE(player.At(aim.moment), aim.to * 60) << "moment " << aim.moment;
    }
    EXPECT_LE(player.WithoutChoice().longest, 4 * 60);
    for (std::size_t i = 0; i < player.Runs().size(); ++i) {
        const Player::Run& run = player.Runs()[i];
        EXPECT_LT(run.jam, std::numeric_limits<std::int64_t>::max()) << "run " << i + 1;
        if (i > 1 && run.startedAt < player.At(Player::RoadEnd)) {
            EXPECT_LE(run.firstNew, 4 * 60) << "run " << i + 1;
        }
    }
    EXPECT_LE(player.WithoutNewFruit().longest, 60 * 60);
    EXPECT_LE(player.AtFirstTranscend().fullKinds, 11);
}

TEST(WholeGame, KeepsItsPaceForAQuickHand) {
    Play(Player::Quick, {{Player::FirstKill, 0.7, 1.5}, {Player::FirstBoss, 3, 6}, {Player::FirstGarden, 30, 60}, {Player::RoadEnd, 70, 140},
                         {Player::FirstTranscend, 75, 150}, {Player::FirstDoor, 130, 250}, {Player::ThirdDoor, 170, 370}, {Player::LastDoor, 260, 430}});
}

TEST(WholeGame, KeepsItsPaceForAnEasyHand) {
    Play(Player::Easy, {{Player::FirstKill, 0.7, 1.5}, {Player::FirstBoss, 3, 6.5}, {Player::FirstGarden, 30, 60}, {Player::RoadEnd, 80, 140},
                        {Player::FirstTranscend, 90, 150}, {Player::FirstDoor, 145, 250}, {Player::ThirdDoor, 185, 370}, {Player::LastDoor, 270, 430}});
}

// Who always does what the pot and the hamster say has more jam each time, and reaches the void as soon as who doesn't listen.
TEST(WholeGame, ItsAdviceIsWorthTaking) {
    constexpr Player::Hand Obedient{.name = "obedient", .speed = 9, .harvestEvery = 240, .obeys = true};
    for (std::uint64_t seed : {1, 2, 5}) {
        double toTheVoid[2];
        for (const bool obeys : {false, true}) {
            Frame::Restart();
            Player player(RunSystems::Create(), seed, obeys ? Obedient : Player::Easy);
            while (player.At(Player::FirstTranscend) < 0 && player.Runs().size() < 20) player.Play(60);
            SCOPED_TRACE(player.Report());
            toTheVoid[obeys] = player.At(Player::FirstTranscend);
            ASSERT_GT(toTheVoid[obeys], 0);
            std::int64_t before = AscensionAdvice::FirstJam - 1;
            for (const Player::Run& run : player.Runs()) {
                if (!obeys || run.startedAt > toTheVoid[obeys]) break;
                EXPECT_GT(run.jam, before);
                before = run.jam;
            }
        }
        EXPECT_LE(toTheVoid[true], 1.1 * toTheVoid[false]) << "seed " << seed;
    }
}

} // namespace
} // namespace Marrowvane
