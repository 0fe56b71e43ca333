#pragma once

#include "ascension/tree/SkillTreeWindow.h"

#include <optional>

namespace Marrowvane {

// The node that the player means: hovered with the mouse, selected with a finger. It decides when the card beside it opens and
// closes, and what a click on a node does.
class TreeSelection final : public TreePart {
public:
    void Listen(SkillTreeNodeView& view);
    SkillTreeNodeView* Hovered() const { return hovered; }
    void Refresh();      // the tree has changed
    void UpdateDwell();

    void OnNodeHoverEnter(SkillTreeNodeView* view);
    void OnNodeHoverExit(SkillTreeNodeView* view);
    void ShowSelection(SkillTreeNodeView* view);  // its card opens at once
    void DeselectNode();
    void HideDialogNow();

    void OnNodeClicked(SkillTreeNodeView* view);

    // The last node of all is held, not clicked.
    static bool TranscendGateOpen(int& finalLevel);  // the last level of the first lap was reached
    static bool TranscendLocked();
    bool TranscendHoldReady(const SkillTreeNodeView* view) const;

private:
    void Select(SkillTreeNodeView* view);
    void LetGo();
    void UpdateHold();
    void BeginHold();
    void OnNodePressed(SkillTreeNodeView* view);
    void OnNodeTapped(SkillTreeNodeView* view);
    void Refuse(SkillTreeNodeView& view, bool strong);
    void RefuseForJam(SkillTreeNodeView& view);
    void Purchase(SkillTreeNodeView& view);

    Ref<SkillTreeNodeView> hovered;
    Ref<SkillTreeNodeView> armed, held;  // the last node: pressed with the mouse; and since its card could be read
    Vec2 pressedAt;
    std::optional<double> showAt, hideAt;  // when the card opens and closes
};

} // namespace Marrowvane
