/*
 * Moves nodes with a Box2D world that has no gravity, in fixed steps of game time. Bodies and box
 * colliders enter and leave one shared PhysicsWorld as they are enabled and disabled. A step takes
 * over what was changed on the nodes, hands speeds to the library, reads the new poses back and
 * then tells the contacts. Show then places the nodes between the last two poses and remembers
 * that place in `shown`; a node found elsewhere counts as moved by hand.
 */
#include "engine/device/Physics.h"

#include "engine/core/Frame.h"
#include "engine/core/Maths.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

#include <box2d/box2d.h>

#include <array>
#include <vector>

namespace Engine {
namespace {

b2Vec2 To(Vec2 v) { return {v.x, v.y}; }
Vec2 From(const b2Vec2& v) { return {v.x, v.y}; }

// The library takes corners that lie this close together for one, and then misses one.
bool TooThinToTouch(const std::array<Vec2, 4>& corners) {
    for (std::size_t i = 0; i < 4; ++i)
        for (std::size_t j = 0; j < i; ++j)
            if (!(Distance(corners[i], corners[j]) > b2_linearSlop / 2)) return true;
    return false;
}

// The four corners of a box in the space of what carries it, and what else the library has to know of it.
struct Shape {
    std::array<Vec2, 4> corners;
    float friction, bounciness, mass;
    bool operator==(const Shape&) const = default;
};

struct Box {
    BoxCollider* collider;
    Body* carrier = nullptr;  // none: it stands still
    b2Fixture* fixture = nullptr;
    Shape shape{};
    Affine place{};  // of a still one
};
struct Mover {
    Body* body;
    b2Body* solid;
};

} // namespace

// The stage itself. It is brought up to date before each step and each question; there are few boxes.
struct PhysicsWorld : b2ContactListener {
    b2World world{b2Vec2(0, 0)};
    // A static body at the origin, so that corners in its space are those of the world. It carries
    // the boxes for which Update finds no mover.
    b2Body* still;
    std::vector<Box> boxes;
    std::vector<Mover> movers;
    float threshold = 1;
    double simulated = 0;
    struct Touching { Ref<Body> body, other; Ref<BoxCollider> collider; Vec2 normal, velocity; };
    std::vector<Touching> touching;

    PhysicsWorld() {
        world.SetAllowSleeping(false);
        world.SetContactListener(this);
        b2BodyDef ground;
        still = world.CreateBody(&ground);
    }

    static PhysicsWorld& Get() {
        static PhysicsWorld stage;
        return stage;
    }

    Mover* Find(const Body* body) {
        for (Mover& mover : movers) if (mover.body == body) return &mover;
        return nullptr;
    }

    // The arrow leads to the node. Body's own Position and Angle call this, so asking them here
    // would never end.
    static Body::Pose PoseOf(const Body& body) { return {body->Position().XY(), body->Angle()}; }

    void Add(Body& body) {
        b2BodyDef def;
        def.type = b2_dynamicBody;
        def.allowSleep = false;
        movers.push_back({&body, world.CreateBody(&def)});
        body.last = body.now = body.shown = PoseOf(body);
    }
    // The fixtures go first, because destroying the body frees them too and would leave the boxes
    // with dead pointers. The boxes stay listed, and the next Update hangs them on another carrier
    // or on the still body.
    void Remove(Body& body) {
        for (Box& box : boxes) if (box.carrier == &body) Drop(box);
        if (Mover* mover = Find(&body)) {
            world.DestroyBody(mover->solid);
            movers.erase(movers.begin() + (mover - movers.data()));
        }
    }
    void Drop(Box& box) {
        if (box.fixture) box.fixture->GetBody()->DestroyFixture(box.fixture);
        box.fixture = nullptr;
        box.carrier = nullptr;
    }

    void TakeOver() {
        for (auto& [body, solid] : movers) {
            // All three poses jump together, so that Show doesn't slide the node from its old
            // place. Speed and spin stay.
            if (Body::Pose pose = PoseOf(*body); !(pose == body->shown)) body->last = body->now = body->shown = pose;
            solid->SetTransform(To(body->now.position), body->now.angle * DegToRad);
        }
        for (Box& box : boxes) Update(box);
    }

