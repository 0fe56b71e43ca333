#pragma once
#include "game/Engine.h"
#include "game/persistence/SaveSlots.h"

#include <functional>

namespace Engine { class Canvas; }

namespace Marrowvane {

// The three save slots to choose from. So far it never shows: the last slot is the choice.
class SaveSlotPanel : public Component {
public:
    static SaveSlotPanel* Open(Canvas*, const std::function<void(int)>& onChoose) {
        onChoose(SaveSlots::Current());
        return nullptr;
    }
    static bool IsOpen() { return false; }
};

} // namespace Marrowvane
