#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <functional>
#include <span>

namespace Marrowvane {

// Fades the whole interface out through one shared dither and one amount.
struct UiHush {
    static bool Is(Material* material);
    static void Apply(std::span<Node* const> roots, Node* except = nullptr);
    static void Set(float hush);
    static bool Worn();  // what lies behind the interface shows through it
    static void Clear();
};

// Dissolves a node and all below it in texels, then hides it for good and calls back.
class DitherDissolve final : public Component {
public:
    static DitherDissolve* Run(Node* root, float seconds, std::function<void()> done = {});
    static Owned<Material> HalfGone(const char* name);  // for graphics that stay so
    static void HideNow(Node* root);  // as if it had ended, without any call
    bool Gone() const { return gone; }

    void Update() override;

private:
    void Begin(float duration, std::function<void()> callback);
    void Finish(bool call);
    int TexelPx() const;

    Owned<Material> mat;
    std::vector<Ref<Graphic>> touched;
    double start = 0;
    float seconds = 0;
    std::function<void()> done;
    bool running = false, gone = false;
};

} // namespace Marrowvane
