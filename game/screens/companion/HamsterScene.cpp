// The pot, the stove and the hamster as they stand in the kitchen before anything moves.

#include "engine/core/Assets.h"
#include "audio/AudioPool.h"
#include "companion/HamsterCompanion.h"
#include "kit/UiKit.h"

namespace Marrowvane {

namespace {

// The hamster itself within its cell, in pixels from its upper left corner.
constexpr Rect Figure{19, 18, 26, 28};
constexpr float Headroom = 10;  // texels above its head, for the nameplate
constexpr float PotWidth = 38;

// A picture by its upper left corner, in texels from that of the art.
Node* AddPicture(Node* art, const char* name, const char* path, Vec2 at) {
    Image* image = UiKit::MakeImage(art, name, Assets::Load<Sprite>(path), Color::White());
    Node& node = image->GetNode();
    node.SetAnchor({0, 1});
    node.SetPivot({0, 1});
    node.SetAnchoredPosition(Vec2{at.x, -at.y} * UiMotion::Texel);
    if (const Sprite* sprite = image->GetSprite()) node.SetSizeDelta(sprite->PixelRect().Size() * UiMotion::Texel);
    return &node;
}

// What is petted and dragged. It stays at the seat, so that the hamster is never in the way when it is out on the field.
void AddTouchArea(Node* art, Vec2 seat) {
    constexpr float leastMm = 8;
    Image* touch = UiKit::MakeImage(art, "Touch", nullptr, Color::Clear());
    touch->takesPointers = true;
    touch->GetNode().SetAnchor({0, 0});
    touch->GetNode().SetPivot({0.5f, 1});
    touch->GetNode().SetAnchoredPosition(seat);
    touch->GetNode().SetSizeDelta(Figure.Size() * UiMotion::Texel);
    UiKit::PressAtLeast(touch, touch->GetNode().Size(), leastMm);
}

} // namespace

HamsterCompanion* HamsterCompanion::Build(Node* jamPot) {
    Node* art = Node::CreateRect("HamsterArt", jamPot);
    art->SetAnchor({0.5f, 0});
    art->SetPivot({0, 0});
    art->SetAnchoredPosition({-ArtTexels.x / 2 * UiMotion::Texel, 0});
    art->SetSizeDelta(ArtTexels * UiMotion::Texel);
    AddPicture(art, "Stove", "Art/Kitchen/stove", {0, Headroom + 30});

    const Vec2 seat = Vec2{23, ArtTexels.y - Headroom} * UiMotion::Texel;
    AddTouchArea(art, seat);

    Node& shadow = UiKit::MakeImage(art, "Shadow", nullptr, Color::White())->GetNode();
    shadow.SetAnchor({0, 0});
    shadow.SetAnchoredPosition({0, -UiMotion::Texel});

    Node* hamster = Node::CreateRect("Hamster", art);
    hamster->SetAnchor({0, 0});
    hamster->SetPivot({0.5f, 1});
    hamster->SetAnchoredPosition(seat);
    hamster->SetSizeDelta(Vec2{PotWidth, Figure.height} * UiMotion::Texel);  // so that its bubble stands clear of the pot
    Node* visual = AddPicture(hamster, "Visual", "Art/Hamster/hamster", {});
    visual->SetPivot({0.5f, 0.5f});
    visual->SetAnchor({0.5f, 1});
    visual->SetAnchoredPosition({0, (Figure.y - HamsterFrame::Size / 2.f) * UiMotion::Texel});

    AddPicture(art, "Pot", "Art/Kitchen/pot", {5, Headroom + 14});
    AddPicture(art, "Spoon", "Art/Kitchen/spoon", {6, Headroom + 5});
    Node* plain = AddPicture(jamPot, "PotFrame", "Art/Kitchen/pot", {});
    plain->SetAnchor({0.5f, 0});
    plain->SetPivot({0.5f, 0});
    plain->SetAnchoredPosition({});
    plain->SetActive(false);

    auto* companion = jamPot->Add<HamsterCompanion>();
    companion->artRoot = art;
    companion->hangSheet = Assets::Load<Texture>("Art/Hamster/hang");
    companion->runSheet = Assets::Load<Texture>("Art/Hamster/run");
    companion->speakSheet = Assets::Load<Texture>("Art/Hamster/speak");
    companion->liftClip = AudioPool::Sfx("hamster_lift");
    companion->releaseClip = AudioPool::Sfx("hamster_release");
    companion->landClip = AudioPool::Sfx("hamster_land");
    companion->stepClip = AudioPool::Sfx("hamster_step");
    return companion;
}

} // namespace Marrowvane
