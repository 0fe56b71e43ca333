#pragma once

#include "bonus/CrepeCanvas.h"

namespace Marrowvane {

// The picture of the crepe portal: a tunnel of crepes that sinks into the fruit, with a rim of scallops that go out one after
// another as its time runs out.
class CrepePortalArt {
public:
    static constexpr int Size = 72, Scallops = 12;
    static constexpr float Radius = 21;  // in texels, of the open portal with its rim

    struct State {
        float open = 1;         // 0 to 1.5
        float age = 0;          // seconds since it opened; the scallops pop up at first
        int scallops = Scallops;
        bool hover = false;     // the rim swims, and its outline is wider
        bool thick = false;     // the outline alone
        float motion = 1;       // of the rim
        float seconds = 0;      // on the clock of the rim's waves
        int syrup = 0;          // counts through its colours
        float depth = 0;        // how many layers the tunnel has moved on
    };

    CrepePortalArt();
    void Render(const State& state);
    Texture* Picture() const { return canvas.Picture(); }
    const CrepeCanvas& Canvas() const { return canvas; }

private:
    struct Ring {  // of the tunnel: a disc that lies in the one before
        float scale;
        int layer;
    };
    struct Hit {
        int ring = -1;  // −1: none
        bool edge = false;
    };
    void LayRings(float depth);
    Hit RingAt(Vec2 at) const;
    Color32 TunnelColor(Vec2 at) const;
    void PaintScallop(int x, int y, float distance, float angle, const State& state);

    CrepeCanvas canvas{"CrepePortalArt"};
    float hole = 0;  // its radius in texels
    std::array<Ring, 11> rings{};
};

} // namespace Marrowvane
