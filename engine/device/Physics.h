#pragma once
// Boxes that bounce: a small stage for loose things, in fixed steps of game time.

#include "engine/core/Event.h"
#include "engine/core/Node.h"

namespace Engine {

// A box of its node. Without a Body on the node or above it stands still.
class BoxCollider final : public Component {
public:
    Vec2 size{1, 1}, offset;
    float friction = 0, bounciness = 1;
    void Enabled() override;
    void Disabled() override;
    void Fields(auto& f) { f("size", size); f("offset", offset); f("friction", friction); f("bounciness", bounciness); }
};

// Lets its node move by speed and spin. No gravity, no damping, never asleep.
// The node is shown between the last two steps; Position and Angle are those of the last one.
class Body final : public Component {
public:
    float mass = 1;
    bool continuous = true;
    Vec2 Position() const;
    float Angle() const;  // degrees
    void Place(Vec2 position, float angle);  // at once, the node too
    Vec2 Velocity() const { return velocity; }  // world units a second
    void SetVelocity(Vec2 value) { velocity = value; }
    float Spin() const { return spin; }  // degrees a second
    void SetSpin(float degrees) { spin = degrees; }
    // A held one is moved by hand: it pushes others and isn't pushed.
    void SetHeld(bool value) { held = value; moving = false; }
    bool Held() const { return held; }
    void MoveTo(Vec2 position, float angle);  // within the next step

    // Begins to touch something. The normal leads from the other to this one.
    struct Contact { Body* other; BoxCollider* collider; Vec2 normal; Vec2 relativeVelocity; };
    Event<const Contact&> OnContact;

    void Enabled() override;
    void Disabled() override;
    void Fields(auto& f) { f("mass", mass); f("continuous", continuous); }
private:
    friend struct PhysicsWorld;
    struct Pose { Vec2 position; float angle = 0; bool operator==(const Pose&) const = default; };
    Pose last, now, shown, target;  // shown: what the node was given; another place was set by hand
    Vec2 velocity;
    float spin = 0;
    bool held = false, moving = false;
};

namespace Physics {
void TakeOverPlaces();  // after nodes were moved by hand
std::vector<BoxCollider*> At(Vec2 point);
float BounceThreshold();  // below this speed nothing bounces
void SetBounceThreshold(float speed);
// Lets physics take part in every frame. Called once by the engine's start.
void Install();
} // namespace Physics

} // namespace Engine
