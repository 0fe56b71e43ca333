// What the hamster notices, and which of its lines that calls for.

#include "engine/core/Scene.h"
#include "engine/device/Input.h"
#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "companion/DiVirChatter.h"
#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "companion/TutorialKeys.h"
#include "cutlery/CutleryInstance.h"
#include "effects/MergeFx.h"
#include "garden/Garden.h"
#include "input/PointerSource.h"
#include "persistence/SaveSystem.h"
#include "platform/Moment.h"
#include "platform/TimeDirector.h"
#include "progression/Achievements.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionAdvice.h"
#include "run/AscensionSystem.h"
#include "run/EconomyManager.h"
#include "run/UpgradeSystem.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "story/overlay/StoryRecord.h"

namespace Marrowvane {

namespace {

// Used as a key in the same store as the lines: once it is marked, MarkPast leaves the save alone
// from then on.
constexpr std::string_view Version = "divir.chat.v1";  // this save knows of the chatter
// Patient is for lines that stay true for a while, Soon for those tied to what has just happened.
constexpr float Patient = 300, Soon = 20;  // seconds for which lines may wait

std::string_view SurfaceOf(const LevelDef* level) { return level && level->surface ? std::string_view(level->surface->id) : std::string_view(); }

// Empty without a level controller or its table, and in a preview, so a previewed level is not
// mistaken for the one being played.
std::string_view SurfaceNow() {
    const LevelController* level = LevelController::Instance;
    return level && level->Table() && !level->InPreview() ? SurfaceOf(level->Table()->Get(level->LevelIndex())) : std::string_view();
}

// The jam would pay for the next great node, and it is time to go and buy it.
bool PotFull() {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    const TreeNodeDef* goal = tree ? tree->NextKeyNode() : nullptr;
    // Stays 0 when there is no tree or no next key node. The test for cost > 0 below is needed
    // because any amount of jam would reach a cost of 0.
    const std::int64_t cost = goal ? tree->GetCost(goal) : 0;
    return cost > 0 && AscensionSystem::Instance && AscensionSystem::Instance->JamIfAscendNow() >= cost && AscensionAdvice::Given();
}

} // namespace

// --- Listening ---

void DiVirChatter::Listen() {
    HamsterCompanion::Petted.Add(this, &DiVirChatter::OnPet);
    HamsterCompanion::Lifted.Add(this, &DiVirChatter::OnLift);
    HamsterCompanion::Landed.Add(this, &DiVirChatter::OnLand);
    HamsterCompanion::Bumped.Add(this, &DiVirChatter::OnBump);
    AscensionSystem::OnRunReset.Add(this, &DiVirChatter::OnRunReset);
    AscensionSystem::OnEnterGame.Add(this, &DiVirChatter::OnEnterGame);
    FlipSword::Struck.Add(this, &DiVirChatter::OnFlipStruck);
    FlipSword::Missed.Add(this, &DiVirChatter::OnFlipMissed);
    MergeFx::OnPromoted.Add(this, &DiVirChatter::OnPromoted);
    // The events above belong to the classes, while these belong to instances. An instance that
    // does not exist yet is skipped here, so the systems must be up before Listen runs; the garden
    // alone has a hook of its own that can be tried again.
    if (LevelController::Instance) LevelController::Instance->OnKillResolved.Add(this, &DiVirChatter::OnKill);
    if (UpgradeSystem::Instance) UpgradeSystem::Instance->OnUpgradesChanged.Add(this, &DiVirChatter::OnShopChanged);
    if (BoonSystem::Instance) BoonSystem::Instance->OnPicked.Add(this, &DiVirChatter::OnBoonPicked);
    if (RelicSystem::Instance) RelicSystem::Instance->OnPulled.Add(this, &DiVirChatter::OnPulled);
    HookGarden();
}

// It may be created later than the others.
void DiVirChatter::HookGarden() {
    // The kept pointer doubles as the sign that the hook is in place, so repeated calls don't
    // subscribe twice and a harvest is not answered twice.
    if (garden || !Garden::Instance) return;
    garden = Garden::Instance;
    garden->OnHarvestPaid.Add(this, [this](const Garden::Harvest& harvest) { OnHarvest(harvest.golden, harvest.byHand); });
}

// What already goes on is no news.
void DiVirChatter::Remember() {
    // These are the values the polls and handlers compare against. Without this first snapshot, a
    // portal already open or a tier already owned would look like a change and call for a line.
    was = Field::Now();
    tiers = OwnedTiers();
    features = OpenFeatures();
    crowdStep = CrowdStep();
    lastPointer = PointerSource::ScreenPosition();
}

DiVirChatter::Field DiVirChatter::Field::Now() {
    // The order has to follow the members of Field, since the values are matched by position
    // alone.
    return {HotTime::Active(), HotTime::Instance && HotTime::Instance->JarOut(), CrepeDimension::Active(), FlipSword::OnField(), CrepeDimension::PortalOut()};
}

// 30 pieces are many, and 100 even more.
int DiVirChatter::CrowdStep() { return CutleryInstance::Active.size() >= 100 ? 2 : CutleryInstance::Active.size() >= 30 ? 1 : 0; }

// Holds one count per entry of DiVirLines::Tiers, in the same order. Without upgrades or their
// table all counts stay 0.
DiVirChatter::Tiers DiVirChatter::OwnedTiers() {
    Tiers owned{};
    const UpgradeSystem* upgrades = UpgradeSystem::Instance;
    for (std::size_t i = 0; upgrades && upgrades->Table() && i < owned.size(); ++i) {
        owned[i] = upgrades->GetCountLevel(upgrades->Table()->Find(DiVirLines::Tiers[i]));
    }
    return owned;
}

DiVirChatter::Features DiVirChatter::OpenFeatures() {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!tree) return {};
    // The order is shared with DiVirLines::Features and with the firsts in MarkPast: honey,
    // garden, flip, crepe, merge. A new feature has to go to the same place in all of them.
    return {tree->HoneyZoneUnlocked(), tree->GardenUnlockedCached(), tree->FlipSwordUnlocked(), tree->CrepeUnlocked(), tree->CutleryMergeUnlocked()};
}

