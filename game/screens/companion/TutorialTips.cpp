// Which tip is due, and the things that the tutorial points at for a while.

#include "ascension/tree/SkillTreeWindow.h"
#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "boons/BoonTip.h"
#include "companion/Attention.h"
#include "companion/DiVirChatter.h"
#include "companion/DiVirDialog.h"
#include "companion/TutorialDirector.h"
#include "companion/TutorialKeys.h"
#include "companion/TutorialSpot.h"
#include "cutlery/CutlerySpawner.h"
#include "hud/RightPanelController.h"
#include "input/PointerSource.h"
#include "persistence/PlayLog.h"
#include "platform/FieldExit.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionAdvice.h"
#include "run/AscensionSystem.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/UpgradeSystem.h"

namespace Marrowvane {

namespace {

namespace Keys = TutorialKeys;

// Later in the story nobody needs a tip any more.
bool TipsAllowed() { return DiVirChatter::Stage() == 0; }
// Entry 0 of the table, or null while the spawner or its table isn't there, so callers test it
// before asking for a price or a count.
const CutleryDef* FirstTier() { return CutlerySpawner::Instance && CutlerySpawner::Instance->Table() ? CutlerySpawner::Instance->Table()->Get(0) : nullptr; }

} // namespace

// --- Which tip ---

void TutorialDirector::Poll() {
    // Further down both are used without another test: TrackBoss needs the level controller,
    // TellOfAscension's neighbours and TellOfFeature the ascension system.
    if (!LevelController::Instance || !AscensionSystem::Instance) return;
    // Until the next run begins the trackers below stand still, and only what concerns the tree
    // can come up.
    if (AscensionSystem::Instance->AwaitingReentry()) return PollBetweenRuns();
    // The trackers run before the test for a good moment, so that time also counts while a dialog
    // or a pointer is up. A boss who came during another tip may have his delay behind him when
    // that ends.
    TrackBoss();
    TrackUnlockRow();
    nudges.Arm();
    if (!TipsWelcome()) return;

    const double now = Time::Real();
    constexpr double clickHold = 15;
    // The order from here on is the priority. Whoever speaks answers true and ends the poll, so
    // that one poll gives at most one tip.
    if (TellOfBoss() || TellOfAscension()) return;
    // CountFieldClicks leaves only a time behind. Noticed at 100, the tip can come until 115; if
    // other words take longer than that, it lapses until the presses are noticed again.
    if (TellOnce(Keys::Click, Seen(Keys::Throw) && now - clickNoticedAt <= clickHold, 6)) return;
    if (TellOnce(Keys::Jam, AscensionSystem::Instance->JamIfAscendNow() >= 1, 5)) return;
    if (!curtain.Closed()) {
        if (TellOfShop() || TellOfUnlockRow() || TellOfUpgrades()) return;
        // Reached only with the curtain open and none of the three shop tips due; this key is then
        // marked without a word.
        Mark(Keys::Auto, true);
    }
    if (TellOfHoney()) return;
    TellOnce(Keys::Flip, FlipSword::OnField(), 7, Topic::Sword);
}

bool TutorialDirector::TipsWelcome() const {
    // Besides the story's stage this wants no lesson step, no dialog, no spot and no quiet time
    // running, as the tips of a run would cover or interrupt those.
    return step == Step::None && TipsAllowed() && !DiVirDialog::Visible() && !TutorialSpot::Showing() && Time::Real() >= quietUntil && !Attention::Taken();
}

bool TutorialDirector::TellOnce(std::string_view key, bool now, float seconds, Topic topic) {
    if (!now || Seen(key)) return false;
    // The key is marked in the callback and not here, so true means only that the tip was handed
    // over. The callback keeps just a view of the key, whose characters must therefore outlive it,
    // as those of a constant do.
    SayTip(key, seconds, [key] { Mark(key, true); }, topic);
    return true;
}

void TutorialDirector::TrackBoss() {
    if (Seen(Keys::Boss)) return;
    const LevelController& level = *LevelController::Instance;
    // A preview counts as no fruit. Anything but a standing boss clears the time, so each boss has
    // to wait out the delay in TellOfBoss from his own start.
    const LevelDef* fruit = level.InPreview() ? nullptr : level.CurrentLevel();
    if (!fruit || !fruit->isBoss) bossSince.reset();
    else if (!bossSince) bossSince = Time::Real();
}

// In two lines, as long as the boss stands. For what he leaves no time, the next one does.
bool TutorialDirector::TellOfBoss() {
    constexpr double delay = 3;
    if (Seen(Keys::Boss) || !bossSince || Time::Real() - *bossSince < delay) return false;
    // Only the second line marks the key. The first just sets bossHalfTold, which TrackBoss
    // doesn't clear, so a later poll goes on with the second line, if need be at another boss.
    if (bossHalfTold) SayTip("divir.tip.boss2", 5, [] { Mark(Keys::Boss, true); }, Topic::Level);
    else SayTip(Keys::Boss, 4.5f, [] { if (Instance) Instance->bossHalfTold = true; }, Topic::Level);
    return true;
}

// As soon as it is good advice, and again whenever a nudge is due.
bool TutorialDirector::TellOfAscension() {
    const bool first = !Seen(Keys::Ascend);
    // A due nudge isn't enough by itself: without the advice being given, neither the first
    // telling nor a repetition is spoken.
    if (!(first || nudges.Due()) || !AscensionAdvice::Given()) return false;
    // Whether it was the first time is captured now, because the key changes in this very
    // callback. The first hearing counts as taught, later ones as said.
    const auto heard = [first] {
        if (first) Mark(Keys::Ascend, true);
        if (Instance) first ? Instance->nudges.Taught() : Instance->nudges.Said();
    };
    RemindToAscend(first ? Keys::Ascend : nudges.Line(), heard);
    return true;
}

bool TutorialDirector::TellOfShop() {
    const UpgradeSystem* upgrades = UpgradeSystem::Instance;
    const EconomyManager* economy = EconomyManager::Instance;
    const CutleryDef* fork = FirstTier();
    // TellOnce comes last in the chain because it speaks; everything that could forbid the tip has
    // to be settled before it. Gold equal to the price is enough.
    if (!upgrades || !economy || !fork || economy->Gold() < upgrades->CountCost(fork) || !TellOnce(Keys::Shop, true, 6)) return false;
    // SoftDone compares with this count: with 3 now, the pointing ends as soon as there are 4.
    shopCountAtStart = upgrades->GetCountLevel(fork);
    if (RightPanelController* shop = RightPanelController::Instance) Point(Soft::ShopRow, shop->FirstShopRow(), 10);
    return true;
}

void TutorialDirector::TrackUnlockRow() {
    const RightPanelController* shop = RightPanelController::Instance;
    // Each poll with an affordable row adds its interval. The sum isn't cleared when the row
    // becomes too dear, so separate stretches add up: two of 30 seconds fill the patience of 60.
    if (!Seen(Keys::OpenUpgrades) && shop && shop->AffordableUnlockRow()) unlockRowSpurned += PollSeconds;
}

// Who buys nothing but forks will need it at the first boss.
bool TutorialDirector::TellOfUnlockRow() {
    constexpr double patience = 60;
    Node* row = unlockRowSpurned >= patience ? RightPanelController::Instance->AffordableUnlockRow() : nullptr;
    // The row is asked for afresh, and if none can be paid at the moment, the null pointer serves
    // as "not now" and the tip waits.
    if (!TellOnce(Keys::OpenUpgrades, row, 6)) return false;
    Point(Soft::UnlockRow, row, 10);
    return true;
}

bool TutorialDirector::TellOfUpgrades() {
    const RightPanelController* shop = RightPanelController::Instance;
    Node* tab = shop ? shop->UpgradeTabRect() : nullptr;
    if (!TellOnce(Keys::Upgrade, tab, 6)) return false;
    // With the tab already open the words are enough. The shop can't be null here, since TellOnce
    // answered true only for a tab that came from it.
    if (!shop->UpgradeTabSelected()) Point(Soft::UpgradeTab, tab, 10);
    return true;
}

bool TutorialDirector::TellOfHoney() {
    constexpr float ringRadius = 0.7f;
    const HotTime* honey = HotTime::Instance;
    if (!TellOnce(Keys::Honey, honey && honey->JarOut(), 6, Topic::HoneyPot)) return false;
    // The jar stands in the field and not on the canvas, so Point gets no node and merely starts
    // the time; the ring is shown separately and TickSoft moves it along.
    Point(Soft::Jar, nullptr, 8);
    TutorialSpot::ShowSoftWorld(honey->JarPosition(), ringRadius);
    return true;
}

// Who presses the field again and again hasn't understood that passing over it is enough.
void TutorialDirector::CountFieldClicks() {
    constexpr double window = 6;
    // Only a press on the open field counts, after the throw was learnt and before this tip was
    // given. Presses on the UI, in the other dimension, in a pause or under a cover say nothing
    // about how the field is understood.
    if (Platform::IsMobile() || !PointerSource::Down() || Seen(Keys::Click) || !Seen(Keys::Throw) || PointerSource::OverUI() || CrepeDimension::Active()
        || CrepeDimension::PortalOut() || TimeDirector::IsPaused() || BoonTip::IsCovered()) return;
    const double now = Time::Real();
    clickTimes[clickHead] = now;
    clickHead = (clickHead + 1) % clickTimes.size();
    // After the step forward the head stands on the oldest press, the next to be overwritten. Zero
    // means the ring isn't full yet. With the oldest at 20 and this one at 25.5, the whole ring
    // fits into 6 seconds and the player is noticed.
    if (clickTimes[clickHead] <= 0 || now - clickTimes[clickHead] > window) return;
    clickNoticedAt = now;
    // Emptied, so that the next notice needs a whole ring of new presses.
    clickTimes = {};
}

// --- Between two runs ---

void TutorialDirector::PollBetweenRuns() {
    // Who gets here without having heard the tip has found the way alone: the key is struck off
    // without words and the log is told.
    if (!Seen(Keys::Ascend)) {
        Mark(Keys::Ascend, false);
        PlayLog::RecordEvent("tut.ascend_self", 0);
    }
    if (!Seen(Keys::Tree)) {
        // Until the tree has been taught nothing else is said here, and the lesson waits for the
        // open panel and the end of the way out of the field.
        if (SkillTreeWindow::PanelOpen() && !FieldExit::UnderWay()) BeginTree();
    } else if (step == Step::None) {
        PointAtRetrace();
        TellOfFeature();
    }
}

void TutorialDirector::PointAtRetrace() {
    constexpr double delay = 0.6;
    if (Seen(Keys::Retrace) || soft != Soft::None || TutorialSpot::Showing() || FieldExit::UnderWay()) return;
    const SkillTreeWindow* tree = SkillTreeWindow::Instance;
    Node* button = tree && SkillTreeWindow::PanelOpen() && !Moment::OverTree() ? tree->RetraceButtonRect() : nullptr;
    // The button has to be there and worth pressing for 0.6 seconds: one poll sets the time, a
    // later one points. If it fails in between, the wait starts over.
    if (!button || !tree->RetraceWouldBuy()) retraceReadyAt.reset();
    else if (!retraceReadyAt) retraceReadyAt = Time::Real() + delay;
    else if (Time::Real() >= *retraceReadyAt && !tree->Retracing()) {
        // No words go with this pointing, so there is no callback to mark the key.
        Mark(Keys::Retrace, true);
        Point(Soft::Retrace, button, 3, true);
    }
}

bool TutorialDirector::TreeTipsWelcome() const {
    // Unlike TipsWelcome this asks neither for a lesson step nor for a spot. The callers see to
    // that where it matters: TryControlTip tests both itself, and TellOfFeature is called only
    // without a step.
    return TipsAllowed() && !DiVirDialog::Visible() && Time::Real() >= quietUntil && !FieldExit::UnderWay() && !Moment::OverTree() && !Moment::Is(Moment::Minimised);
}

void TutorialDirector::TellOfFeature() {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!tree || !SkillTreeWindow::PanelOpen() || !TreeTipsWelcome()) return;
    // The order of the table decides which feature is told first.
    for (const Keys::Feature& feature : Keys::Features) {
        const TreeNodeDef* node = tree->Find(feature.node);
        if (Seen(feature.key) || !node) continue;
        if (tree->GetLevel(*node) > 0) {
            // What was already bought needs no tip. The loop goes on, so one poll can strike off
            // several features but speak of only one.
            Mark(feature.key, false);
        } else if (tree->IsUnlocked(node) && AscensionSystem::Instance->Jam() >= tree->GetCost(node)) {
            const float seconds = DiVirChatter::Seconds(feature.key, DiVirChatter::Kind::Once);
            DiVirDialog::Tip(nullptr, feature.key, seconds, {.portrait = true, .overCover = true, .topic = Topic::Tree}, [key = feature.key] { Mark(key, true); });
            // Quiet for as long as the tip lasts, or the next poll could follow with another
            // feature.
            return KeepQuiet(seconds);
        }
    }
}

