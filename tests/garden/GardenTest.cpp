// The garden without a screen: seeds, growth, what ripens and what it pays.

#include "tests/cutlery/Field.h"

#include "engine/canvas/Canvas.h"
#include "garden/Garden.h"
#include "garden/GardenFieldFx.h"
#include "landing/LandingSpecials.h"
#include "persistence/SaveData.h"
#include "progression/RelicSystem.h"

namespace Marrowvane {
namespace {

// Plays the garden inside a test run and checks how seeds are planted, grow, ripen and pay. The
// fixture hangs its own skill tree on the run and puts the relics and the garden on one node. A
// test usually sets skill levels with Learn and plants with Load, lets time pass with Play, and
// then reads the garden, the relics, the purse or the field. Harvests act beyond the garden, on
// gold, jam, tickets and landing zones, so these systems share state within a test. Time moves on
// when Play is called, and what is checked before that happened at once.
class GardenTest : public Field {
protected:
    // Whether an effect is open is a question of level; what it is worth, of value.
    static constexpr const char* Nodes = R"({"nodes": [
        {"id": "garden", "cost": [0], "effect": "GardenUnlock", "value": 1},
        {"id": "sugar", "max": 9, "cost": [0], "effect": "SpecialChance", "target": "sugarfruit", "value": 1},
        {"id": "frost", "max": 9, "cost": [0], "effect": "SpecialChance", "target": "frostfruit", "value": 1},
        {"id": "bumper", "max": 9, "cost": [0], "effect": "SpecialChance", "target": "bumperfruit", "value": 1},
        {"id": "pots", "max": 4, "cost": [0], "effect": "GardenPotCount", "value": 1},
        {"id": "jam", "max": 9, "cost": [0], "effect": "GardenJamBonus", "value": 15},
        {"id": "auto", "cost": [0], "effect": "GardenAutoHarvest", "value": 1}]})";

    // The base comes first because it provides the run. The tree gets its definition before
    // Created is called, and the garden is unlocked last, when everything it asks is in place.
    void SetUp() override {
        Field::SetUp();
        ASSERT_TRUE(skills.Read(Nodes));
        run.tree->tree = &skills;
        run.tree->Created();
        node = Node::Create("Garden");
        relics = node->Add<RelicSystem>();
        garden = node->Add<Garden>();
        Learn({{"garden", 1}});
    }
    void TearDown() override {
        Random::Script({});
        // The garden goes before the base takes down the run it works with.
        DestroyNow(node);
        Field::TearDown();
    }
    // Replaces all levels rather than adding to them, so a list without "garden" locks the garden
    // again.
    void Learn(IdLevels levels) { run.tree->LoadLevels(std::move(levels)); }
    // Everything that happens once in a life has happened.
    void Seasoned() {
        // With both tips marked, no golden plant and ticket are sown at the start, and the first
        // harvest keeps its own kind. Tests that count plants or gold need this.
        for (const char* tip : {"firstGolden", "firstTicket"}) relics->MarkTip(tip);
    }
    // Goes through Import like a real save, so plants are checked on the way in and everything
    // else arrives at its default.
    void Load(const std::vector<GardenPlantSave>& plants) {
        SaveData save;
        save.gardenPlants = plants;
        garden->Import(save);
    }
    static GardenPlantSave Grown(int slot, FruitKind kind, float progress = 1, float x = 0.5f) { return {slot, int(kind), progress, "grape", x, 0.5f}; }

    SkillTreeDef skills;
    Node* node = nullptr;
    RelicSystem* relics = nullptr;
    Garden* garden = nullptr;
};

