#pragma once

namespace Marrowvane {

// The logo, the choice of a language, the notice and the tutorial that greet a player. Runs that nobody watches go without them.
struct StartScreens {
    static bool Wanted();
    static bool Confirmed();  // by a key, in place of the button below the window
    // Whether one that came up at that time could be read when the press began: below the logo nothing can.
    static bool Stood(double cameUp);
    static void OfferToScripts();  // "greet" shows them in a scripted run
};

} // namespace Marrowvane
