#pragma once

#include "Engine.h"
#include "input/CursorRings.h"

#include <span>

namespace Engine {
class Camera;
class SpriteRenderer;
}

namespace Marrowvane {

class CutleryInstance;
class SkillTreeSystem;

// Makes the cutlery hop: what the pointer, a finger or a ring comes to touch, and by chance whatever stands around.
//
// Nobody clicks a piece. It hops when it is touched now and wasn't, standing, in the frame before; so one that lands back
// under a resting pointer hops again.
class ClickRadiusController final : public Component {
public:
    // What the scene sets.
    Ref<SpriteRenderer> indicatorRenderer;  // the main ring
    Ref<SkillTreeSystem> skillTree;
    CursorRingLook ringLook;
    Color ringColor, hotRingColor{1, 0.78f, 0.4f, 1};  // the second one during honey time
    float pointHitPadding = 0.06f;  // world units around a piece, for a mouse without the circle
    int maxAutoPerFrame = 4;
    void Fields(auto& f) {
        f("indicatorRenderer", indicatorRenderer), f("skillTree", skillTree), f("ringLook", ringLook), f("ringColor", ringColor);
        f("hotRingColor", hotRingColor), f("pointHitPadding", pointHitPadding), f("maxAutoPerFrame", maxAutoPerFrame);
    }

    // Where the cursor is, for whoever keeps away from it.
    static inline Vec2 CursorWorld;
    static inline float CursorRadius = 0;
    static inline bool CursorShown = false;
    static inline bool RingOn = false;

    static Color Shade(Color color, float light, float alpha) { return {color.r * light, color.g * light, color.b * light, color.a * alpha}; }
    static void ResetStatics() {
        CursorWorld = {};
        CursorRadius = 0;
        CursorShown = RingOn = false;
    }

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void Update() override;

private:
    void UpdatePointer(float zoom);
    void UpdateTouch(float zoom);         // each finger has its own ring
    void UpdateTouchCursors(float zoom);  // the rings stay where fingers leave them
    void HopByHover(Vec2 at, bool circle, float radius);
    void HopByBrushes(bool circle, float radius);
    void HopByCursors(float radius);
    void HopByChance();
    void BeforeCamera(Camera* camera);

    // A pass over all pieces remembers which ones it touched until the next pass.
    bool WasTouched(const CutleryInstance& piece) const;
    void Touch(CutleryInstance& piece) const;
    void EndPass() { ++pass; }
    void ForgetTouched() { pass += 2; }

    Color BaseRingColor() const;
    static Vec2 PokePoint(const CutleryInstance& piece, std::span<const Vec2> path, float radius, bool atPiece);

    CursorRings rings;
    std::uint32_t pass = 2;
    Vec2 lastBrush;
    bool lastBrushValid = false;
    float autoHops = 0;  // fractions of hops that are due
};

} // namespace Marrowvane
