// Late in the game much happens at once. Whatever is going on, and whatever comes in between: the game goes on.

#include "engine/core/Log.h"
#include "engine/core/Records.h"
#include "engine/picture/Camera.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "bonus/CrepeDimension.h"
#include "bonus/CrepeSlam.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "boons/BoonCardOverlay.h"
#include "hud/PotAscend.h"
#include "persistence/SaveStore.h"
#include "persistence/SaveSystem.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeDef.h"
#include "relics/RelicCollectionWindow.h"
#include "run/AscensionSystem.h"
#include "settings/SettingsOverlay.h"
#include "text/Loc.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

// Each helper is static, and each entry in the tables below is a lambda without captures or the
// name of a helper, so both fit the plain function pointer in Moment. A helper that needed the
// fixture object could not be listed there.
class Meetings : public GameScreen {
protected:
    // Empty on purpose: OpenRichGame opens the game itself, once for each pair, and the save has
    // to be in the store before that.
    void SetUp() override {}

    // A player who has learnt everything, with three legends on the table.
    static void OpenRichGame() {
        SaveData save;
        save.version = SaveData::CurrentVersion;
        save.levelIndex = 150;  // where this cutlery fells no boss in between
        save.bestLevelIndex = save.highestLevelIndex = 160;
        save.totalAscensions = 9;
        save.upgradesUnlocked = true;
        save.relicTickets = 30;
        save.cutleryCounts = {{"fork", 8}, {"knife", 4}, {"trident", 1}};
        // One rank in each node, apart from those with the TranscendUnlock effect.
        for (const TreeNodeDef& node : SkillTreeDef::Shared().nodes)
            if (node.effect != TreeEffect::TranscendUnlock) save.treeLevels.push_back({node.id, 1});
        // Three cards with one pick left. The situation "a legend" takes card 0 from this offer,
        // so without it that situation would have nothing to pick.
        save.boonOffer = {"all_hands", "kitchen_thunder", "bottomless_crepes"};
        save.boonOfferPicksLeft = 1;
        std::string text;
        WriteRecord(text, save);
        ASSERT_TRUE(SaveStore::Set("Marrowvane.Save.1", text));
        Open(GetParam());
        Play(1.5);
        WaitForTime();
    }
    // A boss that falls stops it for a moment.
    static void WaitForTime() {
        // Waits at most 30 times 0.1, or 3 seconds. If time still stands after that, the helper
        // just returns, and the check at the end of the pair reports it.
        for (int i = 0; i < 30 && TimeDirector::IsPaused(); ++i) Play(0.1);
    }
    static void Press(Vec2 at, double seconds) {
        Input::Feed::MoveMouse(at);
        // The pointer gets a frame of its own, so the button goes down on a later frame than the
        // move.
        Frame::Step(1 / 60.0);
        Input::Feed::Button(0, true);
        Play(seconds);
        Input::Feed::Button(0, false);
        Play(0.1);
    }
    static void EnterCrepe() {
        // The place is given in world units and the press in screen units, so the same point goes
        // through the camera before it is pressed.
        CrepeDimension::Instance->OpenAtByKey({0, 0.5f});
        Play(0.5);
        Press(Camera::Main()->WorldToScreen({0, 0.5f}), 0.1);
        // A failed ASSERT leaves only this helper. The situation that called it carries on, and so
        // does the test.
        ASSERT_TRUE(CrepeDimension::Active());
    }
    static void EndRun() {
        // The pot is pressed only after a pause has ended, so that the two seconds of holding are
        // not lost to it.
        WaitForTime();
        Press(PotAscend::Instance->SpotRect()->WorldRect().Centre(), 2);
    }
    static void Reopen() {
        Scenes::Load("SampleScene");
        Play(1);
    }
    static bool Busy() {
        return HotTime::Active() || FlipSword::OnField() || CrepeDimension::Active() || CrepeSlam::Running() || LegendBoonFx::Playing() || AscensionCeremony::Instance->Playing;
    }
    // Waits up to 80 times 0.5, or 40 seconds, for what ends by itself, and only then closes the
    // windows, which stay open until someone closes them.
    static void BackToTheField() {
        for (int i = 0; i < 80 && Busy(); ++i) Play(0.5);
        if (RelicCollectionWindow::IsOpen()) RelicCollectionWindow::Instance->Close();
        if (SettingsOverlay::PopupOpen()) SettingsOverlay::Instance->Close();
        if (SkillTreeWindow::PanelOpen()) {
            // Between two runs the tree is left by starting the next run. Merely closing it is for
            // a tree opened during a run.
            if (AscensionSystem::Instance->AwaitingReentry()) SkillTreeWindow::Instance->OnAscendClicked();
            else SkillTreeWindow::Instance->Close();
        }
        Play(2);
        WaitForTime();
    }

    struct Moment {
        const char* name;
        void (*happen)();
    };
    // Eight situations meet four interruptions, which makes 32 pairs for each device form. A new
    // entry in either table is crossed with the whole other one.
    static constexpr Moment Situations[] = {
        {"honey time and a thrown sword", [] { HotTime::Instance->TriggerNow(); FlipSword::Instance->SummonNow(); Play(2); FlipSword::Instance->DebugFlip(); }},
        {"in the crepe", EnterCrepe},
        {"the crepe slams", [] { EnterCrepe(); while (CrepeDimension::Active()) Play(0.1); Play(0.6); }},
        {"a legend", [] { BoonCardOverlay::Instance->TryPick(0, false); Play(0.4); }},
        {"drawing relics", [] { RelicCollectionWindow::Instance->OpenGacha(); Play(0.5); }},
        {"the menu", [] { SettingsOverlay::Instance->Open(); Play(0.3); }},
        {"the run ends", [] { EndRun(); Play(1); }},
        {"between two runs", [] { EndRun(); Play(12); }},
    };
    static constexpr Moment Interruptions[] = {
        {"the pot is held", EndRun},
        {"to the title and back", [] { Scenes::Load("TitleScene"); Play(1); Reopen(); }},
        {"the program is closed", [] { SaveSystem::Instance->Save(); SaveStore::Drain(); Frame::Restart(); Reopen(); }},
        {"the device changes", [] {
            Loc::SetLanguage(Loc::IsKorean() ? "en" : "ko");
            Device::EditProfile().width -= 400;
            // The pause comes after the language and the width have changed, so the game wakes up
            // to both at once.
            Input::Feed::Pause(true), Play(0.2), Input::Feed::Pause(false), Play(0.2);
        }},
    };
};

INSTANTIATE_TEST_SUITE_P(, Meetings, testing::Values(DeviceForm::Phone, DeviceForm::Desktop), [](const auto& form) { return form.param == DeviceForm::Phone ? "Phone" : "Desktop"; });

TEST_P(Meetings, TheGameGoesOn) {
    for (const Moment& situation : Situations)
        for (const Moment& interruption : Interruptions) {
            SCOPED_TRACE(fmt::format("{}, and {}", situation.name, interruption.name));
            OpenRichGame();
            // Listens only from here on, so what opening the game logs is not held against the
            // pair.
            const Log::Capture log;
            situation.happen();
            interruption.happen();
            BackToTheField();
            EXPECT_FALSE(Busy() || TimeDirector::IsPaused() || BoonCardOverlay::CoveredNow());
            for (const Log::Line& line : log.lines) EXPECT_EQ(line.level, Log::Level::Info) << line.text;
            // Keeps input left over from this pair out of the next one.
            Input::Reset();
        }
}

} // namespace
} // namespace Marrowvane
