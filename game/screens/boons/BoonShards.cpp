/*
 * Throws small squares outwards from a point and lets them fall, shrink and fade. Burst takes
 * shards from a fixed pool, Update moves them by their age in real time, and a life of 0 marks a
 * free one. "alive" lets Update return at once when nothing flies.
 */
#include "boons/BoonShards.h"

#include "effects/art/GardenSprites.h"
#include "kit/UiKit.h"

namespace Marrowvane {

void BoonShards::Build(Node* layer) {
    for (Shard& shard : shards) {
        shard.image = UiKit::MakeImage(layer, "Shard", GardenSprites::White(), Color::White());
        shard.image->GetNode().SetAnchor({0, 0});
        shard.image->GetNode().SetSizeDelta({1, 1});  // its scale is its size
        shard.image->SetEnabled(false);
    }
}

void BoonShards::Burst(Vec2 at, Color color) {
    const double now = Time::Real();
    for (int i = 0; i < PerBurst; ++i) {
        // A free one, else the oldest.
        Shard& shard = *std::ranges::min_element(shards, {}, [](const Shard& s) { return s.life > 0 ? s.start : -1.0; });
        // An old shard that is taken over is already counted.
        if (shard.life <= 0) ++alive;
        // Spread evenly around the circle, with a little chance so that bursts differ.
        const float angle = 2 * Pi * float(i) / PerBurst + Random::Range(-0.35f, 0.35f), speed = Random::Range(70.f, 140.f);
        shard.start = now;
        shard.life = Random::Range(0.3f, 0.45f);
        shard.size = i % 2 ? 4 : 6;
        shard.at = at;
        shard.speed = Vec2{std::cos(angle), std::sin(angle)} * speed + Vec2{0, 60};
        shard.image->SetColor(i == PerBurst / 2 ? Color::White() : color);
        shard.image->SetEnabled(true);
    }
    // Places the new shards in this frame, before they can show at their old spots.
    Update();
}

void BoonShards::Update() {
    constexpr float fall = 260, leastSize = 0.35f;
    if (alive == 0) return;
    alive = 0;
    for (Shard& shard : shards) {
        if (shard.life <= 0) continue;
        const float t = float(Time::Real() - shard.start), u = t / shard.life;
        if (u >= 1) {
            shard.life = 0;
            shard.image->SetEnabled(false);
            continue;
        }
        ++alive;
        Node& node = shard.image->GetNode();
        node.SetAnchoredPosition(shard.at + shard.speed * t - Vec2{0, fall * t * t});
        // Halfway through its life a shard of size 6 measures 6 * 0.675 = 4.05, at alpha 0.75.
        const float size = shard.size * LerpUnclamped(1, leastSize, u);
        node.SetLocalScale(size);
        shard.image->SetRenderAlpha(1 - u * u);
    }
}

void BoonShards::Clear() {
    for (Shard& shard : shards) {
        shard.life = 0;
        // The images are null until Build, so Clear may come before it.
        if (shard.image) shard.image->SetEnabled(false);
    }
    alive = 0;
}

} // namespace Marrowvane
