#pragma once

#include "Engine.h"
#include "effects/ScreenFx.h"
#include "run/LevelController.h"

#include <deque>
#include <string>

namespace Engine {
class Clip;
}

namespace Marrowvane {

// Announces the first fruit of a new kind and the first one of a new lap, once in a save. It waits for the zoom on a boss.
class LevelMilestoneFx final : public Component {
public:
    static inline Ref<LevelMilestoneFx> Instance;
    float afterZoomDelay = 0.15f, spacing = 1.7f, stingVolume = 0.8f;

    bool Waiting() const { return !pending.empty(); }  // a banner is about to come
    void Clear() { pending.clear(); }
    void Created() override;
    void Update() override;

private:
    struct Banner {
        std::string title, subtitle;
        Ref<Clip> sting;  // how that kind breaks
        bool chime = true;
        BannerPriority priority = BannerPriority::Unlock;
        Topic topic = Topic::Kind;
    };
    void Hook();
    void OnKillResolved(const LevelController::KillInfo& kill);
    void Show(const Banner& banner);

    std::deque<Banner> pending;
    Ref<LevelController> hooked;
    double readyAt = 0;
    bool warned = false;
};

} // namespace Marrowvane
