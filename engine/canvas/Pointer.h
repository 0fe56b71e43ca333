#pragma once
// Mouse and fingers on the canvases.

#include "engine/core/Node.h"

#include <vector>

namespace Engine {

struct PointerEvent {
    int pointer = 0;   // one for each finger and the mouse
    int touch = 0;     // the finger's id from 1, 0 for the mouse
    int button = 0;    // 0 left, 1 right, 2 middle
    Vec2 position, moved, pressPosition;  // screen pixels from the bottom left
    float wheel = 0;   // notches
    Ref<Node> hit;     // the node under the pointer
    Ref<Node> pressed; // the node that took the press
    Ref<Node> dragged;
    double pressTime = 0;
    bool wasDragged = false;  // a click after a drag
    // A possible drag can be refused: then nobody gets it, and the pressed node still gets its click.
    bool refuseDrag = false;
};

namespace Pointers {

void SetDragThreshold(float pixels);
float DragThreshold();
bool OverCanvas(int pointer = -1);  // −1: any
// Everything hit at a point, the front first, into a list that is kept.
struct Hit { Ref<Node> node; };
void HitsAt(Vec2 screen, std::vector<Hit>& hits);
Node* LastHit(int pointer = 0);
Node* Selected();
void Select(Node* node);
// Ends a press or drag of a pointer without a click.
void Cancel(int pointer);

} // namespace Pointers
} // namespace Engine
