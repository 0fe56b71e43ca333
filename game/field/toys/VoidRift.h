#pragma once

#include "toys/VoidToyView.h"

#include <array>
#include <optional>

namespace Engine {
class Clip;
}

namespace Marrowvane {

// A rift into the void, which opens on the field now and then. Touched, it spreads over a third of the field for some seconds,
// and whatever lands in there pays and hurts five times as much.
class VoidRift final : public Component {
public:
    static inline Ref<VoidRift> Instance;

    static bool IsOut() { return Instance && Instance->out; }
    static double ZoneMultiplier(Vec2 at);  // of a landing there
    static std::optional<Vec2> FreshZone(float maxAge);  // its middle, while it is younger than this
    void ClearNow();

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    struct Shape {  // in texels from the middle
        int width, height;
        bool operator==(const Shape&) const = default;
    };
    struct Look {
        Shape shape{};
        int rim = 0;
        std::array<TexelPoint, 3> specks;
        bool operator==(const Look&) const = default;
    };
    struct Zone { float grown, faded; };

    void ScheduleNext(double from);
    void Reset();
    bool MayOpen() const;
    void Open();
    bool Pressed() const;
    bool Hovered() const;
    bool Covers(Vec2 point, float reach) const;
    void Touch();
    void PushZone() const;
    static Zone ZoneAt(float age);
    float ZoneAge() const;  // below 0 while it isn't open yet
    Shape ShapeNow() const;
    void Draw();
    void Hide();

    // Game time; unset is never.
    std::optional<double> nextAt, touchedAt;
    double openedAt = 0;
    bool out = false, zoneOn = false;
    Vec2 at, zoneHalf;
    VoidToyView view;
    Look drawn;
    Ref<Clip> openCue, touchCue;
};

} // namespace Marrowvane
