// What can be pressed, and how people press: each of them gets there, and a sweep over it does nothing.

#include "engine/core/Jobs.h"
#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "progression/RelicSystem.h"
#include "relics/RelicCollectionWindow.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "tests/boons/BoonScreen.h"
#include "tests/ui/hud/SweepingThumb.h"

namespace Marrowvane {
namespace {

class Pressing : public BoonScreen {
protected:
    static Node* OfRelics(const char* path) {
        for (Canvas* canvas : FindAll<Canvas>())
            if (Node* window = canvas->GetNode().Find("RelicCollectionPopup")) return window->Find(path);
        return nullptr;
    }
};
INSTANTIATE_TEST_SUITE_P(, Pressing, testing::Values(DeviceForm::Phone));

TEST_P(Pressing, EveryFingerGetsThere) {
    const auto middle = [] { return Screen::Size() / 2; };
    struct Thing {
        const char* what;
        std::function<void()> show;
        std::function<Vec2()> at;
        std::function<bool()> reached;
    } things[] = {
        {"a talk", [] { DiVirDialog::Talk(HamsterCompanion::Instance->HamsterRect(), {"divir.intro.hello", "divir.intro.favor", "divir.intro.hello"}, {}, false); }, middle,
         [] { return DiVirDialog::CurrentKey() != "divir.intro.hello"; }},
        {"a boon card", [&] { Deal(1, R"({"id": "a", "rarity": "common", "effect": "GoldPercent", "detail": "Landings pay more."})"); },
         [] { return Row().Card(0).OnScreen().Centre(); }, [] { return Boons().PickedCount() == 1; }},
        {"what the machine brought", [] {
             RelicSystem::Instance->AddTickets(3);
             RelicCollectionWindow::Instance->OpenGacha();
             Play(1);
             Click(OfRelics("Panel/GachaPage/GachaStage/MachineArt/HandleHit"));
             Play(2);
         }, [] { return OfRelics("Panel/PullOverlay/Text")->WorldRect().Centre(); }, [] { return !OfRelics("Panel/PullOverlay")->Active(); }},
        {"a picture of the story", [] {
             StoryPictureOverlay::View(4, nullptr, {});
             Jobs::FinishAll();
         }, middle, [] { return !StoryPictureOverlay::Busy(); }},
    };
    struct Way { const char* how; double seconds; float strayMm; double pause; bool otherThumb, reaches; } ways[] = {
        {"taps", 0.1, 0, 1, false, true}, {"slow presses", 0.6, 0, 1, false, true}, {"slips", 0.6, 3, 1, false, true}, {"a double tap", 0.1, 0, 0.1, false, true},
        {"slow presses beside a thumb that sweeps", 0.6, 0, 1, true, true}, {"sweeps", 0.3, 15, 0.2, false, false},
    };
    for (const Thing& thing : things)
        for (const Way& way : ways) {
            SCOPED_TRACE(fmt::format("{}: {}", thing.what, way.how));
            Open(DeviceForm::Phone);
            thing.show();
            Play(5);
            const auto thumb = way.otherThumb ? std::make_unique<SweepingThumb>() : nullptr;
            for (int press = 0; press < 2 && !thing.reached(); ++press) {
                Rest(thing.at(), way.seconds, way.strayMm);
                Play(way.pause);
            }
            EXPECT_EQ(thing.reached(), way.reaches);
        }
}

} // namespace
} // namespace Marrowvane
