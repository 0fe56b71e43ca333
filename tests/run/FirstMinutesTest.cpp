// The game itself, played by a finger that follows the cutlery: whether all of it works together, and whether the simulated
// player tells the truth.

#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Input.h"
#include "engine/picture/Camera.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "devtools/SimulatedPlayer.h"
#include "run/LevelController.h"
#include "run/UpgradeSystem.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// At this speed the finger moves at most a quarter of a unit in a frame.
constexpr float FrameSeconds = 1 / 60.f, FingerSpeed = 15;
constexpr int FramesAtTheShop = 24;  // for each purchase

// Towards the nearest piece that stands.
Vec2 Follow(Vec2 finger) {
    // The step is cut to the distance that is left, so the finger stops on the piece instead of
    // swinging around it. If no piece stands, it stays where it is.
    const CutleryInstance* nearest = nullptr;
    const auto way = [&](const CutleryInstance* piece) { return piece->GroundPoint() - finger; };
    for (const CutleryInstance* piece : CutleryInstance::Active)
        if (piece->IsGrounded() && (!nearest || way(piece).Length() < way(nearest).Length())) nearest = piece;
    return nearest ? finger + way(nearest).Normalized() * std::min(way(nearest).Length(), FingerSpeed * FrameSeconds) : finger;
}

bool BuyCheapestFork() {
    UpgradeSystem& shop = *UpgradeSystem::Instance;
    const CutleryDef* fork = shop.Table()->Get(0);
    // Read once before buying, so fork tracks that share this price are all tried in one visit. If
    // the cheapest purchase is not one for the fork, nothing is bought and the finger goes on
    // saving.
    const double price = shop.CheapestNextCost();
    int bought = 0;
    for (int t = 0; t < UpgradeSystem::TrackCount; ++t)
        if (const auto track = UpgradeSystem::Track(t); shop.IsOpen(track, fork) && shop.Cost(track, fork, 1) == price) bought += shop.TryPurchase(track, fork, 1);
    return bought > 0;
}

TEST(FirstMinutes, FeelAsTheSimulatedPlayerSays) {
    Scenes::Load("SampleScene");
    Frame::Step(FrameSeconds);
    CutlerySpawner::Instance->ReleaseIntro();
    const double began = Time::Real();
    double firstKill = 0, firstBoss = 0;
    LevelController::Instance->OnKillResolved.Add(nullptr, [&](const LevelController::KillInfo& kill) {
        (kill.isBoss ? firstBoss : firstKill) = firstKill && !kill.isBoss ? firstKill : Time::Real() - began;
    });

    Vec2 finger;
    const int touch = Input::Feed::TouchBegin(Camera::Main()->WorldToScreen(finger));
    int back = 0;
    // The limit is 36000 frames, ten minutes of play, as long as the simulated player gets below.
    // The first boss kill ends the loop earlier.
    for (int frame = 0; !firstBoss && frame < 10 * 60 * 60; ++frame) {
        if (frame >= back) finger = Follow(finger);
        Input::Feed::TouchMove(touch, Camera::Main()->WorldToScreen(finger));
        // After a purchase the finger rests for 24 frames, 0.4 seconds, while the game runs on.
        if (frame % 20 == 0 && BuyCheapestFork()) back = frame + FramesAtTheShop;
        Frame::Step(FrameSeconds);
    }
    Input::Reset();

    Frame::Restart();
    SimulatedPlayer player(RunSystems::Create(), 1, {.name = "steady", .speed = FingerSpeed, .harvestEvery = 60, .patience = 600, .opening = 0, .learning = 0});
    player.Play(600);
    EXPECT_NEAR(firstKill, player.At(SimulatedPlayer::FirstKill), 15);
    // A quarter either way is allowed: for 240 simulated seconds that is 180 to 300. Without a
    // boss kill the ratio is 0 and the test fails.
    EXPECT_NEAR(firstBoss / player.At(SimulatedPlayer::FirstBoss), 1, 0.25);
}

} // namespace
} // namespace Marrowvane
