#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <vector>

namespace Marrowvane {

// Two boons draw into the frame of the bar: a tooth where a fruit may be finished off at once, and a fuse that burns away
// after each kill.
class HpBarSignals {
public:
    struct State {
        float threshold = 0;   // of the hit points; 0: no tooth
        bool armed = false;    // the fruit is below it
        float frenzy = 0;      // 1 just after a kill, 0 when it has burnt away
    };

    void Build(Node* plate);
    void Show(const State& state, bool boss, double clock);

private:
    struct Drawn {
        int tooth = -1, grain = -1, fuse = 0;  // columns; −1: none
        bool armed = false, boss = false;
        bool operator==(const Drawn&) const = default;
    };
    static Color32 ToothTexel(const Drawn& d, int row, int column);
    static Color32 FuseTexel(const Drawn& d, int column);

    Ref<RawImage> image;
    Owned<Texture> texture;
    Drawn drawn;
};

} // namespace Marrowvane
