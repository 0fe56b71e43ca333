#include "game/transcend/void/TranscendVoid.h"

#include "engine/device/Device.h"
#include "game/transcend/stage/TranscendStage.h"
#include "game/ui/kit/UiScale.h"

namespace Marrowvane {

TranscendVoid::TranscendVoid(TranscendStage& stage) : st(stage) {
    if (UiScale::Active()) MeasureForGrid();
}

void TranscendVoid::MeasureForGrid() {
    layout.Measure(Screen::Width(), Screen::Height(), UiScale::Safe(), UiScale::N(), RoundToInt(UiScale::MmCanvas(2) / 3));
    layout.PanRest(-1);
}

TexelPoint TranscendVoid::DustGlyphAt() const { return {st.GW() - 145, 14}; }
TexelPoint TranscendVoid::DustTextAt() const { return {st.GW() - 138, 8}; }
TexelPoint TranscendVoid::SummaryAt() const { return {st.GW() - 148, 25}; }

} // namespace Marrowvane
