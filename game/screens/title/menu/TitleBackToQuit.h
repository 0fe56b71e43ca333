#pragma once
#include "Engine.h"

namespace Marrowvane {

// The back key of a phone: the first press tells that a second one quits.
class TitleBackToQuit final : public Component {
public:
    static constexpr int ExecutionOrder = -900, SortingOrder = 110;
    static constexpr double WindowSeconds = 2, BounceSeconds = 0.25;  // two presses this close are one

    enum class BackPress { Ignored, Armed, Quit };
    static BackPress OnBack(double now, double& armedUntil);
    static bool Blocked();

    void Update() override;

private:
    void Disarm();
    void ShowToast();
    Node* BuildToast();

    double armedUntil = Time::LongAgo;
    Owned<Node> toast;
};

} // namespace Marrowvane
