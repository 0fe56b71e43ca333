/*
 * Shows the active door as a small chip under the level's health bar, with a tip while it is
 * pointed at. Refresh runs on enabling and on each change of the transcend system; it builds the
 * chip when a door first needs it and hides it when there is none. Update then handles visibility
 * and hovering from frame to frame.
 */
#include "hud/DoorChip.h"

#include "bonus/CrepeSlam.h"
#include "effects/ScreenFx.h"
#include "hud/HudTip.h"
#include "hud/LevelHpBarController.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "platform/Platform.h"
#include "progression/DoorWords.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"

namespace Marrowvane {
namespace {

constexpr float UnderBar = 39;  // below the reward
constexpr Color Plate{24 / 255.f, 22 / 255.f, 30 / 255.f, 225 / 255.f}, Ink{1, 243 / 255.f, 230 / 255.f};

} // namespace

void DoorChip::Enabled() {
    TranscendSystem::Changed.Add(this, &DoorChip::Refresh);
    Refresh();
}

void DoorChip::Disabled() {
    TranscendSystem::Changed.Remove(this, &DoorChip::Refresh);
    // No Update follows while disabled, so an open tip has to be closed here.
    Tell(false);
}

void DoorChip::Refresh() {
    const TranscendSystem::DoorDef* door = LevelHpBarController::DoorChipHidden ? nullptr : VoidDoors::Active();
    // With neither chip nor door there is nothing to build or hide.
    if (!chip && !door) return;
    if (!chip) Build();
    chip->SetActive(door != nullptr);
    if (!door) return Tell(false);
    text->SetText(Loc::F("transcend.door.chip", DoorWords::DoorLabel(*door)));
    Fit();
}

void DoorChip::Build() {
    Image* plate = UiKit::MakeImage(&GetNode(), "DoorChip", PixelSprites::PlateFlat(), Plate);
    plate->SetType(Image::Type::Sliced);
    chip = &plate->GetNode();
    chip->SetAnchor({0.5f, 0});
    chip->SetPivot({0.5f, 1});
    group = chip->Add<CanvasGroup>();
    text = UiKit::MakeText(chip, {}, UiFonts::Fine(), TextAnchor::MiddleCenter, Ink);
    text->GetNode().Stretch(0, UiMotion::Texel, 0, -UiMotion::Texel);
    // The gap may have been set before the chip existed; this applies the remembered value.
    SetUnderBarGap(underGap);
}

void DoorChip::Fit() {
    constexpr float Pad = 36, Step = 6, Least = 33;
    // The width is rounded up to steps of 6 units, so small changes of text rarely resize the
    // plate: a text of 100 gives 136, rounded to 138.
    chip->SetSizeDelta({std::ceil((text->PreferredWidth() + Pad) / Step) * Step,
                        std::max(UiFonts::LineHeight(UiFonts::Fine()), Least) + (Platform::IsMobile() ? 6 : 0)});
}

void DoorChip::SetUnderBarGap(float units) {
    underGap = units;
    if (chip) chip->SetAnchoredPosition({0, -(units + UnderBar)});
}

// A hidden chip takes no room and gives 0. Otherwise this is the distance from the bar's top to
// the chip's lower edge.
float DoorChip::End() const { return chip && chip->Active() ? LevelHpBarController::BarHeight + underGap + UnderBar + chip->Size().y : 0; }

void DoorChip::Update() {
    if (!chip) return;
    // Only the alpha changes here. The chip stays active, so End still counts its room while
    // something covers it.
    group->SetAlpha(CrepeSlam::CoversUnderBar() || ScreenFx::SpeaksOver(*chip) ? 0 : 1);
    // Tell is called only when the pointer enters or leaves, not on each frame.
    if (const bool over = chip->Active() && Pointed(); over != hovered) Tell(over);
}

// By any finger, whatever the others do.
bool DoorChip::Pointed() const {
    if (!TouchBrushes::Active()) return ContainsScreenPoint(*chip, PointerSource::ScreenPosition());
    // Fingers that have ended may still be listed and must not hold the tip open.
    return std::ranges::any_of(TouchBrushes::Fingers(), [&](const auto& finger) { return !finger.ended && ContainsScreenPoint(*chip, finger.pos); });
}

void DoorChip::Tell(bool on) {
    const TranscendSystem::DoorDef* door = VoidDoors::Active();
    // The state is kept even if no door is active, or Update would call this again every frame.
    hovered = on;
    if (on && door) HudTip::Show(this, chip, HudTip::Side::Right, Loc::F("transcend.door.banner", DoorWords::DoorLabel(*door)), DoorWords::DoorBrief(*door));
    else HudTip::Hide(this);
}

} // namespace Marrowvane
