#pragma once

#include "Engine.h"
#include "kit/UiMotion.h"
#include "landing/SpecialRules.h"

#include <array>

namespace Engine {
class Material;
class Mesh;
class Sprite;
class SpriteRenderer;
class Texture;
}

namespace Marrowvane {

enum class GardenZoneKind { Sugar, Frost };

// The patches that special fruit of the garden leave on the field. Landings on sugar pay more, on frost they hurt more.
class GardenZones : public ZoneRules {
public:
    static constexpr int Count = 3;

    GardenZones();
    ~GardenZones();
    void Build(Node& parent);
    void Open(GardenZoneKind kind, Vec2 centre);
    Vec2 PickCentre() const;  // far from the hand and from the other zones
    void Sample(Vec2 at, double& goldFactor, double& damageFactor);
    bool Covers(Vec2 at, float pad) const;
    bool TryFresh(float maxAge, Vec2& centre) const;  // the youngest one
    void Step();
    void Clear();

private:
    // A pixel for each texel: what a patch looks like is worked out once for all of the screen's pixels in it.
    struct View {
        Ref<SpriteRenderer> renderer;
        Owned<Texture> picture;
        Owned<Sprite> sprite;
        Rect place;
        std::uint64_t painted = 0;  // what it shows
    };
    struct Zone {
        View* view = nullptr;
        bool alive = false;
        GardenZoneKind kind = GardenZoneKind::Sugar;
        double born = 0, pops = 0;  // popped: it can be seen
        float lifetime = 0;
        Vec2 centre, half;
        float grown = 0;
        UiSpring open{SpringPreset::Snap};
        int seed = 1;
        float hitMarks = 0;         // that it may still show
    };
    static bool Lives(const Zone& zone) { return zone.alive && Time::Now() - zone.born < double(zone.lifetime); }
    static bool Contains(const Zone& zone, Vec2 at, float pad = 0);
    void Place(GardenZoneKind kind, Vec2 centre, float popDelay);
    static void Hide(Zone& zone);

    void Show(Zone& zone);
    void PaintAll();
    void Paint(const Zone& zone);

    std::array<Zone, Count> zones;
    std::array<View, Count> views;
    Owned<Material> material;
    Owned<Mesh> quad;
};

} // namespace Marrowvane
