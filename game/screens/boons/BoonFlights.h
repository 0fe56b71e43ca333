#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"
#include "progression/BoonCatalog.h"

#include <array>
#include <string>

namespace Marrowvane {

class BoonCard;

// The pictures of picked cards on their way into the tray.
class BoonFlights {
public:
    void Build(Node* layer);
    // One whose scene plays starts a little later, and goes a higher way.
    void Launch(BoonCard& card, float delay, bool withScene, bool silent);
    void Update(float dt);
    void Discard();  // all arrive at once

private:
    struct Flight {
        Ref<Image> icon, corner;
        bool active = false, withScene = false, silent = false;
        std::string id;
        BoonRarity rarity{};
        Ref<BoonCard> from;  // still shows the picture, until the flight begins
        float t = 0;         // seconds; negative while it waits
        Vec2 start, end;     // in the layer, from its middle
        float endSize = 0;
    };
    Flight& Free();
    bool Aim(Flight& flight) const;  // at its slot, which may move
    void TakeOff(Flight& flight);
    void Arrive(Flight& flight, bool landed);
    Vec2 ToLayer(Vec2 screen) const;

    Ref<Node> layer;
    std::array<Flight, 4> flights;
};

} // namespace Marrowvane
