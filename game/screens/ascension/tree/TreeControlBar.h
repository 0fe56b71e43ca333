#pragma once

#include "ascension/tree/SkillTreeWindow.h"

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Marrowvane {

// The controls of the tree and how they are learned: a bar that names them with the mouse, two chips with fingers. Two of them
// are more than labels: one shows all prices, the other goes to the cheapest node that can be had. They light up when the
// player's ways suggest that they would help, until he knows them.
class TreeControlBar final : public TreePart {
public:
    enum class Ctl { Price, Jump };

    void BuildControlChips();
    void UpdateControls();
    void ResetControlNudges();   // the window opens
    void ResetControlsClosed();  // it is closed
    bool PricesShown() const { return showPrices; }

    // What the player does.
    void NoteControlHover(SkillTreeNodeView* view);
    void NoteControlPurchase();
    void NoteControlPan(float distance);  // in canvas units

    // With fingers (placed by TreeTouch).
    struct Chip { Ref<Node> root; Ref<Image> plate; Ref<Label> label; };
    Chip TouchChip(Ctl which) const;

private:
    // One of the two; with the mouse its parts are a key or a mouse, with fingers a plate.
    struct ChipView {
        Ref<Node> root;
        Ref<Image> ring, plate, key, mouseRight;
        Ref<Label> keyLabel, label;
        std::array<Ref<Image>, 3> ticks;
        double nudgeAt = std::numeric_limits<double>::infinity();
        std::optional<double> nudgeStart;
        int playsThisOpen = 0;
        int uses = 0, plays = 0;  // ever; kept in the preferences
    };
    enum class BarItem { Pan, Zoom, Buy, Jump, Price };
    ChipView& Of(Ctl which) { return chips[std::size_t(which)]; }

    // Building (TreeControlChips.cpp).
    float BuildBarItem(Node* bar, BarItem item, float x);
    float BuildMouse(Node* root, BarItem item);
    float BuildKey(Node* root);
    void MakeChip(Node* root, Ctl which, Label* label);
    void BuildTouchChip(Ctl which, std::string_view key);
    Image* MakeNudgeRing(Node* chip);

    // Learning.
    void LoadControlCounts();
    void CountControlUse(Ctl which);
    bool Retired(const ChipView& chip) const;
    bool ControlHintsPaused() const;
    void TriggerControl(Ctl which);
    void StartNudge(Ctl which);
    void UpdateNudgeTimers();
    bool AffordableOffscreen() const;

    // Doing.
    void UpdatePrices();
    void RefreshPrices();
    void OnPriceChipClicked();
    void OnJumpChipClicked();
    void JumpOrBuyCheapest();
    void JumpToCheapest();
    SkillTreeNodeView* CheapestView() const;

    // Painting (TreeControlChips.cpp).
    void PaintControlChips();
    void PaintTouchChip(ChipView& chip, Ctl which);
    void PaintJump(ChipView& chip, bool tick);
    void PaintPrice(ChipView& chip, bool tick);
    void DimBuy();

    std::array<ChipView, 2> chips;
    std::vector<std::pair<Ref<Graphic>, Color>> buyParts;  // with their colours
    bool buyDimmed = false;

    bool stickyPrices = false, showPrices = false;
    double pricesAt = Time::LongAgo;  // when the chip was pressed
    std::optional<double> ctrlDownAt;

    struct Hover { double at = Time::LongAgo; Ref<SkillTreeNodeView> view; };
    std::array<Hover, 8> hovers;
    struct Pan { double at = Time::LongAgo; float distance = 0; };
    std::array<Pan, 32> pans;
    std::size_t hoverHead = 0, panHead = 0;

    Ref<SkillTreeNodeView> lastJump;
    double lastJumpAt = Time::LongAgo, jumpFlashAt = Time::LongAgo;
};

// Something that is clicked with the primary button and isn't dragged.
class ChipButton final : public Component {
public:
    std::function<void()> onClick;
    void PointerClick(PointerEvent& event) override;
};

} // namespace Marrowvane
