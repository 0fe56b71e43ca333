/*
 * Darkens the screen on the way home, with a canvas over the interface and a sprite over the
 * field. Fade sets a goal; Tick moves the levels for field, interface and far sound towards it and
 * hands them to the veils, the shader, UiHush and the drone. Build works once, from whichever of
 * LiftPot, ThinOut or OpenField comes first, and until then Tick does nothing. Much of the state
 * lies outside this object, in shared values, so Lift has to reset it at the end.
 */
#include "story/homeward/HomewardVeil.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "audio/AudioPool.h"
#include "companion/HamsterCompanion.h"
#include "effects/LevelBurstFx.h"
#include "effects/art/FxArt.h"
#include "hud/ContributionField.h"
#include "hud/KitchenStripController.h"
#include "hud/LevelHpBarController.h"
#include "hud/RightPanelController.h"
#include "kit/PixelSprites.h"
#include "kit/UiHush.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "platform/LoopRecovery.h"
#include "platform/Platform.h"
#include "run/PlayfieldBounds.h"
#include "settings/SettingsOverlay.h"

#include <numbers>
#include <vector>

namespace Marrowvane {
namespace {

constexpr Color Ink{0.035f, 0.035f, 0.045f, 0};
constexpr int CanvasOrder = 1, PotOrder = 2;
constexpr float Hush = 0.85f, DroneVolume = 0.32f;
const ShaderId HushField("_HomewardHushField");

// Fades go in twelve steps, as everything does here, unless nothing may move.
float Stepped(float level) { return UiMotion::Off() ? level : Round(level * 12) / 12; }

// Two fifths and their octave, swelling once in the clip, so that it loops without a seam.
Clip* DroneClip() {
    static Ref<Clip> clip;
    if (clip) return clip;
    constexpr int rate = 44100, seconds = 4;
    std::vector<float> samples(rate * seconds);
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const double t = double(i) / rate, turn = 2 * std::numbers::pi * t;
        // In 4 seconds the tones make 220, 330 and 440 whole turns and the swell one, so the end
        // meets the beginning. The shares add up to 0.93, which keeps the sum below full scale.
        samples[i] = float((0.75 + 0.25 * std::sin(turn / seconds)) * (0.55 * std::sin(turn * 55) + 0.3 * std::sin(turn * 82.5) + 0.08 * std::sin(turn * 110)));
    }
    clip = Clip::Create("homeward_drone", samples, rate);
    return clip;
}

} // namespace

// Rises from 0 to 0.83 at a level of 1; at 0.5 it is 0.51.
float HomewardVeil::Darkness(float level) { return 1 - std::pow(1 - 0.55f * Clamp01(level), 2.2f); }

void HomewardVeil::Build() {
    if (canvas) return;
    canvas = Canvas::Make("HomewardDim", CanvasOrder, &owner.GetNode());
    Node* root = &canvas->GetNode();
    // Keeps the pointer from what lies under the canvas until OpenField.
    blocker = UiKit::MakeImage(root, "Blocker", PixelSprites::Solid(), Color::Clear());
    blocker->GetNode().Stretch();
    blocker->takesPointers = true;

    const auto* strip = FindFirst<KitchenStripController>();
    const RightPanelController* shop = RightPanelController::Instance;
    const char* const names[] = {"DimStrip", "DimPanel"};
    // Either may be absent; its cover then stays hidden. ThinOut relies on this order.
    Node* const parts[] = {strip ? &strip->GetNode() : nullptr, shop ? &shop->GetNode() : nullptr};
    for (std::size_t i = 0; i < covers.size(); ++i) {
        Image* veil = UiKit::MakeImage(root, names[i], PixelSprites::Solid(), Ink);
        veil->takesPointers = false;
        veil->GetNode().SetAnchor({0, 0});
        veil->GetNode().SetPivot({0, 0});
        veil->GetNode().SetActive(false);
        covers[i] = {veil, parts[i]};
    }
    if (auto* beside = FindFirst<ContributionField>()) besideShop = beside->GetNode().GetOrAdd<CanvasGroup>();

    // Made last, so that it lies above blocker and covers and gets the touch first.
    pauseTouch = UiKit::MakeImage(root, "PauseTouch", nullptr, Color::Clear());
    pauseTouch->GetNode().SetAnchor({0, 0});
    pauseTouch->GetNode().SetPivot({0, 0});
    pauseTouch->GetNode().Add<Button>()->OnClick.Add(&owner, [] {
        if (SettingsOverlay::Instance) SettingsOverlay::Instance->Open();
    });

    fieldVeil = Node::Create("HomewardFieldDim", &owner.GetNode())->Add<SpriteRenderer>();
    fieldVeil->SetSprite(FxArt::UnitSquare());
    fieldVeil->SetOrder(FieldOrder);
    fieldVeil->SetEnabled(false);
}

// --- Fading ---

void HomewardVeil::Fade(Levels target, float seconds) {
    // Starts from the level reached, so a fade that breaks off another doesn't jump. A held field
    // level, 0 or more, takes the place of the faded one.
    from = now;
    if (heldField >= 0) from.field = heldField;
    to = target;
    fadeAt = Time::Real();
    fadeSeconds = std::max(seconds, 0.01f);
}

