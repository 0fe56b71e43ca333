#pragma once
#include "story/canvas/Cv.h"

#include <array>

namespace Marrowvane {

// What is seen through the window of the hamster's room: a sky, a sun and five rows of a city, which bob slowly, each in its own
// time, and small flocks of birds. The parts are found in the drawing of the room by their exact colours.
class WindowScene {
public:
    static constexpr int CW = 35, CH = 41, WX = 11, WY = 5;  // the panes, and where they lie in the drawing

    explicit WindowScene(const Px& room);
    void Draw(Px& to, int x, int y, double clock);

    struct Bird { int x, y, frame; };
    struct Flock {
        std::array<Bird, 4> birds{};
        std::size_t count = 0;
    };
    static Flock BirdsAt(double clock);

private:
    static constexpr int GroupCount = 6;
    void FillSky(const Px& pane);
    void FillBodies(const Px& pane);
    static void DrawBirds(Px& to, const Flock& flock);

    Px sky{CW, CH}, frame{CW, CH}, canvas{2 * CW, 2 * CH};
    std::array<Px, GroupCount> groups;
};

} // namespace Marrowvane
