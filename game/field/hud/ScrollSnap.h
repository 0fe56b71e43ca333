#pragma once
#include "Engine.h"

namespace Marrowvane {

class ClickFirstScrollRect;

// Keeps the contents of a list on whole texels, while drags and turns of the wheel add up below one.
class ScrollSnap final : public Component {
public:
    void ToTop();
    void LateUpdate() override;

private:
    Ref<ClickFirstScrollRect> scroll;
    float logicalY = 0, writtenY = 0;
};

} // namespace Marrowvane
