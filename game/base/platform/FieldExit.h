#pragma once

#include "Engine.h"

namespace Marrowvane {

// Whether the player is leaving the field: into the jam pot, the void, the ending or the title. From the first moment on nothing
// else begins: keys, holds and windows ask here, and a clear plate takes every press until the way's own picture covers the screen.
class FieldExit final : public Component {
public:
    static bool UnderWay();

    void Created() override;
    void LateUpdate() override;

private:
    Ref<Node> plate;
};

} // namespace Marrowvane
