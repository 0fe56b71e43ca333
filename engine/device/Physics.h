#pragma once
// Boxes that bounce: a small stage for loose things, in fixed steps of game time.

#include "engine/core/Event.h"
#include "engine/core/Node.h"

namespace Engine {

// A box of its node. Without a Body it stands still.
class BoxCollider final : public Component {
public:
    Vec2 size{1, 1}, offset;
    float friction = 0, bounciness = 1;
    void Enabled() override;
    void Disabled() override;
    void Fields(auto& f) { f("size", size); f("offset", offset); f("friction", friction); f("bounciness", bounciness); }
};

// Lets its node move by speed and spin. No gravity, no damping, never asleep.
class Body final : public Component {
public:
    float mass = 1;
    bool continuous = true;
    Vec2 Velocity() const;  // world units a second
    void SetVelocity(Vec2 velocity);
    float Spin() const;  // degrees a second
    void SetSpin(float degrees);
    // A held one is moved by hand: it pushes others and isn't pushed.
    void SetHeld(bool held);
    bool Held() const;
    void MoveTo(Vec2 position, float angle);  // within the next step

    struct Contact { Body* other; BoxCollider* collider; Vec2 normal; Vec2 relativeVelocity; };
    Event<const Contact&> OnContact;

    void Enabled() override;
    void Disabled() override;
    void Fields(auto& f) { f("mass", mass); f("continuous", continuous); }
private:
    friend struct PhysicsWorld;
    void* body = nullptr;
    Vec2 velocity;
    float spin = 0;
    bool held = false;
};

namespace Physics {
void TakeOverPlaces();  // after nodes were moved by hand
std::vector<BoxCollider*> At(Vec2 point);
float BounceThreshold();  // below this speed nothing bounces
void SetBounceThreshold(float speed);
} // namespace Physics

} // namespace Engine