TEST_F(GardenTest, ANewGardenShowsAGoldenPlantAndATicket) {
    EXPECT_EQ(garden->AliveCount(), 0);
    Play(FrameSeconds);
    ASSERT_EQ(garden->AliveCount(), 2);
    const Plant &a = garden->GetPlant(0), &b = garden->GetPlant(1);
    // The test leaves open which slot gets which plant and tells them apart by progress.
    const Plant &higher = a.progress > b.progress ? a : b, &lower = a.progress > b.progress ? b : a;
    EXPECT_EQ(higher.kind, FruitKind::Golden);
    EXPECT_EQ(lower.kind, FruitKind::Ticket);
    EXPECT_GT(higher.progress - lower.progress, 0.05f);
    EXPECT_GT(lower.progress, 0.3f);

    // The ticket picks itself.
    Play(24);
    EXPECT_EQ(relics->Tickets(), 1);
    EXPECT_TRUE(higher.Ripe());

    // A reset empties the bed at once; two plants stand there again after the next frame.
    AscensionSystem::OnRunReset();
    EXPECT_EQ(garden->AliveCount(), 0);
    Play(FrameSeconds);
    EXPECT_EQ(garden->AliveCount(), 2);
}

TEST_F(GardenTest, LandingsAndTimeSetSeedsFree) {
    Play(FrameSeconds);
    std::vector<std::pair<SeedSource, double>> seeds;
    garden->OnPlanted.Add(garden, [&](int, SeedSource source) { seeds.push_back({source, Time::Now()}); });
    Play(30);  // nobody plays
    EXPECT_GE(seeds.size(), 3u);
    EXPECT_LE(seeds.size(), 6u);
    for (const auto& [source, at] : seeds) EXPECT_EQ(source, SeedSource::Natural);

    seeds.clear();
    // While landings are reported, no natural seed may slip in. The gauge stays at 3 or less
    // however many landings come, and the cooldown spaces the seeds.
    for (int frame = 0; frame < 600; ++frame) {
        garden->ReportLanding({}, 8);
        EXPECT_LE(garden->SeedGauge(), 3);
        Play(FrameSeconds);
    }
    ASSERT_GE(seeds.size(), 5u);
    for (std::size_t i = 0; i < seeds.size(); ++i) {
        EXPECT_EQ(seeds[i].first, SeedSource::Landing);
        if (i > 0) { EXPECT_GE(seeds[i].second - seeds[i - 1].second, double(garden->SeedCooldown()) - 1e-6); }
    }

    seeds.clear();
    // No time passes between the two kills, yet three seeds come: the wait between landing seeds
    // does not hold these back.
    run.level->TakeDamage(100);
    run.level->TakeDamage(400);  // a boss
    ASSERT_EQ(seeds.size(), 3u);
    EXPECT_EQ(seeds[0].first, SeedSource::Kill);
    EXPECT_EQ(seeds[2].first, SeedSource::BossKill);
    const int tickets = relics->Tickets();
    run.level->SetLevel(1);
    run.level->TakeDamage(400);
    EXPECT_EQ(relics->Tickets(), tickets) << "a boss gives its ticket once";

    Learn({});
    EXPECT_FALSE(garden->TryAddSeed(SeedSource::Kill, {}));
}

TEST_F(GardenTest, WhatFindsNoSlotFertilizesOrWaits) {
    Seasoned();
    EXPECT_LT(garden->Capacity(), Garden::MaxPlants);
    Learn({{"garden", 1}, {"pots", 4}});
    std::vector<GardenPlantSave> full;
    for (int slot = 0; slot < Garden::MaxPlants; ++slot) full.push_back(Grown(slot, FruitKind::Normal));
    // A seed without a slot adds 0.25 to a growing plant, the least grown first: slot 9 goes from
    // 0.5 to 0.75. Three more take slot 7 to 0.85, slot 9 to 1 and slot 7 to its end, so all are
    // ripe and further seeds go into the reserve.
    full[7].progress = 0.6f, full[9].progress = 0.5f;
    Load(full);
    EXPECT_TRUE(garden->TryAddSeed(SeedSource::Kill, {}));
    EXPECT_FLOAT_EQ(garden->GetPlant(9).progress, 0.75f);
    for (int seed = 0; seed < 3; ++seed) garden->TryAddSeed(SeedSource::Kill, {});
    EXPECT_EQ(garden->RipeCount(), Garden::MaxPlants);

    for (int seed = 0; seed < Garden::MaxPlants; ++seed) EXPECT_TRUE(garden->TryAddSeed(SeedSource::Kill, {}));
    EXPECT_EQ(garden->SeedReserve(), Garden::MaxPlants);
    EXPECT_FALSE(garden->TryAddSeed(SeedSource::Kill, {}));

    // Slots are used again in the order in which they became free.
    ASSERT_TRUE(garden->TryHarvest(7));
    ASSERT_TRUE(garden->TryHarvest(3));
    Play(FrameSeconds);
    EXPECT_TRUE(garden->GetPlant(7).alive);
    EXPECT_FALSE(garden->GetPlant(3).alive);
    Play(0.1);
    EXPECT_TRUE(garden->GetPlant(3).alive);
    EXPECT_EQ(garden->SeedReserve(), Garden::MaxPlants - 2);
}

