/*
 * Plays the game's rules without a window, in small steps of simulated time, and notes when things
 * happened. Play moves the clock, lands the pieces that are due, lets garden, rings and events go
 * on, and then, unless the player is busy, sweeps, harvests and shops. Shopping can end in an
 * ascension, which records the run and goes through the tree to a cleared field. A save goes in
 * through Continue before Play; Report turns the records into tables.
 */
#include "devtools/SimulatedPlayer.h"

#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "garden/Garden.h"
#include "landing/LandingResolver.h"
#include "persistence/SaveSystem.h"
#include "platform/TimeDirector.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionAdvice.h"
#include "run/AscensionSystem.h"
#include "run/AutoBuyer.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/UpgradeSystem.h"

#include <algorithm>

namespace Marrowvane {

namespace {

// Minutes aren't folded into hours, and fractions are cut off: 7325.9 seconds give 122:05. A
// negative time means that it hasn't come.
std::string Clock(double seconds) { return seconds < 0 ? std::string("never") : fmt::format("{}:{:02}", int(seconds) / 60, int(seconds) % 60); }

constexpr double FrameSeconds = 1 / 60.0;  // the finger looks for a new goal so often
constexpr double Boredom = 200;            // with nothing to decide

} // namespace

SimulatedPlayer::SimulatedPlayer(const RunSystems& run, std::uint64_t seed, const PlayerHand& hand) : run(run), hand(hand) {
    Random::Seed(seed);
    now = started = withoutChoice.since = withoutNewFruit.since = Time::Real();
    // Reach writes a moment while it is negative, so the first time stands.
    std::fill(std::begin(moments), std::end(moments), -1);
    finger = Field.Centre();
    LandingResolver::SpecialsWarned = true;  // they are estimated here
    drawer = run.level->GetNode().Add<CutlerySpawner>();
    drawer->cutlery = run.upgrades->Table();
    honey = run.level->GetNode().Add<HotTime>();
    sword = run.level->GetNode().Add<FlipSword>();
    crepe = run.level->GetNode().Add<CrepeDimension>();
    boons = run.level->GetNode().Add<BoonSystem>();
    relics = run.level->GetNode().Add<RelicSystem>();
    garden = run.level->GetNode().Add<Garden>();
    // These handlers hold this, so the player must stay where he is, neither copied nor moved, as
    // long as the garden and the level can call them.
    garden->OnSpecialFired.Add(nullptr, [this](int, FruitKind kind) { OnSpecialFruit(kind); });
    run.level->OnKillResolved.Add(nullptr, [this](const LevelController::KillInfo& kill) { OnKill(kill.index, kill.isBoss); });
    rings.FillForks = [this](std::vector<Vec2>& standing) {
        for (const Piece& piece : pieces)
            if (Stands(piece)) standing.push_back(piece.at);
    };
    PutPiecesOut();
    Busy(hand.opening);
}

// Loads the systems, then makes up for where the save was taken: in the void or at the tree, he
// finishes that visit before he plays. VisitVoid leaves the ascension waiting for reentry, so the
// tree comes after it.
void SimulatedPlayer::Continue(const SaveData& save) {
    TranscendSystem::Import(save.transcend);
    run.tree->LoadLevels(save.treeLevels);
    run.upgrades->LoadLevels(save.cutleryCounts, save.runUpgrades);
    run.economy->LoadGold(save.gold);
    run.ascension->LoadState(save.jam, save.ascensionAwaitingReentry, save.totalAscensions);
    run.level->LoadState(save.levelIndex, save.levelCurrentHp, save.bestLevelIndex);
    relics->Import(save), garden->Import(save), boons->Import(save);
    // Indices count from 0 and depths from 1: a best index of 4 means 5 levels.
    deepestEver = std::max(save.bestLevelIndex + 1, TranscendSystem::BestDepth());
    LookBack();
    if (save.transcend.inVoid) VisitVoid();
    if (run.ascension->AwaitingReentry()) VisitTree();
    PutPiecesOut();
}

void SimulatedPlayer::Play(double seconds) {
    for (const double end = now + seconds; now < end;) {
        AdvanceTo(now + StepSeconds);
        while (!landings.empty() && landings.front().at <= now) {
            // Landing's < is turned round, so the front of the heap is the earliest. pop_heap
            // moves it to the back, where it is copied and removed before Land runs; the heap is
            // then in order for whatever Land adds.
            std::pop_heap(landings.begin(), landings.end());
            const auto [when, piece] = landings.back();
            landings.pop_back();
            Land(piece, when);
        }
        garden->Update();
        HopByThemselves();
        LetMinionsBump();
        MoveRings();
        StepEvents();
        // Being busy holds up the hand and the head, not the field. A harvest or look that falls
        // due meanwhile waits until he is free.
        if (now < busyUntil) continue;
        Sweep();
        if (now >= nextHarvest) Harvest();
        if (now >= nextLook) Shop();
    }
}

// A time already past leaves the clock alone. While the game is paused, Time::Advance gets 0 as
// its first value but the full time as its second, and the cycle's seconds run on.
void SimulatedPlayer::AdvanceTo(double time) {
    const double passed = std::max(0.0, time - now);
    now = std::max(now, time);
    TranscendSystem::State.cycleSeconds += passed;
    Time::Advance(TimeDirector::IsPaused() ? 0 : passed, passed);
}

// --- The Field ---

// Everything owned stands there, merged where the field's budget ends; what is new drops in at a random spot.
void SimulatedPlayer::PutPiecesOut() {
    const CutleryTable& table = *run.upgrades->Table();
    std::vector<int> units, shown;
    for (const CutleryDef& def : table.tiers) units.push_back(drawer->Owned(int(units.size()), &def));
    CutlerySpawner::Allocate(CutlerySpawner::DisplayBudgetFull(), units, shown);
    for (std::size_t i = 0; i < units.size(); ++i) ShowTier(table.tiers[i], units[i], shown[i]);
    if (units[0] > 1) Reach(SecondPiece);
    if (units != shown) Reach(FirstMerge);
}

Vec2 SimulatedPlayer::AnySpot() { return {Random::Range(Field.Left(), Field.Right()), Random::Range(Field.Bottom(), Field.Top())}; }

void SimulatedPlayer::ShowTier(const CutleryDef& def, int units, int shown) {
    if (shown == 0) return;
    int left = shown;
    // Spreads the units as evenly as whole numbers allow, the first pieces taking the remainder: 7
    // units on 3 pieces give 3, 2 and 2.
    const auto weightOfNext = [&] { return units / shown + (shown - left < units % shown); };
    for (Piece& piece : pieces) {
        if (piece.def != &def || piece.weight == 0 || piece.lentUntil > 0) continue;
        // A piece too many gets weight 0 but stays in the list, because landings know pieces by
        // their index and erasing one would shift the others.
        piece.weight = left > 0 ? weightOfNext() : 0;
        left -= left > 0;
    }
    for (; left > 0; --left)
        pieces.push_back({&def, AnySpot(), weightOfNext(), 0, HopSource::Manual});
}

// Squared distances give the same order without a root. The earlier piece wins a tie; −1 means
// that nothing stands.
int SimulatedPlayer::NearestStanding(Vec2 from) const {
    int nearest = -1;
    float best = 0;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        if (!Stands(pieces[i])) continue;
        const float distance = (pieces[i].at - from).SqrLength();
        if (nearest < 0 || distance < best) {
            nearest = int(i);
            best = distance;
        }
    }
    return nearest;
}

