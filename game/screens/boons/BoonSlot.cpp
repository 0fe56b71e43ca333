#include "boons/BoonSlot.h"

#include "effects/art/GardenSprites.h"
#include "kit/UiKit.h"
#include "progression/BoonSystem.h"

namespace Marrowvane {

BoonSlot* BoonSlot::Create(Node* parent, std::string name, float size) {
    constexpr float iconShare = 8 / 9.f, cornerShare = 4 / 9.f;
    Node* node = Node::CreateRect(std::move(name), parent);
    node->SetSizeDelta({size, size});
    auto* slot = node->Add<BoonSlot>();
    slot->ground = UiKit::MakeImage(node, "Bg", GardenSprites::White(), Color::Black().WithAlpha(0.35f));
    slot->ground->GetNode().Stretch();
    slot->icon = UiKit::MakeImage(node, "Icon", nullptr, Color::White());
    slot->icon->GetNode().SetSizeDelta(Vec2{size, size} * iconShare);
    slot->frame = UiKit::MakeImage(node, "Frame", GardenSprites::Frame(), Color::White());
    slot->frame->GetNode().Stretch();
    slot->corner = UiKit::MakeImage(node, "Corner", nullptr, Color::White());
    UiKit::Hang(slot->corner->GetNode(), {0, 0}, {}, Vec2{size, size} * cornerShare);
    slot->corner->SetEnabled(false);
    return slot;
}

void BoonSlot::Show(const BoonDef* def) {
    icon->SetSprite(BoonSystem::Icon(def));
    Sprite* badge = nullptr;
    corner->SetEnabled(BoonSystem::TryCorner(def, badge));
    corner->SetSprite(badge);
    frame->SetColor(def ? BoonSystem::RarityColor(def->rarity) : Color::White());
}

} // namespace Marrowvane
