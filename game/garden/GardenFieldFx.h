#pragma once

#include "game/Engine.h"
#include "game/run/GardenZones.h"

namespace Marrowvane {

// What the garden's fruit does to the field, as the player sees it. Not built yet: abstract, so it does it quietly.
class GardenFieldFx : public Component {
public:
    static inline Ref<GardenFieldFx> Instance;
    virtual void LaunchZoneFruit(GardenZoneKind kind, Vec2 from) = 0;
    virtual void LaunchFizz(Vec2 from) = 0;
    virtual void LaunchHoney(Vec2 from, Vec2 jarAt) = 0;
    virtual void ZoneOpened(GardenZoneKind kind, Vec2 centre) = 0;
    virtual void ZoneHit(GardenZoneKind kind, Vec2 at) = 0;
    virtual void FizzColumn(float fromX, float toX, float seconds) = 0;
    virtual void SurgeLanding(Vec2 at) = 0;
};

} // namespace Marrowvane
