/*
 * Animates a fork that digs down a shaft of levels, and slides the drawer in while there is
 * something to show. Kills become timelines in a queue, or are gathered into one waiting sweep;
 * Tick plays the front one, which moves fork, dug and the revealed groups, then slides, steps the
 * crumbs and draws. After a load or a jump, CatchUp takes the state straight from LevelController.
 * For the way home BeginRewind must come first, then RewindTo; OnRunReset ends it.
 */
#include "hud/DepthDrawer.h"

#include "engine/core/Ease.h"
#include "kit/UiHush.h"
#include "kit/UiMotion.h"
#include "run/AscensionSystem.h"
#include "surfaces/SurfaceRenderer.h"
#include "surfaces/SurfaceTier.h"

namespace Marrowvane {

namespace {

// Seconds.
constexpr float FirstSeconds = 0.75f, BossFirstSeconds = 1.5f, BossRepeatSeconds = 0.5f, OpenSeconds = 0.18f, ShutSeconds = 0.15f, DropSeconds = 0.2f;
constexpr double Quiet = 1.5, CloseSeconds = 0.24;
constexpr float FillLag = 6;       // levels a second by which the shaft fills up behind the fork
constexpr std::size_t MostWaiting = 2;  // kills that are shown one by one

} // namespace

void DepthDrawer::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &DepthDrawer::OnRunReset);
    SurfaceTier::OnChanged.Add(this, &DepthDrawer::OnTierChanged);
}

void DepthDrawer::Start() {
    if (LevelController* level = LevelController::Instance) {
        level->OnKillResolved.Add(this, &DepthDrawer::OnKill);
        level->OnLevelChanged.Add(this, &DepthDrawer::OnLevelChanged);
    }
    BuildUi();
}

bool DepthDrawer::EnsureTable() {
    // Built at the first need, as the level table may not be there yet. Until it has entries,
    // kills are not shown.
    const LevelController* level = LevelController::Instance;
    if (table.Count() == 0 && level && level->Table()) table.Build(*level->Table());
    return table.Count() > 0;
}

// --- What happens to the fruit ---

void DepthDrawer::OnKill(const LevelController::KillInfo& kill) {
    // A level change that was noted before this kill is now shown by a timeline, so the fork must
    // not jump there first.
    catchUp = false;
    if (rewinding || !EnsureTable()) return;
    // The level within the lap, and where the fork ends. With 30 levels, a kill at index 34 and
    // the game now at 35, it goes from 4 to 5; if the game skipped ahead to 37, it goes to 7.
    const int level = Mod(kill.index, table.Count()), target = level + std::max(1, LevelController::Instance->LevelIndex() - kill.index);
    // Read before lastKill is set below. First kills don't count here, only repeated ones.
    const bool quiet = clock - lastKill >= Quiet;
    if (kill.firstEver && LevelController::Instance->Table()->LapOf(kill.index) == 0) {
        OnFirstKill(level, target, kill.isBoss);
    } else {
        OnRepeat(level, target, kill.isBoss, quiet);
        lastKill = clock;
    }
}

void DepthDrawer::OnFirstKill(int level, int target, bool boss) {
    // The levels passed earlier go into the queue first, so the order stays right.
    if (sweepWaits) FlushSweep();
    // When fruit falls faster than it can be shown, the waiting ones are passed in one sweep.
    if (queue.size() > MostWaiting) {
        // With three or more in the queue the last one can't be the one running at the front, so
        // it may be rewritten. It keeps its start and takes on the new end.
        Timeline& last = queue.back();
        if (last.kind != Kind::Sweep) last = {Kind::Sweep, last.level, last.level, last.to, 0};
        last.to = target;
        // 5 levels take 0.55 seconds, and from 20 levels on it stays at 1.15. At least one level
        // is counted, because StepSweep divides by the time above 0.35.
        last.seconds = 0.35f + std::min(0.8f, 0.04f * float(std::max(1, target - last.from)));
        return;
    }
    queue.push_back({boss ? Kind::BossFirst : Kind::First, level, level, target, boss ? BossFirstSeconds : FirstSeconds});
}

