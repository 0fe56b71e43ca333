/*
 * Turns the raw touches of a frame into facts that the rest of the game can ask for. Update brings
 * the sizes up to date, feeds the tracker, converts its path to world units, derives the brushes
 * and the pointer, and then moves the rings. FramePolled fires after that, so its listeners find
 * the new state. The static answers read the shared tracker, worldPath and facts, which makes the
 * order of the steps in Update binding.
 */
#include "input/TouchBrushes.h"

#include "engine/canvas/Pointer.h"
#include "engine/picture/Camera.h"
#include "cutlery/CutleryInstance.h"
#include "input/AndroidEdgeGuard.h"
#include "input/PadCursor.h"
#include "input/PointerSource.h"
#include "input/SweepMath.h"
#include "input/TouchHaptics.h"
#include "kit/Reading.h"
#include "landing/LandingSpecials.h"
#include "platform/GameSettings.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "progression/SkillTreeSystem.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

TouchTracker tracker;
MobileCursors cursors;
std::vector<Vec2> worldPath;  // the tracker's path, point for point

// What the fingers do in this frame.
struct Facts {
    // Holds places in tracker.Fingers(), not touch ids. Entries from brushCount on are leftovers
    // and mean nothing.
    std::array<int, TouchTracker::MaxFingers> brushes;  // by finger
    int brushCount = 0, liveBrushCount = 0, samples = 0;
    bool tapNow = false, anyDown = false, pointerOverUi = true;
    Vec2 pointer;
};
Facts facts;

// What a press closed at once was there when the finger came down.
bool BeganOnUi(const Touch& touch) { return Pointers::PressedCanvas(touch.id); }

// Where a cursor must not settle: zones of the garden and of the void.
bool IsStarSpot(Vec2 p, float radius) { return LandingSpecials::Instance && LandingSpecials::Instance->IsStarSpot(p, radius); }

void FindStandingPieces(std::vector<Vec2>& places) {
    for (const CutleryInstance* piece : CutleryInstance::Active)
        if (piece->IsGrounded()) places.push_back(piece->GetNode().Position().XY());
}

// The finger still down with the highest order, or null when none is down.
const TouchTracker::Finger* Newest() {
    const TouchTracker::Finger* newest = nullptr;
    for (const auto& finger : tracker.Fingers())
        if (!finger.ended && (!newest || finger.order > newest->order)) newest = &finger;
    return newest;
}

// The brush must be below brushCount, and the tracker's fingers must be those that DeriveFacts
// last saw.
const TouchTracker::Finger& BrushFinger(int brush) { return tracker.Fingers()[std::size_t(facts.brushes[std::size_t(brush)])]; }

} // namespace

// --- Life ---

void TouchBrushes::Boot() {
    // Elsewhere than on mobile no instance exists, so Active() stays false and callers take their
    // other ways.
    if (!Platform::IsMobile() || Instance) return;
    Node* node = Node::Create("TouchBrushes");
    node->KeepOverLoads();
    node->Add<TouchBrushes>();
}

void TouchBrushes::Created() {
    // A second one removes its own node and leaves Instance alone. Destroyed checks for the same
    // reason: the end of a duplicate must not unset the real one.
    if (Instance) return Destroy(&GetNode());
    Instance = this;
    cursors.FillForks = FindStandingPieces;
    cursors.Excluded = IsStarSpot;
}

void TouchBrushes::Destroyed() {
    if (Instance.Get() != this) return;
    TouchHaptics::Stop();
    Instance = nullptr;
}

void TouchBrushes::ResetStatics() {
    Instance = nullptr;
    Tune = {};
    FramePolled.Clear();
    tracker.ResetAll();
    worldPath.clear();
    facts = {};
    cursors.Reset();
    TouchHaptics::ResetStatics();
}

void TouchBrushes::Update() {
    // Comes first, since the tap distance below, the lift in Poll and the ring radius in
    // UpdateCursors are all computed from the sizes it sets.
    UpdateScale();
    tracker.brushLimit = Tune.redesign ? TouchTracker::MaxFingers : Clamp(Tune.fingers, 1, 3);
    tracker.tapSeconds = Tune.tapSeconds;
    tracker.tapPx = Tune.tapMm * PixelsPerMm();
    Poll();
    MarkResting();
    BuildWorldPath();
    DeriveFacts();
    UpdateCursors();
    FramePolled();
    AndroidEdgeGuard::Tick(Tune.edgeGuard);
}

void TouchBrushes::LateUpdate() { TouchHaptics::Tick(Time::Real(), Active()); }

// Fingers that are down while the player looks elsewhere mean nothing any more.
void TouchBrushes::LookAway() {
    tracker.Clear();
    // The facts hold places in the finger list that was just cleared, so they are derived anew at
    // once instead of in the next Update.
    DeriveFacts();
    TouchHaptics::Stop();
}

void TouchBrushes::Focused(bool focused) { if (!focused) LookAway(); }
void TouchBrushes::Paused(bool paused) { if (paused) LookAway(); }

// --- A frame ---

