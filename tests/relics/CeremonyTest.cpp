// A relic that is granted outside the draws is shown, and waits for its turn.

#include "garden/GardenView.h"
#include "progression/RelicSystem.h"
#include "relics/RelicCeremony.h"
#include "relics/RelicCollectionWindow.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

// Grants relics without a draw and follows the ceremony over played time by its speed, its icon
// and whether it is busy. The screen has to be open before the ceremony can be fetched. Relics
// granted together queue up, and the length of the queue sets the speed.
class RelicGranted : public GameScreen {
protected:
    void SetUp() override {
        Open(DeviceForm::Desktop);
        ceremony = RelicCeremony::Instance;
        ASSERT_TRUE(ceremony);
    }
    static void Grant(std::string_view id) { RelicSystem::Instance->Grant(id, -1); }
    static const Node& Layer() { return *RelicCeremony::Instance->GetNode().Find("RelicCeremonyLayer"); }
    static Vec2 Icon() { return Layer().Find("Icon")->AnchoredPosition(); }
    Ref<RelicCeremony> ceremony;
};

TEST_F(RelicGranted, ManyGoFaster) {
    for (const char* relic : {"foil_wrapper", "wooden_dice", "clover"}) Grant(relic);
    Play(0.05);
    EXPECT_FLOAT_EQ(ceremony->Speed(), 2.2f);
    // The show runs on its own clock: 2.1 seconds of it at speed 2.2 take about 0.95 seconds of
    // play. Then two relics are left and the speed falls to 1.6, and to 1 for the last.
    Play(2.1 / 2.2);
    EXPECT_FLOAT_EQ(ceremony->Speed(), 1.6f);
    Play(2.1 / 1.6);
    EXPECT_FLOAT_EQ(ceremony->Speed(), 1);
    EXPECT_TRUE(ceremony->Busy());
    Play(2.2);
    EXPECT_FALSE(ceremony->Busy());
}

TEST_F(RelicGranted, StandsStillBehindTheWindow) {
    Grant("foil_wrapper");
    Play(1.8);
    // The icon is under way by now, so a clock that ran on behind the window would show as a
    // different place.
    const Vec2 before = Icon();
    RelicCollectionWindow::Instance->Open(-1);
    Play(2);
    EXPECT_EQ(Icon(), before);
    EXPECT_EQ(Layer().Get<CanvasGroup>()->Alpha(), 0);
    RelicCollectionWindow::Instance->Close();
    Play(0.1);
    EXPECT_NE(Icon(), before);
    EXPECT_EQ(Layer().Get<CanvasGroup>()->Alpha(), 1);
}

TEST_F(RelicGranted, CanBeCutShort) {
    for (int i = 0; i < 40; ++i) Grant("foil_wrapper");
    Play(0.1);
    EXPECT_TRUE(ceremony->Busy());
    // Ends the relic on show and all that still wait, not just the first.
    ceremony->CompleteNow();
    EXPECT_FALSE(ceremony->Busy());
    for (const Node* piece : Layer().Children()) EXPECT_FALSE(piece->Get<Image>()->EnabledSelf()) << piece->name;
    EXPECT_EQ(RelicSystem::Instance->TotalOwned(), 40) << "nothing depends on it";
}

} // namespace
} // namespace Marrowvane