void DepthDrawer::OnRepeat(int level, int target, bool boss, bool quiet) {
    // Repeated kills in quick succession only move the goal. The fork sets off once no more have
    // come for the Quiet time, or when a first kill calls for it.
    if (sweepWaits || !quiet) {
        sweepWaits = true;
        sweepTo = target;
    } else if (boss) {
        queue.push_back({Kind::BossRepeat, level, level, target, BossRepeatSeconds});
    } else if (!queue.empty() && queue.back().kind == Kind::Sweep) {
        queue.back().to = target;  // it goes on
    } else {
        fork = float(target);
    }
}

void DepthDrawer::OnLevelChanged() {
    if (LevelController::Instance && !LevelController::Instance->InPreview()) catchUp = true;
}

void DepthDrawer::Forget() {
    queue.clear();
    running = sweepWaits = false;
    crack.on = false;
    crumbs.clear();
    closing = -1;
}

void DepthDrawer::OnRunReset() {
    Forget();
    show = showFrom = showTo = 0;
    catchUp = true;
    rewinding = vanished = false;
    if (root) Hide();
}

// After a load, a reset or a jump it stands where the game stands.
void DepthDrawer::CatchUp() {
    catchUp = false;
    if (!EnsureTable()) return;
    const LevelController& level = *LevelController::Instance;
    const int next = level.BestLevelIndex() + 1;
    // Dug down to the level after the best one: with a best index of 11, 12 levels are open. After
    // the last level the clamp holds it at the table's end.
    dug = float(Clamp(next, 0, table.Count()));
    // Timelines still in the queue set the fork themselves, so it is left alone then.
    if (queue.empty()) fork = float(Mod(level.LevelIndex(), table.Count()));
    const int here = int(fork);
    revealed = next < table.Count() ? table.GroupAt(std::max(next, here)) : int(table.groups.size()) - 1;
    Focus(table.GroupAt(here), true);
}

// --- A frame ---

void DepthDrawer::Tick(float dt) {
    // A long frame counts as 0.05 seconds at most, so a timeline doesn't leap over its steps. All
    // times here are taken from this clock.
    dt = std::min(dt, 0.05f);
    clock += dt;
    if (catchUp && !rewinding) CatchUp();
    if (table.Count() == 0) return;
    if (vanished) {
        if (canvas->EnabledSelf()) Hide();
        return;
    }
    if (rewinding) StepRewind(dt);
    else RunTimelines();
    Slide();
    StepCrumbs(dt);
    // Crumbs may outlive the slide, so drawing goes on until the last one is gone.
    if (show > 0.001f || !crumbs.empty()) Draw(dt);
    else if (canvas->EnabledSelf()) Hide();
}

void DepthDrawer::Slide() {
    const float target = rewinding || !queue.empty() ? 1 : 0;
    if (target != showTo) {
        // Starts from the present position, so a drawer that turns round halfway doesn't jump.
        showFrom = show;
        showTo = target;
        showSince = clock;
        showSeconds = target > show ? OpenSeconds : ShutSeconds;
    }
    if (UiMotion::Off()) {
        show = showTo;
        return;
    }
    const float t = Time::Share(clock, showSince, showSeconds), back = t - 1;
    // Opening starts at 0, runs about 5 percent too far at two thirds of the time and settles at
    // 1. Shutting just speeds up.
    const float eased = showTo > showFrom ? 1 + 2.2f * back * back * back + 1.2f * back * back : t * t;
    show = showFrom + (showTo - showFrom) * eased;
}

void DepthDrawer::StepCrumbs(float dt) {
    constexpr float Gravity = 700;
    std::erase_if(crumbs, [&](const Crumb& crumb) { return crumb.life <= crumb.age + dt; });
    for (Crumb& crumb : crumbs) {
        crumb.age += dt;
        // y grows downwards: Burst throws the crumbs up with negative speeds, and this pulls them
        // back.
        crumb.velocity.y += Gravity * dt;
        crumb.at += crumb.velocity * dt;
    }
}

// --- Timelines ---

void DepthDrawer::FlushSweep() {
    sweepWaits = false;
    const int from = FloorToInt(fork);
    // A goal that is not below the fork, as after the start of a new lap, is taken at once without
    // a sweep.
    if (sweepTo > from) queue.push_back({Kind::Sweep, from, from, sweepTo, 0.35f + std::min(0.8f, 0.04f * float(sweepTo - from))});
    else fork = float(sweepTo);
}

