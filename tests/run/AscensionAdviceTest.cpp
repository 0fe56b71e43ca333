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
        for (int i = 0; i < 30; ++i) {
            Wait(1);
            run.level->TakeDamage(run.level->MaxHp() / seconds);
        }
        return AscensionAdvice::Given();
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
    EXPECT_TRUE(GivenOn(Fruit, 120, 200));

    // A boon that was just chosen may first show what it does.
    auto* boons = run.level->GetNode().Add<BoonSystem>();
    boons->DebugGrantPending(1);
    EXPECT_TRUE(boons->Pick(boons->BeginOffer().get(), 0));
    EXPECT_FALSE(GivenOn(Fruit, 120, 200));
    Wait(AscensionAdvice::BoonSeconds);
    EXPECT_TRUE(GivenOn(Fruit, 120, 200));
}

} // namespace
} // namespace Marrowvane