bool TutorialDirector::TryControlTip(std::string_view key, Node* chip) {
    constexpr float seconds = 7;
    TutorialDirector* self = Instance;
    if (!self || !chip || Seen(key) || Teaching() || self->soft != Soft::None || TutorialSpot::Showing() || !self->TreeTipsWelcome()) return false;
    // If the dialog refuses, nothing is pointed at and the key stays open for another try.
    if (!DiVirDialog::Tip(nullptr, key, seconds, {.portrait = true, .overCover = true, .topic = Topic::Tree}, [key] { Mark(key, true); })) return false;
    self->Point(Soft::Control, chip, seconds, true);
    self->KeepQuiet(seconds);
    return true;
}

void TutorialDirector::ControlUsed() {
    // Using a control at any other time must not close a dialog that belongs to something else.
    if (!Instance || Instance->soft != Soft::Control) return;
    Mark(DiVirDialog::CurrentKey(), true);  // who uses it needn't read on
    DiVirDialog::Hide();
    Instance->EndSoft();
}

// --- Pointing ---

void TutorialDirector::Point(Soft what, Node* at, float seconds, bool overCover) {
    // This replaces what was pointed at without hiding it first. Without a node only the state and
    // the time are set, and the caller shows the spot.
    soft = what;
    softAt = at;
    softUntil = Time::Real() + double(seconds);
    if (at) TutorialSpot::ShowSoft(at, overCover);
}

