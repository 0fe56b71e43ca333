#include "relics/RelicSparks.h"

#include "kit/UiKit.h"

namespace Marrowvane {
namespace {

constexpr float ShardSeconds = 0.9f, DotSeconds = 0.35f;

void Light(Image& image, Vec2 at, float size, Color color) {
    image.SetEnabled(true);
    image.SetColor(color);
    image.SetRenderAlpha(1);
    image.GetNode().SetAnchoredPosition(at);
    image.GetNode().SetSizeDelta({size, size});
}

Image* MakePiece(Node* layer, std::string name) {
    Image* image = UiKit::MakeImage(layer, std::move(name), nullptr, Color::White());
    image->SetEnabled(false);
    return image;
}

} // namespace

void RelicSparks::Build(Node* layer) {
    for (std::size_t i = 0; i < shards.size(); ++i) shards[i].image = MakePiece(layer, "Shard" + std::to_string(i));
    for (std::size_t i = 0; i < dots.size(); ++i) dots[i].image = MakePiece(layer, "Trail" + std::to_string(i));
}

void RelicSparks::Burst(Vec2 at, double now) {
    origin = at;
    burstAt = now;
    for (std::size_t i = 0; i < shards.size(); ++i) {
        const float share = float(i) / float(shards.size()), angle = (share * 360 + Random::Range(-8.f, 8.f)) * DegToRad;
        shards[i].velocity = Vec2{std::cos(angle), std::sin(angle)} * Random::Range(420.f, 700.f);
        shards[i].spin = Random::Range(-540.f, 540.f);
        Light(*shards[i].image, at, Random::Range(10.f, 17.f), Color::FromHsv(share, 0.6f, 1));
    }
}

void RelicSparks::Leave(Vec2 at, float iconSize, double now) {
    Dot& dot = dots[nextDot];
    nextDot = (nextDot + 1) % dots.size();
    dot.born = now;
    Light(*dot.image, at, Clamp(0.3f * iconSize, 10.f, 26.f), Color::FromHsv(float(Repeat(now * 1.3, 1.0)), 0.5f, 1));
}

void RelicSparks::Step(double now) {
    const float age = float(now - burstAt);
    for (Shard& shard : shards) {
        if (!shard.image->EnabledSelf()) continue;
        if (age >= ShardSeconds) {
            shard.image->SetEnabled(false);
            continue;
        }
        shard.image->GetNode().SetAnchoredPosition(origin + shard.velocity * ((1 - std::exp(-3 * age)) / 3));  // slower and slower
        shard.image->GetNode().SetLocalAngle(45 + age * shard.spin);
        shard.image->SetRenderAlpha(1 - age / ShardSeconds);
    }
    for (Dot& dot : dots) {
        if (!dot.image->EnabledSelf()) continue;
        const float gone = float(now - dot.born) / DotSeconds;
        dot.image->SetEnabled(gone < 1);
        dot.image->SetRenderAlpha(0.8f * (1 - gone));
        dot.image->GetNode().SetLocalScale(1 - 0.7f * gone);
    }
}

void RelicSparks::Hide() {
    for (const Shard& shard : shards) shard.image->SetEnabled(false);
    for (const Dot& dot : dots) dot.image->SetEnabled(false);
}

} // namespace Marrowvane
