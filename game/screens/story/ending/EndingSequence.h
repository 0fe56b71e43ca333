#pragma once

#include "Engine.h"
#include "story/ending/CreditsFastForward.h"

#include <functional>
#include <memory>

namespace Engine {
class Image;
class Material;
class RawImage;
}

namespace Marrowvane {

class EndingCreditsPlay;
class StoryFeed;

// The ending: the light of a morning sweeps over the field, the last picture of the story appears, and the credits pass while
// the hamster catches fruit below them. Then the field is there again.
class EndingSequence final : public Component {
public:
    static constexpr int CanvasOrder = 61;

    // Who has seen it before may skip. `covered` is called while nothing of the field can be seen, `done` when all is over.
    // `record`: the picture counts as seen.
    static void Play(bool seenBefore, std::function<void()> done, std::function<void()> covered, bool record);
    static bool Playing() { return live > 0; }
    static bool PlaysMusic() { return music; }
    static void ResetStatics() { live = 0, music = false; }

    // Out of line: its parts are known only there.
    EndingSequence();
    ~EndingSequence() override;
    void Created() override;
    void Destroyed() override;
    void Update() override;

private:
    enum class Stage { Light, Picture, Credits, Out };

    // Building.
    void Build();
    void BuildPicture(Node* root);
    void BuildCredits(Node* root);
    void FitPicture();
    void ScreenResized();

    // Stages; each says when it is over.
    bool StepLight(float t);
    bool StepPicture(float t, float fade);
    bool StepCredits(float t, float fade, float dt);
    bool StepOut(float fade, float dt);
    void Next();
    void SetLight(float progress, float alpha);
    void BeginScrolling();
    void RollCredits(float dt);
    bool Hurried();

    void Cover();
    void Finish();
    void ReleaseCredits();

    static inline int live = 0;
    static inline bool music = false;  // the picture or the credits have theirs

    std::function<void()> done, covered;
    bool seenBefore = false, record = true;
    Stage stage = Stage::Light;
    double stageAt = 0;

    Ref<Image> back, light;
    Owned<Material> lightMaterial;
    std::unique_ptr<StoryFeed> morning;
    Ref<RawImage> picture;

    Ref<Node> credits;  // the column of lines
    float creditsEnd = 0, creditsY = 0;  // how far it rises and has risen, in canvas units
    std::unique_ptr<EndingCreditsPlay> play;
    CreditsFastForward fast;
    bool scrolling = false, cursorWasHidden = false;
};

} // namespace Marrowvane
