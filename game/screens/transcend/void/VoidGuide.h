#pragma once

#include "engine/canvas/TextGraphic.h"
#include "transcend/void/VoidConfirm.h"

#include <string>

namespace Marrowvane {

// Shows a new player the first star that can be bought: all else steps back behind a veil, and an arrow leads from a few words
// to the star.
class VoidGuide {
public:
    explicit VoidGuide(Node* parent) : parent(parent) {}
    // `right`: where the words end beside the star.
    struct Words { std::string what, price; };
    void Open(const Words& words, const TexelRect& star, int right, const VoidRoom& room);
    void LayOut(const TexelRect& star, int right, const VoidRoom& room);
    void Close();
    bool IsOpen() const { return open; }
    double Since() const { return openedAt; }

    void Pull() { Pull(1); }  // once more, for a press beside it
    void Tick(Vec2 pointer);
    const TexelRect& Hole() const { return hole; }
    const TexelRect& Skip() const { return skipHit; }

private:
    void Build(bool touch);
    void Pull(int times);
    bool DrawPull();
    void DrawArrow();

    Ref<Node> parent, root;
    Owned<Texture> veilTexels;
    std::array<Ref<RawImage>, 4> veils;  // above, below, left and right of the hole
    VoidEdges pull, ring, skipRim;
    VoidFrame frame;
    Ref<Image> skipFill, shaft;
    std::array<Ref<Image>, 3> head;
    Ref<Label> what, price, skip;
    TexelRect hole, panel, skipHit;
    bool open = false;
    double openedAt = 0, pulledAt = 0;
    int pulls = 0;
};

} // namespace Marrowvane
