#pragma once

#include "game/Engine.h"

namespace Marrowvane {

struct CutleryDef;

// Owns the pieces of cutlery on the field. Not built yet: abstract, so there are none.
class CutlerySpawner : public Component {
public:
    static inline Ref<CutlerySpawner> Instance;
    virtual void OnPurchased(const CutleryDef* def) = 0;
    virtual void Reconcile(const CutleryDef* purchased, bool dropInNew) = 0;
    virtual void ResetForAscension() = 0;
};

} // namespace Marrowvane
