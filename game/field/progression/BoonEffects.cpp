// What the cards do: at once, and for the rest of the run.

#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "cutlery/CutlerySpawner.h"
#include "garden/GardenView.h"
#include "minions/MiniFruitManager.h"
#include "progression/BoonGifts.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "run/CutleryTable.h"
#include "run/UpgradeSystem.h"

namespace Marrowvane {

using enum BoonEffect;

// --- At once ---

void BoonSystem::Apply(const BoonDef& def) {
    // Measured before AddStacks raises the card's level, so SupplyCrate hands out the difference
    // this pick makes and not the pieces of earlier picks again.
    const int crates = CrateGranted(), count = RoundToInt(double(def.Value()));
    AddStacks(def.id, 1);
    switch (def.effect) {
        case AgingDamage:
        // Every copy is kept with its own pick time, so two cards of one kind age separately.
        // StallDamage needs no entry, since it counts from the last kill.
        case AgingGold: run.aging.push_back({&def, Time::Now()}); break;
        case SupplyCrate:
            if (const CutleryDef* best = BestTier()) GrantCutlery(*best, CrateGranted() - crates);
            break;
        case LegionCall: GrantAll(count); break;
        case HoneyNow:
            if (HotTime::Instance) HotTime::Instance->RequestJarNow();
            break;
        case SuperMinion:
            if (MiniFruitManager::Instance) MiniFruitManager::Instance->SpawnSuper();
            break;
        case FlipNow:
            if (FlipSword::Instance) FlipSword::Instance->RequestSummon();
            break;
        case CrepeNow:
            // The Taker is asked first. If it takes the portal, the dimension is not asked to open
            // as well.
            if (!(BoonGifts::Taker && BoonGifts::Taker->TakePortal()) && CrepeDimension::Instance) CrepeDimension::Instance->RequestOpen();
            break;
        case DoublePick: run.doubleNext = true; break;
        case TicketBundle: GrantTickets(count); break;
        // The remaining effects need no action here: their stacks are enough for Bake to find
        // them.
        default: break;
    }
}

// Keeps the order of the shop's table, on which BestTier relies when it takes the last one.
// Without a shop or its table the list is empty.
std::vector<const CutleryDef*> BoonSystem::UnlockedTiers() {
    std::vector<const CutleryDef*> tiers;
    if (const UpgradeSystem* shop = UpgradeSystem::Instance; shop && shop->Table())
        for (const CutleryDef& def : shop->Table()->tiers) if (shop->IsUnlocked(&def)) tiers.push_back(&def);
    return tiers;
}

const CutleryDef* BoonSystem::BestTier() {
    const std::vector<const CutleryDef*> tiers = UnlockedTiers();
    return tiers.empty() ? nullptr : tiers.back();
}

int BoonSystem::CrateRequested() const {
    int pieces = 0;
    for (const IdLevelEntry& picked : PickOrder())
        if (const BoonDef* def = Def(picked.id); def && def->effect == SupplyCrate)
            pieces = AddSat(pieces, MulSat(picked.level, RoundToInt(double(def->Value()))));
    return std::max(0, pieces);
}

void BoonSystem::GrantCutlery(const CutleryDef& def, int count) {
    if (count < 1 || !CutlerySpawner::Instance) return;
    int& granted = run.cutlery[def.id];
    // The tally grows by what the spawner answers, not by the count that was asked for.
    granted = AddSat(granted, CutlerySpawner::Instance->SpawnBonus(&def, count, true));
}

// A scene may hand the pieces out later; they belong to this run and to no other.
void BoonSystem::GrantAll(int count) {
    const std::vector<const CutleryDef*> tiers = UnlockedTiers();
    // This may run much later, so it holds a Ref to test and the number of the run that made the
    // promise. If the system is gone or another run has begun, nothing is spawned.
    const auto spawn = [self = Ref<BoonSystem>(this), promised = runNumber](const BoonGifts::Tiers& batch, int each) {
        if (self && self->runNumber == promised && CutlerySpawner::Instance) CutlerySpawner::Instance->SpawnBonusMany(batch, each, true);
    };
    const bool later = count > 0 && BoonGifts::Taker && BoonGifts::Taker->TakeLegion(tiers, count, spawn);
    for (const CutleryDef* def : tiers) {
        // When the Taker accepts, the whole count is entered now, because the delayed spawn does
        // not touch the tally. Otherwise GrantCutlery spawns and enters the pieces together.
        if (later) run.cutlery[def->id] = AddSat(run.cutlery[def->id], count);
        else GrantCutlery(*def, count);
    }
}

void BoonSystem::GrantTickets(int count) {
    const int added = RelicSystem::Instance ? RelicSystem::Instance->AddTickets(count) : 0;
    // The Taker gets the number AddTickets answered, which need not be the count on the card. The
    // garden launches a ticket when nobody takes them.
    if (!(BoonGifts::Taker && BoonGifts::Taker->TakeTickets(added)) && GardenView::Instance) GardenView::Instance->TryLaunchTicket({}, 2);
}

// --- Those that grow ---

double BoonSystem::PeriodFor(const BoonDef& def) const {
    // The first card runs at the plain period and further ones shorten it: with SpeedupPerCard at
    // 0.5, two cards would turn 30 seconds into 20. A period below 1 counts as 1, which also keeps
    // the division in PercentAfter away from zero.
    return double(std::max(1.f, def.period)) / (1 + SpeedupPerCard * std::max(0, Stacks(def.id) - 1));
}
double BoonSystem::SinceKill() {
    return LevelController::Instance ? std::max(0.0, Time::Now() - LevelController::Instance->LastKillTime()) : 0;
}
double BoonSystem::PercentAfter(const BoonDef& def, double seconds) const {
    // Grows in whole steps: value 5, period 10 and cap 40 give 15 percent after 34 seconds with
    // one card, and 40 from second 80 on. Since the period depends on the stacks held now, another
    // copy also recounts the time already passed.
    return std::min(double(def.Cap()), std::floor(std::max(0.0, seconds) / PeriodFor(def)) * double(def.Value()));
}

// --- For the rest of the run ---

namespace {

// Stays far below the largest float, so turning a huge double into a float does not give infinity.
float Single(double v) { return float(Clamp(v, -1e30, 1e30)); }

// All cards together. What adds up is in percent, points or seconds; the rest multiplies.
struct Totals {
    double damage = 0, gold = 0, spoils = 0, cursor = 0, jump = 0, honey = 0, crit = 0, shards = 0, lightning = 0, flip = 0, crepe = 0;
    double damageMult = 1, goldMult = 1, killGold = 1, boss = 1, critDamage = 1, mine = 1, execute = 1, frenzy = 1, topTier = 1;
    double lightningDamage = 1, minionRest = 1;
    float executeBelow = 0, frenzySeconds = 0;

