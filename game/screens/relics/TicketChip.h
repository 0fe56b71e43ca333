#pragma once

#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

namespace Marrowvane {

// How many tickets there are. It grows to the left, shakes its head when there is none to give, and dips when they jump out.
class TicketChip final : public Component {
public:
    static TicketChip* Create(Node* page);
    void SetCount(int count);
    void Deny();
    void Step(double pullElapsed);  // in every frame; the age of the pull that is shown, −1 for none

private:
    void Paint();

    Ref<Node> body;
    Ref<Image> edge, icon;
    Ref<Label> label;
    int shown = -1;
    double deniedAt = Time::LongAgo;
};

} // namespace Marrowvane
