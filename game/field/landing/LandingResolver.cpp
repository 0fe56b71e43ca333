#include "landing/LandingResolver.h"

#include "bonus/HotTime.h"
#include "cutlery/CutleryInstance.h"
#include "effects/NumberPopup.h"
#include "effects/SurfaceDebris.h"
#include "landing/LandingSpecials.h"
#include "landing/ProjectileFx.h"
#include "pickups/PickupSystem.h"
#include "platform/IntensityDirector.h"
#include "platform/PerfMarks.h"
#include "platform/TimeDirector.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidPerks.h"
#include "run/Contribution.h"
#include "run/EconomyManager.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "run/RunRecord.h"
#include "run/UpgradeSystem.h"
#include "surfaces/ErosionMask.h"
#include "toys/VoidGrab.h"

namespace Marrowvane {

namespace {

// Shared by crits and super-crits, so each kind also holds back the other.
double lastCritHitstopAt = Time::LongAgo;

// How hard a landing hit.
enum class Blow { Plain, Crit, SuperCrit };

double TopTierFactor(const CutleryDef* def) { return def == BoonSystem::TopTierDef ? BoonSystem::TopTierMult : 1.0; }

// Changes damage in place. The super-crit is rolled only after a crit, and the factors multiply:
// 10 with factors 2 and 3 becomes 20 on a crit and 60 on a super-crit.
Blow RollBlow(const CritOdds& odds, double& damage) {
    if (!Random::Roll(odds.crit)) return Blow::Plain;
    damage *= odds.critFactor;
    if (!Random::Roll(odds.superCrit)) return Blow::Crit;
    damage *= odds.superFactor;
    return Blow::SuperCrit;
}

void PayGold(Vec2 at, double gold) {
    const PerfMarks::Stage stage(PerfMarks::Pickup);
    if (Homeward::NoRewards()) return;
    // Gold becomes a pickup on the field if it can; without a pickup system it goes straight to
    // the account.
    if (PickupSystem::Instance) PickupSystem::Instance->SpawnGold(at, gold);
    else if (EconomyManager::Instance) EconomyManager::Instance->AddGold(gold);
}

void ShowDamage(const LevelController& level, const Landing& landing, double damage, Blow blow) {
    const PerfMarks::Stage stage(PerfMarks::Popup);
    if (landing.slam) {
        // A slam hits with many pieces, so its damage goes to VoidGrab and gets no popup here.
        if (VoidGrab::Instance) VoidGrab::Instance->AddSlamDamage(damage);
        return;
    }
    NumberPopup* popup = NumberPopup::Instance;
    if (!popup) return;
    using Mark = NumberPopup::Mark;
    // The zero of seed mode appears only while Homeward is quiet and doesn't silence the music;
    // otherwise the damage is reported even if it is 0.
    if (!Homeward::Quiet()) popup->Report(landing.at, damage, blow == Blow::SuperCrit ? Mark::SuperCrit : blow == Blow::Crit ? Mark::Crit : Mark::None);
    else if (level.SeedMode() && !Homeward::SilencesMusic()) popup->ReportZero(landing.at);
}

float DamageFraction(const LevelController* level, double damage) {
    // Without a level or hit points the share is 0, which also avoids a division by zero.
    return level && level->MaxHp() > 0 ? float(damage / level->MaxHp()) : 0;
}

// The mark in the skin, and the bits that fly from it.
void MarkFruit(Vec2 at, float fraction, Blow blow, int weight) {
    ErosionMask* mask = ErosionMask::Instance;
    if (mask) {
        const PerfMarks::Stage stage(PerfMarks::Erosion);
        mask->Stamp(at, fraction);
    }
    const PerfMarks::Stage stage(PerfMarks::Debris);
    SurfaceDebris* debris = SurfaceDebris::Instance;
    if (!debris) return;
    // Without a mask there is nothing to derive the strength from, so a middle value is used.
    float intensity = mask ? mask->Intensity(fraction) : 0.5f;
    if (blow != Blow::Plain) intensity = std::min(1.f, intensity + 0.25f);
    // Merged pieces throw more, by 0.1 for each doubling: a weight of 4 adds 0.2, while 16 would
    // add 0.4 and is held at 0.35.
    if (weight > 1) intensity = std::min(1.f, intensity + std::min(0.35f, 0.1f * std::log2(float(weight))));
    debris->Landing(at, intensity);
}

// A hard hit stops time for a moment: every super-crit may, a plain one only when it takes a real bite. The denser the
// play, the shorter and shallower.
void StopTime(Blow blow, float fraction) {
    const bool super = blow == Blow::SuperCrit;
    if (blow == Blow::Plain || (!super && fraction < 0.05f)) return;
    const double now = Time::Real();
    // The wait counts from the last stop that took place: a super-crit needs 0.35 s, a crit 0.7 s.
    // A hit that is turned away here doesn't move the stamp, so a row of hits can't put off the
    // next stop.
    if (now - lastCritHitstopAt < (super ? 0.35 : 0.7)) return;
    lastCritHitstopAt = now;
    const float density = Clamp01(IntensityDirector::Density());
    // In calm play a super-crit asks for 0.081 s at a scale of 0.09; at full density that becomes
    // about 0.027 s at 0.3.
    const float length = 1 - 0.67f * density, scale = 0.15f + 0.35f * density;
    TimeDirector::Hitstop((super ? 0.081f : 0.045f) * length, (super ? 0.6f : 1) * scale);
}

void StartSpecials(const SkillTreeSystem& tree, const Landing& landing, double gold, double damage) {
    if (LandingSpecials::Instance) {
        const PerfMarks::Stage stage(PerfMarks::Specials);
        // Specials get the gold and damage of this landing with spot, merge and crit already in
        // them, so they must not be multiplied in again.
        LandingSpecials::Instance->OnLanding(*landing.def, landing.at, gold, damage, landing.Manual(), landing.weight);
    } else if (!LandingResolver::SpecialsWarned && tree.AnySpecialPurchased()) {
        // Set before logging, so the error comes once and not with each landing, until
        // ResetStatics.
        LandingResolver::SpecialsWarned = true;
        Log::Error("LandingResolver: 특수효과 노드를 샀는데 씬에 LandingSpecials 컴포넌트가 없다. Effects 오브젝트에 붙일 것 - 없으면 그 노드들은 아무 일도 하지 않는다.");
    }
    const PerfMarks::Stage stage(PerfMarks::Fragments);
    if (ProjectileFx::Instance) ProjectileFx::Instance->OnLanding(*landing.def, landing.at, damage, landing.Manual());
}

template <class Worth> double OverTheField(Worth worth) {
    double sum = 0;
    for (const CutleryInstance* piece : CutleryInstance::Active)
        if (piece) sum += worth(piece->def) * SkillTreeSystem::MergeStack(piece->Weight);
    return sum;
}

} // namespace

CritOdds CritOdds::Of(const CutleryDef& def) {
    // The tree must exist; Resolve checks it before it asks for the odds. The boon raises only the
    // factor of the crit, but a super-crit gains from it as well, since its factor comes on top.
    const SkillTreeSystem& tree = *SkillTreeSystem::Instance;
    return {tree.CritChanceFor(def.target), tree.CritMultiplierFor(def.target) * BoonSystem::CritDamageFactor, tree.SuperCritChanceFor(def.target),
            tree.SuperCritMultiplierFor(def.target)};
}

double LandingResolver::SpotlessGold(const CutleryDef* def) {
    const UpgradeSystem* upgrades = UpgradeSystem::Instance;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!def || !upgrades || !tree) return 0;
    const EffectTarget id = def->target;
    // The order matters: flat bonuses first, then the percentage, then the factors. A base of 10
    // with 5 flat and 20 percent is 18, and a factor of 2 makes it 36.
    double gold = double(AddSat(upgrades->GoldPerLanding(def), tree->CutleryGoldFlat(id)));
    gold *= 1 + tree->CutleryGoldPercent(id) / 100;
    gold *= upgrades->GoldMultiplier(def);
    gold = gold * tree->CutleryGoldMult(id) * tree->GoldGainMultiplier() * tree->GoldenPowerMultiplier() * tree->FinalMultiplier();
    gold *= HotTime::GoldMultiplier() * RelicSystem::GoldLayer * BoonSystem::GoldLayer;
    return Finite(gold * VoidPerks::GoldLayer * TopTierFactor(def));
}

