#include "hud/LevelHpBarController.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "tests/ui/hud/GameScreen.h"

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

} // namespace
} // namespace Marrowvane
