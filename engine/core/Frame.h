#pragma once
// One frame of the game, in its order. The program steps it by the clock, tests by hand.

#include "engine/core/Event.h"

namespace Engine {

struct Frame {
    // Real and game time move on by this much (game time by the time scale), and everything in a frame happens once.
    static void Step(double seconds);
    // Both steps given apart.
    static void Step(double gameSeconds, double realSeconds);

    // What the other parts of the engine do in a frame. Each part registers once.
    static Event<> PollInput;      // step 1: notices, input, pointer events of the canvases
    static Event<> Simulate;       // step 3: once for each physics step, after the components' own
    static Event<> Animate;        // step 6: rigs
    static Event<> BeforeCanvases; // step 8: the game's last chance to change a canvas
    static Event<> LayOut;         // step 8: layout and meshes of what changed
    static Event<> Draw;           // step 9
    static Event<> Drawn;          // step 10: captures of the finished picture
    static Event<> Show;           // step 10: it gets to the screen, after the routines that waited for its end

    // Tests: a clean process. Destroys all scenes, then runs the fresh-start resets.
    static void Restart();
};

} // namespace Engine
