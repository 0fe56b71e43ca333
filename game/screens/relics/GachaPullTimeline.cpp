/*
 * Plays out a whole pull when it is constructed and afterwards answers questions from the clock
 * alone. PlayOut simulates crank and body in fixed ticks, records a pose for each and finds the
 * moment of the thunk; Schedule needs that moment to time the landing and reveal of each capsule,
 * so it has to run second. From then on Step and Finish change nothing but `elapsed`. Phases,
 * counts and progress compare it with the stored times, and the machine's pose is interpolated
 * between the recorded frames.
 */
#include "relics/GachaPullTimeline.h"

#include "engine/core/Ease.h"
#include "kit/UiMotion.h"

namespace Marrowvane {
namespace {

constexpr double Tolerance = 1e-6;  // an event of this very moment has happened
constexpr double MaxStep = 1 / 30.;

// Tickets.
constexpr double BurstSeconds = 0.12, AbsorbBegin = 0.1, AbsorbSeconds = 0.24, AbsorbGap = 0.018, AbsorbSpread = 0.2;

// The crank: a fast turn, the hand takes a new grip, and a turn that ends with a swing.
constexpr double Turn1Seconds = 0.48, RegripSeconds = 0.12, Turn2Seconds = 0.4, Turn2Begin = Turn1Seconds + RegripSeconds;
constexpr double Turn1Power = 1.8, RegripDegrees = 14, Turn2Even = 0.6, DetentDepth = 0.35;
constexpr float QuarterTurn = 90, AllTurns = 720;

// The machine answers: to each click by its kind, to each ticket and each capsule.
constexpr float DetentSquash[] = {0.16f, 0.6f, 1.6f}, DetentTilt[] = {6, 14, 0};
constexpr float TicketKick = 0.1f, EjectKick = 0.15f, TiltPerSpeed = -7 / 9000.f, FastestTilting = 1800;
constexpr int FramesPerSecond = 480, LastFrame = 4 * FramesPerSecond;
constexpr double RestAfter = 0.8;  // from the last capsule until nothing moves any more

// Capsules.
constexpr double EjectDelay = 0.05, EjectGap = 0.035, EjectSpread = 0.6, SettleSeconds = 0.2;
constexpr float FlightMin = 0.32f, FlightSpread = 0.1f;

// The reveal.
constexpr double OpeningSeconds = 0.22, RevealLimit = 2.4, HoldSeconds = 0.3, LayerSeconds = 0.3;
constexpr float OpeningBeat = 0.12f;  // of a spring, stretched to the opening
constexpr int MaxHolds = 3, HoldCountLimit = 30;

double RevealGap(int count) { return count < 4 ? 0.35 : count <= 30 ? 0.05 : 0.012; }

// Where the hand wants the crank to be.
float HandTarget(double t) {
    double angle = AllTurns;
    if (t < Turn1Seconds) {
        // Fast at first, then slowing: halfway through the time the crank has already made about
        // 257 of its 360 degrees.
        angle = (1 - std::pow(1 - t / Turn1Seconds, Turn1Power)) * 360;
    } else if (t < Turn2Begin) {
        // Half a sine wave: back to 346 degrees in the middle and to 360 again at the end, where
        // the second turn takes over.
        angle = 360 - RegripDegrees * std::sin((t - Turn1Seconds) * double(Pi) / RegripSeconds);
    } else if (t < Turn2Begin + Turn2Seconds) {
        const double turn = (t - Turn2Begin) / Turn2Seconds;
        // The even share keeps the hand moving at both ends of the turn, where the eased share
        // alone would stand still.
        angle = 360 + (Turn2Even * turn + (1 - Turn2Even) * double(Ease::InOutCubic(float(turn)))) * 360;
    }
    // It slows down before every quarter turn and snaps through.
    const double quarter = 2 * double(Pi) / double(QuarterTurn);
    // The offset is zero at every multiple of 90, so 720 stays 720. In between it varies the pace
    // from 0.65 times at a multiple to 1.35 times halfway; with a depth below 1 it cannot turn the
    // hand back.
    return float(angle - DetentDepth / quarter * std::sin(angle * quarter));
}

struct Swing {
    float at, speed;
    void Follow(float target, const UiMotion::Step& step) {
        // Both new values depend on the old position and the old speed, so these are saved before
        // either is overwritten.
        const float away = at - target, was = speed;
        at = target + away * step.pp + was * step.pv;
        speed = away * step.vp + was * step.vv;
    }
};

float Snapped(float seconds) { return 1 - UiMotion::Coefficients(SpringPreset::Snap, seconds).pp; }

float Progress(double now, double begin, double seconds) {
    if (now <= begin) return 0;
    // The end counts as reached within Tolerance, as it does in the counters, so rounding does not
    // leave something arrived at slightly less than 1.
    return now + Tolerance >= begin + seconds ? 1 : float((now - begin) / seconds);
}

} // namespace

GachaPullTimeline::GachaPullTimeline(int results, const Pose& start, const std::vector<bool>& holdAfter) : count(std::max(0, results)) {
    // All times stay zero and the lists empty. Phase then says Complete, and the queries check the
    // count or the index before they read a list.
    if (count == 0) return;
    if (count > 1) {
        // The gap shrinks when there are many, so the last ticket starts at most 0.2 seconds after
        // the first. Ten keep 0.018; a hundred get about 0.002. Capsules do the same within 0.6. A
        // single result leaves both steps at zero.
        absorbStep = std::min(AbsorbGap, AbsorbSpread / (count - 1));
        ejectStep = std::min(EjectGap, EjectSpread / (count - 1));
    }
    // TicketFlight has to equal AbsorbBegin plus AbsorbSeconds, 0.34, or the count of arrived
    // tickets would disagree with the progress of each.
    ticketsDoneAt = absorbStep * (count - 1) + TicketFlight;
    PlayOut(start);
    Schedule(holdAfter);
}

void GachaPullTimeline::PlayOut(const Pose& start) {
    constexpr float tick = 1.f / FramesPerSecond;
    const UiMotion::Step pop = UiMotion::Coefficients(SpringPreset::Pop, tick), chew = UiMotion::Coefficients(SpringPreset::Chew, tick);
    // Many small kicks add up to more than one, but not in proportion: one ticket kicks with 0.1,
    // a hundred with 0.01 each, 1 in all.
    const float each = 1 / std::sqrt(float(count));
    Swing handle{start.handle, start.handleSpeed}, squash{start.squash, start.squashSpeed}, tilt{0, 0};
    int quarters = FloorToInt(start.handle / QuarterTurn), arrived = 0, ejected = 0;
    bool thunk = false;
    ejectAt = Turn2Begin + Turn2Seconds + EjectDelay;  // unless the crank says otherwise

    frames.reserve(LastFrame + 1);
    for (int i = 0; i <= LastFrame; ++i) {
        // Recorded before the tick moves anything, so frame i is the pose at i / 480 seconds, and
        // frame 0 is the pose handed in.
        frames.push_back({handle.at, handle.speed, squash.at, tilt.at});
        const double now = double(i) / FramesPerSecond, next = double(i + 1) / FramesPerSecond;
        if (thunk && ejected == count && now > ejectAt + ejectStep * (count - 1) + RestAfter) break;

        handle.Follow(HandTarget(now), pop);

        const int reached = FloorToInt(handle.at / QuarterTurn);
        // From its wound position the crank passes 0 without a click: the angle is still below 10
        // then, and `quarters` has taken in the 0 before it gets there. A swing beyond 720 gives
        // none either.
        if (handle.at > 10 && reached > quarters && float(reached) * QuarterTurn <= AllTurns) {
            const bool last = float(reached) * QuarterTurn == AllTurns && !thunk;
            const Detent kind = last ? Detent::Thunk : float(reached) * QuarterTurn == 360 ? Detent::Half : Detent::Quarter;
            // Stamped with the end of the tick, as the handle has already moved there.
            detents.push_back({next, kind});
            squash.speed += DetentSquash[int(kind)];
            tilt.speed += DetentTilt[int(kind)];
            if (last) {
                thunk = true;
                ejectAt = next + EjectDelay;
            }
        }
        // The maximum, not the current quarter: the crank swings back after a click and would
        // otherwise click again on its return.
        quarters = std::max(quarters, reached);

        // Both loops catch up with everything due by now, as several events can fall into one
        // tick. Tickets push the squash one way, capsules the other.
        for (; arrived < count && arrived * absorbStep + TicketFlight <= now; ++arrived) squash.speed += TicketKick * each;
        for (; thunk && ejected < count && ejectAt + ejected * ejectStep <= now; ++ejected) squash.speed -= EjectKick * each;

        // The body leans against the speed of the crank, towards at most 1.4 degrees, reached at
        // 1800 degrees a second.
        tilt.Follow(Clamp(handle.speed, -FastestTilting, FastestTilting) * TiltPerSpeed, chew);
        squash.Follow(0, pop);
    }
    // Fills up with the pose at rest after an early end. Sample counts on all LastFrame + 1 frames
    // being there.
    frames.resize(LastFrame + 1, {AllTurns, 0, 0, 0});
}

void GachaPullTimeline::Schedule(const std::vector<bool>& holdAfter) {
    capsules.resize(std::size_t(count));
    arrangeAt = ejectAt;
    for (int i = 0; i < count; ++i) {
        Capsule& capsule = capsules[std::size_t(i)];
        capsule.flight = FlightMin + FlightSpread * Hash(i, 13);
        capsule.landAt = ejectAt + ejectStep * i + double(capsule.flight);
        // Flights last 0.32 to 0.42 seconds, so the capsule that left last need not land last; the
        // latest landing counts.
        arrangeAt = std::max(arrangeAt, capsule.landAt);
    }
    revealAt = arrangeAt + SettleSeconds;

    // Gaps and the last opening together take at most 2.4 seconds, pauses aside. Ten results keep
    // their 0.05; with 300 the limit cuts 0.012 to about 0.0073.
    const double gap = std::min(RevealGap(count), (RevealLimit - OpeningSeconds) / count);
    double held = 0;
    // Above 30 results the allowance counts as used up from the start, so there are no pauses.
    int holds = count <= HoldCountLimit ? 0 : MaxHolds;
    for (int i = 0; i < count; ++i) {
        // The pause is added only after this time is set, so it delays the later ones. With ten
        // results and a hold after index 2, the first three open 0.05, 0.1 and 0.15 after
        // revealAt, the fourth at 0.5. The times keep rising, which the search in Revealed needs.
        capsules[std::size_t(i)].revealAt = held + revealAt + gap * (i + 1);
        if (holds < MaxHolds && i < count - 1 && std::size_t(i) < holdAfter.size() && holdAfter[std::size_t(i)]) {
            held += HoldSeconds;
            ++holds;
        }
    }
    completeAt = held + revealAt + gap * count + OpeningSeconds;
}

void GachaPullTimeline::Step(float seconds) {
    // Written as a negation so that NaN is refused along with zero and negative steps.
    if (!(seconds > 0) || !std::isfinite(seconds) || Phase() == GachaPullPhase::Complete) return;
    // A long frame moves the script by at most a thirtieth of a second, so a hitch slows the show
    // instead of skipping parts of it.
    elapsed = std::min(elapsed + std::min(double(seconds), MaxStep), completeAt);
}

GachaPullPhase GachaPullTimeline::Phase() const {
    const double now = elapsed + Tolerance;
    if (count == 0 || now >= completeAt) return GachaPullPhase::Complete;
    if (now >= revealAt) return GachaPullPhase::Reveal;
    if (now >= arrangeAt) return GachaPullPhase::Arrange;
    if (now >= ejectAt) return GachaPullPhase::Eject;
    return now >= ticketsDoneAt ? GachaPullPhase::Handle : GachaPullPhase::Tickets;
}

int GachaPullTimeline::CountSince(double first, double interval) const {
    if (count == 0 || elapsed + Tolerance < first) return 0;
    // The first event falls on `first` itself, hence the + 1: with a gap of 0.035, three have
    // happened after 0.08 seconds. With no gap, as for a single result, all happen at once.
    return interval <= 0 ? count : std::min(count, FloorToInt((elapsed - first + Tolerance) / interval) + 1);
}

int GachaPullTimeline::Revealed() const {
    if (Phase() == GachaPullPhase::Complete) return count;
    return int(std::ranges::upper_bound(capsules, elapsed + Tolerance, {}, &Capsule::revealAt) - capsules.begin());
}

int GachaPullTimeline::HandleTurnsStarted() const { return count == 0 ? 0 : elapsed + Tolerance >= Turn2Begin ? 2 : 1; }

int GachaPullTimeline::DetentsPassed() const {
    return int(std::ranges::upper_bound(detents, elapsed + Tolerance, {}, &Click::at) - detents.begin());
}

GachaPullTimeline::Detent GachaPullTimeline::DetentKind(int index) const {
    return index >= 0 && index < int(detents.size()) ? detents[std::size_t(index)].kind : Detent::Quarter;
}

float GachaPullTimeline::BurstProgress() const { return Progress(elapsed, 0, BurstSeconds); }
float GachaPullTimeline::ResultLayerProgress() const { return count == 0 ? 1 : Progress(elapsed, ejectAt, LayerSeconds); }

float GachaPullTimeline::TicketAbsorbProgress(int index) const {
    return Has(index) ? Progress(elapsed, AbsorbBegin + absorbStep * index, AbsorbSeconds) : 0;
}

float GachaPullTimeline::CapsuleFlightProgress(int index) const {
    return Has(index) ? Progress(elapsed, ejectAt + ejectStep * index, double(CapsuleFlightSeconds(index))) : 0;
}

float GachaPullTimeline::CapsuleOpenProgress(int index) const {
    if (!Has(index)) return 0;
    const double open = elapsed - capsules[std::size_t(index)].revealAt;
    if (open <= Tolerance) return 0;
    if (open + Tolerance >= OpeningSeconds) return 1;
    static const float whole = Snapped(OpeningBeat);
    // The opening runs through the first 0.12 seconds of the spring, and dividing by the way made
    // in that time brings it to 1 at the end.
    return Clamp01(Snapped(float(open / OpeningSeconds) * OpeningBeat) / whole);
}

float GachaPullTimeline::CapsuleLandedFor(int index) const { return Has(index) ? float(elapsed - capsules[std::size_t(index)].landAt) : -1; }
float GachaPullTimeline::CapsuleOpenedFor(int index) const {
    return Has(index) ? float(elapsed - capsules[std::size_t(index)].revealAt - OpeningSeconds) : -1;
}

float GachaPullTimeline::Sample(float Frame::*what) const {
    if (count == 0) return 0;
    const double at = elapsed * FramesPerSecond;
    const int i = FloorToInt(at);
    if (i >= LastFrame) return frames.back().*what;
    // At 1.001 seconds this is 0.48 of the way from frame 480 to 481. Times from the last frame on
    // were answered above, so i + 1 stays in range.
    return Lerp(frames[std::size_t(i)].*what, frames[std::size_t(i) + 1].*what, float(at - i));
}

float GachaPullTimeline::Hash(int index, int salt) {
    // Unsigned arithmetic wraps by definition, so any index or salt will do, negative ones too.
    std::uint32_t a = std::uint32_t(index) * 747796405u - std::uint32_t(salt) * 1403630843u + 277803737u;
    a ^= a >> ((a >> 28) + 4);
    a *= 277803737u;
    // The shifted part has 10 bits and the masked part 24, so the result fits 24 bits, which a
    // float holds exactly, and both 0 and 1 are possible.
    return float((a & 0xFFFFFF) ^ (a >> 22)) / 16777215;
}

} // namespace Marrowvane
