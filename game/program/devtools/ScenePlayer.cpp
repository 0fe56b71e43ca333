/*
 * Plays the running game by itself for a given time, as a script command, and prints how it went.
 * At each step Player looks at where the game stands and hands over to one part: the void, a scene
 * to watch, the tree between runs, or the field. On the field it moves a simulated finger through
 * the input feed, while purchases, cards and harvests go straight to the game's systems. The parts
 * share the clock of the step, the state of the button and the times at which something is due,
 * and they wait by returning early until such a time has come. PlayerChoices makes the decisions
 * about buying and picking.
 */
#include "devtools/ScenePlayer.h"

#include "engine/core/Files.h"
#include "engine/core/Records.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Camera.h"
#include "engine/script/Script.h"
#include "Scenes.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "boons/BoonCardOverlay.h"
#include "cutlery/CutleryInstance.h"
#include "devtools/PlayerChoices.h"
#include "garden/Garden.h"
#include "hud/PotAscend.h"
#include "input/TouchBrushes.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "persistence/SaveSystem.h"
#include "platform/FieldExit.h"
#include "platform/Moment.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "run/AscensionAdvice.h"
#include "run/AscensionSystem.h"
#include "run/EconomyManager.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "story/ending/EndingSequence.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "transcend/TranscendCeremony.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {
namespace {

// In seconds, as all times here.
constexpr double LongWait = 120;                  // with nothing to buy or choose: worth telling

// Fractions are cut off: 75.9 gives 1:15, and 3661 gives 1:01:01.
std::string Clock(double seconds) {
    const int whole = int(seconds);
    return whole < 3600 ? fmt::format("{}:{:02}", whole / 60, whole % 60) : fmt::format("{}:{:02}:{:02}", whole / 3600, whole / 60 % 60, whole % 60);
}

// One player for one call of the command. Everything it remembers between steps is in its fields,
// so a method that stops half-way has to leave them such that the next step can go on from there.
class Player {
public:
    Player(const PlayerHand& hand, std::string folder) : hand(hand), folder(std::move(folder)) { started = runStartedAt = decidedAt = Time::Real(); }
    void Play(double seconds) {
        for (const double end = Time::Real() + seconds; Time::Real() < end;) {
            // Read once for each step, so that all decisions within it compare with the same time.
            // Methods that wait in the middle go on with the old value.
            now = Time::Real();
            Step();
            // Gives the game its turn; without it the loop would go round with nothing changing.
            Script::Wait(0);
        }
        Tell("{} of play are over, at level {}", Clock(seconds), Level());
    }

private:
    // --- What is going on ---

    void Step() {
        // First, because every branch below returns, and events have to be noticed wherever the
        // game stands.
        Listen();
        // The void comes before the other checks, and only steps outside it forget the time of
        // arrival. That makes the next visit do its accounts and purchases again.
        if (TranscendCeremony::Now() == TranscendCeremony::Mode::Void) return VisitVoid();
        inVoidSince.reset();
        if (FieldExit::UnderWay() || StoryPictureOverlay::Busy() || Homeward::Now() >= Homeward::Phase::Seed) return Watch();
        // Between scenes the systems may be gone. The finger is raised, so that no press is
        // carried over into the next scene.
        if (!LevelController::Instance || !AscensionSystem::Instance) return Lift();
        if (AscensionSystem::Instance->AwaitingReentry()) return VisitTree();
        PlayField();
    }

