#include "game/title/menu/TitleMorning.h"

#include "game/story/overlay/StoryRecord.h"
#include "game/title/art/TitleBackgroundFitter.h"
#include "game/title/art/TitleLayout.h"
#include "game/title/art/TitleSparkleEmitter.h"
#include "game/title/waves/TitleFruitWaves.h"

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
        if (part.view) part.view->SetEnabled(false);
    }
}

void TitleMorning::Update() {
    if (feed && feed->Tick(Time::RealDelta()) && !parts[0].sprite) Show();
}

// From the first finished frame on; the later ones are drawn into the same texture.
void TitleMorning::Show() {
    constexpr float width = StoryScene::OutW, height = StoryScene::OutH, side = 140, wall = 118;
    constexpr Color light, shade{0.86f, 0.9f, 1};  // left of the window the sun doesn't reach the bedding
    Show(parts[0], {0, 0, width, height}, 0, false, light);
    // The right end has no window: it goes on with itself, turned over, and stands in for the left one.
    Show(parts[1], {width - side, 0, side, height}, width, true, light);
    Show(parts[2], {width - side, 0, side, wall}, -side, false, light);
    Show(parts[3], {width - side, wall, side, height - wall}, -side, false, shade);
}

void TitleMorning::Show(Part& part, Rect pixels, float left, bool turned, Color tint) {
    if (!part.view) {
        part.view = Node::Create("Title Morning")->Add<SpriteRenderer>();
        part.view->SetOrder(SortingOrder);
        part.view->flipY = true;
        part.view->flipX = turned;
        part.view->color = tint;
        part.view->GetNode().SetPosition(TitleLayout::ToWorld(double(left + pixels.width / 2), double(pixels.Centre().y)));
    }
    part.sprite = Sprite::Create(feed->Picture(), pixels, {0.5f, 0.5f}, TitleLayout::PixelsPerUnit);
    part.view->SetSprite(part.sprite);
    part.view->SetEnabled(true);
}

} // namespace Marrowvane