void TutorialDirector::TickSoft() {
    if (soft == Soft::None) return;
    // A control ends with its words and not at softUntil, so it leaves before the time is tested.
    if (soft == Soft::Control) return TickControl();
    if (soft == Soft::Jar && HotTime::Instance) TutorialSpot::MoveWorld(HotTime::Instance->JarPosition());
    const bool done = SoftDone();
    // The jar is gone in either case; only a running hot time tells that it was caught and didn't
    // just vanish.
    if (done && soft == Soft::Jar && HotTime::Active()) Mark(Keys::Honey, true);  // who catches it needn't read on
    if (done || Time::Real() >= softUntil) EndSoft();
}

// Words about a control and the frame around it stand, hide and end together.
void TutorialDirector::TickControl() {
    // Being done only hides the words. The pointing itself ends once the dialog is no longer
    // visible.
    if (SoftDone()) DiVirDialog::Hide();
    if (!DiVirDialog::Visible()) return EndSoft();
    // Nothing to do while both are shown or both hidden; otherwise the frame follows the speech.
    if (DiVirDialog::SpeechVisible() == TutorialSpot::Showing()) return;
    if (TutorialSpot::Showing()) TutorialSpot::Hide();
    else TutorialSpot::ShowSoft(softAt, true);
}

bool TutorialDirector::SoftDone() const {
    const RightPanelController* shop = RightPanelController::Instance;
    const SkillTreeWindow* tree = SkillTreeWindow::Instance;
    // A missing shop panel or honey counts as done. A missing upgrade system doesn't, and the time
    // limit ends that pointing.
    switch (soft) {
        case Soft::ShopRow: return UpgradeSystem::Instance && FirstTier() && UpgradeSystem::Instance->GetCountLevel(FirstTier()) > shopCountAtStart;
        case Soft::UnlockRow: return !shop || !shop->AffordableUnlockRow();
        case Soft::Jar: return !HotTime::Instance || !HotTime::Instance->JarOut();
        case Soft::UpgradeTab: return !shop || shop->UpgradeTabSelected() || !shop->UpgradeTabRect();
        case Soft::Retrace: return !SkillTreeWindow::PanelOpen() || tree->Retracing() || !tree->RetraceButtonRect();
        case Soft::Control: return !SkillTreeWindow::PanelOpen() || Moment::OverTree() || !softAt || !softAt->Active();
        case Soft::None: break;
    }
    return true;
}

void TutorialDirector::EndSoft() {
    // Without this test a spot that Point hadn't raised would be hidden too.
    if (soft == Soft::None) return;
    TutorialSpot::Hide();
    soft = Soft::None;
}

} // namespace Marrowvane
