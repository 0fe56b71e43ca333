// A pass over all rows of the shop with everything open: at most 0.3 ms. A frame of the bar and of the boiling pot: 0.1 ms.

#include "hud/HpBarFill.h"
#include "hud/RightPanelController.h"
#include "persistence/SaveSystem.h"
#include "pickups/JamPot.h"
#include "pickups/PotBoilFx.h"
#include "progression/SkillTreeSystem.h"
#include "run/EconomyManager.h"
#include "bench/Game.h"

namespace Marrowvane {
namespace {

RightPanelController& FullShop() {
    OpenGame();
    IdLevels all;
    for (const TreeNodeDef* node : SkillTreeSystem::Instance->Nodes()) all.push_back({node->id, node->maxLevel});
    SkillTreeSystem::Instance->LoadLevels(all);
    SaveSystem::Instance->UnlockUpgrades();
    IdLevels counts, tracks;
    for (const CutleryDef& def : UpgradeSystem::Instance->Table()->tiers) {
        counts.push_back({def.id, 5});
        for (auto track : UpgradeSystem::UpgradeTracks) tracks.push_back({def.id + std::string(UpgradeSystem::TrackSuffix(track)), 4});
    }
    UpgradeSystem::Instance->LoadLevels(counts, tracks);
    EconomyManager::Instance->LoadGold(1e9);
    Play(60);
    return *RightPanelController::Instance;
}

void ShopPass(benchmark::State& state) {
    RightPanelController& shop = FullShop();
    double gold = 1e6;
    for (auto _ : state) {
        EconomyManager::Instance->LoadGold(gold += 12345);
        shop.RefreshAll();
    }
}
BENCHMARK(ShopPass)->Unit(benchmark::kMicrosecond);

// Everything of the game's scene, with no piece in the air.
void RestingFrame(benchmark::State& state) {
    FullShop();
    for (auto _ : state) Frame::Step(1 / 60.0);
}
BENCHMARK(RestingFrame)->Unit(benchmark::kMicrosecond);

void BarFrame(benchmark::State& state) {
    FullShop();
    auto* fill = FindFirst<HpBarFill>();
    double left = 1;
    for (auto _ : state) {
        fill->Report(left -= 0.001);
        if (left < 0.1) fill->Arrive({}, false), left = 1;
        fill->Tick(1 / 60.f);
    }
}
BENCHMARK(BarFrame)->Unit(benchmark::kMicrosecond);

void PotPicture(benchmark::State& state) {
    FullShop();
    for (auto _ : state) {
        Time::Advance(1 / 30.0, 1 / 30.0);
        JamPot::Instance->Boil()->Tick();
    }
}
BENCHMARK(PotPicture)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Marrowvane
