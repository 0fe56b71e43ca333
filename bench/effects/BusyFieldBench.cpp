// What flies, bursts and counts while it rains: whole frames, without a picture, less those in which nothing happens.
// With 100 landings a second and a kill in every second it needs at most 1 ms, and no allocation.

#include "engine/core/Assets.h"
#include "engine/core/Frame.h"
#include "engine/picture/Camera.h"
#include "effects/FxBits.h"
#include "effects/LevelBurstFx.h"
#include "effects/NumberPopup.h"
#include "effects/SurfaceDebris.h"
#include "garden/Garden.h"
#include "landing/LandingResolver.h"
#include "pickups/PickupSystem.h"
#include "platform/IntensityDirector.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "run/RunSystems.h"
#include "run/UpgradeSystem.h"
#include "surfaces/SurfaceRenderer.h"
#include "bench/Bench.h"

namespace Marrowvane {
namespace {

constexpr int FramesPerSecond = 60;

struct Rain {
    explicit Rain(int landingsPerSecond) : landingsPerSecond(landingsPerSecond) {
        Frame::Restart();
        Node::Create("Camera")->Add<Camera>()->main = true;
        run = RunSystems::Create();
        Node::Create("Playfield")->Add<PlayfieldBounds>();
        Node* node = Node::Create("Effects");
        node->Add<IntensityDirector>(), node->Add<Garden>(), node->Add<FxBits>(), node->Add<LevelBurstFx>(), node->Add<SurfaceDebris>();
        Node::Create("Numbers")->Add<NumberPopup>();
        auto* pickups = Node::Create("Pickups")->Add<PickupSystem>();
        pickups->goldTarget = pickups->jamTarget = Node::CreateRect("Counter");
        run.level->SetLevel(40);
        // Its colours are those of the debris. Nobody draws it.
        Node* fruit = Node::Create("Fruit");
        fruit->SetActive(false);
        auto* surface = fruit->Add<SurfaceRenderer>();
        surface->fruit = run.level;
        surface->surfaceMaterial = Assets::Load<Material>("Materials/FruitSurface");
        fruit->SetActive(true);
        for (int i = 0; i < 300; ++i) Step();
    }
    void Step() {
        due += landingsPerSecond;
        for (; due >= FramesPerSecond; due -= FramesPerSecond) {
            const Rect field = PlayfieldBounds::PlayfieldRect;
            LandingResolver::Resolve({.def = run.upgrades->Table()->Get(0), .at = field.Min() + field.Size() * Vec2{Random::Value(), Random::Value()}});
        }
        if (landingsPerSecond > 0 && ++frame % FramesPerSecond == 0) {
            run.level->TakeDamageAt({}, run.level->MaxHp());
            run.level->SetLevel(40);
        }
        Frame::Step(1.0 / FramesPerSecond);
    }
    RunSystems run{};
    int landingsPerSecond, due = 0, frame = 0;
};

void LandingsASecond(benchmark::State& state) {
    Rain rain(int(state.range(0)));
    Measure(state, [&] { rain.Step(); });
    state.counters["coins"] = PickupSystem::Instance->ActiveCount();
    state.counters["debris"] = SurfaceDebris::Instance->ParticleCount();
    state.counters["numbers"] = NumberPopup::Instance->ActiveCount();
}
BENCHMARK(LandingsASecond)->Arg(0)->Arg(100)->Arg(400)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Marrowvane
