#pragma once

#include "ascension/tree/SkillTreeWindow.h"
#include "progression/RetraceWalker.h"

#include <optional>
#include <string>

namespace Marrowvane {

class AutoSwitch;
class RunningBorder;

// Buying by itself, for those who have transcended: along the path of the last cycle, and after it whatever is cheapest. Between
// runs it runs faster and faster, at a button's press or by itself; later it also goes on in the middle of a run.
class TreeRetrace final : public TreePart {
public:
    void BuildRetraceButton();
    void RefreshRetraceButton();
    void FitTitle();  // the title takes what the button leaves
    void UpdateRetrace();

    bool Retracing() const { return retracing; }
    bool RetraceWouldBuy() const;
    void StartRetrace(bool automatic);
    void StopRetrace();
    void ResetAutoTree();  // whether it begins by itself is decided anew

    Node* Button() const { return button ? &button->GetNode() : nullptr; }
    Node* ButtonRect() const { return button && button->GetNode().Active() ? Button() : nullptr; }
    Node* Switch() const;
    bool SwitchShown() const { return Switch() && Switch()->ActiveSelf(); }

private:
    // What can be bought.
    bool PathUsable(const TreeNodeDef& node) const;
    const TreeNodeDef* CheapestUsable() const;
    const TreeNodeDef* NextOf(RetraceWalker& path) const;

    void OnRetraceClicked();
    void UpdateAutoStart();
    void BuyAhead(float rate);
    void UpdateFlow();
    void PaintRetraceBorders(float rate);

    Ref<Marrowvane::Button> button;
    Ref<Label> buttonText;
    Ref<RunningBorder> border, flowBorder;
    Ref<AutoSwitch> autoTreeSwitch;
    std::string fittedTitle;  // what the title's size was chosen for
    float fittedRoom = -1;

    // Between runs.
    std::optional<RetraceWalker> walker;
    bool retracing = false, automatic = false;
    double startedAt = 0, nextSoundAt = Time::LongAgo;
    float budget = 0;  // purchases that may be made now
    bool autoTreeDone = false;
    std::optional<double> autoTreeAt;

    // During a run.
    std::optional<RetraceWalker> flowWalker;
    int flowRun = -1;  // the run that it was made for
    double flowAt = 0;
};

} // namespace Marrowvane
