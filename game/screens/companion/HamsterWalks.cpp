// The hamster on its feet: the run home after a drop, and the walks on which guides lead it.

#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/sound/Sound.h"
#include "companion/HamsterCompanion.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {

namespace {

// Canvas units a second, and pictures a second.
constexpr float Calm = 270, CalmFps = 10, Brisk = 560, BriskFps = 16;
constexpr float ArrivalRadius = 0.5f;

} // namespace

// Out of the pot it passes before the shelf.
void HamsterCompanion::StepOut() { GetNode().MoveToFront(); }

void HamsterCompanion::BeginRun(Vec2 target, bool home, std::function<void()> onArrive, bool brisk) {
    StepOut();
    run = {.target = target, .home = home, .speed = brisk ? Brisk : Calm, .fps = brisk ? BriskFps : CalmFps, .onArrive = std::move(onArrive)};
    run.nextStepAt = 1 / run.fps;
    motion = HamsterMotion::Running;
    animationTime = 0;
    hamsterImage->SetSprite(runFrames[0]);
}

void HamsterCompanion::StepRunning(float dt) {
    animationTime += dt;
    hamsterImage->SetSprite(runFrames[std::size_t(animationTime * run.fps) % runFrames.size()]);
    const Vec2 at = hamster->AnchoredPosition(), way = run.target - at;
    const Vec2 direction = way.SqrLength() > 0.0001f ? way.Normalized() : Vec2{-1, 0};
    Face(way.x > 0);
    const float step = run.speed * dt;
    hamster->SetAnchoredPosition(way.Length() <= step ? run.target : at + direction * step);
    if (run.afterDrop) KnockForks(direction);

    if (Distance(hamster->AnchoredPosition(), run.target) <= ArrivalRadius) {
        if (run.home) return ReturnToPot();
        Stand(HamsterMotion::Standing, run.target);
        return FireArrive();
    }
    if (animationTime < run.nextStepAt) return;
    PlaySound(stepClip, 0.5f, run.steps % 2 ? 1.09f : 1);
    ++run.steps;
    run.nextStepAt = animationTime + 2 / run.fps;
    if (run.afterDrop) puffs.Kick(direction);
}

void HamsterCompanion::Stand(HamsterMotion still, Vec2 at) {
    motion = still;
    hamster->SetAnchoredPosition(at);
    frame.visual->SetLocalScale(visualScale);
    hamsterImage->SetSprite(restingSprite);
    shadow.Hide();
}

void HamsterCompanion::ReturnToPot() {
    if (std::exchange(run.afterDrop, false)) Bumped(run.knocked);
    idleLife.CancelHop();
    Stand(HamsterMotion::Idle, seat);
    FireArrive();
}

void HamsterCompanion::FireArrive() {
    if (const auto arrived = std::exchange(run.onArrive, nullptr)) arrived();
}

// --- For guides ---

// Where it must be anchored to have its middle at a point of the screen.
Vec2 HamsterCompanion::AnchoredForScreenCenter(Vec2 screen) const {
    return hamster->AnchoredPosition() + artRoot->ToLocal(screen) - artRoot->ToLocal(hamster->WorldRect().Centre());
}

void HamsterCompanion::PlaceAtScreen(Vec2 screen) {
    if (!built) return;
    StepOut();
    Stand(HamsterMotion::Standing, AnchoredForScreenCenter(screen));
}

void HamsterCompanion::WalkToScreen(Vec2 screen, std::function<void()> onArrive, bool brisk) {
    if (built) BeginRun(AnchoredForScreenCenter(screen), false, std::move(onArrive), brisk);
    else if (onArrive) onArrive();
}

void HamsterCompanion::WalkHome(std::function<void()> onArrive, bool brisk) {
    if (built) BeginRun(seat, true, std::move(onArrive), brisk);
    else if (onArrive) onArrive();
}

void HamsterCompanion::StayWith(Vec2 screen) {
    if (!built || run.home) return;
    const Vec2 at = AnchoredForScreenCenter(screen);
    if (motion == HamsterMotion::Running) run.target = at;
    else if (Distance(hamster->AnchoredPosition(), at) > ArrivalRadius) hamster->SetAnchoredPosition(at);
}

// Its pictures look to the left.
void HamsterCompanion::Face(bool right) {
    if (built) frame.visual->SetLocalScale({right ? -visualScale.x : visualScale.x, visualScale.y});
}

Vec2 HamsterCompanion::FeetFromCenterScreen() const {
    constexpr float soles = 45;
    return built ? artRoot->ToWorld(frame.ToArt({HamsterFrame::Size / 2.f, soles})) - hamster->WorldRect().Centre() : Vec2{};
}

float HamsterCompanion::HamsterHeightScreen() const { return built ? hamster->WorldRect().height : 0; }

Vec2 HamsterCompanion::FieldCentreOnScreen() {
    const Camera* camera = Camera::Main();
    return camera ? camera->WorldToScreen(PlayfieldBounds::PlayfieldRect.Centre()) : Screen::Size() / 2;
}

} // namespace Marrowvane
