#pragma once

#include "game/Engine.h"
#include "game/garden/SeedSource.h"

#include <string>

namespace Marrowvane {

// The garden's shelf on the screen. Not built yet: abstract, so there is none.
class GardenView : public Component {
public:
    static inline Ref<GardenView> Instance;
    virtual int TryLaunchTicket(Vec2 from, int count) = 0;
    // Seeds that fly from the field: to a slot, or to the reserve. False when none can fly.
    virtual bool TryLaunchSeed(Vec2 from, int slot, SeedSource source, float delay) = 0;
    virtual bool TryLaunchFertilize(Vec2 from, int slot, float delay) = 0;
    virtual bool TryLaunchReserve(Vec2 from, float delay) = 0;
    virtual bool TryDropSeed(int slot, float delay) = 0;
    virtual bool TryLaunchJam(int slot, std::int64_t jam) = 0;
    virtual bool TryGetPlantWorldPoint(int slot, Vec2& world) = 0;
    virtual bool CanShowToast() = 0;
    virtual void ShowToast(const std::string& text, int slot) = 0;
};

} // namespace Marrowvane
