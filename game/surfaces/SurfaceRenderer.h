#pragma once

#include "game/Engine.h"

namespace Marrowvane {

struct LevelDef;

// Draws the skin of the fruit. Not built yet: abstract, so there is none.
class SurfaceRenderer : public Component {
public:
    static inline Ref<SurfaceRenderer> Instance;
    virtual void LevelColors(const LevelDef* level, Color& rind, Color& flesh) const = 0;
    virtual Color CurrentRindColor() const = 0;
    virtual Color CurrentFleshColor() const = 0;
};

} // namespace Marrowvane
