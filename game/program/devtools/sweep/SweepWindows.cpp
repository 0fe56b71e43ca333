// Windows over a run, and those of the title.

#include "devtools/sweep/Sweep.h"
#include "progression/TranscendBoard.h"

#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/device/Input.h"
#include "persistence/DemoSaveImport.h"
#include "persistence/SaveData.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "progression/RelicSystem.h"
#include "relics/CodexPage.h"
#include "relics/RelicCard.h"
#include "relics/RelicCollectionWindow.h"
#include "run/LevelTable.h"
#include "run/RunRecord.h"
#include "run/UpgradeSystem.h"
#include "settings/RecordWindow.h"
#include "settings/SaveSlotPanel.h"
#include "settings/SettingsOverlay.h"
#include "settings/SettingsWindow.h"
#include "text/Loc.h"
#include "title/menu/TitleSceneController.h"
#include "title/startup/FirstLanguagePicker.h"
#include "title/startup/PhotosensitivityNotice.h"
#include "title/startup/SurfaceTierPicker.h"

#include <fmt/format.h>

namespace Marrowvane {
namespace {

// --- Windows over a run ---

void ShowMenu(Sweep& sweep) {
    SaveData save = Sweep::Everything();
    save.transcend.activeDoor = TranscendBoard::ForkDoor;  // the menu has all its rows
    save.transcend.cycleBest = 0;                          // or its goal would be reached
    sweep.Open("SampleScene", save);
    SettingsOverlay::Instance->Open();
    Sweep::Rest(0.3);
    sweep.Look();
}

void ShowSettings(Sweep& sweep) {
    sweep.OpenGame();
    SettingsOverlay::Instance->Open();
    SettingsOverlay::Instance->OpenSettings();
    // The window is looked for only after the overlay has been told to open the settings.
    auto* window = FindFirst<SettingsWindow>();
    // Goes by number up to TabCount, so a new tab is taken in without a change here. The pictures
    // are named from "0".
    for (int tab = 0; tab < SettingsWindow::TabCount; ++tab) {
        window->Show(SettingsWindow::Tab(tab));
        Sweep::Rest(0.2);
        sweep.Look(std::to_string(tab));
    }
}

void ShowRecord(Sweep& sweep) {
    sweep.OpenGame();
    for (int i = 0; i < RunRecord::SourceCount; ++i) {
        RunRecord::Add(RunRecord::Source(i), 1 + i);
        RunRecord::AddGold(RunRecord::Source(i), 1 + i);
    }
    for (const CutleryDef& tier : UpgradeSystem::Instance->Table()->tiers) {
        // The added 1 keeps the lowest tier from landing for nothing: tier 0 gets 1, tier 1 gets
        // 2. Damage and gold get the same sums, so both tabs have every tier.
        RunRecord::AddLanding(&tier, HopSource::Manual, 1 + tier.tier);
        RunRecord::AddLandingGold(&tier, HopSource::Manual, 1 + tier.tier);
    }
    // The window is opened once all figures are in, so it has them from the start.
    SettingsOverlay::Instance->Open();
    SettingsOverlay::Instance->OpenRecord();
    for (const auto kind : {RunRecord::Kind::Damage, RunRecord::Kind::Gold}) {
        FindFirst<RecordWindow>()->ShowTab(kind);
        Sweep::Rest(0.2);
        sweep.Look(kind == RunRecord::Kind::Damage ? "damage" : "gold");
    }
}

void ShowRelics(Sweep& sweep) {
    sweep.OpenGame();
    // No relic has the index -1, so the window opens on its summary.
    RelicCollectionWindow::Instance->Open(-1);
    Sweep::Rest(0.5);
    sweep.Look("summary");
    for (int i = 0; i < int(RelicSystem::Instance->Defs().size()); ++i) {
        // The page is chosen by place and the picture named by the relic at the same place in
        // Defs, so the two must keep the same order.
        FindFirst<CodexPage>()->Select(i);
        sweep.Look(RelicSystem::Instance->Defs()[std::size_t(i)].id);
    }
}

void ShowTicketMachine(Sweep& sweep) {
    sweep.OpenGame();
    RelicCollectionWindow::Instance->OpenGacha();
    Sweep::Rest(0.5);
    sweep.Look();
}

// What one ticket brings, and what many do.
void ShowPulls(Sweep& sweep) {
    SaveData save = Sweep::Everything();
    // Cleared once, before the loop. Each round opens the game anew from this save with only the
    // tickets changed, so what one round pulls isn't owned in the next.
    save.relics.clear();
    for (const int tickets : {1, 12, 200}) {
        save.relicTickets = tickets;
        sweep.Open("SampleScene", save);
        RelicCollectionWindow::Instance->OpenGacha();
        Sweep::Rest(0.5);
        // Seeded right before the pull, since opening the game and resting may use up random
        // numbers too.
        Random::Seed(1);  // the same relics on every screen
        // The handle is pressed by the name of its node, unlike the buttons that are found by
        // their caption. The long rest after it leaves time for all the cards to come out.
        sweep.Press("HandleHit");
        Sweep::Rest(10);
        sweep.Look(std::to_string(tickets));
        const auto cards = FindAll<RelicCard>();
        // Every seventh card is enough to see tips in different places: of 12 cards, those at 0
        // and 7. A phone has no mouse to hover with, so there the loop ends before its first card.
        for (std::size_t i = 0; i < cards.size() && !sweep.Phone(); i += 7) {
            Input::Feed::MoveMouse(cards[i]->GetNode().WorldRect().Centre());
            Sweep::Rest(0.5);
            sweep.Look(fmt::format("{} tip", tickets));
        }
    }
}

// --- The title ---

void ShowTitle(Sweep& sweep) {
    sweep.Open("TitleScene", Sweep::Everything());
    Sweep::Rest(2);
    sweep.Look();
}

// A whole save, an empty slot for one of the demo, and a damaged save.
void ShowSlots(Sweep& sweep) {
    // Gives the id of the entry whose name takes the most bytes in the language now shown, and the
    // first of them if several are equal. The list must not be empty, as the result is read
    // without a check.
    const auto longest = [](const auto& all) { return std::ranges::max_element(all, {}, [](const auto& one) { return one.Name().size(); })->id; };
    SaveData save = Sweep::Everything();
    save.reachSurfaceId = longest(LevelTable::Shared().Surfaces());
    save.reachFruitId = longest(LevelTable::Shared().Fruits());
    save.lastSavedUtcTicks = Time::UtcTicks();
    std::string whole;
    // Written only after the names and the time are set, so the demo's record holds the same as
    // the save the title opens with.
    WriteRecord(whole, save);
    SaveStore::Set(DemoSaveImport::KeyFor(1), whole);
    // A record that breaks off after its first brace can't be read, which makes slot 3 the damaged
    // one.
    SaveStore::Set(SaveSlots::KeyFor(3), "{");
    sweep.Open("TitleScene", save);
    Sweep::Rest(1);
    // The button's action is called directly, with no need to find its caption. Both records had
    // to be in the store by now, for the panel to find them.
    FindFirst<TitleSceneController>()->startButton->OnClick();
    Sweep::Rest(0.4);
    sweep.Look("slots");
    sweep.Press(Loc::T("slots.delete"));
    Sweep::Rest(0.4);
    sweep.Look("delete");
    sweep.Press(Loc::T("slots.demo.import"));
    Sweep::Rest(0.4);
    sweep.Look("demo");
    // These were put into the store by hand and would otherwise still be there for the views that
    // follow.
    for (const std::string& key : {DemoSaveImport::KeyFor(1), SaveSlots::KeyFor(3)}) SaveStore::Delete(key);
}

void ShowLanguages(Sweep& sweep) {
    sweep.Open("TitleScene", Sweep::Everything());
    // The picker is put on a node of its own, so it shows although the save is far from a first
    // start.
    Node::CreateRect("Languages")->Add<FirstLanguagePicker>();
    Sweep::Rest(0.4);
    sweep.Look();
}

// The first question of a new game.
void ShowPicker(Sweep& sweep) {
    // The save is blank, as in a game that was never played.
    sweep.Open("SampleScene", {});
    Node::CreateRect("SurfaceTierPicker")->Add<SurfaceTierPicker>();
    Sweep::Play(1);
    sweep.Look();
}

void ShowNotice(Sweep& sweep) {
    sweep.Open("TitleScene", Sweep::Everything());
    // The call itself decides whether the notice is due. Nothing here forces it.
    PhotosensitivityNotice::ShowIfNeeded();
    Sweep::Rest(0.4);
    sweep.Look();
}

} // namespace

std::vector<SweepView> SweepViews::OfWindows() {
    // The rows keep this order when Sweep::Views() joins the lists. Where a row gives an empty
    // list, it is there to reach the one after it.
    return {
        {"menu", ShowMenu},
        {"settings", ShowSettings},
        {"record", ShowRecord},
        {"relics", ShowRelics},
        {"machine", ShowTicketMachine},
        {"pulls", ShowPulls, {"PullTip"}, {"Ground"}, SweepView::Everywhere, {"PullTip"}},  // beside its card are others
        {"title", ShowTitle},
        {"slots", ShowSlots},
        {"languages", ShowLanguages},
        {"notice", ShowNotice},
        {"picker", ShowPicker, {}, {"Loading"}},  // which goes once something was drawn
    };
}

} // namespace Marrowvane
