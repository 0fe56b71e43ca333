#pragma once
#include "game/Engine.h"

#include <string>

namespace Marrowvane {

// Flashes, banners and toasts over the whole screen. Not built yet: abstract, so there are none.
class ScreenFx : public Component {
public:
    static inline Ref<ScreenFx> Instance;
    virtual void ShowToast(const std::string& text) = 0;
};

} // namespace Marrowvane
