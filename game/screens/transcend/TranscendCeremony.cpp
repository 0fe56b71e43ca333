#include "transcend/TranscendCeremony.h"

#include "engine/core/Scene.h"
#include "Scenes.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "companion/TutorialSpot.h"
#include "input/GameCursor.h"
#include "kit/UiScale.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "progression/VoidDoors.h"
#include "title/transition/TiledSceneTransition.h"
#include "transcend/TranscendCeremonySounds.h"
#include "transcend/stage/TranscendSettle.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {
namespace {

constexpr float LongestStep = 0.1f, SoundFade = 0.3f;

// One that the player opened in the very moment of a door's goal has to be closed first.
bool WindowWaits() {
    return Moment::OverTree() || TutorialSpot::Blocking() || Moment::Is(Moment::StoryPicture) || Moment::Is(Moment::Curtain);
}

} // namespace

TranscendCeremony::TranscendCeremony() = default;
TranscendCeremony::~TranscendCeremony() = default;

void TranscendCeremony::Ensure() {
    if (Instance) return;
    Node* node = Node::Create("[Transcend] Ceremony");
    node->KeepOverLoads();
    node->Add<TranscendCeremony>();
}

void TranscendCeremony::Created() {
    if (Instance && Instance != this) return Destroy(&GetNode());
    Instance = this;
    sounds = GetNode().Add<TranscendCeremonySounds>();
    sceneLoadedAt = Time::Real();
    Scenes::OnLoaded.Add(this, &TranscendCeremony::SceneLoaded);
    UiScale::Resized.Add(this, &TranscendCeremony::ScreenResized);
    UiScale::InsetsChanged.Add(this, &TranscendCeremony::InsetsChanged);
}

void TranscendCeremony::Destroyed() {
    TimeDirector::Resume(this);
    settle.reset();
    CloseStage();
}

bool TranscendCeremony::InGameplay() { return IsGameplayScene(Scenes::Active()); }

bool TranscendCeremony::VoidMenuReady() {
    return Now() == Mode::Void && Instance->stage && Instance->stage->Void() && !Instance->stage->Void()->ConfirmOpen() && !TiledSceneTransition::IsRunning();
}

// --- One frame ---

void TranscendCeremony::Update() {
    closed.clear();
    const double vt = Time::Real();
    const float dt = Time::RealStep(LongestStep);
    switch (mode) {
        case Mode::Idle: TickIdle(); break;
        case Mode::Hold: TickHold(dt); break;
        case Mode::Stamp: TickStamp(); break;
        case Mode::In: TickIn(dt, vt); break;
        case Mode::Void: TickVoid(dt, vt); break;
        case Mode::Out: TickOut(dt, vt); break;
        case Mode::Reload: TickReload(); break;
        case Mode::Reveal: TickReveal(dt); break;
        case Mode::Peek: TickPeek(dt, vt); break;
    }
    if (stage) stage->TickToast();
    HideCursor();
}

// The hand has nothing to do while the player only watches. Whoever ends with the old scene may have shown it again.
void TranscendCeremony::HideCursor() {
    const bool watches = mode == Mode::In || (mode == Mode::Out && outCommitted) || mode == Mode::Reload || mode == Mode::Reveal;
    if (std::exchange(cursorHidden, watches) || watches) GameCursor::Hidden = watches;
}

// Keeps the cycle's clock, and looks for what may begin by itself.
void TranscendCeremony::TickIdle() {
    constexpr double Settled = 0.1;  // seconds after a load
    if (!InGameplay()) return;
    if (!TimeDirector::IsPaused()) TranscendSystem::TickCycle(Time::RealDelta());
    if (TranscendSystem::ResumeVoidPending && SkillTreeWindow::Instance && Time::Real() - sceneLoadedAt > Settled) ResumeVoid();
    else if (GoalReached()) BeginClear();
    else if (VoidDoors::AnnouncePending) TryAnnounceDoor();
}

bool TranscendCeremony::GoalReached() { return VoidDoors::GoalReached && InGameplay() && !Moment::Is(Moment::TestRoom) && !WindowWaits(); }

// Only the new cycle's own scene is a part of the journey. In any other one it ends, and the save remembers how far it had come.
void TranscendCeremony::SceneLoaded(Scene*) {
    sceneLoadedAt = Time::Real();
    if (mode == Mode::Idle || (mode == Mode::Reload && InGameplay())) return;
    for (int voice = 0; voice < TranscendCeremonySounds::VoiceCount; ++voice) sounds->FadeOut(TranscendCeremonySounds::Voice(voice), SoundFade);
    End();
}

void TranscendCeremony::End() {
    settle.reset();
    CloseStage();
    mode = Mode::Idle;
    holding = outHolding = outCommitted = voidRebuild = menuFrozen = false;
    sounds->EndLoop(SoundFade);
    TimeDirector::Resume(this);
}

// --- The stage ---

void TranscendCeremony::NewStage() {
    CloseStage();
    stage = std::make_unique<TranscendStage>();
    stage->OnDown = [this](Vec2 screen) { OnStageDown(screen); };
}

void TranscendCeremony::CloseStage() {
    if (!stage) return;
    stage->Close();
    closed.push_back(std::move(stage));
}

void TranscendCeremony::OnStageDown(Vec2 screen) {
    if (mode == Mode::Void || mode == Mode::Peek) stage->Void()->OnDown(screen, Time::Real());
    else if (mode == Mode::In) Skip();
}

} // namespace Marrowvane
