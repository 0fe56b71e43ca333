#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The crepe that slams back into the field. So far none does.
class CrepeSlam : public Component {
public:
    static bool Running() { return false; }
    // Where nothing may land because it is about to come down.
    static bool KeepOut(Rect& place) {
        place = {};
        return false;
    }
};

} // namespace Marrowvane