void DepthDrawer::RunTimelines() {
    if (sweepWaits && clock - lastKill >= Quiet) FlushSweep();
    if (queue.empty()) return;
    if (!std::exchange(running, true)) {
        runningSince = clock;
        Begin(queue.front());
    }
    // The step comes before the check for the end, so the last one sees the full time. The next
    // timeline begins in the next frame.
    const auto u = float(clock - runningSince);
    Step(queue.front(), u);
    if (u < queue.front().seconds) return;
    End(queue.front());
    queue.pop_front();
    running = false;
}

void DepthDrawer::Begin(Timeline& line) {
    fork = float(line.from);
    if (line.kind == Kind::First || line.kind == Kind::BossFirst) Focus(table.GroupAt(line.level), false);
}

void DepthDrawer::Step(Timeline& line, float u) {
    if (line.kind == Kind::Sweep) return StepSweep(line, u);
    if (line.kind != Kind::BossRepeat) return StepFirst(line, u);
    // The flags in a timeline let each event happen once, in the first frame at or after its
    // moment.
    if (u >= 0.15f && !std::exchange(line.stamped, true)) crack = {true, line.level, clock, true, true};
    fork = float(line.level) + Clamp01((u - 0.2f) / 0.15f);
}

// The fork lifts, strikes, the floor cracks and breaks, and it drops one level down.
void DepthDrawer::StepFirst(Timeline& line, float u) {
    const bool boss = line.kind == Kind::BossFirst;
    // Common levels crack at 0.2 seconds and break at 0.34, bosses at 0.28 and 0.42.
    const float strike = boss ? 0.28f : 0.2f, breaks = strike + 0.14f;
    if (u >= strike && !std::exchange(line.cracked, true)) {
        crack = {true, line.level, clock, boss, false};
        shakeSince = clock;
    }
    if (u >= breaks && !std::exchange(line.broke, true)) {
        crack.on = false;
        // Never less than before, as the shaft may already be open further down.
        dug = std::max(dug, float(line.level + 1));
        Burst(line.level, boss ? 10 : 5);
    }
    if (line.broke) fork = float(line.level) + Ease::OutCubic(Clamp01((u - breaks) / DropSeconds));
    line.lift = u > strike - 0.1f && u < strike ? 2 : 0;
    if (u < strike + 0.4f || std::exchange(line.painted, true)) return;
    const int next = (line.level + 1) % table.Count(), group = table.GroupAt(next);
    // After the last level there is no next group. A common level moves the view only to a group
    // not yet revealed, a boss to whichever comes next.
    if (next == 0 || (!boss && (group == table.GroupAt(line.level) || group <= revealed))) return;
    Reveal(group);
    Focus(group, false);
}

void DepthDrawer::StepSweep(const Timeline& line, float u) {
    const float before = fork;
    // The time is 0.35 plus the travel, so the divisor is the travel alone. For 5 levels the fork
    // moves from 0.12 to 0.32 seconds and rests until 0.55.
    fork = Lerp(float(line.from), float(line.to), (u - 0.12f) / (line.seconds - 0.35f));
    for (int level = FloorToInt(before); level < FloorToInt(fork); ++level)
        if (table.IsBoss(level)) crack = {true, Mod(level, table.Count()), clock, true, true};
    dug = std::max(dug, std::min(fork, float(table.Count())));
    Reveal(table.GroupAt(FloorToInt(fork)));
    Focus(table.GroupAt(FloorToInt(fork)), false);
}

void DepthDrawer::End(const Timeline& line) {
    crack.on = false;
    // The steps of a first kill end one level down, but the game may have gone further; here the
    // fork takes up the real goal.
    if (line.kind != Kind::BossRepeat) fork = float(std::max(line.to, line.from + 1));
}

void DepthDrawer::Reveal(int next) {
    // Groups only open here; closing them is up to StepRewind.
    if (next <= revealed) return;
    revealed = opening = next;
    openingSince = clock;
}

