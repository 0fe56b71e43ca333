#pragma once

#include "Engine.h"

namespace Engine {
class Material;
class Sprite;
class SpriteRenderer;
}

namespace Marrowvane {

// How the shadows under the cutlery look. On an empty field the shadow of a flying piece stays readable; in a crowd it
// shrinks and fades, or the fruit would drown in shadows.
struct CutleryShadow {
    enum class Mode { Legacy, ByCount, Always };

    static inline Mode CurrentMode = Mode::ByCount;
    static inline Fresh<bool> SizeFromSpriteHeight{true};  // else from the width
    // At the top of a hop, alone and in a crowd, and how many pieces that means.
    static inline float SoloScale = 0.72f, SoloAlphaFraction = 0.9f, CrowdScale = 0.35f, CrowdAlphaFraction = 0.2f;
    static inline float SoloCount = 6, CrowdCount = 40;

    static float Legibility();  // 1 alone, 0 in a crowd
    static float MinScale() { return Lerp(CrowdScale, SoloScale, Legibility()); }
    static float MinAlphaFraction() { return Lerp(CrowdAlphaFraction, SoloAlphaFraction, Legibility()); }

    // The look: a quad, twice as large as the shadow that the material draws on it. None when the material is missing.
    static Material* GroundMaterial();
    static Sprite* GroundQuad();
    static Material* LookMaterial() { return GroundMaterial(); }
    static Sprite* LookQuad() { return GroundMaterial() ? GroundQuad() : nullptr; }
    static void ApplyLook(SpriteRenderer* renderer);
    // The scale at which a shadow of this sprite measures width × height.
    static Vec2 QuadScale(const Sprite* sprite, float width, float height);
    // The middle of the ground's texel at a place: a shadow that stands there is alike on both sides.
    static Vec2 OnTexel(Vec2 world);

    static void Init();
};

} // namespace Marrowvane
