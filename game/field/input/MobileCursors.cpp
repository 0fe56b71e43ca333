/*
 * Turns a frame's fingers into at most two cursors and the sweeps they make. The caller runs
 * BeginFrame, then AddFinger for each finger, then EndFrame, which gives fingers their cursors,
 * lets free ones drift and writes the sweeps. A cursor's trace, set on the way, tells BuildSweeps
 * which points to copy into the shared path. The results stand until the next EndFrame or Reset.
 */
#include "input/MobileCursors.h"

#include "input/SweepMath.h"

namespace Marrowvane {

// --- A frame ---

void MobileCursors::BeginFrame(std::span<const Vec2> paths) {
    // Only a view is kept, so the points must outlive EndFrame, which reads them in AddSweep.
    fingerPaths = paths;
    fingerCount = 0;
}

void MobileCursors::AddFinger(int id, Vec2 pos, bool ended, int pathStart, int pathCount) {
    if (fingerCount < MaxFingers) fingers[std::size_t(fingerCount++)] = {id, pos, ended, pathStart, pathCount};
}

void MobileCursors::EndFrame(int wanted, double now, float dt) {
    forksFilled = false;
    visitCount = sweepCount = 0;
    path.clear();
    for (Cursor& cursor : InUse()) {
        cursor.grabbedNow = cursor.releasedNow = cursor.fingerPath = false;
        cursor.trace = {};
    }
    StampFingers();
    ComeIntoField();
    Resize(Clamp(wanted, 0, MaxCursors), now);
    if (count == 0) return;

    // This has to come before AssignFingers: it sets hasCursor, without which a finger that
    // already holds a cursor would be given another.
    LetLiftedGo(now);
    AssignFingers(now);
    for (Cursor& cursor : InUse()) {
        if (cursor.owner < 0) {
            if (!cursor.releasedNow) Tick(cursor, now, dt);
        } else if (!cursor.grabbedNow) {
            // FingerOf can't return null here, since LetLiftedGo has freed the cursors whose
            // finger is gone. A cursor grabbed in this frame is left out because a second
            // FollowFinger would bring back the trace that Grab may have cleared.
            FollowFinger(cursor, *FingerOf(cursor));
        }
    }
    BuildSweeps();
}

void MobileCursors::Reset() {
    count = sweepCount = visitCount = fingerCount = knownCount = 0;
    path.clear();
    nextStamp = 1;
}

float MobileCursors::NearestSq(Vec2 p) const {
    float least = SweepMath::NoDistance;
    for (const Cursor& cursor : Cursors()) least = std::min(least, (cursor.pos - p).SqrLength());
    return least;
}

// --- Fingers ---

MobileCursors::Finger* MobileCursors::FingerOf(const Cursor& cursor) {
    for (Finger& finger : Fingers())
        if (finger.id == cursor.owner) return &finger;
    return nullptr;
}

void MobileCursors::StampFingers() {
    const std::span before(known.data(), std::size_t(knownCount));
    for (Finger& finger : Fingers()) {
        const auto found = std::ranges::find(before, finger.id, &Known::id);
        // An ended finger isn't kept in known, so the same id counts as new when it comes back.
        // With nextStamp at 5, two new fingers get 5 and 6, and the one added later is the newer.
        finger.arrived = found == before.end();
        finger.stamp = finger.arrived ? nextStamp++ : found->stamp;
    }
    knownCount = 0;
    for (const Finger& finger : Fingers())
        if (!finger.ended) known[std::size_t(knownCount++)] = {finger.id, finger.stamp};
}

void MobileCursors::Resize(int wanted, double now) {
    for (; count < wanted; ++count) {
        Cursor& cursor = cursors[std::size_t(count)];
        cursor = {};
        cursor.idleSince = now;
        // On the default field the centre is at x −0.7 and a quarter of the width is 2.65: with
        // the first cursor at −2, the second goes to 1.95, on the side with more room.
        cursor.pos = Field.Centre();
        // The second one stands beside the first.
        if (count == 1) cursor.pos.x += Field.width / 4 * (Field.Centre().x >= cursors[0].pos.x ? 1.f : -1.f);
    }
    // Only slot 0 survives going from two to one, so a held cursor moves there if that slot is
    // free.
    if (wanted == 1 && count == 2 && cursors[0].owner < 0 && cursors[1].owner >= 0) cursors[0] = cursors[1];
    count = wanted;
}

// The field has changed with the screen: what stood at its edge comes after it, as the cutlery does.
void MobileCursors::ComeIntoField() {
    if (std::exchange(fieldBefore, Field) == Field) return;
    // The inset is capped at half the field, or the clamp bounds would cross. With the default
    // left edge of −6 and radius 0.6, a point at −7 lands on −5.4, while one at −5.9 is inside and
    // stays.
    const Rect whole = Field.Grown(-std::min({Radius, Field.width / 2, Field.height / 2}));
    for (Cursor& cursor : InUse())
        for (Vec2* at : {&cursor.pos, &cursor.target})
            if (!Field.Contains(*at)) *at = {Clamp(at->x, whole.Left(), whole.Right()), Clamp(at->y, whole.Bottom(), whole.Top())};
}

void MobileCursors::LetLiftedGo(double now) {
    for (Cursor& cursor : InUse()) {
        if (cursor.owner < 0) continue;
        Finger* finger = FingerOf(cursor);
        if (!finger) {
            Release(cursor, now);
            continue;
        }
        finger->hasCursor = true;
        if (!finger->ended) continue;
        // The last stretch before the lift still has to be swept, so the cursor follows once more;
        // Release leaves pos and trace as they are.
        FollowFinger(cursor, *finger);
        Release(cursor, now);
        cursor.releasedNow = true;
    }
}

// The newest fingers hold the cursors. A tap takes one for a moment; whoever lost it to the tap then gets a second chance.
void MobileCursors::AssignFingers(double now) {
    // With one cursor held by A, a tap B that comes and ends in one frame is newer and takes it in
    // the first round. B is released again, and the second round, without taps, gives the cursor
    // back to A.
    for (bool withTaps : {true, false}) {
        ChooseWanted(withTaps);
        for (Cursor& cursor : InUse()) {
            Finger* finger = cursor.owner < 0 ? nullptr : FingerOf(cursor);
            if (!finger || finger->ended || finger->wanted) continue;
            finger->hasCursor = false;
            Release(cursor, now);
        }

        while (true) {
            Finger* newest = nullptr;
            for (Finger& finger : Fingers())
                if (finger.wanted && !finger.hasCursor && (!newest || finger.stamp > newest->stamp)) newest = &finger;
            if (!newest) break;
            newest->hasCursor = true;
            Cursor* nearest = nullptr;
            for (Cursor& cursor : InUse())
                if (cursor.owner < 0 && (!nearest || (cursor.pos - newest->pos).SqrLength() < (nearest->pos - newest->pos).SqrLength())) nearest = &cursor;
            if (nearest) Grab(*nearest, *newest);
        }

        bool tapped = false;
        for (Cursor& cursor : InUse()) {
            if (cursor.owner < 0 || !cursor.grabbedNow || !FingerOf(cursor)->ended) continue;
            Release(cursor, now);
            cursor.releasedNow = tapped = true;
        }
        if (!tapped) return;
    }
}

void MobileCursors::ChooseWanted(bool withTaps) {
    for (Finger& finger : Fingers()) finger.wanted = false;
    for (int i = 0; i < count; ++i) {
        Finger* newest = nullptr;
        for (Finger& finger : Fingers())
            if (!finger.wanted && (!finger.ended || (withTaps && finger.arrived)) && (!newest || finger.stamp > newest->stamp)) newest = &finger;
        if (newest) newest->wanted = true;
    }
}

void MobileCursors::Release(Cursor& cursor, double now) {
    cursor.owner = -1;
    cursor.state = State::Standing;
    // The wait for drifting starts anew, and with drifted cleared the cursor counts as CursorStand
    // until Seek sends it off.
    cursor.idleSince = now;
    cursor.drifted = false;
    cursor.travelled = 0;
}

void MobileCursors::Grab(Cursor& cursor, Finger& finger) {
    // What the finger before it did in this frame still counts.
    if (cursor.releasedNow && visitCount < MaxVisits) visits[std::size_t(visitCount++)] = {int(&cursor - cursors.data()), cursor.trace, cursor.pos};
    cursor.releasedNow = cursor.drifted = false;
    cursor.owner = finger.id;
    cursor.state = State::Held;
    cursor.grabbedNow = true;
    FollowFinger(cursor, finger);
    // A finger that takes over a cursor didn't draw it here.
    if (!finger.arrived) cursor.trace = {};
}

void MobileCursors::FollowFinger(Cursor& cursor, const Finger& finger) {
    cursor.pos = finger.pos;
    cursor.fingerPath = true;
    cursor.trace = {};
    // A finger without points leaves a Point trace, which becomes the single point pos. The index
    // is good only for this frame's fingers.
    if (finger.pathCount > 0) cursor.trace = {Trace::Kind::Finger, int(&finger - fingers.data()), {}};
}

// --- Drifting ---

void MobileCursors::Tick(Cursor& cursor, double now, float dt) {
    if (!Drift) {
        if (cursor.state == State::Standing) return;
        cursor.state = State::Standing;
        cursor.idleSince = now;
        return;
    }
    switch (cursor.state) {
    case State::Standing: if (now - cursor.idleSince >= IdleSeconds) Seek(cursor, now); break;
    case State::Moving: Advance(cursor, now, dt); break;
    case State::Resting: if (now >= cursor.restUntil) Seek(cursor, now); break;
    case State::Held: break;
    }
}

void MobileCursors::Advance(Cursor& cursor, double now, float dt) {
    const float step = std::max(0.f, Speed) * dt, left = Marrowvane::Distance(cursor.pos, cursor.target);
    if (step <= 0) return;
    cursor.trace = {Trace::Kind::Segment, 0, cursor.pos};
    const bool arrives = step >= left;
    cursor.pos = arrives ? cursor.target : cursor.pos + (cursor.target - cursor.pos) * (step / left);
    cursor.travelled += std::min(step, left);
    // At the default speed of 0.8 a Distance of 3 is used up after about 3.75 s; the cursor then
    // rests even short of its target and seeks a new one.
    if (arrives || cursor.travelled >= Distance) Rest(cursor, now);
}

void MobileCursors::Rest(Cursor& cursor, double now) {
    cursor.state = State::Resting;
    cursor.restUntil = now + std::max(0.f, RestSeconds);
}

void MobileCursors::Seek(Cursor& cursor, double now) {
    Vec2 target;
    // With nowhere to go it rests, so the next search of the grid waits for RestSeconds.
    if (!PickTarget(cursor, target) || (target - cursor.pos).SqrLength() <= 1e-4f) return Rest(cursor, now);
    cursor.target = target;
    cursor.state = State::Moving;
    cursor.travelled = 0;
    cursor.drifted = true;
}

bool MobileCursors::PickTarget(const Cursor& cursor, Vec2& target) {
    // Filled at most once a frame and shared by both cursors.
    if (!forksFilled) {
        forks.clear();
        if (FillForks) FillForks(forks);
        forksFilled = true;
    }
    if (forks.empty() || Radius <= 0) return false;

    const Cursor* other = count < 2 ? nullptr : &cursors[&cursor == &cursors[0] ? 1 : 0];
    const auto nearOther = [&](Vec2 cell) {
        // Two radii, squared: at 0.6 the other ring, and its target while it moves, must be at
        // least 1.2 away.
        const float room = 4 * Radius * Radius;
        return other && ((cell - other->pos).SqrLength() < room || (other->state == State::Moving && (cell - other->target).SqrLength() < room));
    };
    float best = -SweepMath::NoDistance;
    for (int row = 0; row < gridY; ++row)
        for (int column = 0; column < gridX; ++column) {
            const Vec2 cell{Field.x + Field.width / float(gridX) * (float(column) + 0.5f), Field.y + Field.height / float(gridY) * (float(row) + 0.5f)};
            if (nearOther(cell) || (Excluded && Excluded(cell, Radius))) continue;
            const auto covered = std::ranges::count_if(forks, [&](Vec2 fork) { return (fork - cell).SqrLength() <= Radius * Radius; });
            // Five pieces 4 units away score 5 − 0.25 × 4 = 4 and beat four pieces 1 unit away
            // with 3.75. A score below zero can still win, as long as the cell covers a piece; of
            // equals the first found stays.
            const float score = float(covered) - distancePenalty * Marrowvane::Distance(cursor.pos, cell);
            if (covered > 0 && score > best) {
                best = score;
                target = cell;
            }
        }
    return best > -SweepMath::NoDistance;
}

// --- Sweeps ---

HopSource MobileCursors::SourceOf(const Cursor& cursor) const {
    return cursor.fingerPath ? HopSource::Manual : cursor.drifted ? HopSource::CursorDrift : HopSource::CursorStand;
}

MobileCursors::HopStep MobileCursors::HopStepFor(bool wasInside, HopSource source, bool homeward) {
    if (homeward && source != HopSource::Manual) return HopStep::Skip;
    return wasInside ? HopStep::Keep : HopStep::Try;
}

// The player's own ways come first.
void MobileCursors::BuildSweeps() {
    // Four visits and two cursors make six at most, which is MaxSweeps.
    for (int i = 0; i < visitCount; ++i) AddSweep(visits[std::size_t(i)].cursor, HopSource::Manual, visits[std::size_t(i)].trace, visits[std::size_t(i)].at);
    for (bool byFinger : {true, false})
        for (int i = 0; i < count; ++i) {
            const Cursor& cursor = cursors[std::size_t(i)];
            if (cursor.fingerPath == byFinger) AddSweep(i, SourceOf(cursor), cursor.trace, cursor.pos);
        }
}

void MobileCursors::AddSweep(int cursor, HopSource source, const Trace& trace, Vec2 at) {
    if (sweepCount == MaxSweeps) return;
    const std::size_t start = path.size();
    if (trace.kind == Trace::Kind::Segment) {
        path.push_back(trace.from);
        if ((at - trace.from).SqrLength() >= 1e-10f) path.push_back(at);
    } else if (trace.kind == Trace::Kind::Finger) {
        const Finger& finger = fingers[std::size_t(trace.finger)];
        // Start and count are cut to the points there are: with 10 points, start 8 and count 5
        // give the last two.
        const std::size_t from = std::min(std::size_t(finger.pathStart), fingerPaths.size());
        const auto way = fingerPaths.subspan(from, std::min(std::size_t(finger.pathCount), fingerPaths.size() - from));
        path.insert(path.end(), way.begin(), way.end());
    }
    // A sweep has at least one point, even when nothing moved.
    if (path.size() == start) path.push_back(at);
    sweeps[std::size_t(sweepCount++)] = {cursor, source, int(start), int(path.size() - start)};
}

} // namespace Marrowvane