void HomewardVeil::Tick(float droneShare) {
    if (!canvas) return;
    const float t = UiMotion::Off() ? 1 : SmoothStep(0, 1, float((Time::Real() - fadeAt) / double(fadeSeconds)));
    now = {heldField >= 0 ? heldField : Lerp(from.field, to.field, t), Lerp(from.interface, to.interface, t), Lerp(from.far, to.far, t)};

    // A popup has to be reachable, so the canvas with its blocker goes while one is open.
    canvas->GetNode().SetActive(!SettingsOverlay::PopupOpen());
    // What is seen goes in steps, 0.3 as 4/12; the sound further down uses the smooth levels.
    const float field = Stepped(now.field), interface = Stepped(now.interface);
    CoverInterface(Darkness(interface));
    CoverField(Darkness(field));
    GlobalShaderValues().SetFloat(HushField, Hush * field);
    UiHush::Set(Hush * interface);
    AudioPool::SetFar(now.far);

    RecoverDrone();
    if (drone && drone->IsPlaying()) drone->volume = now.interface * DroneVolume * droneShare * GameSettings::SfxVolume();
}

void HomewardVeil::CoverInterface(float darkness) {
    for (const Cover& cover : covers) {
        if (!cover.veil) continue;
        Node& veil = cover.veil->GetNode();
        const bool shown = cover.part && cover.part->Active() && darkness > 0.001f;
        veil.SetActive(shown);
        if (!shown) continue;
        Place(veil, cover.part->WorldRect());
        cover.veil->SetColor(Ink.WithAlpha(darkness));
    }
    LevelHpBarController::Veiled = darkness;  // their texts stand free over the field
    if (besideShop) besideShop->SetAlpha(1 - darkness);
    LetPause(darkness > 0.001f);
}

// The pause button lies under all this, and stays in reach.
void HomewardVeil::LetPause(bool covered) {
    const Node* button = SettingsOverlay::Instance ? SettingsOverlay::Instance->PauseButton() : nullptr;
    pauseTouch->takesPointers = covered && button;
    // A negative hitPadding widens the touch area. It counts in canvas units and the rectangle in
    // screen units, hence the factor. The button must carry an Image.
    if (button) Place(pauseTouch->GetNode(), button->WorldRect().Grown(-button->Get<Image>()->hitPadding.x * UiScale::ScreenPerCanvas()));
}

void HomewardVeil::Place(Node& node, Rect onScreen) {
    // Right only with anchor and pivot in the lower left corner, as Build sets them.
    node.SetAnchoredPosition(onScreen.Min());
    node.SetSizeDelta(onScreen.Size());
}

Rect HomewardVeil::InView() {
    const Camera* camera = Camera::Main();
    if (!camera) return PlayfieldBounds::PlayfieldRect;
    const Rect view = camera->WorldView();
    // Takes the shake out again, so the rectangle stays where the view is at rest.
    const Vec2 shaken = LevelBurstFx::Instance ? LevelBurstFx::Instance->ShakeOffset() : Vec2{};
    return {view.x - shaken.x, view.y - shaken.y, view.width, view.height};
}

void HomewardVeil::CoverField(float darkness) {
    fieldVeil->SetEnabled(darkness > 0.001f);
    // Half a unit on each side is spare, so a shake smaller than that bares no edge.
    const Rect view = InView().Grown(0.5f);
    fieldVeil->GetNode().SetPosition(view.Centre());
    fieldVeil->GetNode().SetLocalScale(view.Size());
    fieldVeil->color = Ink.WithAlpha(darkness);
}

Color HomewardVeil::OverField() const { return fieldVeil ? fieldVeil->color : Color::Clear(); }

// --- What stands out, and what can be touched ---

void HomewardVeil::LiftPot() {
    Build();
    HamsterCompanion* companion = HamsterCompanion::Instance;
    if (potLifted || !companion) return;
    // Set only once a companion is there, so a call that came too early can be repeated.
    potLifted = true;
    auto* above = companion->GetNode().GetOrAdd<Canvas>();
    above->overrideOrder = true;
    // One above the veils' canvas, so the pot stays bright and gets touches before the blocker.
    above->order = PotOrder;
    above->takesPointers = true;
}

void HomewardVeil::ThinOut() {
    Build();
    const LevelHpBarController* bar = LevelHpBarController::Instance;
    const std::array<Node*, 3> parts{covers[0].part, covers[1].part, bar ? bar->BarRect() : nullptr};
    UiHush::Apply(parts, HamsterCompanion::Instance ? &HamsterCompanion::Instance->GetNode() : nullptr);
}

void HomewardVeil::OpenField() {
    Build();
    // The field opens, while strip and panel stay shut for as long as their covers are shown.
    blocker->takesPointers = false;
    for (const Cover& cover : covers) cover.veil->takesPointers = true;
}

void HomewardVeil::Dissolve(const Node& part, float seconds) {
    for (const Cover& cover : covers)
        if (cover.part == &part) DitherDissolve::Run(&cover.veil->GetNode(), seconds);
}

void HomewardVeil::Lift() {
    // These values outlast the veil and would leave the game dim and muffled. A later Tick would
    // set them again.
    UiHush::Clear();
    LevelHpBarController::Veiled = 0;
    GlobalShaderValues().SetFloat(HushField, 0);
    AudioPool::SetFar(0);
    StopDrone();
}

// --- The drone ---

void HomewardVeil::StartDrone() {
    if (!drone) {
        drone = owner.GetNode().Add<SoundSource>();
        drone->loop = true;
    }
    drone->clip = DroneClip();
    drone->volume = 0;  // rises with the veils
    drone->Play();
    // Holds that the drone ought to sound, apart from whether it does; RecoverDrone passes on both
    // to decide about a new start.
    humming = true;
}

void HomewardVeil::StopDrone() {
    humming = false;
    if (drone) drone->Stop();
}

void HomewardVeil::RecoverDrone() {
    if (drone && LoopRecovery::ShouldRetry(Platform::IsMobile(), humming, bool(drone->clip), drone->IsPlaying(), Time::Real(), droneRetryAt)) drone->Play();
}

} // namespace Marrowvane
