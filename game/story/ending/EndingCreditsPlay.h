/*
 * Accepts the calls for the credits and draws nothing; the sign counts as reached at once, and
 * BuildLogo returns y unchanged.
 */
#pragma once
#include "game/Engine.h"
namespace Marrowvane {
class EndingCreditsPlay {
public:
    EndingCreditsPlay(Node*, Node*) {}
    void Begin() {}
    void Tick(float, bool, float) {}
    void TickBackdrop(float) {}
    void SetAlpha(float) {}
    void SetBackdropAlpha(float) {}
    float BuildLogo(Node*, float y) { return y; }
    void ShowSign() {}
    bool SignReached() const { return true; }
};
}
