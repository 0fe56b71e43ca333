/*
 * Builds the still picture of the hamster on its stove as a tree of nodes under the jam pot, then
 * hangs the component on that pot. Build lays out everything in texels, and AddPicture turns them
 * into sizes and positions.
 */
#include "game/companion/HamsterCompanion.h"

#include "engine/canvas/Graphic.h"
#include "engine/core/Assets.h"
#include "game/ui/kit/UiMotion.h"

namespace Marrowvane {

namespace {

// By its upper left corner, in texels from that of the art.
Node* AddPicture(Node* parent, const char* name, const char* path, Vec2 at) {
    Node* node = Node::CreateRect(name, parent);
    auto* image = node->Add<Image>();
    image->SetSprite(Assets::Load<Sprite>(path));
    image->takesPointers = false;
    node->SetAnchor({0, 1});
    node->SetPivot({0, 1});
    // Texels count downwards and the node's y upwards, hence the minus: the stove's 30 puts it 30
    // texels below the top.
    node->SetAnchoredPosition(Vec2{at.x, -at.y} * UiMotion::Texel);
    // Without a sprite the node keeps the size it was created with.
    if (const Sprite* sprite = image->GetSprite()) node->SetSizeDelta(sprite->PixelRect().Size() * UiMotion::Texel);
    return node;
}

} // namespace

HamsterCompanion* HamsterCompanion::Build(Node* jamPot) {
    Node* art = Node::CreateRect("HamsterArt", jamPot);
    art->SetAnchor({0.5f, 0});
    art->SetPivot({0.5f, 0});
    art->SetSizeDelta(ArtTexels * UiMotion::Texel);
    AddPicture(art, "Stove", "Art/Kitchen/stove", {0, 30});

    // Its cell is larger than itself, for the paws that it will raise.
    Node* hamster = Node::CreateRect("Hamster", art);
    hamster->SetAnchor({0, 1});
    hamster->SetPivot({0, 1});
    hamster->SetAnchoredPosition(Vec2{10, 0} * UiMotion::Texel);
    hamster->SetSizeDelta(Vec2{26, 28} * UiMotion::Texel);
    AddPicture(hamster, "Visual", "Art/Hamster/hamster", {-19, -18});

    AddPicture(art, "Pot", "Art/Kitchen/pot", {5, 14});
    AddPicture(art, "Spoon", "Art/Kitchen/spoon", {6, 5});
    auto* companion = jamPot->Add<HamsterCompanion>();
    // PotArt answers null until this is set.
    companion->artRoot = art;
    return companion;
}

} // namespace Marrowvane