// Always towards the nearest piece; whatever the ring comes over hops.
void SimulatedPlayer::Sweep() {
    const float speed = hand.SpeedAfter(now - started);
    for (double frame = 0; frame < StepSeconds; frame += FrameSeconds) {
        const int target = NearestStanding(finger);
        if (target < 0) return;
        const Vec2 way = pieces[std::size_t(target)].at - finger;
        // The smaller of the two keeps the finger from shooting past: with 0.1 to go and 0.2 a
        // frame, it moves 0.1.
        finger += way.Normalized() * std::min(speed * float(FrameSeconds), way.Length());
        for (std::size_t i = 0; i < pieces.size(); ++i)
            if (Stands(pieces[i]) && (pieces[i].at - finger).SqrLength() <= ringReach * ringReach) Hop(int(i), HopSource::Manual, now);
    }
}

void SimulatedPlayer::Harvest() {
    nextHarvest = now + hand.harvestEvery;
    int picked = 0;
    for (int slot = 0; slot < Garden::MaxPlants; ++slot) picked += garden->TryHarvest(slot);
    if (picked > 0) Busy(PlayerChoices::HarvestSeconds);
}

void SimulatedPlayer::OnKill(int index, bool isBoss) {
    const LevelTable* road = run.level->Table();
    TranscendSystem::OnProgressKill(index, isBoss, road->IsFinal(index), road);
    Reach(FirstKill);
    if (isBoss) Reach(FirstBoss);
    else if (road->Get(index + 1)->isBoss) Reach(FirstBossMet);
    deepest = std::max(deepest, index + 1);
    // Equal depth isn't new: after a best of 8 levels, killing index 7 again changes nothing here,
    // and index 8 does.
    if (deepest > deepestEver) {
        deepestEver = deepest;
        End(withoutNewFruit);
        if (firstNew < 0) firstNew = now - runStartedAt;
    }
    tiredSince = -1;
}

