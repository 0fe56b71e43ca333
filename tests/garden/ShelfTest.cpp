// The garden on the screen: what the player sees of it, and the hand that picks.

#include "tests/ui/hud/GameScreen.h"

#include "garden/GardenTally.h"
#include "garden/GardenView.h"
#include "hud/GardenEffectChip.h"
#include "hud/LevelHpBarController.h"
#include "persistence/SaveData.h"
#include "platform/TimeDirector.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

// Each case runs once per device form, and GetParam() tells a test which hand to play. The garden
// is bought in SetUp() but takes a while to stand on the screen, so the tests that load plants
// play a second first.
class Shelf : public GameScreen {
protected:
    void SetUp() override {
        // The base goes first, since the lines below use the game's instances at once.
        GameScreen::SetUp();
        for (const char* tip : {"firstGolden", "firstTicket"}) RelicSystem::Instance->MarkTip(tip);
        SkillTreeSystem::Instance->LoadLevels({{"garden", 1}});
        garden = Garden::Instance;
        view = GardenView::Instance;
    }
    void TearDown() override {
        // A test may end with the game still paused, as the one that calls Pause(garden) does, so
        // the holds are let go before the screen is taken down.
        TimeDirector::ReleaseAll();
        GameScreen::TearDown();
    }
    // The garden of a save that was just loaded; nothing else grows meanwhile.
    void Load(const std::vector<GardenPlantSave>& plants) {
        SaveData save;
        save.gardenPlants = plants;
        garden->Import(save);
        Play(0.1);
    }
    static GardenPlantSave Ripe(int slot, float x, float y, FruitKind kind = FruitKind::Normal) { return {slot, int(kind), 1, "grape", x, y}; }
    Vec2 PointOf(int slot) const {
        Vec2 at;
        // A slot without a screen point fails the test but doesn't stop it.
        EXPECT_TRUE(view->TryGetPlantScreenPoint(slot, at));
        return at;
    }

