// The way into the void: from the skill tree's last node, or from the field once a door's goal is reached.

#include "engine/core/Ease.h"
#include "engine/core/Preferences.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "audio/AudioPool.h"
#include "companion/DiVirChatter.h"
#include "effects/ScreenFx.h"
#include "input/GameCursor.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "kit/UiScale.h"
#include "persistence/PlayLog.h"
#include "persistence/SaveSystem.h"
#include "platform/TimeDirector.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "transcend/TranscendCeremony.h"
#include "transcend/TranscendCeremonySounds.h"
#include "transcend/TranscendStash.h"
#include "transcend/stage/TranscendSettle.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {
namespace {

using Stage = TranscendStage;
using Sounds = TranscendCeremonySounds;

const LevelTable* Levels() { return LevelController::Instance ? LevelController::Instance->Table() : nullptr; }

// This frame as the player sees it, but for his pointer and what is written across the screen.
void CaptureScreen(std::function<void(const Texture*)> taken) {
    if (ScreenFx::Instance) ScreenFx::Instance->Silence();
    GameCursor::Hidden = true;
    Picture::CaptureTo([taken = std::move(taken)](Texture* picture) {
        // frame ends with this callback, so taken has to draw what it needs from the picture
        // before it returns.
        const Owned<Texture> frame = picture;
        GameCursor::Hidden = false;
        taken(frame);
    });
}

} // namespace

// --- The hold ---

void TranscendCeremony::BeginHold(Node* node) { StartHold(node, TouchBrushes::LatchNewest(), false); }

// A second press during the hold keeps the stage, the node and the clock: let go at 0.6 seconds
// and pressed again 0.1 seconds later, it goes on from 0.3, as TickHold runs back at three times
// the speed. A new hold starts without a stage, which comes with the captured picture. In other
// modes only finger and holdBlocks change.
void TranscendCeremony::StartHold(Node* node, int newFinger, bool blockBelow) {
    finger = newFinger;
    holdBlocks = blockBelow;
    if (mode == Mode::Hold) {  // it goes on from where it stands
        holding = true;
        sounds->Play(Sounds::Hold, "transcend_hold", t, pan);
    }
    if (mode != Mode::Idle || !node) return;
    heldNode = node;
    mode = Mode::Hold;
    t = 0;
    holding = true;
    Sounds::Preload();
    CaptureScreen([self = Ref(this)](const Texture* picture) {
        if (self) self->TakeTree(picture);
    });
}

// The window as it was drawn in the frame that has just ended; blank where nothing is drawn.
void TranscendCeremony::TakeTree(const Texture* frame) {
    // The hold may have been cancelled before its picture came, or cancelled and begun again, so
    // that two pictures are on their way: the first builds the stage and the other is dropped.
    if (mode != Mode::Hold || stage) return;
    try {
        NewStage();
        stage->SetBlocking(holdBlocks);
        const float headerBottom = SkillTreeWindow::Instance ? SkillTreeWindow::Instance->HeaderBottomScreenY() : float(Screen::Height());
        // Screen heights count upwards here, so the header is what lies above its lower edge, in
        // texels: a screen 1080 high with the edge at 960 and 4 pixels a texel makes 30.
        const int header = Clamp(RoundToInt((float(Screen::Height()) - headerBottom) / stage->Px()), 0, stage->GH());
        auto tree = TexelScene::FromTexture(frame, stage->GW(), stage->GH(), TexelScene::Kind::Tree, header);
        if (!tree) tree = std::make_unique<TexelScene>(stage->GW(), stage->GH());
        stage->SetTree(std::move(tree), stage->TexelOf(SkillTreeWindow::ScreenRectOf(heldNode).Centre()));
        stage->SetWorld(TranscendStash::World());
        PanToPoint();
        stage->RenderHold(t / Stage::Hold);
        stage->Upload();
        if (holding) sounds->Play(Sounds::Hold, "transcend_hold", t, pan);
    } catch (const std::exception& error) {
        Log::Exception(error);
        CancelHold();
    }
}

// From −0.5 at the left edge to 0.5 at the right: a centre at three quarters of the width gives
// 0.25.
void TranscendCeremony::PanToPoint() { pan = Clamp(float(stage->centre.x) / float(stage->GW()) - 0.5f, -0.5f, 0.5f); }