// --- The shop ---

void SimulatedPlayer::End(Wait& wait) const {
    // Waits for a choice aren't recorded once Gate() is true, but their beginning still moves on
    // below.
    if (now - wait.since > wait.longest && (&wait != &withoutChoice || !TranscendSystem::Gate())) {
        wait.longest = now - wait.since;
        wait.endedAt = now - started;
    }
    wait.since = now;
}

void SimulatedPlayer::Shop() {
    // Set first, because an ascension further down sets nextLook back to now, and that has to
    // stand.
    nextLook = now + PlayerChoices::LookEvery;
    run.autoBuyer->Update();
    boons->Update();
    TakeBoons();
    if (relics->Tickets() > 0) relics->Pull(relics->Tickets());
    PutPiecesOut();
    // The purchases happen at this very moment, but their time adds up, since Busy adds to what is
    // still to run: three of them cost three times BuySeconds.
    for (int i = 0; i < PlayerChoices::BuysALook && BuyCheapest(); ++i) {
        Busy(PlayerChoices::BuySeconds);
        Decided();
    }
    if (TranscendSystem::FlowingTree()) PlayerChoices::SpendJam(*run.tree, *run.ascension);
    if (WantsToAscend()) AscendAndSpend();
    LookBack();
}

void SimulatedPlayer::TakeBoons() {
    while (const BoonSystem::Offer offer = boons->BeginOffer()) {
        boons->Pick(offer.get(), PlayerChoices::Card(*offer));
        Busy(PlayerChoices::CardSeconds);
        Decided();
    }
}

bool SimulatedPlayer::BuyCheapest() {
    const auto what = PlayerChoices::Buy(*run.upgrades, run.economy->Gold());
    if (!what) return false;
    if (what->track == UpgradeSystem::Track::Count) PutPiecesOut();
    return true;
}

// --- Ascending ---

// When the game advises it. Who has his own head goes when the fruit takes too long, and what was bought meanwhile hardly changes
// that, and until the gate is broken also when there has been nothing to buy or choose for a while.
bool SimulatedPlayer::WantsToAscend() {
    if (VoidDoors::GoalReached) return true;  // the journey begins by itself
    if (run.level->InPreview()) return false;
    const std::int64_t jam = run.ascension->JamIfAscendNow();
    if (hand.obeys || AscensionAdvice::PaysForTheVoid(jam)) {
        // advisedAt holds since when the advice has stood, and is cleared when it goes, so it must
        // hold without a break for longer than Obedience before he leaves.
        if (!AscensionAdvice::Given(advisedAt.has_value())) advisedAt.reset();
        else if (!advisedAt) advisedAt = now;
        return advisedAt && now - *advisedAt > PlayerChoices::Obedience;
    }
    const bool pays = jam >= AscensionAdvice::LeastJam();
    if (pays && !TranscendSystem::Gate() && now - withoutChoice.since > Boredom) return true;
    const double left = run.level->SecondsToKillEstimate();
    if (left < hand.patience) tiredSince = -1;
    else if (tiredSince < 0 || left < leftWhenTired * 0.7) {
        tiredSince = now;
        leftWhenTired = left;
    }
    return tiredSince >= 0 && now - tiredSince > hand.thoughts && run.tree->HasAffordableNode(jam);
}

