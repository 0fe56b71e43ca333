#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

#include <array>
#include <vector>

namespace Engine {
class Camera;
class SpriteRenderer;
}

namespace Marrowvane {

// The look of a ring, in canvas pixels.
struct CursorRingLook {
    float whitePixels = 9, outlinePixels = 3.5f, dashPeriodPixels = 44, dashDuty = 0.62f;
    int minDashes = 4;
    float rotateDegreesPerSecond = 14;
    void Fields(auto& f) {
        f("whitePixels", whitePixels), f("outlinePixels", outlinePixels), f("dashPeriodPixels", dashPeriodPixels);
        f("dashDuty", dashDuty), f("minDashes", minDashes), f("rotateDegreesPerSecond", rotateDegreesPerSecond);
    }
};

// The dashed rings around the pointer or the fingers. They hang on screen points, so they stay where the finger is when the
// camera shakes or dives. The picture of a single dash serves all; it is baked anew when their size on the screen changes.
class CursorRings {
public:
    static constexpr int MaxRings = 10, SortingOrder = 850;

    CursorRingLook look;

    void Open(SpriteRenderer* mainRing, Color color);
    void Close();
    // A frame: fit, place each ring, finish. Radii are world units at the camera's rest size.
    void Fit(float radius);
    void Begin() { placed = 0; }
    bool Full() const { return placed == MaxRings; }
    void Place(Vec2 world, float radius, Color color);
    void Finish();
    void BeforeDrawing(Camera* camera);

    static int TextureSize(float diameterPx);
    // A whole ring that is so many pixels wide, and one of its dashes: the rest are copies around its pivot. Widths are fractions
    // of the ring's radius.
    static Sprite* Bake(int size, float whiteWidth, float outlineWidth, int dashes, float duty);
    static Sprite* BakeDash(int size, float whiteWidth, float outlineWidth, int dashes, float duty);

private:
    struct Ring {
        Vec2 screen;
        float diameter;
    };
    SpriteRenderer* RendererOf(int ring);
    void PlaceAll(const Camera& camera);

    Ref<SpriteRenderer> mainRing;
    std::vector<Ref<SpriteRenderer>> extraRings;
    std::array<Ring, MaxRings> rings;
    int placed = 0;
    Owned<Sprite> sprite;
    Owned<Texture> texture;
    float builtRadius = -1;
    int builtScreenHeight = -1, builtScale = -1, dashes = 1;
};

} // namespace Marrowvane