    void Update(Box& box) {
        const BoxCollider& collider = *box.collider;
        Body* carrier = collider->InParents<Body>();
        Mover* mover = carrier ? Find(carrier) : nullptr;
        Affine toCarrier = collider->ToWorld();
        // By `shown` and not `now`, because the node stands at the blended place; `now` would
        // shift the box on its carrier by the distance between the two.
        if (mover) toCarrier = Affine::Place(carrier->shown.position, carrier->shown.angle, {1, 1}).Inverse() * toCarrier;
        Vec2 half = collider.size * 0.5f, middle = collider.offset;
        Shape shape{{toCarrier.Apply(middle - half), toCarrier.Apply(middle + Vec2{half.x, -half.y}), toCarrier.Apply(middle + half),
                     toCarrier.Apply(middle + Vec2{-half.x, half.y})},
                    collider.friction, collider.bounciness, mover ? carrier->mass : 0};
        // A turning carrier moves its corners by a rounding error.
        auto same = [&] {
            for (std::size_t i = 0; i < 4; ++i) if (Distance(shape.corners[i], box.shape.corners[i]) > 1e-4f) return false;
            return shape.friction == box.shape.friction && shape.bounciness == box.shape.bounciness && shape.mass == box.shape.mass;
        };
        // An unchanged fixture stays, and its contacts with it. Building it anew would begin them
        // again and repeat OnContact.
        if (box.fixture && box.carrier == (mover ? carrier : nullptr) && same()) return;
        Drop(box);
        box.shape = shape;
        box.carrier = mover ? carrier : nullptr;
        // Two edges from corner 0 span the area: a box of 2 by 1 gives 2, and a mass of 1 then a
        // density of 0.5, from which the library gets the mass of 1 back. Each box on a carrier
        // adds the full mass.
        float area = std::abs(Cross(shape.corners[1] - shape.corners[0], shape.corners[3] - shape.corners[0]));
        if (!(area > 1e-5f) || TooThinToTouch(shape.corners)) return;

        b2Vec2 corners[4];
        for (std::size_t i = 0; i < 4; ++i) corners[i] = To(shape.corners[i]);
        b2PolygonShape polygon;
        polygon.Set(corners, 4);
        b2FixtureDef def;
        def.shape = &polygon;
        def.friction = shape.friction;
        def.restitution = shape.bounciness;
        def.restitutionThreshold = threshold;
        def.density = shape.mass / area;
        def.userData.pointer = reinterpret_cast<std::uintptr_t>(box.collider);
        box.fixture = (mover ? mover->solid : still)->CreateFixture(&def);
    }

    void Step() {
        const float step = Time::PhysicsStep();
        TakeOver();
        for (auto& [body, solid] : movers) {
            b2BodyType type = body->held ? b2_kinematicBody : b2_dynamicBody;
            if (solid->GetType() != type) solid->SetType(type);
            solid->SetBullet(body->continuous);
            Vec2 velocity = body->velocity;
            float spin = body->spin;
            if (body->moving) {
                // The speed that covers the way in exactly one step: 0.5 units in a step of 0.02 s
                // take 25 units a second. The body's own velocity is left alone.
                velocity = (body->target.position - body->now.position) / step;
                spin = DeltaAngle(body->now.angle, body->target.angle) / step;
            }
            solid->SetLinearVelocity(To(velocity));
            solid->SetAngularVelocity(spin * DegToRad);
            solid->SetAwake(true);
        }
        touching.clear();
        world.Step(step, 8, 3);
        simulated += double(step);
        for (auto& [body, solid] : movers) {
            body->last = body->now;
            body->now = {From(solid->GetPosition()), solid->GetAngle() * RadToDeg};
            if (!body->moving) {
                body->velocity = From(solid->GetLinearVelocity());
                body->spin = solid->GetAngularVelocity() * RadToDeg;
            }
            body->moving = false;
        }
        // Only now, when everything may be changed again.
        auto told = std::move(touching);
        // The list was moved out, so handlers can't change it under the loop. An earlier handler
        // may have removed a body or collider, so both are checked again; `other` is empty for a
        // still box.
        for (const Touching& t : told)
            if (t.body && t.collider) t.body->OnContact({t.other, t.collider, t.normal, t.velocity});
        touching = std::move(told);
    }

    // The nodes between the last two steps, by the time that no step has reached yet.
    void Show() {
        double owed = Time::Now() - simulated;
        if (owed >= double(Time::PhysicsStep())) return;  // more steps follow in this frame
        // With a step of 0.02 s and 0.01 s owed, t is 0.5 and the node stands halfway, so the
        // picture trails the last step by up to one step. A negative rest gives 0, the older pose.
        float t = float(Clamp01(owed / double(Time::PhysicsStep())));
        for (auto& [body, solid] : movers) {
            if (!(PoseOf(*body) == body->shown)) continue;  // moved by hand: the next step takes it over
            Vec2 position = Lerp(body->last.position, body->now.position, t);
            Node& node = body->GetNode();
            node.SetPosition({position, node.Position().z});
            // Blended plainly: the library doesn't wrap its angles, so 350 to 370 degrees turns by
            // 20.
            node.SetAngle(body->last.angle + (body->now.angle - body->last.angle) * t);
            body->shown = PoseOf(*body);
        }
    }

