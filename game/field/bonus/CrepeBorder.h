#pragma once

#include "bonus/FieldFrame.h"

namespace Marrowvane {

// The edge of the crepe around the field while the player is inside; its syrup is the time that is left.
class CrepeBorder {
public:
    void Build(Node& parent, int order);
    void Step(double enteredAt, double until, float seconds);  // the stay, which began when the way in ended
    void Hide();

private:
    FieldFrame frame;
};

} // namespace Marrowvane
