#include "hud/FieldTip.h"

#include "engine/canvas/Layout.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "effects/ScreenFx.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "platform/Moment.h"
#include "run/AscensionSystem.h"

namespace Marrowvane {

void FieldTip::BuildPlate() {
    AscensionSystem::OnRunReset.Add(this, &FieldTip::HideNow);
    mainCanvas = UiKit::FindMainCanvas();
    GetNode().MakeRect();
    canvas = UiKit::MakeOverlayCanvas(&GetNode(), SortingOrder, false);

    panel = &UiKit::MakePlate(&GetNode(), "Plate", PixelSprites::PlateFlat(), UiKit::TipPlate)->GetNode();
    plate.Use(panel);
    auto* layout = panel->Add<LinearLayout>();
    layout->padding = {SidePadding, SidePadding, 12, 12};
    layout->spacing = 6;
    layout->expandWidth = true;
    panel->SetActive(false);
}

Label* FieldTip::AddLine(const char* name, TextRole role, Color ink) {
    Label* label = UiKit::MakeText(panel, {}, role, TextAnchor::MiddleLeft, ink);
    label->GetNode().name = name;
    label->GetNode().SetActive(false);
    return label;
}

float FieldTip::Scale() const { return (mainCanvas ? mainCanvas : canvas)->ScaleFactor(); }

// What a finger has opened stays until the next touch. A mouse takes it along.
void FieldTip::Leave() {
    if (plate.Open() && byFinger && Reading::Lasts()) left = true;
    else Fold();
}

void FieldTip::Fold() {
    left = false;
    plate.Fold();
}

void FieldTip::Unfold() {
    left = false;
    byFinger = Device::IsPhone() || !Input::Touches().empty();
    plate.Unfold();
    float reading = 0;
    for (const Label* line : panel->AllInChildren<Label>()) reading += Hearing::Seconds(line->GetText());
    twice = Hearing(2 * reading);
    Layout::Now(panel);
    Place();
    plate.Step();
}

void FieldTip::Update() {
    const bool covered = Moment::Covered();
    const Vec2 pointer = Input::MousePosition(), moved = pointer - std::exchange(pointerAt, pointer);
    if (Waiting() && moved.Length() > StillPx) Rest();
    if (covered) DropWaiting();
    else if (Waiting() && Time::Real() >= showAt) RevealWaiting();
    if (!plate.Open()) return;
    twice.Seen(Time::RealDelta());
    if ((left && !Reading::Lasts()) || (twice.Done() && byFinger && Input::Touches().empty())) Fold();
    if (covered || !Anchored() || !plate.Step()) return HideNow();
    if (placedFor != Screen::Size()) Place();
    if (BeingRead()) ScreenFx::GiveWay(*panel);
}

} // namespace Marrowvane
