#pragma once

#include "Engine.h"

namespace Marrowvane {

// Something that is pressed like a button, and can't always be: the cursor shows which it is.
class Usable : public Component {
public:
    virtual bool CanUse() const = 0;
};

} // namespace Marrowvane
