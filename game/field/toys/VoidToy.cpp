/*
 * Runs the cycle that each toy builds on: it charges until readyAt, Begin marks it as acting, and
 * End starts the next charge. Update calls Step only while the toy is owned and the field is live.
 * ClearNow breaks an action off, on a new run or when the field goes away.
 */
#include "toys/VoidToy.h"

#include "cutlery/CutleryInstance.h"
#include "effects/NumberPopup.h"
#include "run/AscensionSystem.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "toys/VoidToys.h"

namespace Marrowvane {

void VoidToy::Created() {
    AscensionSystem::OnRunReset.Add(this, &VoidToy::ClearNow);
    Build();
    readyAt = Time::Now() + double(charge.first);
}

void VoidToy::Update() {
    const bool isOwned = owned(), nowPresent = isOwned && VoidToys::FieldLive();
    // present still holds the state of the last frame, so the toy is cleared once, in the frame
    // where it loses the field or its owner.
    if (std::exchange(present, nowPresent) && !nowPresent) ClearNow();
    // Until the toy is owned, the time moves along with the clock, so the full first charge starts
    // with the purchase.
    if (!isOwned) readyAt = Time::Now() + double(charge.first);
    if (nowPresent) Step();
}

bool VoidToy::Begin() {
    if (!Ready() || VoidToys::FieldOff()) return false;
    acting = present = true;
    begunAt = Time::Now();
    return true;
}

void VoidToy::End() {
    acting = false;
    readyAt = Time::Now() + double(charge.next);
}

void VoidToy::ClearNow() {
    if (acting) End();
    TakeOff();
}

double VoidToy::Strike(Vec2 at, double seconds, RunRecord::Source source) {
    LevelController* level = LevelController::Instance;
    const double damage = level ? level->DamagePerSecond() * seconds : 0;
    if (damage <= 0) return 0;
    level->TakeDamageAtUnmetered(at, damage);
    RunRecord::Add(source, damage);
    return damage;
}

void VoidToy::ShowDamage(Vec2 at, double damage) {
    constexpr int LeastTier = 2;
    if (damage > 0 && NumberPopup::Instance && !Homeward::Quiet())
        NumberPopup::Instance->Report(at, damage, NumberPopup::Mark::Emphasis, LeastTier);
}

void VoidToy::JoltAround(Vec2 at, float radius, float strength) {
    for (CutleryInstance* piece : CutleryInstance::Active)
        if (piece->IsGrounded() && VoidToys::GroundDistance(at, piece->GroundPoint()) < radius) piece->Jolt(strength);
}

void VoidToy::Say(Clip* cue, AudioPool::Channel channel, Loudness loudness) {
    if (AudioPool::Instance && !AudioPool::AsmrQuiet())
        AudioPool::Instance->Play(cue, loudness.volume, channel, {loudness.pitch, loudness.jitter, loudness.force});
}

} // namespace Marrowvane
