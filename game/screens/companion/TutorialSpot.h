#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "Engine.h"
#include "kit/KeepClear.h"

#include <array>
#include <functional>

namespace Marrowvane {

// A golden frame around one thing on the screen: a part of the interface, or a place on the field. The soft one only points.
// The blocking one also dims the rest, takes its presses, pauses the game and offers a way out.
class TutorialSpot final : public Component {
public:
    static inline Ref<TutorialSpot> Instance;
    static constexpr int SortingOrder = 56;

    static void ShowSoft(Node* target, bool overCover = false);  // `overCover`: also above windows
    static void ShowSoftWorld(Vec2 world, float radius);
    static void ShowBlocking(Node* target, std::function<void()> onSkip);
    static void MoveWorld(Vec2 world);  // follows what moves on the field
    static void Attract(int pulses);    // frames that close in on the target; to be called after showing it
    static void Hide();

    static bool Frames(const Node* node) { return Showing() && Instance->target.Get() == node; }
    static bool Showing() { return Instance && Instance->root->ActiveSelf(); }
    static Rect Hole();  // on the screen; empty while nothing is framed
    static bool Blocking() { return Showing() && Instance->blocking; }  // nothing else can be pressed

    void Created() override;
    void LateUpdate() override;
    void Destroyed() override;

private:
    // Two frames, one in the other: the outer one is the dark edge.
    struct Frame {
        std::array<Ref<Node>, 8> bars;
        void Build(Node* parent, const char* name);
        void Show(bool on);
        void Place(const Rect& hole, float edge, float gold);
    };

    static TutorialSpot& Ensure();
    void Show(Node* newTarget, bool block, std::function<void()> skipped);
    void SetBlocking(bool block);
    void Build();
    void BuildSkip();
    bool TargetLost() const { return !useWorld && (!target || !target->Active()); }
    bool TargetBox(Rect& box) const;
    Rect HoleAround(const Rect& box);
    void LookForLetters(const Rect& box);
    void Place();
    void PlaceDims(const Rect& hole);
    void PlacePull(const Rect& hole);

    Ref<Canvas> canvas;
    Ref<Node> root, skip;
    Ref<KeepClear> free;  // what is framed
    std::array<Ref<Node>, 4> dims;  // below, above, left and right of the hole
    Frame ring, pull;

    Ref<Node> target;
    Vec2 worldTarget;
    float worldRadius = 0;
    bool useWorld = false, blocking = false, overCover = false;
    std::function<void()> onSkip;
    int pulsesLeft = 0;
    float pullClock = 0;

    struct Sides { float left, bottom, right, top; };
    Sides room{};  // up to the nearest letters of others
    bool breathesOut = false, looked = false;
};

} // namespace Marrowvane
