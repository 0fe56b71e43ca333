#pragma once

#include "engine/picture/Material.h"
#include "ascension/ceremony/AscendWhirl.h"

#include <memory>
#include <vector>

namespace Marrowvane {

class AscendCapture;

// The frozen screen as cloth that is sucked into the jam pot: the field, and before it, each at its own pace, every piece of
// cutlery and of the interface.
class AscendFabric {
public:
    // None where the screen wasn't taken apart, or where the cloth's shader is missing or nothing can be drawn into.
    static std::unique_ptr<AscendFabric> Create(const AscendCapture& capture);

    // What is seen at one moment. The same moment gives the same picture.
    struct Moment {
        float seconds = 0;    // since the suck began; may be negative
        Vec2 potCorner;       // the pot's picture on the screen
        float potTexel = 1;   // screen pixels a texel
        Vec2 sink;            // the middle of the jam
        float swirl = 0;
        Color jam;
        Color ground = Color::Black();  // where there is no cloth
        float bright = 1;               // of the cloth
        // What lies over all of it, but for a place where somebody else draws it.
        struct Light {
            Vec2 middle;
            float radius = 1;
            Color glow = Color::Clear(), dark = Color::Clear();
            PixelBox except;
        } light;
    };
    void Render(const Moment& moment);
    static constexpr float FirstMoves = 0.19f;  // seconds of the suck: until then nothing has left its place
    // Readies a program and a picture for it, each time others; call it in quiet frames before.
    void WarmUp();
    Texture* Under() const { return under; }  // everything, to be shown below the pot
    Rect UnderWindow() const;                 // the part of it that is the screen
    static constexpr int Coarse = 2;  // pixels of the screen to one of that, each way, as soon as the cloth moves
    Texture* Over() const { return over; }    // what just goes over the pot's rim into the jam
    const PixelBox& OverPlace() const { return overPlace; }  // where that is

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
    void FindRim();
    void AddOverRim(const Item& item, const Whirl& whirl);
    void Pull(const Moment& moment);
    void FindOverPlace(const Moment& moment);
    void SetLook(const Moment& moment);
    void DrawAll(Texture& target, bool overPot, const PixelBox& seen, float nearest);
    std::size_t AddAlike(std::size_t first, bool overPot);

    const AscendCapture& capture;
    std::vector<Item> items;
    struct Pulled {
        Whirl whirl;
        float shadow;  // its strength
    };
    std::vector<Pulled> pulled;  // the items at this moment
    std::vector<Vec2> rim;  // the pot's texels above which cloth is seen that goes into it
    std::vector<Vec2> rimPlaces;  // on the screen
    Vec2 potCorner;
    float potTexel = 1;
    PixelBox overPlace;
    int pixelSize = 1;  // of the picture under the pot
    std::size_t warm = 0;  // items
    float scale;  // see AscendScale
    Owned<Material> look;
    WhirlNet net;
    Owned<Texture> under, over;
};

} // namespace Marrowvane
