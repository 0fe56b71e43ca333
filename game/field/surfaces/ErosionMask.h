#pragma once

#include "engine/picture/Texture.h"
#include "Engine.h"
#include "surfaces/ErosionAtlases.h"

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Engine {
class Material;
class Mesh;
}

namespace Marrowvane {

class LevelController;
class SurfaceRenderer;

// Where the fruit's skin is torn. Every landing asks for a stamp; once a frame all stamps are drawn into a picture that
// covers the view: red is how deep the skin is torn, green a crack, and blue a fresh tear's glow, which fades. While a
// killed fruit is wiped away, the stamps also go into a second picture, which then becomes the next fruit's.
class ErosionMask final : public Component {
public:
    static inline Ref<ErosionMask> Instance;
    using Span = ErosionAtlases::Span;

    // What the scene sets.
    Ref<SurfaceRenderer> surface;
    Ref<LevelController> fruit;
    Ref<Material> stampMaterial;
    Rect worldRect{-7, -5.3f, 12.6f, 10.6f};  // follows the camera
    int width = 1024, height = 864;
    float impactScale = 1000;  // steepness of the intensity's curve
    float brushRadius = 0.6f, brushAspect = 0.45f;
    Span brushScaleByIntensity{0.85f, 4}, brushRandomScale{0.8f, 1.25f};
    float deepestTear = 1;  // of the hardest landing; the weakest is look.tearFloor
    Span freshByIntensity{0.4f, 1};
    float crackStart = 0.3f, crackRadius = 1.1f;
    Span crackStrengthByIntensity{0.3f, 1};

    // The look, which developers try out.
    struct Look {
        bool softAccumulation = true;  // repeated tears approach full depth instead of adding up
        bool useTearVariants = true, mirrorTearBrush = true;
        float tearFloor = 0.45f;
        float brushRotationJitterDegrees = 12;
        float freshSeconds = 0.22f, freshDensityFloor = 0.4f;
    };
    Look look;
    void ResetLookKnobs() { look = authoredLook; }
    std::optional<SurfaceStyle> styleOverride;  // breaks like this one instead of the level's
    bool shownApart = false;                    // others show the marks while the field can't be seen

    // How hard a landing is that takes this share of the fruit, 0 to 1, and back.
    float Intensity(float damageFraction) const;
    float DamageFractionForIntensity(float intensity) const;
    float CrackIntensity(float damageFraction) const;

    // Each only asks; the drawing comes at the end of the frame.
    void Stamp(Vec2 at, float damageFraction);
    void StampRaw(Vec2 at, float tear, float crack, float scale);
    void StampShatter(Vec2 at, float tear, float scale, float crack, int count);  // with a ring of cracks

    void PrewarmAtlases(SurfaceStyle style);
    void Clear();
    // Around a wipe.
    void BeginUnder();
    void FlushPendingClear();

    Texture* MaskTexture() const { return maskTexture; }
    Rect WorldRect() const { return worldRect; }

    void Created() override;
    void Start() override;
    void LateUpdate() override;
    void Destroyed() override;

private:
    struct PendingStamp {
        Vec2 position;
        float tear, crack, fresh, tearScale, crackScale;
        float angle, crackAngle;
        int tearVariant, crackVariant;
        bool mirror;
    };
    enum class Kind { Tear, Crack };
    static constexpr float CrackScaleMax = 2, EdgeMargin = 1, FullFade = 257.f / 255;

    const ErosionAtlases::Break& CurrentBreak() const;
    void Enqueue(Vec2 at, float tear, float crack, float fresh, float tearScale, float crackScale, std::optional<float> angle = {});
    void Glow(const PendingStamp& stamp);
    float StepFade();
    void Draw() { DrawFirst(settled); }  // this frame's own come at its end: a kill's belong to the next fruit, too
    void DrawFirst(std::size_t count);
    void DrawInto(Texture* target, int tears, int cracks);
    int BuildMesh(Mesh& mesh, Kind kind, std::span<const PendingStamp> stamps) const;
    Texture* Atlas(Kind kind, std::string_view name);
    void BindAtlases();
    void FitRectToCamera(bool force);
    void OnLevelChanged();
    void CatchUp();

    Owned<Texture> maskTexture, underTexture;
    std::map<std::string, Owned<Texture>, std::less<>> tearAtlases, crackAtlases;  // made when first needed
    Owned<Material> tearMaterial, crackMaterial, fadeMaterial;
    Owned<Mesh> tearMesh, crackMesh, fadeMesh;
    Look authoredLook;
    bool underActive = false, clearPending = false;

    // Stamps in frames that nobody looks at wait for one that is drawn.
    std::vector<PendingStamp> pending;
    std::size_t settled = 0;  // those of earlier frames
    float undrawnFade = 0;

    float fadeLeft = 0, fadeAcc = 0;  // what the fresh glow still owes, and what of it is due
    Rect glowing;                     // where it may be, in the world
    float fittedAspect = -1, fittedOrtho = -1;
};

} // namespace Marrowvane
