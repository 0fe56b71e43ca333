#pragma once

#include "Engine.h"
#include "companion/AscendNudges.h"
#include "companion/ShopCurtain.h"
#include "text/Topic.h"

#include <array>
#include <functional>
#include <optional>
#include <string_view>

namespace Marrowvane {

// Leads a newcomer through the first run, and later points out what is new, each thing once in a game. It speaks through the
// hamster and points with a golden frame; the player learns by doing, and nothing is ever in the way for long.
//
// The steps stand in TutorialDirector.cpp, the tips in TutorialTips.cpp.
class TutorialDirector final : public Component {
public:
    static constexpr int ExecutionOrder = 50;
    static inline Ref<TutorialDirector> Instance;
    enum class Step { None, IntroWait, IntroScript, Throw, AscendTip, TreeBuy };

    static bool Teaching() { return Instance && Instance->step != Step::None; }
    static bool BeforeFirstHop() { return Instance && Instance->step >= Step::IntroWait && Instance->step <= Step::Throw; }
    Step Now() const { return step; }

    // A tip about a control of the skill tree, once in a game; whether it was shown. Using the control takes it away.
    static bool TryControlTip(std::string_view key, Node* chip);
    static void ControlUsed();

    // What was taught stays in the save. Without a place to remember it everything counts as known.
    static bool Seen(std::string_view key);
    static void Mark(std::string_view key, bool log);

    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    // Steps.
    void SayTip(std::string_view key, float seconds, std::function<void()> heard = {}, Topic topic = {});
    void KeepQuiet(float seconds);  // after a tip that stays up so long
    void BeginStep(Step next);
    bool ParkHamster() const;
    void TickIntroWait();
    void BeginIntroScript();
    void TickIntroScript();
    void EndIntro();
    void TickThrow();
    void RemindToAscend(std::string_view line, std::function<void()> heard);
    void TickAscendTip();
    void BeginTree();
    void TickTree();
    void EndTree();

    static constexpr double PollSeconds = 0.25;

    // Tips, best first; each answers whether it spoke. What couldn't be read isn't marked as taught, and so comes again.
    void Poll();
    void PollBetweenRuns();
    bool TipsWelcome() const;
    bool TreeTipsWelcome() const;
    bool TellOnce(std::string_view key, bool now, float seconds, Topic topic = {});
    void TrackBoss();
    bool TellOfBoss();
    bool TellOfAscension();
    bool TellOfShop();
    void TrackUnlockRow();
    bool TellOfUnlockRow();
    bool TellOfUpgrades();
    bool TellOfHoney();
    void PointAtRetrace();
    void TellOfFeature();
    void CountFieldClicks();

    // A thing that is pointed at for a while.
    enum class Soft { None, ShopRow, UnlockRow, Jar, UpgradeTab, Retrace, Control };
    void Point(Soft what, Node* at, float seconds, bool overCover = false);
    void TickSoft();
    void TickControl();
    bool SoftDone() const;
    void EndSoft();

    Step step = Step::None;
    double stepAt = 0, nextPoll = 0, quietUntil = 0;
    std::int64_t hopsAtStart = 0, treeJam = 0;
    Ref<Node> ringed;  // the node of the tree that is pointed at
    double ascendTipUntil = 0;

    Soft soft = Soft::None;
    Ref<Node> softAt;
    double softUntil = 0;
    int shopCountAtStart = 0;
    std::optional<double> bossSince, retraceReadyAt;
    double unlockRowSpurned = 0;  // seconds for which it could have been bought
    bool bossHalfTold = false;
    std::array<double, 6> clickTimes{};
    std::size_t clickHead = 0;
    double clickNoticedAt = Time::LongAgo;

    AscendNudges nudges;
    ShopCurtain curtain;
};

} // namespace Marrowvane
