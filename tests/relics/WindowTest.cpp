// The window as a player uses it, on a phone and on a desktop.

#include "platform/GameSettings.h"
#include "platform/TimeDirector.h"
#include "progression/Achievements.h"
#include "progression/RelicSystem.h"
#include "relics/RelicCollectionWindow.h"
#include "text/Loc.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

// Plays the relic window by clicks and touches in a whole game screen, each test once as a phone
// and once as a desktop. Tickets go in through the relic system, the crank turns them into relics,
// and the results lie over the page until a press closes them. What was won is read from the relic
// system and what is shown from the nodes, as the two change at different times. Nodes are looked
// up by path when needed. Opening needs a moment of play before anything is pressed or measured,
// and language and motion settings are global and have to be put back.
class RelicWindow : public GameScreen {
protected:
    void SetUp() override {
        GameScreen::SetUp();
        window = RelicCollectionWindow::Instance;
        relics = RelicSystem::Instance;
        ASSERT_TRUE(window && relics);
    }
    void OpenMachine(int tickets) {
        relics->AddTickets(tickets);
        window->OpenGacha();
        Play(0.4);
    }
    static Node* Panel() { return FindFirst<RelicCollectionWindow>() ? Find("Panel") : nullptr; }
    static Node* Find(const char* path) {
        // The popup may hang below any canvas, so all are searched. Null is the answer while there
        // is none, and callers that may come too early have to check for it.
        for (Canvas* canvas : FindAll<Canvas>())
            if (Node* popup = canvas->GetNode().Find("RelicCollectionPopup")) return popup->Find(path);
        return nullptr;
    }
    static Node* Crank() { return Find("Panel/GachaPage/GachaStage/MachineArt/HandleHit"); }
    // An overlay that was never made and one that is only switched off both count as not shown.
    static bool ResultsShown() { return Find("Panel/PullOverlay") && Find("Panel/PullOverlay")->Active(); }
    static std::string ChipText() { return TextOf(Find("Panel/GachaPage/TicketChip/Body"), "Text"); }

    Ref<RelicCollectionWindow> window;
    Ref<RelicSystem> relics;
};

TEST_P(RelicWindow, HoldsTheGameWhileItIsOpen) {
    EXPECT_FALSE(RelicCollectionWindow::IsOpen());
    window->Open(-1);
    // Opening twice must not hold the game twice: the single press beside the window further down
    // has to set time going again.
    window->Open(-1);
    EXPECT_TRUE(RelicCollectionWindow::IsOpen());
    EXPECT_TRUE(TimeDirector::IsPaused());
    Play(0.4);
    const Rect panel = Panel()->WorldRect();
    EXPECT_TRUE(panel.Left() >= 0 && panel.Bottom() >= 0 && panel.Right() <= float(Screen::Width()) && panel.Top() <= float(Screen::Height()));
    Click(Panel());
    EXPECT_TRUE(RelicCollectionWindow::IsOpen()) << "a press on the window itself";
    // Halfway between the left edge of the screen and the panel, so it is beside the window on
    // each form of device.
    Input::Feed::MoveMouse({panel.Left() / 2, panel.Centre().y});
    // Press and release need frames of their own, or the window would never see the button held.
    for (bool down : {true, false}) Input::Feed::Button(0, down), Play(0.05);
    EXPECT_FALSE(RelicCollectionWindow::IsOpen()) << "a press beside it";
    EXPECT_FALSE(TimeDirector::IsPaused());

    window->Open(-1);
    // Destroyed while open, without Close. The pause must go with the window, or the game would
    // stand still for good.
    DestroyNow(&window->GetNode());
    EXPECT_FALSE(TimeDirector::IsPaused());
    EXPECT_FALSE(RelicCollectionWindow::IsOpen());
}

TEST_P(RelicWindow, ShowsWhatIsKnownOfARelic) {
    relics->Grant("foil_wrapper", -1);
    relics->Grant("foil_wrapper", -1);
    window->Open(-1);
    Play(0.4);
    Node* page = Find("Panel/CollectionPage");
    const std::string title = TextOf(page, "Detail/Text");
    EXPECT_EQ(title, Loc::T("relic.summary.title"));
    // Opening the page alone doesn't count as having seen the relic; its card has to be pressed.
    EXPECT_FALSE(relics->SeenTip("relic_foil_wrapper"));

    Click(page->Find("Card_foil_wrapper"));
    EXPECT_EQ(TextOf(page, "Detail/Text"), relics->Get("foil_wrapper")->Name());
    EXPECT_TRUE(relics->SeenTip("relic_foil_wrapper")) << "now it isn't new any more";
    // This one isn't owned. Its name stays hidden and it isn't marked as seen, so it will still be
    // new when it is found.
    Click(page->Find("Card_eternal_pot"));
    EXPECT_EQ(TextOf(page, "Detail/Text"), "???");
    EXPECT_FALSE(relics->SeenTip("relic_eternal_pot"));
    Click(page->Find("Card_eternal_pot"));
    EXPECT_EQ(TextOf(page, "Detail/Text"), title) << "once more lets go of it";
}

