#pragma once

#include "Engine.h"
#include "surfaces/CrowdShade.h"
#include "surfaces/SurfaceLooks.h"
#include "surfaces/SurfaceRipples.h"
#include "surfaces/TexelPass.h"
#include "surfaces/WipeLaws.h"

#include <vector>

namespace Engine {
class Camera;
class Mesh;
class MeshRenderer;
}

namespace Marrowvane {

class LevelController;
struct LevelDef;
struct SurfaceDef;

// Draws the fruit of the level: one rectangle that fills the field, whose shader makes the picture. When the fruit is
// killed, a front spreads from the blow and tears it away, and the next fruit shows on a second rectangle below. Kills that
// come faster than that are banked and caught up with.
class SurfaceRenderer final : public Component, public WipeLaws {
public:
    static inline Ref<SurfaceRenderer> Instance;

    // What the scene sets.
    Ref<LevelController> fruit;
    Ref<Material> surfaceMaterial;
    Vec2 quadSize{22, 12};
    float tilesPerUnit = 0.75f;
    int sortingOrder = -1000;

    // --- The look ---

    Material* GetMaterial() const { return material; }  // of the top layer
    Material* SourceMaterial() const { return surfaceMaterial; }
    const CrowdShade& Crowd() const { return crowdShade; }
    SurfaceStyle CurrentStyle() const { return topLook.valid ? topLook.style : SurfaceStyle::Raw; }
    const LevelDef* TopLevel() const { return topDef; }
    Color CurrentRindColor() const { return currentRindColor; }
    Color CurrentFleshColor() const { return currentFleshColor; }
    void LevelColors(const LevelDef* level, Color& rind, Color& flesh) const;  // as they will be once it is shown
    void SetTilesPerUnit(float value);

    // For others that show a fruit: makes a copy of the source material show it over that place in the world.
    void ConfigurePreview(Material* target, const FruitDef* fruit, const SurfaceDef* surface, Rect quadWorld) const;
    static TextureFormat PictureFormat() { return TexelPass::Format(); }  // previews in it take no program of their own
    static bool CanPreview(const SurfaceDef* surface);  // without making the others wait for a program
    const SurfaceRamps::Ramp16* PreviewRamp(const FruitDef* fruit, const SurfaceDef* surface) const;

    // What bits of the fruit look like.
    struct DebrisPalette {
        bool valid = false;
        SurfaceStyle style = SurfaceStyle::Raw;
        Color rindRaw{0, 0, 0, 0}, fleshRaw{0, 0, 0, 0}, fleshAvgLinear{0, 0, 0, 0};
        SurfaceRamps::Ramp16 ramp{};
    };
    DebrisPalette CurrentDebrisPalette() const;
    void SetDebrisOverride(const FruitDef* fruit, const SurfaceDef* surface) { debrisFruit = fruit; debrisSurface = surface; }

    // Developers' tools: other textures under every level.
    Ref<Texture> rindOverride, fleshOverride;
    void ReapplyLook() { ApplyLook(material, topLook); }
    void SetWorkbenchLook(Texture* rind, Texture* flesh);

    // From the erosion mask.
    void SetErosionMask(Texture* mask);
    void SetUnderErosionMask(Texture* mask);
    void SetUnderMaskRect(Rect rect);

    void WarmTierVariants(bool calm);  // on phones: that tier is about to be shown
    bool TexelPassActive() const { return texelPassActive; }

    // --- Wipes (SurfaceWipe.cpp) ---

    bool IsWiping() const { return wiping; }
    float WipeElapsed() const { return wiping ? wipeElapsed : -1; }
    float WipeRindRadius() const { return wiping ? WipeFrontRadius(wipeMode, wipeStyle, wipeElapsed, wipeMaxRadius) : -1; }
    Vec2 WipeOrigin() const { return wipeOrigin; }
    float WipeMaxRadius() const { return wipeMaxRadius; }
    float WipeSpeed() const { return wiping ? wipeSpeed : 1; }

