// The transcend layer: what a cycle pays, what lights up, what doors change, and what stars and dust buy.

#include "progression/RelicSystem.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "tests/run/SmallRun.h"

namespace Marrowvane {
namespace {

using System = TranscendSystem;

// Builds a record with the fields these tests change most; the rest keep their defaults.
TranscendSave Record(int count, std::vector<std::string> cleared = {}, bool gate = false, int bestDepth = 0) {
    TranscendSave record;
    record.count = count, record.cleared = std::move(cleared), record.gate = gate, record.bestDepth = bestDepth;
    return record;
}

// The transcend layer keeps its state in statics, which would leak into the next test if TearDown
// did not reset them.
class TranscendTest : public SmallRun {
protected:
    void TearDown() override {
        System::ResetStatics();
        SmallRun::TearDown();
    }
    // Plays a cycle down to a level and ends it.
    System::CommitResult Cycle(int depth, const char* door = "") {
        // The door is picked before leaving, because Leave is what turns the picked door into the
        // one being played.
        if (*door) { EXPECT_TRUE(VoidDoors::PickNext(door)) << door; }
        System::Leave();
        // A depth of 40 kills the levels 0 to 39, so the deepest index is one less than the depth.
        for (int level = 0; level < depth; ++level) System::OnProgressKill(level, false, false, &levels);
        return System::Commit(&levels);
    }
};

// Ten bosses pay 4, and each one more or less is a factor of 1.5: twelve pay 4 × 1.5 × 1.5 = 9.
// From the sixteenth on the factor is 1.3. The first cycle has its own scale, with 11 for fifteen
// bosses and the same 1.5 for each one missing.
TEST_F(TranscendTest, ACyclePaysByItsBosses) {
    const LevelTable& road = LevelTable::Shared();
    std::vector<int> bosses;
    for (int i = 0; i < 400; ++i) if (road.Get(i)->isBoss) bosses.push_back(i);
    struct Case { int killed; bool first; double dust; } cases[] = {
        {0, false, 4 / std::pow(1.5, 10)}, {10, false, 4}, {12, false, 9}, {15, true, 11}, {9, true, 11 / std::pow(1.5, 6)}, {16, false, 4 * std::pow(1.5, 5) * 1.3}};
    // A case names a number of bosses while the function wants a level index, so the last boss
    // killed is looked up. With none killed, level 0 stands in.
    for (const Case& c : cases) EXPECT_NEAR(System::DustSteps(&road, c.killed ? bosses[std::size_t(c.killed - 1)] : 0, c.first), c.dust, 1e-9) << c.killed;
    const LevelTable empty;
    // No level reached, no table and an empty table all pay nothing.
    EXPECT_EQ(System::DustSteps(&road, -1, false) + System::DustSteps(nullptr, 50, false) + System::DustSteps(&empty, 50, false), 0);
    EXPECT_TRUE(std::isfinite(System::DustSteps(&road, 100000, false)));
    std::vector<System::DustStep> steps;
    System::DustSteps(&road, 350, false, &steps);
    // One step for each boss up to and including level 350, which is what upper_bound counts.
    EXPECT_EQ(steps.size(), std::size_t(std::upper_bound(bosses.begin(), bosses.end(), 350) - bosses.begin()));
    EXPECT_EQ(steps[2].index, bosses[2]);
}

// However many cycles are done, the trunk stops at 2 nodes before the first door and at 5 before
// the third. A grant can light a node past that. Depth nodes count only once the gate is owned, so
// a depth of 300 lights none without it.
TEST_F(TranscendTest, DoorsHoldTheTrunkBack) {
    using Gate = System::Vis;
    struct Case { int count, grant; std::vector<std::string> cleared; bool gate; int depth, lit, depthLit; Gate state; } cases[] = {
        {0, 0, {}, false, 0, 0, 0, Gate::Hidden}, {3, 0, {}, false, 0, 2, 0, Gate::Hidden}, {3, 3, {}, false, 0, 3, 0, Gate::Hidden},
        {9, 0, {"c1"}, false, 300, 5, 0, Gate::Locked}, {9, 0, {"c1", "c2"}, false, 300, 5, 0, Gate::Open}, {9, 0, {"c1", "c2"}, true, 180, 5, 4, Gate::Owned}};
    for (const Case& c : cases) {
        TranscendSave record = Record(c.count, c.cleared, c.gate, c.depth);
        record.trunkGrant = c.grant, record.stars = 1;
        System::Import(record);
        EXPECT_EQ(System::TrunkLit(), c.lit) << c.count << " " << c.grant;
        EXPECT_EQ(System::DepthLit(), c.depthLit);
        EXPECT_EQ(System::GateNow(), c.state);
    }
    // Breaking the gate lights what depth has earned, as far as the third door.
    System::Import(Record(6, {"c1", "c2"}, false, 160));
    EXPECT_FALSE(System::TryBreakGate());  // no star
    // The star is put into the state directly, so that nothing but the price differs between the
    // refused attempt and the one that works.
    System::State.stars = 1;
    EXPECT_TRUE(System::TryBreakGate());
    EXPECT_EQ(System::DepthLit(), 2);
    EXPECT_EQ(System::Stars(), 0);
    EXPECT_TRUE(System::TrunkLitId("d2") && !System::TrunkLitId("d3") && !System::TrunkLitId("") && !System::TrunkLitId("nothing"));
    // 56 kills end at index 55, which is the goal of the third door. Clearing it lets the next
    // depth node light up at once.
    const auto result = Cycle(56, "c3");
    EXPECT_EQ(result.doorCleared, "c3");
    EXPECT_EQ(result.depthFrom, 2);
    EXPECT_EQ(result.depthTo, 3);
}

// Follows one player from the first cycle to the first cleared door, so each step builds on the
// state the last one left. Moving a block changes the numbers after it.
TEST_F(TranscendTest, FromTheFirstTranscendToTheFirstDoor) {
    System::OnProgressKill(1, true, false, &levels);
    System::RecordPurchase("gold");
    // Only the half second counts. A step of a whole second and a negative one add nothing to the
    // time of the cycle.
    System::TickCycle(0.5f), System::TickCycle(1), System::TickCycle(-1);
    auto result = System::Commit(&levels);
    EXPECT_TRUE(result.firstTranscend);
    EXPECT_NEAR(result.dustGained, 11, 1e-9);  // the only boss of this road
    EXPECT_EQ(result.cycleSeconds, 0.5);
    EXPECT_EQ(result.newSegment, 1);
    EXPECT_TRUE(System::SplitSeen("boss1"));
    EXPECT_EQ(System::LastPath(), std::vector<std::string>{"gold"});
    EXPECT_EQ(VoidPerks::GoldLayer, 5);
    // A second Commit without Leave in between must not pay again.
    EXPECT_EQ(System::Commit(&levels).starsGained, 0);  // once is enough
    EXPECT_EQ(System::Stars(), 1);

    // After a single transcend the first door is not offered yet, and "c9" does not exist.
    EXPECT_FALSE(VoidDoors::PickNext("c1") || VoidDoors::PickNext("c9"));
    EXPECT_EQ(Cycle(3).newSegment, 2);
    EXPECT_EQ(System::LastPath().size(), 1u);  // nothing was bought: the older path stays
    // Picking the same door twice takes the choice back, so the next cycle runs without a door.
    EXPECT_TRUE(VoidDoors::PickNext("c1") && VoidDoors::PickNext("c1"));
    EXPECT_EQ(VoidDoors::NextId(), "");
    EXPECT_EQ(Cycle(3).newSegment, 0);  // the third node waits for the door

    // One level short: 39 kills end at index 38, while the goal is index 39. The attempt is still
    // kept as the best so far.
    result = Cycle(39, "c1");
    EXPECT_EQ(result.doorCleared, "");
    EXPECT_EQ(VoidDoors::RecordOf("c1")->best, 39);
    result = Cycle(40, "c1");
    EXPECT_TRUE(result.firstClear);
    // One star for the cycle and one for the first clear.
    EXPECT_EQ(result.starsGained, 2);
    // The count had gone on while the door held the trunk back, so nodes 3 to 5 light up together.
    EXPECT_EQ(result.newSegmentFrom, 3);
    EXPECT_EQ(result.newSegment, 5);  // all that had waited
    EXPECT_EQ(VoidPerks::RackMult(), 1.5f);
    EXPECT_FALSE(VoidDoors::PickNext("c1"));
}

// Commit ends the attempt but not its rule: InAny is false at once, while ForkOnly holds until
// Leave. Giving up lifts the rule immediately, and a door given up is not cleared by the Commit
// that follows.
TEST_F(TranscendTest, ADoorsRulesHoldUntilTheVoidIsLeft) {
    System::Import(Record(2));
    EXPECT_TRUE(VoidDoors::PickNext("c1"));
    System::Leave();
    EXPECT_TRUE(VoidDoors::ForkOnly() && VoidDoors::InAny() && VoidDoors::AnnouncePending);
    // The goal looks at the level reached, not at the number of kills; this one kill is enough.
    System::OnProgressKill(39, false, false, &levels);
    EXPECT_TRUE(VoidDoors::GoalReached);
    System::Commit(&levels);
    EXPECT_TRUE(VoidDoors::ForkOnly() && !VoidDoors::InAny());
    System::Leave();
    EXPECT_FALSE(VoidDoors::ForkOnly());

    System::Import(Record(2));
    VoidDoors::PickNext("c1"), System::Leave();
    EXPECT_TRUE(VoidDoors::GiveUp());
    EXPECT_FALSE(VoidDoors::ForkOnly() || VoidDoors::GiveUp());
    System::Commit(&levels);
    EXPECT_FALSE(VoidDoors::ForkOnly() || VoidDoors::IsCleared("c1"));

    // The last door can be left only before its way has begun.
    System::Import(Record(9, {"c1", "c2", "c3"}, true, 275));
    VoidDoors::PickNext("c4"), System::Leave();
    // Once the way home has begun, giving up is refused. Clearing it pays the star, and Commit
    // sets the phase back to 0.
    VoidDoors::SetHomeward(1, 275, 0);
    EXPECT_FALSE(VoidDoors::GiveUp());
    VoidDoors::MarkHomewardCleared();
    EXPECT_EQ(System::Commit(&levels).starsGained, 1);
    EXPECT_EQ(VoidDoors::HomewardPhase(), 0);
}

// The program may end at any moment behind a door.
TEST_F(TranscendTest, ADoorIsAfterALoadWhatItWasBefore) {
    // Whether the goal was reached is worked out again from the deepest level: for the first door
    // index 39 is enough and 38 is not. A deepest level of -1 means that nothing has fallen yet,
    // so the door is still to be announced. The last door is not won by depth, and a door given up
    // stays lost.
    struct Case { const char* door; int deepest; bool gaveUp, reached, toBeTold; } cases[] = {
        {"c1", 39, false, true, false}, {"c1", 38, false, false, false}, {"c1", -1, false, false, true}, {"c3", 55, false, true, false},
        {"c1", 39, true, false, false}, {"c4", 280, false, false, false}, {"", 280, false, false, false}, {"", -1, false, false, false}};
    for (const Case& c : cases) {
        SCOPED_TRACE(fmt::format("{} {}", c.door, c.deepest));
        TranscendSave record = Record(9, {}, true, 300);
        record.activeDoor = c.door, record.cycleBest = c.deepest, record.doorGaveUp = c.gaveUp;
        System::Import(record);
        EXPECT_EQ(VoidDoors::GoalReached, c.reached);
        EXPECT_EQ(VoidDoors::AnnouncePending, c.toBeTold);
        // GiveUp acts as well as answers, so it comes after the flags are read. It must refuse a
        // door already reached, or the Commit below would no longer clear it.
        EXPECT_EQ(VoidDoors::GiveUp(), *c.door && !c.gaveUp && !c.reached);
        EXPECT_EQ(System::Commit(&levels).doorCleared, c.reached ? c.door : "");
    }
}

// A branch stays hidden until the count or the branch before it is there, and is locked while a
// door is still in its way. Doors appear among the branches too; they may look open but are
// cleared, not bought, hence the extra condition on the purchase.
TEST_F(TranscendTest, StarsBuyBranches) {
    struct Case { const char* id; int count; std::vector<std::string> cleared, owned; System::Vis vis; } cases[] = {
        {"rift", 0, {}, {}, System::Vis::Hidden}, {"rift", 1, {}, {}, System::Vis::Open}, {"hand2", 1, {}, {}, System::Vis::Hidden}, {"hand2", 1, {}, {"hand"}, System::Vis::Open},
        {"rack", 1, {}, {}, System::Vis::Hidden}, {"rack", 2, {}, {}, System::Vis::Locked}, {"rack", 2, {"c1"}, {}, System::Vis::Open}, {"c1", 2, {}, {}, System::Vis::Open},
        {"c1", 2, {"c1"}, {}, System::Vis::Owned}, {"rack", 2, {"c1"}, {"rack"}, System::Vis::Owned}};
    for (const Case& c : cases) {
        TranscendSave record = Record(c.count, c.cleared);
        record.owned = c.owned, record.stars = 1;
        System::Import(record);
        const System::BranchDef& branch = *System::BranchById(c.id);
        EXPECT_EQ(VoidPerks::BranchVis(branch), c.vis) << c.id;
        EXPECT_EQ(VoidPerks::TryBuy(branch), c.vis == System::Vis::Open && branch.door.empty()) << c.id;
        // The single star is spent or the branch was not for sale, so a second attempt has to fail
        // in each case.
        EXPECT_FALSE(VoidPerks::TryBuy(branch));
    }
    System::Import(Record(1));
    System::State.stars = 1;
    // Version grows with a purchase, so whoever keeps derived values can tell that they are out of
    // date.
    const int version = VoidPerks::Version;
    EXPECT_TRUE(VoidPerks::TryBuy(*System::BranchById("hand")));
    EXPECT_EQ(VoidPerks::CursorFactor, 1.5f);
    EXPECT_TRUE(VoidPerks::CircleFromStart && VoidPerks::Version > version);
}

TEST_F(TranscendTest, DustBuysStrength) {
    // Power costs 5 to the power of its level up to level 7: 125 at level 3 and 78125 at level 7.
    // After that each level adds another 78125, so level 9 costs three times that.
    struct Case { const char* id; int level; double cost; } cases[] = {
        {"power", 0, 1}, {"power", 3, 125}, {"power", 7, 78125}, {"power", 8, 156250}, {"power", 9, 234375}, {"honey", 2, 750}, {"cap", 3, 80000}, {"critMult", 1, 110000}, {"finalMult", 0, 3900}};
    // Sets up the board by importing a record, so derived values are computed the way a load does
    // it. Dust starts at its default and has to be set afterwards.
    const auto own = [](IdLevels shop, int count = 2) {
        TranscendSave record = Record(count);
        record.shop = std::move(shop);
        System::Import(record);
    };
    for (const Case& c : cases) {
        own({{c.id, c.level}});
        EXPECT_EQ(VoidPerks::Cost(*VoidPerks::ItemById(c.id)), c.cost) << c.id << c.level;
    }
    own({{"power", 3}});
    EXPECT_EQ(VoidPerks::GoldLayer, 80);
    own({{"star_s3", 1}, {"star_d1", 7}, {"weight", 1}}, 10);
    EXPECT_EQ(VoidPerks::StarMultiplier, 6);
    EXPECT_EQ(VoidPerks::StarMultiplierThrough(VoidPerks::ItemById("star_s4")), 2);
    EXPECT_DOUBLE_EQ(VoidPerks::DamageLayer, 4 * 6 * 10);
    // Behind the limit of gold and damage more of it would do nothing.
    const VoidPerks::Item& power = *VoidPerks::ItemById("power");
    // The dust would pay for either level, at roughly 78 billion for the higher one. The refusal
    // at 1000000 therefore comes from the limit of 1e200 and not from the price.
    for (const auto& [level, sold] : {std::pair{600, true}, {1000000, false}}) {
        own({{"power", level}});
        System::State.dust = 1e12;
        EXPECT_EQ(VoidPerks::TryBuy(power), sold) << level;
        EXPECT_EQ(VoidPerks::Maxed(power), !sold) << level;
    }
    EXPECT_EQ(VoidPerks::GoldLayer, 1e200);
    EXPECT_EQ(VoidPerks::Power(), 1e200);

    // What the board adds reaches the skill tree; minions only where it has some.
    own({{"critMult", 9}, {"minions", 1}, {"finalMult", 2}});
    EXPECT_EQ(run.tree->CritMultiplier(), 8);
    // The board's extra minion does not count here, because this tree gives none to add to.
    EXPECT_EQ(run.tree->MinionMaxCount(), 0);
    EXPECT_EQ(run.tree->FinalMultiplier(), 4);

    own({}, 1);
    // A hair below the price of 3: rounding in long sums must not keep a player from buying. The
    // rest is then exactly 0 and not slightly negative.
    System::State.dust = 3 - 1e-10;
    const VoidPerks::Item& crit = *VoidPerks::ItemById("critMult");
    EXPECT_FALSE(VoidPerks::TryBuy(*VoidPerks::ItemById("honey")));
    EXPECT_TRUE(VoidPerks::AnyAffordable() && VoidPerks::TryBuy(crit));
    EXPECT_EQ(System::Dust(), 0);
    EXPECT_FALSE(VoidPerks::TryBuy(crit) || VoidPerks::StarGuideCandidate());
    EXPECT_EQ(VoidPerks::TicketMultiplier(), 2);
}

// The first record holds things no longer sold. "keep" and "jam1" leave the owned branches and
// bring back two stars, and the levels of "start" turn into 140 dust. An unknown shop id is kept
// as it is.
TEST_F(TranscendTest, AnyRecordIsRepaired) {
    TranscendSave old = Record(3, {"c1"});
    old.owned = {"rift", "keep", "jam1"}, old.stars = 2, old.dust = 10;
    old.shop = {{"start", 3}, {"power", 1}, {"gone", 4}};
    System::Import(old);
    EXPECT_EQ(System::State.owned, std::vector<std::string>{"rift"});
    EXPECT_EQ(System::Stars(), 4);
    EXPECT_EQ(System::Dust(), 150);
    EXPECT_EQ(System::State.shop, (IdLevels{{"power", 1}, {"gone", 4}}));

    // The second record holds values no game could produce. Import has to bring each into range
    // before anything is computed, since one NaN or overflow would spread into every layer built
    // on it.
    TranscendSave wild;
    wild.count = wild.stars = -5, wild.dust = std::nan(""), wild.cycleSeconds = -1e300;
    wild.cycleBest = wild.bestDepth = wild.lastDepth = 2147483647;
    wild.shop = {{"power", -9}, {"upcap", 2147483647}, {"start", 2147483647}};
    wild.activeDoor = "c9", wild.gate = true, wild.inVoid = true;
    System::Import(wild);
    EXPECT_EQ(System::Count() + System::Stars(), 0);
    // The dust itself was not a number and counts for nothing; what is there comes from the levels
    // of "start", and stays finite even for the largest int.
    EXPECT_TRUE(std::isfinite(System::Dust()) && System::Dust() > 0);
    EXPECT_EQ(VoidPerks::GoldLayer, 40);  // eight depth nodes
    EXPECT_EQ(VoidPerks::UpgradeCapBonus(), 54);
    // An unknown door is treated as none, while the note that the player was in the void is kept
    // for resuming.
    EXPECT_FALSE(VoidDoors::InAny());
    EXPECT_TRUE(System::ResumeVoidPending);
    EXPECT_TRUE(std::isfinite(System::DustForCycle(&levels)));
}

} // namespace
} // namespace Marrowvane
