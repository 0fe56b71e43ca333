#pragma once

#include "Engine.h"

#include <span>
#include <vector>

namespace Marrowvane {

enum class GachaPullPhase { Tickets, Handle, Eject, Arrange, Reveal, Complete };

// The script of one pull: tickets fly into the machine, the crank goes round twice with a click at every quarter turn and a
// thunk at the end, capsules fly out to their places, settle, and open one by one. The hand on the crank, and how the machine
// gives way under it, are played out when the pull begins; from then on there is only a clock, and every answer follows from
// it. Seconds and degrees; the crank turns clockwise.
class GachaPullTimeline {
public:
    static constexpr float WoundDegrees = -24;  // of the crank while it is held

    // How the machine stands in the moment of the pull.
    struct Pose {
        float handle = WoundDegrees, handleSpeed = 0, squash = 0, squashSpeed = 0;
    };
    // `holdAfter` marks results that deserve a pause after them.
    explicit GachaPullTimeline(int count) : GachaPullTimeline(count, Pose(), {}) {}
    GachaPullTimeline(int count, const Pose& start, const std::vector<bool>& holdAfter);

    // The clock.
    void Step(float seconds);
    void Finish() { elapsed = completeAt; }
    double Elapsed() const { return elapsed; }
    int Count() const { return count; }
    GachaPullPhase Phase() const;

    // How many of all events have happened.
    int TicketsArrived() const { return CountSince(TicketFlight, absorbStep); }
    int CapsulesEmitted() const { return CountSince(ejectAt, ejectStep); }
    int Revealed() const;
    int HandleTurnsStarted() const;
    int DetentsPassed() const;
    enum class Detent { Quarter, Half, Thunk };
    Detent DetentKind(int index) const;

    // How far each thing has come, 0 to 1.
    float BurstProgress() const;        // of the tickets out of their chip
    float ResultLayerProgress() const;
    float TicketAbsorbProgress(int index) const;
    float CapsuleFlightProgress(int index) const;
    float CapsuleOpenProgress(int index) const;

    // Seconds; negative before it happens, −1 for an index out of range.
    float CapsuleFlightSeconds(int index) const { return Has(index) ? capsules[std::size_t(index)].flight : 0; }
    float CapsuleLandedFor(int index) const;
    float CapsuleOpenedFor(int index) const;

    // The machine's pose.
    float HandleDegrees() const { return Sample(&Frame::handle); }
    float HandleSpeed() const { return Sample(&Frame::handleSpeed); }
    float BodySquash() const { return Sample(&Frame::squash); }
    float BodyTilt() const { return Sample(&Frame::tilt); }

    // The same number for the same pair, 0 to 1: what makes the pieces differ.
    static float Hash(int index, int salt);

    // When things happen.
    double TicketsDoneAt() const { return ticketsDoneAt; }
    double ArrangeAt() const { return arrangeAt; }
    double RevealAt() const { return revealAt; }
    double CompleteAt() const { return completeAt; }
    double DetentAt(int index) const { return detents[std::size_t(index)].at; }

private:
    static constexpr double TicketFlight = 0.34;  // from the start to the first ticket in the machine

    struct Frame { float handle, handleSpeed, squash, tilt; };
    struct Capsule { float flight; double landAt, revealAt; };
    struct Click { double at; Detent kind; };

    void PlayOut(const Pose& start);
    void Schedule(const std::vector<bool>& holdAfter);
    bool Has(int index) const { return index >= 0 && index < count; }
    int CountSince(double first, double interval) const;
    float Sample(float Frame::*what) const;

    int count;
    double elapsed = 0;
    double absorbStep = 0, ejectStep = 0;  // between two tickets, two capsules
    double ticketsDoneAt = 0, ejectAt = 0, arrangeAt = 0, revealAt = 0, completeAt = 0;
    std::vector<Frame> frames;
    std::vector<Click> detents;
    std::vector<Capsule> capsules;
};

} // namespace Marrowvane
