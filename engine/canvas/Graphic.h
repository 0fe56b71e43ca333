#pragma once
// What is drawn on a canvas.

#include "engine/core/Node.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Sprite.h"

namespace Engine {

// Builds a mesh in the graphic's own space.
class MeshBuilder {
public:
    void Clear() { vertices.clear(); indices.clear(); }
    int AddVertex(Vec2 position, Color32 color, Vec2 uv = {});
    void AddTriangle(int a, int b, int c);
    // 4 vertices (lower left, upper left, upper right, lower right), 6 indices.
    void AddQuad(const Rect& place, Color32 color, const Rect& uv = {0, 0, 1, 1});
    int VertexCount() const { return int(vertices.size()); }

    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
};

// Changes the mesh of the graphic on its node; several run in the order of the components.
class MeshEffect : public Component {
public:
    virtual void Modify(MeshBuilder& mesh) = 0;
    // The width that it makes the graphic need; −1: no opinion. Counts more than the graphic's own.
    virtual float PreferredWidth() { return -1; }
    void MarkDirty();
    void Enabled() override { MarkDirty(); }
    void Disabled() override { MarkDirty(); }
};

class Graphic : public Component {
public:
    Color GetColor() const { return color; }
    void SetColor(Color value);
    bool takesPointers = true;
    Vec2 strokes;  // 1 along an axis: a finger that goes far that way from here clicks too, wherever it ends, as on a knob or a crank
    Vec4 hitPadding;  // left, bottom, right, top; negative enlarges
    Material* GetMaterial() const;  // its own or the default one
    void SetMaterial(Material* value);
    bool HasOwnMaterial() const { return material.WasSet(); }
    ShaderValues* Values();  // of this graphic over a shared material

    // Apart from the colour: fades without a new mesh.
    void SetRenderAlpha(float alpha) { renderAlpha = alpha; }
    float RenderAlpha() const { return renderAlpha; }
    Color Tint() const { return tint; }  // by its button
    float InheritedAlpha() const;  // of all groups above
    Rect PixelRect() const;        // the rectangle, on a pixel-perfect canvas with its edges on whole screen pixels
    // While its whole alpha is 0 it isn't drawn; its hits never depend on that. Off for materials that show it anyway.
    bool hidesWhenTransparent = true;
    // Its mesh begins on a whole screen pixel as long as it isn't turned.
    bool onWholePixels = false;

    void MarkMesh() { meshDirty = true; }
    void MarkLayout();
    void MarkMaterial() { lookDirty = true; }

    virtual Texture* MainTexture() const { return nullptr; }
    // Fills the mesh in the space of LocalRect(). Called before drawing, once for each rebuild.
    virtual void Fill(MeshBuilder& mesh);
    // A finer test than the rectangle.
    virtual bool HitAt(Vec2 localPoint) const { (void)localPoint; return true; }
    // Is its picture opaque there? Masks ask it.
    virtual bool CoversAt(Vec2 localPoint) const { (void)localPoint; return true; }
    // What it would like to measure, without a layout element; −1: no opinion. Asked for the width first, with a width
    // of −1: as wide as it likes; then for the height at the width that it got.
    virtual Vec2 PreferredSize(float width) { (void)width; return {-1, -1}; }

    void Enabled() override;
    void Disabled() override;
    void Fields(auto& f) {
        f("color", color); f("takesPointers", takesPointers); f("hitPadding", hitPadding); f("material", material);
        f("renderAlpha", renderAlpha); f("hidesWhenTransparent", hidesWhenTransparent);
    }

protected:
    friend struct Stage;
    friend class Control;
    Color color;
    Ref<Material> material;
    std::unique_ptr<ShaderValues> values;
    float renderAlpha = 1;
    Color tint;

private:
    MeshBuilder mesh;     // as the effects left it
    Rect meshBounds;      // of its vertices
    Rect builtFor;        // the rectangle and the canvas' scale at that time
    float builtAtScale = 0;
    bool meshDirty = true, lookDirty = true;
};

class Image : public Graphic {
public:
    enum class Type { Simple, Sliced, Tiled, Filled };
    enum class FillMethod { Horizontal, Vertical, Radial360 };

    Sprite* GetSprite() const { return sprite; }
    void SetSprite(Sprite* value);  // none: a plain rectangle
    Type GetType() const { return type; }
    void SetType(Type value);
    void SetHollow(bool hollow);  // without the centre
    void SetFill(FillMethod method, int origin = 0);  // 0: left or bottom, 1: right or top; radial: 0 bottom, 1 right, 2 top, 3 left
    void SetFillAmount(float amount);
    float FillAmount() const { return fillAmount; }
    void SetKeepAspect(bool keep);
    bool KeepsAspect() const { return keepAspect; }
    void SetPixelMultiplier(float value);  // divides the size of border and tile pixels; 1 has 100 pixels a unit
    void SetNativeSize();
    float hitAlpha = 0;  // only pixels of at least this alpha take hits, where the texture is readable

    Texture* MainTexture() const override;
    void Fill(MeshBuilder& mesh) override;
    bool HitAt(Vec2 localPoint) const override;
    bool CoversAt(Vec2 localPoint) const override;
    Vec2 PreferredSize(float width) override;
    void Fields(auto& f) {
        Graphic::Fields(f); f("sprite", sprite); f("type", type); f("hollow", hollow); f("fillMethod", fillMethod);
        f("fillOrigin", fillOrigin); f("fillAmount", fillAmount); f("keepAspect", keepAspect);
        f("pixelMultiplier", pixelMultiplier); f("hitAlpha", hitAlpha);
    }

private:
    template <class T> void Change(T& field, T value) {
        if (field == value) return;
        field = value;
        MarkMesh();
    }
    float PixelSize() const;  // units a sprite pixel in borders and tiles
    Rect DrawnRect() const;
    void FillSliced(MeshBuilder& mesh, const Rect& place) const;
    void FillTiled(MeshBuilder& mesh, const Rect& place) const;
    void FillPartly(MeshBuilder& mesh, const Rect& place) const;
    float AlphaAt(Vec2 localPoint) const;  // 1 where nobody can tell

    Ref<Sprite> sprite;
    Type type = Type::Simple;
    FillMethod fillMethod = FillMethod::Horizontal;
    int fillOrigin = 0;
    float fillAmount = 1, pixelMultiplier = 1;
    bool hollow = false, keepAspect = false;
};

// Any texture or target, through a window that may flip or repeat it.
class RawImage final : public Graphic {
public:
    void SetTexture(Texture* value);
    Texture* GetTexture() const { return texture; }
    void SetWindow(Rect uv);
    Rect Window() const { return window; }
    Texture* MainTexture() const override { return texture; }
    void Fill(MeshBuilder& mesh) override;
    void Fields(auto& f) { Graphic::Fields(f); f("texture", texture); f("window", window); }
private:
    Ref<Texture> texture;
    Rect window{0, 0, 1, 1};
};

} // namespace Engine
