#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/sound/Sound.h"
#include "Engine.h"

#include <array>

namespace Engine {
class Canvas;
class CanvasGroup;
class SpriteRenderer;
}

namespace Marrowvane {

// Darkens and quiets the game on the way home: veils lie over the interface and the field, the interface thins out in a
// dither, all sounds are heard from afar, and a low drone hums below them.
class HomewardVeil {
public:
    static constexpr int FieldOrder = 805;  // of the veil over the field

    explicit HomewardVeil(Component& owner) : owner(owner) {}

    // Each from 0 to 1.
    struct Levels { float field = 0, interface = 0, far = 0; };
    void Fade(Levels to, float seconds);
    void HoldField(float level) { heldField = level; }    // in place of the fade
    void LeaveField(float level) { heldField = -1; now.field = level; }
    const Levels& Now() const { return now; }
    Color OverField() const;
    void Tick(float droneShare);

    void LiftPot();     // the hamster and its pot stand out
    void ThinOut();     // the interface, but for those two
    void OpenField();   // the hand reaches the field again, but nothing that is veiled
    void Dissolve(const Node& part, float seconds);  // the veil over a part that is erased goes with it

    void StartDrone();
    void StopDrone();
    void Lift();        // everything is heard and seen as before

    static float Darkness(float level);
    static Rect InView();  // what the screen shows of the world, while nothing shakes it

private:
    // A part of the interface and what lies over it.
    struct Cover {
        Ref<Image> veil;
        Ref<Node> part;
    };
    void Build();
    void CoverInterface(float darkness);
    void LetPause(bool covered);
    static void Place(Node& node, Rect onScreen);
    void CoverField(float darkness);
    void RecoverDrone();

    Component& owner;
    Ref<Canvas> canvas;
    Ref<Image> blocker;
    std::array<Cover, 2> covers;   // the kitchen strip and the shop
    Ref<CanvasGroup> besideShop;   // what stands at its edge, on the field
    Ref<Image> pauseTouch;
    Ref<SpriteRenderer> fieldVeil;

    Levels now, from, to;
    double fadeAt = 0;
    float fadeSeconds = 1, heldField = -1;
    bool potLifted = false;

    Ref<SoundSource> drone;
    bool humming = false;
    double droneRetryAt = 0;
};

} // namespace Marrowvane
