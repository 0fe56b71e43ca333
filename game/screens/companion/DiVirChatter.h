#pragma once

#include "Engine.h"
#include "companion/DiVirLines.h"
#include "run/LevelController.h"
#include "text/Topic.h"

#include <array>
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

class Garden;
class RelicSystem;
struct BoonDef;
struct RelicGrant;

// Decides when the hamster speaks of its own accord: to what happens in play, to what it sees for the first time, to the hand
// that pets it, and now and then to nobody. It never chatters without a pause, and keeps quiet while anything else matters.
//
// The queue and its manners stand in DiVirChatter.cpp, what it reacts to in DiVirReactions.cpp, what it says in DiVirLines.
class DiVirChatter final : public Component {
public:
    static constexpr int ExecutionOrder = 60;
    static inline Ref<DiVirChatter> Instance;
    enum class Kind { Hand, Once, Tip, Reaction, Idle, Cycle };

    static int Stage();               // of the story, 0 to 4
    static int TakeClearPicture();    // a picture of a door's first clear that wasn't shown yet, now taken; 0 for none

    // Whether the line waits now or did before. It is said when its time has come, if its moment still lasts then.
    bool Enqueue(std::string_view key, Kind kind, float life, Topic topic = {});
    bool Waits(std::string_view key) const;
    static float Seconds(std::string_view key, Kind kind);  // for which it stays up

    void Created() override;
    void Start() override;
    void Update() override;

private:
    using Group = DiVirLines::Group;

    static constexpr double PollSeconds = 0.25;

    // Manners.
    static bool Seen(std::string_view key);
    static void Mark(std::string_view key);
    static bool Muted(std::string_view key, Kind kind);
    static bool Blocked(bool hand);
    bool Ready(Kind kind);
    void Say(std::string_view key, Kind kind, Topic topic = {}, std::function<void()> heard = {});
    void FlushQueue();
    void ResumeTelling();
    void TryIdle();
    static void DropOlder(std::deque<double>& times, double seconds);
    std::vector<std::string_view> Musings() const;
    double IdlePause();
    bool OnCooldown(Group group);
    void React(Group group, Topic topic = Topic::Run);
    bool SayFirst(std::string_view key, float life, Topic topic = Topic::Run) { return !Seen(key) && Enqueue(key, Kind::Once, life, topic); }

    // What it watches.
    static bool BetweenRuns();
    void Listen();
    void HookGarden();
    void MarkPast();
    void MakeUp();
    void TrackInput();
    void PollField(bool between);
    void PollHands(bool between);
    void PollLevel(bool between);
    void PollTips();
    void Remember();
    static int CrowdStep();

    // What it hears.
    void OnPet();
    void OnLift();
    void OnLand();
    void OnBump(int pieces);
    void AnswerHand(Group group);
    void OnKill(const LevelController::KillInfo& kill);
    bool RemarkOnKind();
    void OnShopChanged();
    void OnRunReset();
    void OnEnterGame();
    void CycleBeat(int stage);
    void OnBoonPicked(const BoonDef& boon);
    void OnPulled(const std::vector<RelicGrant>& grants);
    void OnHarvest(bool golden, bool byHand);
    void OnFlipStruck(int flips);
    void OnFlipMissed() { React(Group::FlipMiss); }
    void OnPromoted(int grade);

    struct Pending {
        std::string key;
        Kind kind;
        double until;
        Topic topic;
    };
    std::vector<Pending> queue;
    std::optional<Pending> telling;  // news that couldn't be read yet
    std::array<double, std::size_t(Group::Count)> cooldownUntil{};
    std::deque<double> ambient;             // when reactions and musings were said lately
    std::deque<std::string> recentMusings;
    Mulberry chance{std::uint32_t(Random::RunSeed()) ^ 0xC4A77E2};
    double nextPoll = 0, nextIdleAt = 0, quietUntil = 0, sessionStart = 0;
    bool wasScripted = false, startMadeUp = false;

    // The field as it was at the last poll.
    struct Field {
        bool honey, jar, crepe, sword, portal;
        static Field Now();
    } was{};
    int crowdStep = 0, lastLevel = -1;
    double levelSince = 0, noKillFor = 0;
    bool wallSaid = false;
    std::deque<double> kills;
    std::deque<std::pair<double, std::int64_t>> hops;  // when, and how many there had been
    using Tiers = std::array<int, std::size(DiVirLines::Tiers)>;
    using Features = std::array<bool, std::size(DiVirLines::Features)>;
    static Tiers OwnedTiers();
    static Features OpenFeatures();
    Tiers tiers{};
    Features features{};

    // The player.
    Vec2 lastPointer;
    double lastInputAt = 0, awayAt = Time::LongAgo, petsSince = Time::LongAgo;
    bool awayShown = false;
    int pets = 0;
    Ref<Garden> garden;
    static inline Fresh<bool> awayCounted{false};
};

} // namespace Marrowvane
