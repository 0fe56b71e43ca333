/*
 * Checks what the shop charges, when it sells, which levels it accepts from a save, and how the
 * automatic buyer spends gold through it. The fixture builds a small run and keeps a pointer to
 * its upgrade system; tests alter that run's cutlery data, fill the purse and compare the answers
 * with numbers worked out by hand. Order matters on the way: forks open the gold track, gold opens
 * damage and damage opens the multiplier. The automatic buyer also needs its tree nodes, bought
 * between runs, and a running clock.
 */
#include "progression/TranscendSystem.h"
#include "tests/run/SmallRun.h"

namespace Marrowvane {
namespace {

using Track = UpgradeSystem::Track;

class Shop : public SmallRun {
protected:
    void SetUp() override {
        // The base has to come first, because run holds no upgrade system to point to before it.
        SmallRun::SetUp();
        shop = run.upgrades;
    }
    void Give(double gold) {
        // Emptying the purse first makes this set the amount instead of adding to what an earlier
        // call left.
        run.economy->ResetGold();
        run.economy->AddGold(gold);
    }
    // Borrowed from run and fetched anew by each SetUp.
    UpgradeSystem* shop = nullptr;
};

TEST_F(Shop, PricesAreSeries) {
    EXPECT_EQ(shop->Cost(Track::Count, Fork(), 1), 10);
    EXPECT_EQ(shop->Cost(Track::Count, Fork(), 3), 48);  // 10 + 15 + 22.5, to the even neighbour
    EXPECT_EQ(shop->Cost(Track::Count, Fork(), 0), 0);
    EXPECT_EQ(shop->Cost(Track::Count, nullptr, 1), 0);
    EXPECT_EQ(shop->Cost(Track::Count, Fork(), 99), shop->Cost(Track::Count, Fork(), 10));  // no more than there is room

    CutleryDef& fork = cutlery.tiers[0];
    // At a growth of 1 the closed formula for a geometric series divides by zero, so this case has
    // to come out as plain 7 × 10.
    fork.countCostGrowth = 1;
    EXPECT_EQ(shop->Cost(Track::Count, Fork(), 7), 70);
    // When levels are free, gold sets no limit and the room of 10 has to, or the search would have
    // no end.
    fork.countBaseCost = 0;
    EXPECT_EQ(shop->MaxAffordable(Track::Count, Fork()), 10);
}

TEST_F(Shop, TheMostAffordableIsExact) {
    // The seed is fixed, so a failing round comes back the same in the next run.
    std::uint64_t seed = 7;
    for (int i = 0; i < 3000; ++i) {
        // One step of a linear congruential generator; unsigned overflow simply wraps. The lines
        // below cut different bits out of the number, and since >> binds tighter than &, the shift
        // happens before the mask.
        seed = seed * 6364136223846793005u + 1442695040888963407u;
        const auto track = Track(seed >> 60 & 3);
        // Growth runs from 1 to 3.55, and the cap below from 1 to 256.
        cutlery.tiers[0].countCostGrowth = 1 + float(seed >> 40 & 255) / 100;
        cutlery.tiers[0].baseMaxCount = cutlery.tiers[0].hardMaxCount = 1 + int(seed >> 32 & 255);
        shop->LoadLevels({{"fork", int(seed >> 50 & 7)}}, {{"fork.gold", int(seed >> 20 & 15)}, {"fork.damage", 3}});
        // The exponent is drawn evenly from 0 to 308, so small purses are as frequent as huge ones
        // and the top stays just inside what a double holds.
        Give(std::pow(10.0, double(seed >> 11 & 0xffff) / 0xffff * 308));
        const int most = shop->MaxAffordable(track, Fork()), room = shop->MaxLevel(track, Fork()) - shop->GetLevel(track, Fork());
        const double gold = run.economy->Gold();
        // ASSERT ends the test at the first miss rather than reporting thousands.
        ASSERT_LE(most, room);
        ASSERT_LE(shop->Cost(track, Fork(), most), gold);
        // Exact means that this many can be paid and one more can't. At the cap there is no
        // further level to compare with.
        if (most < room) {
            const double next = shop->Cost(track, Fork(), most + 1);
            ASSERT_TRUE(next > gold || next == std::numeric_limits<double>::max()) << next << " " << gold;
        }
    }
}

TEST_F(Shop, AnOverflownPriceIsNeverAffordable) {
    cutlery.tiers[0].baseMaxCount = cutlery.tiers[0].hardMaxCount = UpgradeSystem::ForkDoorNoCap;
    // ToGold turns infinity into the largest double, so the purse is as full as it can be.
    Give(std::numeric_limits<double>::infinity());
    const int bought = shop->TryPurchase(Track::Count, Fork(), UpgradeSystem::ForkDoorNoCap);
    // With 10 for the first fork and a growth of 1.5, n forks cost about 20 × 1.5^n. That passes
    // the largest double near n = 1743, inside the two bounds.
    EXPECT_GT(bought, 1700);  // 1.5^1745 is about the largest number
    EXPECT_LT(bought, 1760);
    // Fails for NaN as well, which a subtraction of infinities would leave behind.
    EXPECT_GE(run.economy->Gold(), 0);
    EXPECT_EQ(shop->Cost(Track::Count, Fork(), 2000), std::numeric_limits<double>::max());
}

TEST_F(Shop, EachTrackOpensTheNext) {
    Give(1e9);
    EXPECT_EQ(shop->TryPurchase(Track::Gold, Fork(), 1), 0);
    EXPECT_EQ(shop->TryPurchase(Track::Count, Fork(), 1), 1);
    EXPECT_EQ(shop->NextLockedTrack(Fork()), Track::Damage);
    // Two gold ranks are one short of the third, which opens damage.
    EXPECT_EQ(shop->TryPurchase(Track::Gold, Fork(), 2), 2);
    EXPECT_FALSE(shop->IsOpen(Track::Damage, Fork()));
    // A request for more than there is room buys what is left: 2 + 8 = 10 ranks.
    EXPECT_EQ(shop->TryPurchase(Track::Gold, Fork(), 100), 8);
    EXPECT_EQ(shop->TryPurchase(Track::Damage, Fork(), 3), 3);
    EXPECT_EQ(shop->TryPurchase(Track::GoldMult, Fork(), 2), 2);
    EXPECT_EQ(shop->GoldPerLanding(Fork()), 11);
    EXPECT_EQ(shop->GoldMultiplier(Fork()), 2.25);
    EXPECT_EQ(shop->TryPurchase(Track::Count, Knife(), 1), 0);  // the tree hasn't opened it

    // A level restored from a save opens nothing by itself.
    shop->LoadLevels({{"fork", 5}}, {{"fork.gold", 2}, {"fork.damage", 9}});
    // Gold at 2 keeps damage closed despite its 9 ranks, and the multiplier behind damage stays
    // closed with it.
    EXPECT_FALSE(shop->IsOpen(Track::Damage, Fork()) || shop->IsOpen(Track::GoldMult, Fork()));
}

TEST_F(Shop, SavedLevelsComeBackWithinTheirLimits) {
    // Bad entries are mended one by one: 99 knives drop to the cap of 30, -4 rises to 0, 99 flight
    // ranks drop to 15, and the unknown spoon does no harm to the rest.
    shop->LoadLevels({{"fork", 25}, {"knife", 99}, {"spoon", 3}}, {{"fork.gold", -4}, {"fork.flight", 99}});
    EXPECT_EQ(shop->GetCountLevel(Fork()), 25);  // more than the shop sells today, but it was bought once
    EXPECT_EQ(shop->GetCountLevel(Knife()), 30);
    EXPECT_EQ(shop->GetGoldLevel(Fork()), 0);
    EXPECT_EQ(shop->GetLevel(Track::Flight, Fork()), 15);
    // Both lists have to be taken before the reset, which clears the levels they are read from.
    const IdLevels counts = shop->SaveCounts(), upgrades = shop->SaveUpgrades();
    shop->ResetForAscension();
    EXPECT_EQ(shop->GetCountLevel(Fork()), 0);
    shop->LoadLevels(counts, upgrades);
    EXPECT_EQ(shop->SaveUpgrades(), upgrades);
}

// Behind the door of forks there is room for any number, and they stay when the door is given up.
TEST_F(Shop, ForksOutlastTheirDoor) {
    // Only the first entry names std::pair; the others take their type from it. Behind c1 all 300
    // forks stay, behind c2 or no door they are cut to the hard cap.
    for (const auto& [door, forks] : {std::pair{"c1", 300}, {"c2", Fork()->hardMaxCount}, {"", Fork()->hardMaxCount}}) {
        // The door has to be set before LoadLevels, which picks the cap by it.
        TranscendSystem::State.activeDoor = door;
        TranscendSystem::State.doorGaveUp = true;
        shop->LoadLevels({{"fork", 300}}, {});
        EXPECT_EQ(shop->GetCountLevel(Fork()), forks) << door;
    }
}

TEST_F(Shop, Cutlery) {
    // A flight cut to 0.8 is 1 / 0.8 = 1.25 times as fast, the 25 per cent below. The ceiling of
    // 900 per cent is ten times the speed, a flight cut to a tenth.
    EXPECT_FLOAT_EQ(Fork()->FlightMultiplier(5), 0.8f);
    EXPECT_EQ(Fork()->JumpSpeedPercent(5), 25);
    EXPECT_EQ(Fork()->JumpSpeedPercent(99), 900);
    // With rank 24 the product is 300 × 5^23, about 3.6e18, which fits a signed 64-bit number; 300
    // × 5^24, about 1.8e19, doesn't. A start of 2000 gets there one rank earlier, and 0 never
    // does.
    EXPECT_EQ(CutleryDef::LongSafeRankCap(300, 5), 24);
    EXPECT_EQ(CutleryDef::LongSafeRankCap(2000, 5), 23);
    EXPECT_EQ(CutleryDef::LongSafeRankCap(0, 5), std::numeric_limits<int>::max());
    EXPECT_EQ(cutlery.Find(""), nullptr);
    EXPECT_EQ(cutlery.Get(2), nullptr);

    Log::Capture log;
    CutleryTable faulty;
    // Faulty values don't make Read fail. The second fork is dropped, a multiplier of 1 becomes
    // 1.5 and a cap of 60 becomes 24, with three warnings in all.
    ASSERT_TRUE(faulty.Read(R"({"tiers": [{"id": "fork", "goldMultPerRank": 1, "damagePerLandingPerLevel": 0, "goldMultMaxLevel": 60}, {"id": "fork"}]})"));
    EXPECT_EQ(faulty.Count(), 1);
    EXPECT_EQ(faulty.Get(0)->goldMultPerRank, 1.5f);
    EXPECT_EQ(faulty.Get(0)->goldMultMaxLevel, 24);
    EXPECT_EQ(log.Count(Log::Level::Warning), 3);
}

TEST_F(Shop, TheAutoBuyerBuysTheCheapestInSteps) {
    AutoBuyer& buyer = *run.autoBuyer;
    int told = 0;
    buyer.OnChanged.Add(&buyer, [&] { ++told; });
    const auto frames = [](int count) { for (int i = 0; i < count; ++i) Frame::Step(0.1); };

    // Buying its node turns both switches on.
    run.ascension->GrantJam(100);
    // Jam is spent only between runs, so the ascension has to come before the nodes are bought. It
    // also stops time until EnterGame.
    run.ascension->Ascend();
    ASSERT_TRUE(run.tree->TryPurchase("gold") && run.tree->TryPurchase("auto"));
    EXPECT_TRUE(buyer.IsBuyOn("fork") && buyer.IsUpgradeOn("fork") && told == 1);
    buyer.SetBuy("fork", true);
    // Setting a switch to what it already is tells nobody.
    EXPECT_EQ(told, 1);

    // Nothing happens while time stands still.
    run.economy->AddGold(10);
    frames(5);
    EXPECT_EQ(run.economy->Gold(), 10);
    run.ascension->EnterGame();
    frames(5);
    EXPECT_EQ(shop->GetCountLevel(Fork()), 1);

    // Gold up to its third level opens damage, and from there on they take turns.
    buyer.SetBuy("fork", false);
    // Exactly the price of three gold ranks at 15, 24 and 38 and of two damage ranks at 15 and 24.
    run.economy->AddGold(15 + 24 + 38 + 15 + 24);
    frames(5);
    EXPECT_EQ(shop->GetGoldLevel(Fork()), 3);
    EXPECT_EQ(shop->GetDamageLevel(Fork()), 2);

    // At most one round in three tenths of a second.
    buyer.SetBuy("fork", true);
    // Empty-handed frames let the wait run out, so the next gold is spent in the very next frame.
    frames(10);
    run.economy->AddGold(15);
    frames(1);
    EXPECT_EQ(shop->GetCountLevel(Fork()), 2);
    // Enough for the third fork at 22.5, yet the round just made holds the buyer back. Four more
    // frames take it past the three tenths.
    run.economy->AddGold(23);
    frames(1);
    EXPECT_EQ(shop->GetCountLevel(Fork()), 2);
    frames(4);
    EXPECT_EQ(shop->GetCountLevel(Fork()), 3);
}

} // namespace
} // namespace Marrowvane
