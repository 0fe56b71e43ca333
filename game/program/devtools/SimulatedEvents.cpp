// What comes over the simulated player's field now and then: honey time, the sword, the crepe, special fruit of the garden, and
// the toys of the void.

#include "devtools/SimulatedPlayer.h"

#include "bonus/BonusRules.h"
#include "bonus/CrepeDimension.h"
#include "bonus/CrepeSlamMath.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "garden/Garden.h"
#include "landing/LandingResolver.h"
#include "landing/SpecialRules.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidPerks.h"
#include "run/LevelController.h"
#include "run/RunRecord.h"
#include "toys/ToyRules.h"

namespace Marrowvane {

namespace {

// The rules with their default numbers, so a change to those defaults reaches the simulation too.
const HoneyRules Honey;
const CrepeRules Crepe;
const FizzRules Fizz;

constexpr double CatchSeconds = 2;              // until the hand is at a jar, a portal or a rift
constexpr double SwordSeconds = 5, SwordRests = 2;  // from its first touch to the strike, and until it is gone

} // namespace

// What a place on the field makes of landings.
SimulatedPlayer::Worth SimulatedPlayer::WorthAt(Vec2 at, bool byIdleRing) const {
    Worth worth;
    if (now < times.honeyUntil) worth = {Honey.EffectiveGoldMultiplier(), Honey.EffectiveDamageMultiplier()};
    // The surge multiplies what honey gives: with honey at 3 and a surge of 2, gold counts 6 times
    // while both last.
    if (now < times.surgeUntil) worth.gold *= Fizz.surgeFactor, worth.damage *= Fizz.surgeFactor;
    if (byIdleRing) return worth;
    Worth zone;
    for (const Zone& open : zones) {
        // Measured in halves of the patch, its ellipse becomes a circle of radius 1. With halves
        // of 4 and 2, a point 2 across and 1 up gives 0.25 + 0.25 and is inside; 4 across and 1 up
        // gives 1.25 and is outside.
        const Vec2 off{(at.x - open.at.x) / open.half.x, (at.y - open.at.y) / open.half.y};
        if (now >= open.until || off.SqrLength() > 1) continue;
        // Patches that overlap don't multiply. The best gold and the best damage are taken apart,
        // so {2, 1} and {1, 3} make {2, 3}.
        zone = {std::max(zone.gold, open.worth.gold), std::max(zone.damage, open.worth.damage)};
    }
    return {worth.gold * zone.gold, worth.damage * zone.damage};
}

void SimulatedPlayer::StepEvents() {
    // A crepeUntil above zero is also the sign of being inside. Nothing else here runs until
    // LeaveCrepe sets it back, so requests from cards wait too.
    if (times.crepeUntil > 0) {
        if (now >= times.crepeUntil) LeaveCrepe();
        return;
    }
    HearBoons();
    CatchHoney();
    StepToys();
    // Honey and toys go on while the hand is busy; only the sword and the way into the crepe wait
    // for it.
    if (now < busyUntil) return;
    SwingTheSword();
    EnterCrepe();
}

// --- The bonuses ---

// Some cards ask for one at once.
void SimulatedPlayer::HearBoons() {
    const auto asked = [](auto& bonus) {
        const bool queued = bonus.BoonRequestQueued();
        // Asking takes the request away, so each counts once.
        bonus.RestoreBoonRequest(false);
        return queued;
    };
    if (asked(*honey)) times.nextHoney = now;
    // The last sword is set back by the longest wait, as if that had just run out.
    if (asked(*sword)) times.lastSword = now - double(FlipRules::MaxWait);
    if (asked(*crepe)) times.nextCrepe = now;
}

void SimulatedPlayer::CatchHoney() {
    if (!run.tree->HoneyZoneUnlocked() || now < times.nextHoney) return;
    // A nextHoney of zero means that none was planned yet, so the first call after the unlocking
    // only draws a wait. With 10 s of honey and a wait of 30 s, a jar caught at 100 is followed by
    // one at 100 + 10 + 30 + 2 = 142.
    if (times.nextHoney > 0) times.honeyUntil = now + double(Honey.EffectiveDuration());
    times.nextHoney = std::max(now, times.honeyUntil) + double(Honey.WaitSeconds(Random::Value())) + CatchSeconds;
}

// A strike is worth many sweeps over the whole field. What a kill leaves over hits the next fruit.
void SimulatedPlayer::SwingTheSword() {
    if (!run.tree->FlipSwordUnlocked() || !FlipRules::Comes(float(now - times.lastSword), float(StepSeconds))) return;
    FlipScore score = FlipRules::NewScore();
    for (int i = 0; i < hand.flips; ++i) score.Add();
    const double power = FlipRules::Power(score);
    Worth field{0, 0};
    for (const Piece& piece : pieces) {
        // A weight of zero marks a slot that small cutlery has left.
        if (piece.weight == 0) continue;
        const double merge = SkillTreeSystem::MergeStack(piece.weight);
        field.gold += merge * LandingResolver::SpotlessGold(piece.def);
        field.damage += merge * LandingResolver::SpotlessDamage(piece.def);
    }
    Earn(RunRecord::Source::Flip, std::floor(power * FlipRules::GoldShare * field.gold));
    double left = power * field.damage * run.level->BoonDamageFactor();
    RunRecord::Add(RunRecord::Source::Flip, left);
    // The first hit isn't a carry, so with a MaxCarries of 2 up to three fruits are struck. The
    // record above already has the whole blow, however much is left over.
    for (int carries = 0; left > 0 && carries <= FlipRules::MaxCarries; ++carries) left = run.level->TakeDamageCarryAt(finger, left);
    Busy(SwordSeconds);
    // This lies in the future, so the wait for the next sword counts from when this one is gone.
    times.lastSword = now + SwordSeconds + SwordRests;
}

// Inside, layer after layer breaks and pays, and the fruit waits.
void SimulatedPlayer::EnterCrepe() {
    if (!run.tree->CrepeUnlocked() || now < times.nextCrepe || now < times.honeyUntil) return;
    if (times.nextCrepe > 0) {
        static const LevelDef layers;
        // The fruit has to be remembered before the preview takes its place. The level of the
        // layers is static, so it outlives the stay, and its health is so large that it doesn't
        // run out.
        waitingFruit = {run.level->LevelIndex(), run.level->CurrentHp()};
        run.level->BeginPreview(layers, std::numeric_limits<double>::max());
        times.crepeUntil = now + double(Crepe.StaySeconds());
    }
    times.nextCrepe = std::max(now, times.crepeUntil) + double(Crepe.WaitSeconds(Random::Value())) + CatchSeconds;
}

// All of it slams onto the fruit. A second breaks as much as the layers are made for.
void SimulatedPlayer::LeaveCrepe() {
    times.crepeUntil = 0;
    const double rate = run.level->DamagePerSecond(), growth = double(Crepe.layerGrowth);
    const double weight = std::min(double(Crepe.StaySeconds() / Crepe.layerFirstSeconds), CrepeSlamMath::WeightSum(Crepe.maxLayers, growth));
    // Each layer weighs layerGrowth times the one before, so n layers weigh (growth^n - 1) /
    // (growth - 1), solved here for n. With a growth of 2 and a weight of 10 that is log2(11) =
    // 3.46, so 3 whole layers. A growth of exactly 1 would divide by zero.
    const int layers = int(std::log(1 + weight * (growth - 1)) / std::log(growth));
    run.level->EndPreview(waitingFruit.index, waitingFruit.hp);
    Earn(RunRecord::Source::Crepe, layers * Crepe.GoldOfLayer(garden->LandingGoldPerSecond()));
    // Asked only after the preview has ended, so that MaxHp is that of the fruit and not of the
    // layers.
    const double slam = Crepe.Slam(weight, rate, run.level->MaxHp());
    RunRecord::Add(RunRecord::Source::CrepeSlam, slam);
    run.level->TakeDamageAtUnmetered(finger, slam);
}

// --- Patches that make landings worth more ---

void SimulatedPlayer::OpenZone(Vec2 half, double seconds, Worth worth) {
    const Vec2 at = AnySpot();
    std::erase_if(zones, [&](const Zone& zone) { return now >= zone.until; });
    zones.push_back({at, half, now + seconds, worth});
    // The magnet goes to the newest patch if it is charged. Its next charge begins when its life
    // is over, not when it stops pulling.
    if (!VoidPerks::MagnetOwned() || now < times.magnetReady) return;
    magnet = at;
    times.magnetUntil = now + double(ToyRules::Magnet::PullSeconds);
    times.magnetReady = now + double(ToyRules::Magnet::LifeSeconds + ToyRules::Magnet::Charging.next);
}

void SimulatedPlayer::OnSpecialFruit(FruitKind kind) {
    const ZoneRules zone;
    const auto open = [&](Worth worth) {
        OpenZone(zone.Half(), double(zone.Seconds()), worth);
        // The second patch gets a spot of its own. Where the two overlap, WorthAt takes the better
        // and not the product.
        if (SkillTreeSystem::Relic(RelicStat::ExtraZone) >= 1) OpenZone(zone.Half(), double(zone.Seconds()), worth);
    };
    switch (kind) {
    case FruitKind::Sugar: return open({zone.sugarGold, 1});
    case FruitKind::Frost: return open({1, zone.frostDamage});
    case FruitKind::Honey:
        // A fruit brings the next jar forward only if the last honey has been over for the
        // cooldown.
        if (run.tree->HoneyZoneUnlocked() && now - times.honeyUntil >= double(Honey.gardenPullCooldown)) times.nextHoney = now + CatchSeconds;
        return;
    case FruitKind::Fizzy:
        times.surgeUntil = now + double(Fizz.surgeSeconds);
        HopNear(Field.Centre(), Field.width, Fizz.maxTargets);
        return;
    default: return;
    }
}

// --- The toys of the void ---

void SimulatedPlayer::StepToys() {
    const auto strike = [&](Vec2 at, double seconds, RunRecord::Source source) {
        const double damage = run.level->DamagePerSecond() * seconds;
        RunRecord::Add(source, damage);
        run.level->TakeDamageAtUnmetered(at, damage);
    };
    // A readyAt of zero means that the toy is new: this call starts its first charge and reports
    // nothing. With charges of 10 and 30 s, a toy first seen at 100 is due at 110 and then at 140.
    const auto due = [&](bool owned, double& readyAt, ToyRules::Charge charge) {
        if (!owned || now < readyAt) return false;
        const bool first = readyAt == 0;
        readyAt = now + double(first ? charge.first : charge.next);
        return !first;
    };
    using Rift = ToyRules::Rift;
    // Later rifts come after the middle of the range plus the life of the patch: with 20 to 40 s
    // and a patch of 10 s, the first comes after 20 s and the next after 40 s.
    if (due(VoidPerks::RiftOwned(), times.riftReady, {Rift::EveryLeast, (Rift::EveryLeast + Rift::EveryMost) / 2 + Rift::ZoneSeconds})) {
        // As large as its diamond, which is half as wide again as high.
        const float half = std::sqrt(Field.width * Field.height * Rift::ZoneShare / (1.5f * Pi));
        // The area Pi * 1.5 * half * half is set equal to the rift's share of the field and solved
        // for half.
        OpenZone({1.5f * half, half}, double(Rift::ZoneSeconds), {Rift::ZoneFactor, Rift::ZoneFactor});
    }
    if (due(VoidPerks::ForkOwned(), times.forkReady, ToyRules::Fork::Charging)) {
        const Vec2 at = AnySpot();
        strike(at, ToyRules::Fork::Blow, RunRecord::Source::VoidFork);
        HopNear(at, Field.width * ToyRules::Fork::WaveReach, int(pieces.size()));
    }
    if (due(VoidPerks::GrabOwned(), times.handReady, ToyRules::Hand::Charging)) {
        const Vec2 at = AnySpot();
        // These are copies, because Strike may lengthen the list of pieces and move it in memory.
        // The pieces on the field keep their own place and hop.
        std::vector<Piece> held;
        for (const Piece& piece : pieces)
            if (held.size() < ToyRules::Hand::MostHeld && Stands(piece) && Distance(piece.at, at) <= std::max(ringReach, ToyRules::Hand::LeastRadius))
                held.push_back(piece);
        for (const double seconds : ToyRules::Hand::Blows) {
            for (Piece& piece : held) {
                piece.hop = HopSource::Auto;
                Strike(piece, true);
            }
            // An empty hand deals no blows, though its charge is spent.
            if (!held.empty()) strike(at, seconds, RunRecord::Source::VoidHand);
        }
    }
}

} // namespace Marrowvane
