// What the controls of the tree do, and when they ask to be noticed. How they look is in TreeControlChips.cpp.

#include "ascension/tree/TreeControlBar.h"

#include "engine/core/Preferences.h"
#include "engine/device/Input.h"
#include "ascension/tree/SkillTreeNodeView.h"
#include "ascension/tree/TreeCamera.h"
#include "ascension/tree/TreeDialog.h"
#include "ascension/tree/TreeHeader.h"
#include "ascension/tree/TreeRetrace.h"
#include "ascension/tree/TreeSelection.h"
#include "ascension/tree/TreeTouch.h"
#include "companion/TutorialDirector.h"
#include "input/PadCursor.h"
#include "input/PointerSource.h"
#include "kit/Reading.h"
#include "platform/Platform.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "text/Loc.h"

#include <algorithm>

namespace Marrowvane {

namespace {

// In the order of Ctl, like the chips and NudgeFirst: the price first, then the jump. All are
// indexed by its value.
constexpr std::string_view TipKeys[] = {"divir.tip.ctrl", "divir.tip.jump"};

// Where it is kept how often a control was used, and how often it asked to be.
std::string CountKey(std::size_t which, std::string_view what) { return fmt::format("tree.ctl.{}.{}", which == 0 ? "price" : "jump", what); }

// When the player seems to look for something.
constexpr int HoverTrigger = 4;         // different nodes hovered …
constexpr double HoverWindow = 10;      // … within so many seconds
constexpr float PanTrigger = 1.5f;      // widths of the view moved …
constexpr double PanWindow = 8;
// The first nudges are due 20 and 26 seconds after the reset, so that the two chips don't ask at
// once. A nudge that has to wait for the other starts 1.6 + 0.3 = 1.9 seconds after that one did.
constexpr double NudgeFirst[] = {20, 26}, NudgeEvery = 45, NudgeLater = 5, NudgeSeconds = 1.6, NudgePause = 0.3;
constexpr int NudgePerOpen = 3, NudgeLifetime = 8, RetireUses = 3, NudgeMinOpen = 6;
constexpr double CtrlUseSeconds = 0.3;  // a shorter hold wasn't meant
constexpr double JumpBuySeconds = 0.35; // a second press buys what the first one found

} // namespace

void ChipButton::PointerClick(PointerEvent& event) {
    if (event.button == 0 && !event.wasDragged && onClick) onClick();
}

// --- Learning ---

void TreeControlBar::LoadControlCounts() {
    for (std::size_t i = 0; i < chips.size(); ++i) {
        chips[i].uses = Preferences::GetInt(CountKey(i, "uses"));
        chips[i].plays = Preferences::GetInt(CountKey(i, "plays"));
    }
}

// Both counts are kept in the preferences, so three uses or eight nudges silence a chip beyond
// this opening too.
bool TreeControlBar::Retired(const ChipView& chip) const { return chip.uses >= RetireUses || chip.plays >= NudgeLifetime; }

void TreeControlBar::CountControlUse(Ctl which) {
    ChipView& chip = Of(which);
    // Counting and saving stop at RetireUses, as more uses would change nothing.
    if (chip.uses < RetireUses) Preferences::SetInt(CountKey(std::size_t(which), "uses"), ++chip.uses);
    TutorialDirector::ControlUsed();
    if (Retired(chip)) chip.nudgeStart.reset();
}

void TreeControlBar::NoteControlHover(SkillTreeNodeView* view) {
    const double now = Time::Real();
    // A ring: the newest entry overwrites the oldest. An entry without a node takes a place but is
    // never counted.
    hovers[hoverHead++ % hovers.size()] = {now, view};
    int different = 0;
    for (std::size_t i = 0; i < hovers.size(); ++i) {
        const auto same = [&](const Hover& other) { return other.view == hovers[i].view && now - other.at <= HoverWindow; };
        const bool counts = hovers[i].view && now - hovers[i].at <= HoverWindow;
        // A node counts only at its first recent entry in the ring. Hovering A, B, A, C, D within
        // ten seconds makes four different ones and sets off the hint.
        different += counts && std::none_of(hovers.begin(), hovers.begin() + std::ptrdiff_t(i), same);
    }
    if (different < HoverTrigger) return;
    // Emptied before the hint, so that the next one needs four nodes hovered anew.
    NoteControlPurchase();
    TriggerControl(Ctl::Price);
}

// Who buys has found what he looked for.
void TreeControlBar::NoteControlPurchase() {
    // The times may stay, since an entry without a node is skipped.
    for (Hover& hover : hovers) hover.view = nullptr;
}

void TreeControlBar::NoteControlPan(float distance) {
    const double now = Time::Real();
    pans[panHead++ % pans.size()] = {now, distance};
    float sum = 0;
    for (const Pan& pan : pans) sum += now - pan.at <= PanWindow ? pan.distance : 0;
    // In a view 800 wide the tree has to be moved by 1200 in eight seconds. The walk over all
    // nodes comes last, so it is spared while the distance is too short. If nothing payable is out
    // of view, the distances are kept and go on counting.
    if (sum < PanTrigger * window->viewport->Size().x || !AffordableOffscreen()) return;
    for (Pan& pan : pans) pan.distance = 0;
    TriggerControl(Ctl::Jump);
}

bool TreeControlBar::AffordableOffscreen() const {
    for (const auto& view : window->Views())
        if (view->CanPurchase() && !window->camera->InView(view->GetNode())) return true;
    return false;
}

bool TreeControlBar::ControlHintsPaused() const { return TutorialDirector::Teaching() || window->Retracing() || UiMotion::Off(); }

void TreeControlBar::TriggerControl(Ctl which) {
    ChipView& chip = Of(which);
    if (!chip.root || Retired(chip) || ControlHintsPaused()) return;
    // On phones the tip isn't even tried, and the chip is nudged at once. Elsewhere the nudge is
    // what remains when the tip is not given.
    if (Platform::IsMobile() || !TutorialDirector::TryControlTip(TipKeys[std::size_t(which)], chip.root)) StartNudge(which);
}

void TreeControlBar::StartNudge(Ctl which) {
    ChipView& chip = Of(which);
    const ChipView& other = Of(which == Ctl::Price ? Ctl::Jump : Ctl::Price);
    if (!chip.root || Retired(chip) || chip.playsThisOpen >= NudgePerOpen || chip.nudgeStart) return;
    if (other.nudgeStart) {  // one after the other
        // Only puts it off: UpdateNudgeTimers calls again when the time has come, and all
        // conditions are tested anew.
        chip.nudgeAt = *other.nudgeStart + NudgeSeconds + NudgePause;
        return;
    }
    const double now = Time::Real();
    chip.nudgeStart = now;
    Preferences::SetInt(CountKey(std::size_t(which), "plays"), ++chip.plays);
    // After the third nudge of one opening the time is infinite, so the timer can't come due again
    // until ResetControlNudges.
    chip.nudgeAt = ++chip.playsThisOpen < NudgePerOpen ? now + NudgeEvery : std::numeric_limits<double>::infinity();
}

void TreeControlBar::UpdateNudgeTimers() {
    const double now = Time::Real();
    for (const Ctl which : {Ctl::Price, Ctl::Jump}) {
        ChipView& chip = Of(which);
        if (!chip.root || chip.nudgeStart || now < chip.nudgeAt) continue;
        const auto& views = window->Views();
        const auto open = std::count_if(views.begin(), views.end(), [](const auto& view) { return view->Current() == TreeNodeState::Open; });
        // With fewer than six open nodes there is little to search, so it looks again in five
        // seconds without using up a nudge.
        if (open < NudgeMinOpen) chip.nudgeAt = now + NudgeLater;
        else StartNudge(which);
    }
}

// Starts the allowance of one opening afresh. The lifetime counts in uses and plays are left as
// they are.
void TreeControlBar::ResetControlNudges() {
    for (std::size_t i = 0; i < chips.size(); ++i) {
        chips[i].nudgeAt = Time::Real() + NudgeFirst[i];
        chips[i].nudgeStart.reset();
        chips[i].playsThisOpen = 0;
    }
    NoteControlPurchase();
    for (Pan& pan : pans) pan.distance = 0;
    hoverHead = panHead = 0;
    stickyPrices = false;
}

void TreeControlBar::ResetControlsClosed() {
    if (!showPrices && !stickyPrices && !ctrlDownAt) return;
    stickyPrices = showPrices = false;
    // Dropped without counting a use, however long the key was held.
    ctrlDownAt.reset();
    for (ChipView& chip : chips) chip.nudgeStart.reset();
}

// --- Doing ---

void TreeControlBar::UpdateControls() {
    UpdatePrices();
    // What lies over the tree keeps the press.
    if (const Node* under = Pointers::LastHit(); PointerSource::RightDown() && under && under->IsUnder(window->panelRoot)) {
        CountControlUse(Ctl::Jump);
        JumpOrBuyCheapest();
    }
    // The timers run on real time even while hints are paused, so one that came due meanwhile may
    // start right after the pause.
    if (!ControlHintsPaused()) UpdateNudgeTimers();
    PaintControlChips();
}

void TreeControlBar::UpdatePrices() {
    const double now = Time::Real();
    const bool held = Input::Held(Key::LeftControl) || Input::Held(Key::RightControl) || PadCursor::PricesHeld();
    if (held && !ctrlDownAt) {
        ctrlDownAt = now;
        // Pressing the key takes over from the chip: prices that were switched on to stay vanish
        // once the key is let go.
        stickyPrices = false;
    } else if (!held && ctrlDownAt) {
        // Prices show from the first moment, but a hold of 0.2 seconds isn't counted as a use.
        if (now - *ctrlDownAt >= CtrlUseSeconds) CountControlUse(Ctl::Price);
        ctrlDownAt.reset();
    }
    const bool wanted = held || stickyPrices;
    // The nodes are only told when something changes, not in each frame.
    if (wanted == showPrices) return;
    showPrices = wanted;
    RefreshPrices();
}

void TreeControlBar::RefreshPrices() {
    const std::int64_t jam = window->ascension ? window->ascension->JamIfAscendNow() : 0;
    for (const auto& view : window->Views()) view->SetPrice(window->skillTree->GetCost(&view->Def()), jam, showPrices);
}

void TreeControlBar::OnPriceChipClicked() {
    if (!Reading::Stood(pricesAt)) return;
    // Just notes the wish; UpdatePrices shows or hides the prices. A click while the key is held
    // lets them stay after its release.
    stickyPrices = !stickyPrices;
    pricesAt = Time::Real();
    TutorialDirector::ControlUsed();
}

void TreeControlBar::OnJumpChipClicked() {
    // Unlike the right button, a click on the chip isn't counted as a use, so it doesn't bring the
    // end of the nudges closer.
    TutorialDirector::ControlUsed();
    JumpOrBuyCheapest();
}

void TreeControlBar::JumpOrBuyCheapest() {
    SkillTreeNodeView* found = lastJump;
    // With fingers, what was found stays as long as its card does.
    const bool cards = TreeTouch::InCharge(*window), stands = window->selection->Hovered() == found && window->dialog->Read();
    const bool again = found && (cards ? stands : Time::Real() - lastJumpAt <= JumpBuySeconds);
    // Forgotten at once, so that without cards a press after a click that sold nothing searches
    // again instead of clicking the same node. JumpToCheapest sets it anew.
    lastJumpAt = Time::LongAgo;
    if (again && found->Current() == TreeNodeState::Open) {
        // Asked before the click, which can change what the node may do. After a sale the view
        // goes on to the next cheapest, so quick presses buy one after the other; otherwise it
        // stays with the clicked node.
        const bool sells = found->CanPurchase() && window->RunAwaited() && found->Def().effect != TreeEffect::TranscendUnlock;
        window->selection->OnNodeClicked(found);
        if (!sells) return;
    }
    JumpToCheapest();
}

// The cheapest that can be had now, or else the cheapest at all. Equal ones take turns.
SkillTreeNodeView* TreeControlBar::CheapestView() const {
    const auto& views = window->Views();
    const bool anyPayable = std::any_of(views.begin(), views.end(), [](const auto& view) { return view->CanPurchase(); });
    const SkillTreeNodeView* before = lastJump;
    SkillTreeNodeView *first = nullptr, *next = nullptr;
    std::int64_t least = std::numeric_limits<std::int64_t>::max();
    for (const auto& view : views) {
        if (view->Current() != TreeNodeState::Open || (anyPayable && !view->CanPurchase())) continue;
        const std::int64_t cost = window->skillTree->GetCost(&view->Def());
        // Equal ones are passed over once both the first and the one after the last jump are
        // known.
        if (cost > least || (cost == least && first && next)) continue;
        if (cost < least || !first) {
            least = cost;
            first = view;
            next = nullptr;
        }
        // Relies on the views being in the order of their index. With equal costs at 2, 5 and 7
        // and the last jump at 2, this finds 5, then 7; after 7 nothing follows and the first, 2,
        // is taken again.
        if (before && view->Def().index > before->Def().index) next = view;
    }
    return next ? next : first;
}

void TreeControlBar::JumpToCheapest() {
    jumpFlashAt = Time::Real();
    SkillTreeNodeView* target = CheapestView();
    if (!target) return window->header->Toast(Loc::T("tree.toast.nothing_open"));
    lastJump = target;
    lastJumpAt = Time::Real();
    // The old card goes before the view moves. With fingers a new one is opened at the end, and
    // JumpOrBuyCheapest needs it to take the next press as a purchase.
    window->selection->HideDialogNow();
    window->camera->JumpTo(target->GetNode());
    target->Punch(UiMotion::Off() ? 0 : 0.22f);
    if (TreeTouch::InCharge(*window)) window->selection->ShowSelection(target);
}

} // namespace Marrowvane
