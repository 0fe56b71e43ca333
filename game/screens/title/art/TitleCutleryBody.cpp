/*
 * Keeps one physics body drifting between a least and a greatest speed, for its way as for its
 * spin. Each physics step does one of three things: a held piece follows dragTarget, a thrown one
 * settles, and any other has its motion clamped again, which makes up for what collisions took or
 * gave. Grab, DragTo and Throw lead from one state to the next. Hits start a short squeeze that
 * LateUpdate plays on a child node, so the collider keeps its shape.
 */
#include "title/art/TitleCutleryBody.h"

#include "title/art/TitleCutleryField.h"
#include "title/art/TitleLayout.h"

namespace Marrowvane {

// Has to come before the piece is moved, grabbed or updated, as those methods use body and visual
// without asking whether they are there.
void TitleCutleryBody::Configure(TitleCutleryField& owner, Sprite* sprite, Vec2 velocity, float spin, int sortingOrder) {
    field = &owner;
    visual = Node::Create("Visual", &GetNode())->Add<SpriteRenderer>();
    visual->SetSprite(sprite);
    visual->SetOrder(sortingOrder);
    auto* box = GetNode().Add<BoxCollider>();
    const Rect bounds = sprite->Bounds();
    box->size = bounds.Size();
    box->offset = bounds.Centre();
    body = GetNode().Add<Body>();
    body->OnContact.Add(this, &TitleCutleryBody::Hit);
    SetMotion(velocity, spin);
}

void TitleCutleryBody::SetMotion(Vec2 velocity, float spin) {
    // Ends any settling, so that the next physics step clamps to the drift limits again.
    throwSettleRemaining = 0;
    body->SetVelocity(ClampLinearVelocity(velocity));
    body->SetSpin(ClampAngularVelocity(spin));
}

// Changes the length and keeps the direction: (3, 4) has a speed of 5 and becomes (1.32, 1.76),
// which has 2.2. A piece that all but stands has no direction to keep and is sent to the right.
Vec2 TitleCutleryBody::ClampLinearVelocity(Vec2 velocity) {
    const float speed = velocity.Length();
    return speed < 0.0001f ? Vec2{MinimumLinearSpeed, 0} : velocity * (Clamp(speed, MinimumLinearSpeed, MaximumLinearSpeed) / speed);
}

// The sign survives, so -60 becomes -40. A spin close to zero starts again at 8, whatever its
// sign.
float TitleCutleryBody::ClampAngularVelocity(float spin) {
    const float speed = std::abs(spin);
    return speed < 0.0001f ? MinimumAngularSpeed : std::copysign(Clamp(speed, MinimumAngularSpeed, MaximumAngularSpeed), spin);
}

// --- The edges of the screen ---

Vec2 TitleCutleryBody::HalfSize() const {
    const Rect bounds = visual->WorldBounds();
    return bounds.Size() / 2;
}

Vec2 TitleCutleryBody::ClampPointTo(const Rect& area, Vec2 point) const {
    const Vec2 half = HalfSize(), middle = area.Centre();
    const auto clamp = [](float at, float low, float high, float centre) { return low > high ? centre : Clamp(at, low, high); };
    return {clamp(point.x, area.x + half.x, area.Right() - half.x, middle.x), clamp(point.y, area.y + half.y, area.Top() - half.y, middle.y)};
}

// After the screen shrank: inside again, and on its way inwards.
void TitleCutleryBody::RehomeInside(const Rect& area) {
    // A push that is almost nothing ends the method, so pieces already inside keep their motion.
    const Vec2 from = body->Position(), to = ClampPointTo(area, from), push = to - from;
    if (push.Length() <= 0.001f) return;
    body->Place(to, body->Angle());
    if (dragging) return;
    Vec2 velocity = body->Velocity();
    // A negative product means that the piece moves against the push, back towards the edge. Each
    // axis is turned on its own, so the speed stays the same.
    if (push.x * velocity.x < 0) velocity.x = -velocity.x;
    if (push.y * velocity.y < 0) velocity.y = -velocity.y;
    body->SetVelocity(velocity);
}

// --- In the player's hand ---

void TitleCutleryBody::Grab(Vec2 worldPoint) {
    // Kept for a release without a fling, after which the piece drifts on as before.
    motionBeforeDrag = body->Velocity();
    spinBeforeDrag = body->Spin();
    throwSettleRemaining = 0;
    dragging = true;
    body->SetHeld(true);
    body->SetVelocity({});
    body->SetSpin(0);
    dragTarget = worldPoint;
}

float TitleCutleryBody::ThrowSpin(Vec2 velocity) {
    // A throw of (-2, 3) gives 42 + 48 = 90 degrees a second. One of (1, 2) gives 4, which is too
    // slow and is raised to 8.
    const float spin = Clamp(14 * velocity.y - 24 * velocity.x, -MaximumThrowAngularSpeed, MaximumThrowAngularSpeed);
    return std::abs(spin) < MinimumAngularSpeed ? spin < 0 ? -MinimumAngularSpeed : MinimumAngularSpeed : spin;
}

void TitleCutleryBody::Throw(Vec2 throwVelocity) {
    if (!dragging) return;
    dragging = false;
    // The last target may have come after the last physics step, so the piece is put there before
    // it flies off.
    body->Place(dragTarget, body->Angle());
    body->SetHeld(false);
    const float speed = throwVelocity.Length();
    // Also the way out for a release that passes no velocity.
    if (speed < 0.01f) return SetMotion(motionBeforeDrag, spinBeforeDrag);
    const Vec2 velocity = throwVelocity * (Clamp(speed, MinimumLinearSpeed, MaximumThrowSpeed) / speed);
    body->SetVelocity(velocity);
    body->SetSpin(ThrowSpin(velocity));
    // While this runs, PhysicsStep calls Settle instead of SetMotion, which would cut the throw to
    // the drift limit at once.
    throwSettleRemaining = ThrowSettleDuration;
}

void TitleCutleryBody::PhysicsStep() {
    if (dragging) body->MoveTo(dragTarget, body->Angle());
    else if (throwSettleRemaining > 0) Settle();
    else SetMotion(body->Velocity(), body->Spin());
}

// A throw slows down to the usual drift.
void TitleCutleryBody::Settle() {
    const float dt = std::max(0.f, Time::PhysicsRealStep());
    // (6 - 2.2) / 0.5 takes off 7.6 units a second for each second, and the spin loses 240 degrees
    // likewise. Even the fastest throw is thus down to the limits when the time is up.
    const float slower = (MaximumThrowSpeed - MaximumLinearSpeed) / ThrowSettleDuration * dt;
    const float calmer = (MaximumThrowAngularSpeed - MaximumAngularSpeed) / ThrowSettleDuration * dt;
    const Vec2 velocity = body->Velocity();
    const float speed = velocity.Length(), spin = body->Spin();
    if (speed > MaximumLinearSpeed) body->SetVelocity(velocity * (MoveTowards(speed, MaximumLinearSpeed, slower) / speed));
    if (std::abs(spin) > MaximumAngularSpeed) body->SetSpin(std::copysign(MoveTowards(std::abs(spin), MaximumAngularSpeed, calmer), spin));
    throwSettleRemaining = std::max(0.f, throwSettleRemaining - dt);
    // Settling only lowers speeds; this last call also raises those that are below the minimum.
    if (throwSettleRemaining == 0) SetMotion(body->Velocity(), body->Spin());
}

// --- Hits ---

void TitleCutleryBody::Hit(const Body::Contact& contact) {
    const float speed = contact.relativeVelocity.Length();
    if (speed < MinimumImpactSpeed) return;
    // Turns the normal back by the piece's own angle to find which of its sides was hit. On a
    // piece turned by 90 degrees, a normal of (1, 0) becomes (0, -1), so its height is squeezed.
    const float angle = -GetNode().Angle() * DegToRad;
    const Vec2 n = contact.normal, local{n.x * std::cos(angle) - n.y * std::sin(angle), n.x * std::sin(angle) + n.y * std::cos(angle)};
    // What is left of a running squeeze fades with the square of the time left: a full one, half
    // over, still counts 0.25. The stronger of the two goes on, so a light touch can't cut a hard
    // hit short.
    const float rest = 1 - Clamp01(impact.elapsed / ImpactDuration), left = impact.active ? impact.strength * rest * rest : 0;
    const float strength = Clamp01((speed - MinimumImpactSpeed) / (FullImpactSpeed - MinimumImpactSpeed));
    impact = {true, std::abs(local.x) >= std::abs(local.y), 0, std::max(strength, left)};
    if (field) field->TryPlayImpact(speed);
}

Vec2 TitleCutleryBody::EvaluateImpactScale(bool compressX, float strength, float time) {
    constexpr float compression = 0.16f, stretch = 0.1f, steps = 32;
    const float t = Clamp01(time), s = Clamp01(strength);
    if (t >= 1) return {1, 1};
    // One and a half swings that die away. A third of the way through, the cosine is -1, so the
    // squeezed side is for a moment longer than usual.
    const float swing = (1 - t) * (1 - t) * std::cos(3 * Pi * t);
    // Scales move in steps of 1/32. A full hit starts at 0.84 along, which becomes 27/32, and at
    // 1.1 across, which becomes 35/32.
    const float along = Round((1 - compression * s * swing) * steps) / steps, across = Round((1 + stretch * s * swing) * steps) / steps;
    return compressX ? Vec2{along, across} : Vec2{across, along};
}

void TitleCutleryBody::EndImpact() {
    impact = {};
    if (visual) visual->GetNode().SetLocalScale(1.f);
}

// Its picture keeps to the title's pixels.
void TitleCutleryBody::LateUpdate() {
    const Vec3 at = GetNode().Position();
    // Only the picture is snapped; the body keeps its exact place, so slow drifting isn't lost to
    // rounding.
    visual->GetNode().SetPosition({TitleLayout::SnapSpriteCenter(at.XY(), visual->GetSprite()->PixelRect().Size()), at.z});
    if (!impact.active) return;
    impact.elapsed += std::max(0.f, Time::RealDelta());
    if (impact.elapsed >= ImpactDuration) return EndImpact();
    visual->GetNode().SetLocalScale(EvaluateImpactScale(impact.compressesX, impact.strength, impact.elapsed / ImpactDuration));
}

} // namespace Marrowvane
