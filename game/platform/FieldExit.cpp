/*
 * Blocks the field with an invisible plate while a ceremony needs it, and answers whether the
 * player is leaving the field.
 */
#include "game/platform/FieldExit.h"

#include "engine/canvas/Canvas.h"
#include "game/ascension/ceremony/AscensionCeremony.h"
#include "game/story/ending/EndingSequence.h"
#include "game/title/transition/TiledSceneTransition.h"
#include "game/transcend/TranscendCeremony.h"
#include "game/ui/kit/UiKit.h"

namespace Marrowvane {

// Wider than the plate's condition in LateUpdate: a reached goal, the ending and a scene
// transition count here, yet don't raise the plate.
bool FieldExit::UnderWay() {
    return AscensionCeremony::Active() || TranscendCeremony::Active() || TranscendCeremony::GoalReached() || EndingSequence::Playing()
        || TiledSceneTransition::IsRunning();
}

void FieldExit::Created() {
    constexpr int aboveWindows = 60;  // and below every ceremony
    Image* image = UiKit::MakeImage(&Canvas::Make("FieldExit", aboveWindows, &GetNode())->GetNode(), "Plate", nullptr, Color::Clear());
    image->GetNode().Stretch();
    // Clear as it is, the image still catches pointers, so it must be inactive whenever the field
    // is to be played.
    image->takesPointers = true;
    plate = &image->GetNode();
    plate->SetActive(false);
}

void FieldExit::LateUpdate() { plate->SetActive(AscensionCeremony::Active() || TranscendCeremony::Covering()); }

} // namespace Marrowvane
