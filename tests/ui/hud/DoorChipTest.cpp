#include "hud/HudTip.h"
#include "hud/LevelHpBarController.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "tests/ui/hud/GameScreen.h"
#include "tests/ui/hud/SweepingThumb.h"

namespace Marrowvane {
namespace {

using DoorChipTest = GameScreen;
INSTANTIATE_TEST_SUITE_P(, DoorChipTest, testing::Values(DeviceForm::Phone, DeviceForm::Desktop), [](const auto& form) { return form.param == DeviceForm::Phone ? "Phone" : "Desktop"; });

TEST_P(DoorChipTest, NamesTheChallengeThatIsPlayed) {
    const Node* bar = LevelHpBarController::Instance->BarRect();
    EXPECT_FALSE(bar->Find("DoorChip"));
    TranscendSystem::State.activeDoor = "c1";
    TranscendSystem::Changed();
    ASSERT_TRUE(bar->Find("DoorChip"));
    EXPECT_NE(bar->Find("DoorChip")->InChildren<Label>()->GetText().find("I. "), std::string::npos);
    EXPECT_TRUE(VoidDoors::GiveUp());
    EXPECT_FALSE(bar->Find("DoorChip")->Active());
}

// A finger that rests on it reads its rules, though the other thumb sweeps on. They stay for a while when it has gone.
TEST_P(DoorChipTest, ExplainsItselfBesideASweepingThumb) {
    if (GetParam() != DeviceForm::Phone) return;
    TranscendSystem::State.activeDoor = "c1";
    TranscendSystem::Changed();
    Play(0.1);
    const SweepingThumb thumb;
    Play(1);
    EXPECT_FALSE(HudTip::Speaks());
    Rest(LevelHpBarController::Instance->BarRect()->Find("DoorChip")->WorldRect().Centre(), 0.6);
    Play(1);
    EXPECT_TRUE(HudTip::Speaks());
    Play(30);
    EXPECT_FALSE(HudTip::Speaks());
}

} // namespace
} // namespace Marrowvane
