#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// Leads through the first minutes. So far it says nothing.
class TutorialDirector : public Component {
public:
    static inline Ref<TutorialDirector> Instance;
    static bool HoldsMusic() { return false; }  // during its first steps
};

} // namespace Marrowvane
