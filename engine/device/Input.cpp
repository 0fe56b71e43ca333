/*
 * Collects what the Feed functions report about mouse, keys and fingers, and turns it once a frame
 * into the state that the query functions read. Feed appends reports to `waiting`;
 * Steps::TakeNotices moves them to `taken` and tells of focus, pause and low memory;
 * Steps::TakeInput then applies them in order to `now`. The notices have to come first, since
 * TakeInput reads `taken` and not `waiting`. In the phone form the first finger also drives the
 * mouse and its left button, and a mouse that is fed in becomes a finger through `hand`.
 */
#include "engine/device/Input.h"

#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Steps.h"

#include <algorithm>
#include <bitset>
#include <string_view>

namespace Engine {
namespace {

constexpr int Buttons = 3;
constexpr std::size_t Keys = std::size_t(Key::Count);

// What happened since the last frame, in its order.
struct Report {
    enum Kind : std::uint8_t { Move, Leave, Button, Wheel, Press, TouchBegin, TouchMove, TouchEnd, Focus, Pause, LowMemory } kind;
    int id = 0;          // the button, key or finger
    bool on = false;     // down, focused, paused
    bool extra = false;  // repeated; cancelled
    float amount = 0;
    Vec2 position{};
    // Negative means that no time was given: Sample then uses the clock read at the start of
    // TakeInput.
    double time = Input::Feed::Now;
};
std::vector<Report> waiting, taken;
std::string waitingText;
bool textWanted = false;

// The mouse as a finger, while its button is down in the phone form.
struct { Vec2 arrow; int finger = 0, mirrored = 0; bool shift = false; } hand;
// Ids start at 1 because 0 stands for no finger in `hand` and in `now.first`.
int nextTouch = 1;

constexpr Vec2 Nowhere{-1e5f, -1e5f};

// What this frame shows.
struct {
    Vec2 mouse;
    bool away = false;  // it left, and hasn't moved since
    // `held` lasts from frame to frame, the others are of one frame. A press and a release within
    // one frame leave `held` false but set both `down` and `up`.
    std::bitset<Buttons> held, down, up, cancelled;
    std::vector<Input::ButtonChange> changes;
    float wheel = 0;
    std::bitset<Keys> keys, keysDown, keysRepeated;
    std::string typed;
    std::vector<Touch> touches;  // the reported ones first; the rest keep their memory
    std::size_t count = 0;
    int first = 0;  // the finger that is the mouse
    double clock = 0;
} now;

// A report that changes nothing is dropped. A change is stored with the mouse's place at this
// moment, so moves and buttons have to be applied in the order they came.
void SetButton(int button, bool down, bool cancelled = false) {
    if (button < 0 || button >= Buttons || now.held[std::size_t(button)] == down) return;
    auto b = std::size_t(button);
    now.held[b] = down;
    (down ? now.down : now.up)[b] = true;
    if (cancelled) now.cancelled[b] = true;
    now.changes.push_back({button, down, cancelled, now.mouse});
}

// The pointer holds until Begin adds a finger, which may move the array. Fingers that ended in
// this frame are still found, so callers ask Over as well.
Touch* FindTouch(int id) {
    for (std::size_t i = 0; i < now.count; ++i)
        if (now.touches[i].id == id) return &now.touches[i];
    return nullptr;
}
bool Over(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled; }

// Two reports at 5.0 are stored as 5.0 and 5.000001.
void Sample(Touch& touch, Vec2 position, double time) {
    // Times of one finger always rise, so that no report is taken for an old one.
    touch.time = std::max(time < 0 ? now.clock : time, touch.time + 1e-6);
    touch.position = position;
    touch.samples.push_back({position, touch.time});
}

void Begin(const Report& report) {
    // Asked before the new finger is added. When the first of two fingers lifts, the second
    // doesn't take over the mouse; but a finger that already ended in this frame doesn't count, so
    // two quick taps make two clicks.
    bool alone = std::none_of(now.touches.begin(), now.touches.begin() + std::ptrdiff_t(now.count), [](const Touch& t) { return !Over(t); });
    if (now.count == now.touches.size()) now.touches.emplace_back();
    Touch& touch = now.touches[now.count++];
    touch.id = report.id;
    touch.phase = TouchPhase::Began;
    // The slot may still carry the time of an earlier finger, which Sample would otherwise count
    // on from.
    touch.time = -1;
    touch.samples.clear();
    touch.start = report.position;
    Sample(touch, report.position, report.time);
    touch.startTime = touch.time;
    if (alone && Device::IsPhone()) {
        now.first = touch.id;
        now.mouse = report.position;
        SetButton(0, true);
    }
}

void End(Touch& touch, bool cancelled) {
    touch.phase = cancelled ? TouchPhase::Cancelled : TouchPhase::Ended;
    if (touch.id != now.first) return;
    now.first = 0;
    SetButton(0, false, cancelled);
}

// The window lost the player: whatever was pressed is let go, and none of it counts as a tap or a click.
void LetGo() {
    // Fingers go first: if one is the mouse, End lets go of button 0, and the loop below then
    // finds it up and adds no second change.
    for (std::size_t i = 0; i < now.count; ++i)
        if (!Over(now.touches[i])) End(now.touches[i], true);
    for (int button = 0; button < Buttons; ++button) SetButton(button, false, true);
    now.keys.reset();
}

void Take(const Report& report) {
    switch (report.kind) {
    case Report::Move:
        now.mouse = report.position;
        now.away = false;
        break;
    case Report::Leave: now.away = true; break;
    case Report::Button: SetButton(report.id, report.on); break;
    case Report::Wheel: now.wheel += report.amount; break;
    case Report::Press:
        // Pressing a key that is already held counts as a repeat even when it isn't marked as one.
        // This has to look at `keys` before the next line changes it.
        if (report.on) (report.extra || now.keys[std::size_t(report.id)] ? now.keysRepeated : now.keysDown)[std::size_t(report.id)] = true;
        now.keys[std::size_t(report.id)] = report.on;
        break;
    case Report::TouchBegin: Begin(report); break;
    case Report::TouchMove:
        if (Touch* touch = FindTouch(report.id); touch && !Over(*touch)) {
            Sample(*touch, report.position, report.time);
            // Began outlasts moves in the same frame, so a new finger is seen as new.
            if (touch->phase == TouchPhase::Stationary) touch->phase = TouchPhase::Moved;
            if (touch->id == now.first) now.mouse = report.position;
        }
        break;
    case Report::TouchEnd:
        if (Touch* touch = FindTouch(report.id); touch && !Over(*touch)) {
            // The lift has a time but no place of its own, so it is sampled where the finger was
            // last.
            Sample(*touch, touch->position, report.time);
            End(*touch, report.extra);
        }
        break;
    case Report::Focus: if (!report.on) LetGo(); break;
    case Report::Pause: if (report.on) LetGo(); break;
    case Report::LowMemory: break;
    }
}

} // namespace

void Steps::TakeNotices(void (*tell)(Notice notice, bool on)) {
    // A handler may feed more; that waits for the next frame.
    taken.clear();
    std::swap(waiting, taken);
    for (const Report& report : taken) {
        if (report.kind == Report::Focus) tell(Notice::Focus, report.on);
        if (report.kind == Report::Pause) tell(Notice::Pause, report.on);
        if (report.kind == Report::LowMemory) tell(Notice::LowMemory, true);
    }
}

void Steps::TakeInput() {
    now.clock = Time::Real();
    now.down.reset();
    now.up.reset();
    now.cancelled.reset();
    now.changes.clear();
    now.wheel = 0;
    now.keysDown.reset();
    now.keysRepeated.reset();
    now.typed.clear();
    std::swap(now.typed, waitingText);

    // What ended was reported once and goes; its memory serves the next finger.
    auto begin = now.touches.begin();
    // Living fingers move to the front in their old order, and the count cuts off the rest: if the
    // second of three ended, the first and third stay and `count` is 2.
    now.count = std::size_t(std::stable_partition(begin, begin + std::ptrdiff_t(now.count), [](const Touch& t) { return !Over(t); }) - begin);
    for (std::size_t i = 0; i < now.count; ++i) {
        now.touches[i].phase = TouchPhase::Stationary;
        now.touches[i].samples.clear();
    }
    for (const Report& report : taken) Take(report);
    taken.clear();
    if (now.away && now.up.none()) now.mouse = Nowhere;  // what was let go outside falls where the hand was
    // Samples were appended oldest first and are promised newest first. A finger without a report
    // in this frame has none.
    for (std::size_t i = 0; i < now.count; ++i) std::reverse(now.touches[i].samples.begin(), now.touches[i].samples.end());
}

namespace Input {

Vec2 MousePosition() { return now.mouse; }
bool MouseGone() { return now.mouse == Nowhere; }
static bool Of(const std::bitset<Buttons>& set, int button) { return button >= 0 && button < Buttons && set[std::size_t(button)]; }
bool MouseHeld(int button) { return Of(now.held, button); }
bool MouseDown(int button) { return Of(now.down, button); }
bool MouseUp(int button) { return Of(now.up, button); }
bool MouseCancelled(int button) { return Of(now.cancelled, button); }
std::span<const ButtonChange> ButtonChanges() { return now.changes; }
// With both a press and a release in the frame, MouseDown is true and the first press wins.
// Without a press it is the first release.
Vec2 ClickPosition() {
    for (const ButtonChange& change : now.changes)
        if (change.button == 0 && change.down == MouseDown()) return change.position;
    return now.mouse;
}
float Wheel() { return now.wheel; }
bool Held(Key key) { return now.keys[std::size_t(key)]; }
bool Down(Key key) { return now.keysDown[std::size_t(key)]; }
bool DownOrRepeated(Key key) { return Down(key) || now.keysRepeated[std::size_t(key)]; }
bool AnyKeyDown() { return now.keysDown.any(); }
bool AnyHeld() { return now.keys.any() || now.held.any(); }
// The wish is forgotten once Feed::TextWanted has told of it, so a text field has to keep calling
// this.
const std::string& TypedText() {
    textWanted = true;
    return now.typed;
}
std::span<const Touch> Touches() { return {now.touches.data(), now.count}; }

void Reset() {
    waiting.clear();
    taken.clear();
    waitingText.clear();
    hand = {};
    now = {};
}

namespace Feed {

bool TextWanted() { return std::exchange(textWanted, false); }

namespace {

// On a screen of 1080 by 2400, (100, 200) goes to (979, 2199). Pixels count from 0, hence the 1.
Vec2 Mirrored(Vec2 position) { return Screen::Size() - Vec2{1, 1} - position; }

// The second finger comes and goes with the shift key, as long as the first one is down.
void MirrorHand(double time) {
    // To be called after the finger or the shift key changed. The second finger is fed after the
    // first, so Begin doesn't find it alone and the mouse stays with the first.
    bool wanted = hand.finger && hand.shift;
    if (wanted && !hand.mirrored) hand.mirrored = TouchBegin(Mirrored(hand.arrow), time);
    else if (!wanted && hand.mirrored) { TouchEnd(hand.mirrored, false, time); hand.mirrored = 0; }
}

} // namespace

void MoveMouse(Vec2 position, double time) {
    if (!Device::IsPhone()) {
        waiting.push_back({.kind = Report::Move, .position = position, .time = time});
        return;
    }
    hand.arrow = position;
    if (hand.finger) TouchMove(hand.finger, position, time);
    if (hand.mirrored) TouchMove(hand.mirrored, Mirrored(position), time);
}

void MouseLeaves() {
    if (!Device::IsPhone()) waiting.push_back({.kind = Report::Leave});
}

void Button(int button, bool down, double time) {
    if (!Device::IsPhone()) {
        waiting.push_back({.kind = Report::Button, .id = button, .on = down});
        return;
    }
    // Drops the other buttons, a second press, and a release without a finger, such as one that
    // comes after Focus or Pause forgot it.
    if (button != 0 || down == (hand.finger != 0)) return;
    if (down) hand.finger = TouchBegin(hand.arrow, time);
    else { TouchEnd(hand.finger, false, time); hand.finger = 0; }
    MirrorHand(time);
}

void Wheel(float notches) { waiting.push_back({.kind = Report::Wheel, .amount = notches}); }

void Press(Key key, bool down, bool repeated) {
    // Take uses the key as an index without a check, so the range is kept here.
    if (key <= Key::None || key >= Key::Count) return;
    waiting.push_back({.kind = Report::Press, .id = int(key), .on = down, .extra = repeated});
    if (key != Key::LeftShift && key != Key::RightShift) return;
    hand.shift = down;
    if (Device::IsPhone()) MirrorHand(Now);
}

void Type(std::string_view text) { waitingText += text; }

int TouchBegin(Vec2 position, double time) {
    // The id is given out before the report is applied, so a caller can feed the moves and the end
    // in the same frame.
    waiting.push_back({.kind = Report::TouchBegin, .id = nextTouch, .position = position, .time = time});
    return nextTouch++;
}
void TouchMove(int id, Vec2 position, double time) { waiting.push_back({.kind = Report::TouchMove, .id = id, .position = position, .time = time}); }
void TouchEnd(int id, bool cancelled, double time) { waiting.push_back({.kind = Report::TouchEnd, .id = id, .extra = cancelled, .time = time}); }

void Focus(bool focused) {
    if (!focused) {
        // No TouchEnd is fed here: the report below makes LetGo cancel the fingers, while a
        // TouchEnd before it would count as a tap.
        hand.finger = hand.mirrored = 0;
        hand.shift = false;
    }
    waiting.push_back({.kind = Report::Focus, .on = focused});
}
void Pause(bool paused) {
    if (paused) hand.finger = hand.mirrored = 0;
    waiting.push_back({.kind = Report::Pause, .on = paused});
}
void LowMemory() { waiting.push_back({.kind = Report::LowMemory}); }

} // namespace Feed
} // namespace Input

Key KeyByName(std::string_view name) {
    static constexpr std::string_view names[] = {
        "None", "Escape", "Return", "KeypadEnter", "Space", "Left", "Right", "Up", "Down", "Tab", "Backspace", "Delete", "Home", "End",
        "0", "1", "2", "3", "4", "5", "6", "7", "8", "9",
        "Keypad0", "Keypad1", "Keypad2", "Keypad3", "Keypad4", "Keypad5", "Keypad6", "Keypad7", "Keypad8", "Keypad9",
        "A", "B", "C", "D", "E", "F", "G", "H", "I", "J", "K", "L", "M", "N", "O", "P", "Q", "R", "S", "T", "U", "V", "W", "X", "Y", "Z",
        "LeftControl", "RightControl", "LeftShift", "RightShift", "LeftAlt", "RightAlt",
        "F1", "F2", "F3", "F4", "F5", "F6", "F7", "F8", "F9", "F10", "F11", "F12"};
    // The index is the key, so the names have to follow the enum's order; this check sees a wrong
    // count but not two names swapped.
    static_assert(std::size(names) == Keys);
    for (std::size_t i = 1; i < Keys; ++i)
        if (names[i].size() == name.size() && Text::StartsWithIgnoringCase(names[i], name)) return Key(i);
    return Key::None;
}

} // namespace Engine
