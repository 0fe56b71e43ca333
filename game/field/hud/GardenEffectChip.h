#pragma once

#include "Engine.h"
#include "hud/EffectChip.h"
#include "landing/GardenZones.h"

#include <array>
#include <vector>

namespace Marrowvane {

// Chips that name what an effect on the field is worth as it begins: above a patch of the garden, and under the level's bar for
// a fizzy fruit or a touched rift. It is made when it is first needed.
class GardenEffectChip final : public Component {
public:
    static void ShowZone(GardenZoneKind kind, Vec2 top);  // a point above the patch
    static void ShowFizz(double factor);
    static void ShowRift(double factor);
    static void ClearAll();

    void Destroyed() override;
    void Update() override;

private:
    struct ZoneChip {
        EffectChip chip;
        Vec2 at;    // in the world
        Vec2 away;  // the place that it found, from the one right above its patch
    };
    static GardenEffectChip* Make();
    void Build(Node* bar);
    void PlaceOverZone(ZoneChip& zone, bool isNew) const;
    float Ceiling(float left, float right) const;
    std::vector<Rect> Taken(const ZoneChip& before) const;
    bool IsFree(const Rect& place, const std::vector<Rect>& taken) const;
    Vec2 FreePlace(const Rect& wished, const std::vector<Rect>& taken) const;
    const ZoneChip& Oldest() const { return zones[nextZone]; }
    const ZoneChip& After(const ZoneChip& zone) const { return zones[(std::size_t(&zone - zones.data()) + 1) % zones.size()]; }
    void PlaceUnderBar(const EffectChip& chip) const;
    static void ShowUnderBar(EffectChip GardenEffectChip::*which, double factor, const EffectChip::Look& look);

    static inline Ref<GardenEffectChip> Instance;
    std::array<ZoneChip, 3> zones;  // they take turns
    std::size_t nextZone = 0;
    EffectChip fizz, rift;
    Ref<Node> barAnchor;
};

} // namespace Marrowvane
