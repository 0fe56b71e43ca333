/*
 * Plays the rules of a run as a chain of timed events, without drawing anything. Play moves the
 * clock to the nearest landing, look at the shop or sweep of the finger. A sweep makes pieces hop,
 * each hop puts a landing on the heap, and landings resolve their hits, while Shop spends what was
 * earned and decides when to ascend. Landings refer to pieces by index, so the two lists have to
 * change together. Report turns the times gathered on the way into tables.
 */
#include "game/devtools/SimulatedPlayer.h"

#include "engine/core/Frame.h"
#include "game/cutlery/CutlerySpawner.h"
#include "game/platform/TimeDirector.h"
#include "game/progression/BoonSystem.h"
#include "game/progression/RelicSystem.h"
#include "game/progression/SkillTreeSystem.h"
#include "game/run/AscensionSystem.h"
#include "game/run/AutoBuyer.h"
#include "game/run/EconomyManager.h"
#include "game/run/LandingResolver.h"
#include "game/run/LevelController.h"
#include "game/run/UpgradeSystem.h"

#include <algorithm>
#include <charconv>

namespace Marrowvane {

namespace {

// The player's hand. Lengths in world units, times in seconds.
constexpr double SweepEvery = 0.33;
// About 15 units a second, since a sweep comes every 0.33 seconds.
constexpr float SweepLength = 5;       // what a finger covers in that time without haste
constexpr float FingerReach = 0.8f;    // a fingertip and half a piece
constexpr double BuySeconds = 0.4;     // one hand is at the shop, and the fruit has to wait
constexpr double BoonSeconds = 4;
constexpr double NodeSeconds = 1.5, TreeSeconds = 12;

// The player's head.
constexpr double LookEvery = 1;        // at the shop
constexpr int BuysALook = 4;
constexpr double Patience = 150;       // for one fruit
constexpr double SecondThoughts = 40;  // before giving up
constexpr double LoveOfMultipliers = 3;  // how much more one may cost in the tree

constexpr double WindupSeconds = 0.06;  // a piece ducks before it flies

} // namespace

// Seeds the random numbers before the first spot is drawn, and sets the clock before PutPiecesOut,
// which may already note the second piece. The kill handler holds this object's address, so the
// player must stay where he is for as long as the level can report kills.
SimulatedPlayer::SimulatedPlayer(const RunSystems& run, std::uint64_t seed) : run(run) {
    Random::Seed(seed);
    now = started = Time::Real();
    finger = Field.Centre();
    LandingResolver::SpecialsWarned = true;  // they are estimated here
    boons = run.level->GetNode().Add<BoonSystem>();
    relics = run.level->GetNode().Add<RelicSystem>();
    run.level->OnKillResolved.Add(nullptr, [this](const LevelController::KillInfo& kill) { OnKill(kill.Index, kill.IsBoss); });
    PutPiecesOut();
}

// Ends once the clock reaches the end; what is due later stays queued, so another call goes on
// from there. Of events at the same moment a landing comes first, then the shop, then the sweep.
void SimulatedPlayer::Play(double seconds) {
    for (const double end = now + seconds; now < end;) {
        const double landing = landings.empty() ? end : landings.front().at;
        const double next = std::min({end, nextSweep, nextLook, landing});
        AdvanceTo(next);
        // With an empty heap the landing time is only a copy of the end, so the heap has to be
        // asked too.
        if (next == landing && !landings.empty()) {
            // Landing's operator< is reversed, so the standard heap, which yields its largest
            // element, yields the earliest landing.
            std::pop_heap(landings.begin(), landings.end());
            const int piece = landings.back().piece;
            landings.pop_back();
            Land(piece);
        } else if (next == nextLook) {
            // Set before Shop, because ascending in there moves the clock and sets nextLook anew;
            // set afterwards, this would overwrite it.
            nextLook = now + LookEvery;
            Shop();
        } else if (next == nextSweep) {
            nextSweep = now + SweepEvery;
            Sweep();
        }
    }
}

// Never turns the clock back: an event whose time has already gone by happens now, with nothing
// passed. While the game is paused the first time given to Advance stands still and the second
// runs on.
void SimulatedPlayer::AdvanceTo(double time) {
    const double passed = std::max(0.0, time - now);
    now = std::max(now, time);
    TranscendSystem::State.cycleSeconds += passed;
    Time::Advance(TimeDirector::IsPaused() ? 0 : passed, passed);
}

// The Field.

// Everything owned stands there, merged where the field's budget ends; what is new drops in at a random spot.
void SimulatedPlayer::PutPiecesOut() {
    const CutleryTable& table = *run.upgrades->Table();
    std::vector<int> units, shown;
    for (const CutleryDef& def : table.tiers) units.push_back(run.upgrades->GetCountLevel(&def));
    // The first tier has one piece that nobody bought, plus those that the tree grants.
    units[0] += 1 + run.tree->StartingCutleryCount();
    CutlerySpawner::Allocate(CutlerySpawner::DisplayBudgetFull(), units, shown);
    for (std::size_t i = 0; i < units.size(); ++i) ShowTier(table.tiers[i], units[i], shown[i]);
    // Only units of the first tier count here, and only the first time that there are two.
    if (units[0] > 1 && secondPiece < 0) secondPiece = now - started;
}

Vec2 SimulatedPlayer::AnySpot() { return {Random::Range(Field.Left(), Field.Right()), Random::Range(Field.Bottom(), Field.Top())}; }

// Spreads all units of a tier over the pieces shown, the remainder going to the first ones: 10
// units on 4 pieces weigh 3, 3, 2 and 2. Pieces already out are given new weights where they are,
// and only what is still lacking drops in.
void SimulatedPlayer::ShowTier(const CutleryDef& def, int units, int shown) {
    // Also keeps weightOfNext from dividing by zero.
    if (shown == 0) return;
    int left = shown;
    const auto weightOfNext = [&] { return units / shown + (shown - left < units % shown); };
    for (Piece& piece : pieces) {
        if (piece.def != &def || piece.weight == 0) continue;
        // A surplus piece gets weight 0 but stays in the list, since erasing it would shift the
        // indices that landings hold. It is passed over from then on, never revived.
        piece.weight = left > 0 ? weightOfNext() : 0;
        left -= left > 0;
    }
    for (; left > 0; --left)
        pieces.push_back({&def, AnySpot(), weightOfNext(), 0, HopSource::Manual});
}

// Gives −1 when nothing stands. Squared distances are enough to compare, and of equals the first
// wins.
int SimulatedPlayer::NearestStanding(Vec2 from) const {
    int nearest = -1;
    float best = 0;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        if (!Stands(pieces[i])) continue;
        const float distance = (pieces[i].at - from).SqrLength();
        if (nearest < 0 || distance < best) nearest = int(i), best = distance;
    }
    return nearest;
}

