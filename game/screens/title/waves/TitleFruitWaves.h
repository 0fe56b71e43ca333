#pragma once
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "Engine.h"
#include "title/waves/TitleFlyingCutlery.h"
#include "title/waves/TitleFragments.h"
#include "title/waves/TitleSeaView.h"
#include "title/waves/TitleSurfer.h"
#include "title/waves/TitleThrownFruit.h"
#include "title/waves/TitleWaveSettings.h"

#include <array>
#include <optional>
#include <vector>

namespace Marrowvane {

// The sea of fruit in the lower half of the title: three bands that drift at their own speeds, a hamster that surfs on the
// middle one, cutlery that leaps out of it. The fruit of a band are painted once; from then on a shader shifts them.
class TitleFruitWaves final : public Component {
public:
    static constexpr int BackOrder = -200, FlightOrder = -199, MiddleOrder = -198, FragmentOrder = -197, SurferOrder = -196, FrontOrder = -195,
                         ThrownOrder = 24, AirborneOrder = 25;
    static constexpr int RandomSeed = 20261002;

    bool IsReady() const { return ready; }
    void Tick(float deltaTime, int motion);  // motion: 0 full, 1 less, 2 off
    void ApplySettings(const TitleWaveSettings& value);
    const TitleWaveSettings& Settings() const { return settings; }
    int DisplayWidthPixels() const { return frameWidth; }
    int TileBakeCount() const { return tileBakeCount; }

    // For what lives in the sea.
    double Clock() const { return clock; }
    double Travel() const { return travel; }
    bool MiddleVisible() const { return settings.layers[1].show; }
    bool Shows(bool wanted) const { return wanted && ActiveAndEnabled() && MiddleVisible(); }
    double MiddleY(double x) const { return TitleFruitWaveMath::SampleWaveY(x, settings.layers[1].wave, travel, settings.Shape()); }
    double MiddleSlope(double x) const { return TitleFruitWaveMath::SampleWaveSlope(x, settings.layers[1].wave, travel, settings.Shape()); }
    const TitleFruitWaveMath::Surface& MiddleSurface() const { return middleSurface; }
    Camera* View() const { return camera; }
    const TitleSeaView& Seen() const { return seen; }
    double HalfViewHeight() const;  // in pixels of the title
    const std::vector<TitlePixels>& Icons() const { return icons; }
    Material* ClipMaterial() const { return clipMaterial; }  // cuts off what is under the middle surface
    SpriteRenderer* MakeDisplay(std::string name, int order, Material* material);
    static void SetPose(SpriteRenderer* display, Sprite* sprite, const TitleFruitWaveMath::Pose& pose);

    TitleFragments fragments{*this};
    TitleFlyingCutlery cutlery{*this};
    TitleSurfer surfer{*this};
    TitleThrownFruit thrownFruit{*this};

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Update() override;

private:
    void Initialize();
    void ReadArt();
    void MakeBands();
    void BuildTiles();
    void FitFrame();
    void RenderFrame();
    void RenderBands();

    struct Band {
        Owned<Texture> texture;
        Owned<Material> material;
        Ref<MeshRenderer> display;
        Owned<Mesh> mesh;
        TitleSeaView::Band fruit;
    };
    // What the painted fruit depend on.
    struct Painted {
        std::array<TitleFruitWaveMath::Layer, 3> layers;
        std::array<TitleWaveTile::Look, 3> looks;
        TitleFruitWaveMath::Settings shape;
        bool operator==(const Painted&) const = default;
    };
    Painted Wanted() const;

    TitleWaveSettings settings;
    Ref<Camera> camera;
    std::array<Band, 3> bands;
    TitleSeaView seen;
    Owned<Material> clipMaterial;
    std::vector<TitlePixels> icons;
    std::optional<Painted> painted;
    TitleFruitWaveMath::Surface middleSurface = [this](double x) { return MiddleY(x); };
    double clock = 0, travel = 0;
    int frameWidth = 0, tileBakeCount = 0;
    bool ready = false;
};

} // namespace Marrowvane
