#include "minions/MiniFruitManager.h"

#include "cutlery/CutlerySpawner.h"
#include "effects/PokeFx.h"
#include "minions/MiniFruitController.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"

namespace Marrowvane {

void MiniFruitManager::Created() {
    Instance = this;
    SpeedFactor = 1;
    HomewardGone = false;
    AscensionSystem::OnRunReset.Add(this, &MiniFruitManager::DespawnSuper);
}

void MiniFruitManager::Start() {
    if (skillTree) skillTree->OnTreeChanged.Add(this, &MiniFruitManager::Refresh);
    Refresh();
}

void MiniFruitManager::Refresh() {
    const int wanted = HomewardGone || !skillTree ? 0 : skillTree->MinionMaxCount();
    int count = wanted;
    if (CutlerySpawner::Instance && wanted >= 1)
        count = std::min(wanted, std::max(1, CeilToInt(CutlerySpawner::MinionShareNow() * float(CutlerySpawner::DisplayBudgetFull()))));
    SpeedFactor = count >= 1 && count < wanted ? float(wanted) / float(count) : 1;

    std::erase_if(active, [](const auto& minion) { return !minion; });
    while (int(active.size()) < count) {
        MiniFruitController* minion = Spawn();
        if (!minion) return;
        active.emplace_back(minion);
    }
    for (; int(active.size()) > std::max(count, 0); active.pop_back()) Destroy(&active.back()->GetNode());
}

MiniFruitController* MiniFruitManager::Spawn() {
    if (!minionPrefab || !spawnPoint) return nullptr;
    const Vec2 at = spawnPoint->Position().XY() + Random::InUnitDisc() * spawnScatter;
    return minionPrefab->GetNode().Clone(nullptr, at)->Get<MiniFruitController>();
}

MiniFruitController* MiniFruitManager::SpawnSuper() {
    if (super) return super;
    MiniFruitController* minion = Spawn();
    if (!minion) return nullptr;
    minion->GetNode().name = "SuperMinion";
    minion->MakeSuper();
    if (PokeFx::Instance) PokeFx::Instance->Emit(minion->GetNode().Position().XY(), 1, false);
    super = minion;
    return minion;
}

void MiniFruitManager::DespawnSuper() {
    if (super) Destroy(&super->GetNode());
    super = nullptr;
}

std::vector<MiniFruitController*> MiniFruitManager::Minions() const {
    std::vector<MiniFruitController*> all;
    for (const auto& minion : active)
        if (minion) all.push_back(minion);
    if (super) all.push_back(super);
    return all;
}

void MiniFruitManager::FarewellAll(bool instant) {
    HomewardGone = true;
    for (const auto& minion : active) {
        if (!minion) continue;
        if (!instant && PokeFx::Instance) PokeFx::Instance->Emit(minion->GetNode().Position().XY(), 0.8f, false);
        Destroy(&minion->GetNode());
    }
    active.clear();
    DespawnSuper();
}

} // namespace Marrowvane
