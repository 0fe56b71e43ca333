#pragma once
#include "Engine.h"

namespace Engine { class Label; }

namespace Marrowvane {

// Frames a second in the field's upper left corner, for players who ask for it: the average of each half second and its slowest frame.
class FpsCounter final : public Component {
public:
    static constexpr int SortingOrder = 31000;
    static constexpr float WindowSeconds = 0.5f, Margin = 9, UnderBar = 90;

    static void Bootstrap();
    void Update() override;

private:
    void BuildView();
    void Place();
    void StartWindow();
    void Show(int average, int low);
    void Write();

    static inline Ref<FpsCounter> instance;
    Ref<Node> view;
    Ref<Label> label;
    bool covered = false;  // the field, when it was last placed
    double windowStart = 0;
    int frames = 0, shownAverage = -1, shownLow = -1;
    float slowest = 0;  // seconds
};

} // namespace Marrowvane
