#pragma once

#include "game/Engine.h"

namespace Marrowvane {

class CutleryInstance;

// The star over a piece that rose to a higher grade. Not built yet: abstract, so it rises quietly.
class MergeFx : public Component {
public:
    static inline Ref<MergeFx> Instance;
    static inline Event<int> OnPromoted;  // to this grade
    virtual void Promoted(CutleryInstance* piece, int grade) = 0;
};

} // namespace Marrowvane
