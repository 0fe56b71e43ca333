/*
 * Turns the pointer into grabbing, carrying and throwing one piece at a time. A press picks the
 * piece whose centre is nearest, each frame of the hold gives it a new target and the hand a new
 * sample, and letting go asks the hand for the velocity of the throw. A scene transition, lost
 * focus or a pause on mobile releases with no velocity, after which the piece takes up its former
 * drift.
 */
#include "title/art/TitleCutleryInteractor.h"

#include "engine/canvas/Pointer.h"
#include "engine/device/Input.h"
#include "platform/Platform.h"
#include "title/transition/TiledSceneTransition.h"

namespace Marrowvane {

// --- The hand ---

void TitleCutleryInteractor::Hand::Add(Vec2 position, double time) {
    Vec2 step;
    // Measured before the new sample is stored, while Back(0) is still the previous one. Samples
    // within a millisecond give no step, which would come out far too large.
    if (count > 0 && time - Back(0).time > 0.001) step = (position - Back(0).position) / float(time - Back(0).time);
    samples[std::size_t(head)] = {position, time};
    head = (head + 1) % int(samples.size());
    count = std::min(count + 1, int(samples.size()));
    if (step.Length() < MeaningfulThrowSpeed) return;
    const Vec2 recent = RecentVelocity();
    lastMeaningful = recent.Length() >= MeaningfulThrowSpeed ? recent : step;
    lastMeaningfulTime = time;
}

Vec2 TitleCutleryInteractor::Hand::RecentVelocity() const {
    // Goes back as far as the window of 0.14 seconds allows: 0.7 units in that time make 5 units a
    // second. A span of 0.01 seconds or less counts as no movement.
    int oldest = 0;
    while (oldest + 1 < count && Back(0).time - Back(oldest + 1).time <= ThrowSampleWindow) ++oldest;
    const double span = Back(0).time - Back(oldest).time;
    return span > 0.01 ? (Back(0).position - Back(oldest).position) / float(span) : Vec2{};
}

Vec2 TitleCutleryInteractor::Hand::ThrowVelocity() const {
    if (count == 0) return {};
    Vec2 velocity = RecentVelocity();
    // Samples of a resting hand pull the recent velocity down. The last real movement wins if it
    // is faster and at most 0.18 seconds old.
    if (Back(0).time - lastMeaningfulTime <= ThrowMemoryWindow && lastMeaningful.Length() > velocity.Length()) velocity = lastMeaningful;
    const float speed = velocity.Length();
    if (speed < MeaningfulThrowSpeed) return {};
    return speed > TitleCutleryBody::MaximumThrowSpeed ? velocity * (TitleCutleryBody::MaximumThrowSpeed / speed) : velocity;
}

// --- What it does ---

void TitleCutleryInteractor::Created() {
    camera = Camera::Main();
    field = Get<TitleCutleryField>();
}

void TitleCutleryInteractor::Update() {
    if (TiledSceneTransition::IsRunning()) return Release({});
    if (!camera || !field) return;
    const Vec2 point = camera->ScreenToWorld(Input::MousePosition());
    // Grabs where the click took place; Carry then brings the piece to where the pointer is now,
    // in the same frame.
    if (Input::MouseDown() && !Pointers::PressedCanvas()) TryGrab(camera->ScreenToWorld(Input::ClickPosition()));
    if (!active) return;
    if (Input::MouseHeld() || Input::MouseUp()) Carry(point);
    if (Input::MouseUp()) Release(hand.ThrowVelocity());
}

void TitleCutleryInteractor::TryGrab(Vec2 point) {
    TitleCutleryBody* nearest = nullptr;
    float least = 0;
    for (BoxCollider* collider : Physics::At(point)) {
        auto* piece = collider->GetNode().InParents<TitleCutleryBody>();
        if (!piece) continue;
        const float away = Distance(piece->GetNode().Position().XY(), point);
        // Where pieces overlap, the nearest centre wins, and the first one found in a tie.
        if (nearest && away >= least) continue;
        nearest = piece;
        least = away;
    }
    if (!nearest) return;
    active = nearest;
    // Keeps the grip where the player took hold, so the centre doesn't jump to the pointer.
    grabOffset = nearest->GetNode().Position().XY() - point;
    nearest->Grab(nearest->ClampPointTo(field->VisibleRect(), point + grabOffset));
    hand.Clear();
    hand.Add(point + grabOffset, Time::Real());
}

// The piece stays on the screen; the hand is measured also beyond.
void TitleCutleryInteractor::Carry(Vec2 point) {
    const Vec2 target = point + grabOffset;
    active->DragTo(active->ClampPointTo(field->VisibleRect(), target));
    hand.Add(target, Time::Real());
}

void TitleCutleryInteractor::Release(Vec2 velocity) {
    if (active) active->Throw(velocity);
    active = nullptr;
}

void TitleCutleryInteractor::Paused(bool paused) {
    if (paused && Platform::IsMobile()) Release({});
}

} // namespace Marrowvane
