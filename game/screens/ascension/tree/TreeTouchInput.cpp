#include "ascension/tree/TreeTouchInput.h"

#include "input/TouchBrushes.h"

#include <algorithm>

namespace Marrowvane {

namespace {
constexpr float FirstZoomMm = 8;
constexpr double RestSeconds = 0.4;     // a finger counts as moving for so long after it last moved …
constexpr float RestMoveShare = 0.4f;   // … by this share of the threshold
}

// --- A frame ---

void TreeTouchInput::BeginFrame() {
    for (Finger& finger : fingers) {
        if (finger.ended) finger.used = false;
        finger.seen = false;
    }
}

void TreeTouchInput::Feed(int id, Vec2 pos, bool ended, bool canceled, double now) {
    int slot = Slot(id);
    if (slot < 0) {
        slot = FreeSlot();
        if (slot < 0) return;
        Finger& finger = fingers[std::size_t(slot)] = {};
        finger.id = id;
        finger.used = finger.fresh = true;
        finger.start = finger.restAt = pos;
        finger.since = finger.restSince = now;
        finger.tree = std::find(marks.begin(), marks.begin() + markCount, id) != marks.begin() + markCount;
    }
    Finger& finger = fingers[std::size_t(slot)];
    finger.pos = pos;
    finger.seen = true;
    finger.ended = ended;
    finger.disturbed |= canceled;
}

void TreeTouchInput::EndFrame(double now) {
    markCount = 0;
    for (Finger& finger : fingers)
        if (finger.used && !finger.seen) finger.ended = finger.disturbed = true;
    NotePairs();
    NoteRest(now);
    NoteDisturbed();
    UpdatePinch(now);
}

void TreeTouchInput::NotePairs() {
    for (int i = 0; i < MaxFingers; ++i) {
        Finger& finger = fingers[std::size_t(i)];
        if (!finger.used || !finger.fresh) continue;
        finger.fresh = false;
        for (int j = 0; j < MaxFingers; ++j) {
            const Finger& other = fingers[std::size_t(j)];
            if (j == i || !other.used) continue;
            anchor[i][j] = other.pos;
            anchor[j][i] = finger.pos;
            gap[i][j] = gap[j][i] = Distance(finger.pos, other.pos);
        }
    }
}

void TreeTouchInput::NoteRest(double now) {
    for (Finger& finger : fingers) {
        if (!finger.used || Distance(finger.pos, finger.restAt) <= RestMoveShare * thresholdPx) continue;
        finger.restAt = finger.pos;
        finger.restSince = now;
    }
}

void TreeTouchInput::NoteDisturbed() {
    for (int i = 0; i < MaxFingers; ++i)
        for (int j = 0; fingers[std::size_t(i)].used && j < MaxFingers; ++j) {
            const Finger& other = fingers[std::size_t(j)];
            if (j != i && other.used && (Distance(other.pos, anchor[i][j]) > thresholdPx || Spread(i, j) > thresholdPx))
                fingers[std::size_t(i)].disturbed = true;
        }
}

void TreeTouchInput::Clear() {
    fingers = {};
    markCount = 0;
    pinchA = pinchB = -1;
    pinchRatio = 1;
    DisarmHold();
}

// --- Pinching ---

void TreeTouchInput::UpdatePinch(double now) {
    pinchRatio = 1;
    if (Pinching() && FollowPinch()) return;
    pinchA = pinchB = -1;
    for (int i = 0; i < MaxFingers; ++i)
        for (int j = i + 1; Candidate(i, now) && j < MaxFingers; ++j) {
            if (!Candidate(j, now) || Spread(i, j) <= thresholdPx) continue;
            const Vec2 a = fingers[std::size_t(i)].pos, b = fingers[std::size_t(j)].pos;
            pinchA = i;
            pinchB = j;
            pinchGap = Distance(a, b);
            pinchMid = pivotFrom = pivotTo = (a + b) / 2;
            return;
        }
}

bool TreeTouchInput::FollowPinch() {
    if (!Live(pinchA) || !Live(pinchB)) return false;
    const Vec2 a = fingers[std::size_t(pinchA)].pos, b = fingers[std::size_t(pinchB)].pos;
    pivotFrom = pinchMid;
    pivotTo = pinchMid = (a + b) / 2;
    const float distance = Distance(a, b);
    pinchRatio = distance / std::max(pinchGap, 1.f);
    pinchGap = distance;
    return true;
}

bool TreeTouchInput::Candidate(int i, double now) const {
    return Live(i) && fingers[std::size_t(i)].tree && now - fingers[std::size_t(i)].restSince < RestSeconds;
}

float TreeTouchInput::Spread(int a, int b) const {
    return std::abs(Distance(fingers[std::size_t(a)].pos, fingers[std::size_t(b)].pos) - gap[a][b]);
}

// --- Single fingers ---

int TreeTouchInput::Slot(int id) const {
    for (int i = 0; i < MaxFingers; ++i)
        if (fingers[std::size_t(i)].used && fingers[std::size_t(i)].id == id) return i;
    return -1;
}

int TreeTouchInput::FreeSlot() const {
    for (int i = 0; i < MaxFingers; ++i)
        if (!fingers[std::size_t(i)].used) return i;
    return -1;
}

void TreeTouchInput::MarkTree(int id) {
    if (const int slot = Slot(id); slot >= 0) fingers[std::size_t(slot)].tree = true;
    else if (markCount < MaxFingers) marks[std::size_t(markCount++)] = id;
}

bool TreeTouchInput::Disturbed(int id) const {
    const int slot = Slot(id);
    return slot >= 0 && fingers[std::size_t(slot)].disturbed;
}

bool TreeTouchInput::Moved(int id) const {
    const int slot = Slot(id);
    return slot >= 0 && (fingers[std::size_t(slot)].pos - fingers[std::size_t(slot)].start).SqrLength() > thresholdPx * thresholdPx;
}

float TreeTouchInput::HeldSeconds(int id, double now) const {
    const int slot = Slot(id);
    return slot < 0 ? 0 : float(now - fingers[std::size_t(slot)].since);
}

// --- Holding ---

void TreeTouchInput::ArmHold(int id, double now) {
    holdAt = now;
    holdArmed = true;
    holdStarted = false;
    holdFinger = id;
}

void TreeTouchInput::DisarmHold() {
    holdArmed = holdStarted = false;
    holdFinger = NoFinger;
}

TreeTouchInput::Hold TreeTouchInput::TickHold(double now, bool down) {
    if (!holdArmed) return Hold::None;
    const bool spoiled = Spoiled(holdFinger);
    if (down && !spoiled) {
        if (holdStarted || now - holdAt < HoldDelay) return Hold::Wait;
        holdStarted = true;
        return Hold::Start;
    }
    const bool cancel = holdStarted && spoiled;
    DisarmHold();
    return cancel ? Hold::Cancel : Hold::None;
}

// --- Rules ---

TreeTouchInput::Tap TreeTouchInput::NodeTap(bool spoiled, bool selected, float heldSeconds) {
    if (spoiled) return Tap::None;
    if (!selected) return Tap::Select;
    return double(heldSeconds) < TapSeconds ? Tap::Act : Tap::None;
}

TreeTouchInput::Tap TreeTouchInput::EmptyTap(bool spoiled, bool anySelected, float heldSeconds) {
    return anySelected && !spoiled && double(heldSeconds) < TapSeconds ? Tap::Deselect : Tap::None;
}

bool TreeTouchInput::ModalTap(bool spoiled, bool onControl, float heldSeconds) {
    return !spoiled && (onControl || double(heldSeconds) < TapSeconds);
}

int TreeTouchInput::ModalFinger(int& finger, std::span<const FingerNow> now) {
    int finished = -1;
    bool there = false;
    for (int i = 0; i < int(now.size()); ++i) {
        if (now[std::size_t(i)].id != finger) continue;
        there = true;
        if (now[std::size_t(i)].ended) finished = i;
    }
    if (!there || finished >= 0) finger = NoFinger;
    for (const FingerNow& other : now)
        if (other.fresh) finger = other.id;  // a new finger takes the surface over
    if (finished >= 0 || finger == NoFinger) return finished;
    for (int i = 0; i < int(now.size()); ++i)
        if (now[std::size_t(i)].id == finger && now[std::size_t(i)].ended) {
            finger = NoFinger;
            return i;
        }
    return -1;
}

float TreeTouchInput::FirstZoom(float nodeCanvas, float canvasScale, float dpi, int screenW, int screenH) {
    const float density = dpi > 1 ? dpi : TouchBrushes::FallbackDpi(screenW, screenH);
    return FirstZoomMm / std::max(nodeCanvas * canvasScale * 25.4f / density, 0.0001f);
}

} // namespace Marrowvane
