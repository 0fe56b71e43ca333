#pragma once

#include "game/Engine.h"

#include <string>

namespace Marrowvane {

// Loads and saves the game of the selected slot. Not built yet: abstract, so nothing is saved.
class SaveSystem : public Component {
public:
    static bool Suspended() { return false; }
    static std::string LiveWriteKey() { return {}; }  // the slot that it writes now; empty: none
    virtual void Save() = 0;
    bool endingSeen = false;
};

} // namespace Marrowvane
