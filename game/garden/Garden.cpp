#include "game/garden/Garden.h"

#include "game/persistence/SaveData.h"
#include "game/run/AscensionSystem.h"
#include "game/run/LandingResolver.h"

namespace Marrowvane {

Garden::Garden() = default;
Garden::~Garden() = default;

void Garden::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &Garden::OnRunReset);
}

void Garden::OnRunReset() {
    income.Restart();
    resync = true;
}

void Garden::Update() {
    if (std::exchange(resync, false)) {
        LandingResolver::TakeLandingGold();
        return;
    }
    const double seconds = double(Time::Delta());
    if (seconds > 0) income.Sample(LandingResolver::TakeLandingGold(), seconds);
}

void Garden::Import(const SaveData& save) {
    saved = std::make_unique<SaveData>();
    CopyGardenPart(save, *saved);
    income.LoadBest(save.gardenBestGps);
}

void Garden::Export(SaveData& save) const {
    if (saved) CopyGardenPart(*saved, save);
    save.gardenBestGps = income.Best();
}

} // namespace Marrowvane
