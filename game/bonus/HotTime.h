#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// Honey time. Not built yet: abstract, so no jar ever falls. These are its factors on landings.
class HotTime : public Component {
public:
    static inline Ref<HotTime> Instance;
    // A boon asks for a jar: it comes at the next chance. Saves keep the question.
    virtual void RequestJarNow() = 0;
    virtual bool BoonRequestQueued() const = 0;
    virtual void RestoreBoonRequest(bool queued) = 0;

    // The garden sends jars too: reserved at a height of the field, with the place where the jar will wait; then it flies or
    // doesn't. When none can come now, it may wait for its turn.
    virtual bool TryReserveGardenJar(float worldY, Vec2& jarAt) = 0;
    virtual void ReleaseGardenJar() = 0;
    virtual void CancelGardenJar() = 0;
    virtual void QueueGardenJar() = 0;

    static bool Active() { return false; }
    static float Remaining() { return 0; }  // the share of it that is left
    static double GoldMultiplier() { return 1; }
    static double DamageMultiplier() { return 1; }
};

} // namespace Marrowvane
