#pragma once

#include "ascension/tree/SkillTreeWindow.h"

#include <optional>
#include <string_view>

namespace Marrowvane {

// What stands around the tree: the ground, the bar with title, jam and buttons, the band below, and the window's own toast.
class TreeHeader final : public TreePart {
public:
    static constexpr float Height = 150, BarBand = 90;
    static constexpr Color Backdrop{0.055f, 0.085f, 0.1f}, HeaderFallback{0.17f, 0.15f, 0.14f}, ButtonInk{0.16f, 0.09f, 0.03f};

    void LayOutWindow();
    void Refresh();
    void FitButtons();  // to their words, and to the screen
    float LineUp();     // answers what is left for the title
    void UpdatePeekTip();

    void BuildToast();
    void Toast(std::string_view message);
    void FadeToast();

    // Puts something into the bar, where LineUp finds its place.
    static void PutIntoBar(Node& node, Vec2 size);
    static Button* MakeButton(Node* parent, std::string name, Color color, std::string_view label);

    // Fingers want them elsewhere (TreeTouch).
    Ref<Node> headerBar, barBand, jamPlate, codexButton, peekTip, toast;
    Ref<Button> peekButton;

private:
    void BuildGround();
    void BuildBar();
    void BuildJamChip();
    void BuildCodexButton();
    void BuildPeekButton();
    void StyleStartButton();
    void StyleCloseButton();
    void OnPeekClicked();

    Ref<Label> peekTipText, toastText;
    Ref<CanvasGroup> toastGroup;
    double toastStart = Time::LongAgo;
    std::optional<double> peekHoverSince;
};

} // namespace Marrowvane
