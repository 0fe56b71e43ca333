#include "landing/LightningBolts.h"

#include "engine/picture/Renderer.h"
#include "effects/art/EffectMaterials.h"
#include "platform/GameSettings.h"

namespace Marrowvane {

static constexpr int Points = 5;

LightningBolts::LightningBolts() = default;
LightningBolts::~LightningBolts() = default;

void LightningBolts::Build(Node& parent, int order) {
    material = EffectMaterials::UnlitTransparent("Bolt (Fx)", nullptr);
    for (std::size_t i = 0; i < bolts.size(); ++i) {
        auto* line = Node::Create("Bolt" + std::to_string(i), &parent)->Add<LineRenderer>();
        line->points.resize(Points);
        line->startWidth = width;
        line->endWidth = width * 0.6f;
        line->capVertices = line->cornerVertices = 2;
        line->SetMaterial(material);
        line->SetOrder(order);
        line->SetEnabled(false);
        bolts[i].line = line;
    }
}

void LightningBolts::Draw(Vec2 from, Vec2 to) {
    Bolt& bolt = bolts[next];
    next = (next + 1) % bolts.size();
    bolt.born = Time::Real();
    const Vec2 way = to - from, aside = Vec2{-way.y, way.x}.Normalized() * std::min(0.18f * way.Length(), 0.35f);
    for (int i = 0; i < Points; ++i) {
        const bool inner = i > 0 && i < Points - 1;
        bolt.line->points[std::size_t(i)] = from + way * (float(i) / (Points - 1)) + aside * (inner ? Random::Range(-1.f, 1.f) : 0);
    }
    bolt.line->SetEnabled(true);
}

void LightningBolts::Step() {
    constexpr Color Blue{0.55f, 0.85f, 1};
    const bool soft = GameSettings::ReduceFlashing();
    const float life = soft ? 2.5f * seconds : seconds;
    for (Bolt& bolt : bolts) {
        if (!bolt.line->EnabledSelf()) continue;
        const float age = float(Time::Real() - bolt.born), alpha = (soft ? 0.6f : 1) * (1 - age / life);
        bolt.line->SetEnabled(age < life);
        bolt.line->startColor = (soft ? Blue : Color::White()).WithAlpha(alpha);
        bolt.line->endColor = Blue.WithAlpha(alpha);
    }
}

void LightningBolts::Clear() {
    for (Bolt& bolt : bolts) bolt.line->SetEnabled(false);
}

} // namespace Marrowvane
