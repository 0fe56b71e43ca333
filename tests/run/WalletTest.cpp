/*
 * Checks how gold is rounded, earned, spent and restored, and how jam is collected and spent
 * around an ascension. The gold tests work on the purse alone, while the jam test runs through a
 * whole cycle: play, ascend, spend, enter again and load a saved state. Listeners note when they
 * are called, because the order of reset and entry counts as much as the sums.
 */
#include "tests/run/SmallRun.h"

#include "pickups/PickupSystem.h"
#include "platform/TimeDirector.h"

namespace Marrowvane {
namespace {

constexpr double Most = std::numeric_limits<double>::max();
constexpr auto MostJam = std::numeric_limits<std::int64_t>::max();

TEST(Gold, IsWholeAndFinite) {
    // Halves go to the even neighbour, so 2.5 falls and 3.5 rises. Negative amounts and NaN count
    // as nothing, infinity becomes the largest double, and at 1e15 the fraction is left alone.
    struct Case { double gold, seen; } cases[] = {
        {2.5, 2}, {3.5, 4}, {-1, 0}, {0, 0}, {std::nan(""), 0}, {1e15 + 0.5, 1e15 + 0.5}, {std::numeric_limits<double>::infinity(), Most},
    };
    for (const Case& c : cases) EXPECT_EQ(EconomyManager::ToGold(c.gold), c.seen) << c.gold;
}

TEST_F(SmallRun, GoldComesAndGoes) {
    EconomyManager& wallet = *run.economy;
    int told = 0;
    bool restoring = false;
    // Restoring is read inside the callback, because it is true only while a load is telling its
    // listeners.
    wallet.OnGoldChanged.Add(&wallet, [&](double) { ++told, restoring = wallet.Restoring(); });
    wallet.AddGold(10);
    wallet.AddGold(0.4);
    wallet.AddGold(-5);
    EXPECT_EQ(wallet.Gold(), 10);
    EXPECT_EQ(told, 2);
    // 10.5 would round to the 10 in the purse, so the price has to be compared unrounded.
    EXPECT_FALSE(wallet.TrySpendGold(10.5) || wallet.TrySpendGold(-1) || wallet.TrySpendGold(std::nan("")));
    EXPECT_TRUE(wallet.TrySpendGold(10));
    EXPECT_EQ(told, 3);
    EXPECT_FALSE(restoring);

    Log::Capture log;
    wallet.LoadGold(-5);
    EXPECT_TRUE(restoring && !wallet.Restoring());
    // A negative saved amount comes back as 2^63, with a warning.
    EXPECT_EQ(wallet.Gold(), 9.223372036854775808e18);
    EXPECT_EQ(log.Count(Log::Level::Warning), 1);
}

TEST_F(SmallRun, JamIsSpentOnlyBetweenRuns) {
    AscensionSystem& ascension = *run.ascension;
    ascension.GrantJam(-5);
    ascension.GrantJam(50);
    EXPECT_FALSE(ascension.TrySpend(1));

    run.economy->AddGold(1000);
    run.upgrades->TryPurchase(UpgradeSystem::Track::Count, Fork(), 3);
    run.level->TakeDamage(50);
    auto* pickups = Node::Create("Pickups")->Add<PickupSystem>();
    pickups->jamTarget = &run.level->GetNode();
    pickups->SpawnJam({}, 40, Color::White(), nullptr);
    // 50 granted, 40 in the air and 2 for the damaged fruit make 92.
    EXPECT_EQ(ascension.JamIfAscendNow(), 92) << "40 of it still fly";
    std::string order;
    // Listeners have to hear of the reset while the old gold is still there; "late" would mean it
    // was wiped first.
    AscensionSystem::OnRunReset.Add(run.level, [&] { order += run.economy->Gold() > 0 ? "reset " : "late "; });
    AscensionSystem::OnEnterGame.Add(run.level, [&] { order += "enter"; });
    ascension.Ascend();
    ascension.Ascend();
    EXPECT_EQ(ascension.TotalAscensions(), 1);
    EXPECT_EQ(ascension.LastWallJam(), 2);  // half of the fruit, half of its jam: 2.5
    // None of the three can be negative, so a sum of 0 means that each was reset.
    EXPECT_EQ(run.economy->Gold() + run.upgrades->GetCountLevel(Fork()) + run.level->LevelIndex(), 0);
    EXPECT_TRUE(TimeDirector::IsPaused());

    EXPECT_FALSE(ascension.TrySpend(-1) || ascension.TrySpend(93));
    EXPECT_TRUE(ascension.TrySpend(92));
    ascension.EnterGame();
    ascension.EnterGame();
    EXPECT_FALSE(TimeDirector::IsPaused());
    EXPECT_EQ(order, "reset enter");

    ascension.LoadState(-1, true, 3);
    EXPECT_EQ(ascension.Jam(), MostJam);
    EXPECT_TRUE(TimeDirector::IsPaused());
    // One more at the maximum has to stay there rather than overflow into a negative number.
    ascension.GrantJam(1);
    EXPECT_EQ(ascension.JamIfAscendNow(), MostJam);
    // Leaves the state between runs again, which would otherwise keep time paused.
    ascension.LoadState(0, false, 0);
}

} // namespace
} // namespace Marrowvane
