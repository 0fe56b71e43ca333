// Estimates of what minions, honey time and the specials of landings add to a run. Each follows the rule of its system,
// with the numbers that the skill tree gives it, and leaves out what only shows.

#include "devtools/SimulatedPlayer.h"

#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"
#include "run/CutleryTable.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/SpecialKeys.h"

namespace Marrowvane {

namespace {

constexpr float ShockwaveRadius = 2.2f, GoldBurstRadius = 2.6f, MineRadius = 1.2f, LightningRadius = 3;
constexpr double MineSeconds = 12;
constexpr double BumpSeconds = 1.6;        // a minion's walk to a piece and its headbutt
constexpr double ShardsThatHit = 0.6;      // of those that fly
constexpr double HoneyWait = 46, HoneySeconds = 5, HoneyGold = 2, HoneyDamage = 1.5;

} // namespace

int SimulatedPlayer::HopNear(Vec2 at, float radius, int most) {
    int hopped = 0;
    for (std::size_t i = 0; i < pieces.size() && hopped < most; ++i)
        if (Stands(pieces[i]) && (pieces[i].at - at).SqrLength() <= radius * radius) Hop(int(i), HopSource::Chain), ++hopped;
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
        const double final = TranscendSystem::HoneyFinal();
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
        extra += damage * tree.ProjectileDamageShareFor(id) * ShardsThatHit * tree.ProjectileDirectionsFor(id) * tree.ProjectileChainDepthFor(id);

    if (extra > 0) run.level->TakeDamageAt(at, extra);
}

void SimulatedPlayer::CatchHoney() {
    if (!run.tree->HoneyZoneUnlocked() || now < nextHoney) return;
    if (nextHoney > 0) honeyUntil = now + HoneySeconds * run.tree->HoneyZoneDurationMultiplier();
    nextHoney = now + HoneyWait / (1 + run.tree->HoneyZoneChancePercent() / 100);
}

} // namespace Marrowvane
