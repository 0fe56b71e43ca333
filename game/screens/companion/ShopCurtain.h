#pragma once

#include "engine/canvas/Canvas.h"
#include "Engine.h"

#include <optional>
#include <vector>

namespace Marrowvane {

// Keeps the shop and the button of the skill tree away until there is a use for them.
class ShopCurtain {
public:
    void Close();
    void Open();  // they fade in
    void Tick();
    bool Closed() const { return closed; }

private:
    void FindGroups();
    void Apply(float alpha);

    std::vector<Ref<CanvasGroup>> groups;
    bool closed = false;
    std::optional<double> openedAt;
};

} // namespace Marrowvane
