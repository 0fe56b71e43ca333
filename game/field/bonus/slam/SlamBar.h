#pragma once

#include "bonus/slam/SlamSprite.h"

#include <optional>

namespace Marrowvane {

class LevelHpBarController;

// What the crepe slam shows on the bar of hit points.
//
// Inside the dimension a thin bar hangs below it: the fruit that waits outside, with a striped piece of crepe for what the slam
// will take. On the way back it grows and slides over the bar, which then wears the stripes itself.
class SlamBar {
public:
    struct Look {
        bool inside = false;
        std::optional<float> morph;  // 0 to 1 while the thin bar slides over the large one
        float hp = 1, bank = 0; // of the waiting fruit, and what the slam will take: shares of its hit points
        bool lethal = false;    // the slam will kill it
        bool striking = false;  // the tower has burst
        bool flash = false;
    };

    void ShowInside(bool on);   // makes room for the thin bar, or hides it
    void Draw(const Look& look);
    void HideBank();
    void Hide();
    Vec2 Target(float hp) const;  // where slabs fly to, in the slam's layout; the share is the waiting fruit's

private:
    bool Hook();                // builds its parts in the bar that stands now
    void BakeFrames();
    void DrawThin(const Look& look, int rows);
    void DrawChunk(float edge, float bank);

    Ref<LevelHpBarController> bar;
    std::optional<SlamSprite> thin, chunk, flash, glow;
};

} // namespace Marrowvane
