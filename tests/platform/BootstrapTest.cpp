/*
 * Checks that Ensure builds the systems a scene lacks and leaves alone those it has. The scene
 * brings its own Window, so only Gleams is made, on a node named after it under a common parent. A
 * second round loads the scene afresh, and Gleams has to be made again.
 */
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "EffectsBootstrap.h"

#include <gtest/gtest.h>

using namespace Marrowvane;

namespace {

struct Gleams final : Component {
    static inline Ref<Gleams> Instance;
    void Created() override { Instance = this; }
};
struct Window final : Component {};

} // namespace

TEST(EffectsBootstrap, AddsWhatTheSceneLacks) {
    const EffectsBootstrap::System systems[] = {EffectsBootstrap::Of<Gleams>(), EffectsBootstrap::Of<Window>()};
    Scenes::Define("SampleScene", [] { Node::Create("mine")->Add<Window>(); });
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(Scenes::Load("SampleScene"));
        Frame::Step(0.02);
        Log::Capture log;
        EffectsBootstrap::Ensure(Scenes::Active(), systems);
        EXPECT_TRUE(log.Has("만들었다: Gleams."));
        ASSERT_TRUE(Gleams::Instance);
        EXPECT_EQ(Gleams::Instance->GetNode().name, "Gleams");
        EXPECT_EQ(Gleams::Instance->GetNode().Parent()->name, "[Auto] Effects");
        EXPECT_EQ(FindAll<Window>().size(), 1u);
        EffectsBootstrap::Ensure(Scenes::Active(), systems);
        EXPECT_EQ(FindAll<Gleams>().size(), 1u);
        // The capture spans both calls of Ensure, so one line proves that the second call made
        // nothing.
        EXPECT_EQ(log.lines.size(), 1u);
    }
}
