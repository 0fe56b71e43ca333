#pragma once
#include "story/canvas/Cv.h"

#include <optional>

namespace Marrowvane {

// The hamster asleep, as the pictures of its room show it: its back rises with each breath, and now and then a bubble leaves
// its nose. In pixels of the frame.
struct Sleeper {
    static constexpr double BreathPeriod = 4.8, BubbleInterval = 5.5;

    static int Lift(double clock);  // of its back
    static void Draw(Px& to, const Px& hamster, int x, int y, int lift);

    struct Bubble { double age, rise; };  // seconds, 0 to 1
    static std::optional<Bubble> BubbleAt(double clock);
    static void DrawBubble(Px& to, const Bubble& bubble, int x, int y);
};

} // namespace Marrowvane
