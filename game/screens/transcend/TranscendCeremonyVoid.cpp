// The visit to the void, a look at it, and the way back into the next cycle.

#include "engine/core/Ease.h"
#include "engine/core/Preferences.h"
#include "engine/core/Scene.h"
#include "engine/device/Input.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "input/BackKey.h"
#include "input/PadCursor.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "persistence/SaveSystem.h"
#include "platform/TimeDirector.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "settings/SettingsOverlay.h"
#include "transcend/TranscendCeremony.h"
#include "transcend/TranscendCeremonySounds.h"
#include "transcend/stage/TranscendSettle.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {
namespace {

using Stage = TranscendStage;
using Sounds = TranscendCeremonySounds;

constexpr float LongAgo = 1.2f;  // the age of the debris where the player didn't see it fly

} // namespace

// --- The visit ---

void TranscendCeremony::ListenToVoid() {
    TranscendVoid& theVoid = *stage->Void();
    theVoid.OnOriginDown = [this] { BeginOutHold(); };
    theVoid.OnDoorEnter = theVoid.OnOriginLeave = [this] { LeaveNow(); };
    theVoid.OnSound = [this](std::string_view what) { sounds->PlayNamed(what); };
}

void TranscendCeremony::EnterVoid(double vt) {
    mode = Mode::Void;
    Preferences::SetInt(SeenKey, 1);
    sounds->StartLoop();
    TranscendVoid& theVoid = *stage->Void();
    if (theVoid.newSegment > 0 && !theVoid.newSegAt) theVoid.LightNewSegments(vt, false);
    theVoid.StartDepthRiseIfPending(vt);
    theVoid.gainAt = theVoid.pillOpenAt = vt;
    if (settle && settle->Summary()) {
        theVoid.rollAt = vt;
        theVoid.rollFrom = settle->ShownDust();
        settle->BeginSummary(theVoid.DustGlyphAt(), theVoid.SummaryAt());
    }
    theVoid.textsDirty = true;
    debrisAge = std::max(debrisAge, LongAgo);
    TickVoid(0, vt);
}

void TranscendCeremony::BuildVoidStage() {
    NewStage();
    stage->SetBlocking(true);
    stage->EnsureVoid();
    ListenToVoid();
    stage->UseVoidGrid();
    stage->Void()->RestTouchView();
    stage->Void()->pillOpenAt = Time::Real();
    mode = Mode::Void;
}

// The game was closed in the void. The scene is already that of the next cycle.
void TranscendCeremony::ResumeVoid() {
    TranscendSystem::ResumeVoidPending = false;
    BuildVoidStage();
    needsReload = false;
    debrisAge = LongAgo;
    TimeDirector::Pause(this);
    Sounds::Preload();
    sounds->StartLoop();
    TickVoid(0, Time::Real());
}

void TranscendCeremony::RebuildVoid() {
    voidRebuild = menuFrozen = false;
    settle.reset();
    BuildVoidStage();
    TickVoid(0, Time::Real());
}

void TranscendCeremony::ScreenResized() {
    if (!stage) return;
    if (mode == Mode::Peek) {
        ClosePeek();
        BeginPeek();
    } else if (mode == Mode::Void) {
        RebuildVoid();
    } else {
        voidRebuild = true;  // when the void opens
        stage->FillScreen();
    }
}

void TranscendCeremony::InsetsChanged() {
    if (!stage || !stage->Void() || voidRebuild) return;
    TranscendVoid& theVoid = *stage->Void();
    theVoid.OnInsetsChanged();
    if (settle) settle->Rebase(theVoid.DustGlyphAt(), theVoid.DustTextAt());
}

void TranscendCeremony::TickVoid(float dt, double vt) {
    if (voidRebuild) return RebuildVoid();
    TranscendVoid& theVoid = *stage->Void();
    theVoid.pillFill = theVoid.pillShut = 0;
    theVoid.menuOver = SettingsOverlay::OverStage();
    theVoid.Tick(vt);
    if (mode != Mode::Void) return;  // the player leaves
    if (theVoid.ConfirmOpen() || theVoid.GuideFrozen() || (theVoid.menuOver && menuFrozen)) return;
    menuFrozen = theVoid.menuOver;
    DrawVoid(dt, vt);
}

void TranscendCeremony::DrawVoid(float dt, double vt) {
    TranscendVoid& theVoid = *stage->Void();
    debrisAge += dt;
    theVoid.UpdateTexts(vt, true);
    stage->SetUiAlpha(1);
    stage->DrawVoidBack(vt, 1, debrisAge);
    theVoid.DrawTree(vt, -1);
    theVoid.DrawPanels(vt, 1);
    if (settle) settle->TickSummary(dt, stage->magnified && stage->Vb() ? *stage->Vb() : stage->Tb());
    stage->Upload();
}

// --- Only a look ---

bool TranscendCeremony::OpenPeek() {
    if (TranscendSystem::Count() == 0) return false;
    Ensure();
    return Instance->BeginPeek();
}

bool TranscendCeremony::BeginPeek() {
    if (mode != Mode::Idle || !SkillTreeWindow::PanelOpen()) return false;
    try {
        BuildVoidStage();
        TranscendVoid& theVoid = *stage->Void();
        theVoid.peek = true;
        theVoid.RestTouchView();
        theVoid.OnOriginDown = [this] { ClosePeek(); };
        theVoid.OnDoorEnter = theVoid.OnOriginLeave = nullptr;
        mode = Mode::Peek;
        debrisAge = LongAgo;
        TickPeek(0, Time::Real());
        return true;
    } catch (const std::exception& error) {
        Log::Exception(error);
        CloseStage();
        mode = Mode::Idle;
        return false;
    }
}

