#pragma once

#include "Engine.h"
#include "cutlery/HopSource.h"

#include <array>
#include <functional>
#include <span>
#include <vector>

namespace Marrowvane {

// The one or two rings that a touch player leaves on the field.
//
// The newest fingers hold them; a ring that is let go stays where it was and goes on making cutlery hop. After a while it
// may drift by itself to where many pieces stand. Every frame ends in sweeps: the ways on which pieces are touched, each
// with the reason that a hop is put down to.
class MobileCursors {
public:
    static constexpr int MaxCursors = 2, MaxFingers = 10, MaxVisits = 4, MaxSweeps = 6;
    enum class State { Held, Standing, Moving, Resting };

    // How a cursor got to where it is in this frame: it just is there, a finger's way, or a straight line.
    struct Trace {
        enum class Kind { Point, Finger, Segment } kind = Kind::Point;
        int finger = 0;
        Vec2 from;
    };
    struct Cursor {
        int owner = -1;  // the finger that holds it; −1 when free
        State state = State::Standing;
        Vec2 pos, target;
        double idleSince = 0, restUntil = 0;
        float travelled = 0;       // since it last set off
        bool drifted = false;      // it has since a finger let it go
        bool grabbedNow = false, releasedNow = false, fingerPath = false;
        Trace trace;
    };
    struct Sweep {
        int cursor;
        HopSource source;
        int start, count;  // in the frame's path
    };

    // Set before each frame.
    float IdleSeconds = 2, Speed = 0.8f, Distance = 3, RestSeconds = 6;
    bool Drift = true;
    float Radius = 0.6f;
    Rect Field{-6, -4.3f, 10.6f, 8.6f};

    // Where a drifting cursor goes: the middle of that cell of the field which covers the most pieces, less a little for the way.
    float distancePenalty = 0.25f;
    int gridX = 16, gridY = 9;
    std::function<void(std::vector<Vec2>&)> FillForks;  // the pieces that stand
    std::function<bool(Vec2, float)> Excluded;          // places of their own, where it must not settle

    void BeginFrame(std::span<const Vec2> fingerPaths);
    void AddFinger(int id, Vec2 pos, bool ended, int pathStart, int pathCount);
    void EndFrame(int cursors, double now, float dt);
    void Reset();

    std::span<const Cursor> Cursors() const { return {cursors.data(), std::size_t(count)}; }
    std::span<const Sweep> Sweeps() const { return {sweeps.data(), std::size_t(sweepCount)}; }
    std::span<const Vec2> PathOf(const Sweep& sweep) const { return std::span(path).subspan(std::size_t(sweep.start), std::size_t(sweep.count)); }
    HopSource SourceOf(const Cursor& cursor) const;
    float NearestSq(Vec2 p) const;

    // What becomes of a piece that a sweep touches.
    enum class HopStep { Skip, Keep, Try };
    static HopStep HopStepFor(bool wasInside, HopSource source, bool homeward);

private:
    struct Finger {
        int id;
        Vec2 pos;
        bool ended;
        int pathStart, pathCount;
        int stamp = 0;  // grows with every finger that arrives
        bool arrived = false, hasCursor = false, wanted = false;
    };
    struct Visit {
        int cursor;
        Trace trace;
        Vec2 at;
    };

    std::span<Finger> Fingers() { return {fingers.data(), std::size_t(fingerCount)}; }
    std::span<Cursor> InUse() { return {cursors.data(), std::size_t(count)}; }
    Finger* FingerOf(const Cursor& cursor);

    void StampFingers();
    void ComeIntoField();
    void Resize(int wanted, double now);
    void LetLiftedGo(double now);
    void AssignFingers(double now);
    void ChooseWanted(bool withTaps);
    void Release(Cursor& cursor, double now);
    void Grab(Cursor& cursor, Finger& finger);
    void FollowFinger(Cursor& cursor, const Finger& finger);

    void Tick(Cursor& cursor, double now, float dt);
    void Advance(Cursor& cursor, double now, float dt);
    void Rest(Cursor& cursor, double now);
    void Seek(Cursor& cursor, double now);
    bool PickTarget(const Cursor& cursor, Vec2& target);

    void BuildSweeps();
    void AddSweep(int cursor, HopSource source, const Trace& trace, Vec2 at);

    std::array<Cursor, MaxCursors> cursors;
    std::array<Finger, MaxFingers> fingers;
    std::array<Visit, MaxVisits> visits;
    std::array<Sweep, MaxSweeps> sweeps;
    int count = 0, fingerCount = 0, visitCount = 0, sweepCount = 0;
    Rect fieldBefore;
    std::span<const Vec2> fingerPaths;
    std::vector<Vec2> path, forks;
    bool forksFilled = false;

    // Who was there in the last frame.
    struct Known { int id, stamp; };
    std::array<Known, MaxFingers> known;
    int knownCount = 0, nextStamp = 1;
};

} // namespace Marrowvane
