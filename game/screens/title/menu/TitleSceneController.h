#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "Engine.h"

#include <array>
#include <vector>

namespace Marrowvane {

// The title's menu: start, continue, options, quit.
class TitleSceneController final : public Component {
public:
    static constexpr float CanvasPerPixel = 5;      // of the title's art: all shifts are whole ones
    static constexpr float ReferenceHalfWidth = 960, Margin = 20, ButtonWidth = 300, Gap = 15;
    static constexpr float ButtonPressMm = 8;

    // Set by the scene; any of them may be missing.
    Ref<Button> startButton, quitButton, optionsButton;

    void StartGame();
    void ContinueGame();
    void OpenOptions();
    void QuitGame();
    void LoadGameplay(int slot);
    void RefreshContinue();  // shown exactly while there is something to continue
    Button* ContinueButton() const { return continueButton; }

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void LateUpdate() override;

private:
    std::array<Button*, 4> Buttons() const { return {startButton, optionsButton, quitButton, continueButton}; }
    void SetUpMobileExtras();
    void StyleLabels();
    Canvas* MenuCanvas();  // for the windows that it opens
    void Listen(bool on);
    void FitHomeBar();
    void FitWidth();
    void FitTexts();

    Ref<Button> continueButton;
    Ref<Node> root;                  // the title's canvas
    Ref<Canvas> menuCanvas;
    float homeBarLift = 0;           // how far the buttons are above their place
    float fittedHalfWidth = -1;
};

} // namespace Marrowvane
