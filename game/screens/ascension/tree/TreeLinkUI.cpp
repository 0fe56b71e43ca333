/*
 * Draws a link between two nodes as straight bars in a mesh. Set names the ends and must come
 * first, as Fill draws nothing without them. The other setters store a state and mark the mesh,
 * and Fill turns that state into dashes or a shadowed line with a passing light. Update marks the
 * mesh again each frame while the line grows or the light runs.
 */
#include "ascension/tree/TreeLinkUI.h"

#include "kit/BezierLineUI.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

namespace {

constexpr Color ShadowColor{0.02f, 0.02f, 0.02f, 0.75f}, Light{1, 0.96f, 0.68f};
constexpr float Dash = 12, Gap = 9, LightLength = 48;

} // namespace

void TreeLinkUI::Set(Node* parent, Node* child, float width, float inset) {
    pointA = parent;
    pointB = child;
    thickness = width;
    insetA = insetB = inset;
    // Its rectangle spans both, so that it is known where it lies before it is drawn.
    const Vec2 a = parent->AnchoredPosition(), b = child->AnchoredPosition(), way = b - a;
    GetNode().SetAnchoredPosition((a + b) / 2);
    // The added width gives a level link some height: 100 across at a thickness of 6 makes 112 by
    // 12.
    GetNode().SetSizeDelta({std::abs(way.x) + 2 * width, std::abs(way.y) + 2 * width});
    MarkMesh();
}

void TreeLinkUI::SetInsets(float atParent, float atChild) {
    if (Approximately(atParent, insetA) && Approximately(atChild, insetB)) return;
    insetA = atParent;
    insetB = atChild;
    MarkMesh();
}

void TreeLinkUI::SetDotted(bool value) {
    if (dotted == value) return;
    dotted = value;
    MarkMesh();
}

void TreeLinkUI::Grow(double startTime, float seconds) {
    growing = true;
    growStart = startTime;
    // Fill divides by this, so it must not be 0. A start time in the future keeps the link
    // invisible until then.
    growSeconds = std::max(seconds, 0.01f);
    MarkMesh();
}

void TreeLinkUI::Pulse() {
    pulsing = true;
    pulseStart = Time::Real();
    MarkMesh();
}

void TreeLinkUI::Update() {
    if (!pulsing && !growing) return;
    // Marked before the flags drop, so the end state of an animation is still drawn.
    MarkMesh();
    if (Time::Real() - pulseStart >= double(PulseSeconds)) pulsing = false;
    if (Time::Real() >= growStart + double(growSeconds)) growing = false;
}

void TreeLinkUI::Fill(MeshBuilder& mesh) {
    if (!pointA || !pointB) return;
    const Vec2 a = GetNode().ToLocal(pointA->Position().XY()), b = GetNode().ToLocal(pointB->Position().XY());
    const float length = Distance(a, b);
    float shown = length - insetA - insetB;
    if (length < 0.01f || shown <= 0) return;
    const Vec2 direction = (b - a) / length, start = a + direction * insetA;
    if (growing) {
        const float grown = float((Time::Real() - growStart) / double(growSeconds));
        if (grown <= 0) return;
        shown = std::max(UiMotion::Texel, UiMotion::SnapDown(shown * Clamp01(grown)));
    }
    const auto at = [&](float way) { return start + direction * way; };

    const Color32 ink = GetColor();
    if (dotted) {
        // A length of 60 gives dashes at 0, 21 and 42; with 50 the last one is cut to 8.
        for (float from = 0; from < shown; from += Dash + Gap) AddBar(mesh, at(from), at(std::min(shown, from + Dash)), thickness, ink);
        return;
    }
    const Vec2 below{0, -UiMotion::Texel};
    AddBar(mesh, start + below, at(shown) + below, thickness, ShadowColor);
    AddBar(mesh, start, at(shown), thickness, ink);
    const float pulse = float((Time::Real() - pulseStart) / double(PulseSeconds));
    if (pulse < 0 || pulse >= 1) return;
    // With 60 shown, the light's way is 108: at half time the head is at 54 and the tail at 6.
    // From about 0.56 of the time the head stands at the end, and the light just fades.
    const float head = std::min(shown, (shown + LightLength) * pulse);
    AddBar(mesh, at(std::max(0.f, head - LightLength)), at(head), thickness, Light.WithAlpha(1 - pulse));
}

} // namespace Marrowvane
