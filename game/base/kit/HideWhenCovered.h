#pragma once

#include "engine/canvas/Canvas.h"
#include "Engine.h"

namespace Marrowvane {

// Switches its canvas off while a window covers the field.
class HideWhenCovered final : public Component {
public:
    static void Attach(Canvas* canvas) { if (canvas) canvas->GetNode().GetOrAdd<HideWhenCovered>(); }
    void LateUpdate() override;
};

} // namespace Marrowvane
