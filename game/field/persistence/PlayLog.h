#pragma once

#include "Engine.h"
#include "cutlery/HopSource.h"
#include "persistence/PlayLogFile.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>

namespace Engine::Jobs {
struct Task;
}

namespace Marrowvane {

struct TreeNodeDef;

// Keeps figures of how a slot is played: runs, what was bought between them, and what happened when. The settings show a
// summary; nothing else reads them.
class PlayLog final : public Component {
public:
    static inline Ref<PlayLog> Instance;
    static inline bool AutoPurchasing = false;  // purchases made now are the auto-buyer's

    // What the rest of the game tells. Nothing happens where no log is kept.
    enum class Feature {
        HoneySpawned, HoneyCaught, FlipSummoned, FlipHit, CrepeOpened, CrepeEntered,
        RiftOpened, RiftClicked, ForkPlunged, GrabSlammed, MagnetPlaced, TailHops,
    };
    static void Count(Feature feature);
    static void CountHop(HopSource source) { CountHop(std::size_t(source)); }
    static void CountFingerHop() { CountHop(FingerHops); }  // beside the manual one that it is
    static void RecordEvent(std::string_view key, float value);
    static void RecordNextFrame(std::string_view key);  // its value is how long this frame takes, in milliseconds
    static void RecordNodeView(std::string_view id);
    static void RecordBoon(std::string_view id);

    static std::string FilePath();
    void Save();
    void StartOver();                        // puts the log aside and begins a new one
    std::string Summary(int recentRuns);     // for the player to read (PlayLogSummary.cpp, with its words below)
    const PlayLogData& Data() const { return data; }

    static bool IsShopBuy(std::int64_t levelsBefore, std::int64_t levelsNow, std::int64_t spendFrame, std::int64_t frame) {
        return levelsBefore < levelsNow && spendFrame == frame;
    }
    PlayLogRun WholeRun(std::size_t last) const;  // of its last record and those before it, all that a player reads
    static double ManualShare(const PlayLogRun& run);
    static std::string RunLabel(const PlayLogRun& run);  // "5", or "2-3" after two transcends
    static std::string Percent(double share);

    void Created() override;
    void Start() override;
    void Update() override;
    void Paused(bool paused) override { if (paused) Save(); }
    void Quitting() override { Save(); }
    void Destroyed() override { Save(); }
    static void ResetStatics();

private:
    static constexpr std::size_t FingerHops = std::size_t(Enum::Count<HopSource>()), HopCounters = FingerHops + 1;
    static void CountHop(std::size_t counter);

    // Runs are known by their place in the log.
    static constexpr int None = -1;
    PlayLogRun* Run(int index) { return index == None ? nullptr : &data.runs[std::size_t(index)]; }
    PlayLogRun* Current() { return Run(current); }
    PlayLogRun* Shopping() { return Run(shopping); }

    void Open();
    void FollowGame();
    void Listen();
    void BeginPlay();
    void BeginRun();
    void TrimKills();
    void FoldHops();
    void Freshen();
    void SaveBeside();  // while the game goes on
    void TakeSample(bool pointerMoved);
    void SnapshotTree();
    std::int64_t UpgradeLevels() const;

    void OnRunReset();
    void OnEnterGame();
    void OnJamChanged();
    void OnGoldChanged(double gold);
    void OnLevelKilled();
    void OnTreeChanged();
    void OnUpgradesChanged();
    void OnNodePurchased(const TreeNodeDef& node, int level);

    PlayLogData data;
    int current = None;   // the run that is being played
    int shopping = None;  // the run that ended last: what is bought now belongs to it
    bool dirty = false;
    double sampleAt = 0, saveAt = 0;
    std::shared_ptr<const Jobs::Task> writing;
    Vec2 lastPointer;
    std::int64_t lastJam = 0, upgradeLevels = 0, spendFrame = -1;
    double lastGold = 0;
    std::vector<int> treeLevels;  // by the node's index
    std::string frameKey;
    std::int64_t frameAsked = 0;

    static inline std::array<int, HopCounters> hops{};  // not in the run's record yet
};

} // namespace Marrowvane
