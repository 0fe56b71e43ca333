#include "devtools/SimulatedPlayer.h"

#include "engine/core/Frame.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "garden/Garden.h"
#include "landing/LandingResolver.h"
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
#include <charconv>

namespace Marrowvane {

namespace {

// The player's hand. Lengths in world units, times in seconds.
constexpr float FingerReach = 0.8f;    // a fingertip and half a piece
constexpr float BeginnersSpeed = 0.5f; // of the full one, at the very start
constexpr double BuySeconds = 0.4;     // one hand is at the shop, and the fruit has to wait
constexpr double BoonSeconds = 4, HarvestSeconds = 1.5;
constexpr double NodeSeconds = 1.5, TreeSeconds = 15, VoidSeconds = 60;

// The player's head.
constexpr double LookEvery = 1;        // at the shop
constexpr int BuysALook = 4;
constexpr double WorthOfAKey = 0.5;    // of all jam
constexpr double LoveOfMultipliers = 3;  // how much more one may cost in the tree
constexpr double Boredom = 200;        // with nothing to decide

constexpr double WindupSeconds = 0.06;  // a piece ducks before it flies

} // namespace

const SimulatedPlayer::Hand SimulatedPlayer::Quick{.name = "quick", .speed = 15, .harvestEvery = 40, .patience = 150, .flips = 5};
const SimulatedPlayer::Hand SimulatedPlayer::Easy{.name = "easy", .speed = 9, .harvestEvery = 240, .patience = 150};

SimulatedPlayer::SimulatedPlayer(const RunSystems& run, std::uint64_t seed, const Hand& hand) : run(run), hand(hand) {
    Random::Seed(seed);
    now = started = withoutChoice.since = withoutNewFruit.since = Time::Real();
    std::fill(std::begin(moments), std::end(moments), -1);
    finger = Field.Centre();
    LandingResolver::SpecialsWarned = true;  // they are estimated here
    boons = run.level->GetNode().Add<BoonSystem>();
    relics = run.level->GetNode().Add<RelicSystem>();
    garden = run.level->GetNode().Add<Garden>();
    run.level->OnKillResolved.Add(nullptr, [this](const LevelController::KillInfo& kill) { OnKill(kill.index, kill.isBoss); });
    PutPiecesOut();
    Busy(hand.opening);
}

void SimulatedPlayer::Play(double seconds) {
    for (const double end = now + seconds; now < end && moments[LastDoor] < 0;) {
        AdvanceTo(now + StepSeconds);
        while (!landings.empty() && landings.front().at <= now) {
            std::pop_heap(landings.begin(), landings.end());
            const int piece = landings.back().piece;
            landings.pop_back();
            Land(piece);
        }
        garden->Update();
        HopByThemselves();
        LetMinionsBump();
        CatchHoney();
        if (now >= busyUntil) {
            SwingTheSword();
            DigThroughCrepe();
        }
        if (now < busyUntil) continue;
        Sweep();
        if (now >= nextHarvest) Harvest();
        if (now >= nextLook) Shop();
    }
}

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
    for (const CutleryDef& def : table.tiers) units.push_back(run.upgrades->GetCountLevel(&def));
    units[0] += 1 + run.tree->StartingCutleryCount();
    CutlerySpawner::Allocate(CutlerySpawner::DisplayBudgetFull(), units, shown);
    for (std::size_t i = 0; i < units.size(); ++i) ShowTier(table.tiers[i], units[i], shown[i]);
    if (units[0] > 1) Reach(SecondPiece);
    if (units != shown) Reach(FirstMerge);
}

Vec2 SimulatedPlayer::AnySpot() { return {Random::Range(Field.Left(), Field.Right()), Random::Range(Field.Bottom(), Field.Top())}; }

