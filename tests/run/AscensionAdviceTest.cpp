// When the pot, the hamster and the tutorial say that it is time to ascend.

#include "progression/BoonSystem.h"
#include "run/AscensionAdvice.h"
#include "tests/run/SmallRun.h"

namespace Marrowvane {
namespace {

class AscensionAdviceTest : public SmallRun {
protected:
    // Half a minute on a fruit that takes so long altogether.
    bool GivenOn(int fruit, double seconds, std::int64_t jam) {
        run.ascension->LoadState(jam, false, 1);
        run.level->SetLevel(fruit);
        return Eat(30, seconds);
    }
    bool Eat(int forSeconds, double seconds, bool before = false) {
        for (int i = 0; i < forSeconds; ++i) {
            Wait(1);
            run.level->TakeDamage(run.level->MaxHp() / seconds);
        }
        return AscensionAdvice::Given(before);
    }
    static constexpr int Boss = 1, Fruit = 2;
};

TEST_F(AscensionAdviceTest, TheFruitTakesLongAndTheJamIsWorthTheWay) {
    struct Case { const char* what; int fruit; double seconds; std::int64_t jam; bool given; } cases[] = {
        {"a long fruit", Fruit, 300, 200, true},
        {"little jam", Fruit, 300, 50, false},
        {"a fruit that falls soon", Fruit, 100, 200, false},
        {"much more jam than the tree has cost", Fruit, 100, 20'000, true},
        {"a boss that falls within four minutes", Boss, 220, 200, false},
        {"a boss for an hour", Boss, 3600, 200, true},
    };
    run.economy->AddGold(1000);
    for (const Case& c : cases) {
        Wait(600);  // what the last one did to the fruit is forgotten
        EXPECT_EQ(GivenOn(c.fruit, c.seconds, c.jam), c.given) << c.what;
    }

    // With all tools buying for themselves nothing is left to do.
    run.tree->LoadLevels({{"gold", 1}, {"auto", 1}});
    EXPECT_FALSE(GivenOn(Fruit, 120, 200)) << "they are switched off";
    run.autoBuyer->ArmAll();
    EXPECT_TRUE(GivenOn(Fruit, 120, 200));

    // A boon that was just chosen may first show what it does.
    auto* boons = run.level->GetNode().Add<BoonSystem>();
    boons->DebugGrantPending(1);
    EXPECT_TRUE(boons->Pick(boons->BeginOffer().get(), 0));
    EXPECT_FALSE(GivenOn(Fruit, 120, 200));
    Wait(AscensionAdvice::BoonSeconds);
    EXPECT_TRUE(GivenOn(Fruit, 120, 200));
}

// Who plays in short rides hears it as soon as who sits on.
TEST_F(AscensionAdviceTest, WhatAnEarlierSittingAteDoesntCountAsEatenNow) {
    run.economy->AddGold(1000);
    run.ascension->LoadState(200, false, 1);
    const double hp = run.level->Table()->MaxHpAt(Fruit);
    run.level->LoadState(Fruit, 0.3 * hp, Fruit - 1);
    EXPECT_TRUE(Eat(30, 1000));
    run.level->LoadState(Fruit, 0.3 * hp, Fruit - 1);
    EXPECT_FALSE(Eat(30, 150)) << "not even the whole one takes long";
}

TEST_F(AscensionAdviceTest, ABossWithinReachIsWaitedForUntilHeFalls) {
    run.economy->AddGold(1000);
    EXPECT_TRUE(GivenOn(Boss, 370, 200));
    bool given = true;
    int taken = 0, again = 0;
    for (int i = 30; i < 365; ++i) {
        const bool now = Eat(1, 370, given);
        taken += given && !now;
        again += !given && now;
        given = now;
    }
    EXPECT_EQ(taken, 1);
    EXPECT_EQ(again, 0);
}

} // namespace
} // namespace Marrowvane