void TranscendCeremony::TickHold(float dt) {
    if (holding && !TouchBrushes::HeldBy(finger)) {
        holding = false;
        sounds->FadeOut(Sounds::Hold, 0.08f);
    }
    t += holding ? dt : -DrainSpeed * dt;
    if (t <= 0 && !holding) return CancelHold();
    // The clock runs on while the picture is awaited, but the cycle is committed only once there
    // is a stage, as EnterIn uses it without a check. After that CancelHold can't take anything
    // back.
    if (!stage) return;
    if (holding && t >= Stage::Hold) return EnterIn(CommitCycle());
    stage->RenderHold(t / Stage::Hold);
    stage->Upload();
}

void TranscendCeremony::CancelHold() {
    sounds->FadeOut(Sounds::Hold, 0.08f);
    mode = Mode::Idle;
    CloseStage();
    holding = voidRebuild = false;
}

// --- The end of the cycle ---

// From here on the save is that of the next cycle: the program may end at any moment.
TranscendSystem::CommitResult TranscendCeremony::CommitCycle() {
    const TranscendSystem::CommitResult result = TranscendSystem::Commit(Levels());
    if (SaveSystem::Instance) SaveSystem::Instance->WriteTranscendBlob();
    PlayLog::RecordEvent(result.doorCleared.empty() ? "transcend" : "door.clear." + result.doorCleared, float(result.cycleSeconds));
    return result;
}

// Both ways lead here, from a finished hold and from StartClearIn. It needs a stage that has its
// tree and world, and t at Stage::Hold or just past it. The void has to exist before its depth and
// segment are set. Make may return no settlement, and then the way runs on without a halt.
void TranscendCeremony::EnterIn(const TranscendSystem::CommitResult& result) {
    if (AudioPool::Instance) AudioPool::Instance->FadeOutScene(0.12f);
    stage->cycleSeconds = result.cycleSeconds;
    stage->BuildDebris();
    stage->SetBlocking(true);
    stage->EnsureVoid();
    stage->introFrom.reset();
    ListenToVoid();
    TranscendVoid& theVoid = *stage->Void();
    theVoid.newSegment = result.newSegment;
    theVoid.newSegmentFrom = result.newSegmentFrom;
    theVoid.newSegAt.reset();
    theVoid.SetDepthRise(result.depthFrom, result.depthTo, TranscendSystem::Gate() ? result.recordDepth : 0, result.prevRecordDepth);

    settle = TranscendSettle::Make(*stage, Levels(), result);
    soundWaits = false;
    if (settle) {
        settle->OnSound = [this](std::string_view what) { sounds->PlayNamed(what); };
        settle->OnTick = [this](float strength) { sounds->PlaySettleTick(strength); };
        settle->OnStamp = [this] { sounds->PlaySettleStamp(); };
        theVoid.settleShown = true;
    }

    mode = Mode::In;
    needsReload = true;
    canSkip = Preferences::GetInt(SeenKey) == 1;
    skipped = holding = false;
    debrisAge = -1;
    TimeDirector::Pause(this);
    // A hold that ran over by 0.02 seconds starts the sound 0.02 seconds in, so that it keeps step
    // with t.
    sounds->Play(Sounds::In, "transcend_in", t - Stage::Hold, pan);
    if (TouchBrushes::Active()) TouchHaptics::Event(HapticEvent::TranscendCommit);
    RenderInFrame(Time::Real());
}

// --- The way ---

void TranscendCeremony::TickIn(float dt, double vt) {
    // t runs up to the turn, stands there while the settlement runs, then goes on to the end,
    // where the void takes over.
    const Stage::Beats& beats = stage->beats;
    const float turn = beats.begins[Stage::bOrigin], end = beats.End();
    const TranscendVoid& theVoid = *stage->Void();
    if (!settle || !settle->Running()) t += dt;  // it stands still while the dust is settled
    if (settle && !settle->Started() && !settle->Done() && t >= turn) {
        // Put back to the turn exactly, so that what follows doesn't lose the time by which a long
        // step ran past it.
        t = turn;
        settle->Begin(theVoid.DustGlyphAt(), theVoid.DustTextAt());
        // Remembered so that TickSettle starts the sound again from t, and only if it was on.
        soundWaits = sounds->Playing(Sounds::In);
        sounds->FadeOut(Sounds::In, 0.08f);
    }
    // In the step that ends the settlement it falls through, and the way is drawn in place of the
    // dust.
    if (settle && settle->Running() && !TickSettle(dt)) return RenderSettleFrame(vt);
    if (t >= turn) {
        sounds->StartLoop();
        HandToVoidGrid();
    }
    // The sound moves to the middle during the first fifth of the way from the turn to the end.
    sounds->SetPan(Sounds::In, pan * (1 - Ease::InOutCubic(Ease::Seg(t, turn, turn + 0.2f * (end - turn)))));
    if (t >= end) EnterVoid(vt);
    else RenderInFrame(vt);
}