TEST_P(RelicWindow, TheCrankSpendsAllTicketsAndShowsWhatCame) {
    OpenMachine(5);
    EXPECT_EQ(ChipText(), "5");
    Click(Crank());
    // Tickets and relics change hands at the press, before the script of the pull plays. Closing
    // or skipping later can't lose anything.
    EXPECT_EQ(relics->Tickets(), 0);
    EXPECT_EQ(relics->TotalOwned(), 5) << "won before anything is shown";
    EXPECT_FALSE(ResultsShown());
    // Changing the page is refused while the pull runs. The same call works at the end, once the
    // results are closed.
    window->SelectTab(false);
    EXPECT_TRUE(Find("Panel/GachaPage")->Active()) << "not now";
    Play(4.5);
    EXPECT_TRUE(ResultsShown());
    int cards = 0;
    // The overlay has other children as well, such as its ground and the tip, so cards are told by
    // their name and counted only while active.
    for (Node* node : Find("Panel/PullOverlay")->Children()) cards += node->name.starts_with("PullCard") && node->Active();
    EXPECT_EQ(cards, 5);
    // A press that comes too soon after the results appear doesn't close them.
    Play(1);
    Click(Find("Panel/PullOverlay/Ground"));
    EXPECT_FALSE(ResultsShown());
    window->SelectTab(false);
    EXPECT_FALSE(Find("Panel/GachaPage")->Active());
}

TEST_P(RelicWindow, AFingerTurnsTheCrankOrLeavesTheMachine) {
    OpenMachine(5);
    const Rect crank = Crank()->WorldRect();
    // A point around the middle of the crank, with its distance in widths of the crank. The sine
    // is negated because y grows upwards, so growing degrees run clockwise from the right.
    const auto at = [&](float degrees, float away) {
        return crank.Centre() + Vec2{std::cos(degrees * Pi / 180), -std::sin(degrees * Pi / 180)} * (away * crank.width);
    };
    // Pulling the finger straight out to three widths spends nothing, while a quarter turn close
    // to the crank spends all. The harmless one has to come first, since the other leaves no
    // tickets.
    struct Case { float degrees, away; int tickets; } cases[] = {{0, 3, 5}, {90, 0.4f, 0}};
    for (const Case& c : cases) {
        const int finger = Input::Feed::TouchBegin(at(0, 0.4f));
        // The finger moves in small steps with frames between them, 9 degrees at a time for the
        // quarter turn, so the crank can follow it.
        for (int step = 0; step <= 10; ++step) {
            Play(0.02);
            Input::Feed::TouchMove(finger, at(c.degrees * float(step) / 10, Lerp(0.4f, c.away, float(step) / 10)));
        }
        Play(0.02);
        Input::Feed::TouchEnd(finger);
        Play(0.1);
        EXPECT_EQ(relics->Tickets(), c.tickets);
    }
}

TEST_P(RelicWindow, APressSkipsAndALateOneDoesNotClose) {
    OpenMachine(40);
    Click(Crank());
    // A second press on the crank while it turns neither skips nor starts another pull.
    Click(Crank());
    EXPECT_FALSE(ResultsShown()) << "it meant the crank";
    Click(Find("Panel/PullSequenceSkip"));
    EXPECT_TRUE(ResultsShown());
    Click(Find("Panel/PullOverlay/Ground"));
    EXPECT_TRUE(ResultsShown()) << "it meant to skip";
    // The guard against late presses has run out after this, and the same press now closes.
    Play(1.1);
    Click(Find("Panel/PullOverlay/Ground"));
    EXPECT_FALSE(ResultsShown());
}

