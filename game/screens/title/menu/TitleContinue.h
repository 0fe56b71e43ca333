#pragma once
#include "engine/canvas/Controls.h"
#include "Engine.h"

#include <functional>
#include <limits>

namespace Marrowvane {

// On phones: goes on with the last game at one press. It looks again whenever the slots were open.
class TitleContinue final : public Component {
public:
    static constexpr std::int64_t Unreadable = std::numeric_limits<std::int64_t>::min();  // nothing to go on with

    static int Resolve();  // the slot to go on with; 0: none
    // The last one played, or else the one saved last.
    static int PickSlot(int lastSlot, const std::function<std::int64_t(int)>& saveTicksOf);
    static Button* CloneButton(Button* start);

    void Update() override;

private:
    bool panelWasOpen = false;
};

} // namespace Marrowvane
