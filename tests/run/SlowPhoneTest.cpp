// Late in the game everything lands so often that what happens in a frame has limits, and what is too late for one waits for the
// next. Who has few frames earns as much all the same.

#include "engine/core/Frame.h"
#include "engine/core/Records.h"
#include "engine/core/Scene.h"
#include "devtools/sweep/Sweep.h"
#include "garden/Garden.h"
#include "persistence/SaveData.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "run/LevelController.h"
#include "run/RunRecord.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

struct Earned { double damage = 0; int harvests = 0; };

// In a minute in which nobody touches it, behind the ending and with all there is.
Earned InAMinute(double framesASecond) {
    SaveData save = Sweep::Everything();
    save.boons.clear();
    std::string text;
    WriteRecord(text, save);
    Random::Seed(1);
    Frame::Restart();
    SaveStore::Set(SaveSlots::CurrentKey(), text);
    Scenes::Load("SampleScene");
    Frame::Step(1 / 60.0);
    LevelController::Instance->SetLevel(341);
    LevelController::Instance->damageLocked = true;  // the same fruit for all
    int harvests = 0;
    Garden::Instance->OnHarvest.Add(Garden::Instance.Get(), [&](int) { ++harvests; });
    for (double left = 60; left > 0; left -= 1 / framesASecond) Frame::Step(1 / framesASecond);
    const Earned earned{RunRecord::Total(), harvests};
    Frame::Restart();
    return earned;
}

// By chance alone it may be a fifth more or less damage. Where each frame has the same limits, however long it is, it is half.
TEST(SlowPhone, EarnsAsMuchAsAQuickOne) {
    const Earned quick = InAMinute(60), slow = InAMinute(12);
    EXPECT_GT(slow.damage, 0.65 * quick.damage);
    EXPECT_NEAR(slow.harvests, quick.harvests, 0.05 * quick.harvests);
}

} // namespace
} // namespace Marrowvane