    Garden* garden = nullptr;
    GardenView* view = nullptr;
};
INSTANTIATE_TEST_SUITE_P(OnEveryDevice, Shelf, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(Shelf, RipeFruitIsPickedInPassing) {
    Play(1);  // until the new garden stands
    // Slots 0 to 2 lie on one line at y 0.5 and slot 3 lies off it at 0.15, so a stroke from slot
    // 0 to slot 2 must leave just that one.
    Load({Ripe(0, 0.2f, 0.5f), Ripe(1, 0.5f, 0.5f), Ripe(2, 0.8f, 0.5f), Ripe(3, 0.5f, 0.15f)});
    const Vec2 from = PointOf(0), to = PointOf(2);
    const double before = EconomyManager::Instance->Gold();
    const bool touch = GetParam() == DeviceForm::Phone;

    // A finger that rests picks nothing.
    const int finger = touch ? Input::Feed::TouchBegin(from) : 0;
    if (touch) {
        Play(0.5);
        EXPECT_EQ(garden->RipeCount(), 4);
    }
    // The pointer is seen at 0, 1/4, 1/2, 3/4 and all of the way, so step 2 stands on slot 1. The
    // mouse needs no button for this.
    for (int step = 0; step <= 4; ++step) {
        const Vec2 at = Lerp(from, to, float(step) / 4);
        if (touch) Input::Feed::TouchMove(finger, at);
        else Input::Feed::MoveMouse(at);
        Frame::Step(1 / 60.0);
    }
    EXPECT_EQ(garden->RipeCount(), 1);
    EXPECT_TRUE(garden->IsRipe(3));
    // The gold belongs to the player at once. HeldGold() is the share the purse doesn't show yet,
    // and after another 1.5 seconds nothing is held back.
    EXPECT_GE(EconomyManager::Instance->Gold() - before, 75);
    EXPECT_GE(GardenTally::HeldGold(), 75);  // the purse shows it when the sum arrives
    if (touch) Input::Feed::TouchEnd(finger);
    else Input::Feed::MoveMouse({});
    Play(1.5);
    EXPECT_EQ(GardenTally::HeldGold(), 0);
}

TEST_P(Shelf, AFingerMayPassAsSlowlyAsItLikes) {
    if (GetParam() == DeviceForm::Desktop) return;
    Play(1);
    Load({Ripe(0, 0.2f, 0.5f), Ripe(1, 0.5f, 0.5f), Ripe(2, 0.8f, 0.5f)});
    const Vec2 from = PointOf(0), to = PointOf(2);
    const int finger = Input::Feed::TouchBegin(from);
    // The stroke takes ten seconds, with 1/600 of the way in each frame. If a pick needed some
    // least speed per frame, the fruit would stay.
    for (int step = 0; step <= 600; ++step) {
        Input::Feed::TouchMove(finger, Lerp(from, to, float(step) / 600));
        Frame::Step(1 / 60.0);
    }
    EXPECT_EQ(garden->RipeCount(), 0);
}

TEST_P(Shelf, NothingIsPickedWhileTheGameStandsStill) {
    Play(1);
    Load({Ripe(0, 0.5f, 0.5f)});
    // The garden itself is the key of this pause. Neither the press nor the 15 pixels moved with
    // the button down may pick while it holds.
    TimeDirector::Pause(garden);
    Input::Feed::MoveMouse(PointOf(0));
    Input::Feed::Button(0, true);
    Play(0.1);
    Input::Feed::MoveMouse(PointOf(0) + Vec2{15, 0});
    Play(0.1);
    EXPECT_EQ(garden->RipeCount(), 1);
    EXPECT_FALSE(view->CanShowToast());
}

TEST_P(Shelf, ABoughtGardenAppearsInPlay) {
    const Node* soil = view->machine.Root()->Parent()->Find("Field/Soil");
    const auto shown = [&] { return soil->Get<Image>()->EnabledSelf(); };
    EXPECT_FALSE(shown());
    Play(0.3);
    EXPECT_FALSE(shown());
    Play(0.3);
    EXPECT_TRUE(shown());
    EXPECT_FALSE(view->machine.Root()->Active());
    Play(1);
    EXPECT_TRUE(view->machine.Root()->Active());
    SkillTreeSystem::Instance->LoadLevels({});
    Play(0.1);
    EXPECT_FALSE(shown());
}

TEST_P(Shelf, SeedsAreCarriedAndNeverLost) {
    EXPECT_FALSE(view->TryDropSeed(0, 0));  // nothing to be seen yet
    Play(1);
    Load({Ripe(0, 0.5f, 0.5f)});
    const Vec2 field = PlayfieldBounds::PlayfieldRect.Centre();
    EXPECT_TRUE(garden->TryAddSeed(SeedSource::Kill, field));
    // A seed on its way counts as incoming and not as alive: there is still one plant after 0.3
    // seconds, and there are two after 0.6.
    EXPECT_EQ(garden->IncomingCount(), 1);
    Play(0.3);
    EXPECT_EQ(garden->AliveCount(), 1);
    Play(0.3);
    EXPECT_EQ(garden->AliveCount(), 2);

    // A seed that falls is planted as it touches the earth.
    EXPECT_TRUE(garden->TryAddSeed(SeedSource::Natural, {}));
    Play(0.4);
    EXPECT_EQ(garden->AliveCount(), 3);

    // What is still in the air at a new run gives its slot back; jam is paid.
    garden->TryAddSeed(SeedSource::Kill, field);
    EXPECT_TRUE(view->TryLaunchJam(0, 5));
    // Read after the launch, so the 5 that are added later can only be the jam that was in flight.
    const std::int64_t jam = AscensionSystem::Instance->Jam();
    SaveData save;
    garden->Export(save);
    // Three plants are alive and one seed is in the air, so the save must account for four, be it
    // as plants or as reserve.
    EXPECT_EQ(int(save.gardenPlants.size()) + save.gardenSeedReserve, garden->AliveCount() + 1) << "a save has them already";
    EXPECT_EQ(AscensionSystem::Instance->JamInFlight(), 5);
    view->ClearTransient();
    EXPECT_EQ(garden->IncomingCount(), 0);
    EXPECT_EQ(AscensionSystem::Instance->Jam(), jam + 5);

    // ClearTransient() has emptied the air, so the count starts from nothing: 32 launches succeed,
    // and the next is refused, which ends the loop.
    int flying = 0;
    while (view->TryLaunchReserve(field, 0)) ++flying;
    EXPECT_EQ(flying, 32);
}

TEST_P(Shelf, ChipsTellWhatTheFieldIsWorth) {
    // Three chips serve four calls. The zone at x 99 lies far outside, and its chip must still be
    // kept within the layer.
    for (const float x : {0.f, 1.f, 99.f, -1.f}) GardenEffectChip::ShowZone(GardenZoneKind::Sugar, {x, 0});
    const Node* layer = LevelHpBarController::Instance->GetNode().GetCanvas()->Root()->GetNode().Find("GardenEffectChip");
    ASSERT_TRUE(layer);
    const Node *first = layer->Find("ZoneChip0"), *third = layer->Find("ZoneChip2");
    EXPECT_LT(first->WorldRect().Centre().x, layer->Find("ZoneChip1")->WorldRect().Centre().x);  // the fourth took it over
    EXPECT_LE(third->WorldRect().Right(), layer->WorldRect().Right());                         // and none leaves the screen
    Play(1);
    EXPECT_TRUE(first->Active());
    Play(1.5);
    EXPECT_FALSE(first->Active());
}

} // namespace
} // namespace Marrowvane