    // He closes what waits for him, skips what may be skipped, and holds the pot when it asks for it.
    void Watch() {
        // These two keep the finger down, so they have to return before the Lift below.
        if (EndingSequence::Playing()) return LeadToTheSign();
        // Here the field is swept although the usual run isn't being played; BeginRun and the shop
        // stay out of it.
        if (Homeward::DrivesHops() && !StoryPictureOverlay::Busy()) return Sweep();
        Lift();
        if (now < nextPress) return;
        // One press in two seconds at most, however many steps go by.
        nextPress = now + 2;
        // When the pot is ready to be held, its action is called directly and no click is sent.
        if (PotAscend::HoldReady && PotAscend::HoldAction) return PotAscend::HoldAction();
        Input::Feed::MoveMouse(Screen::Size() / 2);
        Input::Feed::Button(0, true);
        // Button and key each stay down over a wait, so that the game gets to see them pressed
        // before they are released.
        Script::Wait(0);
        Input::Feed::Button(0, false);
        Input::Feed::Press(Key::Space, true);
        Script::Wait(0);
        Input::Feed::Press(Key::Space, false);
    }

    // Behind the credits the hamster follows the hand, and a sign in the lower right corner shows the way out.
    void LeadToTheSign() {
        Input::Feed::MoveMouse(Screen::Size() * Vec2{0.96f, 0.08f});
        // The press is sent only the first time; from then on the finger stays down and just the
        // position is sent again.
        if (!std::exchange(down, true)) Input::Feed::Button(0, true);
    }

    // --- The field ---

    void PlayField() {
        // An empty level means that no run is being counted, either at the start or after the last
        // one was ended.
        if (!level) BeginRun();
        // Looking comes before the check for being busy, since it is what makes him busy: a
        // purchase takes the finger off in this same step.
        if (now >= nextLook) Look();
        if (now < busyUntil) return Lift();
        Sweep();
    }

    // Compares squared distances, which gives the same order without a root. Pieces that aren't
    // grounded are passed over, and with none standing the answer is null.
    static const CutleryInstance* NearestStanding(Vec2 from) {
        const CutleryInstance* nearest = nullptr;
        float best = 0;
        for (const CutleryInstance* piece : CutleryInstance::Active) {
            if (!piece->IsGrounded()) continue;
            const float distance = (piece->GetNode().Position().XY() - from).SqrLength();
            if (nearest && distance >= best) continue;
            nearest = piece;
            best = distance;
        }
        return nearest;
    }

    // Where the finger wants to be. Rare things come first.
    std::optional<Vec2> Goal() const {
        if (HotTime::Instance && HotTime::Instance->JarOut()) return HotTime::Instance->JarPosition();
        // A flying sword is followed only until it has made as many flips as this hand manages: at
        // flips = 3 it is left alone from the third on. A sword that is ready is always worth
        // going to.
        if (const FlipSword* sword = FlipSword::Instance; sword && (sword->CurrentPhase() == FlipSword::Phase::Ready
            || (sword->CurrentPhase() == FlipSword::Phase::Flight && sword->Score().flips < hand.flips))) return sword->BladeCentre();
        if (const CutleryInstance* piece = NearestStanding(finger)) return piece->GetNode().Position().XY();
        return {};
    }

    // One step of the finger across the field. It is kept in world units and turned into a screen
    // position only when it is sent, so a moving camera doesn't shift it. Without a goal it stays
    // where it is, still pressed.
    void Sweep() {
        const Camera* camera = Camera::Main();
        if (!camera) return;
        // A portal needs a tap of its own, as the finger is usually down already. Inside the
        // dimension it is ignored.
        if (CrepeDimension::PortalOut() && !CrepeDimension::Active()) return Tap(CrepeDimension::Instance->PortalPosition());
        if (const auto goal = Goal()) {
            const Vec2 way = *goal - finger;
            // The step is never longer than the way that is left, so the finger stops on the goal
            // and doesn't swing around it.
            finger += way.Normalized() * std::min(way.Length(), hand.SpeedAfter(now - started) * float(Script::StepSeconds));
        }
        Input::Feed::MoveMouse(camera->WorldToScreen(finger));
        if (!down) {
            Input::Feed::Button(0, true);
            down = true;
            downSince = now;
        } else if (now - downSince > 0.2 && TouchBrushes::LiveBrushCount() == 0) {  // it came down on something else
            // After more than 0.2 s of pressing there is still no brush. The finger goes up and
            // moves to a random place in the field, and the next sweep presses there.
            Lift();
            const Rect& field = PlayfieldBounds::PlayfieldRect;
            finger = {Random::Range(field.Left(), field.Right()), Random::Range(field.Bottom(), field.Top())};
        }
    }

