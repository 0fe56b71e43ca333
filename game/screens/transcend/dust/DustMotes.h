#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <array>
#include <functional>

namespace Marrowvane {

// Motes of dust that spray from a spot of the screen and fly home in arcs, each carrying its share of a sum.
class DustMotes {
public:
    void Build(Node& canvas);
    // Answers the seconds until the last one is home.
    float Launch(Vec2 from, double sum);
    void Step(Vec2 home, const std::function<void(double value)>& arrive);
    bool Flying() const { return std::ranges::any_of(motes, &Mote::live); }

private:
    struct Mote {
        Ref<Node> view;
        std::array<Ref<Node>, 2> trail;
        std::array<Vec2, 3> last;  // places, the newest first
        bool live = false, homing = false;
        double since = 0, value = 0;
        float spraySeconds = 0;
        Vec2 from, speed, turn, bend;  // canvas units; the turn is where it heads home
    };
    static void Show(const Mote& mote, bool on);
    static Vec2 Spray(const Mote& mote, float age);

    std::array<Mote, 12> motes;
    Owned<Texture> picture;
};

} // namespace Marrowvane
