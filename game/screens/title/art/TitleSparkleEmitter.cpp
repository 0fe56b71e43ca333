#include "title/art/TitleSparkleEmitter.h"

#include "title/art/TitleLayout.h"

namespace Marrowvane {

void TitleSparkleEmitter::Created() {
    constexpr int size = 5;
    camera = Camera::Main();
    chance = Mulberry(std::uint32_t(Random::RunSeed() + std::uint64_t(Time::Frame())) ^ 20903);
    texture = Texture::Create(size, size);
    texture->name = "Title Sparkle";
    for (int at : {12, 7, 17, 11, 13}) texture->Pixels()[std::size_t(at)] = {255, 255, 255};
    texture->Apply(true);
    sprite = Sprite::Create(texture, {0.5f, 0.5f}, TitleLayout::PixelsPerUnit);
    for (int i = 0; i < std::max(1, poolSize); ++i) {
        Node* node = Node::Create("Sparkle", &GetNode());
        auto* display = node->Add<SpriteRenderer>();
        display->SetSprite(sprite);
        display->SetOrder(sortingOrder);
        node->SetActive(false);
        sparkles.push_back({.display = display});
    }
    timeUntilBurst = Draw(burstIntervalSeconds.x, burstIntervalSeconds.y) * 0.45f;
}

void TitleSparkleEmitter::Update() {
    const float dt = Time::RealDelta();
    timeUntilBurst -= dt;
    if (timeUntilBurst <= 0) {
        Burst();
        timeUntilBurst = Draw(burstIntervalSeconds.x, burstIntervalSeconds.y);
    }
    for (Sparkle& sparkle : sparkles) {
        Node& node = sparkle.display->GetNode();
        if (!node.ActiveSelf()) continue;
        sparkle.age += dt;
        node.SetPosition(node.Position() + Vec3(dt * sparkle.drift * std::sin(sparkle.age * 2.2f + sparkle.phase), -dt * sparkle.speed, 0));
        const float t = sparkle.age / std::max(sparkle.lifetime, 0.01f);
        sparkle.display->color.a = sparkle.baseAlpha * AlphaAt(t);
        node.SetLocalScale(ScaleAt(t));
        if (t >= 1) node.SetActive(false);
    }
}

void TitleSparkleEmitter::Burst() {
    if (!camera) return;
    const int least = std::max(1, std::min(burstMin, burstMax)), most = std::max(least, std::max(burstMin, burstMax));
    for (int left = least + int(chance.NextWord() % std::uint32_t(most - least + 1)); left > 0; --left) {
        Drop(sparkles[nextSlot]);
        nextSlot = (nextSlot + 1) % sparkles.size();
    }
}

// From just above the view to just below it.
void TitleSparkleEmitter::Drop(Sparkle& sparkle) {
    constexpr Color white{1, 1, 1, 0.95f}, rose{1, 0.84f, 0.92f, 0.92f};
    constexpr float edge = 0.25f;
    const Rect view = camera->WorldView();
    Node& node = sparkle.display->GetNode();
    node.SetPosition({Draw(view.x + edge, view.Right() - edge), view.Top() + Draw(0.05f, 0.8f), GetNode().Position().z});
    node.SetLocalScale(1.f);
    sparkle.speed = Draw(fallSpeedPixels.x, fallSpeedPixels.y) / TitleLayout::PixelsPerUnit;
    sparkle.drift = Draw(-2.5f, 2.5f) / TitleLayout::PixelsPerUnit;
    sparkle.age = 0;
    sparkle.lifetime = (view.height + 1.5f) / std::max(sparkle.speed, 0.01f);
    sparkle.phase = Draw(0, 2 * Pi);
    const Color color = chance.NextWord() % 2 ? white : rose;
    sparkle.baseAlpha = color.a;
    sparkle.display->color = color.WithAlpha(0);
    node.SetActive(true);
}

} // namespace Marrowvane