// --- The player ---

void DiVirChatter::TrackInput() {
    constexpr float still = 3;  // pixels
    const double now = Time::Real();
    const Vec2 pointer = PointerSource::ScreenPosition();
    // The exchange stores the new position on each call, so the distance is measured from the
    // previous call and not from where the rest began. A pointer creeping 2 pixels per call
    // therefore counts as still.
    const bool input = Distance(pointer, std::exchange(lastPointer, pointer)) > still || Input::AnyKeyDown() || PointerSource::Held();
    if (!input || !Application::HasFocus()) {
        // Latches once the absence is long enough and holds until the next input. A pause or the
        // time between runs does not set it, but neither clears it.
        awayCounted = awayCounted || (now - lastInputAt >= Achievements::AwaySecondsNeeded && !TimeDirector::IsPaused() && !BetweenRuns());
        return;
    }
    // Both flags are cleared as they are read, so one return gives one unlock and one greeting,
    // however many inputs follow.
    if (std::exchange(awayCounted.Value(), false)) Achievements::Unlock(AchId::WelcomeBack);
    if (std::exchange(awayShown, false) && !HamsterCompanion::Departed()) React(Group::Back);
    lastInputAt = now;
}

void DiVirChatter::PollHands(bool between) {
    constexpr double within = 3, away = 90;
    constexpr int fast = 30;
    const double now = Time::Real();
    // Each entry pairs a time with the running total of hops, so the hops in the window are the
    // newest total minus the oldest. With 112 at the front and 142 now, 30 hops fell within three
    // seconds, which is just enough. The entry pushed here has age 0, so the trimming below can't
    // empty the queue.
    hops.emplace_back(now, CutleryInstance::ManualHops);
    while (now - hops.front().first > within) hops.pop_front();
    if (CutleryInstance::ManualHops - hops.front().second >= fast) React(Group::Fast);

    // awayShown blocks a second line during the same absence, and TrackInput lifts it on return.
    // The cooldown counts from the last away line, so short absences in a row don't each earn one.
    if (awayShown || now - lastInputAt < away || now - awayAt < double(DiVirLines::Of(Group::Away).cooldown) || between || TimeDirector::IsPaused()) return;
    awayAt = now;
    awayShown = true;
    React(Group::Away);
}

// --- The field ---