void SimulatedPlayer::ShowTier(const CutleryDef& def, int units, int shown) {
    if (shown == 0) return;
    int left = shown;
    const auto weightOfNext = [&] { return units / shown + (shown - left < units % shown); };
    for (Piece& piece : pieces) {
        if (piece.def != &def || piece.weight == 0) continue;
        piece.weight = left > 0 ? weightOfNext() : 0;
        left -= left > 0;
    }
    for (; left > 0; --left)
        pieces.push_back({&def, AnySpot(), weightOfNext(), 0, HopSource::Manual});
}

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

// From piece to piece, as far as the finger gets; what it passes on the way hops too.
void SimulatedPlayer::Sweep() {
    const float reach = FingerReach + std::max(0.f, run.tree->ClickRadius() - run.tree->BaseClickRadius());
    const float practice = Lerp(BeginnersSpeed, 1, float(Clamp01((now - started) / std::max(1.0, hand.learning))));
    for (float left = hand.speed * practice * float(StepSeconds); left > 0;) {
        const int target = NearestStanding(finger);
        if (target < 0) return;
        const Vec2 way = pieces[std::size_t(target)].at - finger;
        const float length = way.Length(), moved = std::min(left, length);
        const Vec2 to = finger + way.Normalized() * moved;
        for (std::size_t i = 0; i < pieces.size(); ++i) {
            if (!Stands(pieces[i])) continue;
            const Vec2 from = pieces[i].at - finger, stroke = to - finger;
            const float along = stroke.SqrLength() > 0 ? Clamp01(Dot(from, stroke) / stroke.SqrLength()) : 0;
            if ((from - stroke * along).SqrLength() <= reach * reach) Hop(int(i), HopSource::Manual);
        }
        finger = to;
        left -= std::max(moved, 0.5f);
    }
}

void SimulatedPlayer::Harvest() {
    nextHarvest = now + hand.harvestEvery;
    int picked = 0;
    for (int slot = 0; slot < Garden::MaxPlants; ++slot) picked += garden->TryHarvest(slot);
    if (picked > 0) Busy(HarvestSeconds);
}

void SimulatedPlayer::HopByThemselves() {
    if (run.tree->Sum(TreeEffect::AutoTrigger) <= 0) return;
    for (std::size_t i = 0; i < pieces.size(); ++i)
        if (Stands(pieces[i]) && Random::Roll(run.tree->AutoTriggerRateFor(pieces[i].def->target) * float(StepSeconds))) Hop(int(i), HopSource::Auto);
}

void SimulatedPlayer::Hop(int index, HopSource why) {
    Piece& piece = pieces[std::size_t(index)];
    piece.landsAt = now + WindupSeconds + CutleryInstance::FlightSeconds(*piece.def);
    piece.hop = why;
    landings.push_back({piece.landsAt, index});
    std::push_heap(landings.begin(), landings.end());
}

void SimulatedPlayer::Land(int index) {
    Piece& piece = pieces[std::size_t(index)];
    const Vec2 to = piece.at + Random::InUnitDisc() * piece.def->hopRange;
    piece.at = {Clamp(to.x, Field.Left(), Field.Right()), Clamp(to.y, Field.Bottom(), Field.Top())};
    piece.landsAt = 0;
    if (piece.weight == 0) return;
    ++landingCount;
    garden->ReportLanding(piece.at, piece.weight);
    LandingResolver::Resolve({.def = piece.def, .at = piece.at, .weight = piece.weight, .by = piece.hop});
    const double merge = SkillTreeSystem::MergeStack(piece.weight);
    StartSpecials(piece, merge * LandingResolver::SpotlessGold(piece.def), merge * LandingResolver::SpotlessDamage(piece.def));
}

void SimulatedPlayer::OnKill(int index, bool isBoss) {
    const LevelTable* road = run.level->Table();
    TranscendSystem::OnProgressKill(index, isBoss, road->IsFinal(index), road);
    Reach(FirstKill);
    if (isBoss) Reach(FirstBoss);
    else if (road->Get(index + 1)->isBoss) Reach(FirstBossMet);
    deepest = std::max(deepest, index + 1);
    if (deepest > deepestEver) {
        deepestEver = deepest;
        End(withoutNewFruit);
        if (firstNew < 0) firstNew = now - runStartedAt;
    }
    tiredSince = -1;
}