// A single relic says by itself what it is. Of several, a finger can read one after the other: a slow press on a card first explains
// it. The ground explains nothing, and takes every press.
TEST_P(RelicWindow, WhatWasWonCanBeRead) {
    const auto tip = [] { return Find("Panel/PullOverlay/PullTip"); };
    OpenMachine(1);
    Click(Crank());
    Play(6);
    EXPECT_TRUE(tip()->Active());
    // The stacks lie in the order of the definitions. Just one relic was drawn, so the first stack
    // above zero gives the index of the one the tip must name.
    EXPECT_EQ(TextOf(Find("Panel/PullOverlay"), "PullTip/Text"), relics->Defs()[std::size_t(std::ranges::find_if(relics->Capture().stacks, [](int n) { return n > 0; }) - relics->Capture().stacks.begin())].Name());
    Click(Find("Panel/PullOverlay/Ground"));
    EXPECT_FALSE(ResultsShown());
    // Reading several by touch is tried on the phone only.
    if (GetParam() != DeviceForm::Phone) return;

    // The cases build on each other. The slow press on the first card leaves its tip open, the
    // next moves it to the second card, and the one after closes tip and results together. A slide
    // of 3 millimetres still counts as a press, one of 20 doesn't and closes nothing.
    struct Case { const char* what; const char* on; double seconds; float sweptMm; bool tip, shown; } cases[] = {
        {"a tap on a card", "PullCard1", 0.1, 0, false, false},
        {"a slow press on a card", "PullCard1", 0.6, 0, true, true},
        {"then one on another card", "PullCard2", 0.6, 0, true, true},
        {"then a second one on that", "PullCard2", 0.6, 0, false, false},
        {"a slow press on the words", "Text", 0.6, 0, false, false},
        {"a slip", "Text", 0.6, 3, false, false},
        {"a sweep", "Text", 0.6, 20, false, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Where the case before closed the results, three new tickets are drawn. Otherwise results
        // and tip are taken over as they are.
        if (!ResultsShown()) {
            relics->AddTickets(3);
            Click(Crank());
            Play(7);
        }
        Rest(Find("Panel/PullOverlay")->Find(c.on)->WorldRect().Centre(), c.seconds, c.sweptMm);
        Play(2);
        EXPECT_EQ(ResultsShown(), c.shown);
        EXPECT_EQ(tip()->Active(), c.tip);
    }
}

TEST_P(RelicWindow, ClosingCutsThePullShortWithoutLoss) {
    OpenMachine(70);
    Click(Crank());
    Play(1.5);
    window->Close();
    Play(0.2);
    EXPECT_EQ(relics->TotalOwned(), 70);
    OpenMachine(1);
    // Results of the pull that was cut short must not turn up when the window opens again.
    EXPECT_FALSE(ResultsShown());
    Click(Crank());
    // The crank works again, so nothing of the old pull still holds it.
    EXPECT_EQ(relics->TotalOwned(), 71);
}

TEST_P(RelicWindow, WithoutTicketsTheCrankRefuses) {
    OpenMachine(0);
    // Only the difference counts, as the counter is shared and needn't start at zero.
    const int before = Achievements::Get(Achievements::Counter::EmptyPulls);
    Click(Crank());
    EXPECT_EQ(Achievements::Get(Achievements::Counter::EmptyPulls), before + 1);
    EXPECT_EQ(relics->TotalDraws(), 0);
}

TEST_P(RelicWindow, WithoutMotionItAndTheResultsAreThereAtOnce) {
    GameSettings::SetMotion(2);
    window->Open(-1);
    // Measured without a frame in between: the panel must have its full size at once, the same as
    // 0.4 seconds later.
    const Rect opened = Panel()->WorldRect();
    OpenMachine(3);
    EXPECT_EQ(opened.Size(), Panel()->WorldRect().Size());
    Click(Crank());
    EXPECT_TRUE(ResultsShown());
    GameSettings::SetMotion(0);
}

// With all that there is to say about it, in every language.
TEST_P(RelicWindow, EveryRelicFitsIntoItsColumn) {
    for (const std::string& language : Loc::Languages()) {
        Loc::SetLanguage(language);
        // Builds the screen again in the new language and fetches window and relics anew, since
        // the old ones belong to the screen before.
        SetUp();
        // Up to the cap, and at least two copies of each, so that what is said about several
        // copies is there to be measured too.
        for (const RelicDef& relic : relics->Defs())
            for (int i = 0; i < std::max(relic.cap, 2); ++i) relics->Grant(relic.id, -1);
        window->Open(-1);
        Play(0.4);
        const Node* page = Find("Panel/CollectionPage");
        for (int i = 0; i < int(relics->Defs().size()); ++i) {
            window->Open(i);
            const Node* detail = page->Find("Detail");
            for (Label* label : detail->AllInChildren<Label>(false)) {
                const Rect place = label->GetNode().LocalRect();
                // Takes the height the text would like to have, not that of its box, so words that
                // run out of the box are noticed. The result is measured from the top of the
                // column and is negative downwards: a text that ends 860 below the top gives -860
                // and fails.
                const float bottom = detail->ToLocal(label->GetNode().ToWorld({place.x, place.Top() - label->PreferredHeight()})).y - detail->LocalRect().Top();
                EXPECT_GE(bottom, -850) << language << " " << relics->Defs()[std::size_t(i)].id << ": " << label->GetText();
            }
        }
    }
    // Later tests would otherwise run in the last language of the list.
    Loc::SetLanguage("en");
}

INSTANTIATE_TEST_SUITE_P(Forms, RelicWindow, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

} // namespace
} // namespace Marrowvane
