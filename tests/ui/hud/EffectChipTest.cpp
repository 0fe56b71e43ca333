#include "bonus/HotTime.h"
#include "effects/ScreenFx.h"
#include "hud/EffectChip.h"
#include "hud/GardenEffectChip.h"
#include "hud/LevelHpBarController.h"
#include "run/PlayfieldBounds.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

using EffectChipTest = GameScreen;
INSTANTIATE_TEST_SUITE_P(, EffectChipTest, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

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

// One sweep can pick several special fruits, and their patches can lie anywhere.
TEST_P(EffectChipTest, NoneCoversAnother) {
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    for (const Vec2 at : {field.Centre(), Vec2{field.Centre().x, field.Top()}, field.Min(), Vec2{field.Right(), field.Top()}}) {
        GardenEffectChip::ClearAll();
        HotTime::Instance->TriggerNow();
        Play(0.7);
        GardenEffectChip::ShowFizz(2);
        GardenEffectChip::ShowRift(5);
        for (const auto kind : {GardenZoneKind::Sugar, GardenZoneKind::Frost, GardenZoneKind::Sugar}) GardenEffectChip::ShowZone(kind, at);
        Play(0.4);
        std::vector<Rect> places;
        const Node& canvas = LevelHpBarController::Instance->GetNode().GetCanvas()->Root()->GetNode();
        for (const CanvasGroup* chip : canvas.AllInChildren<CanvasGroup>()) {
            if (!chip->GetNode().Find("InnerTop")) continue;
            for (const Rect& other : places) EXPECT_FALSE(other.Overlaps(chip->GetNode().WorldRect()));
            places.push_back(chip->GetNode().WorldRect());
        }
        EXPECT_EQ(places.size(), 6u);
    }
}

} // namespace
} // namespace Marrowvane
