#pragma once

#include "Engine.h"
#include "kit/Reading.h"

#include <array>
#include <span>

namespace Marrowvane {

// Turns the fingers of a frame into the gestures of a canvas that can be moved and zoomed and whose items can be tapped:
// whether a finger's tap is clean, whether it has held long enough, and whether two fingers pinch. It knows nothing of
// windows. Its owner feeds it once a frame: begin, every finger that is down or just lifted, end.
class TreeTouchInput {
public:
    enum class Tap { None, Select, Act, Deselect };
    enum class Hold { None, Wait, Start, Cancel };
    static constexpr int MaxFingers = 10, NoFinger = -1;
    static constexpr double TapSeconds = Reading::Seconds, HoldDelay = 0.25;

    float thresholdPx = 30;  // a finger that went farther has moved

    void BeginFrame();
    void Feed(int id, Vec2 pos, bool ended, bool canceled, double now);
    void EndFrame(double now);
    void Clear();

    // Single fingers, by touch id. One that isn't there answers false or 0.
    void MarkTree(int id);  // it went down on the canvas: only such fingers pinch. May come before its first feed
    bool Disturbed(int id) const;  // another finger moved meanwhile
    bool Moved(int id) const;
    bool Spoiled(int id) const { return Disturbed(id) || Moved(id); }
    float HeldSeconds(int id, double now) const;

    // A press that becomes a hold. `down`: the finger is still there.
    void ArmHold(int id, double now);
    void DisarmHold();
    Hold TickHold(double now, bool down);
    int HoldFinger() const { return holdFinger; }

    // Two fingers. The ratio is that of their distances in this frame and the last one, the pivots are their middles.
    bool Pinching() const { return pinchA >= 0; }
    float PinchRatio() const { return pinchRatio; }
    Vec2 PivotFrom() const { return pivotFrom; }
    Vec2 PivotTo() const { return pivotTo; }

    // What the facts mean: a first tap selects an item, a quick second one acts on it.
    static Tap NodeTap(bool spoiled, bool selected, float heldSeconds);
    static Tap EmptyTap(bool spoiled, bool anySelected, float heldSeconds);
    static bool ModalTap(bool spoiled, bool onControl, float heldSeconds);
    // Follows the one finger that owns a card or a dialog. Answers which of the fingers finished its press, or −1.
    struct FingerNow {
        int id;
        Vec2 pos;
        bool fresh, ended, canceled;
    };
    static int ModalFinger(int& finger, std::span<const FingerNow> fingers);

    // Zooms.
    static float FirstZoom(float nodeCanvas, float canvasScale, float dpi, int screenW, int screenH);  // an item measures 8 mm
    static float OpenZoom(float fitZoom, float firstZoom) { return std::max(fitZoom, firstZoom); }
    static float PinchZoom(float zoom, float ratio, float min, float max) { return Clamp(zoom * ratio, min, max); }
    static Vec2 PinchContent(Vec2 content, float oldZoom, float newZoom, Vec2 pivotFrom, Vec2 pivotTo) {
        return pivotTo - (pivotFrom - content) * (newZoom / oldZoom);
    }
    static float SettleStep(float dt) { return 1 - std::exp(-dt / 0.225f); }

private:
    struct Finger {
        int id = 0;
        bool used = false, seen = false, fresh = false, ended = false, tree = false, disturbed = false;
        Vec2 pos, start, restAt;
        double since = 0, restSince = 0;  // it went down; it moved noticeably
    };
    int Slot(int id) const;
    int FreeSlot() const;
    bool Live(int i) const { return fingers[std::size_t(i)].used && !fingers[std::size_t(i)].ended; }
    bool Candidate(int i, double now) const;
    float Spread(int a, int b) const;
    void NotePairs();
    void NoteRest(double now);
    void NoteDisturbed();
    void UpdatePinch(double now);
    bool FollowPinch();

    std::array<Finger, MaxFingers> fingers;
    // Where finger j was, and how far from i, when both were down for the first time.
    Vec2 anchor[MaxFingers][MaxFingers];
    float gap[MaxFingers][MaxFingers] = {};
    std::array<int, MaxFingers> marks{};  // fingers that were marked before they were fed
    int markCount = 0;

    int pinchA = -1, pinchB = -1;
    float pinchGap = 0, pinchRatio = 1;
    Vec2 pinchMid, pivotFrom, pivotTo;

    bool holdArmed = false, holdStarted = false;
    double holdAt = 0;
    int holdFinger = NoFinger;
};

} // namespace Marrowvane
