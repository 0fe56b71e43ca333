/*
 * Judges whether the field is free, finds where cutlery stands thickest, and sends the ready toys
 * there. Unless the field is off, Update places the magnet, steps the waits of fork and hand, and
 * then sends at most one of these two. Sending sets lastSent, which holds both back for the gap,
 * and clears the wait of the toy that went.
 */
#include "toys/VoidToys.h"

#include "platform/Moment.h"
#include "run/Homeward.h"

#include "bonus/CrepeDimension.h"
#include "bonus/CrepeSlam.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "cutlery/CutleryInstance.h"
#include "landing/LandingSpecials.h"
#include "platform/TimeDirector.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "toys/VoidFork.h"
#include "toys/VoidGrab.h"
#include "toys/VoidMagnet.h"
#include "toys/VoidRift.h"

namespace Marrowvane {
namespace {

constexpr double GapSeconds = 6;         // between the fork and the hand
constexpr double MostWaitSeconds = 20;   // for a quiet moment
constexpr float FreshSeconds = 1;        // the magnet comes no later to a new patch
constexpr int HandWorthwhile = 3;        // pieces for which the hand comes
constexpr double HandRetrySeconds = 1;
constexpr int DenseTries = 16;
constexpr float DenseRadius = 1.2f;
constexpr VoidToys::Margins DenseMargins{0.8f, 0.3f, 0.6f};

} // namespace

// --- The field ---

bool VoidToys::FieldLive() {
    return !CrepeDimension::Active() && !Homeward::Quiet() && !(LevelController::Instance && LevelController::Instance->InPreview());
}

bool VoidToys::FieldOff() {
    return !LevelController::Instance || !FieldLive() || TimeDirector::IsPaused() || Moment::Covered();
}

bool VoidToys::FieldBusy() {
    return FieldOff() || HotTime::Active() || FlipSword::OnField() || CrepeSlam::Running() || CrepeDimension::PortalOut() || VoidRift::IsOut();
}

Vec2 VoidToys::IntoField(Vec2 at, Margins margins) {
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    return {Clamp(at.x, field.Left() + margins.side, field.Right() - margins.side), Clamp(at.y, field.Bottom() + margins.bottom, field.Top() - margins.top)};
}

// Picks pieces at random, 16 times at most, and keeps the one with the most neighbours. The answer
// is therefore an estimate that can differ between calls, and it is empty when no pick was
// grounded.
std::optional<VoidToys::Spot> VoidToys::DenseSpot() {
    const auto& pieces = CutleryInstance::Active;
    Spot best;
    for (int tries = 0; tries < DenseTries && !pieces.empty(); ++tries) {
        const CutleryInstance* sample = pieces[std::size_t(Random::Range(0, int(pieces.size())))];
        if (!sample->IsGrounded()) continue;
        const Vec2 at = sample->GroundPoint();
        const auto near = int(std::ranges::count_if(pieces, [at](const CutleryInstance* piece) {
            // Distance on the ground counts height more: a piece beside the sample is near within
            // 1.2, one straight above it only within 0.66.
            return piece->IsGrounded() && GroundDistance(at, piece->GroundPoint()) < DenseRadius;
        }));
        // The sample counts itself, so a grounded pick scores at least 1, and 0 after the loop
        // means that there was none. On a tie the earlier pick stays.
        if (near > best.pieces) best = {at, near};
    }
    if (best.pieces == 0) return {};
    best.at = IntoField(best.at, DenseMargins);
    return best;
}

std::optional<Vec2> VoidToys::FreshZone() {
    if (const auto rift = VoidRift::FreshZone(FreshSeconds)) return rift;
    Vec2 garden;
    if (LandingSpecials::Instance && LandingSpecials::Instance->zones.TryFresh(FreshSeconds, garden)) return garden;
    return {};
}

// --- Sending ---

void VoidToys::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &VoidToys::Reset);
    Reset();
}

void VoidToys::Reset() {
    lastSent = handRetryAt = Time::LongAgo;
    fork = hand = {};
}

void VoidToys::ClearAllNow() {
    const auto clear = [](VoidToy* toy) {
        if (toy) toy->ClearNow();
    };
    clear(VoidFork::Instance);
    clear(VoidGrab::Instance);
    clear(VoidMagnet::Instance);
}

void VoidToys::Wait::Step(const VoidToy* toy) {
    // A toy that isn't ready loses its waiting time. One that stays ready keeps the moment when
    // its wait began, from which May measures.
    if (!toy || !toy->Ready()) since.reset();
    else if (!since) since = Time::Now();
}

// Whoever has waited long enough doesn't mind others.
bool VoidToys::Wait::May(bool busy) const { return since && (!busy || Time::Now() - *since >= MostWaitSeconds); }

void VoidToys::Update() {
    if (FieldOff()) return;
    PlaceMagnet();
    fork.Step(VoidFork::Instance);
    hand.Step(VoidGrab::Instance);
    const double now = Time::Now();
    if (now - lastSent < GapSeconds) return;
    const bool busy = FieldBusy();
    if (fork.May(busy) && SendFork()) return;
    if (hand.May(busy) && now >= handRetryAt) SendHand();
}

void VoidToys::PlaceMagnet() const {
    if (!VoidMagnet::Instance || !VoidMagnet::Instance->Ready()) return;
    if (const auto zone = FreshZone()) VoidMagnet::Instance->TryPlace(*zone);
}

bool VoidToys::SendFork() {
    const auto spot = DenseSpot();
    // The instance is there: May needs a wait, and Step, which ran just before in Update, leaves
    // one only to a toy that exists and is ready.
    if (!VoidFork::Instance->TryPlunge(spot ? spot->at : PlayfieldBounds::PlayfieldRect.Centre())) return false;
    lastSent = Time::Now();
    fork = {};
    return true;
}

void VoidToys::SendHand() {
    const auto spot = DenseSpot();
    if (spot && spot->pieces >= HandWorthwhile && VoidGrab::Instance->TryVisit(spot->at)) {
        lastSent = Time::Now();
        hand = {};
    } else {
        // DenseSpot compares each grounded pick with all pieces, so a hand that couldn't go
        // searches again after a second, not in the next frame. Its wait goes on.
        handRetryAt = Time::Now() + HandRetrySeconds;
    }
}

} // namespace Marrowvane
