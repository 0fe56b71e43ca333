#pragma once

#include "Engine.h"
#include "ascension/ceremony/AscendPose.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>

namespace Engine {
class Clip;
class SoundSource;
class Texture;
}

namespace Marrowvane {

class AscendCapture;
class AscendFabric;
class AscendStage;

// The end of a run as a spectacle: the whole table is sucked into the jam pot, the pot bursts, and behind a curtain of falling
// jars the jam tree opens. It runs on real time while the game stands still.
//
// The run itself ends in one moment, after the last cloth is in the pot. A program that is closed before goes on with the old
// run, and one that is closed later begins with the tree.
class AscensionCeremony final : public Component {
public:
    static inline Ref<AscensionCeremony> Instance;
    bool Playing = false;
    static bool Active() { return Instance && Instance->Playing; }
    static bool Covering() { return Active() && !Instance->revealed; }  // until what comes next may be seen

    // `wipe` ends the run, `done` opens what comes next. Each is called once, whatever happens to the picture.
    void Play(std::function<void()> wipe, std::function<void()> done);
    void OnPress();            // skips to the curtain, for those who have seen it all once
    static void ClearField();  // ends everything that moves on the field

    AscensionCeremony();
    ~AscensionCeremony() override;
    void Created() override;
    void Destroyed() override;
    void Update() override;
    void LateUpdate() override;

private:
    Routine Prepare();
    void PrepareFailed(const std::exception& error);
    void StepSounds();
    void Reveal();
    void ShowBanner() const;
    void Finish();
    void Teardown();

    // Its own voices, in turn.
    enum class Stem { Intro, Suck, Burst, Curtain, FastCurtain, Count };
    void PlayStem(Stem stem, float offset);
    void FadeAllVoices(float seconds);
    static Routine FadeOut(Ref<SoundSource> voice, float seconds);

    // The cutlery of the new run falls onto the table.
    void OnEnterGame();
    void LandNewRun() const;

    std::unique_ptr<AscendCapture> capture;
    std::unique_ptr<AscendFabric> fabric;
    std::unique_ptr<AscendStage> stage;
    Owned<Texture> frame;  // the last one of the run

    float clock = 0, revealAt = 0;
    CurtainTiming curtain;
    bool clockOn = false, revealed = false, bannerShown = false, canSkip = false, skipped = false, buzzed = false, windowWarmed = false;
    std::function<void()> onWipe, onDone;

    std::array<Ref<Clip>, std::size_t(Stem::Count)> stems;
    std::array<Ref<SoundSource>, 4> voices;
    std::size_t nextVoice = 0;
    Stem nextStem = Stem::Suck;
    std::optional<double> newRunLandsAt;
};

} // namespace Marrowvane
