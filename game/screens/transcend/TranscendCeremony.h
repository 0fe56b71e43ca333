#pragma once

#include "Engine.h"
#include "progression/TranscendSystem.h"

#include <memory>
#include <vector>

namespace Engine {
class Scene;
class Texture;
}

namespace Marrowvane {

class SkillTreeWindow;
class TranscendCeremonySounds;
class TranscendSettle;
class TranscendStage;

// Carries the player into the void and back. It outlives the scene: the journey begins in one load of the game and ends in the
// next. Its clock is real time, and the game stands still meanwhile.
class TranscendCeremony final : public Component {
public:
    static inline Ref<TranscendCeremony> Instance;
    static void Ensure();

    enum class Mode {
        Idle,
        Hold,    // the tree's last node is held
        Stamp,   // or a door's goal was reached: the field stands still under a banner
        In,      // the screen dissolves
        Void,
        Out,     // the origin is held, or the player left through a door
        Reload,  // a point waits for the next cycle's scene
        Reveal,  // from which its tree unfolds
        Peek,    // only a look at the void
    };
    static Mode Now() { return Instance ? Instance->mode : Mode::Idle; }
    static bool Active() { return Now() != Mode::Idle; }
    static bool GoalReached();  // of a door: the cycle is about to end
    static bool Covering() { return Active() && Now() != Mode::Hold && !Peeking(); }  // it fills the screen
    static bool HushesScene() { return Covering() && Now() != Mode::Reveal; }         // the scene's sounds are silent
    static bool SilencesMusic() { return Instance && (Covering() || Time::Real() < Instance->musicHoldUntil); }
    static bool VoidMenuReady();  // the void is on screen, and the pause menu may open above it

    // The read-only look at the void, open to those who have been there.
    static bool Peeking() { return Now() == Mode::Peek; }
    static bool OpenPeek();

    // The hold on the skill tree's last node that begins it, with the pointer or a certain finger.
    void BeginHold(Node* node);
    void BeginTouchHold(Node* node, int finger) { StartHold(node, finger, true); }
    void CancelTouchHold() { if (mode == Mode::Hold) CancelHold(); }

    TranscendStage* Stage() const { return stage.get(); }

    TranscendCeremony();
    ~TranscendCeremony() override;
    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    static constexpr const char* SeenKey = "fx.transcendSeen";  // whoever was in the void once may skip the way there
    static constexpr float DrainSpeed = 3;  // at which a hold that was let go runs back

    static bool InGameplay();
    void TickIdle();
    void HideCursor();
    void SceneLoaded(Scene* scene);
    void End();
    void NewStage();
    void CloseStage();
    void OnStageDown(Vec2 screen);

    // Into the void (TranscendCeremonyIn.cpp).
    void StartHold(Node* node, int finger, bool blockBelow);
    void TakeTree(const Texture* frame);
    void TickHold(float dt);
    void CancelHold();
    static TranscendSystem::CommitResult CommitCycle();
    void EnterIn(const TranscendSystem::CommitResult& result);
    void TickIn(float dt, double vt);
    bool TickSettle(float dt);
    void RenderInFrame(double vt);
    void RenderSettleFrame(double vt);
    void HandToVoidGrid();
    void Skip();
    void PanToPoint();

    // A door's goal.
    void BeginClear();
    void ShowCleared();
    void TickStamp();
    void ShowStory() const;
    void StartClearIn();
    static void TryAnnounceDoor();

    // In the void and back (TranscendCeremonyVoid.cpp).
    void EnterVoid(double vt);
    void ListenToVoid();
    void BuildVoidStage();
    void ResumeVoid();
    void RebuildVoid();
    void TickVoid(float dt, double vt);
    void DrawVoid(float dt, double vt);
    void ScreenResized();
    void InsetsChanged();
    bool BeginPeek();
    void TickPeek(float dt, double vt);
    void ClosePeek();
    void BeginOutHold();
    void LeaveNow();
    void BeginOut(float from);
    bool StepOut(float dt);
    void TickOut(float dt, double vt);
    void LeaveVoid();
    void TickReload();
    void TickReveal(float dt);
    void Finish();

    Mode mode = Mode::Idle;
    std::unique_ptr<TranscendStage> stage;
    std::vector<std::unique_ptr<TranscendStage>> closed;  // off the screen; freed when none of their calls can still run
    Ref<TranscendCeremonySounds> sounds;

    // The way there: its clock, which begins with the hold.
    float t = 0, pan = 0, debrisAge = 0;
    Ref<Node> heldNode;
    int finger = -1;  // that holds; −1 is the pointer
    bool holding = false, holdBlocks = false;
    bool canSkip = false, skipped = false;
    std::unique_ptr<TranscendSettle> settle;
    bool soundWaits = false;  // for the settlement

    // A door's goal.
    TranscendSystem::CommitResult clearResult;
    Vec2 clearPoint;
    double stampUntil = 0;
    bool storyAsked = false;

    // The way back, with a clock of its own.
    float outT = 0;
    bool cursorHidden = false;
    bool outHolding = false, outCommitted = false, outSounded = false;
    bool needsReload = false;     // the scene still shows the cycle that ended
    int reloadFrames = 0;
    Ref<SkillTreeWindow> oldWindow;

    double sceneLoadedAt = 0;
    bool voidRebuild = false;  // the screen has another size
    bool menuFrozen = false;   // the pause menu lay over the void when it was last drawn
    double musicHoldUntil = 0;
};

} // namespace Marrowvane