void DiVirChatter::PollField(bool between) {
    // The snapshot is renewed even between runs, before the early return. Changes made in that
    // time are thus swallowed and not reported as news when the run begins.
    const Field now = Field::Now(), before = std::exchange(was, now);
    if (between) return;
    // The first honey time ever gets its own line; React is the fallback when SayFirst has nothing
    // to say. The crepe line below works the same way.
    if (now.honey && !before.honey && !SayFirst("divir.first.honey", 6, Topic::HoneyTime)) React(Group::Honey, Topic::HoneyTime);
    // The jar has vanished and no honey time runs, so it was not what started one. When honey
    // begins in the same poll, now.honey keeps this line back.
    if (!now.honey && before.jar && !now.jar) React(Group::HoneyMiss);
    // Jar, sword and portal are announced once their first-time line has been seen, so the
    // ordinary remark does not come ahead of the introduction.
    if (!now.honey && now.jar && !before.jar && Seen("divir.first.honey")) React(Group::Jar, Topic::HoneyPot);
    if (now.sword && !before.sword && Seen("divir.first.flip")) React(Group::Sword, Topic::Sword);
    if (now.portal && !before.portal && Seen("divir.first.crepe")) React(Group::Portal, Topic::Portal);
    // Fires on leaving the crepe dimension, not on entering it.
    if (before.crepe && !now.crepe && !SayFirst("divir.first.crepe", Soon)) React(Group::Crepe);
}

void DiVirChatter::PollLevel(bool between) {
    constexpr double wall = 45;
    const LevelController* level = LevelController::Instance;
    // A new level restarts both clocks: levelSince for the stuck tip and noKillFor for the wall
    // line.
    if (level && level->LevelIndex() != lastLevel) {
        lastLevel = level->LevelIndex();
        levelSince = Time::Real();
        noKillFor = 0;
        wallSaid = false;
    }
    // Moving the start along with the pause keeps the elapsed time unchanged: after 10 paused
    // seconds levelSince is 10 seconds later too. This relies on the method being called once
    // every PollSeconds.
    if (TimeDirector::IsPaused()) levelSince += PollSeconds;
    else if (!between && !CrepeDimension::Active() && level && !level->InPreview()) noKillFor += PollSeconds;
    // The exchange runs only after 45 seconds without a kill and lets one line through. A kill, a
    // new level or a new run arms it again.
    if (noKillFor >= wall && !std::exchange(wallSaid, true)) PotFull() ? React(Group::PotFull) : React(Group::Wall, Topic::Level);

    // Within a run the crowd only grows.
    const int crowd = CrowdStep();
    if (!between && crowd > crowdStep) React(Group::Crowd);
    // Taking the larger value keeps the step from falling during a run, so merging from 100 pieces
    // down to 90 and growing back does not bring the same remark again. Between runs it follows
    // the real count.
    crowdStep = between ? crowd : std::max(crowd, crowdStep);
}

void DiVirChatter::PollTips() {
    constexpr double comfort = 300, drag = 720, stuck = 150;
    if (Stage() > 0) return;
    // Without a save the time since the session began stands in for the playtime, so the tips
    // still come, only counted from this start.
    const double now = Time::Real(), played = SaveSystem::Instance ? SaveSystem::Instance->PlaytimeSeconds() : now - sessionStart;
    if (played >= comfort && Seen(TutorialKeys::Throw)) Enqueue("divir.tip.comfort", Kind::Tip, Patient);
    if (played >= drag) Enqueue("divir.tip.drag", Kind::Tip, Patient);
    // AscensionAdvice::Given comes first and the instance is used after it without a check of its
    // own, so the order of these conditions matters.
    if (now - levelSince >= stuck && AscensionAdvice::Given() && AscensionSystem::Instance->Experienced())
        Enqueue("divir.tip.stuck", Kind::Tip, Soon, Topic::GoodTime);
}

void DiVirChatter::OnKill(const LevelController::KillInfo& kill) {
    constexpr double within = 8;
    const LevelTable* table = LevelController::Instance ? LevelController::Instance->Table() : nullptr;
    if (!table || Moment::Is(Moment::TestRoom)) return;
    noKillFor = 0;
    // A kill ends the stall, so the wall line may come again after the next 45 quiet seconds.
    wallSaid = false;
    kills.push_back(Time::Real());
    DropOlder(kills, within);
    if (kill.final) Enqueue("divir.first.end", Kind::Once, Patient);
    // The last level has no successor whose surface could be new, hence index + 1 < Count. When
    // the remark is queued, it takes the place of the boss or sweep line for the same kill.
    if (kill.firstEver && kill.entersNewGroup && kill.index + 1 < table->Count() && RemarkOnKind()) return;
    // A sweep needs at least four kills within eight seconds, this one included, since the kill is
    // already in the list.
    if (kill.isBoss) React(Group::Boss);
    else if (kills.size() > 3) React(Group::Sweep);
}

