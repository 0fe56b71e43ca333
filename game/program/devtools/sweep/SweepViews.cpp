// What stands around the field during a run.

#include "devtools/sweep/Sweep.h"

#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "ascension/tree/SkillTreeNodeView.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "ascension/tree/TreeCamera.h"
#include "ascension/tree/TreeSelection.h"
#include "bonus/HotTime.h"
#include "boons/BoonCardOverlay.h"
#include "boons/BoonListPopup.h"
#include "boons/BoonTip.h"
#include "effects/ScreenFx.h"
#include "hud/BulkSelector.h"
#include "hud/ContributionField.h"
#include "hud/GardenEffectChip.h"
#include "hud/HoneyTimeChip.h"
#include "hud/RightPanelController.h"
#include "persistence/SaveData.h"
#include "platform/GameSettings.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "relics/CodexPage.h"
#include "relics/RelicCollectionWindow.h"
#include "run/LevelController.h"
#include "run/LevelTable.h"
#include "run/RunRecord.h"
#include "run/UpgradeSystem.h"
#include "settings/FpsCounter.h"
#include "settings/RecordWindow.h"
#include "settings/SaveSlotPanel.h"
#include "settings/SettingsOverlay.h"
#include "settings/SettingsWindow.h"
#include "story/ending/EndingSequence.h"
#include "text/Loc.h"
#include "title/menu/TitleSceneController.h"
#include "title/startup/FirstLanguagePicker.h"
#include "transcend/TranscendCeremony.h"

