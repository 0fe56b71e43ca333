#pragma once

#include "toys/VoidToy.h"
#include "toys/VoidToyView.h"

namespace Marrowvane {

// A magnet from the void. It lies down in the middle of a patch that makes landings worth more, and all cutlery that hops
// nearby comes down on a pile around it.
class VoidMagnet final : public VoidToy {
public:
    static inline Ref<VoidMagnet> Instance;
    VoidMagnet();

    bool TryPlace(Vec2 target);
    static bool Redirect(Vec2 from, Vec2& target);  // of a hop; false where it doesn't pull

    void Created() override {
        Instance = this;
        VoidToy::Created();
    }

private:
    void Build() override;
    void Step() override;
    void TakeOff() override { view.Hide(); }
    void Draw();

    VoidToyView view;
    Ref<Clip> placeCue, endCue;
    Vec2 at;
};

} // namespace Marrowvane