double LandingResolver::SpotlessDamage(const CutleryDef* def) {
    const UpgradeSystem* upgrades = UpgradeSystem::Instance;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!def || !upgrades || !tree) return 0;
    const EffectTarget id = def->target;
    // Built in the same order as the gold, so a change to one sum usually concerns the other. The
    // level's boon factor is not in here; Resolve adds it, so the estimates go without it.
    double damage = upgrades->DamagePerLanding(def) + tree->CutleryDamageFlat(id);
    damage *= 1 + tree->CutleryDamagePercent(id) / 100;
    damage *= upgrades->DamageMultiplier(def);
    damage = damage * tree->CutleryDamageMult(id) * tree->DamageMultiplier() * tree->GoldenPowerMultiplier() * tree->FinalMultiplier();
    damage *= HotTime::DamageMultiplier() * RelicSystem::DamageLayer * BoonSystem::DamageLayer;
    return Finite(damage * VoidPerks::DamageLayer * TopTierFactor(def));
}

LandingResolver::Outcome LandingResolver::Resolve(const Landing& landing) {
    const PerfMarks::Stage stage(PerfMarks::Resolve);
    const CutleryDef* def = landing.def;
    LevelController* level = LevelController::Instance;
    if (!def || !level) return {};
    // On the way home a landing does a set damage and nothing else: no gold, crit, popup or
    // specials, and the outcome is empty.
    if (level->HomewardReturn()) {
        IntensityDirector::ReportLanding();
        level->TakeDamageAt(landing.at, Homeward::ReturnLandingDamage());
        return {};
    }
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!tree) return {};

    // What the spot and the merged pieces make of it.
    double goldSpot = 1, damageSpot = 1;
    if (LandingSpecials::Instance) LandingSpecials::Instance->SampleSpot(landing.at, goldSpot, damageSpot, !HopSources::IsIdleCursor(landing.by));
    const double merge = SkillTreeSystem::MergeStack(landing.weight);

    // Gold never depends on luck.
    const double gold = EconomyManager::ToGold(merge * (SpotlessGold(def) * goldSpot * landing.gold));
    PendingLandingGold = Finite(PendingLandingGold + gold);
    Contribution::Add(Contribution::Kind::Gold, def->id, gold);
    RunRecord::AddLandingGold(def, landing.by, gold);
    PayGold(landing.at, gold);

    double damage = merge * (SpotlessDamage(def) * damageSpot * landing.damage);
    // Rolled before seed mode sets the damage to 0, so such a landing still has its blow: a
    // super-crit can stop time even though it takes nothing.
    const Blow blow = RollBlow(CritOdds::Of(*def), damage);
    damage = level->SeedMode() ? 0 : Finite(damage * level->BoonDamageFactor());

    // What it looks and feels like.
    ShowDamage(*level, landing, damage, blow);
    const float fraction = DamageFraction(level, damage);
    MarkFruit(landing.at, fraction, blow, landing.weight);
    StopTime(blow, fraction);
    StartSpecials(*tree, landing, gold, damage);

    IntensityDirector::ReportLanding();
    Contribution::Add(Contribution::Kind::Damage, def->id, damage);
    RunRecord::AddLanding(def, landing.by, damage);
    const PerfMarks::Stage hurting(PerfMarks::Damage);
    // The hit comes last, so whatever it sets off in the level finds this landing already booked.
    level->TakeDamageAt(landing.at, damage);
    return {gold, damage};
}

void LandingResolver::Showcase(const CutleryDef* def, Vec2 position) {
    // Shows the mark and the bits of a plain landing with its real strength, but pays nothing and
    // hurts nothing.
    if (def) MarkFruit(position, DamageFraction(LevelController::Instance, SpotlessDamage(def)), Blow::Plain, 1);
}

// A sweep is one landing of each active piece, without crits or patches.
double LandingResolver::FieldGoldPerSweep() { return OverTheField(&SpotlessGold); }
double LandingResolver::FieldDamagePerSweep() { return OverTheField(&SpotlessDamage); }

void LandingResolver::ResetStatics() {
    SpecialsWarned = false;
    PendingLandingGold = 0;
    // This one lives in the file and not in the class, so it can only be reset from here.
    lastCritHitstopAt = Time::LongAgo;
}

} // namespace Marrowvane
