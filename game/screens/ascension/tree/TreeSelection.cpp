#include "ascension/tree/TreeSelection.h"

#include "engine/canvas/Pointer.h"
#include "ascension/tree/SkillTreeNodeView.h"
#include "ascension/tree/TreeControlBar.h"
#include "ascension/tree/TreeDialog.h"
#include "ascension/tree/TreeHeader.h"
#include "ascension/tree/TreeTouch.h"
#include "audio/AudioPool.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "kit/Reading.h"
#include "kit/UiDragThreshold.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "run/LevelController.h"
#include "text/Loc.h"
#include "transcend/TranscendCeremony.h"

namespace Marrowvane {

namespace {
constexpr double DialogDwell = 0.12, HideDelay = 0.08;
}

void TreeSelection::Listen(SkillTreeNodeView& view) {
    view.OnClicked.Add(this, &TreeSelection::OnNodeTapped);
    view.OnPressed.Add(this, &TreeSelection::OnNodePressed);
    view.OnHoverEnter.Add(this, &TreeSelection::OnNodeHoverEnter);
    view.OnHoverExit.Add(this, &TreeSelection::OnNodeHoverExit);
}

void TreeSelection::Refresh() {
    if (!hovered) return;
    if (hovered->Current() == TreeNodeState::Hidden) HideDialogNow();
    else if (window->dialog->Open()) window->dialog->ShowDialog(*hovered);
}

// --- Pointing ---

void TreeSelection::Select(SkillTreeNodeView* view) {
    if (SkillTreeNodeView* before = hovered; before && before != view) before->SetHovered(false);
    hovered = view;
    hideAt.reset();
    view->SetHovered(true);
}

void TreeSelection::OnNodeHoverEnter(SkillTreeNodeView* view) {
    if (TreeTouch::InCharge(*window)) return;
    Select(view);
    window->controls->NoteControlHover(view);
    if (!window->dialog->Open()) {
        showAt = Time::Real() + (UiMotion::Off() ? 0 : DialogDwell);
        return;
    }
    showAt.reset();
    window->dialog->ShowDialog(*view);
}

void TreeSelection::OnNodeHoverExit(SkillTreeNodeView* view) {
    if (view != hovered || (TreeTouch::InCharge(*window) && view->ActiveAndEnabled())) return;
    hovered = nullptr;
    view->SetHovered(false);
    showAt.reset();
    if (window->panelRoot && window->panelRoot->Active()) hideAt = Time::Real() + HideDelay;
    else HideDialogNow();
}

void TreeSelection::UpdateDwell() {
    UpdateHold();
    if (held && !TranscendCeremony::Active()) {  // let go too early: the pointer may still rest on it
        SkillTreeNodeView* view = std::exchange(held, nullptr);
        const Node* hit = Pointers::LastHit();
        if (!hovered && hit && hit->IsUnder(&view->GetNode())) OnNodeHoverEnter(view);
    }
    const double now = Time::Real();
    if (showAt && now >= *showAt) {
        showAt.reset();
        if (hovered) window->dialog->ShowDialog(*hovered);
    }
    if (hideAt && now >= *hideAt) {
        hideAt.reset();
        window->dialog->BeginDialogClose();
    }
}

void TreeSelection::ShowSelection(SkillTreeNodeView* view) {
    Select(view);
    showAt.reset();
    window->dialog->ShowDialog(*view);
}

void TreeSelection::LetGo() {
    if (SkillTreeNodeView* before = hovered) before->SetHovered(false);
    hovered = nullptr;
    showAt.reset();
    hideAt.reset();
}

void TreeSelection::DeselectNode() {
    LetGo();
    window->dialog->BeginDialogClose();
}

void TreeSelection::HideDialogNow() {
    LetGo();
    window->dialog->HideNow();
}

// --- Clicking ---

void TreeSelection::OnNodeTapped(SkillTreeNodeView* view) {
    if (TreeTouch::InCharge(*window)) window->touch->OnNodeTapped(view);
    else OnNodeClicked(view);
}

void TreeSelection::OnNodeClicked(SkillTreeNodeView* view) {
    const SkillTreeSystem* tree = window->skillTree;
    if (!view || !tree || !window->ascension) return;
    const TreeNodeDef& node = view->Def();
    const bool payable = window->Jam() >= tree->GetCost(&node);
    if (tree->GetLevel(node) >= node.maxLevel) return Refuse(*view, false);
    if (view->Current() == TreeNodeState::Adjacent) {
        Refuse(*view, false);
        return window->header->Toast(Loc::T("tree.status.locked"));
    }
    const bool transcend = node.effect == TreeEffect::TranscendUnlock;
    if (transcend && TranscendLocked()) return Refuse(*view, false);
    if (!window->RunAwaited()) return window->header->Toast(Loc::T("tree.toast.run_only"));
    if (!payable) return RefuseForJam(*view);
    if (!transcend) Purchase(*view);
}

void TreeSelection::Purchase(SkillTreeNodeView& view) {
    if (!window->Buy(view, true)) return view.Deny(true);
    window->controls->NoteControlPurchase();
    if (TouchBrushes::Active()) TouchHaptics::Event(HapticEvent::TreeBuy);
}

// What says why shakes: the card's last line, or the node itself.
void TreeSelection::Refuse(SkillTreeNodeView& view, bool strong) {
    if (hovered == &view && window->dialog->Open() && !window->dialog->Closing()) window->dialog->ShakeReason(strong);
    else view.Deny(strong);
}

void TreeSelection::RefuseForJam(SkillTreeNodeView& view) {
    Refuse(view, true);
    window->dialog->FlashCost();
    if (AudioPool::Instance) AudioPool::Instance->PlayDeny();
}

// --- The hold that begins a transcend ---

bool TreeSelection::TranscendGateOpen(int& finalLevel) {
    constexpr int usualFinal = 74;
    const LevelController* level = LevelController::Instance;
    const int levels = level && level->levels ? level->levels->Count() : 0;
    finalLevel = levels > 0 ? levels : usualFinal;
    return levels == 0 || level->BestLevelIndex() >= levels - 1;
}

bool TreeSelection::TranscendLocked() {
    int finalLevel = 0;
    return !TranscendGateOpen(finalLevel) || VoidDoors::InAny();
}

bool TreeSelection::TranscendHoldReady(const SkillTreeNodeView* view) const {
    return view && view->Def().effect == TreeEffect::TranscendUnlock && view->Current() == TreeNodeState::Open && !TranscendLocked()
        && window->RunAwaited() && window->skillTree && window->Jam() >= window->skillTree->GetCost(&view->Def());
}

void TreeSelection::OnNodePressed(SkillTreeNodeView* view) {
    if (TreeTouch::InCharge(*window)) return window->touch->OnNodePressed(view);
    if (!TranscendHoldReady(view)) return;
    armed = view;
    pressedAt = PointerSource::ScreenPosition();
}

// With the mouse. Who moves on drags the tree, and means no hold.
void TreeSelection::UpdateHold() {
    if (!armed && !held) return;
    const bool slipped = Distance(PointerSource::ScreenPosition(), pressedAt) > float(UiDragThreshold::Px());
    if (held && slipped && TranscendCeremony::Instance) TranscendCeremony::Instance->CancelTouchHold();
    if (!armed) return;
    if (slipped || !PointerSource::Held() || hovered != armed) armed = nullptr;
    else if (window->dialog->Read() && Reading::Stood(window->dialog->Since(), Time::Real())) BeginHold();
}

void TreeSelection::BeginHold() {
    SkillTreeNodeView* view = std::exchange(armed, nullptr);
    TranscendCeremony::Ensure();
    HideDialogNow();
    held = view;
    if (TranscendCeremony::Instance) TranscendCeremony::Instance->BeginHold(&view->GetNode());
}

} // namespace Marrowvane
