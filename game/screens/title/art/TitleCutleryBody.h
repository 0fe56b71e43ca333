#pragma once
#include "engine/device/Physics.h"
#include "engine/picture/Renderer.h"
#include "Engine.h"

namespace Marrowvane {

class TitleCutleryField;

// One piece of cutlery that floats over the title. It never stops and never stops turning, and gives a little where it hits.
// Units of the world and degrees, each a second.
class TitleCutleryBody final : public Component {
public:
    static constexpr float MinimumLinearSpeed = 0.9f, MaximumLinearSpeed = 2.2f, MaximumThrowSpeed = 6;
    static constexpr float MinimumAngularSpeed = 8, MaximumAngularSpeed = 40, MaximumThrowAngularSpeed = 160;
    static constexpr float ThrowSettleDuration = 0.5f, ImpactDuration = 0.22f, MinimumImpactSpeed = 0.65f, FullImpactSpeed = 6;

    void Configure(TitleCutleryField& owner, Sprite* sprite, Vec2 velocity, float spin, int sortingOrder);
    void SetMotion(Vec2 velocity, float spin);
    Body* PhysicsBody() const { return body; }

    // Within a rectangle by its own half size; in the middle where there is no room.
    Vec2 ClampPointTo(const Rect& area, Vec2 point) const;
    void RehomeInside(const Rect& area);

    // In the player's hand.
    void Grab(Vec2 worldPoint);
    void DragTo(Vec2 worldPoint) { if (dragging) dragTarget = worldPoint; }
    void Throw(Vec2 throwVelocity);
    bool IsDragging() const { return dragging; }

    static Vec2 ClampLinearVelocity(Vec2 velocity);
    static float ClampAngularVelocity(float spin);
    static float ThrowSpin(Vec2 velocity);
    // How a hit squeezes the picture, by its strength and the share of its time that is over.
    static Vec2 EvaluateImpactScale(bool compressX, float strength, float time);

    void PhysicsStep() override;
    void LateUpdate() override;
    void Disabled() override { EndImpact(); }

private:
    void Hit(const Body::Contact& contact);
    void Settle();
    void EndImpact();
    Vec2 HalfSize() const;

    Ref<TitleCutleryField> field;
    Ref<Body> body;
    Ref<SpriteRenderer> visual;
    bool dragging = false;
    Vec2 dragTarget, motionBeforeDrag;
    float spinBeforeDrag = 0, throwSettleRemaining = 0;
    struct Impact { bool active = false, compressesX = false; float elapsed = 0, strength = 0; } impact;
};

} // namespace Marrowvane