void TranscendCeremony::TickPeek(float dt, double vt) {
    if (dt > 0 && InGameplay() && !TimeDirector::IsPaused()) TranscendSystem::TickCycle(Time::RealDelta());
    const bool back = BackKey::Pressed();
    if (back) BackKey::Take();
    if (back || !SkillTreeWindow::PanelOpen()) return ClosePeek();
    stage->Void()->Tick(vt);
    if (mode == Mode::Peek) DrawVoid(dt, vt);
}

void TranscendCeremony::ClosePeek() {
    if (mode != Mode::Peek) return;
    mode = Mode::Idle;
    CloseStage();
}

// --- The way back ---

void TranscendCeremony::BeginOutHold() {
    if (mode != Mode::Void) return;
    BeginOut(0);
    finger = TouchBrushes::LatchNewest();
    sounds->Play(Sounds::Hold, "transcend_ohold");
}

void TranscendCeremony::LeaveNow() {
    if (mode == Mode::Void) BeginOut(Stage::OHold);
}

void TranscendCeremony::BeginOut(float from) {
    mode = Mode::Out;
    outT = from;
    outCommitted = from >= Stage::OHold;
    outHolding = !outCommitted;
    outSounded = false;
    stage->ResetForOut();
    TranscendVoid& theVoid = *stage->Void();
    theVoid.outHolding = true;
    if (!stage->VoidGrid()) theVoid.ResetZoom();
    if (outCommitted || !stage->VoidGrid()) theVoid.HidePopup();  // on phones it tells what the hold does
}

// False when the player let go of the origin and is in the void again.
bool TranscendCeremony::StepOut(float dt) {
    const TranscendVoid& theVoid = *stage->Void();
    if (!outCommitted && outHolding && (!TouchBrushes::HeldBy(finger) || theVoid.OutFingerSlipped(finger))) {
        outHolding = false;
        sounds->FadeOut(Sounds::Hold, 0.08f);
    }
    outT += outCommitted || outHolding ? dt : -DrainSpeed * dt;
    if (outT >= Stage::OHold) outCommitted = true;
    return outT > 0 || outHolding;
}

void TranscendCeremony::TickOut(float dt, double vt) {
    debrisAge += dt;
    TranscendVoid& theVoid = *stage->Void();
    if (!StepOut(dt)) {
        mode = Mode::Void;
        theVoid.outHolding = false;
        return TickVoid(0, vt);
    }
    if (outT >= Stage::OutOk && !std::exchange(outSounded, true)) {
        sounds->Play(Sounds::Out, "transcend_out", outT - Stage::OutOk);
        if (TouchBrushes::Active()) TouchHaptics::Event(HapticEvent::VoidLeave);
    }
    if (outT >= Stage::OutClose) sounds->EndLoop(0.35f);
    theVoid.pillFill = Clamp01(outT / Stage::OHold);
    theVoid.pillShut = Ease::Seg(outT, Stage::OHold, Stage::OHold + Stage::OShut);
    if (outT >= Stage::OutOk && stage->VoidGrid()) {
        theVoid.HidePopup();
        stage->UseCeremonyGrid();
    }

    const bool seen = outT < Stage::OutOk;
    const float left = seen ? 1 - theVoid.pillFill : 0;
    theVoid.UpdateTexts(vt, seen);
    stage->SetUiAlpha(left);
    stage->RenderOut(outT, vt, debrisAge);
    if (seen) theVoid.DrawPanels(vt, left);
    stage->Upload();
    if (outT >= Stage::OutMove) LeaveVoid();
}

// The next cycle begins: first in the model, then in the save, then on the screen.
void TranscendCeremony::LeaveVoid() {
    TranscendSystem::Leave();
    if (SaveSystem::Instance) SaveSystem::Instance->PersistTranscend();
    outT = Stage::OutMove;
    mode = Mode::Reload;
    reloadFrames = 0;
    oldWindow = needsReload ? SkillTreeWindow::Instance : Ref<SkillTreeWindow>();
    TimeDirector::Resume(this);
    if (!needsReload) return;
    TimeDirector::ReleaseAll();
    Scenes::Reload();
}

// The new window gets some frames to lay itself out.
void TranscendCeremony::TickReload() {
    constexpr int FramesToSettle = 4;
    constexpr double LongestWait = 2;
    const SkillTreeWindow* window = SkillTreeWindow::Instance;
    if (!window || !window->Shown() || oldWindow == window) {
        // A damaged save may lead back into the middle of a run, where no tree opens.
        const AscensionSystem* run = AscensionSystem::Instance;
        if (run && !run->AwaitingReentry() && Time::Real() - sceneLoadedAt > LongestWait) Finish();
        return;
    }
    if (++reloadFrames < FramesToSettle) return;
    const SkillTreeWindow::Blueprint blueprint = window->CollectBlueprint();
    Vec2 root;
    const TexelPoint at = window->TryRootScreenPoint(root) ? stage->TexelOf(root) : TexelPoint{stage->GW() / 2, stage->GH() / 2};
    stage->BuildUnfold(at, blueprint.panel, blueprint.viewport, blueprint.nodes, blueprint.edges);
    mode = Mode::Reveal;
    outT = Stage::OutMove;
}

void TranscendCeremony::TickReveal(float dt) {
    outT += dt;
    if (outT >= Stage::OutEnd) return Finish();
    stage->RenderReveal(outT);
    stage->Upload();
}

void TranscendCeremony::Finish() {
    musicHoldUntil = Time::Real() + 0.5;
    End();
}

} // namespace Marrowvane
