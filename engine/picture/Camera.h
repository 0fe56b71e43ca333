#pragma once
#include "engine/core/Event.h"
#include "engine/core/Node.h"
#include "engine/picture/Texture.h"

#include <span>

namespace Engine {

// An orthographic view of the world. Screen points are pixels from the bottom left.
class Camera final : public Component {
public:
    // The one marked as main, when there is one.
    static Camera* Main();
    static std::span<Camera* const> All();  // that are switched on
    bool main = false;

    float halfHeight = 5;
    Color background{0, 0, 0, 1};
    enum class Clear { Color, Nothing } clear = Clear::Color;
    std::uint32_t layers = 0xffffffff;
    int order = 0;
    Ref<Texture> target;  // none: the screen
    // For the screen: the world is drawn at 1/d of it and enlarged by points.
    static int worldDivisor;

    float Aspect() const;
    Rect PixelRect() const;  // in whole screen pixels
    Rect WorldView() const;
    Vec2 WorldToScreen(Vec2 world) const;
    Vec2 ScreenToWorld(Vec2 screen) const;

    // Draws into its target now, hooks included.
    void Render();
    // From the world to −1 … 1 across the view.
    Affine View() const;

    // Around each camera's drawing. What a hook changes shows in that very drawing.
    static Event<> OnBeginFrame;
    static Event<Camera*> OnBegin;
    static Event<Camera*> OnEnd;

    void Enabled() override;
    void Disabled() override;
    void Fields(auto& f) { f("main", main); f("halfHeight", halfHeight); f("background", background); f("layers", layers); f("order", order); }
};

} // namespace Engine
