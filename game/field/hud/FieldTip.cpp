/*
 * Opens a text plate once the pointer has rested, and decides how long it may stay. A derived tip
 * says what is waiting, where it lies and how to show it; Update() runs the dwell time and calls
 * RevealWaiting(), from which the tip can fill its lines and call Unfold(). After that Update()
 * measures reading time, steps the plate and places it again when the screen changes. Fold()
 * closes it through the plate's own steps, HideNow() at once.
 */
#include "hud/FieldTip.h"

#include "engine/canvas/Layout.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "effects/ScreenFx.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiDragThreshold.h"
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
    free = panel->Add<KeepClear>();
    auto* layout = panel->Add<LinearLayout>();
    layout->padding = {SidePadding, SidePadding, 12, 12};
    layout->spacing = 6;
    layout->expandWidth = true;
    panel->SetActive(false);
}

Label* FieldTip::AddLine(const char* name, TextRole role, Color ink) {
    Label* label = UiKit::MakeText(panel, {}, role, TextAnchor::MiddleLeft, ink);
    label->GetNode().name = name;
    // Lines start inactive, so a tip has to switch on those it fills.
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
    // The budget is twice the sum of all lines: 2 and 3 seconds of text give 10.
    twice = Hearing(2 * reading);
    // Place() needs the plate's final size, so the layout can't wait for its usual turn.
    Layout::Now(panel);
    Place();
    plate.Step();
}

// The pointer, or the finger that lies on what is to be explained; what others do meanwhile doesn't matter. A hand may tremble.
bool FieldTip::Rests() {
    constexpr float StillPx = 4;  // of a mouse, in a frame
    Vec2 at = Input::MousePosition();
    float still = StillPx, least = std::numeric_limits<float>::max();
    const Rect thing = Explains();
    for (const Touch& touch : Input::Touches()) {
        still = float(UiDragThreshold::TouchPx());
        // The nearest point of the explained area is the touch itself when it lies inside, so its
        // distance is 0 and it wins over fingers elsewhere.
        const Vec2 p = touch.position, nearest{Clamp(p.x, thing.Left(), thing.Right()), Clamp(p.y, thing.Bottom(), thing.Top())};
        if (const float away = Distance(p, nearest); away < least) {
            least = away;
            at = p;
        }
    }
    const bool rests = Distance(at, pointerAt) <= still;
    // A mouse is compared with its last frame, a resting finger with the point where its rest
    // began. At 3 px a frame a mouse goes on resting, while a finger with a threshold of 10 px
    // stops in the fourth frame.
    if (!rests || Input::Touches().empty()) pointerAt = at;
    return rests;
}

void FieldTip::Update() {
    const bool covered = Moment::Covered();
    if (Waiting() && !Rests()) Rest();
    if (covered) DropWaiting();
    else if (Waiting() && Time::Real() >= showAt) RevealWaiting();
    if (!plate.Open()) return;
    twice.Seen(Time::RealDelta());
    if ((left && !Reading::Lasts()) || (twice.Done() && byFinger && (left || Input::Touches().empty()))) Fold();
    if (covered || !Anchored() || !plate.Step()) return HideNow();
    // Place() has to note the size in placedFor, or the tip is placed anew every frame.
    if (placedFor != Screen::Size()) Place();
    if (BeingRead()) ScreenFx::GiveWay(*panel);
}

} // namespace Marrowvane
