#include "effects/ScreenFx.h"
#include "hud/EffectChip.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

using EffectChipTest = GameScreen;
INSTANTIATE_TEST_SUITE_P(, EffectChipTest, testing::Values(DeviceForm::Phone));

TEST_P(EffectChipTest, WaitsWhileABannerSpeaksInItsPlace) {
    Node& screen = ScreenFx::Instance->GetNode().InChildren<Canvas>()->GetNode();
    EffectChip chip;
    chip.Build(&screen, "Chip");
    chip.Prepare("×8", {});
    ScreenFx::Instance->ShowBanner("Title", "", BannerPriority::Unlock);
    chip.Root()->SetAnchor({0, 0});
    chip.Root()->SetAnchoredPosition(ScreenFx::Instance->Banner().Place().Centre());
    chip.Show();
    const auto alpha = [&] { return chip.Root()->Get<CanvasGroup>()->Alpha(); };
    const auto step = [&](int frames) { for (; frames > 0; --frames) Frame::Step(1 / 30.0), chip.Step(1 / 30.f); };
    step(2);
    EXPECT_EQ(alpha(), 0);
    while (ScreenFx::Instance->Banner().Shown()) step(1);
    step(30);
    EXPECT_EQ(alpha(), 1) << "it has its whole time afterwards";

    chip.Root()->SetAnchoredPosition({});
    ScreenFx::Instance->ShowBanner("Title", "", BannerPriority::Unlock);
    step(2);
    EXPECT_EQ(alpha(), 1) << "a banner elsewhere";
}

} // namespace
} // namespace Marrowvane
