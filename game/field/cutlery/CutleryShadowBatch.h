#pragma once

#include "engine/picture/Mesh.h"
#include "Engine.h"

namespace Engine {
class MeshRenderer;
class Renderer;
class SpriteRenderer;
}

namespace Marrowvane {

// Draws the shadows of all pieces as one mesh, made anew for each frame. While it draws, the shadows' own renderers are off;
// when anything it needs is missing, or when filling the mesh fails, they draw themselves again.
class CutleryShadowBatch final : public Component {
public:
    static inline Ref<CutleryShadowBatch> Instance;
    static constexpr std::string_view DisableFlag = "-perfnoshadowbatch", EnableFlag = "-perfshadowbatch";

    // False for a renderer that doesn't look like the others; it goes on drawing itself. Whoever is destroyed drops out.
    static bool Register(SpriteRenderer* shadow);

    static void Suspend();  // counts; each shadow is its own renderer until as many calls of Resume
    static void Resume();
    static bool Drawing();
    static int LastQuadCount();
    static int RegisteredCount();
    static bool IsBatchRenderer(const Renderer* renderer);
    static bool StartsOn(bool mobile, bool forceOn, bool forceOff) { return (mobile || forceOn) && !forceOff; }
    static void ResetStatics();

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

private:
    void BeforeDrawing();
    int Fill();
    static void Apply();

    Owned<Mesh> mesh;
    Ref<MeshRenderer> renderer;
    bool failed = false;
};

} // namespace Marrowvane
