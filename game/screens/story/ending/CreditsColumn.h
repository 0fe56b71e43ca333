#pragma once
#include "Engine.h"

namespace Marrowvane {

class EndingCreditsPlay;

// Lays out the lines of the credits below each other.
struct CreditsColumn {
    // Answers how far it rises: until its last line stands in the middle and the screen's upper edge cuts none.
    static float Build(Node* column, EndingCreditsPlay& play);
};

} // namespace Marrowvane
