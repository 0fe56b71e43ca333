#pragma once

#include "ascension/tree/TreeTouchInput.h"
#include "transcend/void/VoidKey.h"

#include <array>
#include <span>

namespace Marrowvane {

class TranscendVoid;

// Fingers in the void, on phones. A first tap explains a thing, a second one buys it or opens its door; stars are spent by
// holding what was explained before. One finger moves the tree or the shop, two zoom, and so does a double tap. Each finger counts
// for what it went down on, whatever the others do. Without touch the pointer is a finger.
class VoidFingers {
public:
    explicit VoidFingers(TranscendVoid& owner) : v(owner) {}
    void Tick();
    void Forget();  // whatever they were doing
    bool Dragging() const { return drag.id != TreeTouchInput::NoFinger; }

private:
    enum class Layer { World, Panel, Drawer, Rail, Popup, Beyond };
    struct Finger {
        int id;
        Vec2 pos;
        bool fresh, ended, canceled;
    };
    // What a finger does, from its press on.
    struct Gesture {
        int id = TreeTouchInput::NoFinger;
        VoidKey key;
        Layer layer = Layer::Beyond;
        double since = 0;
        Vec2 start;
        bool tree = false, shop = false;  // it can drag one of them
        bool told = false;   // what the key means stood there already
        bool spent = false;  // it has held or dragged: its lift is no tap
        bool dragged = false;
    };

    void Read();
    std::span<const Finger> Now() const { return {now.data(), std::size_t(count)}; }
    const Finger* Find(int id) const;
    Gesture* GestureOf(int id);
    Gesture* Begin(const Finger& finger);
    bool Slipped(const Gesture& by, Vec2 to) const;
    Vec2 NewestTexel() const;
    void TickModal();
    void Press(const Finger& finger);
    void TickPinch();
    void TickDrag();
    void TickHold();
    void Release(const Finger& finger);
    void TickWheel();

    VoidKey KeyAt(Vec2 at, Layer& on) const;
    VoidKey WorldKeyAt(Vec2 at) const;
    void Tap(const Gesture& by, Vec2 screenAt);
    void TapOpens(const Gesture& by);
    void TapPopup(const Gesture& by);
    void TapEmpty(const Gesture& by, Vec2 screenAt);
    bool MayClose(const Gesture& by) const;
    void Act(const Gesture& by);
    void Buy(VoidKey item);
    void ShowSheet(bool on);
    void ShowDrawer(bool on);

    TranscendVoid& v;
    TreeTouchInput input;
    std::array<Finger, TreeTouchInput::MaxFingers> now{};
    int count = 0;
    bool pointerWasDown = false;
    std::array<Gesture, TreeTouchInput::MaxFingers> gestures{};
    bool leaves = false;

    // The finger that moves the tree or the shop: the one that began to last.
    struct Drag {
        int id = TreeTouchInput::NoFinger;
        bool shop = false;
        Vec2 start;
        int panX = 0, panY = 0, scroll = 0;
    } drag;

    float pinched = 1;
    bool pinchDone = false;
    double lastTap = Time::LongAgo, openedAt = Time::LongAgo;  // the latter of drawer and sheet
    Vec2 tabTap;  // that opened the sheet
    VoidKey shut;  // the chip that closed the drawer last
    double shutAt = Time::LongAgo;
    Vec2 lastTapAt;
};

} // namespace Marrowvane
