#pragma once

#include "Engine.h"
#include "title/startup/TierPickerStage.h"

#include <array>

namespace Engine {
class Image;
class Label;
class Scene;
}

namespace Marrowvane {

class SpringSlide;

// Asks at the first visit to the game how the fruit should look, over live pictures that show each choice at once.
// The settings hold what is chosen; the window only remembers that it was answered.
class SurfaceTierPicker final : public Component {
public:
    static constexpr int CanvasOrder = 32510;
    static constexpr float PanelContent = 389;  // canvas units that the choices need on phones

    static bool IsOpen() { return open; }
    static void Init();
    static void TryCreate(Scene* scene);
    static int MobilePreviewHeight(int screenHeight, float scale, float bottomInset);

    void SetTier(int tier);
    void Confirm();

    void Created() override { instance = this; }
    void Update() override;
    void Destroyed() override;

private:
    void BuildShell();
    void Build();
    void Layout();
    void OnTierChanged();
    void ReadKeys();

    // The choices (TierPickerPanel.cpp).
    void RebuildPanel(float width);
    void AddTitle(float margin, float room);
    void AddTierButtons(float margin, float width);
    void AddDarkRow(float margin, float width);
    void AddStart(float margin);
    void RefreshPanel();

    static inline Fresh<bool> open{false};
    static inline Ref<SurfaceTierPicker> instance;

    std::int64_t shellFrame = -1, builtFrame = -1;  // −1: not yet
    double builtAt = 0;
    int shownWidth = 0, shownHeight = 0;
    TierPickerStage stage;

    Ref<Node> loading, panel;
    struct Choice { Ref<Image> plate; Ref<Label> label; };
    std::array<Choice, 3> choices;
    Ref<Label> description, switchState;
    Ref<Image> switchTrack;
    Ref<SpringSlide> switchKnob;
};

} // namespace Marrowvane
