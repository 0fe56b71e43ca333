#pragma once

#include "bonus/FieldFrame.h"

namespace Marrowvane {

// The honey that runs down the edges of the field while honey time lasts: its length is the time that is left.
class HoneyRibbon {
public:
    static constexpr float Delay = 0.34f, FillSeconds = 0.28f;  // after the catch it begins to run, and runs all round

    void Build(Node& parent);
    void Step(bool active, double start, double until);
    void Hide() { frame.Hide(); }

private:
    FieldFrame frame;
};

} // namespace Marrowvane