void DepthDrawer::Focus(int next, bool instant) {
    const bool first = rowsTo.levels.empty();
    if (next == focus && !first && !instant) return;
    const bool blend = !instant && !first;
    // Copied before rowsTo is replaced, so that a change during a blend goes on from the rows as
    // they stand.
    if (blend) rowsFrom = DepthRows(RowsNow());
    blending = blend;
    focus = next;
    rowsTo = DepthRows::Of(table, next);
    rowsSince = clock;
}

void DepthDrawer::Burst(int level, int count) {
    const DepthRows& rows = RowsNow();
    const LevelDef* def = table.levels[std::size_t(level)];
    const SurfaceRenderer* surface = SurfaceRenderer::Instance;
    const auto* ramp = surface ? surface->PreviewRamp(def->fruit, def->surface) : nullptr;
    for (; count > 0; --count) {
        Crumb crumb;
        crumb.color = {200, 160, 150};
        if (ramp) crumb.color = Color32((*ramp)[std::size_t((Random::Value() < 0.5f ? 2 : 10) + Random::Range(0, 6))].WithAlpha(1));
        crumb.at.x = Random::Range(float(DepthStage::ShaftLeft), float(DepthStage::ShaftRight));
        // Each level lies between its own border and the next, so the rows need one border more
        // than there are levels.
        crumb.at.y = Lerp(rows.levels[std::size_t(level)], rows.levels[std::size_t(level) + 1], Random::Value());
        crumb.velocity.x = Random::Range(-60.f, 60.f);
        crumb.velocity.y = Random::Range(-120.f, -40.f);
        crumb.life = Random::Range(0.35f, 0.55f);
        crumb.size = Random::Value() < 0.4f ? 2 : 1;
        crumbs.push_back(crumb);
    }
}

// --- The way home ---

void DepthDrawer::BeginRewind(int from) {
    if (!EnsureTable()) return;
    Forget();
    rewinding = true;
    vanished = catchUp = false;
    fork = rewindFrom = rewindTo = float(Clamp(from, 0, table.Count()));
    // Zero means that no goal is set yet: the fork waits at its start until RewindTo.
    rewindSeconds = 0;
    dug = std::min(fork + 1, float(table.Count()));
    revealed = from < table.Count() ? std::max(revealed, table.GroupAt(from)) : int(table.groups.size()) - 1;
    Focus(table.GroupAt(int(fork)), true);
}

void DepthDrawer::RewindTo(int level, float seconds) {
    if (!rewinding) return;
    rewindFrom = fork;
    // Only upwards: from 12 a goal of 4 is taken, while for 20 the fork stays at 12.
    rewindTo = std::min(fork, float(Mod(level, table.Count())));
    rewindSince = clock;
    rewindSeconds = std::max(seconds, 0.01f);
}

// The shaft fills up behind the fork, and one group after the other closes.
void DepthDrawer::StepRewind(float dt) {
    const float t = rewindSeconds > 0 ? Time::Share(clock, rewindSince, rewindSeconds) : 1;
    fork = Lerp(rewindFrom, rewindTo, Ease::OutCubic(t));
    // The floor follows at 6 levels a second at most. If the fork climbs 10 levels in one second,
    // the floor is still 4 behind.
    dug = UiMotion::Off() ? fork + 1 : std::max(fork + 1, dug - FillLag * dt);
    Focus(table.GroupAt(FloorToInt(fork)), false);
    // One at a time, from the deepest up to the group in view. Three groups take at least 0.72
    // seconds.
    if (closing < 0 && revealed > focus) {
        closing = revealed;
        closingSince = clock;
    }
    if (closing < 0 || clock - closingSince < CloseSeconds) return;
    revealed = closing - 1;
    closing = -1;
}

void DepthDrawer::FadeAway(float seconds, std::function<void()> done) {
    const auto gone = [this, done = std::move(done)] {
        // Set before done is called, so that a reset or a new rewind started from there can clear
        // it again. Until one of these comes, Tick keeps the drawer hidden.
        vanished = true;
        if (done) done();
    };
    if (rewinding && root && canvas->EnabledSelf()) DitherDissolve::Run(root, seconds, gone);
    else gone();
}

} // namespace Marrowvane
