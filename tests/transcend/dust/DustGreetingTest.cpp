// The plate beside the shop that counts the void's dust.

#include "progression/TranscendSystem.h"
#include "transcend/dust/DustGreeting.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

class Dust : public GameScreen {
protected:
    void TearDown() override {
        TranscendSystem::ResetStatics();
        GameScreen::TearDown();
    }
    // One more fruit falls, and so much dust is there then.
    static void KillWith(double dust) {
        TranscendSystem::State.dust = dust;
        LevelController::Instance->TakeDamage(LevelController::Instance->MaxHp());
        Frame::Step(1 / 60.0);
    }
    // What the plate says; nothing while there is none.
    static std::string Plate() {
        const auto* figure = DustGreeting::Instance->GetNode().InChildren<Label>();
        return figure ? figure->GetText() : "";
    }
};

INSTANTIATE_TEST_SUITE_P(, Dust, testing::Values(DeviceForm::Phone));

TEST_P(Dust, WholeGrainsAreGreetedAfterTheFirstTranscend) {
    KillWith(5);
    EXPECT_EQ(Plate(), "") << "nobody knows of dust yet";
    TranscendSystem::State.count = 1;
    KillWith(5.9);
    EXPECT_EQ(Plate(), "");
    KillWith(8.1);
    EXPECT_EQ(Plate(), "5");
    Play(1.6);
    EXPECT_EQ(Plate(), "8");
    Play(2);
    EXPECT_EQ(Plate(), "") << "it has left";
}

TEST_P(Dust, AnotherGreetingCallsThePlateBack) {
    TranscendSystem::State.count = 1;
    KillWith(3);
    Play(2.1);
    ASSERT_EQ(Plate(), "3") << "it is leaving";
    KillWith(1003);
    Play(0.5);
    EXPECT_EQ(Plate(), "3");
    Play(1.5);
    EXPECT_EQ(Plate(), "1K");
}

} // namespace
} // namespace Marrowvane
