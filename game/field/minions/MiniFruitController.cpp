#include "minions/MiniFruitController.h"

#include "engine/picture/Rig.h"
#include "cutlery/CutleryInstance.h"
#include "effects/PokeFx.h"
#include "garden/Garden.h"
#include "garden/SeedSource.h"
#include "minions/MiniFruitManager.h"
#include "progression/SkillTreeSystem.h"
#include "run/Homeward.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

constexpr float SuperReach = 1.7f, SuperSplashRadius = 1.2f;
constexpr int SuperExtraHits = 2;

Vec2 PlaceOf(const Component& component) { return component.GetNode().Position().XY(); }
void Poke(Vec2 at) { if (PokeFx::Instance) PokeFx::Instance->Emit(at, 1, false); }
bool CanBeHit(const CutleryInstance* piece) { return piece && piece->ActiveAndEnabled() && piece->IsGrounded(); }

} // namespace

// --- What it is capable of ---

MinionStrength MiniFruitController::Strength() const { return {superMode ? 1.f : MiniFruitManager::SpeedFactor, superMode}; }
float MiniFruitController::Reach() const { return reach * (superMode ? SuperReach : 1); }

float MiniFruitController::FeetOffset() const { return shadowY * (body ? std::abs(body->LocalScale().y) : 1); }
Vec2 MiniFruitController::FeetPoint() const { return PlaceOf(*this) + Vec2{0, FeetOffset()}; }

// --- Its day ---

void MiniFruitController::Update() {
    if (staminaLeft < 0) staminaLeft = MinionStrength::Stamina();
    Plant();
    bool moved = false;
    switch (state) {
    case State::Seek: moved = Seek(); break;
    case State::Attack: Attack(); break;
    case State::Rest: Rest(); break;
    }
    if (animator) {
        animator->SetSwitch("Moving", moved);
        animator->SetSwitch("Resting", state == State::Rest);
    }
    StepLook();
}

void MiniFruitController::Plant() {
    if (!SkillTreeSystem::Instance || !SkillTreeSystem::Instance->MinionPlantsSeeds()) return;
    const double now = Time::Now();
    if (nextPlantAt && now < *nextPlantAt) return;
    const bool due = nextPlantAt.has_value();
    nextPlantAt = now + double(Random::Range(plantIntervalSeconds.x, plantIntervalSeconds.y));
    if (due && Garden::Instance && Garden::Instance->TryAddSeed(SeedSource::Minion, PlaceOf(*this))) Poke(PlaceOf(*this));
}

bool MiniFruitController::Seek() {
    const double now = Time::Now();
    const Vec2 current = PlaceOf(*this);
    const float feet = FeetOffset();
    const Clearing clearing = Clearing::Now();

    // What it was heading for may have flown off, take too long, or lie in the clearing by now.
    if (!CanBeHit(target) || now - targetPickedAt >= double(retargetSeconds)) Release();
    if (target && clearing.Within(target->GroundPoint(), MinionWalk::DropPad)) Release();
    else if (!target && clearing.Within(wanderTarget + Vec2{0, feet}, MinionWalk::DropPad)) PickWander(clearing);

    if (!target && now >= nextSearchAt) {
        nextSearchAt = now + double(idleSearchSeconds);
        if (CutleryInstance* piece = Homeward::DrivesHops() ? nullptr : NearestPiece(current, clearing)) Claim(piece);
        else if (Distance(current, wanderTarget) <= arriveDistance) PickWander(clearing);
    }

    Vec2 goal = wanderTarget;
    if (target) {
        const Vec2 at = PlaceOf(*target);
        if ((at - current).SqrLength() <= Reach() * Reach()) {
            BeginAttack();
            return false;
        }
        goal = at + Vec2{(current.x > at.x ? 0.8f : -0.8f) * Reach(), 0};
    }
    const Vec2 next = walk.Step(current, goal, feet, moveSpeed * Strength().MoveSpeed() * Time::Delta(), clearing);
    GetNode().SetPosition(next);
    if (std::abs(next.x - current.x) > 0.0001f) facing = next.x > current.x ? 1 : -1;
    return (next - current).SqrLength() > 0;
}

