#include "title/startup/SurfaceTierPicker.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Camera.h"
#include "Scenes.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/DevArgs.h"
#include "platform/GameSettings.h"
#include "run/LevelController.h"
#include "surfaces/SurfaceRenderer.h"
#include "surfaces/SurfaceTier.h"
#include "text/Loc.h"
#include "title/startup/PhotosensitivityNotice.h"
#include "title/startup/StartScreens.h"
#include "title/transition/TiledSceneTransition.h"

namespace Marrowvane {
namespace {

constexpr std::string_view Switch = "-tierpicker";
constexpr float PreviewShare = 0.64f;      // of the screen's height
constexpr int LoadingLead = 2;             // frames that the player reads that it loads, before it does
constexpr Color Backdrop{0.09f, 0.08f, 0.1f}, LoadingInk{0.96f, 0.93f, 0.88f, 0.55f};

} // namespace

// --- When it comes ---

void SurfaceTierPicker::Init() {
    Scenes::OnLoaded.Remove(TryCreate);
    Scenes::OnLoaded.Add(TryCreate);
    TryCreate(Scenes::Active());
}

void SurfaceTierPicker::TryCreate(Scene* scene) {
    const bool wanted = DevArgs::Has(Switch) || (!GameSettings::TierPickerSeen() && StartScreens::Wanted());
    if (IsGameplayScene(scene) && wanted && !instance) Node::CreateRect("SurfaceTierPicker")->Add<SurfaceTierPicker>();
}

void SurfaceTierPicker::Update() {
    if (builtFrame < 0) {
        if (PhotosensitivityNotice::Showing() || !SurfaceRenderer::Instance || !LevelController::Instance || !Camera::Main()) return;
        if (shellFrame < 0) BuildShell();
        else if (Time::Frame() >= shellFrame + LoadingLead) Build();
        return;
    }
    if (Screen::Width() != shownWidth || Screen::Height() != shownHeight) {
        Layout();
        stage.SpawnPieces();
    }
    stage.Step();
    if (loading && stage.Painted()) Destroy(loading);
    if (!TiledSceneTransition::IsRunning() && Reading::Stood(builtAt)) ReadKeys();
}

void SurfaceTierPicker::ReadKeys() {
    const int tier = GameSettings::SurfaceTierIndex();
    if (Input::Down(Key::Left)) SetTier(tier - 1);
    if (Input::Down(Key::Right)) SetTier(tier + 1);
    if (StartScreens::Confirmed()) Confirm();
}

// --- Building ---

void SurfaceTierPicker::BuildShell() {
    shellFrame = Time::Frame();
    open = true;
    auto* canvas = GetNode().Add<Canvas>();
    canvas->order = CanvasOrder;
    auto* scaler = GetNode().Add<CanvasScaler>();
    scaler->SetWithScreen({1920, 1080}, 1);
    UiScale::Bind(scaler);
    Image* backdrop = UiKit::MakeImage(&GetNode(), "Backdrop", PixelSprites::Solid(), Backdrop);
    backdrop->takesPointers = true;  // nothing behind it can be touched
    backdrop->GetNode().Stretch();
    loading = &UiKit::MakeText(&GetNode(), Loc::T("picker.loading"), TextRole::Body, TextAnchor::MiddleCenter, LoadingInk)->GetNode();
    loading->name = "Loading";
    loading->Stretch();
}

void SurfaceTierPicker::Build() {
    builtFrame = Time::Frame();
    builtAt = Time::Real();
    stage.Build(GetNode());
    panel = Node::CreateRect("Panel", &GetNode());
    Layout();
    loading->MoveToFront();
    stage.SpawnPieces();
    SurfaceTier::OnChanged.Add(this, &SurfaceTierPicker::OnTierChanged);
}

int SurfaceTierPicker::MobilePreviewHeight(int screenHeight, float scale, float bottomInset) {
    return std::max(0, std::min(RoundToInt(PreviewShare * float(screenHeight)), screenHeight - CeilToInt((bottomInset + PanelContent) * scale)));
}

void SurfaceTierPicker::Layout() {
    shownWidth = Screen::Width();
    shownHeight = Screen::Height();
    const int width = std::max(1, shownWidth), height = std::max(1, shownHeight);
    const float scale = UiScale::ScreenPerCanvas();
    const int preview = UiScale::Active() ? MobilePreviewHeight(height, scale, UiScale::BottomCanvas()) : RoundToInt(PreviewShare * float(height));
    stage.Layout(width, height, preview, scale);
    panel->SetAnchors({0, 0}, {1, 0});
    panel->SetPivot({0.5f, 0});
    panel->SetAnchoredPosition({});
    const float panelHeight = float(height - preview) / scale;
    panel->SetSizeDelta({0, panelHeight});
    if (loading) {  // above the panel, where the fruit will be
        loading->SetSizeDelta({0, -panelHeight});
        loading->SetAnchoredPosition({0, panelHeight / 2});
    }
    RebuildPanel(float(width) / scale);
}

// --- The choice ---

void SurfaceTierPicker::SetTier(int tier) {
    tier = Clamp(tier, 0, int(GameSettings::SurfaceTierLabels().size()) - 1);
    if (tier == GameSettings::SurfaceTierIndex()) return;
    GameSettings::SetSurfaceTierIndex(tier);
    RefreshPanel();
}

void SurfaceTierPicker::OnTierChanged() { stage.Refresh(); }

void SurfaceTierPicker::Confirm() {
    if (!Reading::Stood(builtAt)) return;
    GameSettings::SetTierPickerSeen(true);
    Destroy(&GetNode());
}

void SurfaceTierPicker::Destroyed() {
    open = false;
    if (builtFrame >= 0) stage.Release();
}

} // namespace Marrowvane
