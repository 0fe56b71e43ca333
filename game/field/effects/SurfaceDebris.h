#pragma once

#include "Engine.h"
#include "effects/DebrisBits.h"
#include "effects/DebrisColors.h"
#include "effects/KillDebris.h"

namespace Marrowvane {

// Bits of whatever covers the fruit: a few from every landing, and a whole skin of them from a kill.
class SurfaceDebris final : public Component {
public:
    static inline Ref<SurfaceDebris> Instance;

    void Landing(Vec2 at, float intensity);                            // 0 to 1
    void Kill(Vec2 origin, float delay, bool rapid, float speed);      // along the wipe of a fallen fruit
    void ClearNow();
    int ParticleCount() const { return bits.Count(); }

    void Created() override;
    void Update() override { kills.Step(); }

private:
    bool ReadColors();  // at most once a frame

    DebrisBits bits;
    KillDebris kills{bits};
    DebrisColors colors;
    std::int64_t readFrame = -1;
};

} // namespace Marrowvane