    // Runs inside world.Step, while the world is locked, so it only notes the contact for Step to
    // tell later.
    void BeginContact(b2Contact* contact) override {
        b2WorldManifold manifold;
        contact->GetWorldManifold(&manifold);
        int points = contact->GetManifold()->pointCount;
        Vec2 normal = points > 0 ? From(manifold.normal) : Vec2{0, 1};
        b2Fixture* fixtures[] = {contact->GetFixtureA(), contact->GetFixtureB()};
        BoxCollider* colliders[2];
        Body* bodies[2] = {};
        for (int i = 0; i < 2; ++i) {
            colliders[i] = reinterpret_cast<BoxCollider*>(fixtures[i]->GetUserData().pointer);
            for (const Mover& mover : movers) if (mover.solid == fixtures[i]->GetBody()) bodies[i] = mover.body;
        }
        Vec2 relative = From(fixtures[1]->GetBody()->GetLinearVelocity() - fixtures[0]->GetBody()->GetLinearVelocity());
        // The library's normal leads from A to B, so A gets it turned round; each side gets the
        // other's speed less its own. A moving right at 3 into a wall has normal (-1, 0) and
        // velocity (-3, 0).
        if (bodies[0]) touching.push_back({bodies[0], bodies[1], colliders[1], -normal, relative});
        if (bodies[1]) touching.push_back({bodies[1], bodies[0], colliders[0], normal, -relative});
    }
};

void BoxCollider::Enabled() { PhysicsWorld::Get().boxes.push_back({this}); }
void BoxCollider::Disabled() {
    auto& stage = PhysicsWorld::Get();
    // Drop runs inside the condition, before the entry is erased, so no fixture keeps a pointer to
    // this collider.
    std::erase_if(stage.boxes, [&](Box& box) { return box.collider == this && (stage.Drop(box), true); });
}

void Body::Enabled() { PhysicsWorld::Get().Add(*this); }
void Body::Disabled() { PhysicsWorld::Get().Remove(*this); }

// A node that was moved by hand is where it stands.
Vec2 Body::Position() const { return PhysicsWorld::PoseOf(*this) == shown ? now.position : GetNode().Position().XY(); }
float Body::Angle() const { return PhysicsWorld::PoseOf(*this) == shown ? now.angle : GetNode().Angle(); }
// Both step poses become the new one, so nothing is blended from the old place; velocity and spin
// go on.
void Body::Place(Vec2 position, float angle) {
    Node& node = GetNode();
    node.SetPosition({position, node.Position().z});
    node.SetAngle(angle);
    shown = PhysicsWorld::PoseOf(*this);
    last = now = {position, angle};
}
void Body::MoveTo(Vec2 position, float angle) {
    target = {position, angle};
    moving = true;
}

namespace Physics {

void TakeOverPlaces() { PhysicsWorld::Get().TakeOver(); }

std::vector<BoxCollider*> At(Vec2 point) {
    auto& stage = PhysicsWorld::Get();
    // The world may lag behind nodes moved since the last step. Boxes too thin for a fixture are
    // never found.
    stage.TakeOver();
    std::vector<BoxCollider*> found;
    for (const Box& box : stage.boxes)
        if (box.fixture && box.fixture->TestPoint(To(point))) found.push_back(box.collider);
    return found;
}

float BounceThreshold() { return PhysicsWorld::Get().threshold; }
void SetBounceThreshold(float speed) {
    auto& stage = PhysicsWorld::Get();
    stage.threshold = std::max(speed, 0.f);
    // Fixtures and running contacts keep their own copies of the threshold, so both are renewed;
    // new fixtures take it in Update.
    for (Box& box : stage.boxes) if (box.fixture) box.fixture->SetRestitutionThreshold(stage.threshold);
    for (b2Contact* contact = stage.world.GetContactList(); contact; contact = contact->GetNext()) contact->ResetRestitutionThreshold();
}

void Install() {
    static bool installed = false;
    if (std::exchange(installed, true)) return;
    Frame::Simulate.Add([] { PhysicsWorld::Get().Step(); PhysicsWorld::Get().Show(); });
    Frame::PollInput.Add([] { PhysicsWorld::Get().Show(); });  // frames without a step move the nodes too
    Application::OnFreshStart([] {
        PhysicsWorld::Get().simulated = 0;
        SetBounceThreshold(1);
    });
}

} // namespace Physics
} // namespace Engine
