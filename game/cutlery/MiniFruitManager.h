#pragma once

#include "game/Engine.h"

namespace Marrowvane {

class MiniFruitController;

// Keeps the minion fruits on the field. Not built yet: abstract, so none come.
class MiniFruitManager : public Component {
public:
    static inline Ref<MiniFruitManager> Instance;
    // The giant one, of which there is one at most.
    virtual bool HasSuper() const = 0;
    virtual MiniFruitController* SpawnSuper() = 0;
    virtual void DespawnSuper() = 0;
};

} // namespace Marrowvane
