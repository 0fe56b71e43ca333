#pragma once

#include "engine/canvas/Layout.h"
#include "ascension/tree/SkillTreeWindow.h"

namespace Marrowvane {

// The button on the shop's panel that opens the tree. It slides in with the first jam, shows how much there is, and its badge
// counts what an ascension could buy now: gold when the next goal is among it.
class TreeOpenButton final : public TreePart {
public:
    void SetUpOpenSlot();
    void StyleOpenButton();
    void FitOpenPress();  // at least 10 mm for a finger
    void UpdateOpenButton();

    bool NextKeyAffordable() const;
    int AffordableNodeCount() const;

private:
    float OpenSlotTotal() const;
    void StepOpenSlot();
    void Appear(bool shown);
    void UpdateTip();
    void UpdateBadge();
    void BuildOpenBadge();

    Ref<Node> openSlot;
    Ref<LayoutElement> openSlotLayout;
    Ref<RectClip> openSlotMask;  // while it slides
    float spacing = 0, openSlotFull = 60, openSlotApplied = -1;
    UiSpring openSlotOpen{SpringPreset::Glide};
    bool openButtonShown = false;

    Ref<CounterText> hudJam;
    bool hudJamJump = true;

    Ref<Node> openBadge;
    Ref<Image> openBadgeImage;
    Ref<Label> openBadgeText;
    int openBadgeCount = -1;
    bool openBadgeKey = false;
    std::int64_t countedJam = -1;  // what the badge was worked out for; −1: the tree has changed since
};

} // namespace Marrowvane
