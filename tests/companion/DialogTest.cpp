#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "companion/TutorialSpot.h"
#include "input/PointerSource.h"
#include "kit/KeepClear.h"
#include "kit/UiKit.h"
#include "platform/TimeDirector.h"
#include "settings/SettingsOverlay.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

class Bubble : public GameScreen {
protected:
    static Node* Part(const char* path) { return DiVirDialog::Instance->GetNode().Find(path); }
    static std::string Text() { return TextOf(Part("Bubble"), "Text"); }
    static void Press() { Click(&UiKit::FindMainCanvas()->GetNode()); }
};
INSTANTIATE_TEST_SUITE_P(, Bubble, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(Bubble, ATalkWaitsForThePlayer) {
    int done = 0;
    DiVirDialog::Talk(HamsterCompanion::Instance->HamsterRect(), {"divir.intro.hello", "divir.intro.favor"}, [&] { ++done; }, false);
    Play(0.2);
    EXPECT_TRUE(DiVirDialog::Talking());
    EXPECT_FALSE(Part("Bubble/More")->Active()) << "still typing";
    EXPECT_FALSE(DiVirDialog::Tip(nullptr, "hamster.touch", 1, {.portrait = true}));
    Press();
    EXPECT_EQ(DiVirDialog::CurrentKey(), "divir.intro.hello") << "the first press ends the typing";
    EXPECT_TRUE(Part("Bubble/More")->Active());
    Press();
    EXPECT_EQ(DiVirDialog::CurrentKey(), "divir.intro.favor");

    SettingsOverlay::Instance->Open();
    Play(0.1);
    EXPECT_TRUE(DiVirDialog::Talking());
    EXPECT_FALSE(DiVirDialog::SpeechVisible()) << "a window hides it";
    SettingsOverlay::Instance->Close();
    Play(3);
    EXPECT_TRUE(DiVirDialog::SpeechVisible());
    EXPECT_FALSE(Part("Bubble/More")->Active()) << "nothing follows";
    EXPECT_EQ(done, 0);
    Press();
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(DiVirDialog::Visible());
}

TEST_P(Bubble, ATipLetsPressesThrough) {
    DiVirDialog::Tip(nullptr, "hamster.touch", 2, {.portrait = true});
    Input::Feed::MoveMouse(Part("Bubble")->WorldRect().Centre());
    Play(0.1);
    EXPECT_EQ(PointerSource::OverUI(), GetParam() == DeviceForm::Phone) << "a phone has no pointer between touches";
    EXPECT_TRUE(Part("Bubble/Portrait")->Active()) << "nobody else to point at";
    SettingsOverlay::Instance->Open();
    Play(0.1);
    EXPECT_FALSE(DiVirDialog::Visible());
    SettingsOverlay::Instance->Close();
}

// Wherever the hamster stands, the whole bubble is on the screen, hides nothing that is read, and its tail is at it.
TEST_P(Bubble, StaysOnTheScreen) {
    auto* hamster = HamsterCompanion::Instance.Get();
    const Rect screen{0, 0, Screen::Size().x, Screen::Size().y};
    struct Case { Vec2 at; const char* tail; } cases[] = {
        {{0.5f, 0.4f}, "TailDown"}, {{0.02f, 0.3f}, "TailDown"}, {{0.97f, 0.3f}, "TailDown"}, {{0.1f, 0.92f}, "TailLeft"}, {{0.95f, 0.92f}, "TailUp"}};
    for (auto [at, tail] : cases) {
        hamster->PlaceAtScreen(screen.Size() * at);
        hamster->Say("divir.tip.comfort", 5);
        Play(0.1);
        const Rect bubble = Part("Bubble")->WorldRect();
        EXPECT_TRUE(screen.Contains(bubble.Min()) && screen.Contains(bubble.Max())) << at.x << ' ' << at.y;
        for (const char* each : {"TailDown", "TailUp", "TailLeft"}) EXPECT_EQ(Part("Bubble")->Find(each)->Active(), std::string_view(each) == tail) << at.x << ' ' << at.y << each;
        EXPECT_FALSE(bubble.Overlaps(hamster->HamsterRect()->WorldRect()));
        EXPECT_FALSE(KeepClear::Under(bubble, KeepClear::Where::Field)) << at.x << ' ' << at.y;
    }
}

TEST_P(Bubble, ASpotHoldsTheGameOnlyWhileItBlocks) {
    Node* pot = HamsterCompanion::Instance->PotArt();
    TutorialSpot::ShowSoft(pot);
    EXPECT_FALSE(TimeDirector::IsPaused());
    int skipped = 0;
    TutorialSpot::ShowBlocking(pot, [&] { ++skipped; });
    TutorialSpot::ShowBlocking(pot, [&] { ++skipped; });
    Play(0.1);
    EXPECT_TRUE(TutorialSpot::Blocking() && TimeDirector::IsPaused());
    const Rect gold = TutorialSpot::Instance->GetNode().Find("Spot/Ring4")->WorldRect();
    EXPECT_LE(gold.Left(), pot->WorldRect().Left());
    EXPECT_LE(gold.Top(), pot->WorldRect().Bottom());

    Click(&TutorialSpot::Instance->GetNode().Find("Spot")->InChildren<Button>()->GetNode());
    EXPECT_EQ(skipped, 1);
    EXPECT_FALSE(TutorialSpot::Showing() || TimeDirector::IsPaused());
}

} // namespace
} // namespace Marrowvane
