#pragma once

#include "bonus/CrepeCanvas.h"

namespace Engine {
class RawImage;
}

namespace Marrowvane {

// A small picture that is painted in every frame and shown on a canvas, a texel as large as those of the HUD.
class SlamSprite : public CrepeCanvas {
public:
    SlamSprite(const char* name, Node& parent);
    ~SlamSprite();
    SlamSprite(const SlamSprite&) = delete;

    Node& GetNode() const;
    // On a canvas of screen pixels; places are those of the slam's layout.
    void ShowAt(Vec2 corner) { ShowScaled({0, 1}, corner, 0, true); }       // its upper left
    void ShowFrom(Vec2 corner) { ShowScaled({0, 1}, corner, 0, false); }    // the same, counted from its parent
    void ShowAround(Vec2 middle, float degrees) { ShowScaled({0.5f, 0.5f}, middle, degrees, true); }
    void Show(float alpha = 1);  // where it is, uploaded
    void SetAlpha(float alpha);
    void Hide();
    bool Visible() const;

private:
    void ShowScaled(Vec2 pivot, Vec2 at, float degrees, bool onScreen);
    Ref<RawImage> view;
};

} // namespace Marrowvane
