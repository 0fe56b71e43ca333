#pragma once
#include "engine/core/Jobs.h"
#include "engine/picture/Texture.h"
#include "Engine.h"
#include "story/canvas/StoryScene.h"

#include <memory>

namespace Engine { class RawImage; }

namespace Marrowvane {

// Runs one picture of the story: has it built by a worker, keeps its clock, and draws it into a texture thirty times a second
// at most. The texture's first row is the picture's top: whoever shows it turns it over.
class StoryFeed {
public:
    static constexpr float FrameSeconds = 1 / 30.f;

    explicit StoryFeed(int picture);

    bool Tick(float unscaledDelta);  // true when it drew
    void Draw(double t);
    bool Ready() const { return building->finished && !building->failed; }
    bool Failed() const { return building->failed; }
    double Clock() const { return clock; }
    Texture* Picture() const { return texture; }
    const StoryScene::Sides* Beside() const { return Ready() ? scene->Beside() : nullptr; }
    RawImage* AddPicture(Node* parent, const char* name) const;  // to the interface, turned over and not yet visible
    // Pictures fade in steps, but smoothly where jumps of light aren't wanted.
    static float Stepped(float alpha, int steps = 4);
    Texture* DetachTexture() { return texture.Release(); }  // the caller's from now on; nothing more is drawn

private:
    std::shared_ptr<StoryScene> scene;  // the worker's too, which may outlive the feed
    std::shared_ptr<const Jobs::Task> building;
    Px frame{StoryScene::OutW, StoryScene::OutH};
    Owned<Texture> texture;
    double clock = 0;
    float sinceDraw = std::numeric_limits<float>::max();
};

} // namespace Marrowvane
