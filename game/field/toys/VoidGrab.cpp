/*
 * Runs a visit as a small state machine: Gather, then Falling and Windup in turn until four pounds
 * are done. While gathering or winding up, each step lifts the pieces in reach and whirls them
 * round the centre. Pound throws them all and empties the hand, and the landings report back
 * through AddSlamDamage. FinishPound adds its own blow, shows the sum and starts the next windup,
 * in which the pieces are lifted again. A hand that holds nothing when it should pound ends the
 * visit.
 */
#include "toys/VoidGrab.h"

#include "cutlery/CutleryInstance.h"
#include "input/ClickRadiusController.h"
#include "kit/FruitGrid.h"
#include "persistence/PlayLog.h"
#include "progression/VoidPerks.h"
#include "toys/VoidToys.h"

namespace Marrowvane {
namespace {

using Rules = ToyRules::Hand;

constexpr double GatherSeconds = 0.45, WindupSeconds = 0.3, MostFallSeconds = 0.8, LiftCueGap = 0.04;
constexpr float StaggerSeconds = 0.05f;  // between the first and the last piece of a throw
constexpr float SpinSpeed = 2.6f, SpinGrowth = 0.35f;  // radians a second, and how much of that each pound adds
constexpr float ThrowSpread = 0.45f, JoltReach = 1.6f, JoltStrength = 0.5f, NumberAbove = 0.25f;
constexpr int CoreOrder = 848, ShadowOrder = -860, CoreSize = 13, ShadowWidth = 96, ShadowHeight = 40;
constexpr VoidToys::Margins FieldMargins{0.5f, 0.2f, 0.5f};

float HandRadius() { return ClickRadiusController::CursorShown ? std::max(Rules::LeastRadius, ClickRadiusController::CursorRadius) : Rules::LeastRadius; }
// The orbit widens with the load: 0.64 of the hand's radius for one piece, 1.02 for the full 20.
float OrbitRadius(int pieces) { return std::min(0.62f + 0.02f * float(pieces), 1.05f) * HandRadius(); }

} // namespace

VoidGrab::VoidGrab() : VoidToy(VoidPerks::GrabOwned, Rules::Charging) {}

void VoidGrab::Build() {
    core.Build(GetNode(), "VoidGrabCore", CoreSize, CoreSize, CoreOrder);
    shadow.Build(GetNode(), "VoidGrabShadow", ShadowWidth, ShadowHeight, ShadowOrder);
    startCue = AudioPool::Sfx("toy_grab_start");
    liftCue = AudioPool::Sfx("toy_grab");
    throwCue = AudioPool::Sfx("toy_release");
    slamCue = AudioPool::Sfx("toy_slam");
}

// Clears what the last visit left. The count of pounds must start at 0, as it picks the blow and
// the speed of the whirl.
bool VoidGrab::TryVisit(Vec2 target) {
    if (!Begin()) return false;
    centre = VoidToys::IntoField(target, FieldMargins);
    spin = 0;
    pounds = 0;
    held.clear();
    Enter(Phase::Gather);
    Say(startCue, AudioPool::Channel::UI, {.volume = 0.45f});
    return true;
}

void VoidGrab::Enter(Phase next) {
    phase = next;
    phaseSince = Time::Now();
}

void VoidGrab::Step() {
    if (!Acting()) return;
    const double since = Time::Now() - phaseSince;
    if (phase == Phase::Falling) {
        // Ends when all thrown pieces have reported, or after 0.8 s, so that one that never
        // reports can't hold up the visit.
        if (falling < 1 || since > MostFallSeconds) FinishPound();
        return;
    }
    // Must run before Orbit and Pound: it drops pieces that are gone or no longer held, and those
    // two use the rest without checking.
    Grab();
    Orbit();
    if (since >= (phase == Phase::Gather ? GatherSeconds : WindupSeconds)) Pound();
}

// What it holds stands again where it is. What it threw lands by itself.
void VoidGrab::TakeOff() {
    for (const auto& piece : held)
        if (piece && piece->IsHeld()) piece->ResetToIdle();
    held.clear();
    falling = 0;
    core.Hide();
    shadow.Hide();
}

void VoidGrab::Grab() {
    std::erase_if(held, [](const auto& piece) { return !piece || !piece->IsHeld(); });
    const float radius = HandRadius();
    for (CutleryInstance* piece : CutleryInstance::Active) {
        if (held.size() >= Rules::MostHeld) break;
        // BeginHold stands last because it takes hold of the piece; the tests before it must have
        // passed by then.
        if (!piece->IsGrounded() || !piece->TouchesCircle(centre, radius) || !piece->BeginHold()) continue;
        held.emplace_back(piece);
        // The piece is already held at this point. Only the sound is skipped, so that many pieces
        // lifted at once don't pile up their cues.
        if (Time::Now() - liftCueAt < LiftCueGap) continue;
        liftCueAt = Time::Now();
        Say(liftCue, AudioPool::Channel::Pickup, {.volume = 0.35f, .jitter = true});
    }
}

void VoidGrab::Orbit() {
    // Each finished pound adds 35 percent of the first speed: 2.6 radians a second while
    // gathering, about 5.3 before the fourth pound.
    spin += Time::Delta() * SpinSpeed * (1 + SpinGrowth * float(pounds));
    // An empty hand counts as one piece, which gives its shadow a size.
    const auto pieces = std::max<std::size_t>(held.size(), 1);
    const float orbit = OrbitRadius(int(pieces));
    for (std::size_t i = 0; i < held.size(); ++i) {
        const float angle = 2 * Pi * float(i) / float(pieces) + spin;
        // Pieces are spread evenly over the circle, so each new one shifts the others. The turn of
        // −90 degrees gives a piece at the top an angle of 0.
        held[i]->HoldAt(centre + Vec2{std::cos(angle), std::sin(angle)} * orbit, angle * RadToDeg - 90);
    }
    DrawCore();
    DrawShadow(orbit);
}

void VoidGrab::Pound() {
    if (held.empty()) return ClearNow();
    slamDamage = 0;
    // Has to be taken before held is emptied, since Step waits for this count to run down.
    falling = int(held.size());
    const float orbit = OrbitRadius(falling);
    for (const auto& piece : held) {
        // Pieces come down within 0.45 of the orbit around the centre, flattened to the ground and
        // kept in the field.
        const Vec2 target = centre + VoidToys::OnGround(Random::InUnitDisc() * (orbit * ThrowSpread));
        piece->SlamTo(VoidToys::IntoField(target, {}), Random::Value() * StaggerSeconds);
    }
    held.clear();
    Enter(Phase::Falling);
    DrawShadow(orbit);
    Say(throwCue, AudioPool::Channel::UI, {.volume = 0.5f});
}

void VoidGrab::AddSlamDamage(double damage) {
    // A piece that lands once the pound has been closed, during the windup, counts neither for the
    // number nor for the pieces still awaited.
    if (!Acting() || phase != Phase::Falling) return;
    slamDamage += damage;
    --falling;
}

void VoidGrab::FinishPound() {
    PlayLog::Count(PlayLog::Feature::GrabSlammed);
    // Uses the count before it is raised, so the four pounds take 0.5, 0.75, 1 and 1.75. The check
    // below keeps the index under 4.
    slamDamage += Strike(centre, Rules::Blows[std::size_t(pounds)], RunRecord::Source::VoidHand);
    ShowDamage(centre + Vec2{0, HandRadius() + NumberAbove}, slamDamage);
    JoltAround(centre, JoltReach * HandRadius(), JoltStrength);
    Say(slamCue, AudioPool::Channel::Kill, {.volume = 0.7f + 0.05f * float(pounds), .pitch = 1 + 0.06f * float(pounds), .force = true});
    if (++pounds < int(Rules::Blows.size())) Enter(Phase::Windup);
    else ClearNow();
}

// --- Drawing ---

// A dark core with a light rim, larger the more it holds.
void VoidGrab::DrawCore() {
    constexpr int Half = CoreSize / 2, Least = 3, Most = 7, PiecesForOne = 5;
    // Whole steps of five pieces: 3 texels for up to 4 pieces, 4 from 5 on, 7 with 20.
    const int radius = std::min(Least + int(held.size()) / PiecesForOne, Most);
    // Repainted only when the size changes. drawnRadius starts at 0, below the least size, so the
    // first call paints.
    if (radius != drawnRadius) {
        drawnRadius = radius;
        core.Clear();
        for (int y = -Half; y <= Half; ++y)
            for (int x = -Half; x <= Half; ++x)
                if (const int sqr = x * x + y * y; sqr <= (radius + 1) * (radius + 1)) core.Put(x, y, sqr <= radius * radius ? TT::Ink : TT::Paper);
    }
    core.Show(centre);
}

void VoidGrab::DrawShadow(float orbit) {
    const float texels = FruitGrid::Now().texels * orbit;
    shadow.Clear();
    // Both half sizes are capped just under half the canvas, so a wide orbit can't run over its
    // edge.
    shadow.Disc({}, {std::min(0.8f * texels, 0.48f * ShadowWidth), std::min(0.22f * texels, 0.48f * ShadowHeight)}, TT::Ink, 0.45f);
    shadow.Show(centre - Vec2{0, 0.9f * orbit});
}

} // namespace Marrowvane