    void Lift() {
        // A release is sent only if a press is open, so this can be called at every step.
        if (std::exchange(down, false)) Input::Feed::Button(0, false);
    }

    void Tap(Vec2 world) {
        // A finger that is already down couldn't make a new press. The wait lets the release
        // arrive before the button goes down again.
        Lift();
        Script::Wait(0);
        finger = world;
        Input::Feed::MoveMouse(Camera::Main()->WorldToScreen(world));
        Input::Feed::Button(0, true);
        // Held for a twentieth of a second. The tap does its own press and release, so down stays
        // false and the next sweep starts a fresh press.
        Script::Wait(0.05);
        Input::Feed::Button(0, false);
        Script::Wait(0);
    }

    // --- Beside the field ---

    void Look() {
        // Set before anything else, so the next look is a second away whichever branch is taken.
        nextLook = now + PlayerChoices::LookEvery;
        if (now >= nextHarvest) Harvest();
        // While cards are showing nothing is bought. Otherwise up to four purchases are made, and
        // the first that fails ends the round.
        if (BoonCardOverlay::Showing()) TakeCard();
        else for (int i = 0; i < PlayerChoices::BuysALook && Buy(); ++i) Busy(PlayerChoices::BuySeconds);
        // With a flowing tree jam can be spent during the run too, and this takes no time from the
        // field.
        if (TranscendSystem::FlowingTree()) SpendJam();
        // The advice has to hold without a break for more than five seconds. If it lapses, the
        // time is forgotten and counting starts afresh. Whether it has been noted already is
        // passed along with the question.
        if (!AscensionAdvice::Given(advisedAt.has_value())) advisedAt.reset();
        else if (!advisedAt) advisedAt = now;
        else if (now - *advisedAt > PlayerChoices::Obedience && PotAscend::Instance && PotAscend::Instance->CanAscend()) EndRun();
    }

    // Times add up and don't overlap: four purchases at second 10 keep him busy until 10.4, 10.8,
    // 11.2 and at last 11.6.
    void Busy(double seconds) { busyUntil = std::max(busyUntil, now) + seconds; }

    // Called after each purchase, each card and at the end of a run. The gap since the last call
    // is told if it is longer than LongWait.
    void Decided() {
        if (const double wait = now - decidedAt; wait > LongWait) Tell("  nothing to buy or choose for {}, at level {}", Clock(wait), Level());
        decidedAt = now;
    }

    void Harvest() {
        nextHarvest = now + hand.harvestEvery;
        Garden* garden = Garden::Instance;
        int picked = 0;
        // Without a garden the loop doesn't run, and nothing counts as picked. Only a real harvest
        // costs time.
        for (int slot = 0; garden && slot < Garden::MaxPlants; ++slot) picked += garden->TryHarvest(slot);
        if (picked > 0) Busy(PlayerChoices::HarvestSeconds);
        // Tickets beyond the most for one pull wait for the next harvest.
        if (RelicSystem* relics = RelicSystem::Instance; relics && relics->Tickets() > 0) relics->Pull(std::min(relics->Tickets(), RelicSystem::MostAtOnce));
    }

    void TakeCard() {
        const BoonSystem::Offer& offer = BoonCardOverlay::Instance->Offered();
        // An offer not seen before starts the time for reading. Later looks find the same offer
        // and leave that time alone.
        if (offer != readOffer) {
            readOffer = offer;
            cardAt = now + PlayerChoices::CardSeconds;
        }
        if (now < cardAt) return;
        const int card = PlayerChoices::Card(*offer);
        const BoonDef* def = card < 0 ? nullptr : offer->cards[std::size_t(card)];
        // If there is no card left or the pick is refused, the offer stays noted, and the next
        // look tries again without reading anew.
        if (!def || !BoonCardOverlay::Instance->TryPick(card, false)) return;
        ++cards;
        // Forgotten after a pick, so that whatever is shown next gets its full reading time, even
        // if it is the same offer.
        readOffer.reset();
        Decided();
    }

