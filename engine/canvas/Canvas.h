#pragma once
// The root of an interface, drawn over the world by its order.

#include "engine/core/Node.h"

namespace Engine {

class Material;
class Mesh;
class Texture;

class Canvas final : public Component {
public:
    int order = 0;  // signed; equal orders: the canvas earlier in the scene lies below
    // A nested canvas draws in place, or with this among all canvases; clips and masks above it end there.
    bool overrideOrder = false;
    bool pixelPerfect = false;  // what isn't turned begins on whole screen pixels
    // A canvas without it, nested or not, takes no hits.
    bool takesPointers = true;

    static Canvas* Make(std::string name, int order, Node* parent = nullptr);  // a node with canvas and scaler

    bool IsRoot() const;
    Canvas* Root() const;
    float ScaleFactor() const;  // screen pixels a unit, of the root
    // A mesh in screen pixels from the bottom left, drawn instead of the canvas' graphics; none gives them back.
    void SetMesh(Mesh* mesh, Material* material, Texture* texture);

    static void Install();  // takes its part in the frame and in scripted runs
    static std::vector<Canvas*> All();  // in drawing order, below first
    static void RebuildAll();  // layout and meshes now, so that the next picture is complete
    void FitToScreen();        // gives a root its place and size; needed by none but the scaler and the frame

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Fields(auto& f) { f("order", order); f("overrideOrder", overrideOrder); f("pixelPerfect", pixelPerfect); f("takesPointers", takesPointers); }

private:
    friend struct Stage;
    bool changed = true;  // something joined or left its tree since the last look
    Ref<Mesh> mesh;
    Ref<Material> meshMaterial;
    Ref<Texture> meshTexture;
};

// How large a canvas unit is.
class CanvasScaler final : public Component {
public:
    enum class Mode { ConstantPixelSize, WithScreen };
    enum class Match { WidthOrHeight, Expand };
    float Factor() const { return factor; }
    // All of it applies at once.
    void SetConstant(float factor);
    void SetWithScreen(Vec2 reference, float matchValue);  // 0 follows the width, 1 the height
    void SetExpand(Vec2 reference);
    void CopyFrom(const CanvasScaler& other);
    float PixelsAUnit(Vec2 screen) const;
    void Enabled() override;
    void Disabled() override { Enabled(); }
    void Fields(auto& f) { f("mode", mode); f("match", match); f("reference", reference); f("matchValue", matchValue); f("factor", factor); }
private:
    Mode mode = Mode::ConstantPixelSize;
    Match match = Match::WidthOrHeight;
    Vec2 reference{1920, 1080};
    float matchValue = 0, factor = 1;
};

// Fades and switches everything below it.
class CanvasGroup final : public Component {
public:
    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value < 0 ? 0 : value > 1 ? 1 : value; }
    bool interactable = true, blocksPointers = true, ignoresParents = false;

    // What all groups on a node and above it make of it.
    struct State {
        float alpha = 1;
        bool interactable = true, blocksPointers = true;
        bool operator==(const State&) const = default;
    };
    static State Above(const Node& node);
    State Within(const State& above) const;

    void Enabled() override;
    void Disabled() override { Enabled(); }
    void Fields(auto& f) { f("alpha", alpha); f("interactable", interactable); f("blocksPointers", blocksPointers); f("ignoresParents", ignoresParents); }
private:
    float alpha = 1;
};

// Cuts what lies below it to its rectangle, hits too. Negative padding lets it hang over.
class RectClip final : public Component {
public:
    Vec4 padding;  // left, bottom, right, top
    void Enabled() override;
    void Disabled() override { Enabled(); }
    void Fields(auto& f) { f("padding", padding); }
};
// Cuts by the shape of its own graphic.
class ShapeMask final : public Component {
public:
    bool showGraphic = false;
    void Enabled() override;
    void Disabled() override { Enabled(); }
    void Fields(auto& f) { f("showGraphic", showGraphic); }
};

// A screen point in a rectangle's own space; false where the rectangle has no extent.
bool ScreenToLocal(const Node& node, Vec2 screen, Vec2& local);
bool ContainsScreenPoint(const Node& node, Vec2 screen);

// The work of the last frame; a resting screen has none.
struct CanvasCounters { int layouts = 0, meshes = 0, measures = 0; };
const CanvasCounters& CanvasWork();
// Of the frame under way: who works counts it here.
CanvasCounters& CountCanvasWork();

} // namespace Engine
