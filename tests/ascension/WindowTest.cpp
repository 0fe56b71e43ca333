// What the player meets on the tree's screen.

#include "tests/ascension/TreeScreen.h"

#include "engine/core/Assets.h"
#include "ascension/tree/TreeCamera.h"
#include "ascension/tree/TreeRetrace.h"

namespace Marrowvane {
namespace {

using State = TreeNodeState;

TEST_F(TreeScreen, SellsBetweenRunsAndLeadsIntoTheNext) {
    EXPECT_FALSE(SkillTreeWindow::PanelOpen());
    Ascend(12);
    EXPECT_TRUE(SkillTreeWindow::PanelOpen());
    window->Close();
    Play(0.3);
    EXPECT_TRUE(SkillTreeWindow::PanelOpen()) << "only the start button leads out";

    Click("root");
    EXPECT_EQ(Rank("root"), 1);
    EXPECT_EQ(run.ascension->Jam(), 7);
    Click("root");
    EXPECT_EQ(Rank("root"), 1) << "10 is more than 7";
    PointAt(Middle(*window->ascendButton));
    Press();
    EXPECT_FALSE(SkillTreeWindow::PanelOpen());
    EXPECT_FALSE(run.ascension->AwaitingReentry());
}

TEST_F(TreeScreen, IsForLookingDuringARun) {
    EXPECT_TRUE(window->PreviewLocked());
    Ascend(100);
    window->OnAscendClicked();
    window->OnOpenButton();
    Play(0.6);
    ASSERT_TRUE(SkillTreeWindow::PanelOpen());
    Click("root");
    EXPECT_EQ(Rank("root"), 0);
    EXPECT_TRUE(Shows(Loc::T("tree.toast.run_only")));
    window->Close();
    Play(0.3);
    EXPECT_FALSE(SkillTreeWindow::PanelOpen());
}

TEST_F(TreeScreen, ShowsWhatCanBeHadAndTheNextGoal) {
    Ascend(100);
    for (const char* id : {"left", "right", "far", "farther"}) EXPECT_EQ(View(id).Current(), State::Hidden) << id;
    Click("root");
    const double now = Time::Real();
    EXPECT_EQ(View("left").Current(), State::Open);
    EXPECT_TRUE(View("left").CanPurchase());
    EXPECT_EQ(View("far").Current(), State::Adjacent) << "a milestone shows itself one step ahead";
    EXPECT_EQ(View("farther").Current(), State::Hidden);
    // One after the other.
    EXPECT_NEAR(View("left").SproutStart() - now, 0.12, 0.03);
    EXPECT_NEAR(View("right").SproutStart() - View("left").SproutStart(), 0.06, 1e-3);
    EXPECT_EQ(SkillTreeWindow::CheapestBuyableNode(), &View("root").GetNode());
    Click("root");
    EXPECT_EQ(View("root").Current(), State::Past) << "its ring is complete, and no goal is left";
    Click("far");
    EXPECT_TRUE(Shows(Loc::T("tree.status.locked")));
}

// A goal that can't be bought yet tells what is missing: jam, or the node before it.
TEST_F(TreeScreen, AGoalSaysWhatItWaitsFor) {
    Ascend(100);
    Click("root");
    const struct { int jam; std::string says; } players[] = {{100, Loc::F("tree.status.jam_progress", "100", "900")}, {900, Loc::T("tree.status.locked")}};
    for (const auto& player : players) {
        run.ascension->LoadState(player.jam, true, 1);
        window->Open();
        Play(0.6);
        PointAt(Middle(View("far")));
        Play(0.3);
        EXPECT_TRUE(Shows(player.says)) << player.jam;
        PointAt({300, 300});
        Play(0.3);
    }
}

TEST_F(TreeScreen, SaysWhatANodeDoesAndCosts) {
    Ascend(100);
    PointAt(Middle(View("root")));
    EXPECT_FALSE(Shows("5 jam"));
    Play(0.3);
    EXPECT_TRUE(Shows("5 jam"));
    EXPECT_TRUE(Shows("0 / 2"));
    EXPECT_TRUE(Shows(Loc::T("tree.status.click_to_buy")));
    Press();
    EXPECT_TRUE(Shows("1 / 2")) << "it goes on telling";
    PointAt({300, 300});
    Play(0.3);
    EXPECT_FALSE(Shows("1 / 2"));
}

TEST_F(TreeScreen, RestsWhenNothingHappens) {
    Ascend(100);
    Click("root");
    PointAt({300, 300});
    Play(12);
    for (int frame = 0; frame < 20; ++frame) {
        Play(0.02);
        EXPECT_EQ(CanvasWork().layouts + CanvasWork().meshes + CanvasWork().measures, 0);
    }
}

TEST_F(TreeScreen, IsMovedAndZoomedAboutThePointer) {
    Ascend(100);
    Click("root");
    const Vec2 hand = Middle(View("right"));
    PointAt(hand);
    Node& content = *window->camera->Content();
    const Vec2 under = content.ToLocal(hand);
    for (int i = 0; i < 3; ++i) {
        Input::Feed::Wheel(-1);
        Play(0.02);
    }
    EXPECT_NEAR(window->camera->Zoom(), 1 / std::pow(1.12f, 3), 1e-3);
    EXPECT_LT(Distance(content.ToLocal(hand), under), 0.1f);
    Input::Feed::Wheel(40);
    Play(0.04);
    EXPECT_FLOAT_EQ(window->camera->Zoom(), 2.2f);

    const Vec2 before = Middle(View("root"));
    PointAt({300, 300});
    Input::Feed::Button(0, true);
    Play(0.02);
    PointAt({400, 350});
    PointAt({500, 330});
    Input::Feed::Button(0, false);
    Play(0.02);
    EXPECT_LT(Distance(Middle(View("root")) - before, {200, 30}), 0.1f);
}

TEST_F(TreeScreen, LeadsToTheCheapestAndBuysItAtASecondPress) {
    Ascend(60);
    Click("root");
    Click("root");  // left and right cost the same
    PointAt({300, 300});
    const Vec2 middle = SkillTreeWindow::ScreenRectOf(window->viewport).Centre();
    const auto jump = [&] {
        Press(1);
        Play(0.4);
    };
    jump();
    EXPECT_LT(Distance(Middle(View("left")), middle), 1);
    jump();
    EXPECT_LT(Distance(Middle(View("right")), middle), 1);
    jump();
    EXPECT_LT(Distance(Middle(View("left")), middle), 1);
    EXPECT_EQ(Rank("left"), 0);
    Press(1);
    Press(1);
    EXPECT_EQ(Rank("right"), 1);
    Play(0.4);
    EXPECT_LT(Distance(Middle(View("left")), middle), 1) << "and on to the next";
}

TEST_F(TreeScreen, IsOutOfReachBelowAWindow) {
    Ascend(100);
    Canvas* over = Canvas::Make("Window", 90);
    over->GetNode().Add<Image>();
    PointAt({300, 300});
    Press(1);
    Press(1);
    EXPECT_EQ(Rank("root"), 0);
    over->GetNode().SetActive(false);
    PointAt({310, 300});
    Press(1);
    Press(1);
    EXPECT_EQ(Rank("root"), 1);
}

TEST_F(TreeScreen, ShowsPricesWhileControlIsHeld) {
    Ascend(7);
    Input::Feed::Press(Key::LeftControl, true);
    Play(0.1);
    EXPECT_TRUE(Shows("5"));
    Input::Feed::Press(Key::LeftControl, false);
    Play(0.1);
    EXPECT_FALSE(Shows("5"));
}

TEST_F(TreeScreen, OffersPricesToWhoLooksAround) {
    Ascend(100);
    Click("root");
    Play(1);
    const Image* ring = window->panelRoot->Find("ControlBar/BarPrice/Nudge")->Get<Image>();
    for (const char* id : {"root", "left", "root", "right", "left"}) PointAt(Middle(View(id)));
    Play(0.2);
    EXPECT_FALSE(ring->EnabledSelf()) << "three nodes";
    PointAt(Middle(View("far")));
    Play(0.2);
    EXPECT_TRUE(ring->EnabledSelf());
    Play(2);
    EXPECT_FALSE(ring->EnabledSelf());
}

TEST_F(TreeScreen, BuysTheLastPathAgainByItself) {
    TranscendSystem::State.count = 2;
    TranscendSystem::State.lastPath = {"root", "right", "root"};
    Ascend(40);
    Play(1);
    EXPECT_EQ(Rank("root"), 2);
    EXPECT_EQ(Rank("right"), 1);
    EXPECT_EQ(Rank("left"), 0);
    EXPECT_FALSE(window->Retracing()) << "5 jam buy nothing more";
    run.ascension->GrantJam(20);
    Play(1);
    EXPECT_EQ(Rank("left"), 0) << "once for each visit";
    window->retrace->StartRetrace(false);
    Play(0.2);
    EXPECT_EQ(Rank("left"), 1) << "behind the path, whatever is cheapest";
}

TEST(TreePictures, AreAllThere) {
    const std::string table = Assets::LoadText("Data/tree").value_or("");
    int count = 0;
    for (const std::string field : {R"("icon": ")", R"("badge": ")"})
        for (std::size_t at = table.find(field); at != table.npos; at = table.find(field, at), ++count) {
            at += field.size();
            const std::string name = table.substr(at, table.find('"', at) - at);
            EXPECT_TRUE(Assets::Load<Sprite>("Art/Tree/" + name)) << name;
        }
    EXPECT_GT(count, 100);
}

} // namespace
} // namespace Marrowvane