    // Counts one purchase even when the shop sold ten levels at once. False tells Look to stop
    // buying.
    bool Buy() {
        if (!PlayerChoices::Buy(*UpgradeSystem::Instance, EconomyManager::Instance->Gold())) return false;
        ++purchases;
        Decided();
        return true;
    }

    // --- Runs ---

    static int Level() { return LevelController::Instance ? LevelController::Instance->LevelIndex() + 1 : 0; }

    void BeginRun() {
        level = LevelController::Instance;
        runStartedAt = decidedAt = now;
        // Due at once: the first look and the first harvest come in the very step that begins the
        // run.
        nextLook = nextHarvest = now;
        purchases = cards = 0;
        // Kept from the start, because the best level rises during the run and Listen needs the
        // old one to tell when it was passed.
        bestBefore = LevelController::Instance->BestLevelIndex();
        firstNew = -1;
        marks.clear();
        advisedAt.reset();
        finger = PlayfieldBounds::PlayfieldRect.Centre();
    }

    // The order matters. The last wait and the run are told while the level and the jam can still
    // be read; then the finger goes up and the game gets a turn to see it. Only after that does
    // the ascension start. The emptied level makes the next step on the field begin a new run.
    void EndRun() {
        Decided();
        TellRun();
        Lift();
        Script::Wait(0);
        level = nullptr;
        PotAscend::Instance->StartAscension();
    }

    void TellRun() {
        ++runs;
        std::string course;
        // Each mark is written as time and level, so level 12 after half a minute reads 0:30:12.
        for (const auto& [seconds, at] : marks) course += fmt::format(" {}:{}", Clock(seconds), at);
        Tell("run {} to level {} in {}; first new {}, {} bought, {} cards, jam {:.3g};{}", runs, Level(), Clock(now - runStartedAt),
             firstNew < 0 ? "never" : Clock(firstNew), purchases, cards, double(AscensionSystem::Instance->JamIfAscendNow()), course);
    }

    static int SpendJam() { return PlayerChoices::SpendJam(*SkillTreeSystem::Instance, *AscensionSystem::Instance); }

    // Comes back at every step while the tree is open. The first time it spends the jam and sets
    // the time of leaving; after that it only waits for it.
    void VisitTree() {
        Lift();
        level = nullptr;
        SkillTreeWindow* window = SkillTreeWindow::Instance;
        if (!window || !SkillTreeWindow::PanelOpen()) return;
        if (!leaveTreeAt) {
            const std::int64_t jam = AscensionSystem::Instance->Jam();
            // Asked before any jam is spent, or the ranks would eat up what the last node costs.
            if (AscensionAdvice::PaysForTheVoid(jam)) return HoldLastNode();
            // Runs are counted from the last visit to the void. With 25 of them behind him he
            // gives up the door, and then buys and goes on as usual.
            if (VoidDoors::InAny() && runs - runsBefore >= PlayerChoices::PatienceWithADoor) {
                Tell("gives up the door");
                VoidDoors::GiveUp();
            }
            const int bought = SpendJam();
            Tell("  {} ranks for {:.3g} jam", bought, double(jam - AscensionSystem::Instance->Jam()));
            leaveTreeAt = now + PlayerChoices::TreeSeconds(bought);
        }
        if (now < *leaveTreeAt) return;
        // Cleared before leaving, so that the next visit spends its jam again.
        leaveTreeAt.reset();
        window->OnAscendClicked();
    }

