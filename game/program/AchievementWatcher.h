#pragma once

#include "Engine.h"
#include "run/LevelController.h"

namespace Marrowvane {

// Watches the game for what earns an achievement.
class AchievementWatcher final : public Component {
public:
    static inline Ref<AchievementWatcher> Instance;

    void Resync();

    void Created() override { Instance = this; }
    void Start() override;
    void Update() override;

private:
    void OnKill(const LevelController::KillInfo& kill);
    void OnRelics(int drawn);
    void OnCompanionBumped(int knocked);
    static bool FieldTakesClicks();

    double resyncAt = 0;   // once more, when late systems have their part of the save
    std::optional<double> landedAt;  // the companion was dropped and runs home
};

} // namespace Marrowvane
