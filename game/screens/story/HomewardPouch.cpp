// The seed at the end of the road, the pot that waits for it, and how the hamster takes it home.

#include "story/HomewardDirector.h"

#include "engine/core/Assets.h"
#include "engine/core/Ease.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Particles.h"
#include "engine/picture/Renderer.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "boons/BoonCardOverlay.h"
#include "companion/HamsterCompanion.h"
#include "cutlery/CutleryInstance.h"
#include "effects/NumberPopup.h"
#include "effects/ScreenFx.h"
#include "hud/LevelHpBarController.h"
#include "hud/PotAscend.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "kit/UiSfx.h"
#include "landing/LandingSpecials.h"
#include "persistence/PlayLog.h"
#include "platform/ProceduralClips.h"
#include "platform/TimeDirector.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "story/homeward/HomewardActors.h"
#include "story/homeward/HomewardField.h"
#include "story/homeward/HomewardInvitation.h"
#include "story/homeward/HomewardVeil.h"

namespace Marrowvane {
namespace {

constexpr int FieldOrder = -990;
constexpr double InviteAfterResume = 5;  // so much of the wait is over
constexpr float DimSeconds = 4, PullSeconds = 2.5f, TakeSeconds = 0.3f, PushSeconds = 1.3f, HoleAtEnd = 18;
constexpr float HushedAt = 0.18f;   // of the pull: by then the field is empty
constexpr float WalkLimit = 6;
constexpr Vec2 StandBeside{-86, -18};  // the seed, in canvas units, where its feet are
constexpr float FieldAfter = 0.4f;     // how dark it stays

} // namespace

void HomewardDirector::EnterSeed(int index, bool resumed) {
    LevelHpBarController::DoorChipHidden = true;
    VoidDoors::SetHomeward(AtSeed, index, 0);
    level->EnterSeed();
    ShowSeedField(!resumed);
    if (BoonCardOverlay::Instance) BoonCardOverlay::Instance->HideForHomeward();
    if (HotTime::Instance) HotTime::Instance->ClearNow();  // whatever is out on the field goes with it
    if (FlipSword::Instance) FlipSword::Instance->ClearNow();
    if (ScreenFx::Instance) ScreenFx::Instance->ClearAll();  // what the road had to tell doesn't speak into the silence
    Enter(Phase::Seed);
    if (resumed) phaseAt -= InviteAfterResume;
    PlayLog::RecordEvent(fmt::format("homeward.seed.{}", index + 1), float(TranscendSystem::State.cycleSeconds));
}

void HomewardDirector::ShowSeedField(bool animate) {
    const Rect play = PlayfieldBounds::PlayfieldRect;
    if (!field) field = std::make_unique<HomewardField>(HomewardVeil::InView(), play, play.Centre(), FieldOrder);
    field->SetVisible(true);
    shellRevealing = animate && !UiMotion::Off();
    shellAt = Clock();
    field->Shell(shellRevealing ? 0 : 1);
}

// The field is made anew for the view, with the seed in its place.
void HomewardDirector::ScreenResized() {
    hamsterMoves = true;  // in the next frame, when the pot stands in its new place
    if (!field) return;
    const Vec2 before = field->SeedPlace();
    field.reset();
    ShowSeedField(false);
    seedAt += field->SeedPlace() - before;
}

void HomewardDirector::TickSeedField() {
    if (!shellRevealing || !field) return;
    const float progress = Since(shellAt, 1);
    field->Shell(progress);
    shellRevealing = progress < 1;
}

// --- The invitation ---

void HomewardDirector::BeginInvite() {
    Enter(Phase::Invite);
    if (HamsterCompanion::Instance) HamsterCompanion::Instance->Scripted = true;
    veil->LiftPot();
    veil->ThinOut();
    veil->Fade({1, 1, 1}, DimSeconds);
    invitation->Begin(PotAscend::Instance ? PotAscend::Instance->SpotRect() : nullptr);
    PotAscend::HoldReady = true;
    veil->StartDrone();
    WarmFarewell();
    actors->WarmUp();
}

// So that the first piece that leaves doesn't make the game stutter.
void HomewardDirector::WarmFarewell() const {
    if (CutleryInstance::Active.empty() || !CutleryInstance::Active[0]->visualRenderer) return;
    if (Material* material = CutleryInstance::FarewellMaterialFor(CutleryInstance::Active[0]->visualRenderer->GetMaterial())) Picture::WarmUp(*material);
}

void HomewardDirector::OnPotHeld() {
    if (phase != Phase::Invite) return;
    PotAscend::HoldReady = false;
    Enter(Phase::Pouch);
    if (TouchBrushes::Active()) TouchHaptics::Event(HapticEvent::HomewardConfirm);
    StartRoutine(Pouch());
}

// --- The hamster takes the seed; the game stands still meanwhile ---

Routine HomewardDirector::Pouch() {
    TimeDirector::Pause(this);
    veil->StopDrone();
    invitation->End();
    co_await RealSeconds(0.5);
    if (!field) ShowSeedField(false);
    actors->Capture();
    co_await ShrinkSeed();
    co_await WalkToSeed();
    co_await TakeSeed();
    co_await WalkHome();
    co_await OpenField();
}

// It shrinks from a skin that fills the field to a seed that fits into a cheek, and ash rises.
Routine HomewardDirector::ShrinkSeed() {
    const double start = Clock();
    bool emptied = false;
    for (float t = 0; t < 1;) {
        t = Since(start, PullSeconds);
        const float ash = Ease::InOutQuad(t);
        seedAt = field->SeedPlace();
        seedZoom = std::exp((1 - ash) * std::log(HomewardSeedArt::ShellZoom));
        const float grain = Clamp01((seedZoom / HomewardSeedArt::ShellZoom - 0.85f) / 0.15f);
        field->Void({seedAt, seedZoom, ash * HomewardSeedArt::TiltEnd, grain}, ash);
        actors->Fade(Clamp01(t / HushedAt));
        veil->HoldField(1 - ash);
        if (t >= HushedAt && !std::exchange(emptied, true)) {
            if (NumberPopup::Instance) NumberPopup::Instance->ClearNow();
            for (ParticleSystem* particles : FindAll<ParticleSystem>()) particles->Clear(true);
            actors->HideOthers(&GetNode(), field->Root());
            if (LandingSpecials::Instance) LandingSpecials::Instance->ClearNow();
        }
        if (t < 1) co_await NextFrame();
    }
    seedZoom = 1;
}

void HomewardDirector::DrawVoid() {
    if (field) field->Void({seedAt, seedZoom, HomewardSeedArt::TiltEnd, 0}, 1);
    actors->Fade(1);
}

Vec2 HomewardDirector::BesideSeed() const {
    return HamsterCompanion::FieldCentreOnScreen() + StandBeside * UiScale::ScreenPerCanvas() - HamsterCompanion::Instance->FeetFromCenterScreen();
}

Routine HomewardDirector::KeepVoid(float seconds) {
    for (const double end = Clock() + double(seconds); Clock() < end;) {
        DrawVoid();
        co_await NextFrame();
    }
}

Routine HomewardDirector::WalkToSeed() {
    if (HamsterCompanion::Instance) {
        co_await WalkHamster(&HomewardDirector::BesideSeed, WalkLimit);
        if (HamsterCompanion::Instance) HamsterCompanion::Instance->Face(true);
    }
    co_await KeepVoid(0.36f);
}

// Leads it to a point of the screen, or home, and waits for it, though not for ever.
Routine HomewardDirector::WalkHamster(Place to, float longest) {
    HamsterCompanion* hamster = HamsterCompanion::Instance;
    if (!hamster) co_return;
    hamsterPlace = to;
    const auto arrived = std::make_shared<bool>(false);
    const std::function<void()> arrive = [arrived] { *arrived = true; };
    if (to) hamster->WalkToScreen((this->*to)(), arrive, true);
    else hamster->WalkHome(arrive, true);
    for (const double end = Clock() + double(longest); !*arrived && Clock() < end;) {
        if (phase == Phase::Pouch) DrawVoid();
        co_await NextFrame();
    }
}

// Where it was led to is elsewhere on another screen. What it has laid down before its feet comes along.
void HomewardDirector::MoveHamster() {
    HamsterCompanion* hamster = HamsterCompanion::Instance;
    if (!std::exchange(hamsterMoves, false) || !hamsterPlace || !hamster || !hamster->HamsterRect()) return;
    const Vec2 before = hamster->HamsterRect()->AnchoredPosition();
    hamster->StayWith((this->*hamsterPlace)());
    if (droppedSeed) droppedSeed->GetNode().SetAnchoredPosition(droppedSeed->GetNode().AnchoredPosition() + hamster->HamsterRect()->AnchoredPosition() - before);
}

Vec2 HomewardDirector::OnHamster(Vec2 pixel) {
    const auto corners = HamsterCompanion::Instance->VisualRect()->WorldCorners();
    return corners[0] + ((corners[3] - corners[0]) * pixel.x + (corners[1] - corners[0]) * pixel.y) / HamsterFrame::Size;
}

Vec2 HomewardDirector::MouthOnField() const {
    const HamsterCompanion* hamster = HamsterCompanion::Instance;
    const Camera* camera = Camera::Main();
    return hamster && hamster->VisualRect() && camera ? field->PlaceOf(camera->ScreenToWorld(OnHamster(HamsterMouth))) : field->SeedPlace();
}

Routine HomewardDirector::TakeSeed() {
    const Vec2 from = seedAt, mouth = MouthOnField();
    const double start = Clock();
    for (float t = 0; t < 1;) {
        t = Since(start, TakeSeconds);
        const float way = t * t;
        seedAt = from + (mouth - from) * way - Vec2{0, 10 * std::sin(Pi * way)};
        seedZoom = t < 1 ? 1 - 0.6f * way : 0;
        DrawVoid();
        if (t < 1) co_await NextFrame();
    }
    static Ref<Clip> tok;
    if (!tok) tok = ProceduralClips::Pop(1800, 1100, 0.05f);
    UiSfx::Play(tok, 0.5f, 1, true);
    AddCheek();
    co_await KeepVoid(0.4f);
}

// The seed shows in its cheek until it is home.
void HomewardDirector::AddCheek() {
    Node* hamster = HamsterCompanion::Instance ? HamsterCompanion::Instance->VisualRect() : nullptr;
    if (!hamster) return;
    cheek = UiKit::MakeImage(hamster, "Cheek", Assets::Load<Sprite>("Art/Ending/cheek"), Color::White());
    cheek->takesPointers = false;
    cheek->GetNode().SetAnchor({0, 1});
    cheek->GetNode().SetSizeDelta(cheek->GetSprite() ? cheek->GetSprite()->PixelRect().Size() * HamsterTexel() : Vec2{});
    FollowCheek();
}

// Its face lies elsewhere when it runs.
void HomewardDirector::FollowCheek() {
    constexpr Vec2 standing{42, -34.5f}, running{28, -36.5f};
    if (cheek) cheek->GetNode().SetAnchoredPosition((HamsterCompanion::Instance->Walking() ? running : standing) * HamsterTexel());
}

float HomewardDirector::HamsterTexel() { return HamsterCompanion::Instance->VisualRect()->Size().x / HamsterFrame::Size; }

Routine HomewardDirector::WalkHome() {
    if (HamsterCompanion::Instance) HamsterCompanion::Instance->Face(false);
    co_await KeepVoid(0.1f);
    co_await WalkHamster(nullptr, WalkLimit);
}

// The void is pushed aside, and behind it lies the road back.
Routine HomewardDirector::OpenField() {
    const int start = std::max(0, VoidDoors::HomewardSeed() - 1);
    level->BeginHomewardReturn(start);
    const double from = Clock();
    for (float t = 0; t < 1;) {
        t = Since(from, PushSeconds);
        const float scale = std::exp(Ease::InOutQuad(t) * std::log(HoleAtEnd)), free = Clamp01(1.7f * t);
        field->Push(scale, free);
        actors->Reveal(field->HoleOf(scale), 1 - free);
        veil->HoldField(FieldAfter * t);
        if (t < 1) co_await NextFrame();
    }
    actors->Restore();
    actors->ShowOthers();
    field.reset();
    veil->LeaveField(FieldAfter);
    TimeDirector::Resume(this);
    BeginReturn(start, false);
}

} // namespace Marrowvane
