/*
 * Turns a kill that opens a new kind of fruit or a new lap into a banner and shows the banners one
 * by one. OnKillResolved builds the banner from the next level and queues it; Update holds the
 * queue back during windows, ceremonies and the boss zoom, then hands the front one to Show. All
 * waiting goes through readyAt, a point in real time that only moves later. Hook has to run every
 * frame, as the level controller it listens to may be replaced.
 */
#include "effects/LevelMilestoneFx.h"

#include "engine/core/Text.h"
#include "audio/AudioPool.h"
#include "effects/BossZoomFx.h"
#include "platform/Moment.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/Homeward.h"
#include "run/LevelTable.h"
#include "text/Loc.h"

namespace Marrowvane {

void LevelMilestoneFx::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &LevelMilestoneFx::Clear);
}

void LevelMilestoneFx::Hook() {
    if (hooked == LevelController::Instance) return;
    if (hooked) hooked->OnKillResolved.Remove(this, &LevelMilestoneFx::OnKillResolved);
    hooked = LevelController::Instance;
    if (hooked) hooked->OnKillResolved.Add(this, &LevelMilestoneFx::OnKillResolved);
}

namespace {

constexpr std::size_t MostWaiting = 2;  // whoever rushes down the road hears of the last ones: the others fell long before their turn

// The material by itself, where the name of the surface only stands beside a fruit ("of glass").
std::string MaterialOf(const SurfaceDef& surface) {
    const std::string key = "fx.material." + surface.id;
    return Loc::Has(key) ? Loc::T(key) : Text::Capitalized(surface.Name());
}

// The road ends here for the first time: what now?
std::string NextGoal() {
    const TreeNodeDef* goal = SkillTreeSystem::Instance ? SkillTreeSystem::Instance->NextKeyNode() : nullptr;
    return goal ? Loc::F("tree.fx.target_label", Loc::T("tree.dialog.next_goal"), goal->Name()) : std::string();
}

} // namespace

void LevelMilestoneFx::OnKillResolved(const LevelController::KillInfo& kill) {
    if (!kill.firstEver || !kill.entersNewGroup) return;
    const LevelTable* table = hooked ? hooked->Table() : nullptr;
    // The banner speaks of the level after the killed one. AddSat keeps the highest index from
    // overflowing.
    const int index = AddSat(kill.index, 1), lap = table ? table->LapOf(index) : 0;
    const LevelDef* next = table ? table->Get(index) : nullptr;
    const SurfaceDef* surface = next ? next->surface : nullptr;
    const std::string name = next ? next->DisplayName() : "", kind = surface && !surface->Name().empty() ? surface->Name() : name;

    Banner banner;
    // The sting is that of the coming surface, not of the fruit just killed.
    if (surface) banner.sting = AudioPool::Instance ? AudioPool::Instance->KillClipOf(surface) : surface->destroyClip.Get();
    const std::string detail = kill.ticketGranted ? Loc::T("fx.milestone.ticket") : name;
    if (lap == 0) {
        banner.title = Loc::F("fx.milestone.new", kind);
        banner.subtitle = detail;
    } else {
        // A lap above 0 was read from the table, so the table can't be null in this branch. Laps
        // count from 0, hence lap + 1 in the texts.
        const bool opensLap = table->LapOf(kill.index) < lap;
        banner.title = opensLap ? Loc::F("fx.milestone.lap", lap + 1) : surface ? MaterialOf(*surface) : name;
        banner.subtitle = Loc::F("fx.milestone.lap_sub", lap + 1, detail);
        // At the start of a lap the next goal, if there is one, takes the place of the usual
        // subtitle.
        if (const std::string goal = opensLap ? NextGoal() : ""; !goal.empty()) banner.subtitle = goal;
        banner.chime = opensLap;
        if (opensLap) banner.topic = Topic::Run;  // the lap goes on behind its first kind of fruit
        else banner.priority = BannerPriority::Legendary;
    }
    // Only the first in an empty queue sets the wait, and max keeps the spacing after the last
    // banner. A kill at 10 s is announced at 10.15 s at the earliest, one queued behind it at
    // 11.85 s.
    if (pending.empty()) readyAt = std::max(readyAt, Time::Real() + double(afterZoomDelay));
    if (pending.size() == MostWaiting) pending.pop_front();
    pending.push_back(std::move(banner));
}

void LevelMilestoneFx::Update() {
    Hook();
    if (Homeward::Quiet()) return Clear();
    // Done before the return below, so banners whose topic is over also go while a window covers
    // the game.
    std::erase_if(pending, [](const Banner& banner) { return banner.topic.Over(); });
    if (pending.empty() || Moment::Covered()) return;  // neither a window nor a ceremony is chimed into
    const double now = Time::Real();
    if (BossZoomFx::Instance && BossZoomFx::Instance->IsPlaying()) {
        // Pushed on in every frame of the zoom, so the banner comes afterZoomDelay after its end.
        readyAt = std::max(readyAt, now + double(afterZoomDelay));
        return;
    }
    if (now < readyAt) return;
    readyAt = now + double(spacing);
    // Taken out of the queue first, because Show may clear the queue while it still uses the
    // banner.
    const Banner banner = std::move(pending.front());
    pending.pop_front();
    Show(banner);
}

void LevelMilestoneFx::Show(const Banner& banner) {
    if (!ScreenFx::Instance) {
        if (!std::exchange(warned, true)) Log::Error("LevelMilestoneFx: 씬에 ScreenFx가 없어서 새 재질 배너(NEW · 재질)가 안 뜬다. 해금·핫 타임 배너도 같이 죽어 있을 것이다.");
        return pending.clear();
    }
    ScreenFx::Instance->QueueBanner(banner.title, banner.subtitle, banner.priority, banner.topic);
    AudioPool* audio = AudioPool::Instance;
    if (audio && banner.chime) audio->PlayUnlock();
    if (audio && banner.sting) audio->Play(banner.sting, stingVolume, AudioPool::Channel::Pickup, {.force = true});
}

} // namespace Marrowvane
