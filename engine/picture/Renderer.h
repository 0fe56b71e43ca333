#pragma once
// Components that draw something of the world. One signed order rules sprites, meshes, lines and particles;
// equal orders are drawn by depth (farther first), then by creation. All of them stand in Renderers.cpp.

#include "engine/core/Node.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Sprite.h"

#include <algorithm>
#include <cstdint>

namespace Engine {

namespace Gpu { class WorldList; }

class Renderer : public Component {
public:
    void SetOrder(int order) { this->order = std::int16_t(std::clamp(order, INT16_MIN, INT16_MAX)); }
    int Order() const { return order; }
    bool lastLayer = false;  // above all orders, and may read the picture below it ("_SceneCopy")
    bool forceOff = false;   // a second switch beside enabled

    Material* GetMaterial(int part = 0) const;
    void SetMaterial(Material* material, int part = 0);  // none: the default one
    // Values of this renderer over a shared material: read, change, done.
    ShaderValues& Values() { return values; }
    bool HasValues() const { return values.Version() != 0; }

    virtual Rect WorldBounds() const = 0;

    void Enabled() override;
    void Disabled() override;

protected:
    Renderer();
    // Adds what it shows to what a camera draws.
    virtual void AddTo(Gpu::WorldList& list) = 0;
    std::vector<Ref<Material>> materials;
    ShaderValues values;
    std::int16_t order = 0;

private:
    friend class Gpu::WorldList;
    std::uint32_t number;                  // in the order of creation
    int place = -1;                        // among all that is drawn
    std::uint32_t groupPass = 0, group = 0;  // the order group above it, as found for one camera
};

class SpriteRenderer final : public Renderer {
public:
    Color color;  // reaches the shader as four floats, unrounded; may carry data instead of a colour
    bool flipX = false, flipY = false;
    void SetSprite(Sprite* value) { sprite = value; }
    Sprite* GetSprite() const { return sprite; }
    enum class DrawMode { Simple, Sliced, Tiled } drawMode = DrawMode::Simple;
    Vec2 size;  // for sliced and tiled ones
    int copies = 1;  // of a simple one: all around its pivot, so that a ring is made of a short piece
    Rect WorldBounds() const override;
    void Fields(auto& f) {
        f("color", color); f("flipX", flipX); f("flipY", flipY); f("sprite", sprite); f("order", order); f("copies", copies);
        f("materials", materials); f("drawMode", drawMode); f("size", size);
    }
private:
    void AddTo(Gpu::WorldList& list) override;
    void AddAround(Gpu::WorldList& list);
    std::uint32_t LookOf(Gpu::WorldList& list, std::uint32_t texture, std::uint32_t plainLook) const;
    Rect LocalBounds() const;
    Ref<Sprite> sprite;
};

class MeshRenderer final : public Renderer {
public:
    Ref<Mesh> mesh;
    Rect WorldBounds() const override;
    void Fields(auto& f) { f("mesh", mesh); f("order", order); f("materials", materials); f("lastLayer", lastLayer); }
private:
    void AddTo(Gpu::WorldList& list) override;
};

// A line through world points, its width and colour running from start to end.
class LineRenderer final : public Renderer {
public:
    std::vector<Vec3> points;
    float startWidth = 0.1f, endWidth = 0.1f;
    Color startColor, endColor;
    int capVertices = 0, cornerVertices = 0;
    bool worldSpace = true;
    Rect WorldBounds() const override;
    void Fields(auto& f) {
        f("points", points); f("startWidth", startWidth); f("endWidth", endWidth); f("startColor", startColor);
        f("endColor", endColor); f("capVertices", capVertices); f("cornerVertices", cornerVertices);
        f("worldSpace", worldSpace); f("order", order); f("materials", materials);
    }
private:
    void AddTo(Gpu::WorldList& list) override;
};

// Lets a whole subtree sort as one by this order.
class OrderGroup final : public Component {
public:
    int order = 0;
    void Enabled() override;
    void Disabled() override;
    void Fields(auto& f) { f("order", order); }
private:
    friend class Gpu::WorldList;
    std::uint32_t pass = 0;  // the last one that has marked what lies below it
};

} // namespace Engine
