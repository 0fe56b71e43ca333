#pragma once

namespace Marrowvane {

// The logo, the choice of a language, the notice and the tutorial that greet a player. Runs that nobody watches go without them.
struct StartScreens {
    static bool Wanted();
    static void OfferToScripts();  // "greet" shows them in a scripted run
};

} // namespace Marrowvane
