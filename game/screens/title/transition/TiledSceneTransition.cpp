/*
 * Covers the screen with tiles, loads a scene behind them and uncovers it again. TryLoadScene
 * finds or makes the one instance, and its Run routine goes through covering, loading, settling
 * and revealing in that order, then destroys the node. The node is kept over loads, because the
 * routine must outlive the scene it started in.
 */
#include "title/transition/TiledSceneTransition.h"

#include "engine/core/Scene.h"
#include "surfaces/FirstUseWarmup.h"

namespace Marrowvane {

bool TiledSceneTransition::IsRunning() { return instance && instance->running; }

bool TiledSceneTransition::TryLoadScene(std::string_view sceneName, int columns, int rows, float waveSpread, float tileDuration, float overlapPixels) {
    if (sceneName.find_first_not_of(" \t\r\n") == sceneName.npos) return false;
    if (!Scenes::Has(sceneName)) {
        Log::Error("[SceneTransition] Build Settings에서 씬을 찾을 수 없다: {}", sceneName);
        return false;
    }
    TiledSceneTransition* loader = EnsureInstance();
    if (loader->running) return false;
    loader->tiles->Configure(columns, rows, waveSpread, tileDuration, overlapPixels);
    // Set before the routine starts, so a second request is refused from here on.
    loader->running = true;
    loader->StartRoutine(loader->Run(std::string(sceneName)));
    return true;
}

TiledSceneTransition* TiledSceneTransition::EnsureInstance() {
    // Created has to run within Add, since the caller uses the tiles at once.
    return instance ? instance.Get() : Node::CreateRect("[Persistent] Tiled Scene Transition")->Add<TiledSceneTransition>();
}

void TiledSceneTransition::Created() {
    // A second instance removes itself and leaves the first in charge.
    if (instance) return Destroy(&GetNode());
    instance = this;
    GetNode().KeepOverLoads();

    canvas = GetNode().Add<Canvas>();
    canvas->order = CanvasSortingOrder;
    canvas->pixelPerfect = true;
    group = GetNode().Add<CanvasGroup>();
    group->interactable = false;
    group->ignoresParents = true;
    Node* child = Node::CreateRect("Tiles", &GetNode());
    child->Stretch();
    tiles = child->Add<TiledTransitionGraphic>();
    Show(false);
}

void TiledSceneTransition::Show(bool on) {
    group->blocksPointers = on;
    tiles->takesPointers = on;
    canvas->SetEnabled(on);
}

Routine TiledSceneTransition::Run(std::string sceneName) {
    using Phase = TiledTransitionGraphic::Phase;
    Show(true);
    co_await RunPhase(Phase::Covering);
    co_await HoldCovered();

    const auto load = Scenes::LoadAsync(sceneName);
    const auto ended = [load] { return load->done || load->failed; };
    co_await Until(ended);
    if (load->done) {
        co_await HoldCovered();
        co_await Settle();
    } else {
        // The curtain opens after a failed load too, or the screen would stay covered.
        Log::Error("[SceneTransition] 씬 로드를 시작하지 못했다: {}", sceneName);
    }

    co_await RunPhase(Phase::Revealing);
    tiles->BeginPhase(Phase::Hidden);
    Show(false);
    running = false;
    // Cleared before the node goes, so the next request makes a new instance.
    instance = nullptr;
    Destroy(&GetNode());
}

Routine TiledSceneTransition::RunPhase(TiledTransitionGraphic::Phase phase) {
    constexpr float longestStep = 0.1f;
    tiles->BeginPhase(phase);
    co_await NextFrame();
    while (!tiles->PhaseComplete()) {
        tiles->Advance(Time::RealStep(longestStep));
        co_await NextFrame();
    }
}

Routine TiledSceneTransition::HoldCovered() {
    // Full cover is put into the canvas and given a frame before the load may stall the game.
    tiles->SnapCovered();
    Canvas::RebuildAll();
    co_await NextFrame();
}

Routine TiledSceneTransition::Settle() {
    const double since = Time::Real();
    const auto within = [&](float seconds) { return Time::Real() - since < double(seconds); };
    // Waits for three quick frames in a row; a slow one starts the count again. This ends after
    // one second at most, unless the warmup keeps the curtain, which extends it to five seconds
    // from the same start.
    for (int calm = 0; (calm < SettleFrames && within(SettleMax)) || (FirstUseWarmup::KeepsCurtain() && within(PrepareMax));) {
        co_await NextFrame();
        calm = Time::RealDelta() * 1000 < SettleMs ? calm + 1 : 0;
    }
}

} // namespace Marrowvane
