#pragma once

#include <memory>

namespace Engine { class Texture; }

namespace Marrowvane {

class TexelScene;

// Keeps the last picture of the field for the way into the void, also while scenes change.
struct TranscendStash {
    static const TexelScene* World();
    static bool HasWorld() { return World() != nullptr; }
    static void KeepWorld(const Engine::Texture* cover);  // none: the last one stays
    static void Release();
};

} // namespace Marrowvane