// The one that lies there.
bool DiVirChatter::RemarkOnKind() {
    // This is the surface of the level now on the field, not that of the level a kill has just
    // finished.
    const std::string_view surface = SurfaceNow();
    return std::ranges::find(DiVirLines::Materials, surface) != std::end(DiVirLines::Materials)
        && Enqueue("divir.mat." + std::string(surface), Kind::Once, Patient, Topic::Kind);
}

// --- Cards, relics, the garden ---

void DiVirChatter::OnShopChanged() {
    // The counts are stored before the check for restoring, so cards brought back from a save or
    // an ascension become the new baseline and are not greeted as purchases.
    const Tiers now = OwnedTiers(), before = std::exchange(tiers, now);
    if ((EconomyManager::Instance && EconomyManager::Instance->Restoring()) || (AscensionSystem::Instance && AscensionSystem::Instance->Restoring())) return;
    for (std::size_t i = 0; i < now.size(); ++i)
        if (before[i] == 0 && now[i] > 0) Enqueue("divir.cut." + std::string(DiVirLines::Tiers[i]), Kind::Once, Patient, Topic::Run);
}

void DiVirChatter::OnBoonPicked(const BoonDef& boon) {
    // The tip explains boons the first time; a reaction to the rarity follows once the tip can no
    // longer be queued.
    if (Enqueue("divir.tip.boon", Kind::Tip, Patient, Topic::Boons)) return;
    React(boon.rarity == BoonRarity::Legendary ? Group::BoonBig : Group::Boon, Topic::Boons);
}

void DiVirChatter::OnPulled(const std::vector<RelicGrant>& grants) {
    constexpr float life = 120;
    // Anything rarer than Epic counts, and one such relic in the whole pull is enough. Grants
    // without a definition are passed over.
    const bool legend = std::ranges::any_of(grants, [](const RelicGrant& grant) { return grant.def && grant.def->rarity > RelicRarity::Epic; });
    // The order is a ranking: the first legend beats the first relic. A pull without a legend goes
    // straight to the second check.
    if ((legend && SayFirst("divir.first.legend", life, Topic::Lasting)) || SayFirst("divir.first.relic", life, Topic::Lasting)) return;
    React(legend ? Group::PullLegend : Group::Pull, Topic::Lasting);
}

void DiVirChatter::OnHarvest(bool golden, bool byHand) {
    // Harvests that were not made by hand skip the introduction. They are mentioned only when
    // golden, by the check below.
    if (byHand && SayFirst("divir.first.harvest", Soon)) return;
    if (golden) React(Group::Golden);
    else if (byHand) React(Group::Harvest);
}

void DiVirChatter::OnFlipStruck(int flips) {
    // A single flip is too ordinary to remark on, and it does not end the flip tutorial either.
    if (flips < 2) return;
    if (DiVirDialog::CurrentKey() == TutorialKeys::Flip) Mark(TutorialKeys::Flip);  // who can do it needn't read on
    if (!SayFirst("divir.first.flip", Soon)) React(Group::Flip);
}

void DiVirChatter::OnPromoted(int grade) {
    constexpr int golden = 4;
    // With grade 4 the golden line is tried first and the merge line only if that one is not
    // taken. At grade 3 the golden check is skipped altogether.
    if ((grade >= golden && SayFirst("divir.first.golden", Soon)) || SayFirst("divir.first.merge", Soon)) return;
    React(Group::Merge);
}

// --- Runs and cycles ---

void DiVirChatter::OnRunReset() {
    // Taken when the run ends, before the player buys in the tree. OnEnterGame compares against
    // it, so exactly what was opened in between counts as new.
    features = OpenFeatures();
    crowdStep = 0;
    kills.clear();
}

