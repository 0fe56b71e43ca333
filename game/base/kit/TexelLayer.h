#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/picture/Renderer.h"
#include "Engine.h"
#include "kit/TexelGrid.h"

namespace Marrowvane {

// A pixel canvas that effects redraw in every frame, on the field's texel grid or over the whole screen.
// Call Begin, then draw; the layer uploads once, after everyone has drawn, and hides when nobody did.
// Texels count from the top left corner, y downwards.
class TexelLayer final : public Component {
public:
    static constexpr int ExecutionOrder = 1000;
    enum class Kind { World, Overlay };
    static constexpr float OverlayTexelsTall = 360, Margin = 16;

    static TexelLayer* Create(Node* parent, std::string name, Kind kind, int sortingOrder);

    // Sizes and clears the layer on the first call of a frame. False when there is nothing to draw on.
    bool Begin();
    void Put(int tx, int ty, Color32 c, float alpha = 1);
    void FillRect(int tx, int ty, int tw, int th, Color32 c, float alpha = 1);

    Vec2 WorldToTexel(Vec2 world) const { return {(world.x - origin.x) * k, (origin.y - world.y) * k}; }
    Vec2 TexelToWorld(float tx, float ty) const { return {origin.x + tx / k, origin.y - ty / k}; }
    Vec2 ScreenToTexel(Vec2 screen) const;
    Vec2 WorldToOverlayTexel(Vec2 world) const;
    // Sizes that were authored in screen pixels, at 3 pixels a texel.
    static constexpr float Px(float lookdevPx) { return lookdevPx / 3; }

    int Width() const { return px.W; }
    int Height() const { return px.H; }
    float TexelsPerUnit() const { return k; }
    float OverlayPx() const { return overlayPx; }
    const TexelGrid& Picture() const { return px; }
    bool Shown() const { return uploaded; }

    void LateUpdate() override;

private:
    void Rebuild(int width, int height);
    void CorrectAlphas();
    void Show(bool shown);

    Kind kind = Kind::World;
    Ref<SpriteRenderer> worldView;
    Ref<RawImage> overlayView;
    Owned<Texture> tex;
    Owned<Sprite> sprite;
    TexelGrid px;
    float k = 36, overlayPx = 3;
    Vec2 origin;
    bool drawn = false, uploaded = false;
};

} // namespace Marrowvane
