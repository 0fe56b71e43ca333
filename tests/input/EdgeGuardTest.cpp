/*
 * Changes the screen of a pretended phone and checks which edge areas AndroidEdgeGuard asks the
 * system to keep free of gestures, and when it asks at all.
 */
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "Engine.h"
#include "input/AndroidEdgeGuard.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// What the system was asked for, switch by switch.
TEST(AndroidEdgeGuard, AsksTheSystemOnlyForChanges) {
    DeviceProfile& device = Device::EditProfile();
    auto& asked = Phone::GestureFreeEdges();
    const auto screen = [&](int width, int height, float dpi) {
        // The profile is changed in place, and the step lets the engine take it up before the
        // guard looks.
        device.width = width, device.height = height, device.density = dpi;
        Frame::Step(0.01);
    };
    using Edges = std::vector<Rect>;
    screen(1080, 2340, 440);
    asked.clear();
    AndroidEdgeGuard::Tick(false);
    EXPECT_TRUE(asked.empty());
    AndroidEdgeGuard::Tick(true), AndroidEdgeGuard::Tick(true);
    ASSERT_EQ(asked.size(), 1u);
    // The strips end at the far edges of the screen: 1080 - 176 = 904 and 2340 - 550 = 1790.
    EXPECT_EQ(asked[0], (Edges{{0, 1790, 176, 550}, {904, 1790, 176, 550}}));
    EXPECT_EQ(AndroidEdgeGuard::State(), "켬 176×550px");
    screen(1080, 2340 / 2, 800);
    AndroidEdgeGuard::Tick(true);
    ASSERT_EQ(asked.size(), 2u);
    // The denser screen would ask for wider strips, but 1080 / 4 = 270 is the limit.
    EXPECT_EQ(asked[1][0].width, 270) << "a quarter of the screen at most";
    AndroidEdgeGuard::Tick(false);
    ASSERT_EQ(asked.size(), 3u);
    EXPECT_TRUE(asked[2].empty());

    // Android knows such areas from API 29 on, so at 28 nothing more is asked.
    device.systemLevel = 28;
    AndroidEdgeGuard::Tick(true);
    EXPECT_EQ(asked.size(), 3u);
    EXPECT_EQ(AndroidEdgeGuard::State(), "API 28 — 없음");
    device = DeviceProfile::Of(DeviceForm::Phone);
}

} // namespace
} // namespace Marrowvane
