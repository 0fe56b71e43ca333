#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The pot on the stove that collects the jam. Not built yet: abstract, so jam goes straight to the wallet.
class JamPot : public Component {
public:
    static inline Ref<JamPot> Instance;
    virtual void Receive(std::int64_t jam, bool animate, bool countsForJars) = 0;
    virtual void MarkGoldenKill() = 0;
    // A kill's jam is on its way in so many pieces; answers the kill's number.
    virtual int BeginKill(std::int64_t jam, Color fruitColor, int pieces, Color32 swirl) = 0;
    // Takes a shard over that starts from the field, and its jam with it.
    virtual bool TryFly(Vec2 from, int shard, int orientation, std::int64_t jam, int kill, float seconds, Color32 trail) = 0;
    virtual std::int64_t TakeFlights() = 0;  // gives up what still flies, and answers its jam
};

} // namespace Marrowvane