void TouchBrushes::Poll() {
    // The offset is set in millimetres and turned into pixels, so it is the same length under the
    // finger on screens of different density.
    const Vec2 lift{0, Tune.liftMm * PixelsPerMm()};
    tracker.BeginFrame();
    facts.samples = 0;
    for (const Touch& touch : Input::Touches()) facts.samples += tracker.Feed(touch, lift, BeganOnUi);
    tracker.EndFrame();
}

void TouchBrushes::MarkResting() {
    const auto fingers = tracker.Fingers();
    for (std::size_t i = 0; i < fingers.size(); ++i) {
        const auto& finger = fingers[i];
        // A finger that isn't a brush has nothing to rest from, and a fresh one is left as the
        // tracker took it in.
        if (!finger.brush || finger.fresh) continue;
        const bool over = Pointers::OverCanvas(finger.id);
        // A brush rests while it is over a canvas and wakes once it has left. The second condition
        // is what lets it wake: there over is false but the finger still rests. DeriveFacts leaves
        // resting brushes out.
        if (over || finger.resting) tracker.SetResting(int(i), over);
    }
}

void TouchBrushes::BuildWorldPath() {
    const Camera* camera = Camera::Main();
    worldPath.clear();
    // Each point goes in, even without a camera, because pathStart and pathCount of a finger are
    // used on this list too.
    for (Vec2 point : tracker.Path()) worldPath.push_back(camera ? camera->ScreenToWorld(point) : point);
}

void TouchBrushes::DeriveFacts() {
    const auto fingers = tracker.Fingers();
    facts.brushCount = facts.liveBrushCount = 0;
    facts.tapNow = facts.anyDown = false;

    // Brushes, oldest first.
    for (std::size_t i = 0; i < fingers.size(); ++i) {
        const auto& finger = fingers[i];
        facts.anyDown |= !finger.ended;
        // A finger that ended in this frame still counts as a brush, so the last stretch of its
        // way isn't lost. Only liveBrushCount leaves it out.
        if (!finger.brush || finger.resting || finger.pathCount == 0) continue;
        int at = facts.brushCount++;
        // Insertion by order: later brushes move up one place until the new one fits. Fingers with
        // the orders 5, 2 and 7 give the places 1, 0, 2.
        for (; at > 0 && fingers[std::size_t(facts.brushes[std::size_t(at - 1)])].order > finger.order; --at)
            facts.brushes[std::size_t(at)] = facts.brushes[std::size_t(at - 1)];
        facts.brushes[std::size_t(at)] = int(i);
        facts.liveBrushCount += !finger.ended;
    }

    // The pointer: the first tap on the field, else a brush, else whatever finger is down.
    for (const auto& tap : tracker.Taps()) {
        facts.tapNow = true;
        facts.pointer = tap.at;
        facts.pointerOverUi = tap.overUi;
        // The first tap off the UI wins. If all taps were on the UI, the last of them stands and
        // pointerOverUi stays true.
        if (!tap.overUi) break;
    }
    if (facts.tapNow) return;
    if (facts.brushCount > 0) {
        int shown = 0;
        for (int i = facts.brushCount; i-- > 0;)
            if (BrushLive(i)) shown = i;
        facts.pointer = BrushFinger(shown).pos;
        facts.pointerOverUi = false;
    } else if (const auto* newest = Newest()) {
        facts.pointer = newest->pos;
        facts.pointerOverUi = newest->overUiAtStart || newest->resting;
    } else {
        // With no finger left, the pointer keeps its last place and merely counts as over the UI,
        // so nothing on the field answers to it.
        facts.pointerOverUi = true;
    }
}

void TouchBrushes::UpdateCursors() {
    // Without the redesign the rings are dropped. When only the gamepad has taken over, the next
    // line leaves them as they are.
    if (!Tune.redesign) return cursors.Reset();
    if (!Active()) return;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    cursors.Radius = HitRadius();
    cursors.Field = PlayfieldBounds::PlayfieldRect;
    cursors.IdleSeconds = Tune.idleWait;
    cursors.Speed = Tune.driftSpeed * (tree ? tree->IdleCursorSpeedMultiplier() : 1);
    cursors.Distance = Tune.driftDistance;
    cursors.RestSeconds = Tune.driftRest * (tree ? tree->IdleCursorRestMultiplier() : 1);
    cursors.Drift = GameSettings::IdleCursorDrift();
    // The settings above must be in place before this call. The fingers that follow name their
    // stretch by start and count within the worldPath given here, and EndFrame closes the round.
    cursors.BeginFrame(worldPath);
    for (int i = 0; i < BrushCount(); ++i) {
        const auto& finger = BrushFinger(i);
        cursors.AddFinger(finger.id, BrushWorld(i), finger.ended, finger.pathStart, finger.pathCount);
    }
    cursors.EndFrame(CursorTarget(), Time::Now(), Time::Delta());
}

// --- Answers ---

bool TouchBrushes::Active() { return Instance && !PadCursor::Active(); }
bool TouchBrushes::Redesign() { return Instance && Tune.redesign; }
Vec2 TouchBrushes::PointerScreen() { return facts.pointer; }
bool TouchBrushes::PointerOverUI() { return facts.pointerOverUi; }
bool TouchBrushes::TapNow() { return facts.tapNow; }
bool TouchBrushes::AnyDown() { return facts.anyDown; }

