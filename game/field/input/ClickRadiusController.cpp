/*
 * Turns pointer, finger and cursor positions into rings on the screen and hops of the pieces they
 * touch. Update picks one of three modes; each places its rings, publishes the static Cursor
 * values, runs HopByChance and then a touch pass. Such a pass stamps touched pieces with the
 * current pass number, and a piece stamped in the pass before isn't new, which keeps a resting
 * pointer from hopping it again. EndPass must close every pass that stamps pieces, while
 * ForgetTouched skips a number so that everything counts as new.
 */
#include "input/ClickRadiusController.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "bonus/HotTime.h"
#include "cutlery/CutleryInstance.h"
#include "effects/BossZoomFx.h"
#include "effects/PokeFx.h"
#include "input/PadCursor.h"
#include "input/PointerSource.h"
#include "input/SweepMath.h"
#include "input/TouchBrushes.h"
#include "persistence/PlayLog.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "run/CutleryTable.h"
#include "run/Homeward.h"

namespace Marrowvane {
namespace {

Vec2 PlaceOf(const CutleryInstance& piece) { return piece.GetNode().Position().XY(); }

void Poke(Vec2 at, bool withRing) {
    if (PokeFx::Instance) PokeFx::Instance->Emit(at, 1, withRing);
}

// Hops and landings may change the list.
template <class Work> void ForEachStanding(Work work) {
    // The index and the size read on each turn remain usable when work adds or removes pieces,
    // where an iterator could become invalid.
    auto& pieces = CutleryInstance::Active;
    for (std::size_t i = 0; i < pieces.size(); ++i)
        if (pieces[i]->IsGrounded()) work(*pieces[i]);
}

} // namespace

void ClickRadiusController::Created() {
    rings.look = ringLook;
    rings.Open(indicatorRenderer, ringColor);
}

void ClickRadiusController::Enabled() { Camera::OnBegin.Add(this, &ClickRadiusController::BeforeCamera); }

void ClickRadiusController::Disabled() {
    // Update no longer runs on a disabled controller, so nothing else here would take the flag
    // back.
    RingOn = false;
    Camera::OnBegin.Remove(this, &ClickRadiusController::BeforeCamera);
}

void ClickRadiusController::Destroyed() { rings.Close(); }
void ClickRadiusController::BeforeCamera(Camera* camera) { rings.BeforeDrawing(camera); }

void ClickRadiusController::Update() {
    if (!skillTree) return;
    const float zoom = BossZoomFx::ZoomFactor(Camera::Main());
    if (!TouchBrushes::Active()) UpdatePointer(zoom);
    else if (TouchBrushes::Redesign()) UpdateTouchCursors(zoom);
    else UpdateTouch(zoom);
}

// --- Mouse and gamepad ---

void ClickRadiusController::UpdatePointer(float zoom) {
    const Vec2 at = TouchBrushes::ScreenToWorld(PointerSource::ScreenPosition());
    const bool circle = skillTree->CursorCircleUnlocked();
    const float radius = circle ? skillTree->ClickRadius() : 0;
    RingOn = circle;
    CursorWorld = at;
    // Hit tests use the zoomed radius, while the rings get the plain one, because CursorRings
    // applies the zoom when it places them. With a radius of 0.5 and a factor of 2, both end up at
    // 1.
    CursorRadius = radius * zoom;
    CursorShown = circle && !PointerSource::OverUI();
    rings.Begin();
    if (circle) {
        rings.Fit(radius);
        rings.Place(at, radius, BaseRingColor());
    }
    rings.Finish();
    HopByChance();
    HopByHover(at, circle, CursorRadius);
}

void ClickRadiusController::HopByHover(Vec2 at, bool circle, float radius) {
    if (PointerSource::OverUI()) {
        // The way across the interface must not count as a sweep, so the next frame outside starts
        // from a single point. Forgetting the stamps makes a piece under the pointer new again
        // once it leaves the interface.
        lastBrushValid = false;
        return ForgetTouched();
    }
    // A gamepad's pointer leaps, so its whole way counts; a mouse touches only where it is.
    const bool pad = PadCursor::Active(), sweeps = pad && lastBrushValid;
    // Read before lastBrush is overwritten below; the sweep runs from the place of the frame
    // before to this one.
    const Vec2 from = lastBrush;
    const float margin = pad ? PadCursor::PointMargin : pointHitPadding;
    lastBrush = at;
    // Only a gamepad's place is valid as a start, so the first frame after a change from the mouse
    // doesn't sweep from where the mouse was.
    lastBrushValid = pad;

    ForEachStanding([&](CutleryInstance& piece) {
        bool touched;
        if (circle) touched = sweeps ? piece.TouchesSweep(from, at, radius) : piece.TouchesCircle(at, radius);
        else touched = sweeps ? piece.ContainsSweep(from, at, margin) : piece.ContainsPoint(at, margin);
        if (!touched) return;
        // Must be asked before Touch, which overwrites the stamp. The stamp is set even if the hop
        // is then refused, so a refused piece isn't tried again while the pointer stays on it. A
        // piece in the air gets no stamp and is new when it lands.
        const bool before = WasTouched(piece);
        Touch(piece);
        if (before || !piece.TryHop(HopSource::Manual)) return;
        const Vec2 place = PlaceOf(piece);
        Poke(circle ? place : sweeps ? SweepMath::ClosestOnSegment(place, from, at) : at, true);
    });
    EndPass();
}

// --- Fingers ---

void ClickRadiusController::UpdateTouch(float zoom) {
    const bool circle = skillTree->CursorCircleUnlocked();
    const float radius = skillTree->ClickRadius() + TouchBrushes::Delta();
    RingOn = circle;
    CursorRadius = circle ? radius * zoom : 0;
    if (circle) rings.Fit(radius);
    rings.Begin();
    bool live = false;
    // A full set of rings ends only the drawing; HopByBrushes goes through all brushes by itself.
    for (int i = 0; i < TouchBrushes::BrushCount() && !rings.Full(); ++i) {
        if (!TouchBrushes::BrushLive(i)) continue;
        const Vec2 at = TouchBrushes::BrushWorld(i);
        // The first live brush stands for the cursor. With none live, CursorWorld keeps its last
        // value and CursorShown turns false.
        if (!live) CursorWorld = at;
        live = true;
        if (circle) rings.Place(at, radius, BaseRingColor());
    }
    rings.Finish();
    CursorShown = live && circle;
    HopByChance();
    HopByBrushes(circle, circle ? CursorRadius : TouchBrushes::FingerRadius());
}

void ClickRadiusController::HopByBrushes(bool circle, float radius) {
    const int count = TouchBrushes::BrushCount();
    if (count == 0) return ForgetTouched();
    std::array<SweepMath::Way, TouchTracker::MaxFingers> all;
    // Only the first count entries are filled, so the span keeps the rest out of the tests. The
    // count must not exceed MaxFingers.
    const std::span ways = std::span(all).first(std::size_t(count));
    for (int i = 0; i < count; ++i) ways[std::size_t(i)] = {TouchBrushes::BrushPath(i), radius};

    ForEachStanding([&](CutleryInstance& piece) {
        const SweepMath::Way* way = piece.FirstTouching(ways, radius);
        if (!way) return;
        const bool before = WasTouched(piece);
        Touch(piece);
        if (!before && piece.TryHop(HopSource::Manual)) Poke(PokePoint(piece, way->path, radius, circle), true);
    });
    EndPass();
}

// --- Rings that stay ---

void ClickRadiusController::UpdateTouchCursors(float zoom) {
    constexpr float StandShade = 0.72f, StandAlpha = 0.85f, RestShade = 0.55f, RestAlpha = 0.72f, BreathDepth = 0.18f;
    constexpr double BreathSeconds = 3.2;
    const float radius = skillTree->ClickRadius() + TouchBrushes::Delta();
    const Color color = BaseRingColor();
    // Swings between 1 and 0.82 every 3.2 seconds: at 0.8 seconds the sine is 1, which gives 1 -
    // 0.18 = 0.82. The remainder is taken in double, so a long running time doesn't make the
    // motion coarse.
    const float breath = 1 - BreathDepth * (0.5f + 0.5f * float(std::sin(2 * Pi * std::fmod(Time::Real(), BreathSeconds) / BreathSeconds)));
    const auto cursors = TouchBrushes::Cursors().Cursors();
    using State = MobileCursors::State;

    RingOn = true;
    rings.Fit(radius);
    rings.Begin();
    for (const auto& cursor : cursors) {
        if (cursor.state != State::Held && Homeward::DrivesHops()) continue;  // without a finger it moves nothing there
        rings.Place(cursor.pos, radius,
                    cursor.state == State::Held      ? color
                    : cursor.state == State::Resting ? Shade(color, RestShade * breath, RestAlpha * breath)
                                                     : Shade(color, StandShade, StandAlpha));
    }
    rings.Finish();

    if (!cursors.empty()) {
        // A held ring is preferred as the published cursor; failing that, the first one serves.
        const auto held = std::ranges::find(cursors, State::Held, &MobileCursors::Cursor::state);
        CursorWorld = (held == cursors.end() ? cursors.front() : *held).pos;
    }
    CursorRadius = radius * zoom;
    CursorShown = !cursors.empty();
    HopByChance();
    HopByCursors(CursorRadius);
}

void ClickRadiusController::HopByCursors(float radius) {
    const MobileCursors& cursors = TouchBrushes::Cursors();
    const auto sweeps = cursors.Sweeps();
    if (sweeps.empty()) return ForgetTouched();
    std::array<SweepMath::Way, MobileCursors::MaxSweeps> all;
    const std::span ways = std::span(all).first(sweeps.size());
    for (std::size_t i = 0; i < sweeps.size(); ++i) ways[i] = {cursors.PathOf(sweeps[i]), radius};
    const bool homeward = Homeward::DrivesHops();

    ForEachStanding([&](CutleryInstance& piece) {
        const SweepMath::Way* way = piece.FirstTouching(ways, radius);
        if (!way) return;
        // ways was filled in the order of sweeps, so the offset of the found way is also the index
        // of its sweep.
        const HopSource source = sweeps[std::size_t(way - ways.data())].source;
        switch (MobileCursors::HopStepFor(WasTouched(piece), source, homeward)) {
        case MobileCursors::HopStep::Skip: return;
        // Renews the stamp without a hop, so the piece still counts as touched in the next pass.
        case MobileCursors::HopStep::Keep: return Touch(piece);
        case MobileCursors::HopStep::Try: break;
        }
        // Refused, it is tried again in the next frame.
        if (!piece.TryHop(source)) return;
        Touch(piece);
        if (source != HopSource::Manual) return Poke(PlaceOf(piece), false);
        PlayLog::CountFingerHop();
        Poke(PokePoint(piece, way->path, radius, true), true);
    });
    EndPass();
}

// A poke shows on the rim of the finger's circle, on the side of the piece.
Vec2 ClickRadiusController::PokePoint(const CutleryInstance& piece, std::span<const Vec2> path, float radius, bool atPiece) {
    const Vec2 place = PlaceOf(piece), closest = SweepMath::PolylineClosest(path, place);
    if (!TouchBrushes::Tune.rimPoke) return atPiece ? place : closest;
    // Steps from the closest point of the path towards the piece by the radius: from (0, 0)
    // towards a piece at (3, 0) with radius 1 gives (1, 0). Nearer than 0.0001 there is no usable
    // direction, and the piece's own place is taken.
    return (place - closest).SqrLength() > 1e-8f ? closest + (place - closest).Normalized() * radius : place;
}

// --- By themselves ---

void ClickRadiusController::HopByChance() {
    const auto rateOf = [&](const CutleryInstance& piece) { return piece.def ? skillTree->AutoTriggerRateFor(piece.def->target) : 0; };
    float rate = 0;
    // While Homeward drives the hops the rate stays 0, which also drops any fraction saved so far.
    if (!Homeward::DrivesHops()) ForEachStanding([&](const CutleryInstance& piece) { rate += rateOf(piece); });
    if (rate <= 0) {
        autoHops = 0;
        return;
    }
    autoHops += rate * Time::Delta();
    // At a rate of 3 a second, a frame of 0.02 seconds adds 0.06, so most frames have nothing due.
    // What the limit holds back stays saved: with 6.3 due and a limit of 4, 2.3 remain.
    const int due = std::min(FloorToInt(autoHops), TimeDirector::InThisFrame(maxAutoPerFrame));
    autoHops -= float(due);
    for (int i = 0; i < due && rate > 0; ++i) {
        // Picks a piece in proportion to its rate. With rates 1 and 3 and a random value of 0.5,
        // draw starts at 2, falls to 1 at the first piece and to -2 at the second, which is
        // chosen. Later pieces then count 0 and can't replace it.
        float draw = rate * Random::Value();
        CutleryInstance* chosen = nullptr;
        ForEachStanding([&](CutleryInstance& piece) {
            const float own = chosen ? 0 : rateOf(piece);
            if (own <= 0) return;
            draw -= own;
            if (draw <= 0) chosen = &piece;
        });
        // Rounding, or pieces that left the ground meanwhile, can leave nobody chosen; that hop is
        // spent all the same.
        if (!chosen) continue;
        // The next draw has to match the sum over the pieces still standing, so the share of the
        // one about to hop is taken out.
        rate -= rateOf(*chosen);
        if (chosen->TryHop(HopSource::Auto)) Poke(PlaceOf(*chosen), false);
    }
}

// --- What was touched ---

bool ClickRadiusController::WasTouched(const CutleryInstance& piece) const { return piece.touchedIn == pass - 1; }
// A stamp of 10 set in pass 10 is recognised in pass 11. After ForgetTouched the next pass is 12,
// which looks for 11 and finds none.
void ClickRadiusController::Touch(CutleryInstance& piece) const { piece.touchedIn = pass; }

Color ClickRadiusController::BaseRingColor() const {
    // The blend follows the remaining time but never falls below 0.4 while hot time is active:
    // with 0.5 remaining it is 0.4 + 0.3 = 0.7.
    return HotTime::Active() ? Lerp(ringColor, hotRingColor, Clamp01(0.4f + 0.6f * HotTime::Remaining())) : ringColor;
}

} // namespace Marrowvane