// From piece to piece, as far as the finger gets; what it passes on the way hops too.
void SimulatedPlayer::Sweep() {
    // Both calls need the time since the last check, so lastHopCheck may move on only after them.
    HopByThemselves(now - lastHopCheck);
    LetMinionsBump(now - lastHopCheck);
    CatchHoney();
    lastHopCheck = now;
    for (float left = SweepLength; left > 0;) {
        const int target = NearestStanding(finger);
        // A piece that hopped no longer stands, so each round looks for another, until all are in
        // the air or the reach is used up.
        if (target < 0) return;
        const Vec2 way = pieces[std::size_t(target)].at - finger;
        const float length = way.Length(), moved = std::min(left, length);
        const Vec2 to = finger + way.Normalized() * moved;
        for (std::size_t i = 0; i < pieces.size(); ++i) {
            if (!Stands(pieces[i])) continue;
            const Vec2 from = pieces[i].at - finger, stroke = to - finger;
            // The point of the stroke nearest to the piece, as a share from 0 to 1. For a stroke
            // of (4, 0) and a piece at (3, 0.5) it is 12 / 16 = 0.75, which leaves a distance of
            // 0.5, within reach. A stroke without length would divide by zero and takes 0 instead.
            const float along = stroke.SqrLength() > 0 ? Clamp01(Dot(from, stroke) / stroke.SqrLength()) : 0;
            if ((from - stroke * along).SqrLength() <= FingerReach * FingerReach) Hop(int(i), HopSource::Manual);
        }
        finger = to;
        // A piece right under the finger costs half a unit too, so one sweep has ten rounds at
        // most.
        left -= std::max(moved, 0.5f);
    }
}

