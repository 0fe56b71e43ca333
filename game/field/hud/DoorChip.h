#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

namespace Marrowvane {

// Names the challenge that is being played, under the level's bar. Who rests on it reads its rules, goal and reward.
class DoorChip final : public Component {
public:
    void SetUnderBarGap(float units);
    float End() const;  // its lower edge, from the bar's upper one; 0 while it isn't there
    float Width() const { return chip && chip->Active() ? chip->Size().x : 0; }

    void Enabled() override;
    void Disabled() override;
    void Update() override;

private:
    void Refresh();
    void Build();
    void Fit();
    bool Pointed() const;
    void Tell(bool on);

    Ref<Node> chip;  // made for the first challenge
    Ref<CanvasGroup> group;
    Ref<Label> text;
    float underGap = 0;
    bool hovered = false;
};

} // namespace Marrowvane