    static void HoldLastNode() {
        Input::Feed::MoveMouse(Screen::Size() / 2);
        Input::Feed::Button(0, true);
        Script::Wait(0);
        TranscendCeremony::Instance->BeginHold(&SkillTreeWindow::Instance->GetNode());
        // A tenth of a second longer than the hold, so that the button doesn't go up before it is
        // complete.
        Script::Wait(double(TranscendStage::Hold) + 0.1);
        Input::Feed::Button(0, false);
        Script::Wait(0);
    }

    // --- The void ---

    void VisitVoid() {
        Lift();
        // Accounts and purchases belong to the first step of a visit. The steps after it only wait
        // for the minute to pass.
        if (!inVoidSince) {
            inVoidSince = now;
            if (level) TellRun();  // a door's goal ended it
            level = nullptr;
            leaveTreeAt.reset();
            const TranscendSave& state = TranscendSystem::State;
            Tell("journey {} ended at level {}, after {} and {} runs{}{}; dust {:.4g}", state.count, state.lastDepth, Clock(state.lastCycleSeconds), runs - runsBefore,
                 door.empty() ? "" : ", behind door ", door, state.gainDust);
            // Only after the journey and the run that ended it have been told, since both lines
            // are reckoned from the old count.
            runsBefore = runs;
            // Saved before stars and dust are spent, so the file shows the state on arrival.
            if (!folder.empty()) Save(fmt::format("void-{}", state.count));
            // The levels before buying, to be compared with those after it.
            const IdLevels before = state.shop;
            const int stars = PlayerChoices::SpendStars();
            const int items = PlayerChoices::SpendDust();
            std::string what;
            for (const IdLevelEntry& entry : state.shop) {
                const auto old = std::ranges::find(before, entry.id, &IdLevelEntry::id);
                // An item that wasn't there before counts from level 0. A rise from 2 to 5 is
                // written as ×3, a rise by one as the name alone.
                if (const int more = entry.level - (old == before.end() ? 0 : old->level)) what += fmt::format(" {}{}", entry.id, more > 1 ? fmt::format("×{}", more) : "");
            }
            Tell("  {} stars spent, {} things for dust:{}", stars, items, what);
            PlayerChoices::PickDoor();
            // The door of the journey to come. It replaces the old one only now, because the
            // report above names the door just played.
            door = state.nextDoor;
            // After the door has been picked, so that purchases and door are stored together.
            SaveSystem::Instance->PersistTranscend();
        }
        if (now - *inVoidSince < PlayerChoices::VoidSeconds) return;
        TranscendCeremony::Instance->Stage()->Void()->OnOriginLeave();
    }

    // --- Telling ---

    template <class... Args> void Tell(fmt::format_string<Args...> text, Args&&... args) const {
        fmt::print("{:>8}  {}\n", Clock(now - started), fmt::format(text, std::forward<Args>(args)...));
        std::fflush(stdout);
    }

    // Each event is told the first time it is true and remembered from then on. What is already
    // true while the clock still shows the starting time is remembered in silence, as it comes
    // from the save and not from this play.
    void Once(std::string_view what, bool is) {
        if (!is || std::ranges::find(seen, what) != seen.end()) return;
        seen.emplace_back(what);
        if (now > started) Tell("*** {}", what);
    }