    void Add(const BoonDef& def, int cards) {
        const double value = double(def.Value()), sum = value * cards;
        // Equal cards multiply: 1.5 taken twice gives 2.25. A value of 0 or less counts as 1, so a
        // blank number in the table cannot wipe out the whole product.
        const auto power = [&](double v) { return v > 0 ? Finite(std::pow(v, cards)) : 1; };
        switch (def.effect) {
            case DamagePercent: damage += sum; break;
            case GoldPercent: gold += sum; break;
            case BossSpoils: spoils += sum; break;
            case CursorSize: cursor += sum; break;
            case JumpSpeed: jump += sum; break;
            case HoneyNow: honey += sum; break;
            case CritChance: crit += sum; break;
            case ProjectileChance: shards += sum; break;
            case LightningChance: lightning += sum; break;
            case FlipNow: flip += std::max(0.0, sum); break;
            case CrepeNow: crepe += std::max(0.0, sum); break;
            case DamageMult: damageMult *= power(value); break;
            case GoldMult: goldMult *= power(value); break;
            case KillGoldMult: killGold *= power(value); break;
            case BossDamage: boss *= power(value); break;
            case CritDamageMult: critDamage *= power(value); break;
            case MineDamageMult: mine *= power(value); break;
            case TopTierMult: topTier *= power(value); break;
            // Here 0 is a real value and means no rest at all, so it must not go through power,
            // which would turn it into 1.
            case MinionNoRest: minionRest *= value > 0 ? power(value) : 0; break;
            case ExecuteDamage:
                execute *= power(value);
                // Thresholds do not add up. The widest one holds for the joint factor, turned from
                // percent into a fraction: 15 becomes 0.15.
                executeBelow = std::max(executeBelow, Clamp01(def.value2 / 100));
                break;
            case Frenzy:
                frenzy *= power(value);
                frenzySeconds = std::max(frenzySeconds, def.period);
                break;
            case LightningStorm:
                lightning += sum;
                lightningDamage *= power(double(def.value2));
                break;
            default: break;  // done at once, or growing
        }
    }
};

} // namespace

double BoonSystem::CurrentBoost() {
    // A stat of 25 gives 1.25. Negative stats count as 0, so the boost never weakens a card.
    return RelicSystem::Instance ? 1 + std::max(0.0, RelicSystem::Instance->Stat(RelicStat::BoonBoost)) / 100 : 1;
}

// What falls off each fruit, before relics help. The highest limit of the cards counts.
double BoonSystem::CrackedPercent(const BoonDef* next) const {
    double percent = 0, cap = 0;
    const auto add = [&](const BoonDef* def, int cards) {
        if (!def || def->effect != CrackedFruit) return;
        percent += double(def->Value()) * cards;
        cap = std::max(cap, double(def->Cap()));
    };
    for (const IdLevelEntry& picked : PickOrder()) add(Def(picked.id), picked.level);
    add(next, 1);
    return std::min(percent, cap);
}

void BoonSystem::Rebake() { Bake(CurrentBoost()); }

// Starts from fresh totals and overwrites the results, so baking repeatedly does not pile anything
// up.
void BoonSystem::Bake(double boost) {
    Totals all;
    double grownDamage = 0, grownGold = 0;
    // True when a result depends on the clock; such numbers hold for the moment of the bake and go
    // stale afterwards.
    growing = !run.aging.empty();
    for (const IdLevelEntry& picked : PickOrder()) {
        const BoonDef* def = Def(picked.id);
        if (!def) continue;
        all.Add(*def, picked.level);
        if (def->effect != StallDamage) continue;
        // PercentAfter speaks for one card, hence the level. The aging cards below have an entry
        // per pick and need no such factor.
        grownDamage += picked.level * PercentAfter(*def, SinceKill());
        growing = true;
    }
    for (const AgingCard& card : run.aging) (card.def->effect == AgingGold ? grownGold : grownDamage) += PercentAfter(*card.def, Time::Now() - card.since);

    // The boost widens the percent and leaves the base of 1 alone: 40 percent with boost 1.25
    // gives 1.5.
    const auto raised = [&](double percent) { return 1 + boost * percent / 100; };
    EffectBoost = boost;
    // Spoils form a factor of their own in both layers: 50 percent damage and 20 percent spoils
    // without a boost make 1.5 * 1.2 = 1.8, not 1.7.
    DamageLayer = Finite(all.damageMult * raised(all.damage + grownDamage) * raised(all.spoils));
    GoldLayer = Finite(all.goldMult * raised(all.gold + grownGold) * raised(all.spoils));
    KillGoldFactor = all.killGold;
    BossDamageMult = all.boss;
    ExecuteMult = all.execute;
    ExecuteThreshold = all.executeBelow;
    FrenzyMult = all.frenzy;
    FrenzySeconds = all.frenzySeconds;
    // The boost comes after the cards' cap and may pass it: 10 percent with 1.25 becomes 0.125.
    // The whole fruit is the last limit.
    CrackedFraction = Clamp01(Single(boost * CrackedPercent() / 100));
    CritDamageFactor = Single(all.critDamage);
    MineDamageFactor = Single(all.mine);
    LightningShareFactor = Single(all.lightningDamage);
    CursorRadiusFactor = Single(raised(all.cursor));
    JumpSpeedFactor = Single(raised(all.jump));
    MinionRestFactor = Single(all.minionRest);
    CritBonus = Single(boost * all.crit);
    ProjectileBonus = Single(boost * all.shards);
    LightningBonus = Single(boost * all.lightning);
    HoneyExtraSeconds = Single(all.honey);
    FlipChancePercent = Single(boost * all.flip);
    CrepeChancePercent = Single(boost * all.crepe);
    TopTierMult = all.topTier;
    // Settled at bake time, so a tier unlocked later takes over at the next bake. Without a factor
    // above 1 no tier is marked.
    TopTierDef = all.topTier > 1 ? BestTier() : nullptr;
}

} // namespace Marrowvane
