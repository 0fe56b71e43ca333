#include "engine/canvas/Pointer.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "title/transition/TiledSceneTransition.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

using Phase = TiledTransitionGraphic::Phase;

void Define(const char* from, const char* to) {
    Scenes::Define(from, [] {});
    Scenes::Define(to, [] {});
    Scenes::Load(from);
    Frame::Step(0.02);
}

// Real time until the condition holds, at 50 steps a second.
template <class Condition> double Until(Condition condition, double gameScale = 1) {
    const double since = Time::Real();
    while (!condition() && Time::Real() - since < 10) Frame::Step(0.02 * gameScale, 0.02);
    return Time::Real() - since;
}

TEST(TiledSceneTransition, CoversLoadsAndReveals) {
    Define("Here", "There");
    ASSERT_TRUE(TiledSceneTransition::TryLoadScene("There"));
    EXPECT_TRUE(TiledSceneTransition::IsRunning());
    EXPECT_FALSE(TiledSceneTransition::TryLoadScene("Here", 3, 3)) << "one at a time";
    const Ref<TiledTransitionGraphic> tiles = TiledSceneTransition::Current()->Tiles();
    EXPECT_EQ(tiles->Columns(), 16);

    EXPECT_NEAR(Until([&] { return tiles->CurrentPhase() == Phase::Covered; }, 0), 0.75, 0.07) << "also while the game stands still";
    EXPECT_EQ(Scenes::Active()->name, "Here");
    std::vector<Pointers::Hit> hits;
    Pointers::HitsAt({10, 10}, hits);
    EXPECT_FALSE(hits.empty()) << "nothing below takes the pointer";
    Until([&] { return tiles->CurrentPhase() == Phase::Revealing; });
    EXPECT_EQ(Scenes::Active()->name, "There");
    EXPECT_NEAR(Until([] { return !TiledSceneTransition::IsRunning(); }), 0.75, 0.07);
    EXPECT_FALSE(tiles) << "it lives for one way only";
}

TEST(TiledSceneTransition, WaitsForCalmFramesAtMostASecond) {
    Define("Here", "There");
    TiledSceneTransition::TryLoadScene("There", 1, 1, 0, 0);
    const Ref<TiledTransitionGraphic> tiles = TiledSceneTransition::Current()->Tiles();
    while (Scenes::Active()->name != "There") Frame::Step(0.02);
    const double loaded = Time::Real();
    while (tiles->CurrentPhase() != Phase::Revealing) Frame::Step(0.05);
    EXPECT_NEAR(Time::Real() - loaded, 1, 0.16);
}

TEST(TiledSceneTransition, RefusesWhatItCannotLoad) {
    Define("Here", "There");
    Log::Capture log;
    EXPECT_FALSE(TiledSceneTransition::TryLoadScene("  "));
    EXPECT_TRUE(log.lines.empty());
    EXPECT_FALSE(TiledSceneTransition::TryLoadScene("Nowhere"));
    EXPECT_TRUE(log.Has("[SceneTransition] Build Settings에서 씬을 찾을 수 없다: Nowhere"));
    EXPECT_FALSE(TiledSceneTransition::Current());
}

TEST(TiledTransitionGraphic, TilesStartAtTheUpperRight) {
    struct Case { Phase phase; float elapsed, delay, scale, degrees; };
    for (const Case& c : {Case{Phase::Covering, 0.2f, 0, 1, 180}, Case{Phase::Covering, 0.55f, 0.55f, 0, 0}, Case{Phase::Covering, 0.1f, 0, 0.5f, 90},
                          Case{Phase::Revealing, 0.1f, 0, 0.5f, 270}, Case{Phase::Hidden, 0.1f, 0, 0, 0}}) {
        const auto pose = TiledTransitionGraphic::EvaluatePose(c.phase, c.elapsed, c.delay, 0.2f);
        EXPECT_NEAR(pose.scale, c.scale, 1e-5f);
        EXPECT_NEAR(pose.degrees, c.degrees, 1e-3f);
    }
    const auto distance = [](int column, int row, int columns, int rows) {
        return TiledTransitionGraphic::NormalizedDistanceFromTopRight(column, row, columns, rows, {1600, 900});
    };
    EXPECT_EQ(distance(15, 8, 16, 9), 0);
    EXPECT_EQ(distance(0, 0, 16, 9), 1);
    EXPECT_EQ(distance(0, 0, 1, 1), 0);
}

} // namespace
} // namespace Marrowvane
