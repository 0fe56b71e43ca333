#pragma once
// The tree that a scene consists of.

#include "engine/core/Component.h"
#include "engine/core/Geometry.h"

#include <memory>
#include <span>
#include <vector>

namespace Engine {

class Canvas;

// One object of a scene: a name, a place, children in order, components, and on a canvas a rectangle.
// Everything set here can be read back at once.
class Node final : public Object {
public:
    // A node in the active scene, or under a parent. One with a rectangle belongs on a canvas.
    static Node* Create(std::string name, Node* parent = nullptr);
    static Node* CreateRect(std::string name, Node* parent = nullptr);
    // A copy of a whole tree: authored fields are copied, references inside the tree point into the copy.
    // Under an inactive parent it runs no callback until it gets to an active place.
    Node* Clone(Node* parent = nullptr) const;
    Node* Clone(Node* parent, Vec3 position, float angle = 0) const;  // at a place in the world, before any callback runs

    // The tree.
    Node* Parent() const { return parent; }
    enum class Keep { LocalPlace, WorldPlace };
    void SetParent(Node* parent, Keep keep = Keep::LocalPlace);
    int ChildCount() const;  // without destroyed ones
    Node* Child(int index) const;
    std::span<Node* const> Children() const { return children; }
    Node* Find(std::string_view path) const;  // "Stove/PotBoilBack", inactive ones too
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void MoveToFront();  // last among its siblings: drawn above them
    void MoveToBack();
    Node* Root();
    bool IsUnder(const Node* ancestor) const;  // also true for itself
    void DestroyChildren();

    // Its scene.
    Scene* GetScene() const { return scene; }
    void MoveToScene(Scene& other);
    void KeepOverLoads();  // survives scene loads

    // On or off.
    void SetActive(bool active);
    bool ActiveSelf() const { return activeSelf; }
    bool Active() const { return activeInTree; }

    int layer = 0;  // 0 to 31, for the cameras

    // Components.
    template <class T> T* Add() { return static_cast<T*>(AddComponent(TypeOf<T>())); }
    template <class T> T* Get() const;
    template <class T> T* GetOrAdd() { T* found = Get<T>(); return found ? found : Add<T>(); }
    template <class T> T* InParents(bool inactive = true) const;  // on itself or the nearest ancestor
    template <class T> T* InChildren(bool inactive = false) const;
    template <class T> std::vector<T*> AllInChildren(bool inactive = false) const;  // itself first, in tree order
    template <class T> void AllInChildren(std::vector<T*>& found, bool inactive = false) const;  // added to a kept list
    std::span<Component* const> Components() const { return components; }
    Component* AddComponent(const ComponentType& type);

    // The place, and the rectangle below (Places.cpp). Angles are in degrees about z, counter-clockwise, read back from −180 to 180.
    Vec3 LocalPosition() const;
    void SetLocalPosition(Vec3 position);
    Vec3 Position() const;
    float Depth() const {  // the z of its position, for the order of drawing
        float z = localPosition.z;
        for (const Node* above = parent; above; above = above->parent) z += above->localPosition.z;
        return z;
    }
    void SetPosition(Vec3 position);
    float LocalAngle() const { return localAngle; }
    void SetLocalAngle(float degrees);
    float Angle() const;
    void SetAngle(float degrees);
    Vec2 LocalScale() const { return localScale; }
    void SetLocalScale(Vec2 scale);
    void SetLocalScale(float scale) { SetLocalScale(Vec2{scale, scale}); }
    Vec2 WorldScale() const;  // along its own axes, signed
    const Affine& ToWorld() const {
        if (!toWorldValid) FindPlace();
        return toWorld;
    }
    Vec2 ToWorld(Vec2 local) const { return ToWorld().Apply(local); }
    Vec2 ToLocal(Vec2 world) const { return ToWorld().Inverse().Apply(world); }

    // The rectangle on a canvas. Under an overlay canvas, world places are screen pixels from the bottom left.
    bool HasRect() const { return rect != nullptr; }
    void MakeRect();
    Vec2 AnchorMin() const;
    Vec2 AnchorMax() const;
    void SetAnchors(Vec2 min, Vec2 max);
    void SetAnchor(Vec2 point) { SetAnchors(point, point); }
    Vec2 Pivot() const;
    void SetPivot(Vec2 pivot);
    Vec2 AnchoredPosition() const;  // from the anchors' pivot point to the own pivot
    void SetAnchoredPosition(Vec2 position);
    Vec2 SizeDelta() const;  // the own size less the anchors' distance
    void SetSizeDelta(Vec2 size);
    Vec2 OffsetMin() const;  // from the lower left anchor to the lower left corner
    void SetOffsetMin(Vec2 offset);
    Vec2 OffsetMax() const;
    void SetOffsetMax(Vec2 offset);
    void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);  // fills the parent less these margins
    enum class Axis { Horizontal, Vertical };
    void SetSize(Axis axis, float size);  // whatever the anchors are
    Rect LocalRect() const;               // in its own space, about the pivot
    Vec2 Size() const { return LocalRect().Size(); }
    std::array<Vec2, 4> WorldCorners() const;  // bottom left, top left, top right, bottom right
    Rect WorldRect() const;                    // the upright rectangle around the corners
    Canvas* GetCanvas() const;                 // the nearest canvas on itself or above; engine/canvas answers

    // For the canvases. Rectangles are computed when they are asked for; whose size is another one since the last call
    // of this hears it now (Component::RectChanged). The frame calls it before layout, a layout also in between.
    static void TellRectChanges();
    // Called with a node on a canvas whose children were added, removed, reordered or switched on or off.
    static void (*childrenChanged)(Node& parent);

protected:
    void Vanish() override;
    void TakenDown() override;

private:
    friend struct Lifecycle;
    friend class Component;
    struct RectData;
    struct Copier;

    explicit Node(std::string name);
    ~Node() override;

    // The nodes among which it stands: its parent's children or the roots of its scene.
    std::vector<Node*>& Siblings() const;
    void Leave();
    void Enter(Node* newParent, Scene* newScene);
    void SetScene(Scene* newScene);
    void TellChildrenChanged() const;
    Node* CopyInactive(Node* newParent) const;  // complete, but nothing was called yet

    // The place in the world, or the rectangle with all that hangs on its size, is computed anew when asked for.
    // Below an outdated node everything is outdated, so that marking stops there.
    void PlaceChanged();
    void FindPlace() const;
    void FindPlaceBelowParent() const;
    void AreaChanged();
    void SetArea(Vec2 RectData::*part, Vec2 value);
    void RefreshRect() const;

    Node* parent = nullptr;
    Scene* scene = nullptr;
    std::vector<Node*> children;
    std::vector<Component*> components;
    mutable Vec3 localPosition;  // of one with a rectangle: computed from the anchors
    Vec2 localScale{1, 1};
    float localAngle = 0;
    mutable Affine toWorld;
    mutable bool toWorldValid = false;
    bool activeSelf = true, activeInTree = true;
    std::unique_ptr<RectData> rect;
};

// All components of a type in the loaded scenes, in the order of creation; active ones, or all.
template <class T> T* FindFirst(bool inactive = false);
template <class T> std::vector<T*> FindAll(bool inactive = false);

} // namespace Engine

#include "engine/core/Node.inl"