// True once it is done.
bool TranscendCeremony::TickSettle(float dt) {
    sounds->StartLoop();
    if (!settle->Tick(dt)) return false;
    // Set before the next RenderIn, so that the way goes on from where the dust ended.
    stage->introFrom = settle->EndPoint();
    if (std::exchange(soundWaits, false) && !skipped) sounds->Play(Sounds::In, "transcend_in", t - Stage::Hold, pan);
    return true;
}

// The void's texts appear towards the end.
void TranscendCeremony::RenderInFrame(double vt) {
    const float turn = stage->beats.begins[Stage::bOrigin], u = Ease::Seg(t, turn, stage->beats.End());
    const bool labels = u > 0.62f && t >= turn && !voidRebuild;
    // The texts fade in between 0.62 and 0.9 of the way from the turn: at 0.76 they are half
    // there.
    const float alpha = labels ? Ease::Seg(u, 0.62f, 0.9f) : 0;
    TranscendVoid& theVoid = *stage->Void();
    theVoid.UpdateTexts(vt, labels);
    stage->SetUiAlpha(alpha);
    stage->RenderIn(t, vt);
    if (labels || stage->VoidGrid()) theVoid.DrawPanels(vt, alpha);
    if (settle && settle->Done() && !settle->Summary()) settle->HoldDustCell(labels);
    stage->Upload();
}

void TranscendCeremony::RenderSettleFrame(double vt) {
    stage->Void()->UpdateTexts(vt, false);
    stage->SetUiAlpha(0);
    settle->Draw(t - stage->beats.begins[Stage::bFold]);
    stage->Upload();
}

void TranscendCeremony::HandToVoidGrid() {
    if (stage->VoidGrid() || !UiScale::Active()) return;
    stage->UseVoidGrid();
    TranscendVoid& theVoid = *stage->Void();
    theVoid.BeginIntroView();
    // Begin took these places before the grid changed, so they are read anew.
    if (settle) settle->Rebase(theVoid.DustGlyphAt(), theVoid.DustTextAt());
}

// A press skips what was seen before: the void opens in less than a second.
void TranscendCeremony::Skip() {
    constexpr float Sure = 0.15f, FastOrigin = 0.9f, FastStemOrigin = 1.28f;
    // Without a former visit, after a first skip, at the very beginning or once the end is
    // reached, a press does nothing.
    if (!canSkip || skipped || t <= stage->beats.begins[Stage::bOk] + Sure || t >= stage->beats.End()) return;
    if (settle && !settle->Done()) {
        // Read before ToSummary changes the settlement: dust that is already folding gives the
        // point to go on from, otherwise there is none.
        if (settle->Folding()) stage->introFrom = settle->EndPoint();
        else stage->introFrom.reset();
        settle->ToSummary();
        TranscendVoid& theVoid = *stage->Void();
        theVoid.settleShown = false;
        theVoid.summaryLine = settle->SummaryLine();
        theVoid.rollAt.reset();
        // The count rolls on from the number on screen, not from the start.
        theVoid.rollFrom = settle->ShownDust();
        theVoid.textsDirty = true;
        soundWaits = false;
    }
    skipped = true;
    const float done = stage->SkipToOrigin(t, FastOrigin);
    sounds->FadeOut(Sounds::In, 0.12f);
    // The fast sound starts as far in as the picture: a done of 0.5 gives 0.45 + 1.28 = 1.73
    // seconds. It takes the Out voice, so that the slow one can fade on In at the same time.
    sounds->Play(Sounds::Out, "transcend_in_fast", done * FastOrigin + FastStemOrigin);
}

