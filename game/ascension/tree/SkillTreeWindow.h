#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The window of the skill tree. So far it never opens.
class SkillTreeWindow : public Component {
public:
    static bool PanelOpen() { return false; }
};

} // namespace Marrowvane
