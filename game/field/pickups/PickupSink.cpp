/*
 * Turns arrivals into small hops of the node. Punch just counts; LateUpdate gathers the count into
 * a kick at most once per MinInterval and adds the spring's lift to the resting place until it
 * settles. PutBack then restores that place, as does Disabled in mid-hop.
 */
#include "pickups/PickupSink.h"

#include <numbers>

namespace Marrowvane {

// With this speed the spring, which swings at 8 Hz, lifts the counter by one canvas unit.
static constexpr float KickPerUnit = 2 * Pi * 8 * std::numbers::e_v<float>;

void PickupSink::Punch() {
    ++pending;
    Punched();
}

void PickupSink::LateUpdate() {
    Node& node = GetNode();
    if (!node.HasRect()) return;
    const double now = Time::Real();
    if (pending > 0 && now - lastKick >= MinInterval) {
        const int texels = std::min(std::exchange(pending, 0), MaxLiftTexels);
        lastKick = now;
        // Read just at rest; taken in mid-hop, the lifted place would become the base and the
        // counter would creep away.
        if (!moving) basePosition = node.AnchoredPosition();
        moving = true;
        lift.Kick(float(texels) * UiMotion::Texel * KickPerUnit * UiMotion::Impulse(false));
    }
    if (!moving) return;

    lift.Step(UiMotion::FrameStep());
    if (lift.Resting()) return PutBack();
    const Vec2 place = basePosition + Vec2{0, UiMotion::Snap(lift.Value)};
    if (place != node.AnchoredPosition()) node.SetAnchoredPosition(place);
}

void PickupSink::PutBack() {
    GetNode().SetAnchoredPosition(basePosition);
    moving = false;
}

void PickupSink::Disabled() {
    if (moving) PutBack();
    pending = 0;
    lift = UiSpring(SpringPreset::Snap);
}

} // namespace Marrowvane