namespace Marrowvane {
namespace {

// --- A run ---

void ShowShop(Sweep& sweep) {
    sweep.OpenGame();
    RightPanelController& panel = *RightPanelController::Instance;
    panel.ShowShopTab();
    // The half second lets the tab settle before it is looked at, as after every change of tab in
    // this view.
    Sweep::Rest(0.5);
    sweep.Look("shop");
    // Press is given the caption in the language now shown, so the view works in each language
    // without a node's name.
    sweep.Press(Loc::T("shop.tab.upgrade"));
    Sweep::Rest(0.5);
    sweep.Look("upgrades");
}

// A click buys many, and everything is still to be had.
void ShowPrices(Sweep& sweep) {
    SaveData save = Sweep::Everything();
    // Halves every level and stops at 16, so something is left to buy: 50 becomes 25 and then 16,
    // 7 becomes 3, and 1 becomes 0.
    for (auto* levels : {&save.cutleryCounts, &save.runUpgrades})
        for (auto& entry : *levels) entry.level = std::min(entry.level / 2, 16);
    save.gold = 1e30;
    save.bulkMode = BulkSelector::Max;
    sweep.Open("SampleScene", save);
    Sweep::Rest(0.5);
    sweep.Look("shop");
    sweep.Press(Loc::T("shop.tab.upgrade"));
    Sweep::Rest(0.5);
    sweep.Look("upgrades");
}

// Two forks, and the key to the upgrades.
void ShowNewcomer(Sweep& sweep) {
    SaveData save;
    // This save starts blank instead of from Everything(), so the version is filled in by hand,
    // and what isn't set here keeps its default.
    save.version = SaveData::CurrentVersion;
    save.gold = 60;
    save.cutleryCounts = {{"fork", 2}};
    sweep.Open("SampleScene", save);
    Sweep::Rest(0.5);
    sweep.Look();
}

// Nothing but the first pieces: every category ends with what its next upgrade needs.
void ShowLockedUpgrades(Sweep& sweep) {
    SaveData save = Sweep::Everything();
    // Only what a run buys and its gold are taken away. The rest of the full save stays.
    save.runUpgrades.clear();
    save.cutleryCounts.clear();
    save.gold = 0;
    sweep.Open("SampleScene", save);
    sweep.Press(Loc::T("shop.tab.upgrade"));
    Sweep::Rest(0.5);
    sweep.Look();
}

// Every fruit's name above its bar, beside a usual damage.
void ShowNames(Sweep& sweep) {
    SaveData save;
    save.version = SaveData::CurrentVersion;
    sweep.Open("SampleScene", save);
    LevelController& fruit = *LevelController::Instance;
    for (int level = 0; level < fruit.Table()->Count(); ++level) {
        // Levels count from 0 but the pictures from 1, so level 0 is looked at as "1".
        fruit.SetLevel(level);
        sweep.Look(std::to_string(level + 1));
    }
}

void ShowBanners(Sweep& sweep) {
    sweep.OpenGame();
    for (const RelicDef& relic : RelicSystem::Instance->Defs()) {
        // This leans on the order of RelicRarity: whatever ranks below Legendary is left out, and
        // what passes without being Mythic gets the legendary text.
        if (relic.rarity < RelicRarity::Legendary) continue;
        const bool mythic = relic.rarity == RelicRarity::Mythic;
        // All of them go out with one priority, whatever the relic's rarity, as they come only 0.3
        // seconds apart and a legendary one may follow a mythic one.
        ScreenFx::Instance->ShowBanner(Loc::F(mythic ? "relic.banner.mythic" : "relic.banner.legendary", relic.Name()),
                                       RelicSystem::Instance->EffectText(&relic, 1), BannerPriority::Mythic);
        Sweep::Rest(0.3);
        sweep.Look(relic.id);
    }
}

void ShowContribution(Sweep& sweep) {
    sweep.OpenGame();
    for (int i = 0; i < RunRecord::SourceCount; ++i) {
        // Each source gets a different amount above zero, 1 for the first, 2 for the second and so
        // on, so no source is without a share and no two shares are equal.
        RunRecord::Add(RunRecord::Source(i), 1 + i);
        RunRecord::AddGold(RunRecord::Source(i), 1 + i);
    }
    auto* field = FindFirst<ContributionField>();
    for (const char* kind : {"damage", "gold"}) {
        // The kind only names the picture, it doesn't choose the page. Next comes before each
        // look, so the names are right only while damage is one step from where the field starts
        // and gold one step further.
        field->Next();
        Sweep::Rest(1);
        sweep.Look(kind);
    }
}

void ShowFrameRate(Sweep& sweep) {
    FpsCounter::Bootstrap();
    GameSettings::SetShowFps(true);
    sweep.OpenGame();
    // Longer than the usual half second, because a rate needs some frames behind it before it can
    // be told.
    Sweep::Rest(1.2);
    sweep.Look();
}

// A run behind a door, with all that is told below the level's bar.
void ShowDoorRun(Sweep& sweep) {
    SaveData save = Sweep::Everything();
    save.transcend.activeDoor = TranscendBoard::ForkDoor;
    // Both must go down: a full save's cycleBest alone could count as the goal reached, even with
    // the run back at level 0.
    save.levelIndex = save.transcend.cycleBest = 0;  // far from its goal
    save.cutleryCounts.clear();
    sweep.Open("SampleScene", save);
    // These are started after Open because they belong to the running game and not to the save.
    // The fizz follows a second later, and the first look comes while all of them should still be
    // up.
    HotTime::Instance->TriggerNow();
    HoneyTimeChip::Launch({}, 8.88, 88.8);
    Sweep::Rest(1);
    GardenEffectChip::ShowFizz(88.8);
    Sweep::Rest(0.5);
    sweep.Look();
    // The banner waits for the first look, so there is one picture without it and one with it.
    ScreenFx::Instance->ShowBanner(Loc::T("relic.banner.first"), {}, BannerPriority::Unlock);
    Sweep::Rest(0.5);
    sweep.Look("banner");
}

// --- Boons ---

void ShowCards(Sweep& sweep) {
    sweep.OpenGame();
    BoonSystem::Instance->DebugGrantPending(1);
    // Plays on in steps of 0.1 until the overlay shows, and gives up after 100 steps, which is 10
    // seconds of play, so a missing overlay can't hold up the sweep.
    for (int i = 0; i < 100 && !BoonCardOverlay::Showing(); ++i) Sweep::Play(0.1);
    Sweep::Rest(0.8);
    const auto& boons = BoonSystem::Instance->Defs();
    // One granted choice serves for all boons: the cards on show are given new ones, a hand at a
    // time, and the picture is named after the first of the hand.
    for (std::size_t i = 0; i < boons.size(); i += BoonCardOverlay::Slots) {
        for (int slot = 0; slot < BoonCardOverlay::Slots; ++slot) {
            // The remainder fills the last hand from the start of the list instead of reading past
            // its end. With 10 boons and 3 slots, the hand at 9 shows boons 9, 0 and 1.
            BoonCardOverlay::Instance->Card(slot).StandThere(boons[(i + std::size_t(slot)) % boons.size()]);
        }
        sweep.Look(boons[i].id);
    }
}

void ShowBoonTips(Sweep& sweep) {
    sweep.OpenGame();
    BoonSystem::Instance->DebugGrantPending(1);
    // The same bounded wait as in ShowCards, as the tips are looked at with the cards on the
    // screen.
    for (int i = 0; i < 100 && !BoonCardOverlay::Showing(); ++i) Sweep::Play(0.1);
    // Goes through all boons twice, first with live off and then with it on, under the same names.
    for (const bool live : {false, true})
        for (const BoonDef& boon : BoonSystem::Instance->Defs()) {
            BoonTip::Show(&boon, live);
            Sweep::Rest(0.5);
            sweep.Look(boon.id);
            // Each tip is taken down before the next boon's is shown.
            BoonTip::Hide();
        }
}

void ShowBoonList(Sweep& sweep) {
    sweep.OpenGame();
    BoonListPopup::Instance->Open();
    Sweep::Rest(0.4);
    sweep.Look();
    for (int row = 0; row < BoonListPopup::Instance->RowCount(); ++row) {
        // Details are opened one after another without closing the list, so each row's picture
        // still has the list behind it. The look before the loop has the list alone.
        BoonListPopup::Instance->OpenDetail(row);
        Sweep::Rest(0.3);
        sweep.Look(std::to_string(row));
    }
}

} // namespace

std::vector<SweepView> SweepViews::OfRuns() {
    using enum SweepView::Where;
    // A row is a view's name and what brings it about, then its exceptions, with the reason beside
    // them. An empty list only holds the place of one that isn't needed, so that a later one can
    // be given.
    return {
        {"shop", ShowShop},
        {"prices", ShowPrices},
        {"newcomer", ShowNewcomer},
        {"locks", ShowLockedUpgrades},
        {"names", ShowNames, {"RewardText"}},  // the outlines of tall letters meet those on the bar
        {"banners", ShowBanners},
        {"contribution", ShowContribution, {}, {}, Everywhere, {"Row"}},  // who has hit by now
        {"framerate", ShowFrameRate},
        {"door", ShowDoorRun},
        {"cards", ShowCards},
        {"boontips", ShowBoonTips, {"BoonTip"}},  // above the tray, on the strip
        {"boonlist", ShowBoonList, {"BoonList", "Detail"}, {}, Phones},  // as high as the field, and a card's details on it
    };
}

const std::vector<SweepView>& Sweep::Views() {
    // Built on the first call and kept until the program ends, so callers may hold on to the
    // reference.
    static const std::vector<SweepView> views = [] {
        std::vector<SweepView> all;
        // The order here is the order of the views: runs first, words last. The lists in the
        // braces live until the loop is done, and their rows are copied out.
        for (const auto& list : {SweepViews::OfRuns(), SweepViews::OfWindows(), SweepViews::OfScenes(), SweepViews::OfWords()}) {
            all.insert(all.end(), list.begin(), list.end());
        }
        return all;
    }();
    return views;
}

} // namespace Marrowvane