// --- A door's goal ---

void TranscendCeremony::BeginClear() {
    mode = Mode::Stamp;
    TimeDirector::Pause(this);
    Sounds::Preload();
    // Committed before the banner and the picture, so that a program that ends during them has
    // already written the next cycle's save.
    clearResult = CommitCycle();
    const Vec2 hit = LevelController::Instance ? LevelController::Instance->LastHitPosition() : Vec2();
    clearPoint = Camera::Main() ? Camera::Main()->WorldToScreen(hit) : Screen::Size() / 2;
    storyAsked = false;
    StoryPictureOverlay::Hurry();
    stampUntil = std::numeric_limits<double>::infinity();  // the picture comes first
    CaptureScreen([self = Ref(this)](const Texture* picture) {
        TranscendStash::KeepWorld(picture);
        if (self && self->mode == Mode::Stamp) self->ShowCleared();
    });
}

// The banner isn't in the picture that dissolves.
void TranscendCeremony::ShowCleared() {
    constexpr double StampSeconds = 1.4;
    stampUntil = Time::Real() + StampSeconds;
    const TranscendSystem::DoorDef* door = TranscendSystem::DoorById(clearResult.doorCleared);
    if (ScreenFx::Instance && door)
        ScreenFx::Instance->ShowBanner(Loc::F("transcend.door.clear", TranscendVoid::DoorLabel(*door)),
                                       clearResult.firstClear ? Loc::F("transcend.door.clear_reward", TranscendVoid::DoorReward(*door)) : "",
                                       BannerPriority::Ascension);
}

void TranscendCeremony::TickStamp() {
    if (Time::Real() < stampUntil || (ScreenFx::Instance && ScreenFx::Instance->Speaking()) || StoryPictureOverlay::Busy()) return;
    // Asked once. A picture that it opens makes Busy true, so the way in waits for a later frame,
    // after the picture is gone.
    if (!std::exchange(storyAsked, true)) ShowStory();
    if (!StoryPictureOverlay::Busy()) StartClearIn();
}

// The first time behind a door, the hamster may have a picture to show.
void TranscendCeremony::ShowStory() const {
    if (!clearResult.firstClear || clearResult.doorCleared == TranscendSystem::HomewardDoor) return;
    const int picture = DiVirChatter::TakeClearPicture();
    if (picture == 0) return;
    if (SaveSystem::Instance) SaveSystem::Instance->PersistTranscend();  // it was seen
    StoryPictureOverlay::View(picture, nullptr, {});
}

void TranscendCeremony::StartClearIn() {
    try {
        NewStage();
        // There is no tree on this way, so a blank one takes its place, and t starts where a full
        // hold would have ended.
        stage->SetTree(std::make_unique<TexelScene>(stage->GW(), stage->GH()), stage->TexelOf(clearPoint));
        stage->SetWorld(TranscendStash::World());
        t = Stage::Hold;
        PanToPoint();
        EnterIn(clearResult);
    } catch (const std::exception& error) {  // it is paid and saved: the player goes on in the next cycle
        Log::Exception(error);
        settle.reset();
        CloseStage();
        // SceneLoaded returns at once in Idle and doesn't call End, so the pause from BeginClear
        // has to be lifted here, before the reload.
        mode = Mode::Idle;
        TimeDirector::ReleaseAll();
        Scenes::Reload();
    }
}

// Once the run behind a door has begun, its rule is told before anything else.
void TranscendCeremony::TryAnnounceDoor() {
    const AscensionSystem* ascension = AscensionSystem::Instance;
    if (!ascension || ascension->AwaitingReentry() || !ScreenFx::Instance) return;
    // Cleared only past the checks above, so TickIdle tries again until the banner can be queued.
    // With no active door it is dropped without one.
    VoidDoors::AnnouncePending = false;
    if (const TranscendSystem::DoorDef* door = VoidDoors::Active())
        ScreenFx::Instance->QueueBanner(Loc::F("transcend.door.banner", TranscendVoid::DoorLabel(*door)),
                                        Loc::F("transcend.door.banner_sub", TranscendVoid::DoorRule(*door), door->goalLevel), BannerPriority::Mythic, Topic::Door);
}

} // namespace Marrowvane
