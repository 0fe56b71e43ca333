/*
 * Drives the running game by script commands: it feeds keys and clicks or calls the systems
 * directly to start a moment, then waits for its end and compares the progress with what was there
 * before. The commands share two values: the progress last remembered as earned, and the first
 * breach of the rule about modal things, which a handler on the shown frames writes. "bring"
 * refreshes the first if the game rests, and "check" compares with it and renews it, so a check
 * judges what was lost since then. Flashes are measured apart from this: "watch" begins and "calm"
 * judges.
 */
#include "devtools/ScriptedMoments.h"

#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/script/Script.h"
#include "Scenes.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "boons/BoonCardOverlay.h"
#include "devtools/flashes/FlashMeter.h"
#include "hud/PotAscend.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "persistence/SaveSystem.h"
#include "platform/FieldExit.h"
#include "platform/TimeDirector.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "relics/RelicCollectionWindow.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "settings/LanguageSwitch.h"
#include "settings/SettingsOverlay.h"
#include "story/ending/EndingSequence.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "transcend/TranscendCeremony.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {
namespace {

using Script::Failure;
using Script::Wait;

// --- The player's hand ---

void Press(Key key) {
    for (const bool down : {true, false}) {
        // Down and up are fed with a wait after each, so the game gets to run while the key is
        // held.
        Input::Feed::Press(key, down);
        Wait(0);
    }
}

void Hold(Vec2 screen, double seconds) {
    Input::Feed::MoveMouse(screen);
    Input::Feed::Button(0, true);
    Wait(seconds);
    Input::Feed::Button(0, false);
    Wait(0);
}
void Click(Vec2 screen) { Hold(screen, 0); }
void Click(const Node* node) {
    // A missing or inactive node is passed over without a word, so a caller who needs the click to
    // work has to look at its effect, as ExpectInput does after BeginNextRun.
    if (node && node->Active()) Click(node->WorldRect().Centre());
}

// --- Moments ---

void ReachBoss() {
    CrepeDimension::EndNow();  // a level that is reached inside would be gone outside
    LevelController* level = LevelController::Instance;
    // Without a level, a table or a further boss this is -1 and the level stays as it is.
    const int boss = level && level->Table() ? level->Table()->NextBossAfter(level->LevelIndex()) : -1;
    if (boss >= 0) level->SetLevel(boss);
}

void KillFruit() {
    // Twice the full health, so that the blow doesn't depend on how much is left.
    if (LevelController* level = LevelController::Instance) level->TakeDamage(level->MaxHp() * 2);
}

void OpenPortal() {
    if (HotTime::Instance) HotTime::Instance->ClearNow();  // it would wait for the end of these
    if (FlipSword::Instance) FlipSword::Instance->ClearNow();
    if (CrepeDimension::Instance) CrepeDimension::Instance->RequestOpen();
    // Opening is only requested above. EnterPortal looks after this wait whether the portal is
    // really out, and clicks nothing if it isn't.
    Wait(0.5);
}

void EnterPortal() {
    OpenPortal();
    if (CrepeDimension::PortalOut() && Camera::Main()) Click(Camera::Main()->WorldToScreen(CrepeDimension::Instance->PortalPosition()));
}

void OfferCards() {
    if (!BoonSystem::Instance) return;
    BoonSystem::Instance->DebugGrantPending(2);
    Wait(2);
}

void PickLegend() {
    BoonSystem* boons = BoonSystem::Instance;
    if (!boons || !BoonCardOverlay::Instance) return;
    std::vector<std::string> legends;
    for (const BoonDef& boon : boons->Defs())
        if (boon.rarity == BoonRarity::Legendary) legends.push_back(boon.id);
    if (legends.empty()) return;
    // The card is forced through the save data: the present state is exported, only the offer is
    // replaced by one legend with one pick left, and the whole is imported again. Exporting first
    // keeps everything else the boons hold. With a single card on offer, index 0 is the legend.
    SaveData save;
    boons->Export(save);
    save.boonOffer = {legends[std::size_t(Random::Range(0, int(legends.size())))]};
    save.boonOfferTaken.clear();
    save.boonOfferPicksLeft = 1;
    boons->Import(save);
    Wait(1);
    BoonCardOverlay::Instance->TryPick(0, false);
}

void GrantRelic() {
    RelicSystem* relics = RelicSystem::Instance;
    if (relics) relics->Grant(relics->Defs()[std::size_t(Random::Range(0, int(relics->Defs().size())))].id, 0);
}

void EndRun() {
    if (PotAscend::Instance && PotAscend::Instance->CanAscend()) PotAscend::Instance->StartAscension();
}

void BeginNextRun() {
    // This goes through the real button, so ExpectInput can tell from it whether a click still
    // begins the next run.
    if (AscensionSystem::Instance && AscensionSystem::Instance->AwaitingReentry()) Click(&SkillTreeWindow::Instance->ascendButton->GetNode());
}

void ReachDoorsGoal() {
    if (TranscendCeremony::Active() || !AscensionSystem::Instance || AscensionSystem::Instance->AwaitingReentry()) return;
    TranscendSystem::State.activeDoor = TranscendSystem::ForkDoor;
    VoidDoors::GoalReached = true;
}

void HoldLastNode() {
    if (!SkillTreeWindow::Instance || FieldExit::UnderWay()) return;
    SkillTreeWindow::Instance->Open();
    Wait(0.2);
    // The hold is begun by a direct call, so the place of the node on the screen doesn't matter,
    // but the button is already down by then. It is let go a tenth of a second after the full
    // length of the hold, so that the release can't cut it short.
    Input::Feed::MoveMouse(Screen::Size() / 2);
    Input::Feed::Button(0, true);
    Wait(0);
    TranscendCeremony::Instance->BeginHold(&SkillTreeWindow::Instance->GetNode());
    Wait(double(TranscendStage::Hold) + 0.1);
    Input::Feed::Button(0, false);
}

bool InVoid() { return TranscendCeremony::Now() == TranscendCeremony::Mode::Void; }

void LeaveVoid() {
    if (InVoid()) TranscendCeremony::Instance->Stage()->Void()->OnOriginLeave();
}

void PlayEnding() {
    if (LevelController::Instance && !FieldExit::UnderWay() && !StoryPictureOverlay::Busy()) EndingSequence::Play(true, {}, {}, true);
}

// The table below holds plain function pointers, which can't carry a number along, so each picture
// gets a function of its own.
template <int picture> void Reveal() { StoryPictureOverlay::Reveal(picture, {}); }

// The names are what a script writes after "bring". The lambdas capture nothing, which is what
// lets them turn into function pointers.
constexpr struct {
    std::string_view name;
    void (*begin)();
} Moments[] = {
    {"ascension", EndRun}, {"boss", [] { ReachBoss(); KillFruit(); }}, {"cards", OfferCards}, {"crepe", EnterPortal}, {"door", ReachDoorsGoal},
    {"ending", PlayEnding}, {"flip", [] { if (FlipSword::Instance) FlipSword::Instance->DebugFlip(); }}, {"fruit", KillFruit},
    {"honey", [] { if (HotTime::Instance) HotTime::Instance->TriggerNow(); }}, {"legend", PickLegend},
    {"peek", [] { TranscendCeremony::OpenPeek(); }}, {"picture", Reveal<1>}, {"picture 2", Reveal<2>},
    {"picture 4", Reveal<4>}, {"planets", Reveal<3>}, {"portal", OpenPortal}, {"relic", GrantRelic},
    {"run", BeginNextRun}, {"sword", [] { if (FlipSword::Instance) FlipSword::Instance->RequestSummon(); }}, {"transcend", HoldLastNode}, {"way back", LeaveVoid},
};

// --- Disturbances ---

// A phone ends the program while the player looks elsewhere, and it is started again.
void EndInBackground() {
    // The order matters: the game hears of the pause first, then pending saves are drained, and
    // only then does everything start anew. A restart before the drain could let the new scene
    // read an older save.
    Application::TellPaused(true);
    SaveStore::Drain();
    Frame::Restart();
    Scenes::Load(GameplayScene);
    Wait(0.5);
}

// To the title and back, if the menu can be opened now.
void VisitTitle() {
    constexpr double BehindTheCurtain = 4;
    if (!SettingsOverlay::Instance) return;
    Press(Key::Escape);
    // The key may have closed something else or done nothing. Then the visit is dropped without a
    // failure.
    if (!SettingsOverlay::PopupOpen()) return;
    SettingsOverlay::Instance->ToTitle();
    Wait(BehindTheCurtain);
    Scenes::Load(GameplayScene);
    Wait(0);
}

// --- What must always hold ---

SaveData OnDisk() {
    // Drained first, so that a save still under way is part of what is read. A save that is
    // missing or can't be parsed counts as an empty one, which WhatIsLost then reports as a loss
    // if anything had been earned.
    SaveStore::Drain();
    int version = 0;
    std::string error;
    return SaveSystem::Parse(SaveStore::Get(SaveSlots::CurrentKey()).value_or(""), version, error).value_or(SaveData());
}
SaveData Earned() { return SaveSystem::Instance && !TranscendCeremony::Active() ? SaveSystem::Instance->Record() : OnDisk(); }

std::int64_t Sum(const IdLevels& levels) {
    std::int64_t sum = 0;
    for (const auto& entry : levels) sum += entry.level;
    return sum;
}

// What an ascension or a transcend takes may be gone after one, and what was spent after a purchase.
std::string WhatIsLost(const SaveData& before, const SaveData& now) {
    // The rules go from what lasts longest to what goes first. Whenever a greater reset explains
    // all that follows, the method returns early with nothing lost, so moving a line changes what
    // a reset may take.
    if (now.transcend.count < before.transcend.count) return "a transcend";
    const bool shopped = Sum(now.transcend.shop) > Sum(before.transcend.shop) || now.transcend.owned.size() > before.transcend.owned.size();
    if (!shopped && now.transcend.dust < before.transcend.dust) return "dust";
    if (now.highestLevelIndex < before.highestLevelIndex) return "the record";
    // A transcend from 1 to 2 that sets the ascensions from 5 to 0 ends here without a loss. Dust
    // and the record are judged above, so they have to survive it.
    if (now.transcend.count > before.transcend.count) return {};
    if (now.totalAscensions < before.totalAscensions) return "an ascension";
    if (Sum(now.relics) < Sum(before.relics)) return "a relic";
    if (Sum(now.treeLevels) < Sum(before.treeLevels)) return "the tree";
    // Jam is compared only while the tree stayed the same. If the tree goes from 10 to 11, jam may
    // fall from 300 to 50; if it stays at 10, the same fall is a loss.
    if (Sum(now.treeLevels) == Sum(before.treeLevels) && now.jam < before.jam) return "jam";
    if (now.totalAscensions > before.totalAscensions) return {};
    if (now.levelIndex < before.levelIndex) return "a level";
    if (Sum(now.cutleryCounts) < Sum(before.cutleryCounts)) return "cutlery";
    // One purchase of any kind excuses any fall in gold; the price isn't compared.
    const bool bought = Sum(now.cutleryCounts) > Sum(before.cutleryCounts) || Sum(now.runUpgrades) > Sum(before.runUpgrades)
        || now.upgradesUnlocked > before.upgradesUnlocked;
    return !bought && now.gold < before.gold ? "gold" : "";
}

// WatchFrame takes the " and " between two names as the sign that two things are open, so no
// single name may contain it.
std::string Modals() {
    std::string open;
    const auto add = [&](bool is, const char* name) {
        if (is) open += (open.empty() ? "" : " and ") + std::string(name);
    };
    add(AscensionCeremony::Active(), "the ascension");
    // The menu over the stage and a story picture may lie on top of the ceremony, so it isn't
    // counted along with them.
    add(TranscendCeremony::Covering() && !SettingsOverlay::OverStage() && !StoryPictureOverlay::Busy(), "the way into the void");
    add(EndingSequence::Playing(), "the ending");
    add(SettingsOverlay::PopupOpen(), "the menu");
    add(RelicCollectionWindow::IsOpen(), "the collection");
    add(StoryPictureOverlay::IsOpen() && !SettingsOverlay::PopupOpen(), "a picture");
    return open;
}

std::string broken;  // the first rule that was, since the last check

void WatchFrame() {
    const std::string open = Modals();
    // Only the first breach is kept, until Check takes it out; later ones are often just its
    // consequences.
    if (broken.empty() && open.find(" and ") != open.npos) broken = open + " are there at once";
}

void Watch() {
    // Removed first, so that another call doesn't add the handler twice.
    Frame::Show.Remove(WatchFrame);
    if (Script::Running()) Frame::Show.Add(WatchFrame);
}

bool InGame() { return LevelController::Instance != nullptr; }
bool Rests() { return !FieldExit::UnderWay() && !StoryPictureOverlay::Busy(); }

void CloseWindows() {
    if (!InGame()) return;
    // The limit keeps a window that ignores the key from holding the script forever; the test
    // below then turns it into a failure.
    for (int i = 0; i < 6 && (SettingsOverlay::PopupOpen() || RelicCollectionWindow::IsOpen()); ++i) Press(Key::Escape);
    if (SkillTreeWindow::PanelOpen()) SkillTreeWindow::Instance->Close();  // between two runs it stays
    if (SettingsOverlay::PopupOpen() || RelicCollectionWindow::IsOpen()) throw Failure("the back key doesn't close the windows");
}

// Whatever plays comes to its end; the player only closes what waits for him.
void LetItEnd() {
    constexpr double Longest = 150, EveryNow = 2;
    constexpr int MostCards = 3;  // of which some may be taken already
    Wait(0.5);  // a scene that was just loaded may open in the void
    // The time is tested before each round, so the rounds at 0, 2 and so on up to 150 still run
    // and the one at 152 fails. Waits inside the keys and clicks aren't counted.
    for (double waited = 0; !Rests(); waited += EveryNow) {
        if (waited > Longest) throw Failure(Modals() + " never ends");
        Jobs::FinishAll();  // pictures are painted by the clock on the wall
        Wait(EveryNow);
        if (SettingsOverlay::PopupOpen() || TranscendCeremony::Peeking()) Press(Key::Escape);  // all else waits for them
        if (StoryPictureOverlay::Busy() && !StoryPictureOverlay::IsOpen() && !FieldExit::UnderWay()) {  // it waits for a free screen
            CloseWindows();
            BeginNextRun();
        }
        LeaveVoid();
        // A card that can't be taken returns false and the next is tried, so at most one is picked
        // in a round.
        for (int card = 0; card < MostCards; ++card)
            if (BoonCardOverlay::Showing() && BoonCardOverlay::Instance->TryPick(card, false)) break;
        Press(Key::Space);
    }
}

void ExpectInput() {
    if (!InGame()) return;
    if (AscensionSystem::Instance->AwaitingReentry()) {
        Wait(1);
        BeginNextRun();
        if (AscensionSystem::Instance->AwaitingReentry()) throw Failure("the next run can't be begun");
    }
    Wait(2);
    if (!Rests()) return;  // something new has begun by itself
    Click(SettingsOverlay::Instance->PauseButton());
    if (!SettingsOverlay::PopupOpen()) throw Failure("the pause button doesn't open the menu");
    CloseWindows();
    const double before = Time::Now();
    Wait(3);
    // Asked again, because something that began in these three seconds may rightly hold the clock.
    if (Rests() && Time::Now() == before) throw Failure("the game stands still");
}

void ExpectPicture() {
    if (!Picture::Available()) return;
    constexpr int Dark = 12;
    int brightest = 0;
    // The lambda writes into a local variable, so the capture must be over before this method
    // returns; the wait below gives it a frame. Every 97th pixel is enough: one with (0, 0, 40)
    // gives 40 and passes.
    Picture::Capture([&](int, int, std::span<const Color32> pixels) {
        for (std::size_t i = 0; i < pixels.size(); i += 97) brightest = std::max({brightest, int(pixels[i].r), int(pixels[i].g), int(pixels[i].b)});
    });
    Wait(0);
    if (brightest <= Dark) throw Failure("the picture is black");
}

void ExpectCalm() {
    const FlashMeter::Reading seen = FlashMeter::Watched();
    // Without this, a script that forgot "watch" would pass as calm.
    if (seen.pictures == 0) throw Failure("nothing was watched");
    if (!seen.Calm()) throw Failure(fmt::format("it flashes: {} turns within a second, {:.0f} % of the screen with too many", seen.turns, seen.share * 100));
}

// It starts out empty, so a check before the first "bring" finds nothing lost.
SaveData earned;

void Check() {
    LetItEnd();
    CloseWindows();
    // Taken before ExpectInput, which may begin the next run and lets the game play on. What that
    // changes goes into the new value below instead of being judged.
    const SaveData now = Earned();
    if (const std::string lost = WhatIsLost(earned, now); !lost.empty()) throw Failure(lost + " is lost");
    ExpectPicture();
    ExpectInput();
    earned = Earned();
    // Emptied as it is thrown, so the next check starts afresh. If an earlier rule fails, the
    // breach stays for the next check.
    if (!broken.empty()) throw Failure(std::exchange(broken, {}));
}

void BringMoment(const Script::Arguments& arguments) {
    // While something still plays, the older value stands, so a moment brought on top of another
    // is judged from before both.
    if (Rests()) earned = Earned();
    if (!ScriptedMoments::Bring(arguments.Text(0))) throw Failure("there is no moment \"" + arguments.Text(0) + "\"");
    if (AscensionCeremony::Active()) earned = Earned();  // coins in the air fall away with the run
}

} // namespace

