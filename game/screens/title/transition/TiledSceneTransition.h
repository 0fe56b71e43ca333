#pragma once
#include "engine/canvas/Canvas.h"
#include "Engine.h"
#include "title/transition/TiledTransitionGraphic.h"

#include <string>
#include <string_view>

namespace Marrowvane {

// Takes the player from one scene to another behind a wave of tiles. It lives for one way only, and nothing below it can be
// touched meanwhile.
class TiledSceneTransition final : public Component {
public:
    static constexpr int CanvasSortingOrder = 32760, SettleFrames = 3;  // above every other canvas
    static constexpr float SettleMs = 34, SettleMax = 1, PrepareMax = 5;

    static bool IsRunning();
    // Nothing else is seen.
    static bool Closed() { return instance && instance->Tiles() && instance->Tiles()->CurrentPhase() == TiledTransitionGraphic::Phase::Covered; }
    // False when there is no such scene, or another one is under way.
    static bool TryLoadScene(std::string_view sceneName, int columns = 16, int rows = 9, float waveSpread = 0.55f, float tileDuration = 0.2f,
                             float overlapPixels = 1);
    static TiledSceneTransition* Current() { return instance; }
    TiledTransitionGraphic* Tiles() const { return tiles; }

    void Created() override;

private:
    static TiledSceneTransition* EnsureInstance();
    void Show(bool on);
    Routine Run(std::string sceneName);
    Routine RunPhase(TiledTransitionGraphic::Phase phase);
    Routine HoldCovered();  // the closed curtain gets to the screen
    Routine Settle();       // the new scene's first frames are the slowest ones, and programs are made for the graphics driver

    static inline Ref<TiledSceneTransition> instance;
    Ref<Canvas> canvas;
    Ref<CanvasGroup> group;
    Ref<TiledTransitionGraphic> tiles;
    bool running = false;
};

} // namespace Marrowvane
