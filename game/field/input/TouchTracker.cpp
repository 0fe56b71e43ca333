/*
 * Turns the device's touch reports into fingers, each with a start, a way through the frame and a
 * state. A frame runs BeginFrame, Feed for each touch, then EndFrame, which can only then tell who
 * went missing, who brushes and who tapped. Held fingers fill the first count slots, and their
 * ways lie one after another in the shared path, found by pathStart and pathCount. Touches that
 * may not act are kept by id in ignored, which Feed asks first.
 */
#include "input/TouchTracker.h"

namespace Marrowvane {
namespace {

bool IsOver(TouchPhase phase) { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }

} // namespace

void TouchTracker::BeginFrame() {
    // Lifted fingers stay readable until the next frame begins and are dropped here. The others
    // move up in order, so an index or a pointer from Find doesn't outlast this call.
    count = int(std::remove_if(fingers.begin(), fingers.begin() + count, [](const Finger& finger) { return finger.ended; }) - fingers.begin());
    for (int i = 0; i < count; ++i) {
        Finger& finger = fingers[std::size_t(i)];
        finger.seen = finger.fresh = false;
        finger.pathCount = 0;
    }
    for (Ignored& finger : ignored) finger.seen = false;
    tapCount = 0;
    path.clear();
}

const TouchTracker::Finger* TouchTracker::Find(int id) const {
    const auto all = Fingers();
    const auto found = std::ranges::find(all, id, &Finger::id);
    return found == all.end() ? nullptr : &*found;
}

bool TouchTracker::Ignore(const Touch& touch) {
    const auto found = std::ranges::find(ignored, touch.id, &Ignored::id);
    if (found == ignored.end()) return false;
    found->seen = true;
    if (IsOver(touch.phase)) ignored.erase(found);
    return true;
}

int TouchTracker::Feed(const Touch& touch, Vec2 lift, bool (*beganOnUi)(const Touch& touch)) {
    if (Ignore(touch)) return 0;
    auto* finger = const_cast<Finger*>(Find(touch.id));
    const bool known = finger != nullptr;
    if (!known) {
        if (count == MaxFingers) {
            // When all places are taken, a further finger is shut out until it lifts, else it
            // would become a finger in mid-stroke once a place is free.
            if (!IsOver(touch.phase)) ignored.push_back({touch.id, true});
            return 0;
        }
        finger = &fingers[std::size_t(count++)];
        *finger = {};
        finger->id = touch.id;
        finger->order = nextOrder++;
        finger->startTime = touch.startTime;
        finger->start = touch.start + lift;
        finger->overUiAtStart = beganOnUi(touch);
    }

    // Its way of this frame: from where it was, over every sample in between, to where it is.
    finger->seen = true;
    finger->pathStart = int(path.size());
    if (!known) path.push_back(finger->start);
    else if (finger->hasPrev) path.push_back(finger->prev);
    int between = 0;
    // Walks from the back, as the newest sample is expected first. With lastTime 1.00 and samples
    // at 1.02, 1.01 and 1.00 it adds 1.01, then 1.02, and counts 2.
    for (std::size_t i = touch.samples.size(); i-- > 0;) {
        if (touch.samples[i].time <= finger->lastTime) continue;
        AddPoint(touch.samples[i].position + lift);
        ++between;
    }
    finger->pos = touch.position + lift;
    AddPoint(finger->pos);
    finger->pathCount = int(path.size()) - finger->pathStart;
    for (std::size_t i = std::size_t(finger->pathStart); i < path.size(); ++i) finger->maxMove = std::max(finger->maxMove, Distance(path[i], finger->start));

    finger->prev = finger->pos;
    finger->hasPrev = true;
    finger->lastTime = touch.time;
    finger->ended = IsOver(touch.phase);
    finger->canceled = touch.phase == TouchPhase::Cancelled;
    return known ? between : 0;
}

void TouchTracker::AddPoint(Vec2 point) {
    if (path.empty() || (path.back() - point).SqrLength() >= 1e-10f) path.push_back(point);
}

void TouchTracker::EndFrame() {
    std::erase_if(ignored, [](const Ignored& finger) { return !finger.seen; });
    for (int i = 0; i < count; ++i) {
        Finger& finger = fingers[std::size_t(i)];
        if (finger.seen) continue;
        // Without a report there was no proper lift, so it ends as cancelled and can't become a
        // tap.
        finger.ended = finger.canceled = true;
        finger.pathCount = 0;
    }
    ChooseBrushes();
    for (const Finger& finger : Fingers())
        if (finger.ended && !finger.canceled && IsTap(finger.lastTime - finger.startTime, finger.maxMove, tapSeconds, tapPx))
            taps[std::size_t(tapCount++)] = {finger.id, finger.start, finger.overUiAtStart};
}

// The oldest new fingers fill the free places. One that was lifted at once brushes too, but takes no place.
void TouchTracker::ChooseBrushes() {
    int live = int(std::ranges::count_if(Fingers(), [](const Finger& finger) { return finger.brush && !finger.fresh && !finger.ended; }));
    while (live < brushLimit) {
        Finger* oldest = nullptr;
        for (int i = 0; i < count; ++i) {
            Finger& finger = fingers[std::size_t(i)];
            if (finger.fresh && !finger.brush && !finger.overUiAtStart && (!oldest || finger.order < oldest->order)) oldest = &finger;
        }
        if (!oldest) return;
        oldest->brush = true;
        // With one of two places free, a new finger that is already lifted and a later one still
        // held both become brushes: live stays 1 after the first and reaches 2 after the second.
        live += !oldest->ended;
    }
}

void TouchTracker::SetResting(int index, bool resting) {
    Finger& finger = fingers[std::size_t(index)];
    finger.resting = resting;
    if (!resting) return;
    finger.pathCount = 0;
    // Without a previous point, Feed starts the next way at the first new sample, not at the spot
    // where the finger went to rest.
    finger.hasPrev = false;
}

void TouchTracker::Clear() {
    // They are listed as seen, so that an EndFrame still to come in this frame doesn't forget
    // them.
    for (const Finger& finger : Fingers())
        if (!finger.ended && std::ranges::find(ignored, finger.id, &Ignored::id) == ignored.end()) ignored.push_back({finger.id, true});
    count = tapCount = 0;
    path.clear();
}

void TouchTracker::ResetAll() {
    count = tapCount = nextOrder = 0;
    path.clear();
    ignored.clear();
}

} // namespace Marrowvane
