#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

#include <functional>
#include <vector>

namespace Marrowvane {

// The pause menu of the game, and the button that opens it. It also decides what the back key closes or opens.
class SettingsOverlay final : public Component {
public:
    static inline Ref<SettingsOverlay> Instance;

    static bool PopupOpen() { return Instance && Instance->IsOpen(); }
    // It stands above the void, whose ceremony drew over the game.
    static bool OverStage() { return overStage; }
    static void OpenOverVoid();

    void Open();
    void Close();
    Node* Panel() const { return panel; }
    Node* PauseButton() const { return pauseButton; }
    bool IsOpen() const { return popup && popup->Active(); }
    void OpenOverStage();
    void LeaveStage();
    void RefreshAll();

    // What its rows do.
    void OpenSettings();
    void OpenCodex();
    void OpenRecord();
    void GiveUpDoor();  // the challenge run that is being played
    void ToTitle();

    void Created() override { Instance = this; }
    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    // Building (SettingsOverlayBuilding.cpp).
    void BuildButton();
    void PlaceButton();
    void KeepButtonInSight();
    void BuildPopup();
    void BuildMuteButton(Node* title);
    void BuildRows();
    void FitMenuColumns();
    void FitMuteHit();
    void RefreshCaption();
    void RefreshMute();

    void OnScreenChanged();
    std::function<void()> HidePanel();  // answers what shows it again

    // The back key.
    struct BackKeys;
    bool BackIsFree(const BackKeys& keys) const;
    void GoBack(const BackKeys& keys);

    static inline Fresh<bool> overStage{false};
    Ref<Canvas> canvas, menuCanvas, buttonCanvas;  // the game's; the menu's own, on which its windows lie too; the button's
    Ref<Node> popup, panel, pauseButton, giveUp;
    Ref<Label> caption;
    Ref<Node> calm, risky;  // the phone's two columns
    Ref<Image> muteHit, muteIcon;
    std::vector<std::function<void()>> refreshers;
};

} // namespace Marrowvane
