// From the first fork to the way home: the simulated player gets everywhere within an evening or three.

#include "game/devtools/SimulatedPlayer.h"
#include "game/progression/TranscendSystem.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

TEST(WholeGame, CanBePlayedToItsLastDoor) {
    constexpr double Hour = 3600;
    SimulatedPlayer player(RunSystems::Create(), 1);
    const TranscendSystem::DoorDef& last = TranscendSystem::Doors.back();
    int hours = 0;
    for (; hours < 20 && !last.Open(); ++hours) player.Play(Hour);
    EXPECT_TRUE(last.Open());
    EXPECT_GT(hours, 6);
    EXPECT_GT(player.Cycles().at(0).length, 2 * Hour);
    for (const SimulatedPlayer::Cycle& cycle : player.Cycles()) EXPECT_LT(cycle.length, 5 * Hour);
}

} // namespace
} // namespace Marrowvane