// --- The shop ---

void SimulatedPlayer::End(Wait& wait) const {
    if (now - wait.since > wait.longest && (&wait != &withoutChoice || !TranscendSystem::Gate())) {
        wait.longest = now - wait.since;
        wait.endedAt = now - started;
    }
    wait.since = now;
}

void SimulatedPlayer::Shop() {
    nextLook = now + LookEvery;
    run.autoBuyer->Update();
    boons->Update();
    TakeBoons();
    if (relics->Tickets() > 0) relics->Pull(relics->Tickets());
    PutPiecesOut();
    for (int i = 0; i < BuysALook && BuyCheapest(); ++i) {
        Busy(BuySeconds);
        Decided();
    }
    if (TranscendSystem::FlowingTree()) SpendJam();
    if (WantsToAscend()) AscendAndSpend();
    LookBack();
}

// The rarest card, and of those the first.
void SimulatedPlayer::TakeBoons() {
    while (const BoonSystem::Offer offer = boons->BeginOffer()) {
        int best = -1;
        for (int i = 0; i < int(offer->cards.size()); ++i) {
            const auto rarity = [&](int card) { return offer->cards[std::size_t(card)]->rarity; };
            if (!offer->taken[std::size_t(i)] && (best < 0 || rarity(i) > rarity(best))) best = i;
        }
        boons->Pick(offer.get(), best);
        Busy(BoonSeconds);
        Decided();
    }
}

bool SimulatedPlayer::BuyCheapest() {
    using Track = UpgradeSystem::Track;
    UpgradeSystem& shop = *run.upgrades;
    const CutleryDef* what = nullptr;
    Track track{};
    double price = run.economy->Gold();
    for (const CutleryDef& def : shop.Table()->tiers) {
        if (!shop.IsUnlocked(&def)) continue;
        for (int t = 0; t < UpgradeSystem::TrackCount; ++t) {
            if (shop.GetLevel(Track(t), &def) >= shop.OpenLevel(Track(t), &def)) continue;
            if (t != 0 && shop.GetCountLevel(&def) == 0) continue;
            const double cost = shop.Cost(Track(t), &def, 1);
            if (cost <= price) {
                what = &def;
                track = Track(t);
                price = cost;
            }
        }
    }
    // Late in a run he buys as many as are small change.
    const bool bought = what && shop.TryPurchase(track, what, price * 20 < run.economy->Gold() ? 10 : 1) > 0;
    if (bought && track == Track::Count) PutPiecesOut();
    return bought;
}

// --- Ascending ---

// When the fruit takes too long, and what was bought meanwhile hardly changes that. Before the gate is broken he also leaves
// when there has been nothing to buy or choose for a while.
bool SimulatedPlayer::WantsToAscend() {
    if (VoidDoors::GoalReached) return true;  // the journey begins by itself
    if (hand.obeys) return AscensionAdvice::Given();
    const bool pays = run.ascension->JamIfAscendNow() >= AscensionAdvice::LeastJam();
    if (pays && !TranscendSystem::Gate() && now - withoutChoice.since > Boredom) return true;
    const double left = run.level->SecondsToKillEstimate();
    if (left < hand.patience) tiredSince = -1;
    else if (tiredSince < 0 || left < leftWhenTired * 0.7) {
        tiredSince = now;
        leftWhenTired = left;
    }
    return tiredSince >= 0 && now - tiredSince > hand.thoughts && run.tree->HasAffordableNode(run.ascension->JamIfAscendNow());
}

