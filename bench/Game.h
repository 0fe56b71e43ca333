#pragma once
// The game's own scene, for measurements inside it.

#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "Engine.h"
#include "bench/Bench.h"

namespace Marrowvane {

inline void Play(int frames) {
    while (frames-- > 0) Frame::Step(1 / 60.0);
}

// A new game, a second after its start.
inline void OpenGame() {
    const Log::Capture quiet;  // what it tells at its start would drown the figures
    Frame::Restart();
    Scenes::Load("SampleScene");
    Play(60);
}

} // namespace Marrowvane