// The press must have been no longer than the thing has stood, so the finger came down after it
// appeared. With stood = 0.3, a press of 0.5 seconds doesn't count, one of 0.2 does. The answer is
// where the finger came down, not where it lifted.
bool TouchBrushes::TryPress(Vec2& world, double stood) {
    world = {};
    for (const auto& finger : Fingers())
        if (finger.ended && !finger.canceled && !finger.overUiAtStart && !Reading::Swept(finger.maxMove) && finger.lastTime - finger.startTime <= stood) {
            world = ScreenToWorld(finger.start);
            return true;
        }
    return false;
}

std::span<const TouchTracker::Finger> TouchBrushes::Fingers() { return tracker.Fingers(); }

bool TouchBrushes::IsDown(int touchId) {
    const auto* finger = tracker.Find(touchId);
    return finger && !finger->ended;
}

bool TouchBrushes::TryMoved(int touchId, float& px) {
    px = 0;
    // Also proves that Find returns a finger below, so the result can be dereferenced.
    if (!IsDown(touchId)) return false;
    const auto& finger = *tracker.Find(touchId);
    // The straight distance from the start, not the length of the way: a finger that wandered and
    // came back gives 0.
    px = Distance(finger.start, finger.pos);
    return true;
}

int TouchBrushes::LatchNewest() {
    // While touch isn't in charge this gives -1, which HeldBy answers with the pointer in general.
    const auto* newest = Active() ? Newest() : nullptr;
    return newest ? newest->id : -1;
}

// With a latch only that finger counts: once it has lifted, another one still down doesn't keep
// the hold.
bool TouchBrushes::HeldBy(int latch) { return Active() && latch >= 0 ? IsDown(latch) : PointerSource::Held(); }

int TouchBrushes::BrushCount() { return facts.brushCount; }
int TouchBrushes::LiveBrushCount() { return facts.liveBrushCount; }

std::span<const Vec2> TouchBrushes::BrushPath(int brush) {
    const auto& finger = BrushFinger(brush);
    // A view into worldPath, valid until BuildWorldPath fills that anew in the next frame. Copy
    // the points to keep them longer.
    return std::span(worldPath).subspan(std::size_t(finger.pathStart), std::size_t(finger.pathCount));
}
// There is a last point, because DeriveFacts takes no finger with an empty path as a brush.
Vec2 TouchBrushes::BrushWorld(int brush) { return BrushPath(brush).back(); }
bool TouchBrushes::BrushLive(int brush) { return !BrushFinger(brush).ended; }
const std::vector<Vec2>& TouchBrushes::WorldPath() { return worldPath; }
const std::vector<Vec2>& TouchBrushes::ScreenPath() { return tracker.Path(); }
int TouchBrushes::InFrameSamples() { return facts.samples; }

// Tests the whole way of this frame, so a quick finger can't jump over a small thing between two
// frames. Brushes that ended in this frame count too.
bool TouchBrushes::AnyFingerWithin(Vec2 p, float r) {
    for (int i = 0; i < BrushCount(); ++i)
        if (SweepMath::PolylinePointDistanceSq(BrushPath(i), p) <= r * r) return true;
    return false;
}

bool TouchBrushes::AnyFingerTouchesRect(Vec2 min, Vec2 max, float r) {
    for (int i = 0; i < BrushCount(); ++i)
        if (SweepMath::PolylineRectDistanceSq(BrushPath(i), min, max) <= r * r) return true;
    return false;
}

// Unlike the two tests above, this looks only at where the live brushes are now. Without one it
// gives NoDistance.
float TouchBrushes::NearestFingerSq(Vec2 p) {
    float least = SweepMath::NoDistance;
    for (int i = 0; i < BrushCount(); ++i)
        if (BrushLive(i)) least = std::min(least, (BrushWorld(i) - p).SqrLength());
    return least;
}

MobileCursors& TouchBrushes::Cursors() { return cursors; }
int TouchBrushes::CursorCount() { return Active() && Redesign() ? int(cursors.Cursors().size()) : 0; }
float TouchBrushes::NearestCursorSq(Vec2 p) { return CursorCount() < 1 ? SweepMath::NoDistance : cursors.NearestSq(p); }

// Rings that stay by themselves come after the first lesson: they would take the fork from the newcomer's hand.
int TouchBrushes::CursorTarget() {
    const int rings = !SkillTreeSystem::Instance ? 0 : Tune.cursorMode == 1 ? 1 : 2;
    // Before the first hop there are no more rings than brushes: of two rings one remains with a
    // single finger, and none without a finger.
    return Moment::Is(Moment::BeforeFirstHop) ? std::min(rings, BrushCount()) : rings;
}

Vec2 TouchBrushes::ScreenToWorld(Vec2 screen) {
    const Camera* camera = Camera::Main();
    return camera ? camera->ScreenToWorld(screen) : screen;
}

} // namespace Marrowvane