void SimulatedPlayer::AscendAndSpend() {
    Decided();
    const int owned = PiecesOwned(), budget = CutlerySpawner::DisplayBudgetFull();
    run.ascension->Ascend();
    runs.push_back({runStartedAt - started, now - runStartedAt, deepest, run.ascension->Jam(), 0, firstNew, owned, budget});
    ++cycleRuns;
    if (WantsToTranscend()) {
        Transcend();
        AdvanceTo(now + VoidSeconds);
    }
    runs.back().nodes = SpendJam();
    AdvanceTo(now + TreeSeconds + NodeSeconds * std::min(runs.back().nodes, 20));
    run.ascension->EnterGame();

    runStartedAt = withoutChoice.since = now;
    deepest = 0;
    firstNew = -1;
    tiredSince = -1;
    pieces.clear();
    landings.clear();
    mines[0] = mines[1] = {};
    honeyUntil = nextHoney = nextCrepe = 0;
    lastSword = now;
    PutPiecesOut();
    busyUntil = nextLook = nextHarvest = now;
}

// The first thing to buy on the way to a goal.
const TreeNodeDef* SimulatedPlayer::Towards(const TreeNodeDef* goal) const {
    if (!goal || run.tree->IsUnlocked(goal)) return goal;
    for (const NodeRequirement& need : goal->requirements)
        if (run.tree->GetLevel(*need.node) < std::max(1, need.level)) return Towards(need.node);
    return goal;
}

// The next key when the jam allows, else whatever is cheapest; what multiplies may cost more.
const TreeNodeDef* SimulatedPlayer::NodeToBuy() const {
    const SkillTreeSystem& tree = *run.tree;
    const auto affordable = [&](const TreeNodeDef* node) {
        return tree.GetLevel(*node) < node->maxLevel && tree.GetCost(node) <= run.ascension->Jam() && tree.IsUnlocked(node)
            && node->effect != TreeEffect::TranscendUnlock;
    };
    const TreeNodeDef* best = Towards(tree.NextKeyNode());
    if (best && affordable(best) && double(tree.GetCost(best)) <= WorthOfAKey * double(run.ascension->Jam())) return best;
    const auto dear = [&](const TreeNodeDef* node) {
        return double(tree.GetCost(node)) / (node->isBig || node->effectUnit == "multiplier" ? LoveOfMultipliers : 1);
    };
    best = nullptr;
    for (const TreeNodeDef* node : tree.Nodes())
        if (affordable(node) && (!best || dear(node) < dear(best))) best = node;
    return best;
}

int SimulatedPlayer::SpendJam() {
    int bought = 0;
    for (const TreeNodeDef* node = NodeToBuy(); node && run.tree->TryPurchase(node->id); node = NodeToBuy()) ++bought;
    return bought;
}

// --- Telling ---

int SimulatedPlayer::PiecesOwned() const {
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
    if (TranscendSystem::Count() == 0 && now - started < 7200) afterTwoHours = LookAtRelics();
    if (TranscendSystem::Count() == 0) atFirstTranscend = LookAtRelics();
    if (run.tree->GardenUnlocked()) Reach(FirstGarden);
    if (relics->TotalOwned() > 0) Reach(FirstRelic);
    if (deepestEver >= run.level->Table()->Count()) Reach(RoadEnd);
    if (deepestEver >= 100) Reach(Level100);
    if (deepestEver >= TranscendSystem::HomewardLevel) Reach(Level275);
    if (TranscendSystem::Count() > 0) Reach(FirstTranscend);
    if (TranscendSystem::Count() > 1) Reach(SecondTranscend);
    if (TranscendSystem::Gate()) Reach(Gate);
    if (VoidDoors::IsCleared(TranscendSystem::ForkDoor)) Reach(FirstDoor);
    if (VoidDoors::IsCleared(TranscendSystem::BossDoor)) Reach(SecondDoor);
    if (VoidDoors::IsCleared(TranscendSystem::BladeDoor)) Reach(ThirdDoor);
    if (TranscendSystem::Doors.back().Open()) Reach(LastDoor);
}

