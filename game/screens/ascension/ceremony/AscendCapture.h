#pragma once

#include "ascension/ceremony/AscendLayers.h"
#include "ascension/ceremony/AscendPot.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace Engine {
class Camera;
class Graphic;
namespace Picture { struct Reading; }
}

namespace Marrowvane {

// The screen as it stood when the run ended, frozen and taken apart: the fruit, every piece of cutlery, the panels and every
// piece of the interface, each to be pulled into the pot by itself. It takes two frames, so that the pictures have time to come
// back from the graphics driver.
class AscendCapture {
public:
    // At the end of a frame, of which this is the picture; none where nothing is drawn: then only the pot is known.
    void Take(Texture* frame);
    // At the end of the next one.
    void Finish();

    int width = 0, height = 0;  // of the screen in pixels
    PixelBox Screen() const { return {0, 0, width, height}; }
    double startTime = 0;

    Owned<Texture> cover;           // the whole frame; once it is taken apart, without the hamster and its pot
    Owned<Texture> field, cutlery;  // the world, taken apart, in its own pixels: on phones they are coarser than the screen's
    Owned<Texture> shell, ids;      // the panels without their pieces, and whose each pixel is: see AscendLayers
    bool TakenApart() const { return bool(ids); }

    std::vector<PixelBox> pieces, uiPieces, shells;  // the first ones may reach beyond the screen
    std::vector<PixelBox> rest;                      // around what of the interface belongs to none of them
    AscendPot pot;

private:
    void DrawWorld();
    void FindShells();
    void FindSeen();
    void FindUiPieces();
    void CollectUi(const Node& node);
    void AddUiPiece(const PixelBox& box);
    void FindCompanion();
    void AddCompanion(const Graphic& picture);
    PixelBox BoxOf(const Rect& onScreen) const;

    std::unordered_map<const Node*, Rect> seen;  // only while it is taken
    Ref<Node> companionArt;
    std::vector<PixelBox> companionPixels;  // rows of them
    std::shared_ptr<const Picture::Reading> fieldRead, cutleryRead;
};

} // namespace Marrowvane
