#pragma once

#include "ascension/tree/SkillTreeWindow.h"

#include <functional>
#include <optional>

namespace Marrowvane {

class TreeTouchInput;

// One finger at a time moves the tree. One that has stood still for a while may be followed by another.
class TreePanPointerLock {
public:
    static constexpr double StaleSeconds = 0.5;
    bool Accept(int pointer, double now);
    void Release(int pointer) { if (owner == pointer) owner.reset(); }
    void Free() { owner.reset(); }
private:
    std::optional<int> owner;
    double lastTime = 0;
};

// The view of the tree: a large canvas behind a window. It is moved and zoomed by hand, fits what is there, glides to a node,
// and follows a tree that grows by itself (TreeFollowCamera.cpp). A hand on it ends whatever it did by itself.
class TreeCamera final : public TreePart {
public:
    Vec2 zoomRange{0.35f, 2.2f};

    void Build();
    Node* Content() const { return content; }  // holds the nodes about its origin, and is moved and scaled
    float Zoom() const { return std::max(content->LocalScale().x, 0.0001f); }
    Vec2 Centre() const { return -content->AnchoredPosition() / Zoom(); }  // the content's point in the middle of the view
    void ApplyCamera(float zoom, Vec2 centre);
    bool InView(const Node& node) const;

    // By hand.
    void OnDrag(const PointerEvent& event);
    void OnEndDrag(const PointerEvent& event);
    void OnScroll(const PointerEvent& event);
    void FreePan() { panPointer.Free(); }
    void Pinch(const TreeTouchInput& fingers);

    // By itself.
    void FitIfGrown();  // only when more is to be seen than the last time
    void Fit();         // everything; a tree of which nothing was bought shows its root
    void ScreenResized();  // a view that the player chose stays, but for phones, where it is another screen
    void JumpTo(const Node& node);
    void UpdateJump();
    void StartFollow();
    void HandOverCamera();  // ends the following
    void UpdateRetraceCamera();

private:
    // Boxes and zooms.
    using Which = std::function<bool(const SkillTreeNodeView&)>;
    std::optional<Rect> BoxOf(const Which& which) const;  // of nodes and a margin around them
    std::optional<Rect> VisibleBox() const;
    float FitZoom(const Rect& box) const;
    float MinZoom() const { return std::min(zoomRange.x, overviewZoom); }
    int CountVisible() const;
    bool AnyPurchased() const;
    void FitToBounds();
    bool TryCenterOnRoot();
    void SetView(float zoom, Vec2 position);

    // Fingers begin closer, where a node is large enough for them.
    float FirstZoomNow() const;
    bool TryFocusPoint(Vec2& point) const;
    void LetGo();

    Vec2 FollowCenter(float zoom) const;
    void FollowGrowth(float step);
    void Settle(float step);

    Ref<Node> content;
    float overviewZoom = std::numeric_limits<float>::infinity();  // fits the visible tree; lowers the least zoom
    int fittedVisible = -1;  // how many nodes were seen then
    float fittedZoom = 0;
    Vec2 fittedPlace;
    TreePanPointerLock panPointer;
    struct { std::int64_t frame = -1; Vec2 moved; } dragged;  // last

    std::optional<double> jumpStart;
    Vec2 jumpFrom, jumpTo;

    bool following = false;
    std::optional<double> followUntil;  // the end of its last stretch
    float followStartZ = 1, followFinalZ = 1;
    Vec2 followStartC, followFinalC;
};

// Hands what happens on the panel's empty space to the camera.
class TreePanelInput final : public Component {
public:
    Ref<TreeCamera> camera;
    void PossibleDrag(PointerEvent& event) override;
    void Drag(PointerEvent& event) override { camera->OnDrag(event); }
    void EndDrag(PointerEvent& event) override { camera->OnEndDrag(event); }
    void Scroll(PointerEvent& event) override { camera->OnScroll(event); }
    void Disabled() override { if (camera) camera->FreePan(); }
};

} // namespace Marrowvane
