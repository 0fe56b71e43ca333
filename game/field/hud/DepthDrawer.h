#pragma once
#include "engine/canvas/Canvas.h"
#include "Engine.h"
#include "hud/DepthStage.h"
#include "hud/DepthTable.h"
#include "run/LevelController.h"

#include <deque>
#include <functional>
#include <vector>

namespace Marrowvane {

class PixelQuads;

// How deep the player has come. When a fruit falls for the first time, a drawer slides out from behind the kitchen strip:
// the road as layers of earth, and the fork that breaks through to the next one. Fruit that fell before is passed in one
// quick sweep. On the way home the fork climbs back up, and the layers close behind it.
class DepthDrawer final : public Component {
public:
    static inline Ref<DepthDrawer> Instance;

    // The way home.
    void BeginRewind(int from);
    void RewindTo(int level, float seconds);
    void FadeAway(float seconds, std::function<void()> done);

    void Tick(float dt);  // once a frame, in real time
    float Fork() const { return fork; }
    float Shown() const { return show; }
    int Revealed() const { return revealed; }
    Rect Place() const { return root && show > 0 ? root->WorldRect() : Rect{}; }  // on the screen; empty while hidden

    void Created() override;
    void Start() override;
    void LateUpdate() override { Tick(Time::RealDelta()); }

private:
    enum class Kind { First, BossFirst, BossRepeat, Sweep };
    struct Timeline {
        Kind kind;
        int level, from = 0, to = 0;
        float seconds;
        bool cracked = false, broke = false, painted = false, stamped = false;
        int lift = 0;  // of the fork before it strikes, in texels
    };
    struct Crack {
        bool on = false;
        int level = 0;
        double since = 0;
        bool boss = false, stamp = false;
    };
    struct Crumb {
        Vec2 at, velocity;  // texels, y downwards
        float age = 0, life = 0;
        Color32 color;
        int size = 1;
    };

    // What happens to the fruit.
    bool EnsureTable();
    void OnKill(const LevelController::KillInfo& kill);
    void OnFirstKill(int level, int target, bool boss);
    void OnRepeat(int level, int target, bool boss, bool quiet);
    void OnLevelChanged();
    void OnRunReset();
    void OnTierChanged() { stage.TierChanged(); }
    void CatchUp();

    // Timelines.
    void FlushSweep();
    void RunTimelines();
    void Begin(Timeline& line);
    void Step(Timeline& line, float u);
    void StepFirst(Timeline& line, float u);
    void StepSweep(const Timeline& line, float u);
    void End(const Timeline& line);
    void Reveal(int group);
    void Focus(int group, bool instant);
    void Burst(int level, int count);
    void StepRewind(float dt);
    void Slide();
    void StepCrumbs(float dt);
    void Forget();

    // The picture (DepthDrawing.cpp).
    void BuildUi();
    PixelQuads* AddQuads(const char* name);
    const DepthRows& RowsNow();
    void Draw(float dt);
    void Hide();
    void Place(float dt);
    void DrawGroups(const DepthRows& rows);
    void DrawCover(float from, float to, float t, float bottom);
    void DrawCrack(const DepthRows& rows);
    void DrawTop(const DepthRows& rows);
    void FadeUnderPointer(float dt);
    float StripRight();

    DepthTable table;
    double clock = 0;

    float fork = 0, dug = 0;     // where it stands, and how deep the shaft is
    int revealed = 0;            // the deepest group that is shown; those below are rock
    std::deque<Timeline> queue;
    bool running = false;        // the first of them
    double runningSince = 0;
    bool sweepWaits = false;     // kills of known fruit, until they pause
    int sweepTo = 0;
    double lastKill = Time::LongAgo;
    bool catchUp = true;

    float show = 0, showFrom = 0, showTo = 0, showSeconds = 0.18f;
    double showSince = Time::LongAgo;
    int focus = -1;
    DepthRows rowsFrom, rowsTo, rowsNow;
    bool blending = false;
    double rowsSince = Time::LongAgo;
    int opening = -1, closing = -1;  // groups that are uncovered or covered just now
    double openingSince = Time::LongAgo, closingSince = 0, shakeSince = Time::LongAgo;
    Crack crack;
    std::vector<Crumb> crumbs;

    bool rewinding = false, vanished = false;
    float rewindFrom = 0, rewindTo = 0, rewindSeconds = 0;
    double rewindSince = 0;

    DepthStage stage;
    Ref<Canvas> canvas;
    Ref<Node> root;
    Ref<CanvasGroup> group;
    Ref<PixelQuads> plate, over, top;
    Ref<RawImage> strata;
    Ref<Image> forkImage;
    Ref<Node> strip;
};

} // namespace Marrowvane
