#pragma once
// Mouse and fingers on the canvases.
//
// Enter and exit reach the node hit and all its ancestors. Down, click, scroll and the drag each go to the nearest node at
// or above the hit that handles them; all its components hear it. The press belongs to the node that took the down, or
// else to the one that would take the click: it alone gets the up, and a click only where it also takes that. So an empty
// PointerDown swallows a press. The node that handles Drag owns the whole drag.

#include "engine/core/Node.h"

#include <vector>

namespace Engine {

struct PointerEvent {
    int pointer = 0;   // 0 the mouse, else the finger's id
    int touch = 0;     // the finger's id from 1, 0 for the mouse
    int button = 0;    // 0 left, 1 right, 2 middle; a finger is the left one
    Vec2 position, moved, pressPosition;  // screen pixels from the bottom left
    float wheel = 0;   // 1 or −1: one event a notch
    Ref<Node> hit;     // the node under the pointer
    Ref<Node> pressed; // the node that took the press
    Ref<Node> dragged;
    double pressTime = 0;     // real time
    bool clicks = false;      // a lift whose click follows
    bool wasDragged = false;  // a click after a drag
    // A possible drag can be refused: then nobody gets it, and the pressed node still gets its click.
    bool refuseDrag = false;
    bool dragAtOnce = false;  // set there, the drag begins with the first pixel
    Vec2 dragAlong{1, 1};     // set there to 0, a way along that axis begins no drag
};

namespace Pointers {

void SetDragThreshold(float pixels);
float DragThreshold();
void SetSweep(bool (*swept)(float pixels));  // a finger that went so far presses nothing
bool OverCanvas(int pointer = -1);  // −1: any
bool PressedCanvas(int pointer = -1);  // its last press hit one, whatever has become of that since
// Everything hit at a point, the front first, into a list that is kept.
struct Hit { Ref<Node> node; };
void HitsAt(Vec2 screen, std::vector<Hit>& hits);
Node* LastHit(int pointer = 0);  // of the mouse, or of the finger that touched last
Node* Selected();  // the control pressed last
void Select(Node* node);
// When the press began whose click, lift or cancelling is being told; at any other time now, as for a key.
double PressTime();
// Ends a press or drag of a pointer without a click.
void Cancel(int pointer);

// The engine's own side.
void Install();
void ForgetInactive();  // presses and hovers of what was switched off end without a notice

} // namespace Pointers
} // namespace Engine
