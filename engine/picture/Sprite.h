#pragma once
#include "engine/core/Geometry.h"
#include "engine/core/Object.h"
#include "engine/picture/Texture.h"

#include <array>

namespace Engine {

namespace Gpu { class WorldList; }

// A rectangle of a texture with a pivot and a size in units. Sprites compare by identity.
class Sprite final : public Object {
public:
    static constexpr std::string_view AssetType = "sprite";

    // The rectangle is in pixels from the bottom left, the pivot a fraction of it, the border left, bottom, right, top.
    static Sprite* Create(Texture* texture, Rect rect, Vec2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100, Vec4 border = {});
    static Sprite* Create(Texture* texture, Vec2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100, Vec4 border = {});

    Texture* GetTexture() const { return texture; }
    const Rect& PixelRect() const { return rect; }
    Vec2 Pivot() const { return pivot; }
    Vec2 PivotPixels() const { return {pivot.x * rect.width, pivot.y * rect.height}; }
    float PixelsPerUnit() const { return pixelsPerUnit; }
    const Vec4& Border() const { return border; }
    Rect Bounds() const;    // in units, about the pivot
    Rect UvRect() const;    // in the texture, 0 to 1

private:
    Sprite() = default;
    ~Sprite() override = default;
    Ref<Texture> texture;
    Rect rect;
    Vec2 pivot;
    float pixelsPerUnit = 100;
    Vec4 border;
    // Where the driver finds it, looked up once for each camera.
    friend class Gpu::WorldList;
    struct Drawn { std::uint32_t pass = 0, texture = 0, look = 0; Rect uv, bounds; };
    mutable Drawn drawn;
};

} // namespace Engine
