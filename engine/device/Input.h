#pragma once
// Mouse, keys and fingers as they are in this frame. Positions are screen pixels from the bottom left.

#include "engine/core/Geometry.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

enum class Key {
    None, Escape, Return, KeypadEnter, Space, Left, Right, Up, Down, Tab, Backspace, Delete, Home, End,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    Keypad0, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    LeftControl, RightControl, LeftShift, RightShift, LeftAlt, RightAlt,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Count,
};
Key KeyByName(std::string_view name);  // "Escape", "h", "4"; none when unknown

enum class TouchPhase { None = 0, Began = 1, Moved = 2, Ended = 3, Cancelled = 4, Stationary = 5 };

struct TouchSample { Vec2 position; double time; };

// One finger. One that went down and up between two frames is reported once, as ended: it is a tap.
struct Touch {
    int id = 0;  // from 1; never used twice in a run
    TouchPhase phase = TouchPhase::None;
    Vec2 position, start;
    double startTime = 0, time = 0;  // of the last report, on one clock
    std::vector<TouchSample> samples;  // every report since the last frame, newest first: the first one is `position`
};

namespace Input {

// The one mouse. In the phone form the first finger reports here too, and between touches its place stays.
Vec2 MousePosition();
bool MouseGone();  // it left the picture with no button held, and points at nothing: its place is far from everything
bool MouseHeld(int button = 0);  // 0 left, 1 right, 2 middle
bool MouseDown(int button = 0);  // went down in this frame
bool MouseUp(int button = 0);
bool MouseCancelled(int button = 0);  // it went up because the system took it away: no click follows

// All that the mouse's buttons did in this frame, in its order and where it happened: a slow frame holds several clicks.
struct ButtonChange { int button; bool down, cancelled; Vec2 position; };
std::span<const ButtonChange> ButtonChanges();
// Where the left button was pressed in this frame, or else released; in all others where the mouse is.
Vec2 ClickPosition();
float Wheel();  // whole notches, positive away from the player

bool Held(Key key);
bool Down(Key key);
bool DownOrRepeated(Key key);  // for text fields
bool AnyKeyDown();
bool AnyHeld();  // any key or button
const std::string& TypedText();  // of this frame. The system composes texts only while somebody asks for them; else keys come straight

std::span<const Touch> Touches();  // an ended one is reported exactly once

// Tests and scripts stand in for the player. What is fed counts from the next frame's input step.
// In the phone form the mouse is a finger: its left button touches, its arrow alone is no input. While a shift key is
// held, a second finger mirrors it about the middle of the screen.
namespace Feed {
bool TextWanted();  // whether somebody asked for text since the last call
constexpr double Now = -1;
void MoveMouse(Vec2 position, double time = Now);
void MouseLeaves();  // until it moves again
void Button(int button, bool down, double time = Now);
void Wheel(float notches);
void Press(Key key, bool down, bool repeated = false);
void Type(std::string_view text);
int TouchBegin(Vec2 position, double time = Now);  // the finger's id
void TouchMove(int id, Vec2 position, double time = Now);
void TouchEnd(int id, bool cancelled = false, double time = Now);
void Focus(bool focused);
void Pause(bool paused);
void LowMemory();
} // namespace Feed

// Tests: nothing is held, nothing waits. Ids go on.
void Reset();

} // namespace Input
} // namespace Engine
