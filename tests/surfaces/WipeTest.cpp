/*
 * Checks how a surface wipes its top fruit away, from the numbers to the picture. WipeLaws gives
 * duration and front radius from its arguments alone; the Kills tests drive a grown surface
 * through kill, dimension and reset wipes and step frames, with which wipes, banked kills and
 * ripples move on. A kill that comes during a kill wipe is banked and caught up with, while a
 * dimension wipe is broken off by it.
 */
#include "tests/surfaces/FruitField.h"

#include "devtools/flashes/FlashMeter.h"
#include "platform/GameSettings.h"

namespace Marrowvane {
namespace {

TEST(Wipes, FollowTheLawOfTheirStyle) {
    using enum SurfaceStyle;
    struct Case { SurfaceStyle style; float seconds, at, radius; };  // of a field that is 10 wide
    // Raw's front has covered 7.5 of 10 after 0.225 of its 0.62 seconds. For Popit the time of 9
    // lies past the end, so the radius stays at the full 10.
    for (const Case& each : {Case{Tanghulu, 1.3f, 0.31f, 3}, Case{Raw, 0.62f, 0.225f, 7.5f}, Case{Gilded, 0.75f, 0.25f, 7.5f}, Case{Cosmic, 1.05f, 0.477f, 5},
                             Case{Jelly, 1, 0.375f, 5}, Case{Knit, 1, 0.275f, 5}, Case{Crepe, 0.45f, 0.16f, 7.5f}, Case{Popit, 0.85f, 9, 10}}) {
        SCOPED_TRACE(int(each.style));
        EXPECT_EQ(WipeLaws::WipeDurationOf(each.style), each.seconds);
        EXPECT_NEAR(WipeLaws::WipeFrontRadius(each.style, each.at, 10), each.radius, 0.01);
        EXPECT_EQ(WipeLaws::WipeFrontRadius(each.style, -0.1f, 10), 0);
        EXPECT_EQ(WipeLaws::WipeFrontRadius(each.style, each.seconds, 10), 10);
    }
    EXPECT_NEAR(WipeLaws::WipeFrontRadius(WipeLaws::DimensionExit, Raw, 0.2f, 10), 2.5f, 1e-4);  // it closes
}

class Kills : public FruitField {};

TEST_F(Kills, ThatComeTogetherAreCaughtUpWith) {
    struct Case { std::string surface; int bankedBreaks; float firstSpeed; };
    for (const Case& each : {Case{"tanghulu", 1, 1.4f}, Case{"crepe", 2, 9}}) {
        SCOPED_TRACE(each.surface);
        Grow({each.surface + " apple", each.surface + " kiwi", each.surface + " grape", each.surface + " orange"});
        Frame::Step(1.0 / 60);
        std::vector<float> speeds;
        surface->OnChainBreak.Add(nullptr, [&](Vec2, float speed, const LevelDef*) { speeds.push_back(speed); });
        EXPECT_TRUE(Kill());
        EXPECT_EQ(surface->ChainDisplayLevel(), table.Get(1));
        EXPECT_TRUE(surface->WillBankKill());
        // The first Kill started a wipe and returned true. These two return false and wait, which
        // makes that wipe run more than 11 times as fast as usual.
        EXPECT_FALSE(Kill());
        EXPECT_FALSE(Kill());
        EXPECT_EQ(surface->ChainPending(), 2);
        Frame::Step(1.0 / 60);
        EXPECT_GT(surface->WipeSpeed(), 11);
        Wait(3);
        EXPECT_FALSE(surface->IsWiping());
        EXPECT_EQ(surface->TopLevel(), table.Get(3));
        // Both styles have two kills waiting, yet tanghulu reports one break and crepe two.
        // Whoever listens can't count kills by breaks.
        ASSERT_EQ(int(speeds.size()), each.bankedBreaks);
        EXPECT_NEAR(speeds[0], each.firstSpeed, 0.01);
        DestroyNow(root);
    }
}

// A dark fruit and a bright one fall by turns, ten a second.
TEST_F(Kills, DontFlashWhereFlashesAreReduced) {
    for (const DeviceForm form : {DeviceForm::Desktop, DeviceForm::Phone})
        for (const bool reduced : {false, true}) {
            Device::EditProfile() = DeviceProfile::Of(form);
            GameSettings::SetReduceFlashing(reduced);
            Look(200, 130);
            Grow({"raw coconut", "raw banana"});
            Frame::Step(1.0 / 60);
            FlashMeter::Watch();
            for (int kill = 0; kill < 20; ++kill) {
                Kill();
                Wait(0.1);
            }
            const FlashMeter::Reading seen = FlashMeter::Watched();
            // Without the setting the meter must see flashes, or a calm reading with it would
            // prove nothing.
            EXPECT_EQ(seen.Calm(), reduced) << seen.turns << " turns, " << seen.share;
            Wait(3);
            const Shot settled = Take();
            // Forces the second picture to be drawn directly. Green alone is compared, with a
            // leeway of 2 for the two ways of drawing.
            TexelPass::Unavailable = true;
            const Shot direct = Take();
            TexelPass::Unavailable = false;
            int different = 0;
            for (std::size_t i = 0; i < direct.pixels.size(); ++i) different += std::abs(settled.pixels[i].g - direct.pixels[i].g) > 2;
            EXPECT_EQ(different, 0) << "in the end the fruit is there as ever";
            DestroyNow(root);
        }
}

TEST_F(Kills, AreNotBankedWhereNothingMayBeSkipped) {
    Grow({"raw apple", "raw kiwi", "raw grape"});
    Frame::Step(1.0 / 60);
    surface->BeginDimensionWipe({}, 1);
    // A kill doesn't wait for a dimension wipe but starts its own from 0.
    EXPECT_TRUE(surface->BeginKillWipe({}, 0));  // ends the other one
    EXPECT_EQ(surface->WipeElapsed(), 0);
    surface->CancelWipe();
    // Without a wipe the radius is -1, since 0 would be a wipe that has just begun, and the speed
    // is back at 1.
    EXPECT_EQ(surface->WipeRindRadius(), -1);
    EXPECT_EQ(surface->WipeSpeed(), 1);

    surface->BeginResetWipe({});
    // ClearAll spares a reset wipe but ends a kill wipe, as the lines further down show.
    surface->ClearAll();
    EXPECT_TRUE(surface->IsWiping());
    EXPECT_FALSE(surface->WillBankKill());
    Wait(1);
    surface->BeginKillWipe({}, 0);
    surface->ClearAll();
    EXPECT_FALSE(surface->IsWiping());
}

TEST_F(Kills, ShowTheirLevelOnlyWhenTheWipeEnds) {
    Grow({"raw apple", "glass kiwi"});
    Frame::Step(1.0 / 60);
    const Color apple = surface->CurrentRindColor();
    Color rind, flesh;
    surface->LevelColors(table.Get(1), rind, flesh);
    surface->BeginDimensionWipe({}, 1);
    // The level changes at once, but the surface goes on reporting the old style and colour until
    // the wipe has ended, so whoever asks in between gets the old fruit.
    level->SetLevel(1);
    Frame::Step(1.0 / 60);
    EXPECT_EQ(surface->CurrentStyle(), SurfaceStyle::Raw);
    EXPECT_EQ(surface->CurrentRindColor(), apple);
    Wait(0.4);
    EXPECT_EQ(surface->CurrentStyle(), SurfaceStyle::Glass);
    EXPECT_EQ(surface->CurrentRindColor(), rind);
}

TEST_F(Kills, RippleOnlyAsOftenAsTheEyeCanFollow) {
    SurfaceTier::SetKnob({1, 1, 1, 1});
    const auto strengths = [] {
        Frame::Step(1.0 / 60);
        const auto slots = GlobalShaderValues().GetVectors("_SurfImp");
        return int(std::ranges::count_if(slots, [](Vec4 slot) { return slot.w > 0; }));
    };
    Grow({"jelly grape"});
    for (int i = 0; i < 4; ++i) surface->PushRipple({float(i), 0}, 1);
    EXPECT_EQ(strengths(), 3);
    EXPECT_TRUE(surface->Ripples.Live());
    Wait(1);
    EXPECT_FALSE(surface->Ripples.Live());
    // The three old slots keep their strength after Live has turned false, so this ripple makes
    // four. Strength alone doesn't tell whether a ripple still runs.
    surface->PushRipple({}, 1);
    EXPECT_EQ(strengths(), 4);
    surface->ClearAll();
    SurfaceTier::SetKnob({1, 1, 0, 1});
    surface->PushRipple({}, 1);
    EXPECT_EQ(strengths(), 0);
}

} // namespace
} // namespace Marrowvane
