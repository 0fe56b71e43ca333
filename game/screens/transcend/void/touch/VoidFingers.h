#pragma once

#include "ascension/tree/TreeTouchInput.h"
#include "transcend/void/VoidKey.h"

#include <array>

namespace Marrowvane {

class TranscendVoid;

// Fingers in the void, on phones. A first tap explains a thing, a second one buys it or opens its door; stars are spent by
// holding. One finger moves the tree or the shop, two zoom, and so does a double tap. Without touch the pointer is a finger.
class VoidFingers {
public:
    explicit VoidFingers(TranscendVoid& owner) : v(owner) {}
    void Tick();
    void Forget();  // whatever they were doing
    bool Dragging() const { return drag; }

private:
    enum class Layer { World, Panel, Drawer, Rail, Beyond };
    using Finger = TreeTouchInput::FingerNow;

    void Read();
    std::span<const Finger> Now() const { return {now.data(), std::size_t(count)}; }
    const Finger* Own() const;  // the one whose gesture this is
    Vec2 OwnTexel() const;
    void TickModal();
    void Press(const Finger& finger);
    void TickPinch();
    void TickDrag();
    void TickHold();
    void Release(const Finger& finger);
    void TickWheel();

    VoidKey KeyAt(Vec2 at, Layer& on) const;
    VoidKey WorldKeyAt(Vec2 at) const;
    void Tap(Vec2 screenAt, float heldSeconds);
    void TapOpens(VoidKey key);
    void TapEmpty(Vec2 screenAt, float heldSeconds);
    void Act(VoidKey pressed);
    void Buy(VoidKey item);
    void ShowSheet(bool on);
    void ShowDrawer(bool on);

    TranscendVoid& v;
    TreeTouchInput input;
    std::array<Finger, TreeTouchInput::MaxFingers> now{};
    int count = 0;
    bool pointerWasDown = false;

    // The gesture: one finger's, from the press on.
    int own = TreeTouchInput::NoFinger;
    VoidKey key;
    Layer layer = Layer::Beyond;
    Vec2 start;
    int panX = 0, panY = 0, scroll = 0;
    bool drag = false, spent = false, held = false, leaves = false;

    float pinched = 1;
    bool pinchDone = false;
    double lastTap = Time::LongAgo;
    Vec2 lastTapAt;
};

} // namespace Marrowvane
