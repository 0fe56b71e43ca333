// The field of the simulated player: what makes cutlery hop, where it lands, and what its landings start. Each follows the rule
// of its system with that system's own numbers, and leaves out what only shows.

#include "devtools/SimulatedPlayer.h"

#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "garden/Garden.h"
#include "input/TouchTuning.h"
#include "landing/LandingResolver.h"
#include "landing/ProjectileFx.h"
#include "minions/MinionStrength.h"
#include "progression/SkillTreeSystem.h"
#include "run/CutleryTable.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/RunRecord.h"
#include "run/SpecialKeys.h"
#include "toys/ToyRules.h"

namespace Marrowvane {

namespace {

const SpecialRules Specials;
const TouchTuning Glass;

constexpr float UnitsPerMm = 0.109f;    // of a phone's glass
constexpr float HalfPiece = 0.3f;       // a ring touches a piece before it reaches its middle
constexpr double BumpSeconds = 1.6;     // a minion's walk to a piece and its headbutt

// An edge of the field throws back what would fly over it.
float Reflected(float v, float low, float high) { return Clamp(v < low ? 2 * low - v : v > high ? 2 * high - v : v, low, high); }

} // namespace

// --- Hops ---

void SimulatedPlayer::Hop(int index, HopSource why, double when) {
    // Nothing is tested here: callers ask Stands first, or a piece in the air would get a second
    // landing.
    Piece& piece = pieces[std::size_t(index)];
    piece.landsAt = when + double(CutleryMotion().windupSeconds) + double(CutleryInstance::FlightSeconds(*piece.def));
    piece.hop = why;
    // The heap holds an index and no pointer, since the list of pieces may grow and move while
    // this one flies.
    landings.push_back({piece.landsAt, index});
    std::push_heap(landings.begin(), landings.end());
}

int SimulatedPlayer::HopNear(Vec2 at, float radius, int most) {
    int hopped = 0;
    // Pieces are taken in the order of the list, not by distance, so with a small limit the
    // nearest may stay where it is.
    for (std::size_t i = 0; i < pieces.size() && hopped < most; ++i)
        if (Stands(pieces[i]) && (pieces[i].at - at).SqrLength() <= radius * radius) {
            Hop(int(i), HopSource::Chain, now);
            ++hopped;
        }
    return hopped;
}

void SimulatedPlayer::HopByThemselves() {
    if (run.tree->Sum(TreeEffect::AutoTrigger) <= 0) return;
    // The rate is per second, so it is cut down to the step: 0.2 a second with a step of 0.1 s is
    // a chance of 0.02 for each piece.
    for (std::size_t i = 0; i < pieces.size(); ++i)
        if (Stands(pieces[i]) && Random::Roll(run.tree->AutoTriggerRateFor(pieces[i].def->target) * float(StepSeconds))) Hop(int(i), HopSource::Auto, now);
}

void SimulatedPlayer::LetMinionsBump() {
    if (!run.tree->MinionMaxCount() || pieces.empty()) return;
    const MinionStrength minion;
    // The time for one bout, in which a minion makes as many bumps as it has stamina before it
    // rests.
    const double working = minion.Stamina() * BumpSeconds / double((minion.MoveSpeed() + minion.AttackSpeed()) / 2);
    // With a stamina of 5, both speeds at 1 and a rest of 2 s, a minion makes 5 bumps in 5 * 1.6 +
    // 2 = 10 s, so three of them make 1.5 a second. What is less than a whole bump is kept for
    // later steps.
    minionBumps += StepSeconds * run.tree->MinionMaxCount() * minion.Stamina() / (working + double(minion.RestSeconds()));
    for (; minionBumps >= 1; --minionBumps) {
        const auto first = std::size_t(Random::Range(0, int(pieces.size())));
        // The search goes once around the list from a random start: with five pieces and a start
        // of 3, in the order 3, 4, 0, 1, 2. If none stands there, the bump is lost.
        for (std::size_t i = 0; i < pieces.size(); ++i)
            if (const std::size_t piece = (first + i) % pieces.size(); Stands(pieces[piece])) {
                Hop(int(piece), HopSource::Minion, now);
                break;
            }
    }
}

// --- The rings of a touch screen ---

float SimulatedPlayer::RingReach() const {
    const SkillTreeSystem& tree = *run.tree;
    // Only what the ring on glass has beyond the base radius is added, so what the tree gives
    // isn't lost in it. A ring of 10 mm is 1.09 units; with a base of 0.7 it adds 0.39, and with a
    // larger base nothing.
    const float grown = std::max(0.f, Glass.ringMm * UnitsPerMm - tree.BaseClickRadius()) + (tree.CircleNodeOwned() ? Glass.ringNodeMm * UnitsPerMm : 0);
    return tree.ClickRadius() + grown + HalfPiece;
}

// One follows the finger; the other stays behind, drifts to where much stands, and makes it hop.
void SimulatedPlayer::MoveRings() {
    const SkillTreeSystem& tree = *run.tree;
    ringReach = RingReach();
    // The cursors get the ring's own size; the half piece belongs only to the test of what it
    // touches.
    rings.Radius = ringReach - HalfPiece;
    rings.Field = Field;
    rings.IdleSeconds = Glass.idleWait;
    rings.Speed = Glass.driftSpeed * tree.IdleCursorSpeedMultiplier();
    rings.Distance = Glass.driftDistance;
    rings.RestSeconds = Glass.driftRest * tree.IdleCursorRestMultiplier();
    rings.BeginFrame({});
    // A busy hand isn't on the field, so no finger is reported for this step.
    if (now >= busyUntil) rings.AddFinger(1, finger, false, 0, 0);
    rings.EndFrame(2, now, float(StepSeconds));
    // A small piece whose time is up is taken back before a ring can send it up again. One that is
    // still in the air is left alone until Land takes it. A lentUntil of zero means that it isn't
    // lent.
    for (std::size_t i = 0; i < pieces.size(); ++i)
        if (pieces[i].lentUntil > 0 && now >= pieces[i].lentUntil && Stands(pieces[i])) TakeBack(pieces[i]);
        else if (const auto ring = Stands(pieces[i]) ? RingAt(pieces[i].at) : std::nullopt) Hop(int(i), *ring, now);
}

// Why a piece that stands there hops, if a ring is over it.
std::optional<HopSource> SimulatedPlayer::RingAt(Vec2 at) const {
    // Where two rings overlap, the first in the list gives the reason for the hop.
    for (const MobileCursors::Cursor& ring : rings.Cursors())
        if ((ring.pos - at).SqrLength() <= ringReach * ringReach) return rings.SourceOf(ring);
    return {};
}

// --- Landings ---

Vec2 SimulatedPlayer::LandingPlace(const Piece& piece) const {
    using Magnet = ToyRules::Magnet;
    if (now < times.magnetUntil && Distance(piece.at, magnet) < Field.width * Magnet::Reach) return magnet + Random::InUnitDisc() * Magnet::PileRadius;
    const Vec2 to = piece.at + Random::InUnitDisc() * piece.def->hopRange;
    // Between edges at 0 and 10, a landing at 12 comes back to 8 and one at -3 to 3. One at 25
    // would come back to -5, beyond the other edge, and is held at 0.
    return {Reflected(to.x, Field.Left(), Field.Right()), Reflected(to.y, Field.Bottom(), Field.Top())};
}

void SimulatedPlayer::Land(int index, double when) {
    Piece& landed = pieces[std::size_t(index)];
    landed.at = LandingPlace(landed);
    landed.landsAt = 0;
    // A slot emptied in flight still has its landing in the heap. It is only marked as landed,
    // which makes it free for LendSmallOnes.
    if (landed.weight == 0) return;
    Strike(landed);
    Piece& piece = pieces[std::size_t(index)];  // small ones may have joined the list
    // The next hop starts from the moment of landing and not from the end of the step, so no time
    // is lost between hops.
    if (piece.lentUntil > 0 && now >= piece.lentUntil) TakeBack(piece);
    else if (const auto ring = Stands(piece) ? RingAt(piece.at) : std::nullopt) Hop(index, *ring, when);
}

void SimulatedPlayer::TakeBack(Piece& small) {
    // The slot stays in the list, since removing it would shift the indices that wait in the heap.
    small.weight = 0;
    --smallOnes;
}

// The piece is taken by value, because the specials may lengthen the list and leave a reference
// into it dangling.
void SimulatedPlayer::Strike(Piece piece, bool slam) {
    ++landingCount;
    garden->ReportLanding(piece.at, piece.weight);
    const Worth spot = WorthAt(piece.at, HopSources::IsIdleCursor(piece.hop));
    const auto [gold, damage] = LandingResolver::Resolve({.def = piece.def, .at = piece.at, .weight = piece.weight, .by = piece.hop, .slam = slam,
                                                          .gold = spot.gold, .damage = spot.damage});
    StartSpecials(piece, gold, damage);
}

void SimulatedPlayer::StartSpecials(const Piece& landed, double gold, double damage) {
    static const EffectTarget shockwave(SpecialKeys::Shockwave), goldBurst(SpecialKeys::GoldBurst), mine(SpecialKeys::Mine), lightning(SpecialKeys::Lightning),
        mini(SpecialKeys::MiniCutlery);
    const SkillTreeSystem& tree = *run.tree;
    const EffectTarget id = landed.def->target;
    const bool manual = landed.hop == HopSource::Manual;
    const Vec2 at = landed.at;
    const auto hurt = [&](RunRecord::Source source, double more) {
        RunRecord::Add(source, more);
        run.level->TakeDamageAt(at, more);
    };

    // Mines are set off before a new one can be laid further down, so a landing can't set off its
    // own.
    if (manual)
        for (Mine& old : mines)
            if (old.until > now && (old.at - at).SqrLength() <= Specials.mineRadius * Specials.mineRadius) {
                // Cleared first, which frees the slot for a new mine.
                old.until = 0;
                hurt(RunRecord::Source::Mine, SpecialRules::MineDamage(damage));
                HopNear(old.at, Specials.mineBlastRadius, Specials.mineBlastMaxTargets);
            }
    if (manual && Random::Roll(tree.SpecialChanceFor(shockwave, id))) HopNear(at, Specials.shockwaveRadius, Specials.shockwaveMaxTargets);
    if (Random::Roll(tree.SpecialChanceFor(goldBurst, id))) {
        int near = 0;
        for (const Piece& piece : pieces) near += Stands(piece) && (piece.at - at).SqrLength() <= Specials.goldBurstRadius * Specials.goldBurstRadius;
        // With a coin of 4, seven pieces near and a limit of 5, the burst pays 20.
        Earn(RunRecord::Source::GoldBurst, Specials.GoldBurstCoin(gold) * std::min(near, Specials.goldBurstMaxTargets));
    }
    if (Random::Roll(tree.SpecialChanceFor(mine, id)))
        for (Mine& free : mines)
            if (free.until <= now) {
                free = {AnySpot(), now + double(Specials.mineSeconds)};
                break;
            }
    if (manual && Random::Roll(tree.SpecialChanceFor(lightning, id)))
        hurt(RunRecord::Source::Zap, SpecialRules::LightningDamage(damage, HopNear(at, Specials.lightningRadius, SpecialRules::MostBolts())));
    if (const float chance = tree.SpecialChanceFor(mini, id); chance > 0) {
        int lucky = 0;
        // One roll for each unit of weight, up to a limit: a weight of 6 with a limit of 4 rolls
        // four times. Two lucky rolls with a miniCount of 3 then lend 6 small ones.
        for (int roll = std::min(landed.weight, SpecialRules::MostMiniRolls); roll > 0; --roll) lucky += Random::Value() < chance;
        LendSmallOnes(landed, lucky * Specials.miniCount);
    }
    if (Random::Roll(tree.ProjectileChanceFor(id))) {
        hurt(RunRecord::Source::Shards, damage * double(tree.ProjectileDamageShareFor(id)) * ProjectileFx::Worth(tree, id));
        // The shards hurt the fruit after any landing, but make others hop only after one by hand.
        if (manual) HopNear(at, ProjectileFx::Range, ProjectileFx::MaxHops);
    }
}

void SimulatedPlayer::Earn(RunRecord::Source source, double gold) {
    // Gold is recorded and paid in one place, so that the two can't drift apart.
    RunRecord::AddGold(source, gold);
    run.economy->AddGold(gold);
}

void SimulatedPlayer::LendSmallOnes(const Piece& like, int count) {
    // If the pool is full already, the loop doesn't run and none are lent.
    const int most = std::min(smallOnes + count, CutlerySpawner::MiniPoolTarget());
    for (std::size_t i = 0; smallOnes < most; ++i) {
        // This may move the whole list, which is why Strike hands on a copy and Land fetches its
        // piece again.
        if (i == pieces.size()) pieces.emplace_back();
        Piece& piece = pieces[i];
        // A slot is free if it has no weight, no landing on its way and either was never used or
        // held a small one. A new piece in a slot with a pending landing would come down at the
        // wrong time.
        if (piece.weight > 0 || piece.landsAt > 0 || (piece.def && piece.lentUntil <= 0)) continue;
        piece = {like.def, like.at + Random::InUnitDisc() * drawer->spawnScatterRadius, like.weight, 0, HopSource::Auto, now + double(Specials.miniSeconds)};
        ++smallOnes;
    }
}

} // namespace Marrowvane