// The chance is the rate times the seconds passed: a rate of 0.1 over 0.33 seconds gives 0.033.
// Without the effect it returns before any random number is drawn.
void SimulatedPlayer::HopByThemselves(double seconds) {
    if (run.tree->Sum(TreeEffect::AutoTrigger) <= 0) return;
    for (std::size_t i = 0; i < pieces.size(); ++i)
        if (Stands(pieces[i]) && Random::Roll(run.tree->AutoTriggerRateFor(pieces[i].def->target) * float(seconds))) Hop(int(i), HopSource::Auto);
}

// Takes a piece that stands; Sweep and HopByThemselves ask Stands first. A second hop in the air
// would put a second landing on the heap for the same piece.
void SimulatedPlayer::Hop(int index, HopSource why) {
    Piece& piece = pieces[std::size_t(index)];
    const float factor = run.tree->FlightDurationMultiplier() * run.upgrades->FlightMultiplier(piece.def)
        / (std::max(1.f, BoonSystem::JumpSpeedFactor) * TranscendSystem::FlightFactor);
    // The tier's shortest flight is a floor under the shortened one: a flight of 1 second at
    // factor 0.4 with a floor of 0.5 lands 0.56 seconds from now, windup included.
    piece.landsAt = now + WindupSeconds + std::max(piece.def->minFlightDuration, factor * piece.def->flightDuration);
    piece.hop = why;
    landings.push_back({piece.landsAt, index});
    std::push_heap(landings.begin(), landings.end());
}

void SimulatedPlayer::Land(int index) {
    Piece& piece = pieces[std::size_t(index)];
    const Vec2 to = piece.at + Random::InUnitDisc() * piece.def->hopRange;
    piece.at = {Clamp(to.x, Field.Left(), Field.Right()), Clamp(to.y, Field.Bottom(), Field.Top())};
    piece.landsAt = 0;
    // Merged into others while it was in the air, so its units already count elsewhere.
    if (piece.weight == 0) return;
    ++landingCount;
    // A shared static, so without this it would still tell of the hop that landed before.
    LandingResolver::LandingHop = piece.hop;
    LandingResolver::Resolve(piece.def, piece.at, piece.hop == HopSource::Manual, piece.weight);
    const double merge = SkillTreeSystem::MergeStack(piece.weight);
    StartSpecials(piece, merge * LandingResolver::SpotlessGold(piece.def), merge * LandingResolver::SpotlessDamage(piece.def));
}

// The index counts from 0, so killing fruit 4 makes five levels. The first kill and first boss are
// kept through later runs, while the impatience starts over with each fruit.
void SimulatedPlayer::OnKill(int index, bool isBoss) {
    const LevelTable* road = run.level->Table();
    TranscendSystem::OnProgressKill(index, isBoss, road->IsFinal(index), road);
    if (firstKill < 0) firstKill = now - started;
    if (isBoss && firstBoss < 0) firstBoss = now - started;
    deepest = std::max(deepest, index + 1);
    bosses += isBoss;
    tiredSince = -1;
}

// The shop.

void SimulatedPlayer::Decided() {
    // A lull counts by when it ends: one from 3500 to 3700 seconds is left out entirely.
    if (now - started < 3600) longestLull = std::max(longestLull, now - lastDecision);
    lastDecision = now;
}

// The field is laid out again after the automatic buyer, boons and relics, as they may have
// changed what is owned. Four purchases keep the finger away for 1.6 seconds, as Busy adds up.
// Ascending comes last, judged after the buying.
void SimulatedPlayer::Shop() {
    run.autoBuyer->Update();
    boons->Update();
    TakeBoons();
    if (relics->Tickets() > 0) relics->Pull(relics->Tickets());
    PutPiecesOut();
    for (int i = 0; i < BuysALook && BuyCheapest(); ++i) {
        Busy(BuySeconds);
        Decided();
    }
    if (WantsToAscend()) AscendAndSpend();
}

