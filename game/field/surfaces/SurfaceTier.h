#pragma once

#include "Engine.h"
#include "surfaces/SurfaceStyle.h"

#include <optional>
#include <string_view>

namespace Engine { class Material; }

namespace Marrowvane {

enum class SurfaceTierId { A, B, C };

// How vivid the fruit and the effects around it look: A the most, C soft and calm.
struct SurfaceTier {
    Vec4 shader;       // four weights for the surface shader
    float chroma, contrast, lift;  // of the fruit's colours
    float debris;      // on the amount of bits that fly
    float gleam;       // on rate and strength of sparkles
    float whiteFlash;  // strength of white highlights
    float killFx;      // on the size of a kill's burst
    bool vividPalette;

    static const SurfaceTier A, B, C;

    // The player's choice, or what a developer puts in its place.
    static SurfaceTierId CurrentId();
    static const SurfaceTier& Current();
    static std::optional<SurfaceTierId> Override() { return overrideId; }
    static void SetOverride(std::optional<SurfaceTierId> id);
    static bool Dark();
    static void SetDark(bool dark);
    static void ClearDarkOverride();
    static Vec4 Knob() { return knob; }  // its third number is the amount of motion
    static void SetKnob(Vec4 value);

    static float EffectiveFx();      // none while flashes are reduced
    static float MotionSetting();
    static float EffectiveMotion();

    static inline Event<> OnChanged;  // after any of the above, or a setting behind it
    static void ApplyGlobals();       // tells the shaders
    static void Changed();
    static void ResetStatics();

private:
    static inline std::optional<SurfaceTierId> overrideId;
    static inline std::optional<bool> darkOverride;
    static inline Vec4 knob{1, 1, 1, 1};
};

// On phones a keyword on the material names the style's program. Elsewhere the style's number alone chooses it.
struct SurfaceStyleVariant {
    static constexpr int Count = SurfaceStyleCount;
    static bool Enabled();
    static void Apply(Material* target, int style, bool soft);
    static std::string_view KeywordOf(int style);  // empty when there is none
    static void ResetCache() { enabledCache = -1; }

private:
    static inline int enabledCache = -1;
};

} // namespace Marrowvane