    bool BeginKillWipe(Vec2 origin, float delay);  // false: banked into the one that runs
    void BeginDimensionWipe(Vec2 origin, int mode) { StartWipe(origin, 0, mode < 2 ? DimensionEntry : DimensionExit); }
    void BeginResetWipe(Vec2 origin);              // survives the run's reset
    void CancelWipe();
    void ClearAll();                               // the run was reset

    // Banked kills.
    Event<Vec2, float, const LevelDef*> OnChainBreak;  // the next of them breaks: origin, speed, the fruit that is torn away
    int ChainPending() const { return int(chain.size()); }
    bool Chainable() const;
    bool WillBankKill() const { return wiping && wipeMode == KillWipe && !survivesReset && Chainable(); }
    const LevelDef* ChainDisplayLevel() const;  // which one the wipe uncovers

    // A dent that a kill presses into the fruit.
    void SetPinch(Vec2 centre, float amount, float radius);
    SurfaceRipples Ripples;
    void PushRipple(Vec2 at, float strength) { Ripples.Push(at, strength); }

    void Created() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Destroyed() override;

private:
    struct LookInputs {
        bool valid = false;
        Ref<Texture> rind, flesh;
        SurfaceStyle style = SurfaceStyle::Raw;
        SurfaceLooks::FruitStats stats;
    };

    void MakeLayers();
    void OnLevelChanged();
    void OnTierChanged();
    void OnSettingsChanged() { SurfaceTier::Changed(); }
    void OnBeginCamera(Camera* camera);
    void ApplyLook(Material* target, LookInputs& look);
    void ApplyLookFor(Material* target, LookInputs& look, const LevelDef* level);
    void ApplyTextureLook(Material* target, LookInputs& look, Texture* rind, Texture* flesh, Color rindTint, Color fleshTint,
                          SurfaceStyle style, const SurfaceLooks::FruitStats& stats);
    void RefreshTier(Material* target, const LookInputs& look);
    void SetPixelCell(Material* target, const Texture* rind);
    void SetTileWorld(Material* target);
    Routine PrewarmFruits();
    Routine PreparePrograms();
    std::vector<int> StylesAhead() const;

    void StartWipe(Vec2 origin, float delay, Mode mode);
    void EndWipe(bool chainOn);
    void TellWipe(float time);
    void SetUnderHole();
    void NoteChange();
    void Darken();
    float Drift() const;
    void BankLevel(int index);
    void BeginChainBreak(bool continuing);
    void ContinueChain();

    Owned<Material> material, underMaterial;
    Ref<MeshRenderer> topRenderer, underRenderer;
    Owned<Mesh> quad;
    LookInputs topLook, underLook;
    const LevelDef* topDef = nullptr;
    Color currentRindColor, currentFleshColor;
    const FruitDef* debrisFruit = nullptr;
    const SurfaceDef* debrisSurface = nullptr;
    Vec4 publishedView{};

    CrowdShade crowdShade;
    TexelPass texelPass;
    bool texelPassActive = false;

    // The wipe that runs.
    bool wiping = false;
    Mode wipeMode = KillWipe;
    Vec2 wipeOrigin;
    float wipeMaxRadius = 0;
    SurfaceStyle wipeStyle = SurfaceStyle::Raw;  // of the fruit that is torn away
    float wipeElapsed = 0, wipeSpeed = 1;        // negative before it starts
    int wipeTarget = -1;                         // level that a chained one uncovers
    bool lookPending = false;                    // the level's look waits below for the end
    bool survivesReset = false;

    // While flashes are reduced: when the fruit last began to change, and when it last did so in a hurry.
    double lastChange = Time::LongAgo, lastHurry = Time::LongAgo;

    // Levels that were killed meanwhile, the oldest first.
    std::vector<int> chain;
    Vec2 chainOrigin;
    bool killArmed = false;  // the level change that follows may be banked
    double lastChainBreakEnd = Time::LongAgo;
};

} // namespace Marrowvane
