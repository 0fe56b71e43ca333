#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// A node of the skill tree on its screen. Not built yet: abstract, so there are none.
class SkillTreeNodeView : public Component {
public:
    virtual bool CanPurchase() const = 0;
};

} // namespace Marrowvane