TEST_F(GardenTest, AHarvestPaysWithTheIncomeAndNeverTooLittle) {
    Seasoned();
    Learn({{"garden", 1}, {"jam", 1}});
    const auto pick = [&](FruitKind kind) {
        Load({Grown(0, kind)});
        const double before = run.economy->Gold();
        EXPECT_TRUE(garden->TryHarvest(0));
        EXPECT_FALSE(garden->TryHarvest(0));
        return run.economy->Gold() - before;
    };
    EXPECT_EQ(pick(FruitKind::Normal), 25);
    EXPECT_EQ(pick(FruitKind::Golden), 150);
    EXPECT_EQ(run.ascension->Jam(), 1);  // 15 % of 10, and a half is owed
    pick(FruitKind::Golden);
    // The second golden fruit is worth 1.5 as well, and the owed half makes it 2, so 1 + 2 = 3.
    // The half must outlast the Import that pick does in between.
    EXPECT_EQ(run.ascension->Jam(), 3);

    // A sample is gold and the seconds it took: 1e7 over 1e4 is 1000 a second, and the next one
    // 100000. The harvest is then 0.0006 × 48 × 100000 = 2880, far above the least pay of 25.
    // After a restart the best rate is still known and gives 0.01 × 100000 = 1000.
    garden->income.Sample(1e7, 1e4);
    garden->income.Sample(1e5 * 1e4, 1e4);
    EXPECT_NEAR(garden->HarvestGoldNow(), 0.0006 * 48 * 1e5, 1);
    garden->income.Restart();
    EXPECT_NEAR(garden->HarvestGoldNow(), 0.01 * 1e5, 1);  // of the best ever
}

TEST_F(GardenTest, TheFirstFruitOfAllIsGolden) {
    relics->MarkTip("firstTicket");
    // The normal fruit is paid as golden, and the golden plant still growing turns normal in
    // exchange, so the gift does not add a second golden one.
    Load({Grown(0, FruitKind::Normal), Grown(1, FruitKind::Golden, 0.5f)});
    bool golden = false;
    garden->OnHarvestPaid.Add(garden, [&](const Garden::Harvest& harvest) { golden = harvest.golden && harvest.byHand; });
    EXPECT_TRUE(garden->TryHarvest(0));
    EXPECT_TRUE(golden);
    EXPECT_EQ(garden->GetPlant(1).kind, FruitKind::Normal);
}

