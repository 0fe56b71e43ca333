#include "boons/LegendBoonFx.h"

#include "engine/core/Ease.h"
#include "boons/BoonCardOverlay.h"
#include "boons/legend/LegendScene.h"
#include "boons/legend/LegendStage.h"
#include "run/AscensionSystem.h"

namespace Marrowvane {

LegendBoonFx::LegendBoonFx() = default;
LegendBoonFx::~LegendBoonFx() = default;

void LegendBoonFx::Created() {
    Instance = this;
    Taker = this;
    stage = std::make_unique<LegendStage>();
    stage->Build(&GetNode());
    AscensionSystem::OnRunReset.Add(this, &LegendBoonFx::AbortAll);
}

// --- The pick ---

bool LegendBoonFx::Arm(const BoonDef& boon, const Rect& cardOnScreen) {
    if (!Instance || boon.rarity != BoonRarity::Legendary) return false;
    Instance->armed = LegendScene::Of(boon, {*Instance->stage, cardOnScreen});
    return Instance->armed != nullptr;
}

void LegendBoonFx::Disarm() {
    if (!Instance || !Instance->armed) return;
    Instance->armed->Abort();
    Instance->armed = nullptr;
}

std::optional<LegendBoonFx::Launched> LegendBoonFx::Launch() {
    if (!Instance || !Instance->armed) return {};
    if (!Instance->armed->Ready()) {
        Disarm();
        return {};
    }
    LegendScene& scene = *Instance->running.emplace_back(std::move(Instance->armed));
    Instance->stage->Begin();
    scene.Begin();
    return Launched{scene.Length(), scene.CardGoneAt()};
}

bool LegendBoonFx::TakeTickets(int added) { return added > 0 && armed && armed->TakeTickets(added); }
bool LegendBoonFx::TakeLegion(const Tiers& tiers, int count, const SpawnBatch& spawn) {
    return count > 0 && !tiers.empty() && spawn && armed && armed->TakeLegion(tiers, count, spawn);
}
bool LegendBoonFx::TakePortal() { return armed && armed->TakePortal(); }

// --- Every frame ---

// Below a window the scenes stand still, and nothing of them shows.
void LegendBoonFx::LateUpdate() {
    stage->Clear();
    if (!running.empty() && !BoonCardOverlay::CoveredNow()) {
        const float dt = Time::RealStep(0.05f);
        stage->Begin();
        for (std::size_t i = running.size(); i-- > 0;) {
            LegendScene& scene = *running[i];
            scene.elapsed += dt;
            DrawMark(scene);
            if (!scene.Step(dt)) running.erase(running.begin() + std::ptrdiff_t(i));
        }
    }
    stage->Show();
}

void LegendBoonFx::AbortAll() {
    for (const auto& scene : running) scene->Abort();
    running.clear();
    if (armed) armed->Abort();
    armed = nullptr;
    stage->Clear();
    stage->Show();
}

// A white frame around the picked card, and a gleam that crosses it.
void LegendBoonFx::DrawMark(const LegendScene& scene) {
    constexpr Color32 white{255, 255, 255};
    constexpr int gleam = 14;
    const float t = scene.elapsed, gone = scene.CardGoneAt();
    if (t >= 0.45f || (gone >= 0 && t >= gone)) return;
    const float alpha = gone < 0 ? 1 - t / 0.6f : 1;
    const bool calm = LegendStage::Calm();
    TexelLayer& layer = stage->Overlay();
    const Rect card = stage->ToOverlay(scene.Card());
    const Vec2 size = card.Size() * CardScale(t), corner = card.Centre() - size / 2;
    const int x = RoundToInt(corner.x), y = RoundToInt(corner.y), w = RoundToInt(size.x), h = RoundToInt(size.y);

    const float frame = alpha * (t < 0.18f ? 1 : Clamp01(1 - (t - 0.18f) / 0.22f)) * (calm ? 0.6f : 1);
    layer.FillRect(x, y, w, 1, white, frame);
    layer.FillRect(x, y + h - 1, w, 1, white, frame);
    layer.FillRect(x, y + 1, 1, h - 2, white, frame);
    layer.FillRect(x + w - 1, y + 1, 1, h - 2, white, frame);

    const float u = (t - 0.03f) / 0.22f;
    if (u <= 0 || u >= 1) return;
    const float shine = alpha * std::sin(Pi * u) * (calm ? 0.3f : 0.7f), way = float(w + h + gleam) * Ease::OutCubic(Clamp01(u));
    for (int row = 0; row < h; ++row) {
        const float start = way - float(row) - float(gleam);
        const int from = std::max(0, RoundToInt(start)), to = std::min(w, RoundToInt(start + float(gleam)));
        layer.FillRect(x + from, y + row, to - from, 1, white, shine);
    }
}

} // namespace Marrowvane
