#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "Engine.h"
#include "effects/FxWeight.h"
#include "progression/RelicSystem.h"
#include "relics/RelicSparks.h"

#include <deque>
#include <string>

namespace Marrowvane {

// A relic that is granted outside the draws: it pops up over the plant that it came from, shines, is announced as it
// deserves, and flies into the ticket machine on the shelf. Several wait for each other, and the more wait the faster it goes.
class RelicCeremony final : public Component {
public:
    static inline Ref<RelicCeremony> Instance;
    static constexpr int MostWaiting = 24;

    bool Busy() const { return playing || !queue.empty(); }
    float Speed() const { return speed; }
    void CompleteNow();  // everything has arrived

    void Created() override;
    void Update() override;

private:
    struct Flight {
        Vec2 from, to, controlA, controlB;
        float fromSize, toSize, seconds;
        bool loop;  // a wide one, of mythic relics
        Vec2 At(float way) const;
    };

    void OnGranted(const RelicGrant& grant);
    bool Covered() const;

    void Begin(const RelicGrant& grant);
    void Announce(const std::string& name, const std::string& effect);
    void Shine(Color color, float alpha, float seconds, FxWeight weight) const;
    void Step();
    void BeginFlight(Vec2 from, float size);
    void ShowToast();
    void ShowLight(Vec2 at, float size);
    void End();

    Vec2 PlantPlace(int slot) const;
    Rect MachinePlace() const;

    Ref<RelicSystem> heard;
    std::deque<RelicGrant> queue;
    Ref<CanvasGroup> group;
    Ref<Node> layer;
    Ref<Image> icon, halo, rays, farRays;
    RelicSparks sparks;

    // The one that plays.
    RelicGrant current;
    bool playing = false, toasted = false, flying = false;
    std::string toast;
    double clock = 0, fxTime = 0, nextDot = 0;  // of the relic, which runs at its speed; of the pieces
    float speed = 1;
    Vec2 start;
    Flight flight{};
};

} // namespace Marrowvane
