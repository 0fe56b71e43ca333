#include "hud/DepthDrawer.h"
#include "run/LevelTable.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

class Depths : public GameScreen {
protected:
    static DepthDrawer& Drawer() { return *DepthDrawer::Instance; }
    static void Kill() { LevelController::Instance->TakeDamage(LevelController::Instance->MaxHp() * 2); }
};
INSTANTIATE_TEST_SUITE_P(, Depths, testing::Values(DeviceForm::Desktop));

TEST_P(Depths, AFirstKillOpensTheDrawerAndTheForkBreaksThrough) {
    EXPECT_EQ(Drawer().Shown(), 0);
    Kill();
    Play(0.3);
    EXPECT_NEAR(Drawer().Shown(), 1, 0.1);
    EXPECT_EQ(Drawer().Fork(), 0);
    Play(0.4);
    EXPECT_EQ(Drawer().Fork(), 1);
    Play(0.6);
    EXPECT_EQ(Drawer().Shown(), 0);
}

// However fast fruit falls, the drawer keeps up.
TEST_P(Depths, AStormOfKillsIsPassedInOneSweep) {
    for (int i = 0; i < 40; ++i) Kill(), Play(0.05);
    Play(5);
    EXPECT_EQ(Drawer().Fork(), float(LevelController::Instance->LevelIndex()));
    EXPECT_EQ(Drawer().Shown(), 0);
    EXPECT_GT(Drawer().Revealed(), 2);
}

// Also when the last one falls while the drawer sweeps past those before it.
TEST_P(Depths, TheForkEndsWhereTheGameIs) {
    for (int i = 0; i < 8; ++i) Kill(), Play(0.05);
    Play(5);
    LevelController::Instance->SetLevel(0);
    Play(2);
    for (const double pause : {0.3, 0.4, 1.8, 3.0}) Kill(), Play(pause);
    EXPECT_EQ(Drawer().Fork(), float(LevelController::Instance->LevelIndex()));
}

TEST_P(Depths, OnTheWayHomeTheForkOnlyClimbs) {
    Drawer().BeginRewind(30);
    Drawer().RewindTo(20, 0.3f);
    Play(0.5);
    EXPECT_EQ(Drawer().Fork(), 20);
    Drawer().RewindTo(25, 0.1f);
    Play(3);
    EXPECT_EQ(Drawer().Fork(), 20);
    bool gone = false;
    Drawer().FadeAway(0.2f, [&] { gone = true; });
    Play(0.5);
    EXPECT_TRUE(gone);
}

TEST(DepthRows, AlwaysFitTheDrawer) {
    DepthTable table;
    table.Build(LevelTable::Shared());
    ASSERT_EQ(table.groups.size(), 16u);
    for (int focus = 0; focus < 16; ++focus) {
        const DepthRows rows = DepthRows::Of(table, focus);
        EXPECT_TRUE(std::ranges::is_sorted(rows.levels));
        EXPECT_LE(rows.levels.back(), 118.01f);
        EXPECT_TRUE(rows.Wide(table, focus));
    }
}

} // namespace
} // namespace Marrowvane
