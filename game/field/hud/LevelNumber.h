#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

// The number of the level above the bar. It hops with every fruit, and rolls when many fall at once.
class LevelNumber {
public:
    static constexpr float Left = 6, Gap = 21;  // more than the blank inside "Lv 24", outlines taken off

    void Build(Node* bar);
    bool SetTarget(int level);  // 0: none. Answers whether its width changed
    void Snap() { snap = true; }
    float Width() const { return width; }  // with the gap behind it; 0 without a number
    void Tick(float dt);

private:
    void Write(int level);
    void MoveAndColor(float dt);

    Ref<Label> text;
    int target = 0, shown = -1, digits = -1;
    float width = 0;
    bool snap = true;
    UiSpring roll{SpringPreset::Roll}, lift{SpringPreset::Chew}, flash{SpringPreset::Snap};
    float heat = 0;    // how many levels were counted just now
    float jitter = 1;  // changes sign with each of them
};

} // namespace Marrowvane