    void Listen() {
        constexpr double Marks[] = {15, 30, 60, 120, 240, 480, 960};
        // Without a counted run there is no start to measure from, so marks and levels wait for
        // BeginRun.
        if (const LevelController* fruit = LevelController::Instance; fruit && level) {
            // Set once in a run, at the first level above the old best; -1 means that it hasn't
            // happened.
            if (firstNew < 0 && fruit->BestLevelIndex() > bestBefore) firstNew = now - runStartedAt;
            // The number of marks so far is also the index of the next one, and the check of the
            // size keeps it within the table. One mark at most is added in a step.
            if (marks.size() < std::size(Marks) && now - runStartedAt >= Marks[marks.size()]) marks.emplace_back(Marks[marks.size()], Level());
            // Level indices start at 0, so -1 as the best stands for no fruit yet.
            Once("first fruit falls", fruit->BestLevelIndex() >= 0);
            Once("first boss falls", fruit->BestLevelIndex() >= fruit->Table()->NextBossAfter(-1));
            Once("last fruit of the road", fruit->BestLevelIndex() >= fruit->Table()->Count() - 1);
        }
        Once("garden", SkillTreeSystem::Instance && SkillTreeSystem::Instance->GardenUnlocked());
        Once("first relic", RelicSystem::Instance && RelicSystem::Instance->TotalOwned() > 0);
        Once("first transcend", TranscendSystem::Count() > 0);
        Once("first door cleared", VoidDoors::IsCleared(TranscendSystem::ForkDoor));
        Once("second door cleared", VoidDoors::IsCleared(TranscendSystem::BossDoor));
        Once("gate broken", TranscendSystem::Gate());
        Once("third door cleared", VoidDoors::IsCleared(TranscendSystem::BladeDoor));
        Once("last door opens", TranscendSystem::Doors.back().Open());
        Once("ending", EndingSequence::Playing());
        Once("last door cleared", VoidDoors::IsCleared(TranscendSystem::HomewardDoor));
    }

    // As it lies on the disk.
    void Save(const std::string& name) const {
        // Lets waiting writes finish first; otherwise an older state could be read back.
        SaveStore::Drain();
        Files::Replace(folder + "/" + name + ".json", SaveStore::Get(SaveSlots::CurrentKey()).value_or(""), Files::Safety::Quick);
    }

    // Only a reference, so the hand has to outlive the player; Quick and Easy are static and do.
    const PlayerHand& hand;
    std::string folder, door;
    // Points on the clock of Time::Real, not lengths. A zero lies in the past and so means due at
    // once.
    double now = 0, started, runStartedAt, decidedAt, busyUntil = 0, nextLook = 0, nextHarvest = 0, nextPress = 0, cardAt = 0, downSince = 0;
    // Empty means that it isn't under way: no advice standing, no jam spent in this visit to the
    // tree, not in the void.
    std::optional<double> advisedAt, leaveTreeAt, inVoidSince;
    Vec2 finger;
    // Whether a press by Sweep or LeadToTheSign is still open. Taps and clicks that release their
    // own button don't touch it.
    bool down = false;
    Ref<LevelController> level;  // of the run that he plays
    BoonSystem::Offer readOffer;
    // The first two count over the whole play, purchases and cards within one run.
    int runs = 0, runsBefore = 0, purchases = 0, cards = 0, bestBefore = -1;
    double firstNew = -1;
    std::vector<std::pair<double, int>> marks;
    std::vector<std::string> seen;
};

// Checks all the arguments before playing, so a wrong hand, time or folder ends the command with a
// message at once and not hours later.
void Play(const Script::Arguments& arguments) {
    const std::string& name = arguments.Text(0);
    const PlayerHand* hand = name == PlayerChoices::Quick.name ? &PlayerChoices::Quick : name == PlayerChoices::Easy.name ? &PlayerChoices::Easy : nullptr;
    if (!hand) throw Script::Failure("the hands are quick and easy");
    const auto seconds = PlayerChoices::ReadTime(arguments.Text(1));
    if (!seconds) throw Script::Failure("write a time such as 3h, 90m or 600s");
    // Without a third argument the folder stays empty, and then no saves are written.
    const std::string folder = arguments.Count() > 2 ? Files::FullPath(arguments.Text(2)) : "";
    if (!folder.empty())
        if (const Files::Result made = Files::MakeFolder(folder); !made) throw Script::Failure(made.error);
    Player(*hand, folder).Play(*seconds);
}

} // namespace

// Makes the command known to the scripts; nothing is played until one of them calls it.
void ScenePlayer::Offer() { Script::Add("play", "HAND TIME [FOLDER]", Script::When::Running, Play); }

} // namespace Marrowvane
