#pragma once
#include "engine/core/Node.h"

namespace Engine {

// The rectangle of a node on a canvas: what was set, and what follows from it.
struct Node::RectData {
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vec2 anchored, sizeDelta;  // a new one is empty: what a layout will size counts as not laid out yet

    bool valid = false;   // the next two are up to date
    Vec2 size;
    Vec2 origin;          // the anchors' pivot point in the parent's space

    Vec2 toldSize{-1, -1};  // the size that its components know
    bool toTell = false;
};

} // namespace Engine