TEST_F(GardenTest, SpecialFruitComesOneAtATimeAndInTurns) {
    Seasoned();
    Learn({{"garden", 1}, {"sugar", 1}});  // just opened: it is next
    Play(FrameSeconds);
    std::string kinds;
    // Seeds come fast enough that no ticket is due, and stand ripe at once.
    for (int seed = 0; seed < 3000 && kinds.size() < 6; ++seed) {
        if (seed == 1) Learn({{"garden", 1}, {"sugar", 1}, {"frost", 1}});
        garden->TryAddSeed(SeedSource::Kill, {});
        int special = 0;
        // The count does not ask whether a plant is alive, so it also relies on harvested slots
        // not keeping a special kind.
        for (int slot = 0; slot < Garden::MaxPlants; ++slot) special += IsSpecial(garden->GetPlant(slot).kind);
        EXPECT_LE(special, 1);
        garden->DebugRipenAll();
        for (int slot = 0; slot < Garden::MaxPlants; ++slot) {
            if (IsSpecial(garden->GetPlant(slot).kind)) kinds += garden->GetPlant(slot).kind == FruitKind::Sugar ? 's' : 'f';
            garden->TryHarvest(slot);
        }
        Play(2);
    }
    ASSERT_EQ(kinds.size(), 6u);
    EXPECT_EQ(kinds.substr(0, 2), "sf");
    EXPECT_EQ(kinds.find("sss"), std::string::npos);
    EXPECT_EQ(kinds.find("fff"), std::string::npos);
}

TEST_F(GardenTest, SpecialFruitWorksOnTheField) {
    Seasoned();
    auto* field = node->Add<LandingSpecials>();
    Load({Grown(0, FruitKind::Sugar), Grown(1, FruitKind::Fizzy)});
    EXPECT_TRUE(garden->TryHarvest(0));
    Vec2 centre;
    EXPECT_TRUE(field->zones.TryFresh(1, centre));
    EXPECT_TRUE(garden->TryHarvest(1));
    EXPECT_TRUE(field->fizz.Surging());
}

TEST_F(GardenTest, SpecialFruitFliesToTheFieldWhereItCan) {
    Seasoned();
    auto* field = node->Add<LandingSpecials>();
    auto* effects = node->Add<GardenFieldFx>();
    Vec2 centre;
    effects->LaunchZoneFruit(GardenZoneKind::Frost, {-6, 0});  // there is no canvas yet
    EXPECT_TRUE(field->zones.TryFresh(1, centre));
    field->ClearNow();

    // With a canvas the fruit has to fly first, and its zone opens between 0.4 and 0.5 seconds
    // after the harvest.
    Canvas* canvas = Canvas::Make("Hud", 0);
    Load({Grown(0, FruitKind::Sugar)});
    EXPECT_TRUE(garden->TryHarvest(0));
    Play(0.4);
    EXPECT_FALSE(field->zones.TryFresh(1, centre));
    Play(0.1);
    EXPECT_TRUE(field->zones.TryFresh(1, centre));
    field->ClearNow();

    // Four fruits take to the air and the fifth works at once. ClearNow ends that surge, and the
    // run reset must also drop the four in flight, or they would land within the next half second.
    for (int fruit = 0; fruit < 5; ++fruit) effects->LaunchFizz({-6, 0});
    EXPECT_TRUE(field->fizz.Surging());  // no more than four fly at once
    field->ClearNow();
    AscensionSystem::OnRunReset();
    Play(0.5);
    EXPECT_FALSE(field->fizz.Surging());
    // The canvas is not under the garden's node, so TearDown would leave it, and fruit in later
    // tests might fly instead of working at once.
    DestroyNow(&canvas->GetNode());
}

TEST_F(GardenTest, ABumperRipensTheBedFromNearToFar) {
    Seasoned();
    // The bumper stands at 0.5, so the distances are 0.4 for slot 1, 0.05 for slot 2 and 0.3 for
    // slot 3. The wave reaches them in the order 2, 3, 1.
    Load({Grown(0, FruitKind::Bumper), Grown(1, FruitKind::Normal, 0.1f, 0.9f), Grown(2, FruitKind::Normal, 0.1f, 0.55f), Grown(3, FruitKind::Normal, 0.1f, 0.2f)});
    std::vector<int> ripened;
    garden->OnRipened.Add(garden, [&](int slot) { ripened.push_back(slot); });
    EXPECT_TRUE(garden->TryHarvest(0));
    Play(0.1);
    EXPECT_EQ(ripened, std::vector{2});
    Play(0.2);
    EXPECT_EQ(ripened, (std::vector{2, 3, 1}));
}