void DiVirChatter::OnEnterGame() {
    if (Moment::Is(Moment::TestRoom)) return;
    noKillFor = 0;
    wallSaid = false;
    levelSince = Time::Real();

    // Comes before the features are compared, so leftovers from the last game are offered ahead of
    // the news of this run.
    MakeUp();
    bool queued = false;
    // The snapshot moves on with the comparison, so entering again without a purchase announces
    // nothing.
    const Features now = OpenFeatures(), before = std::exchange(features, now);
    for (std::size_t i = 0; i < now.size(); ++i)
        if (now[i] && !before[i]) queued |= Enqueue(DiVirLines::Features[i], Kind::Once, Patient, i == 0 ? Topic::HoneyToCome : Topic::Lasting);

    const int ascensions = AscensionSystem::Instance ? AscensionSystem::Instance->TotalAscensions() : 0;
    if (TranscendSystem::Count() == 0) {
        // Each line belongs to one exact count, so a save that enters at 7 ascensions gets none of
        // them. After a transcend they no longer apply.
        constexpr std::pair<int, std::string_view> Milestones[] = {{1, "divir.first.run2"}, {5, "divir.asc.5"}, {10, "divir.asc.10"}};
        for (const auto& [run, line] : Milestones)
            if (ascensions == run) queued |= SayFirst(line, Patient);
    }
    // No ascension yet but a stage above 0 means the first run of a new cycle. Any other start
    // gets the ordinary run line, unless something more particular is already queued.
    if (ascensions == 0 && Stage() > 0) CycleBeat(Stage());
    else if (!queued) React(Group::Run);
}

// The first run after a transcend: a new picture of the story, a first word of its stage, or a line of the moment.
void DiVirChatter::CycleBeat(int stage) {
    // Indexed by stage, so it covers stages 0 to 4. The 0 at both ends means no chance line there;
    // a longer range of stages needs more entries.
    constexpr double chances[] = {0, 0.7, 0.6, 0.5, 0};
    constexpr float life = 30;
    bool queued = false;
    // Pictures are numbered from 1 and their lines from 0, so picture 3 speaks Pictures[2]. The
    // result 0 means that no picture is due.
    if (const int picture = TakeClearPicture()) {
        StoryPictureOverlay::Reveal(picture, nullptr);
        Enqueue(DiVirLines::Pictures[picture - 1], Kind::Once, Patient);
        queued = true;
    } else {
        // No new picture is due, so the first cleared door whose line was never said gets its
        // turn. The loop stops there: one such line per cycle is enough.
        for (int i = 0; !queued && i < std::min(VoidDoors::ClearedCount(), int(std::size(DiVirLines::Pictures))); ++i)
            queued = SayFirst(DiVirLines::Pictures[i], Patient, Topic::Lasting);
    }
    if (const std::string_view enter = DiVirLines::Enter(stage); !enter.empty()) queued |= SayFirst(enter, Patient, Topic::Lasting);
    const auto lines = DiVirLines::Cycle(stage);
    // The chance is rolled last, so a cycle that already has something to say draws no random
    // number.
    if (queued || lines.empty() || !chance.Chance(chances[stage])) return;
    Enqueue(lines[std::size_t(chance.Below(int(lines.size())))], Kind::Cycle, life, Topic::Run);
}

int DiVirChatter::TakeClearPicture() {
    // Goes from the lowest number up and takes one per call, so two doors cleared at once show
    // their pictures in two cycles. The smaller bound keeps it within the pictures that have a
    // line.
    for (int picture = 1; picture <= std::min(VoidDoors::ClearedCount(), int(std::size(DiVirLines::Pictures))); ++picture) {
        if (Seen(StoryRecord::ShownKey(picture))) continue;
        // Marked before it is shown, so the next call moves on to the next picture.
        Mark(StoryRecord::ShownKey(picture));
        StoryRecord::MarkSeen(picture);
        return picture;
    }
    return 0;
}

// --- The hand ---

// A petted hamster answers at once, but never cuts off what matters.
void DiVirChatter::OnPet() {
    constexpr double window = 4;
    constexpr float seconds = 1.8f;
    constexpr int many = 5;
    // The window starts with the first pet and does not slide. Five pets at 0, 1, 2, 3 and 3.9
    // seconds make many; one at 4.5 starts again at 1.
    if (Time::Real() - petsSince > window) {
        petsSince = Time::Real();
        pets = 0;
    }
    ++pets;
    if (const std::string_view shown = DiVirDialog::CurrentKey(); !shown.empty() && !DiVirLines::IsPrattle(shown)) return;
    std::string_view key;
    // If there is no line for many pets, the key stays empty and the plain answer below steps in.
    if (pets >= many && !OnCooldown(Group::PetMany)) key = DiVirLines::Pick(Group::PetMany, Stage(), chance);
    if (key.empty()) key = DiVirLines::Pick(Group::Pet, Stage(), chance);
    if (!key.empty()) HamsterCompanion::Instance->Say(key, seconds);
}

