#pragma once

#include "engine/canvas/Layout.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "text/UiFonts.h"

#include <optional>
#include <string>
#include <vector>

namespace Marrowvane {

struct TreeNodeDef;

// The card beside a node: what it does, what it costs, and whether it can be had now. The game's own words in it are explained
// on a panel in the corner.
class TreeDialog final : public TreePart {
public:
    void BuildDialog();
    void BuildGlossary();
    void TakeTouches(TreeTouch& touch);  // on phones

    void ShowDialog(const SkillTreeNodeView& view);  // opens it, or fills it anew where it is
    void Follow();             // the node has moved
    void ScreenResized();
    void BeginDialogClose();
    void HideNow();
    bool Open() const { return dialog && dialog->Active(); }
    bool Closing() const { return dialogCloseStart.has_value(); }
    bool Read() const { return Open() && !Closing(); }
    bool AsksAt(Vec2 screen) const { return dialogFooter->GetNode().WorldRect().Contains(screen); }  // its last line
    double Since() const { return toldAt; }  // what it says now
    bool LiesOn(const Rect& place) const;  // of the screen; also what explains its terms
    void UpdateDialogFx();

    void ShakeReason(bool strong);
    void FlashCost() { costFlashStart = Time::Real(); }

private:
    // What the card says of a node's state: in the colour of its header, and in its last line.
    struct Status {
        Color header;
        std::string text;
        Color ink;
        std::string cost;
    };
    Status StatusOf(const SkillTreeNodeView& view, std::int64_t cost) const;
    Label* MakeLayoutText(Node* parent, std::string name, TextRole role, TextAnchor anchor, Color color);
    LinearLayout* MakePlate(Node* node, Sprite* sprite, Color color, Padding padding, float spacing);
    void SetWidth(float width);
    Rect InPanel(const Node& node) const;
    void PositionDialog(const SkillTreeNodeView& view);
    bool PlaceBeside(Vec2 at, float gap, const Rect& seen, const Rect& node);
    void Crowd(Vec2 room);
    void PointTail(float at, bool above);
    void PointTailAside(float at, bool toTheRight);
    bool PlaceGlossary(const Rect& seen, const Rect& card, const Rect& node);
    void FitFooter();
    void ShowGlossary(const std::string& name, const std::string& effect, const std::string& description);
    void ResetGlossary();
    void SetDialogTextAlpha(bool on);
    void SetHeight(float share);
    void ShowShake();

    Ref<Node> dialog, glossaryPanel;
    Ref<Image> dialogHeader, dialogFooter, dialogTail;
    Ref<Label> dialogTitle, dialogLevel, dialogEffect, dialogDesc, dialogCost, dialogStatus, glossaryText;
    Ref<LayoutElement> levelLayout, costLayout, statusLayout;
    std::vector<Ref<Label>> dialogTexts;
    float wholeHeight = 0;  // of the card where it has its full width
    bool dialogTextShown = true;
    bool crowded = false;  // no corner beside the card is free for the terms

    Ref<MotionOffset> costFx, statusFx;
    UiSpring reasonShake{SpringPreset::Juice};
    const TreeNodeDef* told = nullptr;
    double toldAt = Time::LongAgo;
    double dialogPopStart = Time::LongAgo, costFlashStart = Time::LongAgo;
    std::optional<double> dialogCloseStart;
};

} // namespace Marrowvane
