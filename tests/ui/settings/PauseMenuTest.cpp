#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "landing/LandingResolver.h"
#include "persistence/PlayLog.h"
#include "persistence/SaveSlots.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "run/RunRecord.h"
#include "settings/ConfirmButton.h"
#include "settings/RecordWindow.h"
#include "story/ending/EndingSequence.h"
#include "text/Loc.h"
#include "title/transition/TiledSceneTransition.h"
#include "tests/ui/settings/MenuScreen.h"

namespace Marrowvane {
namespace {

class PauseMenu : public MenuScreen {};
INSTANTIATE_TEST_SUITE_P(, PauseMenu, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(PauseMenu, EachPressOfTheBackKeyClosesOneWindow) {
    PressBack();
    EXPECT_TRUE(SettingsOverlay::PopupOpen());
    EXPECT_TRUE(TimeDirector::IsPaused());
    SettingsOverlay::Instance->OpenSettings();
    FindFirst<SettingsWindow>()->OpenCredits();
    Node* panel = SettingsOverlay::Instance->Panel();
    const struct { bool credits, settings, panel, menu; } after[] = {{false, true, false, true}, {false, false, true, true}, {false, false, false, false}};
    for (const auto& expected : after) {
        PressBack();
        EXPECT_EQ(FindFirst<SettingsWindow>(true)->CreditsOpen(), expected.credits);
        EXPECT_EQ(SettingsWindow::IsOpen(), expected.settings);
        EXPECT_EQ(panel->Active(), expected.panel);
        EXPECT_EQ(SettingsOverlay::PopupOpen(), expected.menu);
    }
    EXPECT_FALSE(TimeDirector::IsPaused());
}

// The second press falls on the ground of what the first one opened.
TEST_P(PauseMenu, OpensAlsoForWhoPressesTwice) {
    const Vec2 button = SettingsOverlay::Instance->PauseButton()->WorldRect().Centre();
    const auto press = [&] {
        Input::Feed::MoveMouse(button);
        for (const bool down : {true, false}) Input::Feed::Button(0, down), Frame::Step(1 / 60.0);
    };
    for (const double gap : {0.05, 0.4}) {
        press();
        Play(gap);
        press();
        EXPECT_TRUE(SettingsOverlay::PopupOpen()) << gap;
        Play(0.5);
        press();
        EXPECT_FALSE(SettingsOverlay::PopupOpen()) << gap;
    }
}

// One thumb opens the menu while the other one plays on, over the ground beside the window.
TEST_P(PauseMenu, StaysOpenWhileAThumbSweeps) {
    PressBack();
    Play(0.6);
    for (const float way : {200.f, 0.f}) {
        const int thumb = Input::Feed::TouchBegin({60, 300});
        Play(0.1);
        Input::Feed::TouchMove(thumb, {60, 300 + way});
        Play(0.1);
        Input::Feed::TouchEnd(thumb);
        Play(0.1);
        EXPECT_EQ(SettingsOverlay::PopupOpen(), way > 0);
    }
}

TEST_P(PauseMenu, StaysAwayFromTheEnding) {
    EndingSequence::Play(false, {}, {}, false);
    for (int i = 0; i < 3; ++i, Play(1)) {
        PressBack();
        EXPECT_FALSE(SettingsOverlay::PopupOpen() || TimeDirector::IsPaused());
    }
}

TEST_P(PauseMenu, TheWayToTheTitleSavesAndLetsTimeRun) {
    EXPECT_FALSE(SaveSlots::Exists(SaveSlots::Current()));
    SettingsOverlay::Instance->Open();
    Play(0.1);
    Click(Find("Button_" + Loc::T("pause.to_title")));
    EXPECT_TRUE(SaveSlots::Exists(SaveSlots::Current()));
    EXPECT_FALSE(TimeDirector::IsPaused());
    EXPECT_TRUE(TiledSceneTransition::IsRunning());
}

// It covers the jam tree and, on request, the void; its windows come along.
TEST_P(PauseMenu, StandsAboveWhateverIsOpen) {
    SkillTreeWindow::Instance->Open();
    SettingsOverlay& menu = *SettingsOverlay::Instance;
    menu.Open();
    menu.OpenSettings();
    const Canvas* own = FindFirst<SettingsWindow>()->GetNode().GetCanvas();
    EXPECT_GT(own->order, SkillTreeWindow::Instance->panelRoot->GetCanvas()->order);
    menu.Close();
    menu.OpenOverStage();
    EXPECT_EQ(own->order, 63);
    menu.Close();
    EXPECT_FALSE(SettingsOverlay::OverStage());
    EXPECT_LT(own->order, 63);
}

// Between two runs the tree can't be closed: the menu is the only way to the settings and out of the game.
TEST_P(PauseMenu, IsInReachFromTheTree) {
    for (const bool betweenRuns : {false, true}) {
        if (betweenRuns) AscensionSystem::Instance->Ascend();
        SkillTreeWindow::Instance->Open();
        Play(0.6);
        Click(SettingsOverlay::Instance->PauseButton());
        EXPECT_TRUE(SettingsOverlay::PopupOpen()) << betweenRuns;
        PressBack();
        EXPECT_FALSE(SettingsOverlay::PopupOpen());
        PressBack();
        const bool leavesTree = GetParam() == DeviceForm::Phone && !betweenRuns;
        EXPECT_EQ(SettingsOverlay::PopupOpen(), !leavesTree);
        SettingsOverlay::Instance->Close();
        Play(0.5);
        EXPECT_EQ(SkillTreeWindow::PanelOpen(), !leavesTree);
    }
}

// Its rows are as high as a finger is wide on the screen that is there now.
TEST_P(PauseMenu, FitsAScreenThatChangesBelowIt) {
    SettingsOverlay& menu = *SettingsOverlay::Instance;
    menu.Open();
    menu.OpenSettings();
    Device::EditProfile().width = 1600;
    Device::EditProfile().height = 720;
    Play(0.2);
    SettingsWindow::CloseIfOpen();
    Play(0.1);
    const Rect seen = menu.Panel()->WorldRect();
    menu.Close();
    menu.Open();
    Play(0.1);
    EXPECT_EQ(menu.Panel()->WorldRect(), seen);
}

TEST_P(PauseMenu, WhatCantBeUndoneAsksBack) {
    SettingsOverlay::Instance->Open();
    int confirmed = 0;
    auto* button = ConfirmButton::Create(SettingsOverlay::Instance->Panel(), "pause.quit", UiKit::ButtonKind::Danger, TextRole::Heading, [&] { ++confirmed; });
    const auto press = [&] { button->GetNode().Get<Button>()->OnClick(); };
    press();
    EXPECT_EQ(button->Text()->GetText(), Loc::T("pause.quit.confirm"));
    Play(0.4);
    press();
    EXPECT_EQ(confirmed, 0) << "the second half of a double click";
    Play(0.2);
    press();
    EXPECT_EQ(confirmed, 1);
    press();
    Play(3.1);
    EXPECT_FALSE(button->Asking()) << "it waits three seconds";
    press();
    Play(2.8);
    Rest(button->GetNode().WorldRect().Centre(), 0.6);
    EXPECT_EQ(confirmed, 2) << "a slow press that began in time";
    const Rect plate = button->GetNode().WorldRect();
    const int thumb = Input::Feed::TouchBegin({plate.x + 5, plate.Centre().y});
    Play(0.1);
    Input::Feed::TouchMove(thumb, {plate.Right() - 5, plate.Centre().y});
    Play(0.1);
    Input::Feed::TouchEnd(thumb);
    Play(0.1);
    EXPECT_FALSE(button->Asking()) << "a thumb swept over it";
    press();
    SettingsOverlay::Instance->Close();
    EXPECT_FALSE(button->Asking()) << "nor does it outlast its window";
    EXPECT_EQ(confirmed, 2);
}

// Only a run behind a door of the void can be given up, and on the way home only at its beginning.
TEST_P(PauseMenu, ADoorCanBeGivenUp) {
    const struct { const char* door; int homeward; bool shown; } runs[] = {{"", 0, false}, {"c4", 1, false}, {"c4", 0, true}, {"c1", 0, true}};
    const auto row = [] { return Find("Button_" + Loc::T("pause.give_up")); };
    for (const auto& run : runs) {
        SettingsOverlay::Instance->Close();
        TranscendSystem::State.activeDoor = run.door;
        TranscendSystem::State.homeward = run.homeward;
        SettingsOverlay::Instance->Open();
        EXPECT_EQ(row() != nullptr, run.shown) << run.door;
    }
    Play(0.1);
    Click(row());
    Play(0.4);
    Click(row());
    EXPECT_FALSE(VoidDoors::Active());
    EXPECT_FALSE(SettingsOverlay::PopupOpen());
    TranscendSystem::ResetStatics();
}

// --- The record of a run ---

TEST_P(PauseMenu, TheRecordSortsWhatARunEarned) {
    using enum RunRecord::Source;
    const CutleryTable& table = *UpgradeSystem::Instance->Table();
    RunRecord::AddLanding(table.Get(0), HopSource::Manual, 10);
    RunRecord::AddLanding(table.Get(1), HopSource::Auto, 10);
    RunRecord::Add(Mine, 479.9);
    RunRecord::Add(Zap, 0.1);
    SettingsOverlay::Instance->Open();
    SettingsOverlay::Instance->OpenRecord();
    Play(0.1);
    const Node* sources = Find("Sources");
    const struct { const char* key; const char* percent; float share; } rows[] = {
        {"data.term.mine.term", "96%", 0.9598f}, {"data.branch.hand", "2%", 0.02f}, {"data.term.auto_launch.term", "2%", 0.02f}, {"data.term.zap.term", "<1%", 0.0002f}};
    int at = 0;  // the heading
    for (const auto& row : rows) {
        const Node* node = sources->Child(++at);
        const auto labels = node->AllInChildren<Label>();
        ASSERT_EQ(labels.size(), 2u);
        EXPECT_EQ(Text::FoldCase(labels[0]->GetText()), Text::FoldCase(Loc::T(row.key)));
        EXPECT_EQ(labels[1]->GetText(), row.percent);
        EXPECT_NEAR(node->Find("Track/Fill")->AnchorMax().x, row.share, 1e-4f);
    }
    EXPECT_FALSE(sources->Child(++at)->Active());
}

TEST_P(PauseMenu, TheRecordTellsOfPastRuns) {
    SettingsOverlay::Instance->Open();
    SettingsOverlay::Instance->OpenRecord();
    Play(0.1);
    Click(Find("Button_" + Loc::T("record.past")));
    const std::string told = Find("PastRuns")->InChildren<Label>(true)->GetText(), summary = PlayLog::Instance->Summary(12);
    EXPECT_EQ(told.substr(told.find('\n')), summary.substr(summary.find('\n')) + "\n\n" + PlayLog::FilePath()) << "the first line counts the seconds";
    EXPECT_TRUE(Files::Exists(PlayLog::FilePath()));
    EXPECT_FALSE(Find("Sources"));
    Click(Find("Button_" + Loc::T("data.effect.CutleryDamage")));
    EXPECT_TRUE(Find("Sources")) << "and the figures come back";
}

// What the window tells of a landing multiplies up to what it really pays.
TEST_P(PauseMenu, TheLayersOfALandingMakeItsValue) {
    const CutleryDef* fork = UpgradeSystem::Instance->Table()->Get(0);
    IdLevels nodes;
    for (const TreeNodeDef* node : SkillTreeSystem::Instance->Nodes()) nodes.push_back({node->id, std::min(node->maxLevel, 2)});
    SkillTreeSystem::Instance->LoadLevels(nodes);
    UpgradeSystem::Instance->LoadLevels({{fork->id, 5}}, {{fork->id + std::string(UpgradeSystem::TrackSuffix(UpgradeSystem::Track::DamageMult)), 3}});
    for (auto kind : {RunRecord::Kind::Damage, RunRecord::Kind::Gold}) {
        const auto layers = RecordWindow::LayersOf(kind, fork);
        double value = layers.base;
        for (double factor : layers.factors) value *= factor;
        const double paid = kind == RunRecord::Kind::Gold ? LandingResolver::SpotlessGold(fork) : LandingResolver::SpotlessDamage(fork);
        EXPECT_NEAR(value / paid, 1, 1e-5);
        EXPECT_GT(layers.Rows(), 3);
    }
    for (auto [factor, text] : {std::pair{2.5, "×2.5"}, {2.504, "×2.5"}, {12.34, "×12.3"}, {1234.0, "×1.23K"}}) EXPECT_EQ(RecordWindow::Times(factor), text);
}

} // namespace
} // namespace Marrowvane
