// Estimates of what minions, honey time, flip sword, crepe and the specials of landings add to a run. Each follows the rule
// of its system, with the numbers that the skill tree gives it, and leaves out what only shows.

#include "devtools/SimulatedPlayer.h"

#include "bonus/BonusRules.h"
#include "bonus/CrepeSlamMath.h"
#include "garden/Garden.h"
#include "landing/LandingResolver.h"
#include "landing/ProjectileFx.h"
#include "landing/SpecialRules.h"
#include "minions/MinionStrength.h"
#include "progression/SkillTreeSystem.h"
#include "run/CutleryTable.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/SpecialKeys.h"

namespace Marrowvane {

namespace {

const SpecialRules Specials;
const HoneyRules Honey;
const CrepeRules Crepe;

constexpr double BumpSeconds = 1.6;  // a minion's walk to a piece and its headbutt
constexpr double SwordSeconds = 6;   // from its first touch to the strike

} // namespace

int SimulatedPlayer::HopNear(Vec2 at, float radius, int most) {
    int hopped = 0;
    for (std::size_t i = 0; i < pieces.size() && hopped < most; ++i)
        if (Stands(pieces[i]) && (pieces[i].at - at).SqrLength() <= radius * radius) {
            Hop(int(i), HopSource::Chain);
            ++hopped;
        }
    return hopped;
}

void SimulatedPlayer::LetMinionsBump() {
    const SkillTreeSystem& tree = *run.tree;
    if (!tree.MinionMaxCount() || pieces.empty()) return;
    const MinionStrength minion;
    const double working = minion.Stamina() * BumpSeconds / double((minion.MoveSpeed() + minion.AttackSpeed()) / 2);
    minionBumps += StepSeconds * tree.MinionMaxCount() * minion.Stamina() / (working + double(minion.RestSeconds()));
    for (; minionBumps >= 1; --minionBumps)
        if (const int piece = Random::Range(0, int(pieces.size())); Stands(pieces[std::size_t(piece)])) Hop(piece, HopSource::Minion);
}

void SimulatedPlayer::StartSpecials(const Piece& landed, double gold, double damage) {
    static const EffectTarget shockwave(SpecialKeys::Shockwave), goldBurst(SpecialKeys::GoldBurst), mine(SpecialKeys::Mine), lightning(SpecialKeys::Lightning);
    const SkillTreeSystem& tree = *run.tree;
    const EffectTarget id = landed.def->target;
    const bool manual = landed.hop == HopSource::Manual;
    const Vec2 at = landed.at;
    double extra = 0;

    if (now < honeyUntil) {
        run.economy->AddGold(gold * (Honey.EffectiveGoldMultiplier() - 1));
        extra += damage * (Honey.EffectiveDamageMultiplier() - 1);
    }
    if (manual)
        for (Mine& old : mines)
            if (old.until > now && (old.at - at).SqrLength() <= Specials.mineRadius * Specials.mineRadius) {
                old.until = 0;
                extra += SpecialRules::MineDamage(damage);
            }
    if (manual && Random::Roll(tree.SpecialChanceFor(shockwave, id))) HopNear(at, Specials.shockwaveRadius, Specials.shockwaveMaxTargets);
    if (Random::Roll(tree.SpecialChanceFor(goldBurst, id))) {
        int near = 0;
        for (const Piece& piece : pieces) near += Stands(piece) && (piece.at - at).SqrLength() <= Specials.goldBurstRadius * Specials.goldBurstRadius;
        run.economy->AddGold(Specials.GoldBurstCoin(gold) * std::min(near, Specials.goldBurstMaxTargets));
    }
    if (Random::Roll(tree.SpecialChanceFor(mine, id)))
        for (Mine& free : mines)
            if (free.until <= now) {
                free = {AnySpot(), now + double(Specials.mineSeconds)};
                break;
            }
    if (manual && Random::Roll(tree.SpecialChanceFor(lightning, id)))
        extra += SpecialRules::LightningDamage(damage, HopNear(at, Specials.lightningRadius, SpecialRules::MostBolts()));
    if (Random::Roll(tree.ProjectileChanceFor(id)))
        extra += damage * double(tree.ProjectileDamageShareFor(id)) * ProjectileFx::Worth(tree, id);

    if (extra > 0) run.level->TakeDamageAt(at, extra);
}

void SimulatedPlayer::CatchHoney() {
    if (!run.tree->HoneyZoneUnlocked() || now < nextHoney) return;
    if (nextHoney > 0) honeyUntil = now + double(Honey.EffectiveDuration());
    nextHoney = now + double(Honey.WaitSeconds(Random::Value()));
}

// A strike is worth many sweeps over the whole field. What a kill leaves over hits the next fruit.
void SimulatedPlayer::SwingTheSword() {
    if (!run.tree->FlipSwordUnlocked() || !FlipRules::Comes(float(now - lastSword), float(StepSeconds))) return;
    FlipScore score = FlipRules::NewScore();
    for (int i = 0; i < hand.flips; ++i) score.Add();
    const double power = FlipRules::Power(score);
    double gold = 0, damage = 0;
    for (const Piece& piece : pieces) {
        if (piece.weight == 0) continue;
        const double merge = SkillTreeSystem::MergeStack(piece.weight);
        gold += merge * LandingResolver::SpotlessGold(piece.def);
        damage += merge * LandingResolver::SpotlessDamage(piece.def);
    }
    run.economy->AddGold(std::floor(power * FlipRules::GoldShare * gold));
    double left = power * damage * run.level->BoonDamageFactor();
    for (int carries = 0; left > 0 && carries <= FlipRules::MaxCarries; ++carries) left = run.level->TakeDamageCarryAt(finger, left);
    Busy(SwordSeconds);
    lastSword = now + SwordSeconds;
}

// Inside, layer after layer breaks and pays; all of it slams onto the fruit that waited.
void SimulatedPlayer::DigThroughCrepe() {
    if (!run.tree->CrepeUnlocked() || now < nextCrepe) return;
    if (nextCrepe > 0) {
        const double seconds = double(Crepe.StaySeconds()), growth = double(Crepe.layerGrowth);
        const int layers = std::min(Crepe.maxLayers, int(std::log(1 + seconds * (growth - 1) / double(Crepe.layerFirstSeconds)) / std::log(growth)));
        run.economy->AddGold(layers * Crepe.GoldOfLayer(garden->LandingGoldPerSecond()));
        run.level->TakeDamageAtUnmetered(finger, Crepe.Slam(CrepeSlamMath::WeightSum(layers, growth), run.level->SlowDamagePerSecond(), run.level->MaxHp()));
        Busy(seconds);
    }
    nextCrepe = now + double(Crepe.WaitSeconds(Random::Value()));
}

} // namespace Marrowvane
