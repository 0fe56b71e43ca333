#include "bonus/CrepeDimension.h"
#include "boons/LegendBoonFx.h"
#include "boons/legend/LightningBolt.h"
#include "cutlery/CutlerySpawner.h"
#include "garden/GardenView.h"
#include "kit/Mulberry.h"
#include "persistence/SaveData.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "settings/SettingsOverlay.h"
#include "tests/boons/BoonScreen.h"

#include <set>

namespace Marrowvane {
namespace {

class Legend : public BoonScreen {
protected:
    // A legendary card that does this is picked.
    void Pick(std::string_view effect) {
        Deal(0, fmt::format(R"({{"id": "legend", "rarity": "legendary", "effect": "{}", "value": 4, "value2": 2, "period": 5}})", effect));
        SaveData save;
        save.boonOffer = {"legend"};
        Boons().Import(save);
        Play(1);
        ASSERT_TRUE(Row().TryPick(0, false));
    }
};
INSTANTIATE_TEST_SUITE_P(, Legend, testing::Values(DeviceForm::Phone));

TEST_P(Legend, EachSceneEndsInTime) {
    struct Case { const char* effect; double length; } cases[] = {
        {"Frenzy", 1.45}, {"TopTierMult", 1.85}, {"TicketBundle", 2.3}, {"LegionCall", 2.4}, {"LightningStorm", 1.3}, {"GoldMult", 0}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.effect);
        Pick(c.effect);
        EXPECT_EQ(LegendBoonFx::Playing(), c.length > 0);
        if (c.length == 0) continue;
        Play(c.length - 0.1);
        EXPECT_TRUE(LegendBoonFx::Playing());
        Play(0.2);
        EXPECT_FALSE(LegendBoonFx::Playing());
    }
}

TEST_P(Legend, AWindowStopsItAndAResetEndsIt) {
    Pick("Frenzy");
    SettingsOverlay::Instance->Open();
    Play(3);
    EXPECT_TRUE(LegendBoonFx::Playing());
    SettingsOverlay::Instance->Close();
    Play(1);
    EXPECT_TRUE(LegendBoonFx::Playing());
    AscensionSystem::OnRunReset();
    EXPECT_FALSE(LegendBoonFx::Playing());
}

// 4 of a kind come as 2, 1 and 1.
TEST_P(Legend, CutleryComesInThreeWaves) {
    const CutlerySpawner& spawner = *CutlerySpawner::Instance;
    const CutleryDef* fork = spawner.Table()->Get(0);
    Pick("LegionCall");
    std::vector<int> counts{spawner.BonusCount(fork)};
    for (int i = 0; i < 120; ++i) {
        Play(0.02);
        if (spawner.BonusCount(fork) != counts.back()) counts.push_back(spawner.BonusCount(fork));
    }
    EXPECT_EQ(counts, (std::vector{0, 2, 3, 4}));

    Pick("LegionCall");
    Play(0.8);
    AscensionSystem::OnRunReset();
    Play(2.5);
    EXPECT_EQ(spawner.BonusCount(fork), 4 + 2) << "the rest belonged to the old run";
}

TEST_P(Legend, TheKeyOpensThePortal) {
    SkillTreeSystem::Instance->LoadLevels({{"crepe", 1}});
    Pick("CrepeNow");
    EXPECT_TRUE(LegendBoonFx::Playing());
    Play(1);
    EXPECT_FALSE(CrepeDimension::PortalOut());
    Play(0.3);
    EXPECT_TRUE(CrepeDimension::PortalOut());
}

TEST(LightningBolt, FlickersAndGlowsOut) {
    using enum LightningBolt::Phase;
    struct Case { float age; bool big, calm; LightningBolt::Phase phase; } cases[] = {
        {-1, false, false, None}, {0.02f, false, false, Lead}, {0.05f, false, false, Bright}, {0.08f, false, false, Dim}, {0.1f, false, false, Bright},
        {0.2f, false, false, Glow}, {0.35f, false, false, None}, {0.35f, true, false, Glow}, {0.46f, true, false, None}, {0.05f, false, true, Soft}, {0.1f, false, true, Soft}};
    for (const Case& c : cases) EXPECT_EQ(LightningBolt::At(c.age, c.big, c.calm).phase, c.phase) << c.age;

    Mulberry chance(3);
    const LightningBolt bolt({100, 300}, 0, true, [&] { return chance.Next(); });
    std::set<std::pair<int, int>> core;
    for (const auto& cell : bolt.Core()) EXPECT_TRUE(core.emplace(cell.x, cell.y).second);
    for (const auto& cell : bolt.Halo()) EXPECT_TRUE(core.emplace(cell.x, cell.y).second);
    EXPECT_TRUE(core.contains({100, 300}));
}

} // namespace
} // namespace Marrowvane
