/*
 * Lays a clear plate that takes pointers over the windows and switches it on in LateUpdate during
 * two moments of leaving, while UnderWay passes on what Moment says.
 */
#include "platform/FieldExit.h"

#include "engine/canvas/Canvas.h"
#include "kit/UiKit.h"
#include "platform/Moment.h"

namespace Marrowvane {

bool FieldExit::UnderWay() { return Moment::Leaving(); }

void FieldExit::Created() {
    constexpr int aboveWindows = 60;  // and below every ceremony
    Image* image = UiKit::MakeImage(&Canvas::Make("FieldExit", aboveWindows, &GetNode())->GetNode(), "Plate", nullptr, Color::Clear());
    image->GetNode().Stretch();
    image->takesPointers = true;
    plate = &image->GetNode();
    // Starts off, since an active plate would take presses although nothing is being left.
    plate->SetActive(false);
}

void FieldExit::LateUpdate() { plate->SetActive(Moment::Is(Moment::Ascension) || Moment::Is(Moment::TranscendCovers)); }

} // namespace Marrowvane
