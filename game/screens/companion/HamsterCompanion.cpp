/*
 * Runs the hamster's look from frame to frame: it gathers the art once, then moves, animates and
 * shades the hamster according to its motion. Start checks the art before it takes anything from
 * it and sets built and Instance last, so the other methods can tell a finished hamster from the
 * plain pot. Update first settles whether the hamster is gone or a hologram, and position, sprite,
 * shadow and layer follow from the motion. LateUpdate looks at the speech again. Say hands lines
 * to the dialog and remembers how long they hold, which stills the spoon.
 */
#include "companion/HamsterCompanion.h"

#include "engine/core/Scene.h"
#include "engine/sound/Sound.h"
#include "boons/BoonTip.h"
#include "companion/DiVirDialog.h"
#include "companion/TutorialDirector.h"
#include "companion/TutorialSpot.h"
#include "input/GameCursor.h"
#include "platform/ProceduralClips.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "run/PlayfieldBounds.h"
#include "settings/SettingsOverlay.h"
#include "story/HomewardDirector.h"
#include "story/overlay/StoryRecord.h"

namespace Marrowvane {

namespace {

constexpr int AbroadOrder = 1;  // above the status displays, below every window
// With the four cells of the speaking sheet, one round of the mouth takes half a second.
constexpr float SpeakFps = 8;
constexpr Vec2 ShadowFromPointer{0, -165};  // while it hangs

} // namespace

// --- Building ---

void HamsterCompanion::Start() {
    if (!ArtIsComplete()) {
        Log::Warning("HamsterCompanion: 햄스터 그림 또는 64×64 애니메이션 시트가 연결되지 않아 기존 냄비를 유지한다.");
        if (artRoot) artRoot->SetActive(false);
        if (Node* pot = GetNode().Find("PotFrame")) pot->SetActive(true);
        return SetEnabled(false);
    }
    // The order below matters: FindParts supplies the resting sprite, whose pixels per unit the
    // sheets, the idle life and the puffs are all cut to.
    if (!FindParts()) return SetEnabled(false);
    CutSheets();
    BuildNameplate();
    boing = ProceduralClips::HamsterPet();
    const float pixelsPerUnit = restingSprite->PixelsPerUnit();
    idleLife.Build(frame, pixelsPerUnit, chance);
    puffs.Build(frame, hamster->SiblingIndex(), pixelsPerUnit);
    built = true;
    Instance = this;
}

bool HamsterCompanion::ArtIsComplete() const {
    const auto hasSprite = [&](const char* name) {
        const Node* part = artRoot->Find(name);
        const auto* image = part ? part->Get<Image>() : nullptr;
        return image && image->GetSprite();
    };
    // The sheet must be a single row of exactly this many square cells, as a wrong size would cut
    // through the pictures.
    const auto measures = [](const Texture* sheet, int cells) { return sheet && sheet->Size() == Vec2{float(cells * HamsterFrame::Size), HamsterFrame::Size}; };
    // artRoot is tested first because hasSprite uses it unchecked.
    return artRoot && hasSprite("Stove") && hasSprite("Pot") && hasSprite("Hamster/Visual") && hasSprite("Spoon") && measures(hangSheet, 7)
        && measures(runSheet, 4);
}

bool HamsterCompanion::FindParts() {
    hamster = artRoot->Find("Hamster");
    frame = {artRoot, hamster->Find("Visual")};
    hamsterImage = frame.visual->Get<Image>();
    restingSprite = hamsterImage->GetSprite();
    seat = hamster->AnchoredPosition();
    visualScale = frame.visual->LocalScale();
    shadow.Use(artRoot->Find("Shadow"), hamster->SiblingIndex());
    // Each part gets a canvas of its own, so UpdateLayer can raise it over other displays without
    // moving it in the tree. The shadow may be missing; the hamster may not.
    for (Node* part : {artRoot->Find("Shadow"), hamster.Get()}) {
        if (!part) continue;
        layers.emplace_back(part->GetOrAdd<Canvas>());
        layers.back()->order = AbroadOrder;
        layers.back()->takesPointers = false;
    }

    // Pot and stove share one size of pixel.
    const Node* stove = artRoot->Find("Stove");
    // Canvas units per texel, measured on the stove: 60 units across 30 texels give 2, so a pot of
    // 20 by 10 texels becomes 40 by 20. The spoon is set up after this because it is given the
    // pot's final size.
    const float pixel = stove->Size().x / stove->Get<Image>()->GetSprite()->PixelRect().width;
    PotArt()->SetSizeDelta(PotArt()->Get<Image>()->GetSprite()->PixelRect().Size() * pixel);
    spoon.Use(artRoot->Find("Spoon"), PotArt()->Size());

    plainPot = GetNode().Find("PotFrame");
    if (plainPot) plainPot->SetActive(false);
    // Enabled and Disabled switch the plain pot without a check, so building fails without one.
    return bool(plainPot);
}

void HamsterCompanion::CutSheets() {
    const float pixelsPerUnit = restingSprite->PixelsPerUnit();
    hangFrames = HamsterFrame::Cut(hangSheet, 7, "HamsterHang", pixelsPerUnit);
    runFrames = HamsterFrame::Cut(runSheet, 4, "HamsterRun", pixelsPerUnit);
    // Talking is optional: without a fitting sheet speakFrames stays empty and FaceSprite keeps to
    // the resting picture. The other two sheets were measured by ArtIsComplete.
    if (!speakSheet) return;
    if (speakSheet->Size() == Vec2{4 * HamsterFrame::Size, HamsterFrame::Size}) speakFrames = HamsterFrame::Cut(speakSheet, 4, "HamsterSpeak", pixelsPerUnit);
    else Log::Warning("HamsterCompanion: 말하기 시트는 256×64(64×64 셀 4장)가 필요하므로 기본 그림을 유지한다.");
}

void HamsterCompanion::Enabled() {
    // Also keeps the plain pot in view when building failed or has not happened yet.
    if (!built) return;
    artRoot->SetActive(true);
    plainPot->SetActive(false);
}

void HamsterCompanion::Disabled() {
    if (!built) return;
    GameCursor::Lifting = false;
    speechAnimating = false;
    // When the scene is going away, the callback is dropped before the return to the pot, so
    // nobody is told of an arrival in a scene that is being torn down.
    if (!GetNode().GetScene()->Loaded()) run.onArrive = nullptr;
    ReturnToPot();
    artRoot->SetActive(false);
    plainPot->SetActive(true);
}

void HamsterCompanion::Destroyed() {
    // Another hamster may have taken the place by now, and its entry must stay.
    if (Instance == this) Instance = nullptr;
}

// --- A frame ---

void HamsterCompanion::Update() {
    // Comes first because it may change departedShown, which decides whether the rest of the frame
    // takes place.
    UpdateLooks();
    const float dt = UiMotion::FrameStep();
    if (!departedShown) {
        UpdateHamster(dt);
        puffs.Step();
        UpdateSpeechAnimation(dt);
        UpdateShadow();
        UpdateLayer();
    }
    // Stands outside the check, so the spoon is stepped even when the hamster has left. It may
    // stir while the hamster sits, is silent and motion is not reduced.
    spoon.Step(dt, motion == HamsterMotion::Idle && Time::Real() >= speechUntil && !UiMotion::Reduced());
}

// Whatever the others did in this frame shows in this frame.
void HamsterCompanion::LateUpdate() {
    // A step of 0 picks the right sprite again without moving the mouth on, in case a line began
    // or ended after Update.
    if (!departedShown) UpdateSpeechAnimation(0);
    GameCursor::Lifting = motion == HamsterMotion::Hanging;
}

void HamsterCompanion::UpdateHamster(float dt) {
    switch (motion) {
        case HamsterMotion::Idle:
            // A bounce planned for later adds a second, higher sounding kick to the spring.
            // Clearing the time makes it happen once.
            if (secondBounceAt && Time::Real() >= *secondBounceAt) {
                petSpring.Kick(105);
                PlaySound(boing, 1, 1.16f);
                secondBounceAt.reset();
            }
            // The position is built anew from the seat each frame, so spring and hops can't add up
            // to a drift. The spring is snapped before the hop is added in texels.
            return hamster->SetAnchoredPosition(seat + Vec2{0, UiMotion::Snap(petSpring.Step(dt)) + idleLife.HopTexels() * frame.Texel()});
        case HamsterMotion::Hanging: return StepHanging(dt);
        case HamsterMotion::Falling: return StepFalling(dt);
        case HamsterMotion::Running:
            if (!SettingsOverlay::PopupOpen()) StepRunning(dt);  // nobody would see it
            return;
        case HamsterMotion::Standing: return;
    }
}

void HamsterCompanion::UpdateSpeechAnimation(float dt) {
    const bool talking = DiVirDialog::SpeechVisible() && !speakFrames.empty();
    // speechAnimating still holds the value of the last call, so speech begins on frame 0 and
    // moves from the next call on. After 0.6 seconds, 8 * 0.6 = 4.8 gives cell 4, which wraps to 0
    // with four cells. Reduced motion halves the pace; with motion off the first cell stays.
    if (talking && speechAnimating && !UiMotion::Off()) {
        speechTime += dt * (UiMotion::Reduced() ? 0.5f : 1);
        speechFrame = std::size_t(SpeakFps * speechTime) % speakFrames.size();
    } else {
        speechTime = 0;
        speechFrame = 0;
    }
    speechAnimating = talking;

    const bool seated = motion == HamsterMotion::Idle;
    if (idleLife.Built()) idleLife.Step(seated, Engaged());
    // A standing hamster shows its face, and so does a seated one that talks or has no idle life.
    // While it hangs, falls or runs, the sprite is left alone here.
    if (motion == HamsterMotion::Standing || (seated && (talking || !idleLife.Built()))) hamsterImage->SetSprite(FaceSprite());
    else if (seated) hamsterImage->SetSprite(idleLife.Picture(restingSprite));
}

// Something else has the player's ear.
bool HamsterCompanion::Engaged() const {
    return Scripted || Time::Real() < speechUntil || DiVirDialog::Visible() || TutorialSpot::Showing() || TutorialDirector::Teaching()
        || (holoShown && hologram && hologram->Revealing());
}

// In the hand it lies where the hamster would land; from there it follows the feet.
void HamsterCompanion::UpdateShadow() {
    // From the hamster's anchor to the ground below it: the authored offset, lowered by the
    // hamster's height.
    const Vec2 authored = shadow.AuthoredOffset(), feet = authored - Vec2{0, hamster->Size().y};
    switch (motion) {
        case HamsterMotion::Hanging: return shadow.PlaceAt(pointer + ShadowFromPointer + authored, HamsterShadow::Lifted);
        case HamsterMotion::Falling: {
            // The share of the drop already done, from 0 to 1. After 13 of 65 units it is 0.2, so
            // the shadow has gone a fifth of the way from where it was at release to the feet, and
            // its size as far from Lifted to 1. The clamp holds it at the feet if the fall goes
            // further.
            const float fallen = Clamp01(fallTravel / DropHeight);
            return shadow.PlaceAt(hamster->AnchoredPosition() + Lerp(releasedShadowOffset, feet, fallen), Lerp(HamsterShadow::Lifted, 1, fallen));
        }
        case HamsterMotion::Running: return shadow.PlaceAt(hamster->AnchoredPosition() + feet, 1);
        default: return shadow.Hide();
    }
}

// Outside of its own strip it passes over all other displays.
void HamsterCompanion::UpdateLayer() {
    // Raised only while it is out of the pot and wholly clear of the parent's rectangle; as soon
    // as the two touch, the normal order is back.
    const bool abroad = motion != HamsterMotion::Idle && !GetNode().Parent()->WorldRect().Overlaps(hamster->WorldRect());
    for (Canvas* layer : layers) layer->overrideOrder = abroad;
}

Sprite* HamsterCompanion::FaceSprite() const {
    if (!DiVirDialog::SpeechVisible() || speakFrames.empty()) return restingSprite;
    // The first cell also serves when talking has begun but the animation has not, or motion is
    // off.
    return speakFrames[speechAnimating && !UiMotion::Off() ? speechFrame : 0];
}

void HamsterCompanion::Say(std::string_view key, float seconds, std::function<void()> heard, Topic topic) {
    if (!built) {
        // Without a built hamster there is nothing to point at, so the line appears with a
        // portrait instead, and speechUntil stays as it is.
        DiVirDialog::Tip(nullptr, key, seconds, {.portrait = true, .topic = topic}, std::move(heard));
        return;
    }
    // The time is set only when the dialog takes the line, so a refused one does not keep the
    // hamster busy.
    if (DiVirDialog::Tip(hamster, key, seconds, {.topic = topic}, std::move(heard))) speechUntil = Time::Real() + double(seconds);
}

// --- Gone, and back as light ---

bool HamsterCompanion::Left() { return (VoidDoors::IsCleared(TranscendSystem::HomewardDoor) && !VoidDoors::Homeward()) || HomewardDirector::DiVirLeft(); }
// Once HomewardDirector reports it gone, no hologram is possible, whatever the story record says.
bool HamsterCompanion::Hologram() { return Left() && !HomewardDirector::DiVirLeft() && StoryRecord::DiVirV2(); }
Material* HamsterCompanion::HologramMaterial() const { return built && holoShown && hologram ? hologram->Body() : nullptr; }

void HamsterCompanion::UpdateLooks() {
    const bool gone = Departed(), light = !gone && Hologram();
    // Applied on a change only, since both do work that must not repeat each frame, such as hiding
    // the dialog or summoning the light.
    if (gone != departedShown) ApplyDeparted(gone);
    if (light != holoShown) ApplyHologram(light);
    if (holoShown && hologram) hologram->Tick(BoonTip::IsCovered());
    // Where its name stands, a frame around the hamster may pass, or what it says.
    const bool taken = TutorialSpot::Hole().Overlaps(hamster->WorldRect())
        || (nameplate.node && PlayfieldBounds::Speech().Overlaps(nameplate.node->WorldRect()));
    // The name gives way as long as either overlap lasts and returns by itself, because this is
    // decided anew each frame.
    if (nameplate.node) nameplate.node->SetActive(!gone && !taken);
}

void HamsterCompanion::ApplyDeparted(bool gone) {
    departedShown = gone;
    // Brought home first, so a hamster in the hand or on a run does not keep that state while it
    // is hidden.
    if (gone && motion != HamsterMotion::Idle) ReturnToPot();
    hamsterImage->GetNode().SetActive(!gone);
    if (!gone) return;
    shadow.Hide();
    idleLife.ClearHearts();
    puffs.Clear();
    // Ends its own line at once; otherwise Engaged would stay true until the time ran out.
    speechUntil = 0;
    DiVirDialog::Hide();
}

void HamsterCompanion::ApplyHologram(bool on) {
    // Set even if no hologram can be created. The hamster then keeps its plain materials, and
    // UpdateLooks does not try again each frame.
    holoShown = on;
    // Created at the first need and kept afterwards, so switching it off and on uses the same one.
    if (on && !hologram) hologram = DiVirHologram::Create();
    const bool light = on && hologram;
    hamsterImage->SetMaterial(light ? hologram->Body() : nullptr);
    idleLife.SetMaterial(light ? hologram->Bits() : nullptr);
    puffs.SetMaterial(light ? hologram->Bits() : nullptr);
    shadow.SetColor(light ? DiVirHologram::PoolColor : HamsterShadow::Dark());
    if (light) hologram->Summon();
}

} // namespace Marrowvane