// The rarest card, and of those the first.
void SimulatedPlayer::TakeBoons() {
    while (const BoonSystem::Offer offer = boons->BeginOffer()) {
        int best = -1;
        for (int i = 0; i < int(offer->cards.size()); ++i) {
            const auto rarity = [&](int card) { return offer->cards[std::size_t(card)]->rarity; };
            // The strict comparison keeps the earlier of equally rare cards.
            if (!offer->taken[std::size_t(i)] && (best < 0 || rarity(i) > rarity(best))) best = i;
        }
        boons->Pick(offer.get(), best);
        Busy(BoonSeconds);
        Decided();
    }
}

// Makes one purchase, or returns false when nothing open is affordable. Ten levels are asked for
// when twenty times the price is still below the gold: with 1000 gold that holds at a price of 49,
// not at 50.
bool SimulatedPlayer::BuyCheapest() {
    using Track = UpgradeSystem::Track;
    UpgradeSystem& shop = *run.upgrades;
    const CutleryDef* what = nullptr;
    Track track{};
    // Budget and best price so far in one: it starts at all the gold and sinks with each cheaper
    // find. At equal prices the later one wins.
    double price = run.economy->Gold();
    for (const CutleryDef& def : shop.Table()->tiers) {
        if (!shop.IsUnlocked(&def)) continue;
        for (int t = 0; t < UpgradeSystem::TrackCount; ++t) {
            if (shop.GetLevel(Track(t), &def) >= shop.OpenLevel(Track(t), &def)) continue;
            // Tracks after the first wait until a level of the tier's count was bought.
            if (t != 0 && shop.GetCountLevel(&def) == 0) continue;
            const double cost = shop.Cost(Track(t), &def, 1);
            if (cost <= price) what = &def, track = Track(t), price = cost;
        }
    }
    // Late in a run he buys as many as are small change.
    const bool bought = what && shop.TryPurchase(track, what, price * 20 < run.economy->Gold() ? 10 : 1) > 0;
    if (bought && track == Track::Count) PutPiecesOut();
    return bought;
}

// Ascending.

// When the fruit takes too long, and what was bought meanwhile hardly changes that.
bool SimulatedPlayer::WantsToAscend() {
    // Being tired has to last more than 40 seconds. If it began at an estimate of 300 seconds, a
    // drop below 210 starts the wait again, while 250 lets it run on.
    const double left = run.level->SecondsToKillEstimate();
    if (left < Patience) tiredSince = -1;
    else if (tiredSince < 0 || left < leftWhenTired * 0.7) tiredSince = now, leftWhenTired = left;
    return tiredSince >= 0 && now - tiredSince > SecondThoughts && run.tree->HasAffordableNode(run.ascension->JamIfAscendNow());
}

// The run is recorded after Ascend, so that its jam includes the payment, and before its counters
// are cleared. Its ranks are filled in once the jam is spent.
void SimulatedPlayer::AscendAndSpend() {
    Decided();
    run.ascension->Ascend();
    runs.push_back({runStartedAt - started, now - runStartedAt, deepest, bosses, run.ascension->Jam(), 0});
    ++cycleRuns;
    if (WantsToTranscend()) Transcend();
    runs.back().nodes = SpendJam();
    // Five ranks take 12 + 7.5 = 19.5 seconds; from twenty on it stays at 42.
    AdvanceTo(now + TreeSeconds + NodeSeconds * std::min(runs.back().nodes, 20));
    run.ascension->EnterGame();

    // Taken after the time in the tree, which thus belongs to no run, no lull and no chance of
    // hopping.
    runStartedAt = lastDecision = lastHopCheck = now;
    deepest = bosses = 0;
    tiredSince = -1;
    // Cleared together, as a leftover landing would point at a piece that is gone.
    pieces.clear(), landings.clear();
    mines[0] = mines[1] = {};
    PutPiecesOut();
    nextSweep = nextLook = now;
}