void SimulatedPlayer::AscendAndSpend() {
    Decided();
    // WantsToAscend says yes to a reached goal before it asks about the preview, so a run can end
    // inside the crepe. The fruit waiting outside is handed back before the ascension.
    if (times.crepeUntil > 0) run.level->EndPreview(waitingFruit.index, waitingFruit.hp);
    const int owned = PiecesOwned(), budget = CutlerySpawner::DisplayBudgetFull();
    run.ascension->Ascend();
    runs.push_back({runStartedAt - started, now - runStartedAt, deepest, run.ascension->Jam(), 0, firstNew, owned, budget});
    // Counted before WantsToTranscend, which holds it against the patience for a door, and before
    // Transcend, which records and clears it.
    ++cycleRuns;
    if (WantsToTranscend()) {
        Transcend();
        VisitVoid();
    }
    VisitTree();
}

void SimulatedPlayer::VisitTree() {
    const int bought = PlayerChoices::SpendJam(*run.tree, *run.ascension);
    // There is no run yet when Continue comes here straight from a save.
    if (!runs.empty()) runs.back().nodes = bought;
    AdvanceTo(now + PlayerChoices::TreeSeconds(bought));
    run.ascension->EnterGame();

    // Set after the time at the tree has passed, so that counts neither for the run nor as a wait
    // for a choice. The wait for a new fruit isn't touched and goes on across runs.
    runStartedAt = withoutChoice.since = now;
    deepest = 0;
    firstNew = -1;
    tiredSince = -1;
    advisedAt.reset();
    // These two go together: a landing left over would point into the new list.
    pieces.clear();
    landings.clear();
    mines[0] = mines[1] = {};
    times = {.lastSword = now};
    smallOnes = 0;
    zones.clear();
    rings.Reset();
    PutPiecesOut();
    // Drops the busy time still owed from the old run, so he can look and harvest in the next
    // step.
    busyUntil = nextLook = nextHarvest = now;
}

// --- Telling ---

int SimulatedPlayer::PiecesOwned() const {
    // Adds up weights, not pieces: merged ones of 3, 2 and 2 count as 7, and those merged away add
    // 0.
    int units = 0;
    for (const Piece& piece : pieces) units += piece.weight;
    return units;
}

SimulatedPlayer::Collection SimulatedPlayer::LookAtRelics() const {
    Collection now{relics->TotalOwned(), 0, RelicSystem::GoldLayer};
    for (std::size_t i = 0; i < relics->Defs().size(); ++i) now.fullKinds += relics->Defs()[i].IsFullAt(relics->Stacks(int(i)));
    return now;
}

void SimulatedPlayer::LookBack() {
    // Overwritten at each look until two hours or the first transcend, whichever comes first, so
    // the last state before that stays.
    if (TranscendSystem::Count() == 0 && now - started < 7200) afterTwoHours = LookAtRelics();
    if (TranscendSystem::Count() == 0) atFirstTranscend = LookAtRelics();
    if (run.tree->GardenUnlocked()) Reach(FirstGarden);
    if (relics->TotalOwned() > 0) Reach(FirstRelic);
    if (deepestEver >= run.level->Table()->Count()) Reach(RoadEnd);
    if (TranscendSystem::Count() > 0) Reach(FirstTranscend);
    if (TranscendSystem::Count() > 1) Reach(SecondTranscend);
    if (VoidDoors::IsCleared(TranscendSystem::ForkDoor)) Reach(FirstDoor);
    if (VoidDoors::IsCleared(TranscendSystem::BossDoor)) Reach(SecondDoor);
    if (VoidDoors::IsCleared(TranscendSystem::BladeDoor)) Reach(ThirdDoor);
    if (TranscendSystem::Doors.back().Open()) Reach(LastDoor);
}

