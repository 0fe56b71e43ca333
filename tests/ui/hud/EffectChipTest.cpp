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

// One patch a moment after the other: the older chip comes and goes beside the younger one.
TEST_P(EffectChipTest, KeepsThePlaceWhereItIsRead) {
    const Vec2 at = PlayfieldBounds::PlayfieldRect.Centre();
    const Node& canvas = LevelHpBarController::Instance->GetNode().GetCanvas()->Root()->GetNode();
    for (int i = 0; i < 3; ++i) {
        GardenEffectChip::ShowZone(GardenZoneKind::Sugar, at + Vec2{0.1f, -0.1f} * float(i));
        Play(0.2);
    }
    std::map<std::string, std::pair<Vec2, Vec2>> edges;
    for (int frame = 0; frame < 120; ++frame, Play(1 / 60.0))
        for (const CanvasGroup* chip : canvas.AllInChildren<CanvasGroup>()) {
            if (!chip->GetNode().name.starts_with("ZoneChip") || !chip->GetNode().Active()) continue;
            const Vec2 place = chip->GetNode().AnchoredPosition();
            auto& [low, high] = edges.try_emplace(chip->GetNode().name, place, place).first->second;
            low = {std::min(low.x, place.x), std::min(low.y, place.y)};
            high = {std::max(high.x, place.x), std::max(high.y, place.y)};
        }
    EXPECT_EQ(edges.size(), 3u);
    for (const auto& [name, edge] : edges) EXPECT_LT(Distance(edge.first, edge.second), EffectChip::Height / 2) << name;
}

} // namespace
} // namespace Marrowvane
