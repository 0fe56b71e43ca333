#include "title/menu/TitleMorning.h"

#include "story/overlay/StoryRecord.h"
#include "title/art/TitleBackgroundFitter.h"
#include "title/art/TitleLayout.h"
#include "title/art/TitleSparkleEmitter.h"
#include "title/waves/TitleFruitWaves.h"

#include <cstring>

namespace Marrowvane {

template <class T> static Node* NodeOf() {
    T* found = FindFirst<T>(true);
    return found ? &found->GetNode() : nullptr;
}

void TitleMorning::Start() {
    originals = {NodeOf<TitleFruitWaves>(), NodeOf<TitleBackgroundFitter>(), NodeOf<TitleSparkleEmitter>()};
    StoryRecord::TitleChoiceChanged.Add(this, &TitleMorning::Apply);
    Apply();
}

void TitleMorning::Apply() {
    const bool morning = StoryRecord::MorningTitle();
    for (const auto& original : originals)
        if (original) original->SetActive(!morning);
    if (morning == (feed != nullptr)) return;
    feed = morning ? std::make_unique<StoryFeed>(0) : nullptr;
    for (Part& part : parts) {
        part.sprite.Reset();
        part.still.Reset();
        if (part.view) part.view->SetEnabled(false);
    }
}

void TitleMorning::Update() {
    if (feed && feed->Tick(Time::RealDelta()) && !parts[0].sprite) Show();
}

// From the first finished frame on; the later ones are drawn into the same texture.
void TitleMorning::Show() {
    Show(parts[0], feed->Picture(), 0);
    if (const StoryScene::Sides* sides = feed->Beside()) {
        ShowStill(parts[1], sides->left, float(-sides->left.W));
        ShowStill(parts[2], sides->right, StoryScene::OutW);
    }
}

void TitleMorning::ShowStill(Part& part, const Px& picture, float left) {
    part.still = Texture::Create(picture.W, picture.H);
    std::memcpy(part.still->Pixels().data(), picture.D.data(), picture.D.size());
    part.still->Apply(true);
    Show(part, part.still, left);
}

void TitleMorning::Show(Part& part, Texture* picture, float left) {
    constexpr float behindCutlery = 2;  // which has the same order
    const Vec2 size{float(picture->Width()), float(picture->Height())};
    if (!part.view) {
        part.view = Node::Create("Title Morning")->Add<SpriteRenderer>();
        part.view->SetOrder(SortingOrder);
        part.view->flipY = true;
        part.view->GetNode().SetPosition({TitleLayout::ToWorld(double(left + size.x / 2), double(size.y / 2)), behindCutlery});
    }
    part.sprite = Sprite::Create(picture, {0, 0, size.x, size.y}, {0.5f, 0.5f}, TitleLayout::PixelsPerUnit);
    part.view->SetSprite(part.sprite);
    part.view->SetEnabled(true);
}

} // namespace Marrowvane
