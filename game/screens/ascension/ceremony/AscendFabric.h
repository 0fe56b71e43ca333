#pragma once

#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"
#include "ascension/ceremony/AscendLayers.h"

#include <memory>
#include <vector>

namespace Marrowvane {

class AscendCapture;

// A whirlpool that pulls cloth into its middle. Places are pixels from the screen's upper left corner.
struct Whirl {
    Vec2 sink;
    float rho = 0;    // what lay nearer than this is swallowed
    float kappa = 0;  // how far it turns on the way
    float well = 0, wellRadius = 1;  // the cloth sags in the middle

    // How far from the sink the point lay that is now seen so far from it.
    float SourceDistance(float distance) const { return std::sqrt(distance * distance + rho * rho) * (1 + well * std::exp(-distance / wellRadius)); }
    // Where a point is seen now.
    Vec2 Forward(Vec2 source) const;
};

// The frozen screen as cloth that is sucked into the jam pot: the field, and before it, each at its own pace, every piece of
// cutlery and of the interface.
class AscendFabric {
public:
    // None where the screen wasn't taken apart, or where the cloth's shader is missing.
    static std::unique_ptr<AscendFabric> Create(const AscendCapture& capture);

    // What is seen at one moment. The same moment gives the same picture.
    struct Moment {
        float seconds = 0;    // since the suck began; may be negative
        Vec2 potCorner;       // the pot's picture on the screen
        float potTexel = 1;   // screen pixels a texel
        Vec2 sink;            // the middle of the jam
        float swirl = 0;
        Color jam;
    };
    void Render(const Moment& moment);
    Texture* Under() const { return under; }  // everything, to be shown below the pot
    Texture* Over() const { return over; }    // what just goes over the pot's rim into the jam

    // How far the pull of a piece reaches that goes so many seconds before the field.
    static float RhoAt(float seconds, float lead, float whole);  // whole: the radius that swallows the screen

private:
    // The way of one piece into the pot.
    enum Kind { Field, Panel, Cutlery, Interface };  // the shader counts them so
    struct Item {
        Texture* picture;
        Kind kind;
        PixelBox place;
        int id;         // in the capture's map; 0: none
        float lead;     // seconds by which it goes before the field
        float swirl;    // as a multiple of the field's
    };

    AscendFabric(const AscendCapture& capture, Material* look);
    void AddItems();
    // Where the pixels of a place may be now; empty once it is swallowed.
    PixelBox BoxOf(const PixelBox& place, const Whirl& whirl) const;
    void DrawAll(Texture& target, bool overPot, const PixelBox& within);

    const AscendCapture& capture;
    std::vector<Item> items;
    struct Pull {
        Whirl whirl;
        PixelBox box;
        float shadow;  // its strength
    };
    std::vector<Pull> pulls;  // of the items, at the moment
    float scale;  // see AscendScale
    Owned<Material> look;
    Owned<Mesh> fieldNet, pieceNet;
    Owned<Texture> under, over;
};

} // namespace Marrowvane