namespace {

std::string Clock(double seconds) { return seconds < 0 ? std::string("never") : fmt::format("{}:{:02}", int(seconds) / 60, int(seconds) % 60); }

struct MomentRow { SimulatedPlayer::Moment moment; const char* name; const char* aim; };
constexpr MomentRow MomentRows[] = {
    {SimulatedPlayer::SecondPiece, "second piece of cutlery", "1:00"},
    {SimulatedPlayer::FirstKill, "first fruit falls", "1:20"},
    {SimulatedPlayer::FirstBossMet, "first boss met", "4:00"},
    {SimulatedPlayer::FirstBoss, "first boss falls", "6:30"},
    {SimulatedPlayer::FirstGarden, "garden", "55:00"},
    {SimulatedPlayer::FirstRelic, "first relic", "55:00"},
    {SimulatedPlayer::FirstMerge, "first merged piece", ""},
    {SimulatedPlayer::RoadEnd, "last fruit of the road", "140:00"},
    {SimulatedPlayer::FirstTranscend, "first transcend", "150:00"},
    {SimulatedPlayer::SecondTranscend, "second transcend", "225:00"},
    {SimulatedPlayer::FirstDoor, "first door cleared", "250:00"},
    {SimulatedPlayer::Level100, "level 100", "280:00"},
    {SimulatedPlayer::SecondDoor, "second door cleared", "330:00"},
    {SimulatedPlayer::Gate, "gate broken", "330:00"},
    {SimulatedPlayer::ThirdDoor, "third door cleared", "370:00"},
    {SimulatedPlayer::Level275, "level 275", "430:00"},
    {SimulatedPlayer::LastDoor, "last door opens", "430:00"},
};

} // namespace

std::string SimulatedPlayer::Report() const {
    std::string text = fmt::format("| moment | aim | {} hand |\n|---|---|---|\n", hand.name);
    for (const MomentRow& row : MomentRows) text += fmt::format("| {} | {} | {} |\n", row.name, row.aim, Clock(At(row.moment)));
    const auto wait = [&](const char* name, const char* aim, const Wait& w) { text += fmt::format("| {} | {} | {}, until {} |\n", name, aim, Clock(w.longest), Clock(w.endedAt)); };
    wait("longest time with nothing to buy or choose, before the gate", "4:00", withoutChoice);
    wait("longest time without a new fruit", "60:00", withoutNewFruit);
    const auto collection = [&](const char* when, const Collection& c) { text += fmt::format("| relics {} |  | {}, {} kinds full, gold ×{:.3g} |\n", when, c.relics, c.fullKinds, c.gold); };
    collection("after two hours, or at the first transcend before", afterTwoHours);
    collection("at the first transcend", atFirstTranscend);
    text += "\n| run | began | lasted | levels | first new fruit | jam | ranks bought | pieces | shown |\n|---|---|---|---|---|---|---|---|---|\n";
    for (std::size_t i = 0; i < runs.size(); ++i) {
        const Run& r = runs[i];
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

int SimulatedPlayer::Tell(std::string_view time) {
    double amount = 0;
    const auto [unit, error] = std::from_chars(time.data(), time.data() + time.size(), amount);
    const std::string_view rest(unit, std::size_t(time.data() + time.size() - unit));
    const double seconds = rest == "h" ? 3600 : rest == "m" ? 60 : rest == "s" ? 1 : 0;
    if (error != std::errc() || !(amount > 0) || amount * seconds > 1000 * 3600 || seconds == 0) return -1;

    for (const Hand& hand : {Quick, Easy}) {
        Frame::Restart();
        SimulatedPlayer player(RunSystems::Create(), 1, hand);
        player.Play(amount * seconds);
        std::puts(player.Report().c_str());
    }
    return 0;
}

} // namespace Marrowvane
