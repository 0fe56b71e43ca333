/*
 * Collects lines the hamster could say and lets them out one at a time, when nothing else speaks.
 * Reactions and firsts enter the queue through Enqueue; a few times a second Update polls the
 * game, puts a line that was cut short back in front, says the first line that is ready, and then
 * perhaps a musing. All deadlines are on the real clock. Lines for once in a game are marked as
 * seen when they were heard, not when they were queued, so an interrupted one can come again.
 */
#include "companion/DiVirChatter.h"

#include "ascension/ceremony/AscensionCeremony.h"
#include "boons/BoonCardOverlay.h"
#include "companion/Attention.h"
#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "companion/TutorialDirector.h"
#include "companion/TutorialSpot.h"
#include "cutlery/CutleryInstance.h"
#include "platform/Moment.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "text/Loc.h"
#include "title/transition/TiledSceneTransition.h"

namespace Marrowvane {

namespace {

constexpr double GapAfterAny = 8, AmbientWindow = 300, AfterScript = 75, AfterStart = 20;

using Kind = DiVirChatter::Kind;
bool OnceInAGame(Kind kind) { return kind == Kind::Once || kind == Kind::Tip; }
bool Ambient(Kind kind) { return kind == Kind::Reaction || kind == Kind::Idle; }

// How talkative it is in each stage of the story.
struct Mood {
    // Silence is measured from when the dialog was last shown, whoever used it.
    double ambientGap;            // seconds of silence before a reaction or a musing
    std::size_t ambientCap;       // most of them within the window
    double idleLeast, idleMost;   // seconds to the next musing
};
// Indexed by Stage, so there must be five rows. In stage 2 a reaction or musing needs 45 seconds
// of silence and fewer than 2 in the last 300. The cap of 0 in stage 4 rules both out.
constexpr Mood Moods[] = {{30, 3, 105, 175}, {30, 3, 105, 175}, {45, 2, 160, 260}, {60, 1, 240, 360}, {60, 0, 240, 360}};

// Musings that need a reason, each with its weight.
struct Reason {
    std::string_view key;
    int weight;
    // Played is the time in seconds since this session started, so 1500 stands for 25 minutes.
    bool (*holds)(double played);
};
const SkillTreeSystem* Tree() { return SkillTreeSystem::Instance; }
constexpr Reason Reasons[] = {
    {"divir.idle.jam", 2, [](double) { return AscensionSystem::Instance && AscensionSystem::Instance->Experienced(); }},
    {"divir.idle.crowd", 2, [](double) { return CutleryInstance::Active.size() >= 60; }},
    {"divir.idle.garden", 2, [](double) { return Tree() && Tree()->GardenUnlockedCached(); }},
    {"divir.idle.honey", 2, [](double) { return Tree() && Tree()->HoneyZoneUnlocked(); }},
    {"divir.idle.saw", 2, [](double) { return Tree() && Tree()->IsCutleryUnlocked("chainsaw"); }},
    {"divir.idle.relic", 2, [](double) { return RelicSystem::Instance && RelicSystem::Instance->DistinctOwned() >= 5; }},
    {"divir.idle.water", 2, [](double played) { return played >= 1500; }},
    {"divir.idle.break", 2, [](double played) { return played >= 3000; }},
    {"divir.idle.again", 2, [](double) { return LevelController::Instance && LevelController::Instance->Lap() > 0; }},
    {"divir.idle.minion", 2, [](double) { return Tree() && Tree()->MinionMaxCount() > 0; }},
    {"divir.idle.crepe", 2, [](double) { return Tree() && Tree()->CrepeUnlocked(); }},
    {"divir.idle.flip", 2, [](double) { return Tree() && Tree()->FlipSwordUnlocked(); }},
    {"divir.idle.merge", 2, [](double) { return Tree() && Tree()->CutleryMergeUnlocked(); }},
    {"divir.idle.ripe", 1, [](double) { return Tree() && Tree()->GardenUnlockedCached(); }},
    {"divir.idle.deep", 2, [](double) { return (AscensionSystem::Instance && AscensionSystem::Instance->TotalAscensions() > 2) || TranscendSystem::Count() > 0; }},
    {"divir.idle.stretch", 2, [](double played) { return played >= 4500; }},
};

} // namespace

int DiVirChatter::Stage() {
    // The highest stage that fits wins. One cleared door gives 2 even without a transcend, three
    // transcends give 2 without a door, and the gate alone gives 3.
    const int doors = VoidDoors::ClearedCount(), transcends = TranscendSystem::Count();
    if (doors > 3) return 4;
    if (doors > 1 || TranscendSystem::Gate()) return 3;
    if (doors == 1 || transcends > 2) return 2;
    return transcends > 0 ? 1 : 0;
}

bool DiVirChatter::Seen(std::string_view key) { return TutorialDirector::Seen(key); }
void DiVirChatter::Mark(std::string_view key) { TutorialDirector::Mark(key, false); }

// --- The queue ---

// Who has come far is told of no more firsts.
bool DiVirChatter::Muted(std::string_view key, Kind kind) {
    if (kind == Kind::Tip) return Stage() > 0;
    constexpr std::string_view firsts[] = {"divir.mat.", "divir.cut.", "divir.sys.", "divir.first.", "divir.asc."};
    // Lines of this kind with other beginnings still come through in later stages.
    return kind == Kind::Once && Stage() > 1 && std::ranges::any_of(firsts, [&](std::string_view start) { return key.starts_with(start); });
}

bool DiVirChatter::Waits(std::string_view key) const { return std::ranges::any_of(queue, [&](const Pending& line) { return line.key == key; }); }

bool DiVirChatter::Enqueue(std::string_view key, Kind kind, float life, Topic topic) {
    // False means seen or muted. A line that already waits returns true, but keeps its old
    // deadline and topic.
    if ((OnceInAGame(kind) && Seen(key)) || Muted(key, kind)) return false;
    if (!Waits(key)) queue.push_back({std::string(key), kind, Time::Real() + double(life), topic});
    return true;
}

// At most one line at a time. One that has to wait holds up none behind it.
void DiVirChatter::FlushQueue() {
    // Stale lines go first, among them those marked as seen elsewhere while they waited here.
    std::erase_if(queue, [](const Pending& line) {
        return Time::Real() > line.until || line.topic.Over() || (OnceInAGame(line.kind) && Seen(line.key));
    });
    // Readiness depends on the kind, so a tip can pass a reaction that still needs a longer
    // silence.
    const auto next = std::ranges::find_if(queue, [&](const Pending& line) { return Ready(line.kind); });
    if (next == queue.end()) return;
    // Taken out before the erase, which destroys the element.
    const Pending line = std::move(*next);
    queue.erase(next);
    // Reactions and musings aren't kept in telling: cut short, they are gone.
    if (Ambient(line.kind)) return Say(line.key, line.kind, line.topic);
    telling = line;
    // The callback runs later, so it holds its own copy of the line and checks that the chatter
    // still exists.
    Say(line.key, line.kind, line.topic, [line] {
        if (OnceInAGame(line.kind)) Mark(line.key);
        if (Instance) Instance->telling.reset();
    });
}

// What was cut short is still news.
void DiVirChatter::ResumeTelling() {
    constexpr double patience = 60;
    // While telling is set, the line hasn't been heard to its end. If the dialog shows another key
    // or none, it was interrupted.
    if (!telling || DiVirDialog::CurrentKey() == telling->key) return;
    // A line with 10 seconds left gets 60, since it has to wait for silence again; one with more
    // keeps it.
    telling->until = std::max(telling->until, Time::Real() + patience);
    queue.insert(queue.begin(), std::move(*telling));
    telling.reset();
}

bool DiVirChatter::Ready(Kind kind) {
    const double now = Time::Real(), silence = now - DiVirDialog::LastShownAt;
    if (now < quietUntil || DiVirDialog::Visible()) return false;
    if (Ambient(kind)) {
        const Mood& mood = Moods[Stage()];
        // Old entries must go before the count below, or the cap would hold for the whole session.
        DropOlder(ambient, AmbientWindow);
        if (silence < mood.ambientGap || ambient.size() >= mood.ambientCap) return false;
    }
    return silence >= GapAfterAny && !Blocked(false);
}

void DiVirChatter::DropOlder(std::deque<double>& times, double seconds) {
    while (!times.empty() && Time::Real() - times.front() > seconds) times.pop_front();
}

// Something else matters more. To the hand that holds it, it also answers outside of its pot.
bool DiVirChatter::Blocked(bool hand) {
    const HamsterCompanion* hamster = HamsterCompanion::Instance;
    // Without a hamster everything is blocked, which keeps FlushQueue from taking out a line
    // nobody could say.
    if (!hamster || hamster->Scripted || (!hand && !hamster->AtHome())) return true;
    return TutorialDirector::Teaching() || DiVirDialog::Talking() || TutorialSpot::Showing() || BoonCardOverlay::Showing() || Attention::Taken();
}

void DiVirChatter::Say(std::string_view key, Kind kind, Topic topic, std::function<void()> heard) {
    if (!HamsterCompanion::Instance) return;
    HamsterCompanion::Instance->Say(key, Seconds(key, kind), std::move(heard), topic);
    if (Ambient(kind)) ambient.push_back(Time::Real());
    // Any line puts off the next musing, and max keeps a later time that was already set.
    nextIdleAt = std::max(nextIdleAt, Time::Real() + IdlePause());
}

float DiVirChatter::Seconds(std::string_view key, Kind kind) {
    // Measured on the translated text, so the time fits the language. A tip of 30 characters stays
    // for 2 + 2.1 = 4.1 seconds, a reaction of 20 for 1.5 + 1.2 = 2.7.
    const auto length = float(Text::Length16(Loc::T(key)));
    return kind == Kind::Tip ? Clamp(2 + 0.07f * length, 3.5f, 5.f) : Clamp(1.5f + 0.06f * length, 2.f, 3.f);
}

// A try starts the pause, whether it speaks or not.
bool DiVirChatter::OnCooldown(Group group) {
    double& until = cooldownUntil[std::size_t(group)];
    if (Time::Real() < until) return true;
    until = Time::Real() + double(DiVirLines::Of(group).cooldown);
    return false;
}

void DiVirChatter::React(Group group, Topic topic) {
    const std::string_view key = DiVirLines::Pick(group, Stage(), chance);
    const DiVirLines::Occasion& occasion = DiVirLines::Of(group);
    // The order matters: without a fitting line the pause doesn't start, but a failed roll of the
    // chance does start it.
    if (!key.empty() && !OnCooldown(group) && chance.Chance(double(occasion.chance))) Enqueue(key, Kind::Reaction, occasion.life, topic);
}

// --- Musings ---

double DiVirChatter::IdlePause() { return chance.Range(Moods[Stage()].idleLeast, Moods[Stage()].idleMost); }

void DiVirChatter::TryIdle() {
    constexpr std::size_t remembered = 5;
    if (Stage() == 4) {
        // Nothing is said in the last stage; this just spaces out the checks.
        nextIdleAt = Time::Real() + 60;
    } else if (!Ready(Kind::Idle)) {
        nextIdleAt = Time::Real() + chance.Range(10, 20);
    } else if (const auto lines = Musings(); !lines.empty()) {
        // If no musing is left, nextIdleAt stays in the past and the next poll tries again.
        const std::string_view line = lines[std::size_t(chance.Below(int(lines.size())))];
        recentMusings.emplace_back(line);
        if (recentMusings.size() > remembered) recentMusings.pop_front();
        Say(line, Kind::Idle);
        nextIdleAt = Time::Real() + IdlePause();
    }
}

// None of the last ones. What stands there twice is twice as likely.
std::vector<std::string_view> DiVirChatter::Musings() const {
    auto lines = DiVirLines::Idle(Stage());
    // Reasons count in the first stage alone. A weight of 2 puts the key in twice.
    if (Stage() == 0)
        for (const Reason& reason : Reasons)
            if (reason.holds(Time::Real() - sessionStart)) lines.insert(lines.end(), std::size_t(reason.weight), reason.key);
    // Removes every copy of a recent line, so its weight doesn't bring it back early.
    std::erase_if(lines, [&](std::string_view line) { return std::ranges::find(recentMusings, line) != recentMusings.end(); });
    return lines;
}

// --- A frame ---

bool DiVirChatter::BetweenRuns() {
    const AscensionSystem* ascension = AscensionSystem::Instance;
    // No ascension system counts as between runs.
    return !ascension || ascension->AwaitingReentry() || AscensionCeremony::Active();
}

void DiVirChatter::Update() {
    // Comes before every return, so input is noted even when the hamster has left or the game is
    // minimised.
    TrackInput();
    if (HamsterCompanion::Departed()) return;
    if (Moment::Is(Moment::Minimised)) {  // nobody would hear it: all that waits goes on waiting
        for (Pending& line : queue) line.until += double(Time::RealDelta());
        return;
    }
    const double now = Time::Real();
    const bool scripted = HamsterCompanion::Instance && HamsterCompanion::Instance->Scripted;
    // Notices the frame in which a scripted scene ends and then asks for 75 seconds of quiet. It
    // stands before the poll's limit, so that a scene shorter than a poll isn't missed.
    if (std::exchange(wasScripted, scripted) && !scripted) quietUntil = std::max(quietUntil, now + AfterScript);
    if (now < nextPoll) return;
    nextPoll = now + PollSeconds;
    if (Moment::Is(Moment::TestRoom) || TiledSceneTransition::IsRunning()) return;

    HookGarden();
    const bool between = BetweenRuns();
    PollField(between);
    PollHands(between);
    PollLevel(between);
    PollTips();
    // Before the flush, so an interrupted line has the first claim.
    ResumeTelling();
    FlushQueue();
    // Read after the flush: a line just said has moved nextIdleAt on, and no musing follows on its
    // heels.
    if (now >= nextIdleAt) TryIdle();
}

void DiVirChatter::Created() {
    // The first one stays; a second removes itself and leaves Instance alone.
    if (Instance) return Destroy(this);
    Instance = this;
}

void DiVirChatter::Start() {
    sessionStart = lastInputAt = levelSince = Time::Real();
    MarkPast();
    MakeUp();
    Listen();
    Remember();
    // Nothing from the queue is said in the first 20 seconds, and the first musing is tried after
    // 60 to 100.
    quietUntil = sessionStart + AfterStart;
    nextIdleAt = sessionStart + chance.Range(60, 100);
}

} // namespace Marrowvane