void DiVirChatter::AnswerHand(Group group) {
    // The random roll stands last, so it is made only when an answer is possible at all.
    if (Blocked(true) || DiVirDialog::Visible() || OnCooldown(group) || !chance.Chance(double(DiVirLines::Of(group).chance))) return;
    if (const std::string_view key = DiVirLines::Pick(group, Stage(), chance); !key.empty()) Say(key, Kind::Hand);
}

void DiVirChatter::OnLift() {
    // Whoever lifts the hamster has no more need of the tip, so PollTips will find it already
    // used.
    Mark("divir.tip.drag");  // found without it
    AnswerHand(Group::Lift);
}

void DiVirChatter::OnLand() { AnswerHand(Group::Drop); }

void DiVirChatter::OnBump(int pieces) {
    // Three pieces are the least worth a word; the run home reports smaller numbers too.
    if (pieces > 2) AnswerHand(Group::Bump);
}

// --- At the start ---

// What the last game had no time to say, and is still so. All else that was never said stays unsaid.
void DiVirChatter::MakeUp() {
    const AscensionSystem* run = AscensionSystem::Instance;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    // The exchange is evaluated last, so a call that comes too early, without a run system or
    // while reentry is awaited, does not use up the one chance of this start.
    if (!run || run->AwaitingReentry() || std::exchange(startMadeUp, true)) return;
    RemarkOnKind();
    if (run->TotalAscensions() == 1 && TranscendSystem::Count() == 0) SayFirst("divir.first.run2", Patient);
    if (tree && tree->HoneyZoneUnlocked()) SayFirst(DiVirLines::Features[0], Patient, Topic::HoneyToCome);
}

// Saves from before it could speak.

void DiVirChatter::MarkPast() {
    const SaveSystem* save = SaveSystem::Instance;
    // Runs on every call, ahead of the version check, so the record of the story keeps up with the
    // save even when the rest is long done.
    StoryRecord::SyncFromSave(RelicSystem::Instance, save && save->EndingSeen());
    if (Seen(Version)) return;
    Mark(Version);
    // A new game has no past to mark. Version is set all the same, so its later loads are not
    // taken for an old save.
    if (SaveSystem::LoadedFresh()) return;

    // Marks all the keys when the condition holds and leaves them untouched otherwise, so nothing
    // already seen is taken back.
    const auto markIf = [](bool past, std::initializer_list<std::string_view> keys) {
        for (std::string_view key : keys)
            if (past) Mark(key);
    };
    if (const LevelController* level = LevelController::Instance; level && level->Table()) {
        // The level after the best one has been reached and so its surface was seen: with best 4
        // and last 9, levels 0 to 5 count. The smaller bound keeps a finished table from being
        // read past its end.
        const int best = level->BestLevelIndex(), last = level->Table()->Count() - 1;
        for (int i = 0; i <= std::min(best + 1, last); ++i)
            if (const auto surface = SurfaceOf(level->Table()->Get(i)); !surface.empty()) Mark("divir.mat." + std::string(surface));
        markIf(best >= last, {"divir.first.end"});
        markIf(best > 2, {"divir.tip.boon"});
    }
    if (const SkillTreeSystem* tree = SkillTreeSystem::Instance) {
        for (std::string_view tier : DiVirLines::Tiers)
            if (tree->IsCutleryUnlocked(tier)) Mark("divir.cut." + std::string(tier));
        // In the order of OpenFeatures. An open feature marks both its announcement and its
        // first-time line, so neither turns up late in an old save.
        constexpr std::string_view firsts[] = {"divir.first.honey", "divir.first.harvest", "divir.first.flip", "divir.first.crepe", "divir.first.merge"};
        const Features open = OpenFeatures();
        for (std::size_t i = 0; i < open.size(); ++i) markIf(open[i], {DiVirLines::Features[i], firsts[i]});
    }
    const int ascensions = AscensionSystem::Instance ? AscensionSystem::Instance->TotalAscensions() : 0;
    markIf(ascensions > 0, {"divir.first.run2"});
    markIf(ascensions > 2, {"divir.tip.stuck"});
    markIf(ascensions > 4, {"divir.asc.5"});
    markIf(ascensions > 9, {"divir.asc.10"});
    markIf(RelicSystem::Instance && RelicSystem::Instance->DistinctOwned() > 0, {"divir.first.relic"});
    // The same 300 seconds after which PollTips would offer the tip.
    markIf(save && save->PlaytimeSeconds() >= 300, {"divir.tip.comfort"});
}

} // namespace Marrowvane
