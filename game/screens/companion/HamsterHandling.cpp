// Petting the hamster, lifting it out of its pot, and what happens when it is let go.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointer.h"
#include "engine/picture/Camera.h"
#include "audio/AudioPool.h"
#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "cutlery/CutleryInstance.h"
#include "effects/PokeFx.h"
#include "input/PointerSource.h"

namespace Marrowvane {

namespace {

constexpr float Gravity = 720;  // canvas units a second, each second
constexpr float HangFps = 8, Volume = 0.28f;
constexpr Vec2 Scruff{32.5f, 12.5f};  // in pixels of its cell

bool ByHand(const PointerEvent& event) { return event.button == 0; }

} // namespace

void HamsterCompanion::PlaySound(Clip* clip, float strength, float pitch) {
    if (AudioPool::Instance) AudioPool::Instance->Play(clip, Volume * strength, AudioPool::Channel::UI, {.pitch = pitch});
}

// A run counts only when it follows a drop; Land sets that flag, so the answer stays true from
// lifting through the run home.
bool HamsterCompanion::Handled() const {
    return built && (motion == HamsterMotion::Hanging || motion == HamsterMotion::Falling || (motion == HamsterMotion::Running && run.afterDrop));
}

// --- Petting ---

void HamsterCompanion::PointerClick(PointerEvent& event) {
    constexpr double secondBounce = 0.22;
    if (!ByHand(event) || !built) return;
    // Comes before the test of Scripted and motion, so petting is still answered while the hamster
    // is shown as departed.
    if (departedShown) return PettedAway();
    if (Scripted || motion != HamsterMotion::Idle) return;
    petSpring.Kick(170);
    PlaySound(boing, 1);
    secondBounceAt = Time::Real() + secondBounce;
    // The stock line is spoken only when nothing has subscribed to Petted; the signal itself goes
    // out either way.
    if (Petted.Empty()) Say("hamster.touch", 1.8f);
    Petted();
}

// --- In the hand ---

bool HamsterCompanion::ReadPointer(const PointerEvent& event) { return ScreenToLocal(*artRoot, event.position, pointer); }

void HamsterCompanion::BeginDrag(PointerEvent& event) {
    // ReadPointer stands last because it writes `pointer`; a refused drag leaves the old value
    // alone.
    if (!ByHand(event) || !built || departedShown || Scripted || motion != HamsterMotion::Idle || !ReadPointer(event)) return;
    StepOut();
    motion = HamsterMotion::Hanging;
    animationTime = 0;
    // A second bounce still due from petting must not outlast the lift, and the spring starts
    // afresh for the same reason.
    secondBounceAt.reset();
    petSpring = UiSpring(SpringPreset::Pop);
    if (!DiVirDialog::Talking()) DiVirDialog::Hide();
    speechUntil = 0;
    // Must come before PlaceHandAtPointer: ToArt goes through the visual's transform, so a scale
    // left squashed by petting would put the scruff in the wrong place.
    frame.visual->SetLocalScale(visualScale);
    PlaceHandAtPointer();
    UpdateShadow();
    PlaySound(liftClip, 0.8f);
    Lifted();
}

void HamsterCompanion::Drag(PointerEvent& event) {
    if (!ByHand(event) || motion != HamsterMotion::Hanging || !ReadPointer(event)) return;
    PlaceHandAtPointer();
    UpdateShadow();
}

void HamsterCompanion::EndDrag(PointerEvent& event) {
    if (!ByHand(event) || motion != HamsterMotion::Hanging) return;
    // Takes in the last pointer position before the fall. If it can't be read, the hamster falls
    // from where it last hung.
    Drag(event);
    BeginFall();
}

// The scruff stays between the fingers, whichever picture shows.
void HamsterCompanion::PlaceHandAtPointer() {
    // At 0.3 s, 0.3 * 8 = 2.4 gives frame 2; the remainder makes the frames loop. hangFrames must
    // not be empty.
    hamsterImage->SetSprite(hangFrames[std::size_t(animationTime * HangFps) % hangFrames.size()]);
    // Moves by the gap between pointer and scruff, both in the art's space. With the scruff at
    // (10, 5) and the pointer at (13, 9) the hamster shifts by (3, 4).
    hamster->SetAnchoredPosition(hamster->AnchoredPosition() + pointer - frame.ToArt(Scruff));
}

void HamsterCompanion::StepHanging(float dt) {
    if (!PointerSource::Held()) return BeginFall();  // nobody told that the drag has ended
    animationTime += dt;
    PlaceHandAtPointer();
}

// --- Down and home ---

void HamsterCompanion::BeginFall() {
    PlaySound(releaseClip, 0.7f);
    UpdateShadow();
    // Measured before the first falling step, while the hamster is still at the height where it
    // was held.
    releasedShadowOffset = shadow.Centre() - hamster->AnchoredPosition();
    motion = HamsterMotion::Falling;
    fallTravel = fallSpeed = 0;
}

void HamsterCompanion::StepFalling(float dt) {
    fallSpeed += Gravity * dt;
    // The last step is cut to what is left, so a long frame can't carry the hamster below
    // DropHeight. From rest, a frame of 0.1 s gives speed 72 and a step of 7.2.
    const float step = std::min(DropHeight - fallTravel, fallSpeed * dt);
    hamster->SetAnchoredPosition(hamster->AnchoredPosition() - Vec2{0, step});
    fallTravel += step;
    if (fallTravel >= DropHeight) Land();
}

void HamsterCompanion::Land() {
    BeginRun(seat, true, nullptr, true);
    run.afterDrop = true;
    PlaySound(landClip, 0.9f);
    Landed();
}

// Whatever stands where the feet pass is bowled over to its side.
void HamsterCompanion::KnockForks(Vec2 runDirection) {
    constexpr Vec2 feet{33, 37}, reach{13, 11};  // in pixels of its cell
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const auto toWorld = [&](Vec2 pixel) { return camera->ScreenToWorld(artRoot->ToWorld(frame.ToArt(pixel))); };
    const Vec2 at = toWorld(feet);
    // World size of one cell pixel, taken from two neighbouring pixels so that the reach follows
    // the camera's zoom. At 0.05 units a pixel the reach is 0.65 across and 0.55 up or down.
    const float pixel = std::abs(toWorld(feet + Vec2{1, 0}).x - at.x);
    for (std::size_t i = 0; i < CutleryInstance::Active.size(); ++i) {
        CutleryInstance* piece = CutleryInstance::Active[i];
        const Vec2 place = piece->GetNode().Position().XY(), away = place - at;
        if (!piece->IsGrounded() || std::abs(away.x) > reach.x * pixel || std::abs(away.y) > reach.y * pixel) continue;
        // Takes away the part along the run, which needs runDirection to have length 1. Running
        // {1, 0} with a piece at {0.3, 0.2} leaves {0, 0.2}, so the hop goes towards {0.5, 1}.
        Vec2 side = away - runDirection * Dot(runDirection, away);
        // A piece straight ahead has no side to speak of, and normalizing almost nothing would
        // give no usable direction, so chance picks left or right.
        if (side.SqrLength() < 1e-6f) side = Vec2{-runDirection.y, runDirection.x} * (chance.Below(2) ? -1.f : 1.f);
        // A piece that refuses the hop is neither counted nor given an effect.
        if (!piece->TryHop(HopSource::Minion, runDirection * 0.5f + side.Normalized())) continue;
        ++run.knocked;
        if (PokeFx::Instance) PokeFx::Instance->Emit(place, 1, false);
    }
}

} // namespace Marrowvane
