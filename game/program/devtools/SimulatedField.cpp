// Estimates of what minions, honey time, flip sword, crepe and the specials of landings add to a run. Each follows the rule
// of its system, with the numbers that the skill tree gives it, and leaves out what only shows.

#include "devtools/SimulatedPlayer.h"

#include "bonus/CrepeSlamMath.h"
#include "bonus/FlipArc.h"
#include "garden/Garden.h"
#include "landing/LandingResolver.h"
#include "landing/ProjectileFx.h"
#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidPerks.h"
#include "run/CutleryTable.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/SpecialKeys.h"

namespace Marrowvane {

namespace {

constexpr float ShockwaveRadius = 2.2f, GoldBurstRadius = 2.6f, MineRadius = 1.2f, LightningRadius = 3;
constexpr double MineSeconds = 12;
constexpr double BumpSeconds = 1.6;        // a minion's walk to a piece and its headbutt
constexpr double HoneyWait = 46, HoneySeconds = 5, HoneyGold = 2, HoneyDamage = 1.5;
constexpr double SwordWait = 80, SwordSeconds = 6, SwordSweeps = 8, SwordGold = 0.5;
constexpr int SwordCarries = 8;
constexpr double CrepeWait = 120, CrepeSeconds = 5, CrepeLayer = 0.16, CrepeGrowth = 1.25, CrepeLayerGold = 4;
constexpr int CrepeLayers = 20;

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
    const double speed = (tree.MinionMoveSpeedMultiplier() + tree.MinionAttackSpeedMultiplier()) / 2;
    const double working = tree.MinionStamina() * BumpSeconds / speed;
    minionBumps += StepSeconds * tree.MinionMaxCount() * tree.MinionStamina() / (working + tree.MinionRestSeconds() * BoonSystem::MinionRestFactor);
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
        const double final = VoidPerks::HoneyFinal();
        run.economy->AddGold(gold * ((HoneyGold + tree.HoneyZoneGoldBonus()) * final - 1));
        extra += damage * ((HoneyDamage + tree.HoneyZoneDamageBonus()) * final - 1);
    }
    if (manual)
        for (Mine& old : mines)
            if (old.until > now && (old.at - at).SqrLength() <= MineRadius * MineRadius) {
                old.until = 0;
                extra += damage * tree.MineDamageMultiplier() * BoonSystem::MineDamageFactor;
            }
    if (manual && Random::Roll(tree.SpecialChanceFor(shockwave, id))) HopNear(at, ShockwaveRadius, 3);
    if (Random::Roll(tree.SpecialChanceFor(goldBurst, id))) {
        int near = 0;
        for (const Piece& piece : pieces) near += Stands(piece) && (piece.at - at).SqrLength() <= GoldBurstRadius * GoldBurstRadius;
        run.economy->AddGold(std::floor(gold / 2) * std::min(near, 20));
    }
    if (Random::Roll(tree.SpecialChanceFor(mine, id)))
        for (Mine& free : mines)
            if (free.until <= now) {
                free = {AnySpot(), now + MineSeconds};
                break;
            }
    if (manual && Random::Roll(tree.SpecialChanceFor(lightning, id)))
        extra += damage * tree.LightningDamageShare() * BoonSystem::LightningShareFactor * HopNear(at, LightningRadius, std::min(tree.LightningChain(), 4));
    if (Random::Roll(tree.ProjectileChanceFor(id)))
        extra += damage * double(tree.ProjectileDamageShareFor(id)) * ProjectileFx::Worth(tree, id);

    if (extra > 0) run.level->TakeDamageAt(at, extra);
}

void SimulatedPlayer::CatchHoney() {
    if (!run.tree->HoneyZoneUnlocked() || now < nextHoney) return;
    if (nextHoney > 0) honeyUntil = now + HoneySeconds * run.tree->HoneyZoneDurationMultiplier();
    nextHoney = now + HoneyWait / (1 + run.tree->HoneyZoneChancePercent() / 100);
}

// A strike is worth many sweeps over the whole field. What a kill leaves over hits the next fruit.
void SimulatedPlayer::SwingTheSword() {
    const SkillTreeSystem& tree = *run.tree;
    if (!tree.FlipSwordUnlocked() || now < nextSword) return;
    if (nextSword > 0) {
        FlipScore score;
        score.step *= double(tree.FlipSwordGainMultiplier());
        for (int i = 0; i < hand.flips; ++i) score.Add();
        const double power = score.multiplier * SwordSweeps * double(tree.FlipSwordPowerMultiplier());
        double gold = 0, damage = 0;
        for (const Piece& piece : pieces) {
            if (piece.weight == 0) continue;
            const double merge = SkillTreeSystem::MergeStack(piece.weight);
            gold += merge * LandingResolver::SpotlessGold(piece.def);
            damage += merge * LandingResolver::SpotlessDamage(piece.def);
        }
        run.economy->AddGold(std::floor(power * SwordGold * gold));
        double left = power * damage * run.level->BoonDamageFactor();
        for (int carries = 0; left > 0 && carries <= SwordCarries; ++carries) left = run.level->TakeDamageCarryAt(finger, left);
        Busy(SwordSeconds);
    }
    nextSword = now + SwordWait / (1 + double(tree.FlipSwordChancePercent() + BoonSystem::FlipChancePercent) / 100);
}

// Inside, layer after layer breaks and pays; all of it slams onto the fruit that waited.
void SimulatedPlayer::DigThroughCrepe() {
    const SkillTreeSystem& tree = *run.tree;
    if (!tree.CrepeUnlocked() || now < nextCrepe) return;
    if (nextCrepe > 0) {
        const double seconds = CrepeSeconds + double(tree.CrepeDurationBonus());
        const int layers = std::min(CrepeLayers, int(std::log(1 + seconds * (CrepeGrowth - 1) / CrepeLayer) / std::log(CrepeGrowth)));
        run.economy->AddGold(std::floor(layers * CrepeLayerGold * garden->LandingGoldPerSecond() * double(tree.CrepeGoldMultiplier())));
        const double slam = CrepeSlamMath::Slam(CrepeSlamMath::WeightSum(layers, CrepeGrowth), run.level->SlowDamagePerSecond(),
                                                run.level->MaxHp(), CrepeLayer, CrepeGrowth);
        run.level->TakeDamageAtUnmetered(finger, slam * double(tree.CrepeSlamMultiplier()));
        Busy(seconds);
    }
    nextCrepe = now + CrepeWait / (1 + double(tree.CrepeChancePercent() + BoonSystem::CrepeChancePercent) / 100);
}

} // namespace Marrowvane
