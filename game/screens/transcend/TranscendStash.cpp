#include "transcend/TranscendStash.h"

#include "transcend/stage/TexelScene.h"

namespace Marrowvane {
namespace {

std::unique_ptr<TexelScene> world;

} // namespace

const TexelScene* TranscendStash::World() { return world.get(); }

void TranscendStash::KeepWorld(const Texture* cover) {
    if (cover) world = TexelScene::FromTexture(cover, TexelScene::ScreenColumns(), TexelScene::ScreenRows, TexelScene::Kind::World);
}

void TranscendStash::Release() { world.reset(); }

} // namespace Marrowvane
