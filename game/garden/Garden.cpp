/*
 * Meters the gold that landings pay and carries the garden's part of a save from Import to Export.
 * Update feeds the meter once a frame, and a new run restarts it. The two chances add skills and
 * relics to a fixed base and never fall below 0.
 */
#include "game/garden/Garden.h"

#include "game/persistence/SaveData.h"
#include "game/progression/RelicSystem.h"
#include "game/progression/SkillTreeSystem.h"
#include "game/run/AscensionSystem.h"
#include "game/run/LandingResolver.h"
#include "game/run/SpecialKeys.h"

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
        // What is taken here is dropped, so that gold from before the restart doesn't count as
        // income of the new run.
        LandingResolver::TakeLandingGold();
        return;
    }
    const double seconds = double(Time::Delta());
    // A frame without time takes nothing, so its gold falls into the next sample.
    if (seconds > 0) income.Sample(LandingResolver::TakeLandingGold(), seconds);
}

float Garden::SeedDropChance() const {
    constexpr float base = 0.03f;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return std::max(0.f, base + (tree ? tree->SpecialChance(SpecialKeys::SeedDrop) : 0));
}

float Garden::TicketChance() const {
    constexpr float base = 0.0025f;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return std::max(0.f, base + (tree ? tree->TicketChance() : 0) + SkillTreeSystem::Relic(RelicStat::TicketChance) / 100);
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
