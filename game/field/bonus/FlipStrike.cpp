// What a strike of the flip sword pays and breaks.

#include "bonus/FlipSword.h"

#include "audio/AudioPool.h"
#include "bonus/HotTime.h"
#include "effects/LevelBurstFx.h"
#include "effects/NumberPopup.h"
#include "effects/ScreenFx.h"
#include "effects/SurfaceDebris.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "landing/LandingResolver.h"
#include "pickups/PickupSystem.h"
#include "platform/TimeDirector.h"
#include "run/Contribution.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "run/RunRecord.h"
#include "surfaces/ErosionMask.h"

namespace Marrowvane {
namespace {

// Where the blade doesn't hide the number, on the side that has more room.
Vec2 BesideBlade(Vec2 foot) {
    // The offset is three quarters of a blade height, towards the middle of the field.
    const float aside = 0.75f * FlipBlade::Height();
    return foot + Vec2{foot.x > PlayfieldBounds::PlayfieldRect.Centre().x ? -aside : aside, 0};
}

} // namespace

// Puts the sword exactly on the end of its arc. It comes before PayOut, which takes the place of
// the strike from the blade's foot.
void FlipSword::Land() {
    blade.height = 0;
    blade.ground = arc.to;
    blade.spin = arc.spinTo;
    blade.Apply(0);
}

// Honey time counts in the field's sweeps already; a strike is worth the same with and without it.
void FlipSword::Impact() {
    Land();
    const double power = FlipRules::Power(score);
    // A sweep worth 200 under a honey multiplier of 2 counts as 100 here. The floor of 1 keeps the
    // division from raising the value.
    const double gold = power * (LandingResolver::FieldGoldPerSweep() / std::max(1.0, HotTime::GoldMultiplier())) * FlipRules::GoldShare;
    PayOut(gold, power * (LandingResolver::FieldDamagePerSweep() / std::max(1.0, HotTime::DamageMultiplier())), true);
    Struck(score.flips);
}

void FlipSword::CarryImpact() {
    Land();
    // The old carry is taken out before PayOut runs, because CarryOn may store a new one in there;
    // clearing it afterwards would lose that.
    PayOut(0, std::exchange(carryDamage, 0), false);
}

void FlipSword::PayOut(double gold, double damage, bool first) {
    const Vec2 at = blade.Foot();
    // A carry pays 0 gold and skips this block.
    if (gold = EconomyManager::ToGold(gold); gold > 0) {
        Contribution::Add(Contribution::Kind::Gold, Contribution::Flip, gold);
        RunRecord::AddGold(RunRecord::Source::Flip, gold);
        if (PickupSystem::Instance) PickupSystem::Instance->SpawnGold(at, gold);
        else if (EconomyManager::Instance) EconomyManager::Instance->AddGold(gold);
    }
    // Read once and before the damage is dealt, so that CarryOn can divide out the same factor
    // even if the strike kills the fruit.
    const double factor = LevelController::Instance ? LevelController::Instance->BoonDamageFactor() : 1;
    damage *= factor;
    if (NumberPopup::Instance) NumberPopup::Instance->Report(BesideBlade(at), damage, NumberPopup::Mark::Emphasis);
    Contribution::Add(Contribution::Kind::Damage, Contribution::Flip, damage);
    RunRecord::Add(RunRecord::Source::Flip, damage);

    Shatter(at, first);
    blade.Plant();
    label.Punch();
    label.Echo();
    // The damage is dealt in here; the lines above book and show it. It also sets what is carried
    // on, which the Landed phase reads when the wobble is over.
    CarryOn(at, damage, factor);
    Enter(Phase::Landed);
}

void FlipSword::Shatter(Vec2 at, bool first) {
    // Strength of the effects, from 0 without flips to 1 at 12. Carries keep the score, so they
    // break as much as the first strike did.
    const float d = Clamp01(float(score.flips) / 12), tall = FlipBlade::Height();
    if (ErosionMask* mask = ErosionMask::Instance) {
        // The last number goes from 4 to 6 with the strength; 6 flips give 4 + int(1.5) = 5.
        mask->StampShatter(at, 0.75f, 2.6f + 2.4f * d, 0.9f, 4 + int(2 * d + 0.5f));
        mask->StampRaw(at, 0.25f, 0, 5.5f + 3 * d);
    }
    if (SurfaceDebris::Instance) SurfaceDebris::Instance->Landing(at, 1);
    if (ScreenFx::Instance) ScreenFx::Instance->Flash(Color::White(), 0.4f + 0.15f * d, 0.3f, FxWeight::Big);
    if (LevelBurstFx::Instance) LevelBurstFx::Instance->Shake(0.3f + 0.22f * d, 0.42f, FxWeight::Big);
    if (AudioPool::Instance) AudioPool::Instance->PlayFlipImpact(0.7f + 0.3f * d);
    if (TouchBrushes::Active()) TouchHaptics::Hit(first ? 0.6f + 0.4f * d : 0.55f);
    trail.Ring(at, (2.6f + 1.4f * d) * tall, first ? FlipArt::Heat(score.flips) : FlipArt::Cold);
    trail.Ring(at, (4.2f + 2 * d) * tall, Color::White());
    trail.Burst(at, 40 + RoundToInt(30 * d), 9);
    trail.DropNoGhosts();
    TimeDirector::Hitstop(0.16f + 0.07f * d, 0.04f);
}

// What a kill leaves over strikes again, with the factor of the fruit that stands there then.
void FlipSword::CarryOn(Vec2 at, double damage, double boonFactor) {
    // Cleared before the early returns, so an old carry can't strike twice.
    carryDamage = 0;
    if (!LevelController::Instance) return;
    const double leftover = LevelController::Instance->TakeDamageCarryAt(at, damage);
    // At the limit the rest is dropped, which ends the chain.
    if (leftover <= 0 || carriesDone >= FlipRules::MaxCarries) return;
    ++carriesDone;
    // PayOut will multiply by the factor again, so it comes off here. With a factor of 1.5, a
    // leftover of 60 is stored as 40 and strikes a fruit of factor 1 with 40.
    carryDamage = boonFactor > 0 ? leftover / boonFactor : leftover;
}

} // namespace Marrowvane
