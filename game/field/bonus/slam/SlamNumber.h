#pragma once

#include "bonus/slam/SlamRun.h"

namespace Engine {
class Label;
}

namespace Marrowvane {

// The damage of the slam as it adds up, under the place where the tower hit the bar.
class SlamNumber {
public:
    void Build(Node& canvas);
    void Draw(const SlamRun& run);
    void Hide();

private:
    Ref<Label> text;
    float size = 0;
};

} // namespace Marrowvane