bool ScriptedMoments::Bring(std::string_view name) {
    // The struct of the table has no name, so its type is taken from an element to point at the
    // member.
    const auto moment = std::ranges::find(Moments, name, &std::remove_cvref_t<decltype(Moments[0])>::name);
    if (moment == std::end(Moments)) return false;
    // True means only that the name is known. Outside the game and the void nothing begins, and
    // many moments also do nothing if their own conditions aren't met.
    if (InGame() || InVoid()) moment->begin();
    return true;
}

void ScriptedMoments::Offer() {
    using Script::When;
    Application::BeforeFirstScene(Watch);
    Script::Add("bring", "MOMENT", When::Running, BringMoment);
    Script::Add("speak", "CODE", When::Running, [](const Script::Arguments& a) { LanguageSwitch::Apply(a.Text(0)); Wait(0); });
    Script::Add("leave", "", When::Running, [](const Script::Arguments&) { VisitTitle(); });
    Script::Add("kill", "", When::Running, [](const Script::Arguments&) { EndInBackground(); });
    Script::Add("check", "", When::Running, [](const Script::Arguments&) { Check(); });
    Script::Add("watch", "", When::Running, [](const Script::Arguments&) { FlashMeter::Watch(); });
    Script::Add("calm", "", When::Running, [](const Script::Arguments&) { ExpectCalm(); });  // since then
}

} // namespace Marrowvane
