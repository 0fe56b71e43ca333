#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The small sparks where a piece is poked into a hop. Not built yet: abstract, so there are none.
class PokeFx : public Component {
public:
    static inline Ref<PokeFx> Instance;
    virtual void Emit(Vec2 at, float scale, bool withRing) = 0;
};

} // namespace Marrowvane
