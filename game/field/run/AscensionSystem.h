#pragma once

#include "Engine.h"

namespace Marrowvane {

class EconomyManager;
class LevelController;
class UpgradeSystem;

// The jam, and the end of a run: an ascension takes gold, upgrades and cutlery, keeps the jam, and waits in the skill tree
// until the player enters the game again.
class AscensionSystem final : public Component {
public:
    static inline Ref<AscensionSystem> Instance;

    Ref<EconomyManager> economy;
    Ref<UpgradeSystem> upgrades;
    Ref<LevelController> fruit;

    Event<> OnPointsChanged;                // jam, or where the player stands
    bool Restoring() const { return restoring; }  // the event tells of a load, not of play
    static inline Event<> OnRunReset;       // an ascension clears the run: forget what belongs to it
    static inline Event<> OnEnterGame;      // the next run begins

    std::int64_t Jam() const { return jam; }
    bool AwaitingReentry() const { return awaitingReentry; }
    int TotalAscensions() const { return totalAscensions; }
    bool Experienced() const;  // has ascended or transcended before
    std::int64_t LastWallJam() const { return lastWallJam; }
    std::int64_t WallJamPreview() const;
    std::int64_t JamInFlight() const;  // earned, and not yet in the pot, whoever carries it
    std::int64_t JamIfAscendNow() const;

    void GrantJam(std::int64_t amount);
    bool TrySpend(std::int64_t amount);
    void Ascend();
    void EnterGame();
    void LoadState(std::int64_t savedJam, bool awaiting, int ascensions);

    void Created() override { Instance = this; }

private:
    void BankWhatFlies();
    void PayWallJam();

    std::int64_t jam = 0, lastWallJam = 0;
    int totalAscensions = 0;
    bool awaitingReentry = false, restoring = false;
};

} // namespace Marrowvane