// The next key when the jam allows, else whatever is cheapest; what multiplies may cost more.
const TreeNodeDef* SimulatedPlayer::NodeToBuy() const {
    const SkillTreeSystem& tree = *run.tree;
    const auto affordable = [&](const TreeNodeDef* node) {
        return tree.GetLevel(*node) < node->maxLevel && tree.GetCost(node) <= run.ascension->Jam() && tree.IsUnlocked(node)
            && node->effect != TreeEffect::TranscendUnlock;
    };
    // An unaffordable key isn't saved up for; the cheapest other node is bought instead.
    const TreeNodeDef* best = tree.NextKeyNode();
    if (best && affordable(best)) return best;
    // A multiplier for 90 jam counts as 30 and so goes before a plain node for 40.
    const auto dear = [&](const TreeNodeDef* node) {
        return double(tree.GetCost(node)) / (node->isBig || node->effectUnit == "multiplier" ? LoveOfMultipliers : 1);
    };
    best = nullptr;
    for (const TreeNodeDef* node : tree.Nodes())
        if (affordable(node) && (!best || dear(node) < dear(best))) best = node;
    return best;
}

// Chooses anew after each rank, because jam, levels and unlocked nodes have changed. A refused
// purchase ends the loop too.
int SimulatedPlayer::SpendJam() {
    int bought = 0;
    for (const TreeNodeDef* node = NodeToBuy(); node && run.tree->TryPurchase(node->id); node = NodeToBuy()) ++bought;
    return bought;
}

// Telling.

std::string SimulatedPlayer::Report() const {
    // Times that never came are negative. Minutes don't turn into hours: 3725 seconds read 62:05.
    const auto clock = [](double seconds) {
        return seconds < 0 ? std::string("never") : fmt::format("{}:{:02}", int(seconds) / 60, int(seconds) % 60);
    };
    std::string text;
    const auto line = [&](const char* moment, const char* aim, const std::string& seen) { text += fmt::format("| {} | {} | {} |\n", moment, aim, seen); };
    text += "| moment | aim | seen |\n|---|---|---|\n";
    line("first fruit killed by hand", "within 0:40", clock(firstKill));
    line("second piece of cutlery", "within 1:00", clock(secondPiece));
    line("first boss", "4:00 to 6:00", clock(firstBoss));
    line("first ascension worth it", "15:00 to 25:00", clock(runs.empty() ? -1 : runs[0].length));
    line("longest time with nothing to buy or decide, in the first hour", "2:00", clock(longestLull));
    text += "\n| run | began | lasted | levels | bosses | jam | ranks bought |\n|---|---|---|---|---|---|---|\n";
    for (std::size_t i = 0; i < runs.size(); ++i) {
        const Run& r = runs[i];
        text += fmt::format("| {} | {} | {} | {} | {} | {} | {} |\n", i + 1, clock(r.startedAt), clock(r.length), r.deepest, r.bosses, r.jam, r.nodes);
    }
    if (!cycles.empty()) text += "\n| cycle | began | lasted | runs | levels | dust | door |\n|---|---|---|---|---|---|---|\n";
    for (std::size_t i = 0; i < cycles.size(); ++i) {
        const Cycle& c = cycles[i];
        const std::string door = c.door.empty() ? "" : c.door + (c.cleared ? ", cleared" : ", given up");
        text += fmt::format("| {} | {} | {} | {} | {} | {:.4g} | {} |\n", i + 1, clock(c.startedAt), clock(c.length), c.runs, c.deepest, c.dust, door);
    }
    // The current run has no row above, as a run is listed only when it ends by ascending.
    text += fmt::format("\nStill under way after {}: {} levels. {} landings in all.\n", clock(now - started), deepest, landingCount);
    return text;
}

int SimulatedPlayer::Tell(std::string_view time) {
    double amount = 0;
    const auto [unit, error] = std::from_chars(time.data(), time.data() + time.size(), amount);
    const std::string_view rest(unit, std::size_t(time.data() + time.size() - unit));
    const double seconds = rest == "h" ? 3600 : rest == "m" ? 60 : rest == "s" ? 1 : 0;
    // "3h" gives 10800 seconds. A missing or longer unit such as "3hours" leaves seconds at 0 and
    // is refused, as is anything over 1000 hours; the negated comparison also catches a NaN.
    if (error != std::errc() || !(amount > 0) || amount * seconds > 1000 * 3600 || seconds == 0) return -1;

    Frame::Restart();
    // The seed is fixed, so that changed tables can be compared without other dice.
    SimulatedPlayer player(RunSystems::Create(), 1);
    player.Play(amount * seconds);
    std::puts(player.Report().c_str());
    return 0;
}

} // namespace Marrowvane
