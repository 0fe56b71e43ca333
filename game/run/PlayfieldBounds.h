#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// Which part of the world is the play field.
class PlayfieldBounds : public Component {
public:
    static inline Rect PlayfieldRect{-6, -4.3f, 10.6f, 8.6f};
};

} // namespace Marrowvane