CutleryInstance* MiniFruitController::NearestPiece(Vec2 from, const Clearing& clearing) const {
    CutleryInstance* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (CutleryInstance* piece : CutleryInstance::Active) {
        if (!piece->IsGrounded()) continue;
        const float distance = (PlaceOf(*piece) - from).SqrLength();
        if (distance >= least || std::ranges::find(claimed, Ref(piece)) != claimed.end()) continue;
        if (clearing.on && clearing.DistanceTo(piece->GroundPoint()) <= clearing.radius + MinionWalk::PickPad) continue;
        nearest = piece;
        least = distance;
    }
    return nearest;
}

void MiniFruitController::PickWander(const Clearing& clearing) {
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    const float half = std::abs(FeetOffset());
    for (int tries = 0; tries < 8; ++tries) {
        const float x = Random::Range(field.Left(), field.Right());
        const Vec2 anywhere{x, Random::Range(field.Bottom(), field.Top())};
        wanderTarget = PlayfieldBounds::InSight(anywhere, {half, half});
        if (wanderTarget != anywhere) continue;  // or they would queue along the edge of what hides them
        if (!clearing.on || clearing.DistanceTo(wanderTarget + Vec2{0, FeetOffset()}) > clearing.radius + MinionWalk::PickPad) return;
    }
}

void MiniFruitController::Claim(CutleryInstance* piece) {
    target = piece;
    targetPickedAt = Time::Now();
    claimed.push_back(target);
}

void MiniFruitController::Release() {
    if (!target.WasSet()) return;
    std::erase(claimed, target);
    target = nullptr;
}

// --- A blow ---

void MiniFruitController::BeginAttack() {
    attackPoint = PlaceOf(*target);
    state = State::Attack;
    const double now = Time::Now();
    const float quick = Strength().AttackSpeed();
    attackEndsAt = now + double(attackDuration / quick);
    impactAt = now + double(attackImpactDelay / quick);
    impactDone = false;
    const float side = attackPoint.x - PlaceOf(*this).x;
    if (std::abs(side) > 0.02f) facing = side > 0 ? 1 : -1;
    if (animator) {
        animator->speed = quick;
        animator->Trigger("Attack");
    } else {
        impactAt = now;
    }
}

void MiniFruitController::Attack() {
    const double now = Time::Now();
    if (!impactDone && now >= impactAt) Strike();
    if (now < attackEndsAt) return;
    if (animator) animator->speed = 1;
    if (!superMode && staminaLeft < 1) {
        BeginRest();
    } else {
        state = State::Seek;
        nextSearchAt = 0;
    }
}

void MiniFruitController::Strike() {
    impactDone = true;
    if (CanBeHit(target) && target->TryHop(HopSource::Minion)) {
        if (!superMode) --staminaLeft;
        Poke(PlaceOf(*target));
    }
    Release();
    if (superMode) Splash();
}

void MiniFruitController::Splash() {
    int hits = 0;
    for (std::size_t i = 0; i < CutleryInstance::Active.size() && hits < SuperExtraHits; ++i) {
        CutleryInstance* piece = CutleryInstance::Active[i];
        const Vec2 at = PlaceOf(*piece);
        if (!piece->IsGrounded() || (at - attackPoint).SqrLength() > SuperSplashRadius * SuperSplashRadius || !piece->TryHop(HopSource::Minion)) continue;
        Poke(at);
        ++hits;
    }
}

// --- A rest ---

void MiniFruitController::BeginRest() {
    cheerAt = Time::LongAgo;
    if (body) body->SetLocalPosition(bodyRest);
    state = State::Rest;
    restEndsAt = Time::Now() + double(Strength().RestSeconds());
    SetRestTint(true);
}

void MiniFruitController::Rest() {
    if (Time::Now() < restEndsAt) return;
    staminaLeft = MinionStrength::Stamina();
    SetRestTint(false);
    state = State::Seek;
    nextSearchAt = 0;
}

// --- Life ---

void MiniFruitController::Enabled() {
    CacheParts();
    All.push_back(this);
}

void MiniFruitController::Disabled() {
    std::erase(All, this);
    Release();
}

void MiniFruitController::ResetStatics() {
    claimed.clear();
    All.clear();
}

} // namespace Marrowvane
