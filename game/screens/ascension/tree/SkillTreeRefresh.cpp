// How the skill tree's screen follows the model. It runs within every change of jam, so it is one walk over the nodes.

#include "ascension/tree/SkillTreeWindow.h"

#include "ascension/tree/SkillTreeNodeView.h"
#include "ascension/tree/TreeControlBar.h"
#include "ascension/tree/TreeDialog.h"
#include "ascension/tree/TreeHeader.h"
#include "ascension/tree/TreeLinkUI.h"
#include "ascension/tree/TreeRetrace.h"
#include "ascension/tree/TreeSelection.h"
#include "audio/AudioPool.h"
#include "kit/CounterText.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"

namespace Marrowvane {

namespace {
constexpr float LinkGrowSeconds = 0.12f, SproutGap = 0.06f, SproutsWithin = 0.48f, SproutWait = 0.12f;
}

void SkillTreeWindow::RefreshAll() {
    if (holdRefresh) {
        refreshPending = true;
        return;
    }
    if (!panelRoot || !panelRoot->Active() || !skillTree || !ascension || views.empty()) return;
    RefreshJam();
    header->Refresh();
    retrace->RefreshRetraceButton();
    RefreshViews();
    PlaceSprouts();
    RefreshLinks();
    selection->Refresh();
}

void SkillTreeWindow::RefreshJam() {
    if (!jamText) return;
    if (!jamChip) jamChip = jamText->GetNode().GetOrAdd<CounterText>();
    if (std::exchange(jamChipJump, false) || ascension->Restoring()) jamChip->Jump(double(Jam()));
    else jamChip->Set(double(Jam()));
}

void SkillTreeWindow::RefreshViews() {
    const SkillTreeSystem& tree = *skillTree;
    const std::int64_t jam = ascension->JamIfAscendNow();
    const bool prices = controls->PricesShown();
    graph.Update(tree);
    sproutBuffer.clear();
    for (std::size_t i = 0; i < views.size(); ++i) {
        SkillTreeNodeView* view = views[i];
        const TreeNodeDef& def = view->Def();
        states[i] = graph.StateOf(def, tree);
        view->Refresh(states[i], tree.GetLevel(def), !openSettle);
        if (states[i] == TreeNodeState::Hidden) continue;
        const std::int64_t cost = tree.GetCost(&def);
        const bool locked = def.effect == TreeEffect::TranscendUnlock && TreeSelection::TranscendLocked();
        view->SetAffordable(cost <= jam && !locked, def.IsVisualRank(view->Level() + 1), cost < 1 ? 1 : double(jam) / double(cost));
        view->SetPrice(cost, jam, prices);
        if (view->SproutQueued()) sproutBuffer.push_back(view);
    }
    graph.ComputePassages(states);
}

// New nodes appear one after the other, all within half a second.
void SkillTreeWindow::PlaceSprouts() {
    const auto count = float(sproutBuffer.size());
    const bool still = UiMotion::Off();
    const float gap = still || count < 2 ? 0 : std::min(SproutGap, SproutsWithin / (count - 1));
    float delay = (still ? 0 : SproutWait) + sproutLead;
    for (SkillTreeNodeView* view : sproutBuffer) {
        view->SetSproutDelay(delay);
        delay += gap;
    }
}

void SkillTreeWindow::RefreshLinks() {
    constexpr Color past{0.5f, 0.42f, 0.28f, 0.9f}, owned{0.83f, 0.67f, 0.36f}, open{0.34f, 0.43f, 0.45f, 0.8f};
    const double now = Time::Real();
    const auto inset = [&](int node) {
        if (graph.IsPassage(node)) return 0.f;
        return NodeSize() / 2 * (states[std::size_t(node)] == TreeNodeState::Past ? SkillTreeNodeView::PastScale : 1) + 6;
    };
    const auto there = [&](int node) { return states[std::size_t(node)] != TreeNodeState::Hidden || graph.IsPassage(node); };
    for (const Link& link : links) {
        const bool active = there(link.parent) && there(link.child);
        TreeLinkUI& line = *link.line;
        const bool appears = active && !line.GetNode().ActiveSelf();
        line.GetNode().SetActive(active);
        if (!active) continue;
        const SkillTreeNodeView& child = *views[std::size_t(link.child)];
        if (appears && child.SproutStart() > now && !UiMotion::Off()) line.Grow(child.SproutStart() - double(LinkGrowSeconds), LinkGrowSeconds);
        const bool lit = graph.IsPassage(link.child) ? skillTree->PassedHidden(&child.Def()) : skillTree->GetLevel(child.Def()) > 0;
        line.SetDotted(!lit);
        line.SetInsets(inset(link.parent), inset(link.child));
        line.SetColor(states[std::size_t(link.child)] == TreeNodeState::Past ? past : lit ? owned : open);
    }
}

// The light runs along the lines into the node, the node answers when it arrives, and what it opens appears after that.
bool SkillTreeWindow::Buy(SkillTreeNodeView& view, bool sound) {
    const int bought = view.Def().index;
    const bool moves = !UiMotion::Off();
    bool fed = false;
    for (const Link& link : links) fed |= link.child == bought && link.line->GetNode().Active();
    sproutLead = fed && moves ? TreeLinkUI::PulseSeconds : 0;
    const bool ok = skillTree->TryPurchase(view.Def().id);
    sproutLead = 0;
    if (!ok) return false;
    if (fed && moves)
        for (const Link& link : links)
            if (link.child == bought && link.line->GetNode().Active()) link.line->Pulse();
    view.Punch(fed && moves ? TreeLinkUI::PulseSeconds : 0);
    if (sound && AudioPool::Instance) AudioPool::Instance->PlayTreeBuy();
    return true;
}

} // namespace Marrowvane
