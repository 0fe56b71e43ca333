#pragma once

#include <string_view>

namespace Marrowvane {

// Lets scripted runs bring about any long moment of the game, disturb it as a player or a phone would, and look at what must
// always hold afterwards: nothing earned is lost, input works again, one modal thing at a time, the picture isn't black.
struct ScriptedMoments {
    static void Offer();
    static bool Bring(std::string_view moment);  // false: there is none of that name
};

} // namespace Marrowvane
