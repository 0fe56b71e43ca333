#pragma once

#include "Engine.h"
#include "landing/SpecialRules.h"

#include <array>
#include <optional>

namespace Engine {
class SpriteRenderer;
}

namespace Marrowvane {

// The mines that lie on the fruit: two at most. They blink, count their last seconds down, and go off when the player's own
// cutlery lands on them.
class Mines {
public:
    void Build(Node& parent, int order);
    // Somewhere on the field, away from a point and from the other mine. None when both lie already.
    std::optional<Vec2> Lay(Vec2 awayFrom);
    // The place of a mine that a landing sets off; it is gone then.
    std::optional<Vec2> SetOff(int mine, Vec2 landing);
    void Step();
    void Clear();

private:
    struct Mine {
        bool alive = false;
        double born = 0;
        Vec2 at;
        Ref<SpriteRenderer> body, light;
        std::array<Ref<SpriteRenderer>, 8> dots;
    };
    bool Lives(const Mine& mine) const { return mine.alive && Time::Now() - mine.born < double(seconds); }
    void Show(Mine& mine);
    static void Hide(Mine& mine);
    std::array<Mine, SpecialRules::MaxMines> mines;
    const float radius = SpecialRules().mineRadius, seconds = SpecialRules().mineSeconds;
};

} // namespace Marrowvane
