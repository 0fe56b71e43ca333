/*
 * Runs the title's sea: three drifting bands of fruit and the surfer, thrown fruit, cutlery and
 * chips that move among them. Initialize prepares materials, art and tiles once, and until it
 * succeeds the later calls do nothing. Each Tick rebakes the tiles if their settings changed, fits
 * the frame to the camera, advances the shared clock and travel, steps the parts and draws. The
 * parts read that clock, travel and surface back from here, so time has to move before they step.
 */
#include "title/waves/TitleFruitWaves.h"

#include "engine/core/Assets.h"
#include "input/PointerSource.h"
#include "platform/GameSettings.h"
#include "title/art/TitleLayout.h"
#include "title/menu/TitleGates.h"
#include "title/waves/HeapedFruit.h"

namespace Marrowvane {
namespace {

constexpr const char* ShaderName = "TitleWaveSprites";
// In the order of settings.layers: index 0 is the back, 1 the middle wave that things leap from, 2
// the front.
constexpr int BandOrders[] = {TitleFruitWaves::BackOrder, TitleFruitWaves::MiddleOrder, TitleFruitWaves::FrontOrder};
// Indexed by the motion setting: 0 runs at full speed, 1 at half, and 2 stands still.
constexpr float MotionFactors[] = {1, 0.5f, 0};

} // namespace

// --- Set-up ---

void TitleFruitWaves::Created() { Initialize(); }

void TitleFruitWaves::Initialize() {
    if (ready) return;
    if (Shader* shader = Shader::Find(ShaderName); !shader || !shader->Supported())
        return Log::Error("[Title] Native wave sprite shader is missing or unsupported.");
    camera = Camera::Main();
    // Has to exist before ReadArt, since the displays of the chips and the cutlery ask for the
    // clip material as they are built.
    clipMaterial = Material::Create(ShaderName);
    clipMaterial->SetFloat("_ClipWave", 1);
    try {
        ReadArt();
    } catch (const std::exception& error) {
        // Leaves `ready` false, so Tick returns at once and a title without its art stays without
        // a sea.
        return Log::Error("{}", error.what());
    }
    // The order matters: the tiles are baked from the icons of ReadArt into the materials made
    // here, and the first drawing needs the width from FitFrame.
    MakeBands();
    BuildTiles();
    FitFrame();
    ready = true;
    RenderFrame();
}

void TitleFruitWaves::ReadArt() {
    std::vector<TitleFragments::Skins> skins;
    for (const char* fruit : HeapedFruit) {
        const std::string path = std::string("Art/Fruit/") + fruit;
        auto* icon = Assets::Load<Texture>(path);
        icons.push_back(TitlePixels::Read(icon, true));
        icons.back().MakeSprite(icon, "Title Thrown Fruit");
        skins.push_back({Assets::Load<Texture>(path + "_rind"), Assets::Load<Texture>(path + "_flesh")});
    }
    fragments.Build(skins);
    cutlery.Build();
    surfer.Build();
    thrownFruit.Build();
}

void TitleFruitWaves::MakeBands() {
    for (std::size_t i = 0; i < bands.size(); ++i) {
        Band& band = bands[i];
        band.material = Material::Create(ShaderName);
        band.material->SetFloat("_Tiled", 1);
        band.material->SetFloat("_SrcBlend", 1);
        band.material->SetFloat("_DstBlend", 0);
        Node* node = Node::Create("Title Wave Layer " + std::to_string(i), &GetNode());
        node->layer = GetNode().layer;
        band.display = node->Add<MeshRenderer>();
        band.mesh = Mesh::Create();
        band.display->mesh = band.mesh.Get();
        band.display->SetMaterial(band.material);
        band.display->SetOrder(BandOrders[i]);
    }
}

// The display is a child of this node, so SetPose can place it locally. It starts disabled, and
// its owner shows it when there is something to draw.
SpriteRenderer* TitleFruitWaves::MakeDisplay(std::string name, int order, Material* material) {
    Node* node = Node::Create(std::move(name), &GetNode());
    node->layer = GetNode().layer;
    auto* display = node->Add<SpriteRenderer>();
    display->SetOrder(order);
    display->SetMaterial(material);
    display->SetEnabled(false);
    return display;
}

// --- The bands ---

TitleFruitWaves::Painted TitleFruitWaves::Wanted() const {
    // Just what the tiles are baked from. Tick compares it with `painted`, so a change of speed
    // alone doesn't cause a rebake.
    const auto& l = settings.layers;
    return {{l[0].wave, l[1].wave, l[2].wave}, {l[0].look, l[1].look, l[2].look}, settings.Shape()};
}

void TitleFruitWaves::BuildTiles() {
    constexpr int seedStep = 7001;
    for (std::size_t i = 0; i < bands.size(); ++i) {
        const TitleWaveLayerSettings& layer = settings.layers[i];
        // Each band has a seed of its own, 7001 apart, so the bands differ but the same settings
        // bake the same tile again.
        const TitlePixels tile = TitleWaveTile::Bake(layer.wave, layer.look, settings.Shape(), icons, std::uint32_t(RandomSeed + seedStep * int(i)));
        Band& band = bands[i];
        // A tile of the same width is painted into the texture that is there; a new one is made
        // only when the width changes.
        if (!band.texture || band.texture->Width() != tile.W) {
            band.texture = Texture::Create(tile.W, tile.H);
            band.texture->name = "Title Wave Tile " + std::to_string(i);
            band.texture->wrap = TextureWrap::RepeatX;
        }
        tile.ShowOn(*band.texture);
        band.material->SetTexture("_MainTex", band.texture);
        band.fruit = TitleSeaView::Band::Of(tile);
    }
    painted = Wanted();
    ++tileBakeCount;
}

void TitleFruitWaves::ApplySettings(const TitleWaveSettings& value) {
    settings = value;
    // No time passes and the motion is still, but the tiles, the visibility and the picture follow
    // the new settings at once.
    if (ready) Tick(0, 2);
}

// --- A frame ---

void TitleFruitWaves::Update() {
    Tick(Time::RealDelta(), GameSettings::Motion());
    // After the tick, so the click is tested against the surfer as just drawn.
    if (const auto press = PointerSource::Pressed()) surfer.TryClick(press->at);
}

void TitleFruitWaves::Tick(float deltaTime, int motion) {
    constexpr float longestStep = 0.05f;
    if (!ready) return;
    if (!(painted == Wanted())) BuildTiles();
    FitFrame();
    // Done here as well as in the parts' own Step, which isn't called while the motion stands
    // still.
    if (!MiddleVisible() || !settings.flyingCutlery) cutlery.Drop();
    if (!MiddleVisible() || !settings.fruitFragments) fragments.Clear();

    // A hitch of 0.3 seconds moves the sea by 0.05 at most, and by 0.025 at half motion, so
    // nothing leaps ahead.
    const double dt = double(Clamp(deltaTime, 0.f, longestStep)), step = dt * double(MotionFactors[Clamp(motion, 0, 2)]);
    if (step > 0) {
        clock += step;
        travel += step * double(settings.speed);
        cutlery.Step();
        fragments.Step();
    }
    surfer.SetMotion(motion);
    if (!MiddleVisible() || !settings.showHamster) surfer.Reset();
    else if (!TitleGates::Covered()) surfer.Step(float(dt));
    RenderFrame();
}

double TitleFruitWaves::HalfViewHeight() const { return camera ? double(camera->halfHeight * TitleLayout::PixelsPerUnit) : TitleLayout::ReferenceHeight / 2; }

// As wide as the view, and where the camera is.
void TitleFruitWaves::FitFrame() {
    constexpr int widest = 2048;
    const double wide = camera ? std::ceil(double(camera->Aspect()) * TitleLayout::ReferenceHeight) : 0;
    // Without a camera the width falls to the reference width. Adding 1 and clearing the last bit
    // rounds up to an even number, 427 to 428, so that half of it is whole.
    frameWidth = (Clamp(ToInt(wide), TitleLayout::ReferenceWidth, widest) + 1) & ~1;
    if (camera) GetNode().SetPosition({camera->GetNode().Position().XY(), 0});
}

// From the front to the back, as each hides some of the next.
void TitleFruitWaves::RenderBands() {
    const Vec3 at = GetNode().Position();
    const Vec2 size{float(frameWidth), TitleLayout::ReferenceHeight};
    // The frame is centred on the reference width, so one that is 60 pixels wider begins at -30.
    seen.Begin((TitleLayout::ReferenceWidth - size.x) / 2, (TitleLayout::ReferenceWidth + size.x) / 2);
    // Tests before it counts down, so the unsigned index visits 2, 1, 0 and stops. A hidden band
    // is skipped before it reaches `seen`, and so hides nothing behind it.
    for (std::size_t i = bands.size(); i-- > 0;) {
        const TitleWaveLayerSettings& layer = settings.layers[i];
        Band& band = bands[i];
        const bool shown = ActiveAndEnabled() && layer.show;
        band.display->SetEnabled(shown);
        if (!shown) continue;
        const auto drift = float(TitleFruitWaveMath::WaveOffset(layer.wave, travel));
        band.material->SetVector("_WaveFrame", {at.x, at.y, TitleLayout::PixelsPerUnit, 0});
        band.material->SetVector("_TileOffsetPeriod", {drift, float(band.texture->Width()), 0, 0});
        band.display->GetNode().SetLocalScale(size / TitleLayout::PixelsPerUnit);
        band.mesh->Clear();
        TitleSeaView::Fill(*band.mesh, seen.Add(band.fruit, drift), size);
        band.mesh->Changed();
    }
}

void TitleFruitWaves::RenderFrame() {
    RenderBands();
    const Vec3 at = GetNode().Position();
    const Vec4 frame{at.x, at.y, TitleLayout::PixelsPerUnit, 0};
    // The middle wave alone cuts the sprites that use this material. These values have to be the
    // ones that HeapY works with, or sprites would sink at a line other than the drawn one.
    const TitleFruitWaveMath::Layer& wave = settings.layers[1].wave;
    clipMaterial->SetVector("_WaveFrame", frame);
    clipMaterial->SetVector("_WaveShape1", {float(wave.crest), float(wave.valley), float(wave.valleyX), float(wave.valleyWidth)});
    clipMaterial->SetVector("_WaveShape2", {float(TitleFruitWaveMath::WavePeriod(wave)), float(wave.waveHeight), float(wave.waveShift), float(wave.pattern)});
    clipMaterial->SetVector("_WaveMotion", {float(TitleFruitWaveMath::WaveOffset(wave, travel)), settings.depth, settings.pileHeight, float(wave.waveWidth)});
    surfer.Render();
    thrownFruit.Render();
    cutlery.Render();
    fragments.Render();
}

void TitleFruitWaves::SetPose(SpriteRenderer* display, Sprite* sprite, const TitleFruitWaveMath::Pose& pose) {
    if (display->GetSprite() != sprite) display->SetSprite(sprite);
    display->GetNode().SetLocalPosition(TitleLayout::ToWorld(pose.x, pose.y));
    // Angles of the title turn with y downwards, so the sign is reversed for the node: a quarter
    // turn becomes -90 degrees.
    display->GetNode().SetLocalAngle(float(-pose.angle) * RadToDeg);
}

void TitleFruitWaves::Enabled() {
    // May come before Initialize has succeeded, when there are no bands to draw.
    if (ready) RenderFrame();
}

void TitleFruitWaves::Disabled() {
    if (!ready) return;
    // Chips, cutlery and surfer are put back before the last drawing, so no half-finished leap
    // goes on when the sea is enabled again.
    fragments.Clear();
    cutlery.Drop();
    surfer.Reset();
    RenderFrame();
}

} // namespace Marrowvane