namespace {

struct MomentRow { SimulatedPlayer::Moment moment; const char* name; const char* aim; };
// The order is the report's and may differ from the enum's, as each row names its moment. A moment
// without a row wouldn't be printed.
constexpr MomentRow MomentRows[] = {
    {SimulatedPlayer::SecondPiece, "second piece of cutlery", "1"},
    {SimulatedPlayer::FirstKill, "first fruit falls", "1"},
    {SimulatedPlayer::FirstBossMet, "first boss met", "2"},
    {SimulatedPlayer::FirstBoss, "first boss falls", "3"},
    {SimulatedPlayer::FirstGarden, "garden", "30 to 45"},
    {SimulatedPlayer::FirstRelic, "first relic", "30 to 45"},
    {SimulatedPlayer::FirstMerge, "first merged piece", ""},
    {SimulatedPlayer::RoadEnd, "last fruit of the road", "75 to 90"},
    {SimulatedPlayer::FirstTranscend, "first transcend", "80 to 95"},
    {SimulatedPlayer::SecondTranscend, "second transcend", ""},
    {SimulatedPlayer::FirstDoor, "first door cleared", "130 to 150"},
    {SimulatedPlayer::SecondDoor, "second door cleared", "165 to 190"},
    {SimulatedPlayer::ThirdDoor, "third door cleared", "210 to 235"},
    {SimulatedPlayer::LastDoor, "last door opens", "250 to 290"},
    {SimulatedPlayer::Ending, "ending", "255 to 300"},
};

} // namespace

std::string SimulatedPlayer::Report() const {
    std::string text = fmt::format("| moment | aim | {} hand |\n|---|---|---|\n", hand.name);
    for (const MomentRow& row : MomentRows) text += fmt::format("| {} | {} | {} |\n", row.name, row.aim, Clock(At(row.moment)));
    const auto wait = [&](const char* name, const char* aim, const Wait& w) { text += fmt::format("| {} | {} | {}, until {} |\n", name, aim, Clock(w.longest), Clock(w.endedAt)); };
    // A wait still going on isn't in here, as End writes one down when it is over.
    wait("longest time with nothing to buy or choose, before the gate", "2", withoutChoice);
    wait("longest time without a new fruit", "", withoutNewFruit);
    const auto collection = [&](const char* when, const Collection& c) { text += fmt::format("| relics {} |  | {}, {} kinds full, gold ×{:.3g} |\n", when, c.relics, c.fullKinds, c.gold); };
    collection("after two hours, or at the first transcend before", afterTwoHours);
    collection("at the first transcend", atFirstTranscend);
    text += "\n| run | began | lasted | levels | first new fruit | jam | ranks bought | pieces | shown |\n|---|---|---|---|---|---|---|---|---|\n";
    for (std::size_t i = 0; i < runs.size(); ++i) {
        const Run& r = runs[i];
        // A firstNew of −1 comes out as never. The last column is capped: 140 pieces with a budget
        // of 100 show 100.
        text += fmt::format("| {} | {} | {} | {} | {} | {:.4g} | {} | {} | {} |\n", i + 1, Clock(r.startedAt), Clock(r.length), r.deepest, Clock(r.firstNew), double(r.jam), r.nodes,
                            r.pieces, std::min(r.pieces, r.budget));
    }
    if (!cycles.empty()) text += "\n| cycle | began | lasted | runs | levels | dust | door |\n|---|---|---|---|---|---|---|\n";
    for (std::size_t i = 0; i < cycles.size(); ++i) {
        const Cycle& c = cycles[i];
        const std::string door = c.door.empty() ? "" : c.door + (c.cleared ? ", cleared" : ", given up");
        text += fmt::format("| {} | {} | {} | {} | {} | {:.4g} | {} |\n", i + 1, Clock(c.startedAt), Clock(c.length), c.runs, c.deepest, c.dust, door);
    }
    text += fmt::format("\nStill under way after {}: {} levels, {} relics. {} landings in all.\n", Clock(now - started), deepest, relics->TotalOwned(), landingCount);
    return text;
}

int SimulatedPlayer::Tell(std::string_view what) {
    const std::size_t space = what.find(' ');
    const auto seconds = PlayerChoices::ReadTime(what.substr(0, space));
    if (!seconds || *seconds > 1000 * 3600) return -1;

    std::optional<SaveData> save;
    if (space != what.npos) {
        int version = 0;
        std::string why;
        std::string text;
        // The path is what follows the first space, so it may hold spaces itself. An unreadable
        // file and one that can't be parsed both leave save empty.
        if (Files::Read(std::string(what.substr(space + 1)), text)) save = SaveSystem::Parse(text, version, why);
        if (!save) return -1;
    }
    for (const PlayerHand& hand : {PlayerChoices::Quick, PlayerChoices::Easy}) {
        Frame::Restart();
        SimulatedPlayer player(RunSystems::Create(), 1, hand);
        if (save) player.Continue(*save);
        player.Play(*seconds);
        std::puts(player.Report().c_str());
    }
    return 0;
}

} // namespace Marrowvane
