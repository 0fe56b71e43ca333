#pragma once

#include "game/Engine.h"

#include <string_view>

namespace Marrowvane {

// Leads through the first minutes. So far it says nothing.
class TutorialDirector : public Component {
public:
    static inline Ref<TutorialDirector> Instance;
    static bool HoldsMusic() { return false; }  // during its first steps
    static bool Teaching() { return false; }
    // A tip about a control of the skill tree, once in a game; whether it was shown. Using the control takes it away.
    static bool TryControlTip(std::string_view, Node*) { return false; }
    static void ControlUsed() {}
};

} // namespace Marrowvane
