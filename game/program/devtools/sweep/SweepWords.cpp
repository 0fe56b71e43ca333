// What the game says and points at, with its longest lines.

#include "devtools/sweep/Sweep.h"

#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "companion/TutorialDirector.h"
#include "companion/TutorialKeys.h"
#include "companion/TutorialSpot.h"
#include "cutlery/CutlerySpawner.h"
#include "garden/Garden.h"
#include "garden/GardenTally.h"
#include "garden/GardenView.h"
#include "hud/PotAscend.h"
#include "hud/RightPanelController.h"
#include "persistence/SaveData.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

namespace Keys = TutorialKeys;

// Those with the most letters. A text that is no key is shown as it is.
std::vector<std::string> Longest(std::string_view prefix, std::size_t count) {
    std::vector<std::string> texts = Loc::TextsWithPrefix(prefix);
    std::ranges::sort(texts, std::greater{}, [](const std::string& text) { return text.size(); });
    texts.resize(std::min(texts.size(), count));
    return texts;
}

// --- The hamster ---

// It is there, and there is little yet to distract from it.
SaveData FirstCycle() {
    SaveData save = Sweep::Everything();
    save.transcend = {};
    save.levelIndex = 30;
    save.gold = 8.8e8;
    save.runUpgrades.clear();
    for (auto& pieces : save.cutleryCounts) pieces.level = std::min(pieces.level, 3);
    return save;
}

void ShowBubbles(Sweep& sweep) {
    sweep.Open("SampleScene", FirstCycle());
    for (const std::string& line : Longest("divir.", 12)) {
        HamsterCompanion::Instance->Say(line, 60);
        Sweep::Rest(5);
        sweep.Look();
        GardenTally::Instance->Add({}, 8.88e88, 888'888'888, false);  // a harvest is counted meanwhile
        Sweep::Rest(0.3);
        sweep.Look("harvest");
        DiVirDialog::Hide();
    }
}

// A first game: the hamster asks for help in the middle of the screen, then leads to the first hop.
void ShowOpening(Sweep& sweep) {
    SaveData fresh;
    fresh.version = SaveData::CurrentVersion;
    fresh.seenTips = {std::string(Keys::Version)};
    sweep.Open("SampleScene", fresh);
    CutlerySpawner::HoldForIntro = true;
    Node::Create("Tutorial")->Add<TutorialDirector>();
    for (int i = 0; i < 100 && !DiVirDialog::Talking(); ++i) Sweep::Play(0.1);
    for (int line = 0; line < 9 && DiVirDialog::Talking(); ++line) {
        Sweep::Play(4);
        sweep.Look("talk");
        Sweep::PressAt(Screen::Size() / 2);
    }
    for (int i = 0; i < 100 && !TutorialSpot::Showing(); ++i) Sweep::Play(0.1);
    Sweep::Play(4);
    sweep.Look("throw");
}

// What is taught during a run, each with its frame.
void ShowLessons(Sweep& sweep) {
    sweep.Open("SampleScene", FirstCycle());
    RightPanelController& shop = *RightPanelController::Instance;
    const struct { std::string_view key; Node* at; } lessons[] = {
        {Keys::Ascend, PotAscend::Instance->SpotRect()}, {Keys::Shop, shop.FirstShopRow()}, {Keys::Upgrade, shop.UpgradeTabRect()}, {Keys::OpenUpgrades, shop.FirstShopRow()},
        {Keys::Jam, nullptr}, {Keys::Boss, nullptr}, {Keys::Click, nullptr}, {Keys::Flip, nullptr}, {Keys::Honey, nullptr},
    };
    for (const auto& [key, at] : lessons) {
        if (at) TutorialSpot::ShowSoft(at);
        HamsterCompanion::Instance->Say(key, 60);
        Sweep::Rest(4);
        sweep.Look(key);
        DiVirDialog::Hide();
        TutorialSpot::Hide();
    }
}

// And above the tree.
void ShowTreeLessons(Sweep& sweep) {
    SaveData save = FirstCycle();
    save.ascensionAwaitingReentry = true;
    save.treeLevels.clear();
    sweep.Open("SampleScene", save);
    Sweep::Rest(1);
    const auto tell = [&](std::string_view key, Node* at) {
        if (at) TutorialSpot::ShowSoft(at, true);
        DiVirDialog::Tip(nullptr, key, 60, {.portrait = true, .overCover = true});
        Sweep::Rest(4);
        sweep.Look(key);
        DiVirDialog::Hide();
        TutorialSpot::Hide();
    };
    tell("divir.tut.tree_buy", SkillTreeWindow::CheapestBuyableNode());
    for (const Keys::Feature& feature : Keys::Features) tell(feature.key, nullptr);
}

// --- Tips ---

void ShowGardenTips(Sweep& sweep) {
    sweep.OpenGame();
    for (const FruitKind kind : {FruitKind::Sugar, FruitKind::Frost, FruitKind::Honey, FruitKind::Fizzy, FruitKind::Bumper})
        for (const int slot : {0, 39}) {
            GardenView::Instance->ShowToast(Loc::T(Garden::TipKeyOf(kind)), slot);
            Sweep::Rest(0.5);
            sweep.Look(Garden::TipKeyOf(kind));
        }
}

} // namespace

std::vector<SweepView> SweepViews::OfWords() {
    return {
        {"bubbles", ShowBubbles, {"Bubble"}},  // beside its mouth is the pot's own line
        {"opening", ShowOpening},
        {"lessons", ShowLessons, {"Bubble"}},
        {"treelessons", ShowTreeLessons},
        {"gardentips", ShowGardenTips},
    };
}

} // namespace Marrowvane
