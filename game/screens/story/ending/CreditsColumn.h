#pragma once
#include "Engine.h"

namespace Marrowvane {

class EndingCreditsPlay;

// Lays out the lines of the credits below each other.
struct CreditsColumn {
    static float Build(Node* column, EndingCreditsPlay& play);  // answers its height
};

} // namespace Marrowvane
