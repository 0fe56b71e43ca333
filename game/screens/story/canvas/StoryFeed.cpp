/*
 * Turns a scene into a texture that the interface can show. The constructor starts the build as a
 * job, and until that succeeds Tick and Draw do nothing. Then Tick moves the clock on and, when a
 * frame is due, has Draw render the scene and copy its bytes into the texture.
 */
#include "story/canvas/StoryFeed.h"

#include "engine/canvas/Graphic.h"
#include "kit/UiMotion.h"
#include "platform/GameSettings.h"

#include <cstring>

namespace Marrowvane {

StoryFeed::StoryFeed(int picture) : scene(StoryScene::Create(picture)) {
    const StoryArtSet& art = StoryArtSet::Load();
    texture = Texture::Create(StoryScene::OutW, StoryScene::OutH);
    texture->name = "Story " + std::to_string(picture);
    building = Jobs::Run([scene = scene, &art] { scene->Build(art); });
}

bool StoryFeed::Tick(float unscaledDelta) {
    constexpr float motionFactors[] = {1, 0.5f, 0};
    if (!Ready()) return false;
    sinceDraw += unscaledDelta;
    // Less motion slows the clock; at setting 2 it stands still, though frames are still drawn.
    clock += double(std::max(0.f, unscaledDelta) * motionFactors[Clamp(GameSettings::Motion(), 0, 2)]);
    if (sinceDraw < FrameSeconds) return false;
    sinceDraw = 0;
    Draw(clock);
    return true;
}

void StoryFeed::Draw(double t) {
    if (!Ready() || !texture) return;
    scene->Render(frame, t);
    std::memcpy(texture->Pixels().data(), frame.D.data(), frame.D.size());
    texture->Apply();
}

RawImage* StoryFeed::AddPicture(Node* parent, const char* name) const {
    auto* picture = Node::CreateRect(name, parent)->Add<RawImage>();
    picture->takesPointers = false;
    picture->SetTexture(texture);
    picture->SetWindow({0, 1, 1, -1});
    picture->SetColor(Color::White().WithAlpha(0));
    return picture;
}

float StoryFeed::Stepped(float alpha, int steps) {
    // With 4 steps, 0.3 becomes 0.25.
    return UiMotion::Off() || GameSettings::ReduceFlashing() ? alpha : Round(alpha * float(steps)) / float(steps);
}

} // namespace Marrowvane