TEST_F(GardenTest, TheHelpersPickOneFruitAfterAnother) {
    Seasoned();
    Learn({{"garden", 1}, {"auto", 1}});
    Load({Grown(4, FruitKind::Normal), Grown(5, FruitKind::Normal), Grown(6, FruitKind::Normal)});
    garden->autoHarvestEnabled = false;
    Play(0.5);
    EXPECT_EQ(garden->RipeCount(), 3);
    garden->autoHarvestEnabled = true;
    // The first fruit is picked in the next frame; after that each has to wait its turn.
    Play(FrameSeconds);
    EXPECT_EQ(garden->RipeCount(), 2);
    Play(0.1);
    EXPECT_EQ(garden->RipeCount(), 2);
    Play(0.2);
    EXPECT_EQ(garden->RipeCount(), 0);
}

TEST_F(GardenTest, ItsPartOfASaveIsRepairedAndComesBack) {
    Seasoned();
    Learn({{"garden", 1}, {"sugar", 1}, {"frost", 1}, {"pots", 4}});
    SaveData save;
    // Two of the five plants survive. The first entry for slot 5 wins over the second, and slot 8
    // is mended: its progress, not a number, becomes 0 and its place of 99 is brought below 1.
    save.gardenPlants = {Grown(5, FruitKind::Frost, 0.5f), Grown(5, FruitKind::Normal), Grown(130, FruitKind::Normal),
                         {6, 7, 1, "", 0, 0}, {8, 0, std::nanf(""), "no such fruit", std::nanf(""), 99}};
    // The repeated 3 and the 9 drop out while the order of the rest is kept, which leaves 3 and 2.
    save.specialQueue = {3, 3, 9, 2};
    save.gardenSeedReserve = 500, save.gardenEncourageCount = 45, save.gardenBestGps = -5, save.gardenAutoHarvestOff = true;
    garden->Import(save);
    EXPECT_EQ(garden->AliveCount(), 2);
    EXPECT_EQ(garden->GetPlant(5).kind, FruitKind::Frost);
    EXPECT_EQ(garden->GetPlant(8).progress, 0);
    EXPECT_LT(garden->GetPlant(8).place.y, 1);
    EXPECT_FALSE(garden->autoHarvestEnabled);

    SaveData again;
    garden->Export(again);
    ASSERT_EQ(again.gardenPlants.size(), 2u);
    EXPECT_EQ(again.gardenPlants[0].progress, 0.5f);
    EXPECT_EQ(again.specialQueue, (std::vector{3, 2}));
    EXPECT_EQ(again.gardenSeedReserve, 120);
    EXPECT_EQ(again.gardenEncourageCount, 29);
    EXPECT_EQ(again.gardenBestGps, 0);

    // Between runs there are no plants to keep.
    AscensionSystem::OnRunReset();
    SaveData between;
    garden->Export(between);
    EXPECT_TRUE(between.gardenPlants.empty());
}

TEST_F(GardenTest, AVisitToTheTestRoomLeavesNoTrace) {
    Seasoned();
    Load({Grown(0, FruitKind::Bumper), Grown(1, FruitKind::Normal, 0.5f)});
    const Garden::Snapshot before = garden->Capture();
    garden->DebugForceNext(FruitKind::Honey);
    EXPECT_EQ(garden->GetPlant(1).kind, FruitKind::Honey);
    garden->DebugHarvestAll();
    // Harvesting the bumper gives the half-grown plant a time at which the wave reaches it.
    // Restore must clear that time too, or the plant would ripen from a harvest that was undone.
    EXPECT_TRUE(garden->GetPlant(1).waveAt);
    garden->Restore(before);
    EXPECT_EQ(garden->GetPlant(1).kind, FruitKind::Normal);
    EXPECT_FALSE(garden->GetPlant(1).waveAt);
    EXPECT_EQ(garden->AliveCount(), 2);
    EXPECT_TRUE(garden->IsRipe(0));
}

} // namespace
} // namespace Marrowvane
