#pragma once
// Everything that stands on the canvases, as flat lists in drawing order. Drawing and hit test read these lists; nobody
// walks the tree while nothing joins or leaves it.

#include "engine/canvas/Graphic.h"

#include <functional>
#include <vector>

namespace Engine {

class ChangedParts;

struct Stage {
    static void Install();

    // Something around this node joined, left or changed its order.
    static void Changed(Node& node);
    static void CanvasesChanged(Node& node);  // a canvas came or went there

    static void Prepare();  // layout, places, meshes: all that a picture needs
    static void Refresh();  // places, alphas and clips as they are now
    static void Draw();

    // Graphics at a point, the front one first, until the call answers false.
    static void HitsAt(Vec2 screen, const std::function<bool(Node& node)>& hit);
    // Graphics that can be seen at least in part, the lowest first: the part of the screen that shows them, and what they would
    // cover without clips and edges.
    struct Sight { Graphic& graphic; Rect seen, whole; float alpha; };
    static void ForVisible(const std::function<void(const Sight& sight)>& call);
    // Counts up when a group anywhere switches what is below it on or off.
    static int GroupSwitches();

    static bool Earlier(const Node& a, const Node& b);  // in the tree, or among the roots of the scenes

    // The lists; see StageTree.h.
    struct Tree;
    struct Layer;
    struct Element;
    struct Piece;

private:
    struct All;
    static All& Everything();
    static void FindRoots();
    // What lies below something opaque isn't drawn (StageCover.cpp).
    static void CoverWorld(Rect& seen);
    static void Repaint(ChangedParts& changed);
};

} // namespace Engine
